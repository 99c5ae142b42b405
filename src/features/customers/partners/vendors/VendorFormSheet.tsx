import { useState } from 'react';
import { useWarehouses } from '@/core/lookups/warehouses';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { MISSING } from '@/design/format/money';
import { TextField } from '@/design/inputs/TextField';
import { SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FormSection } from '@/design/sheets/FormSection';
import { FormSheet, useFormSave } from '@/design/sheets/FormSheet';
import { useAddVendor, useIdentityLookup, useUpdateVendor } from './queries';
import type { OwnerSource, VendorForm } from './records';
import { emptyVendorForm, identityOf, vendorEdit, vendorFormOf, vendorFormProblem } from './rules';

const TEXTS = {
  edit: 'ویرایش تامین‌کننده',
  add: 'تامین‌کننده تازه',
  nationalCode: 'کد ملی',
  nationalId: 'شناسه ملی',
  name: 'نام تامین‌کننده',
  nickName: 'نام مستعار',
  detailCode: 'کد تفصیلی',
  active: 'فعال',
  selectable: 'قابل انتخاب توسط مشتری',
  freight: 'تقبل هزینهٔ حمل',
  nameIsShown: 'نام این تامین‌کننده به مشتریان شما نمایش داده می‌شود.',
  commission: 'درصد کمیسیون خرید *',
  percent: 'درصد',
  warehouse: 'انبار پیش‌فرض خرید *',
  failed: 'ذخیرهٔ تامین‌کننده انجام نشد؛ دوباره تلاش کنید.',
} as const;

const NUMBER = { ltr: true, keyboardType: 'number-pad' } as const;

/**
 * The form with what the service knows of its identity. As soon as a new supplier's national code or id is
 * complete it is looked up, and what comes back takes the place of what was typed.
 */
function useVendorForm(vendor: OwnerSource | undefined) {
  const [typed, setTyped] = useState(() => (vendor ? vendorFormOf(vendor) : emptyVendorForm()));
  const identity = vendor ? null : identityOf(typed);
  const lookup = useIdentityLookup(identity);
  const { ownerSourceName = null, detailCode = null } = lookup.data ?? {};
  const found = {
    ...(ownerSourceName !== null && { ownerSourceName }),
    ...(detailCode !== null && { detailCode }),
  };
  const hasFound = Object.keys(found).length > 0;
  const isLookingUp = lookup.isLoading;

  return {
    form: { ...typed, ...found },
    change: (part: Partial<VendorForm>) => setTyped((last) => ({ ...last, ...part })),
    /** What was found belongs to the identity, and goes with it. */
    changeIdentity(part: Partial<Pick<VendorForm, 'nationalCode' | 'nationalId'>>) {
      const next = { ...typed, ...part };
      const isSame = JSON.stringify(identityOf(next)) === JSON.stringify(identity);
      const emptied = Object.fromEntries(Object.keys(found).map((name) => [name, '']));
      setTyped(isSame ? next : { ...next, ...emptied });
    },
    isLookingUp,
    isNameLocked: !!vendor || isLookingUp || ownerSourceName !== null,
    isCodeLocked: isLookingUp || hasFound,
  };
}

type VendorFormSheetProps = {
  /** Without a vendor it is a new one. */
  vendor?: OwnerSource;
  onClose: () => void;
};

export function VendorFormSheet({ vendor, onClose }: VendorFormSheetProps) {
  const { form, change, changeIdentity, ...state } = useVendorForm(vendor);
  const saving = useFormSave();
  const add = useAddVendor();
  const update = useUpdateVendor();
  const busy = add.isPending || update.isPending;

  const save = () =>
    saving.save({
      problem: vendorFormProblem(form, !vendor),
      write: () =>
        vendor ? update.mutateAsync({ ...vendor, ...vendorEdit(vendor, form) }) : add.mutateAsync(form),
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
      <TextField
        {...NUMBER}
        testID="input-vendor-national-code"
        label={TEXTS.nationalCode}
        maxLength={10}
        editable={!vendor}
        value={form.nationalCode}
        onChangeText={(nationalCode) => changeIdentity({ nationalCode })}
      />
      <TextField
        {...NUMBER}
        testID="input-vendor-national-id"
        label={TEXTS.nationalId}
        maxLength={11}
        editable={!vendor}
        value={form.nationalId}
        onChangeText={(nationalId) => changeIdentity({ nationalId })}
      />
      {state.isLookingUp && <Skeleton height={36} />}
      <TextField
        testID="input-vendor-name"
        label={TEXTS.name}
        editable={!state.isNameLocked}
        value={form.ownerSourceName}
        onChangeText={(ownerSourceName) => change({ ownerSourceName })}
      />
      <TextField
        testID="input-vendor-nick"
        label={TEXTS.nickName}
        value={form.nickName}
        onChangeText={(nickName) => change({ nickName })}
      />
      <TextField
        {...NUMBER}
        testID="input-vendor-detail"
        label={TEXTS.detailCode}
        editable={!state.isCodeLocked}
        value={form.detailCode}
        onChangeText={(detailCode) => change({ detailCode })}
      />
      <CheckRow
        testID="check-vendor-active"
        label={TEXTS.active}
        checked={form.isActive}
        onChange={(isActive) => change({ isActive })}
      />
      <CheckRow
        testID="check-vendor-selectable"
        label={TEXTS.selectable}
        checked={form.isBuyerSelectable}
        onChange={(isBuyerSelectable) => change({ isBuyerSelectable })}
      />
      <CheckRow
        testID="check-vendor-freight"
        label={TEXTS.freight}
        checked={form.isFreightCostReimbursable}
        onChange={(isFreightCostReimbursable) => change({ isFreightCostReimbursable })}
      />
      {form.isBuyerSelectable && <PurchaseFields form={form} change={change} />}
    </FormSheet>
  );
}

type PurchaseFieldsProps = { form: VendorForm; change: (part: Partial<VendorForm>) => void };

/** What a supplier needs whom customers may choose. */
function PurchaseFields({ form, change }: PurchaseFieldsProps) {
  const warehouses = useWarehouses({});
  const chosen = form.defaultPurchaseWarehouseId;
  return (
    <>
      <InlineMessage tone="warning" text={TEXTS.nameIsShown} />
      <TextField
        testID="input-vendor-commission"
        label={TEXTS.commission}
        ltr
        keyboardType="decimal-pad"
        value={form.purchaseCommissionPercent}
        onChangeText={(purchaseCommissionPercent) => change({ purchaseCommissionPercent })}
        trailing={<AppText tone="muted">{TEXTS.percent}</AppText>}
      />
      <FormSection title={TEXTS.warehouse}>
        {warehouses.isLoading ? (
          <Skeleton height={44} />
        ) : (
          <SearchableChoiceList
            testID="vendor-warehouse"
            mode="single"
            options={(warehouses.data ?? []).map(({ warehouseId, warehouseName }) => ({
              value: warehouseId,
              label: warehouseName || MISSING,
            }))}
            selected={chosen ? [chosen] : []}
            onChange={([warehouse = '']) => change({ defaultPurchaseWarehouseId: warehouse })}
            searchPlaceholder="جستجوی انبار"
            listTitle="انبارها"
            emptyText="انباری پیدا نشد."
          />
        )}
      </FormSection>
    </>
  );
}
