/*
 * Lets the user choose the kind of receivable and whether to see overdue ones alone. Choices
 * collect in a local draft and reach the owner through onApply; clearing skips the draft and
 * applies at once.
 */
import { useState } from 'react';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { type FollowupFilters, KIND_OPTIONS, NO_FILTERS } from './rules';

const TEXTS = {
  title: 'فیلتر پیگیری مطالبات',
  kind: 'نوع مطالبه',
  onlyOverdue: 'فقط سررسیدگذشته',
  clear: 'پاک کردن',
  apply: 'اعمال فیلترها',
} as const;

type FollowupFilterSheetProps = {
  value: FollowupFilters;
  onApply: (filters: FollowupFilters) => void;
  onClose: () => void;
};

export function FollowupFilterSheet({ value, onApply, onClose }: FollowupFilterSheetProps) {
  // Seeded from the applied filters on mount alone, so a later change of value doesn't reach an
  // open sheet. Closing without applying hands nothing over.
  const [pending, setPending] = useState(value);
  return (
    <FilterSheet
      testID="sheet-receivables-filters"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-receivables-filters-clear',
        title: TEXTS.clear,
        // Starts from the applied value, not the draft, so unapplied choices are dropped while any
        // field that NO_FILTERS doesn't name is kept.
        onPress: () => onApply({ ...value, ...NO_FILTERS }),
      }}
      apply={{
        testID: 'btn-receivables-filters-apply',
        title: TEXTS.apply,
        // Hands over the whole draft in one go, so two changed filters make one update.
        onPress: () => onApply(pending),
      }}
    >
      <FormSection title={TEXTS.kind}>
        <ChipGroup
          testID="receivables-kind"
          accessibilityLabel={TEXTS.kind}
          options={KIND_OPTIONS}
          value={pending.kind}
          onChange={(kind) => setPending({ ...pending, kind })}
        />
      </FormSection>
      <CheckRow
        testID="receivables-only-overdue"
        label={TEXTS.onlyOverdue}
        checked={pending.onlyOverdue}
        onChange={(onlyOverdue) => setPending({ ...pending, onlyOverdue })}
      />
    </FilterSheet>
  );
}
