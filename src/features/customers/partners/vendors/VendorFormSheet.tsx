/*
 * Shows the sheet in which a vendor is added or edited, and saves it. The hook keeps what was
 * typed apart from what the identity lookup found, and gives out the two merged; fields, checks
 * and saving all work on that merged form. For a stored vendor the form is also compared with the
 * values at opening, and the differences are laid over the vendor that is sent. A pending write
 * locks the fields through the same hook.
 */
import { useState } from 'react';
import { useWarehouses } from '@/core/lookups/warehouses';
import { useEdit } from '@/core/writes/useEdit';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { MISSING } from '@/design/format/money';
import { FormSheet, useFormSave } from '@/design/sheets/FormSheet';
import type { PartnerField } from '../fields';
import { ListChoice, PartnerFields } from '../PartnerFields';
import { VENDOR_FIELDS } from './fields';
import { useAddVendor, useIdentityLookup, useUpdateVendor } from './queries';
import type { OwnerSource, VendorForm } from './records';
import {
  emptyVendorForm,
  identityOf,
  keptVendorForm,
  vendorFormErrors,
  vendorFormOf,
  vendorValuesOf,
} from './rules';

const TEXTS = {
  edit: 'ویرایش تامین‌کننده',
  add: 'تامین‌کننده تازه',
  nameIsShown: 'نام این تامین‌کننده به مشتریان شما نمایش داده می‌شود.',
  failed: 'ذخیرهٔ تامین‌کننده انجام نشد؛ دوباره تلاش کنید.',
} as const;

/**
 * The form with what the service knows of its identity. As soon as a new supplier's national code or id is
 * complete it is looked up, and what comes back takes the place of what was typed.
 */
function useVendorForm(vendor: OwnerSource | undefined, busy: boolean) {
  // Read once at mount: a vendor that is refreshed while the sheet is open does not overwrite what
  // was typed.
  const [typed, setTyped] = useState(() => (vendor ? vendorFormOf(vendor) : emptyVendorForm()));
  // A stored vendor's identity is not looked up, so nothing found can replace their name or code.
  const identity = vendor ? null : identityOf(typed);
  const lookup = useIdentityLookup(identity);
  const { ownerSourceName = null, detailCode = null } = lookup.data ?? {};
  // Only null leaves the typed text in place. Found values are laid over it at each render and
  // never written into the typed state, so they vanish by themselves when the lookup has no data.
  const found = {
    ...(ownerSourceName !== null && { ownerSourceName }),
    ...(detailCode !== null && { detailCode }),
  };
  const hasFound = Object.keys(found).length > 0;
  const isLookingUp = lookup.isLoading;

  return {
    form: { ...typed, ...found },
    change: (part: Partial<VendorForm>) => !busy && setTyped((last) => ({ ...last, ...part })),
    /** What was found belongs to the identity, and goes with it. */
    changeIdentity(part: Partial<Pick<VendorForm, 'nationalCode' | 'nationalId'>>) {
      // The typed text under a found value is still there, and would show again once the identity
      // changes. If "A" was typed and "B" found, a new code empties the name instead of bringing
      // back "A". An edit that leaves the identity the same empties nothing; the two are compared
      // by content.
      const next = { ...typed, ...part };
      const isSame = JSON.stringify(identityOf(next)) === JSON.stringify(identity);
      const emptied = Object.fromEntries(Object.keys(found).map((name) => [name, '']));
      setTyped(isSame ? next : { ...next, ...emptied });
    },
    isLookingUp,
    // Finding either value locks the detail code, even if only the name came back, while the name
    // locks only when a name was found. Both are locked during the lookup, as its answer would
    // replace what is typed meanwhile. These two fields return before the general rule, so isFixed
    // has no say over them.
    isLocked({ name, isFixed }: PartnerField) {
      if (busy) return true;
      if (name === 'ownerSourceName') return !!vendor || isLookingUp || ownerSourceName !== null;
      if (name === 'detailCode') return isLookingUp || hasFound;
      return !!vendor && !!isFixed;
    },
  };
}

type VendorFormSheetProps = {
  /** Without a vendor it is a new one. */
  vendor?: OwnerSource;
  onClose: () => void;
};

export function VendorFormSheet({ vendor, onClose }: VendorFormSheetProps) {
  // The starting point for finding changes, held from opening so that a refreshed vendor can't
  // shift it. It is in kept form, so that another way to write the same value does not count as a
  // change.
  const [seen] = useState(() => keptVendorForm(vendor ? vendorFormOf(vendor) : emptyVendorForm()));
  const add = useAddVendor();
  const update = useUpdateVendor();
  const busy = add.isPending || update.isPending;
  const { form, change, changeIdentity, isLookingUp, isLocked } = useVendorForm(vendor, busy);
  const changes = useEdit(seen, vendorValuesOf(form, seen));
  const saving = useFormSave(form, vendorFormErrors(form, !vendor));

  const save = () =>
    saving.save({
      // A stored vendor goes out whole with the changes over it; a new one as the merged form,
      // with what the lookup found.
      write: () => (vendor ? update.mutateAsync({ ...vendor, ...changes }) : add.mutateAsync(form)),
      failed: TEXTS.failed,
      onSaved: onClose,
    });

  return (
    <FormSheet
      name="vendor"
      title={vendor ? TEXTS.edit : TEXTS.add}
      saving={saving}
      busy={busy}
      onSave={save}
      onClose={onClose}
    >
      <PartnerFields
        fields={VENDOR_FIELDS.identity}
        form={form}
        change={changeIdentity}
        errors={saving.errors}
        // One of the two is enough.
        required={!vendor && !identityOf(form)}
        isLocked={isLocked}
      />
      {isLookingUp && <Skeleton height={36} />}
      <PartnerFields
        fields={VENDOR_FIELDS.general}
        form={form}
        change={change}
        errors={saving.errors}
        isLocked={isLocked}
      />
      {form.isBuyerSelectable && (
        <>
          <InlineMessage tone="warning" text={TEXTS.nameIsShown} />
          <PartnerFields
            fields={VENDOR_FIELDS.purchase}
            form={form}
            change={change}
            errors={saving.errors}
            isLocked={isLocked}
            choices={{
              defaultPurchaseWarehouseId: (
                <WarehouseChoice
                  value={form.defaultPurchaseWarehouseId}
                  onChange={(defaultPurchaseWarehouseId) => change({ defaultPurchaseWarehouseId })}
                />
              ),
            }}
          />
        </>
      )}
    </FormSheet>
  );
}

type WarehouseChoiceProps = { value: string; onChange: (value: string) => void };

function WarehouseChoice({ value, onChange }: WarehouseChoiceProps) {
  const { data, isLoading } = useWarehouses({});
  // Stays undefined until there is data, which is not the same as an empty list. A warehouse
  // without a name can still be chosen, under the placeholder.
  const options = data?.map(({ warehouseId, warehouseName }) => ({
    value: warehouseId,
    label: warehouseName || MISSING,
  }));
  return (
    <ListChoice
      testID="vendor-warehouse"
      searchPlaceholder="جستجوی انبار"
      listTitle="انبارها"
      emptyText="انباری پیدا نشد."
      query={{ data: options, isLoading }}
      value={value}
      onChange={onChange}
    />
  );
}
