/*
 * Lets the user choose how many months the report covers. The choice stays in local state until
 * the apply button hands it to onApply; closing goes through onClose and passes nothing on.
 */
import { useState } from 'react';
import { AppText } from '@/design/AppText';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { DEFAULT_MONTHS, MONTH_CHOICES } from './rules';

const TEXTS = {
  title: 'بازه گزارش جریان نقدی',
  months: 'تعداد ماه‌های پیش رو',
  monthsLabel: 'بازه گزارش به ماه',
  note: 'مطالبات و بدهی‌های سررسیدگذشته همیشه در ردیف «سررسید گذشته» می‌آیند؛ اقلامِ دورتر از بازه در ردیف «پس از بازه» جمع می‌شوند.',
  reset: 'پیش‌فرض',
  resetLabel: 'بازگشت به بازه پیش‌فرض دوازده ماهه',
  apply: 'نمایش گزارش',
  applyLabel: 'نمایش گزارش با بازه انتخاب‌شده',
} as const;

type CashFlowFilterSheetProps = {
  /**
   * The window now in force, which is the chip ticked at opening.
   */
  months: number;
  /**
   * Both buttons end here; the caller is the one that closes the sheet.
   */
  onApply: (months: number) => void;
  onClose: () => void;
};

export function CashFlowFilterSheet({ months, onApply, onClose }: CashFlowFilterSheetProps) {
  // Takes its start value at mount only. A choice that was not applied is therefore lost when the
  // sheet unmounts, and the next opening starts from the window in force.
  const [pending, setPending] = useState(months);
  return (
    <FilterSheet
      testID="sheet-cash-flow-filters"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-cash-flow-filters-default',
        title: TEXTS.reset,
        accessibilityLabel: TEXTS.resetLabel,
        // Applies the default at once, whatever chip is pending.
        onPress: () => onApply(DEFAULT_MONTHS),
      }}
      apply={{
        testID: 'btn-cash-flow-filters-apply',
        title: TEXTS.apply,
        accessibilityLabel: TEXTS.applyLabel,
        onPress: () => onApply(pending),
      }}
    >
      <FormSection title={TEXTS.months}>
        <ChipGroup
          testID="cash-flow-filter-months"
          accessibilityLabel={TEXTS.monthsLabel}
          options={MONTH_CHOICES}
          value={pending}
          onChange={setPending}
        />
        <AppText variant="caption" tone="muted">
          {TEXTS.note}
        </AppText>
      </FormSection>
    </FilterSheet>
  );
}
