/*
 * Edits a draft of the cardex filters and hands it over when apply is pressed without a range
 * error. The year chips, the preset chips and the date field write into that one draft, the last
 * two into the same dates, so a preset fills the field and dates typed by hand can light up a
 * preset. Clearing and closing go straight to the caller and leave the draft behind.
 */
import { useState } from 'react';
import { DateRangeField } from '@/design/calendar/DateRangeField';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { FiscalYearChips } from '../stock/FiscalYearChips';
import { type CardexFilters, dateRangeError, presetDates, presetOf, RANGE_PRESETS } from './rules';

const TEXTS = {
  title: 'فیلترهای کاردکس',
  range: 'بازه زمانی',
  apply: 'اعمال فیلترها',
  clear: 'پاک کردن',
} as const;

type CardexFilterSheetProps = {
  value: CardexFilters;
  onApply: (filters: CardexFilters) => void;
  /** Takes the dates back at once. */
  onClear: () => void;
  onClose: () => void;
};

export function CardexFilterSheet({ value, onApply, onClear, onClose }: CardexFilterSheetProps) {
  // The prop is just the starting value: while the sheet stays mounted, a later change of it does
  // not reach the draft.
  const [filters, setFilters] = useState(value);
  const { dates } = filters;
  const error = dateRangeError(dates);
  // Taken once per drawing, so the chip that is lit and the dates a chip sets count from the same
  // day.
  const today = new Date();
  return (
    <FilterSheet
      testID="cardex-filter-sheet"
      title={TEXTS.title}
      onClose={onClose}
      reset={{ testID: 'btn-cardex-clear', title: TEXTS.clear, onPress: onClear }}
      apply={{
        testID: 'btn-cardex-apply',
        title: TEXTS.apply,
        onPress: () => {
          // With a range error the press hands nothing over, and the message stands at the date
          // field.
          if (!error) onApply(filters);
        },
      }}
    >
      <FiscalYearChips
        testID="cardex-fiscal-year"
        value={filters.fiscalYearId}
        onChange={(fiscalYearId) => setFilters({ ...filters, fiscalYearId })}
      />
      <FormSection title={TEXTS.range}>
        <ChipGroup
          testID="cardex-range"
          accessibilityLabel={TEXTS.range}
          options={RANGE_PRESETS}
          value={presetOf(dates, today)}
          onChange={(preset) => setFilters({ ...filters, dates: presetDates(preset, today) })}
        />
        <DateRangeField
          testID="input-cardex-range"
          value={dates}
          onChange={(range) => setFilters({ ...filters, dates: range })}
          error={error}
        />
      </FormSection>
    </FilterSheet>
  );
}
