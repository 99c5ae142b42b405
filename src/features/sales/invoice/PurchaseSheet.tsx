import { useState } from 'react';
import { useWarehouses } from '@/core/lookups/warehouses';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { DateField } from '@/design/calendar/DateField';
import { showToast } from '@/design/feedback/toast';
import { parseServerDate, toServerDate } from '@/design/format/dates';
import { TextField } from '@/design/inputs/TextField';
import { onlyOr, SelectField } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useSaleKind } from '../kinds';
import {
  DESCRIPTION_MAX_LENGTH,
  defaultPurchaseValues,
  type PurchasePreset,
  type PurchaseValues,
  purchaseErrors,
  purchaseOrderBody,
  sourceOptionsOf,
} from './purchase';
import { usePurchaseSources, useRegisterPurchase } from './queries';
import { warehouseOptionsOf } from './rules';

const TEXTS = {
  title: 'افزودن فاکتور خرید',
  source: 'نام منبع',
  chooseSource: 'نام منبع خود را انتخاب نمایید',
  refNo: 'شماره فاکتور *',
  typeRefNo: 'شماره فاکتور را وارد نمایید',
  warehouse: 'نام انبار',
  chooseWarehouse: 'انبار خود را انتخاب نمایید',
  issueDate: 'تاریخ صدور',
  description: 'توضیحات فاکتور',
  submit: 'افزودن فاکتور خرید',
  cancel: 'انصراف',
  registered: 'فاکتور خرید افزوده شد.',
} as const;

type PurchaseSheetProps = {
  orderHeaderId: string;
  preset: PurchasePreset | null;
  onClose: () => void;
};

/** Registers the purchase invoice by which the seller gets what an order sells. */
export function PurchaseSheet({ orderHeaderId, preset, onClose }: PurchaseSheetProps) {
  const { service, category } = useSaleKind();
  const [form, setForm] = useState(() => ({
    values: defaultPurchaseValues(preset, new Date()),
    tried: false,
  }));
  const { isPending, mutateAsync } = useRegisterPurchase(orderHeaderId);
  const change = (part: Partial<PurchaseValues>) =>
    setForm((current) => ({ ...current, values: { ...current.values, ...part } }));

  const sources = usePurchaseSources();
  const sourceOptions = sourceOptionsOf(sources.data ?? [], preset);
  const warehouses = useWarehouses({}, !service);
  const warehouseOptions = warehouseOptionsOf(warehouses.data);
  const values = {
    ...form.values,
    ownerSourceId: onlyOr(form.values.ownerSourceId, sourceOptions),
    warehouseId: onlyOr(form.values.warehouseId, warehouseOptions),
  };
  const errors = form.tried ? purchaseErrors(values, service, new Date()) : {};

  const submit = async () => {
    setForm({ ...form, tried: true });
    if (Object.keys(purchaseErrors(values, service, new Date())).length) return;
    try {
      await mutateAsync(purchaseOrderBody(orderHeaderId, values, category, service));
      showToast(TEXTS.registered);
      onClose();
    } catch {
      // The service client has told it, and the form keeps what was typed.
    }
  };

  return (
    <BottomSheet
      visible
      testID="sheet-purchase"
      title={TEXTS.title}
      busy={isPending}
      onClose={onClose}
      footer={
        <SheetActions
          secondary={{
            testID: 'btn-purchase-cancel',
            title: TEXTS.cancel,
            disabled: isPending,
            onPress: onClose,
          }}
          primary={{
            testID: 'btn-purchase-submit',
            title: TEXTS.submit,
            loading: isPending,
            disabled: isPending,
            onPress: submit,
          }}
        />
      }
    >
      <SelectField
        testID="select-purchase-source"
        label={TEXTS.source}
        required
        placeholder={TEXTS.chooseSource}
        options={sourceOptions}
        value={values.ownerSourceId}
        onChange={(ownerSourceId) => change({ ownerSourceId })}
        error={errors.ownerSourceId}
        disabled={!!preset?.ownerSourceId}
        query={sources}
      />
      <TextField
        testID="input-purchase-ref-no"
        label={TEXTS.refNo}
        placeholder={TEXTS.typeRefNo}
        ltr
        autoCapitalize="none"
        value={values.refNo}
        onChangeText={(refNo) => change({ refNo })}
        error={errors.refNo}
      />
      {!service && (
        <SelectField
          testID="select-purchase-warehouse"
          label={TEXTS.warehouse}
          required
          placeholder={TEXTS.chooseWarehouse}
          options={warehouseOptions}
          value={values.warehouseId}
          onChange={(warehouseId) => change({ warehouseId })}
          error={errors.warehouseId}
          disabled={!!preset?.warehouseId}
          query={warehouses}
        />
      )}
      <DateField
        testID="input-purchase-issue-date"
        label={TEXTS.issueDate}
        value={parseServerDate(values.issueDate)}
        onChange={(date) => change({ issueDate: date ? toServerDate(date) : '' })}
        error={errors.issueDate}
      />
      <TextField
        testID="input-purchase-description"
        label={TEXTS.description}
        placeholder={TEXTS.description}
        multiline
        numberOfLines={4}
        maxLength={DESCRIPTION_MAX_LENGTH}
        value={values.factorDescription}
        onChangeText={(factorDescription) => change({ factorDescription })}
        error={errors.factorDescription}
      />
      <AppText variant="caption" tone="muted">
        {toPersianDigits(`${values.factorDescription.length} از ${DESCRIPTION_MAX_LENGTH} نویسه`)}
      </AppText>
    </BottomSheet>
  );
}
