/*
 * Edits the parameters of a financial statement in a sheet: the period, whether only balanced
 * documents count, and an optional period to compare with. Changes gather in a local draft and
 * reach the parent through onApply, while closing hands nothing back. Mistakes are worked out on
 * each render but stay hidden until the first attempt to apply, after which they follow the edits.
 */
import { useState } from 'react';
import type { FiscalYear } from '@/core/lookups/fiscalYears';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { DateRangeField } from '@/design/calendar/DateRangeField';
import { showMistake } from '@/design/inputs/FieldError';
import { firstMistake } from '@/design/inputs/mistakes';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import {
  DEFAULT_STATEMENT_FORM,
  type StatementForm,
  type StatementRangeErrors,
  validateStatementRange,
} from './rules';

const TEXTS = {
  title: 'پارامترهای صورت‌های مالی',
  period: 'بازه گزارش',
  periodHelp: 'بدون تاریخ، بازه سال مالی پیش‌فرض گزارش می‌شود.',
  documents: 'اسناد',
  balanced: 'فقط اسناد تراز',
  balancedHelp: 'اسناد ناتراز از محاسبه کنار گذاشته می‌شوند.',
  compare: 'مقایسه',
  withCompare: 'مقایسه با بازه دیگر',
  compareFrom: 'مقایسه از تاریخ',
  compareTo: 'مقایسه تا تاریخ',
  compareHelp: (year: string) => `بازه مقایسه باید داخل سال مالی ${year} باشد.`,
  reset: 'پیش‌فرض',
  resetLabel: 'بازگشت به پارامترهای پیش‌فرض',
  apply: 'نمایش گزارش',
} as const;

/**
 * Reading period or compare from this gives undefined, so the fields show no error before the
 * first attempt.
 */
const NO_ERRORS: StatementRangeErrors = {};

type StatementFilterSheetProps = {
  value: StatementForm;
  /** The default year; without it a comparison isn't held against any. */
  fiscalYear: FiscalYear | null;
  /**
   * Receives the whole form, not just the changed part. The sheet doesn't call onClose afterwards,
   * so closing it is up to the parent.
   */
  onApply: (form: StatementForm) => void;
  onClose: () => void;
};

export function StatementFilterSheet({ value, fiscalYear, onApply, onClose }: StatementFilterSheetProps) {
  // The prop only seeds the draft when the sheet mounts; a later change of value doesn't reach it.
  const [form, setForm] = useState(value);
  const [isTried, setIsTried] = useState(false);
  // Merges into the draft of the current render, so fields that change together must come in one
  // call, as both ends of a date range do.
  const change = (part: Partial<StatementForm>) => setForm({ ...form, ...part });
  // Checked against the draft of this same render, so what apply hands over is exactly what was
  // checked.
  const found = validateStatementRange(form, fiscalYear);
  const errors = isTried ? found : NO_ERRORS;

  function apply() {
    // Comes before the check, so that a refused attempt also makes the mistakes visible next to
    // their fields.
    setIsTried(true);
    if (firstMistake(found)) showMistake();
    else onApply(form);
  }

  // Unticking the comparison hides its period but leaves both dates in the draft, so ticking it
  // again brings them back.
  return (
    <FilterSheet
      testID="sheet-financial-statements-filters"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-financial-statements-filters-clear',
        title: TEXTS.reset,
        accessibilityLabel: TEXTS.resetLabel,
        // Hands over the defaults at once, bypassing the draft and its check, so a mistake in the
        // draft can't block the reset.
        onPress: () => onApply(DEFAULT_STATEMENT_FORM),
      }}
      apply={{ testID: 'btn-financial-statements-filters-apply', title: TEXTS.apply, onPress: apply }}
    >
      <FormSection title={TEXTS.period}>
        <DateRangeField
          testID="financial-statements-filter-period"
          value={{ from: form.fromDate, to: form.toDate }}
          onChange={({ from, to }) => change({ fromDate: from, toDate: to })}
          error={errors.period}
        />
        <Help text={TEXTS.periodHelp} />
      </FormSection>
      <FormSection title={TEXTS.documents}>
        <CheckRow
          testID="financial-statements-filter-balanced"
          label={TEXTS.balanced}
          checked={form.isBalanced}
          onChange={(isBalanced) => change({ isBalanced })}
        />
        <Help text={TEXTS.balancedHelp} />
      </FormSection>
      <FormSection title={TEXTS.compare}>
        <CheckRow
          testID="financial-statements-filter-compare"
          label={TEXTS.withCompare}
          checked={form.withCompare}
          onChange={(withCompare) => change({ withCompare })}
        />
        {form.withCompare && (
          <>
            <DateRangeField
              testID="financial-statements-filter-compare-period"
              fromLabel={TEXTS.compareFrom}
              toLabel={TEXTS.compareTo}
              value={{ from: form.compareFromDate, to: form.compareToDate }}
              onChange={({ from, to }) => change({ compareFromDate: from, compareToDate: to })}
              error={errors.compare}
            />
            {fiscalYear && <Help text={TEXTS.compareHelp(toPersianDigits(fiscalYear.fiscalYear ?? ''))} />}
          </>
        )}
      </FormSection>
    </FilterSheet>
  );
}

const Help = ({ text }: { text: string }) => (
  <AppText variant="caption" tone="muted">
    {text}
  </AppText>
);
