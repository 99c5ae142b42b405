/*
 * Takes the details of a purchase invoice in a sheet and registers it for an order.
 * `usePurchaseForm` keeps the raw input and derives from it, at every render, the values, the
 * options and the errors that the fields show. Submitting first checks, then sends the values
 * together with the order's lines, and closes the sheet only on success. A service has no
 * warehouse, so both its field and the reading of its options depend on `service`.
 */
import { useState } from 'react';
import { useWarehouses } from '@/core/lookups/warehouses';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { DateField } from '@/design/calendar/DateField';
import { showToast } from '@/design/feedback/toast';
import { parseServerDate, toServerDate } from '@/design/format/dates';
import { showMistake } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { onlyOr, SelectField } from '@/design/pickers/SelectField';
import { useSaleKind } from '../kinds';
import { InvoiceFormSheet } from './InvoiceFormSheet';
import {
  DESCRIPTION_MAX_LENGTH,
  defaultPurchaseValues,
  type PurchasePreset,
  type PurchaseValues,
  purchaseErrors,
  purchaseOrderBody,
  sourceOptionsOf,
} from './purchase';
import { useInvoiceLines, usePurchaseSources, useRegisterPurchase } from './queries';
import { warehouseOptionsOf } from './rules';

const TEXTS = {
  title: 'افزودن فاکتور خرید',
  source: 'نام منبع',
  chooseSource: 'نام منبع خود را انتخاب نمایید',
  refNo: 'شماره فاکتور',
  typeRefNo: 'شماره فاکتور را وارد نمایید',
  warehouse: 'نام انبار',
  chooseWarehouse: 'انبار خود را انتخاب نمایید',
  issueDate: 'تاریخ صدور',
  description: 'توضیحات فاکتور',
  submit: 'افزودن فاکتور خرید',
  registered: 'فاکتور خرید افزوده شد.',
} as const;

type PurchaseSheetProps = {
  orderHeaderId: string;
  /**
   * A source or warehouse named by the preset is settled: its select stays disabled. Null leaves
   * both open to choice.
   */
  preset: PurchasePreset | null;
  onClose: () => void;
};

/** Registers the purchase invoice by which the seller gets what an order sells. */
export function PurchaseSheet({ orderHeaderId, preset, onClose }: PurchaseSheetProps) {
  const { service, category } = useSaleKind();
  const { values, errors, change, check, sources, warehouses } = usePurchaseForm(preset);
  const { isPending, error, mutateAsync } = useRegisterPurchase(orderHeaderId);
  const { data } = useInvoiceLines(orderHeaderId);
  // Only the first render counts: the lines stay as they were when the sheet was mounted, whatever
  // is read later. If they were not loaded by then, `undefined` is sent.
  const [lines] = useState(data?.rows);

  const submit = async () => {
    // `check` also makes the errors visible, so it has to run before anything else, and no request
    // leaves while a field is wrong.
    if (!check()) return showMistake();
    try {
      // `mutateAsync` rejects when the write fails, which skips the toast and the closing below.
      // With `mutate` both would run before the answer is known.
      await mutateAsync({ purchase: purchaseOrderBody(orderHeaderId, values, category, service), lines });
      showToast(TEXTS.registered);
      onClose();
    } catch {
      // The sheet shows it, and keeps what was typed.
    }
  };

  return (
    <InvoiceFormSheet
      testID="sheet-purchase"
      title={TEXTS.title}
      busy={isPending}
      form={values}
      error={error}
      onClose={onClose}
      cancelTestID="btn-purchase-cancel"
      submit={{ testID: 'btn-purchase-submit', title: TEXTS.submit, onPress: submit }}
    >
      <SelectField
        testID="select-purchase-source"
        label={TEXTS.source}
        required
        placeholder={TEXTS.chooseSource}
        value={values.ownerSourceId}
        onChange={(ownerSourceId) => change({ ownerSourceId })}
        error={errors.ownerSourceId}
        disabled={isPending || !!preset?.ownerSourceId}
        {...sources}
      />
      <TextField
        testID="input-purchase-ref-no"
        label={TEXTS.refNo}
        required
        placeholder={TEXTS.typeRefNo}
        ltr
        autoCapitalize="none"
        editable={!isPending}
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
          value={values.warehouseId}
          onChange={(warehouseId) => change({ warehouseId })}
          error={errors.warehouseId}
          disabled={isPending || !!preset?.warehouseId}
          {...warehouses}
        />
      )}
      <DateField
        testID="input-purchase-issue-date"
        label={TEXTS.issueDate}
        value={parseServerDate(values.issueDate)}
        disabled={isPending}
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
        editable={!isPending}
        value={values.factorDescription}
        onChangeText={(factorDescription) => change({ factorDescription })}
        error={errors.factorDescription}
      />
      <AppText variant="caption" tone="muted">
        {toPersianDigits(`${values.factorDescription.length} از ${DESCRIPTION_MAX_LENGTH} نویسه`)}
      </AppText>
    </InvoiceFormSheet>
  );
}

/** What is typed of a purchase, with the sources and warehouses to choose from. */
function usePurchaseForm(preset: PurchasePreset | null) {
  const { service } = useSaleKind();
  // The defaults are worked out once, at the first render. A preset that changes while the sheet
  // is mounted is not taken over, so typed input is never overwritten by it.
  const [typed, setTyped] = useState(() => defaultPurchaseValues(preset, new Date()));
  // Keeps a fresh form free of errors until the first press of submit; from then on they follow
  // each change.
  const [tried, setTried] = useState(false);

  const sourceQuery = usePurchaseSources();
  // While the sources are being read the list is built from nothing but the preset.
  const sources = { query: sourceQuery, options: sourceOptionsOf(sourceQuery.data ?? [], preset) };
  // The second argument is false for a service, for which the sheet shows no warehouse field.
  const warehouseQuery = useWarehouses({}, !service);
  const warehouses = { query: warehouseQuery, options: warehouseOptionsOf(warehouseQuery.data) };
  // Both ids pass through `onlyOr` with the current options at each render, while `typed` keeps
  // the raw choice. The fields, the errors and the sent body therefore have to use `values`;
  // reading `typed` directly could give a different id.
  const values: PurchaseValues = {
    ...typed,
    ownerSourceId: onlyOr(typed.ownerSourceId, sources.options),
    warehouseId: onlyOr(typed.warehouseId, warehouses.options),
  };
  // Worked out even while hidden, as `check` needs the result at the first press. The time is
  // taken anew, so a sheet left open is judged by the present moment and not by when it was
  // opened.
  const errors = purchaseErrors(values, service, new Date());
  return {
    values,
    errors: tried ? errors : {},
    sources,
    warehouses,
    // Builds on the latest state, so two changes within one render both survive. Fields outside
    // `part` stay as they are.
    change: (part: Partial<PurchaseValues>) => setTyped((current) => ({ ...current, ...part })),
    /** Shows from now on what is wrong, and tells whether nothing is. */
    check(): boolean {
      // Takes effect at the next render, so the line below must look at the full `errors` and not
      // at the filtered ones returned above.
      setTried(true);
      // Counts keys and not messages: `purchaseErrors` must leave out a correct field altogether,
      // because even a key with an undefined message would block the submit.
      return !Object.keys(errors).length;
    },
  };
}
