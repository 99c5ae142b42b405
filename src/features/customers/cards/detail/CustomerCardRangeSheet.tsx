/*
 * Lets the user choose the range of the account statement, by a preset chip or by two dates. Both
 * inputs write to one draft, which reaches the caller through onApply when the apply button is
 * pressed.
 */
import { useState } from 'react';
import { DateRangeField } from '@/design/calendar/DateRangeField';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { type ChosenRange, datesOf, FISCAL_YEAR, RANGE_OPTIONS, rangeProblemOf } from './range';

const TITLE = 'بازهٔ گردش حساب';

type CustomerCardRangeSheetProps = {
  range: ChosenRange;
  onApply: (range: ChosenRange) => void;
  onClose: () => void;
};

export function CustomerCardRangeSheet({ range, onApply, onClose }: CustomerCardRangeSheetProps) {
  // The prop only seeds the draft, so a later change of range does not reach a mounted sheet.
  // Preset and dates are replaced together: a chip brings its own dates, and a picked date turns
  // the preset to custom.
  const [{ preset, dates }, choose] = useState(range);
  return (
    <FilterSheet
      testID="sheet-customer-card-range"
      title={TITLE}
      onClose={onClose}
      reset={{
        testID: 'btn-customer-card-range-clear',
        title: 'پاک کردن',
        // Applies the fiscal year at once and leaves the draft as it is.
        onPress: () => onApply(FISCAL_YEAR),
      }}
      apply={{
        testID: 'btn-customer-card-range-apply',
        title: 'اعمال',
        onPress: () => onApply({ preset, dates }),
      }}
    >
      <FormSection title={TITLE}>
        <ChipGroup
          testID="customer-card-range"
          accessibilityLabel={TITLE}
          options={RANGE_OPTIONS}
          value={preset}
          onChange={(chosen) => choose({ preset: chosen, dates: datesOf(chosen) })}
        />
      </FormSection>
      <DateRangeField
        testID="input-customer-card-range"
        value={{ from: dates.fromDate, to: dates.toDate }}
        error={rangeProblemOf(dates)}
        onChange={({ from, to }) => choose({ preset: 'custom', dates: { fromDate: from, toDate: to } })}
      />
    </FilterSheet>
  );
}
