/*
 * Draws the one sheet that the given state names: the form, the details or the question before a
 * removal. The sheets don't open each other; they call `show` with the next state, so the form or
 * the question takes the place of the details instead of lying over them. Calling `show` with null
 * closes whatever is open.
 */
import { View } from 'react-native';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { MISSING } from '@/design/format/money';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { FactRow } from '@/design/text/FactRow';
import { DeletePartnerSheet } from '../DeletePartnerSheet';
import { useDeleteVendor } from './queries';
import type { OwnerSource } from './records';
import { NETWORK_SUPPLIER_NOTE, vendorFacts } from './rules';
import { VendorFormSheet } from './VendorFormSheet';

const TEXTS = {
  detail: 'جزئیات تامین‌کننده',
  close: 'بستن',
  edit: 'ویرایش',
  remove: 'حذف',
  removeTitle: 'حذف تامین‌کننده',
  question: (name: string) => `تامین‌کننده «${name}» حذف شود؟`,
} as const;

/**
 * Details and removal can't be asked for without a vendor; only the form can.
 */
export type OpenVendorSheet =
  /** Without a vendor it is a new one. */
  { name: 'form'; vendor?: OwnerSource } | { name: 'detail' | 'delete'; vendor: OwnerSource };

type VendorSheetProps = { sheet: OpenVendorSheet; show: (sheet: OpenVendorSheet | null) => void };

/** The sheet that is open over the list of suppliers. */
export function VendorSheet({ sheet, show }: VendorSheetProps) {
  const close = () => show(null);
  // There is no default, so a new name in OpenVendorSheet needs its own case here.
  switch (sheet.name) {
    case 'form':
      return <VendorFormSheet vendor={sheet.vendor} onClose={close} />;
    case 'detail': {
      const { vendor } = sheet;
      return (
        <VendorDetail
          vendor={vendor}
          onEdit={() => show({ name: 'form', vendor })}
          onDelete={() => show({ name: 'delete', vendor })}
          onClose={close}
        />
      );
    }
    case 'delete':
      return <VendorDelete vendor={sheet.vendor} onClose={close} />;
  }
}

type VendorDetailProps = {
  vendor: OwnerSource;
  onEdit: () => void;
  onDelete: () => void;
  onClose: () => void;
};

/**
 * The footer is chosen in order. A supplier of the network gets a close button only, whatever
 * `vendorCanDelete` says. Any other gets edit and delete if it may be deleted, and edit alone if
 * `vendorCanDelete` is false, null or left out.
 */
function VendorDetail({ vendor, onEdit, onDelete, onClose }: VendorDetailProps) {
  // Shared by the two footers that offer editing, so the button is the same alone or beside
  // delete.
  const edit = { testID: 'btn-vendor-edit', title: TEXTS.edit, onPress: onEdit };
  return (
    <BottomSheet
      visible
      testID="sheet-vendor-detail"
      title={TEXTS.detail}
      onClose={onClose}
      footer={
        vendor.isNetworkSupplier ? (
          <AppButton
            testID="btn-vendor-detail-close"
            variant="secondary"
            title={TEXTS.close}
            onPress={onClose}
          />
        ) : vendor.vendorCanDelete ? (
          <SheetActions
            equal
            primary={edit}
            secondary={{
              testID: 'btn-vendor-delete',
              variant: 'danger',
              title: TEXTS.remove,
              onPress: onDelete,
            }}
          />
        ) : (
          <AppButton {...edit} />
        )
      }
    >
      {vendor.isNetworkSupplier && (
        <InlineMessage testID="vendor-network-note" text={NETWORK_SUPPLIER_NOTE} />
      )}
      <View>
        {vendorFacts(vendor).map((fact) => (
          <FactRow key={fact.label} {...fact} />
        ))}
      </View>
    </BottomSheet>
  );
}

/**
 * Hands over the promise of the mutation, so the shared sheet can wait for the removal and see it
 * fail. An empty name is asked about with the placeholder, as `||` catches '' as well as null.
 */
function VendorDelete({ vendor, onClose }: { vendor: OwnerSource; onClose: () => void }) {
  const removal = useDeleteVendor();
  return (
    <DeletePartnerSheet
      partner="vendor"
      title={TEXTS.removeTitle}
      question={TEXTS.question(vendor.ownerSourceName || MISSING)}
      remove={() => removal.mutateAsync(vendor)}
      onClose={onClose}
    />
  );
}
