/*
 * Lets the user choose a credit status as a draft and hands it to the caller only when it is
 * applied. Closing the sheet in another way leaves the caller's filter as it was.
 */
import { useState } from 'react';
import { AppText } from '@/design/AppText';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { STATUS_OPTIONS, type StatusFilter } from './customers';

const TEXTS = {
  status: 'وضعیت',
  clear: 'حذف فیلترها',
} as const;

type CreditFilterSheetProps = {
  status: StatusFilter;
  onApply: (status: StatusFilter) => void;
  onClose: () => void;
};

export function CreditFilterSheet({ status, onApply, onClose }: CreditFilterSheetProps) {
  // The prop is read on mount only; later changes to it do not reach the draft.
  const [chosen, choose] = useState(status);
  return (
    <FilterSheet
      testID="sheet-credits-filter"
      onClose={onClose}
      reset={{ testID: 'btn-credits-filter-clear', title: TEXTS.clear, onPress: () => choose('all') }}
      apply={{
        testID: 'btn-credits-filter-apply',
        // The clear button only sets the draft to 'all', so clearing takes effect through this
        // press too.
        onPress: () => {
          onApply(chosen);
          onClose();
        },
      }}
    >
      <AppText variant="label">{TEXTS.status}</AppText>
      <ChipGroup
        testID="credits-filter-status"
        accessibilityLabel={TEXTS.status}
        options={STATUS_OPTIONS}
        value={chosen}
        onChange={choose}
      />
    </FilterSheet>
  );
}
