/*
 * Lets the user edit the debt filters as a draft that stays inside the sheet. The draft starts
 * from the given value, each input writes its own field back into it through change, and the
 * caller hears of it only through onApply. Closing passes nothing on, so unapplied edits go when
 * the sheet is unmounted. The variant decides which sections are offered.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DateRangeField } from '@/design/calendar/DateRangeField';
import { wholeRialProblem } from '@/design/format/money';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { showMistake } from '@/design/inputs/FieldError';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { useTheme } from '@/design/theme';
import { AGING_CHOICES, EMPTY_SHEET_FILTERS } from './filters';
import type { DebtFilterInput, DebtSheetFilters, DebtVariantKey } from './records';
import { DEBT_VARIANTS } from './variants';

const TEXTS = {
  title: 'فیلترهای بدهی‌ها',
  aging: 'بازهٔ سن بدهی',
  codes: 'کد و شماره فاکتور',
  code: 'کد تفصیلی',
  purchaseInvoice: 'شماره فاکتور خرید',
  salesInvoice: 'شماره فاکتور فروش',
  description: 'شرح',
  amount: 'مبلغ بدهی (ریال)',
  overdue: 'روز معوق',
  due: 'تاریخ سررسید',
  from: 'از',
  to: 'تا',
  clear: 'پاک کردن',
  apply: 'اعمال فیلترها',
} as const;

/**
 * The keyboard type only suggests digits; other text can still arrive, for instance by pasting.
 * Such text is kept in the draft as typed and is read as no restriction later on.
 */
const NUMBER_INPUT = { ltr: true, keyboardType: 'number-pad' } as const;

/**
 * Picks out the fields that hold plain text. A field whose type isn't a string maps to never and
 * so drops out of the union, as the due dates do because they may be null. This lets the text
 * inputs use advanced[field] as their value without a check.
 */
type TypedField = {
  [Field in keyof DebtFilterInput]: DebtFilterInput[Field] extends string ? Field : never;
}[keyof DebtFilterInput];

type DebtFilterSheetProps = {
  variant?: DebtVariantKey;
  value: DebtSheetFilters;
  onApply: (filters: DebtSheetFilters) => void;
  onClose: () => void;
};

/**
 * The payable variant offers three code and invoice fields, the other one a single text. Both
 * branches write the same description field under different labels. The amount section depends on
 * the variant's own list of fields.
 */
export function DebtFilterSheet({ variant = 'payable', value, onApply, onClose }: DebtFilterSheetProps) {
  const { space } = useTheme();
  // The value is read on the first render only. A later change of it doesn't reach a mounted
  // sheet, so the sheet has to be mounted anew to start from the applied filters.
  const [{ aging, advanced }, setDraft] = useState(value);
  // Merges on both levels: typing an amount keeps the chosen aging and the other advanced fields.
  // Working from the previous draft means that two changes made before the next render both count.
  const change = (part: Partial<DebtFilterInput>) =>
    setDraft((draft) => ({ ...draft, advanced: { ...draft.advanced, ...part } }));
  const textField = (field: TypedField, testID: string, label: string, input?: typeof NUMBER_INPUT) => (
    <TextField
      {...input}
      testID={`debts-filter-${testID}`}
      label={label}
      value={advanced[field]}
      onChangeText={(text) => change({ [field]: text })}
    />
  );
  const numberField = (field: TypedField, testID: string, label: string) =>
    textField(field, testID, label, NUMBER_INPUT);
  // The problem is worked out from the draft on each render, so the message under the field
  // follows the typing.
  const moneyField = (field: 'amountFrom' | 'amountTo', testID: string, label: string) => (
    <MoneyField
      testID={`debts-filter-${testID}`}
      label={label}
      value={advanced[field]}
      error={wholeRialProblem(advanced[field])}
      onChange={(amount) => change({ [field]: amount })}
    />
  );
  const range = (from: ReactNode, to: ReactNode) => (
    <View style={[styles.range, { gap: space[2] }]}>
      <View style={styles.end}>{from}</View>
      <View style={styles.end}>{to}</View>
    </View>
  );
  // Covers both ends of the amount even when their section isn't shown. It uses the same check as
  // the fields, so what blocks applying is also what they display.
  const hasProblem = [advanced.amountFrom, advanced.amountTo].some((amount) => wholeRialProblem(amount));
  return (
    <FilterSheet
      testID="sheet-debts-filters"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-debts-filters-clear',
        title: TEXTS.clear,
        // Clearing applies at once: it skips the draft and the amount check and hands the caller
        // the shared empty filters.
        onPress: () => onApply(EMPTY_SHEET_FILTERS),
      }}
      apply={{
        testID: 'btn-debts-filters-apply',
        title: TEXTS.apply,
        // With a problem in an amount onApply isn't called, so the caller keeps its old filters
        // and the draft stays as it was typed.
        onPress: () => (hasProblem ? showMistake() : onApply({ aging, advanced })),
      }}
    >
      <FormSection title={TEXTS.aging}>
        <ChipGroup
          testID="debts-filter-aging"
          accessibilityLabel={TEXTS.aging}
          options={AGING_CHOICES}
          value={aging}
          onChange={(next) => setDraft((draft) => ({ ...draft, aging: next }))}
        />
      </FormSection>
      {variant === 'payable' ? (
        <FormSection title={TEXTS.codes}>
          {numberField('buyerDetailCode', 'code', TEXTS.code)}
          {textField('description', 'description', TEXTS.purchaseInvoice)}
          {textField('salesInvoiceNo', 'sales-invoice', TEXTS.salesInvoice)}
        </FormSection>
      ) : (
        <FormSection title={TEXTS.description}>
          {textField('description', 'description', TEXTS.description)}
        </FormSection>
      )}
      {DEBT_VARIANTS[variant].fields.includes('amountFrom') && (
        <FormSection title={TEXTS.amount}>
          {range(
            moneyField('amountFrom', 'amount-from', TEXTS.from),
            moneyField('amountTo', 'amount-to', TEXTS.to),
          )}
        </FormSection>
      )}
      <FormSection title={TEXTS.overdue}>
        {range(
          numberField('overdueFrom', 'overdue-from', TEXTS.from),
          numberField('overdueTo', 'overdue-to', TEXTS.to),
        )}
      </FormSection>
      <FormSection title={TEXTS.due}>
        <DateRangeField
          testID="debts-filter-due-range"
          value={{ from: advanced.dueFrom, to: advanced.dueTo }}
          onChange={({ from, to }) => change({ dueFrom: from, dueTo: to })}
        />
      </FormSection>
    </FilterSheet>
  );
}

const styles = StyleSheet.create({ range: { flexDirection: 'row' }, end: { flex: 1 } });
