import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { MISSING } from '@/design/format/money';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FactRow } from '@/design/text/FactRow';
import { DeletePartnerSheet } from '../DeletePartnerSheet';
import { useDeleteVendor } from './queries';
import type { OwnerSource } from './records';
import { NETWORK_SUPPLIER_NOTE } from './rules';
import { VendorFormSheet } from './VendorFormSheet';

const TEXTS = {
  detail: 'جزئیات تامین‌کننده',
  close: 'بستن',
  edit: 'ویرایش',
  remove: 'حذف',
  removeTitle: 'حذف تامین‌کننده',
  question: (name: string) => `تامین‌کننده «${name}» حذف شود؟`,
  yes: 'بله',
  no: 'خیر',
} as const;

export type OpenVendorSheet =
  /** Without a vendor it is a new one. */
  { name: 'form'; vendor?: OwnerSource } | { name: 'detail' | 'delete'; vendor: OwnerSource };

type VendorSheetProps = { sheet: OpenVendorSheet; show: (sheet: OpenVendorSheet | null) => void };

/** The sheet that is open over the list of suppliers. */
export function VendorSheet({ sheet, show }: VendorSheetProps) {
  const close = () => show(null);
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

const yesOrNo = (value: boolean | null | undefined) => (value ? TEXTS.yes : TEXTS.no);

const factsOf = (vendor: OwnerSource) => {
  const { detailCode, purchaseCommissionPercent: commission } = vendor;
  return [
    ['نام تامین‌کننده', vendor.ownerSourceName],
    ['نام مستعار', vendor.nickName],
    ['کد ملی', toPersianDigits(vendor.nationalCode ?? '')],
    ['شناسه ملی', toPersianDigits(vendor.nationalId ?? '')],
    ['کد تفصیلی', toPersianDigits(detailCode ?? '')],
    ['درصد کمیسیون خرید', commission == null ? '' : `${toPersianDigits(commission)}٪`],
    ['تقبل هزینهٔ حمل', yesOrNo(vendor.isFreightCostReimbursable)],
    ['قابل انتخاب توسط مشتری', yesOrNo(vendor.isBuyerSelectable)],
  ] as const;
};

type VendorDetailProps = {
  vendor: OwnerSource;
  onEdit: () => void;
  onDelete: () => void;
  onClose: () => void;
};

function VendorDetail({ vendor, onEdit, onDelete, onClose }: VendorDetailProps) {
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
        ) : (
          <>
            {vendor.vendorCanDelete && (
              <AppButton
                testID="btn-vendor-delete"
                variant="danger"
                title={TEXTS.remove}
                onPress={onDelete}
              />
            )}
            <AppButton testID="btn-vendor-edit" title={TEXTS.edit} onPress={onEdit} />
          </>
        )
      }
    >
      {vendor.isNetworkSupplier && (
        <InlineMessage testID="vendor-network-note" text={NETWORK_SUPPLIER_NOTE} />
      )}
      <View>
        {factsOf(vendor).map(
          ([label, value]) => !!value && <FactRow key={label} label={label} value={value} />,
        )}
      </View>
    </BottomSheet>
  );
}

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
