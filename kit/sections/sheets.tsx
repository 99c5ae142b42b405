import { useState } from 'react';
import { View } from 'react-native';
import { AppButton } from '@/design/feedback/AppButton';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { TextField } from '@/design/inputs/TextField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterButton } from '@/design/sheets/FilterButton';
import { FormSection } from '@/design/sheets/FormSection';
import { SortDropdown } from '@/design/sheets/SortDropdown';

const SORTS = [
  { value: 'newest', label: 'جدیدترین' },
  { value: 'oldest', label: 'قدیمی‌ترین' },
  { value: 'price_desc', label: 'گران‌ترین' },
] as const;

export function SheetsSection() {
  const [open, setOpen] = useState(false);
  const [sort, setSort] = useState<(typeof SORTS)[number]['value']>('newest');
  const [state, setState] = useState('open');
  const [onlyMine, setOnlyMine] = useState(false);
  const [note, setNote] = useState('');
  return (
    <>
      <View style={{ flexDirection: 'row', gap: 8 }}>
        <FilterButton count={onlyMine ? 1 : 0} onPress={() => setOpen(true)} testID="kit-filter" />
        <FilterButton count={3} onPress={() => setOpen(true)} />
        <SortDropdown options={SORTS} value={sort} onChange={setSort} testID="kit-sort" />
      </View>
      <CheckRow label="فقط کالاهای موجود" checked onChange={() => {}} />
      <CheckRow label="فقط کالاهای تخفیف‌دار" checked={false} onChange={() => {}} />
      <BottomSheet
        visible={open}
        title="فیلتر سفارش‌ها"
        onClose={() => setOpen(false)}
        testID="kit-sheet"
        footer={
          <>
            <View style={{ flex: 1 }}>
              <AppButton title="پاک کردن" variant="secondary" onPress={() => setOnlyMine(false)} />
            </View>
            <View style={{ flex: 2 }}>
              <AppButton title="اعمال" onPress={() => setOpen(false)} />
            </View>
          </>
        }
      >
        <FormSection title="وضعیت">
          <ChipGroup
            options={[
              { value: 'open', label: 'باز' },
              { value: 'done', label: 'بسته' },
            ]}
            value={state}
            onChange={setState}
            accessibilityLabel="وضعیت"
          />
        </FormSection>
        <FormSection title="مالک">
          <CheckRow label="سفارش‌های من" checked={onlyMine} onChange={setOnlyMine} testID="kit-mine" />
        </FormSection>
        <TextField label="یادداشت" value={note} onChangeText={setNote} placeholder="متن یادداشت" />
      </BottomSheet>
    </>
  );
}
