import { useState } from 'react';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { STATUS_OPTIONS, type StatusFilter } from './customers';

const TEXTS = {
  title: 'فیلترها',
  status: 'وضعیت',
  clear: 'حذف فیلترها',
  apply: 'اعمال',
} as const;

type CreditFilterSheetProps = {
  status: StatusFilter;
  onApply: (status: StatusFilter) => void;
  onClose: () => void;
};

export function CreditFilterSheet({ status, onApply, onClose }: CreditFilterSheetProps) {
  const [chosen, choose] = useState(status);
  return (
    <BottomSheet
      visible
      testID="sheet-credits-filter"
      title={TEXTS.title}
      onClose={onClose}
      footer={
        <>
          <AppButton
            testID="btn-credits-filter-clear"
            variant="secondary"
            title={TEXTS.clear}
            onPress={() => choose('all')}
          />
          <AppButton
            testID="btn-credits-filter-apply"
            title={TEXTS.apply}
            onPress={() => {
              onApply(chosen);
              onClose();
            }}
          />
        </>
      }
    >
      <AppText variant="label">{TEXTS.status}</AppText>
      <ChipGroup
        testID="credits-filter-status"
        accessibilityLabel={TEXTS.status}
        options={STATUS_OPTIONS}
        value={chosen}
        onChange={choose}
      />
    </BottomSheet>
  );
}
