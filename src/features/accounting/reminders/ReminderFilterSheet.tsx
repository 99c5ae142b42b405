/*
 * Lets the user choose a start day and a severity for the reminder list. Changes gather in a
 * draft, and the caller's filters change through `onApply` alone, so closing the sheet hands
 * nothing over. The fields show the draft through converters from the rules and write it back
 * through their counterparts, so the draft keeps the form that the list request takes.
 */
import { useState } from 'react';
import { AppText } from '@/design/AppText';
import { DateField } from '@/design/calendar/DateField';
import { parseServerDate } from '@/design/format/dates';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import type { ReminderFilters } from './records';
import {
  EMPTY_REMINDER_FILTERS,
  fromDateParamOf,
  SEVERITY_OPTIONS,
  severityOptionOf,
  severityParamOf,
} from './rules';

const TEXTS = {
  title: 'فیلتر یادآورها',
  from: 'از تاریخ',
  fromLabel: 'از تاریخ؛ خالی یعنی ۳۰ روز اخیر',
  fromHint: 'خالی یعنی ۳۰ روز اخیر.',
  severity: 'شدت',
  severityLabel: 'شدت یادآور',
  clear: 'پاک کردن',
  apply: 'اعمال فیلترها',
} as const;

/**
 * `value` is the filter now in force. `onApply` gets a complete replacement and is expected to
 * close the sheet, since the sheet does not call `onClose` after it.
 */
type ReminderFilterSheetProps = {
  value: ReminderFilters;
  onApply: (filters: ReminderFilters) => void;
  onClose: () => void;
};

export function ReminderFilterSheet({ value, onApply, onClose }: ReminderFilterSheetProps) {
  // `value` seeds the draft on mount; a later change of the prop does not reach a sheet that is
  // already open.
  const [draft, setDraft] = useState(value);
  return (
    <FilterSheet
      testID="sheet-reminder-filters"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-reminder-filters-clear',
        title: TEXTS.clear,
        // Clearing takes effect at once and passes over the draft, without a press on apply.
        onPress: () => onApply(EMPTY_REMINDER_FILTERS),
      }}
      apply={{
        testID: 'btn-reminder-filters-apply',
        title: TEXTS.apply,
        onPress: () => onApply(draft),
      }}
    >
      <DateField
        testID="input-reminder-from"
        label={TEXTS.from}
        accessibilityLabel={TEXTS.fromLabel}
        value={parseServerDate(draft.fromDate)}
        onChange={(day) => setDraft({ ...draft, fromDate: fromDateParamOf(day) })}
      />
      <AppText variant="caption" tone="muted">
        {TEXTS.fromHint}
      </AppText>
      <FormSection title={TEXTS.severity}>
        <ChipGroup
          testID="reminder-severity"
          accessibilityLabel={TEXTS.severityLabel}
          options={SEVERITY_OPTIONS}
          value={severityOptionOf(draft)}
          onChange={(severity) => setDraft({ ...draft, severity: severityParamOf(severity) })}
        />
      </FormSection>
    </FilterSheet>
  );
}
