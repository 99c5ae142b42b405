/*
 * Lets the user pick filters for the buyer list by status, province, city and grade. The choices
 * gather in a draft inside the sheet, and the caller hears of them only when they are applied. The
 * city depends on the province: its list is loaded for the chosen province and its field is
 * disabled until there is one.
 */
import { useState } from 'react';
import { useShopGrades } from '@/core/lookups/grades';
import { useCities, useProvinces } from '@/core/lookups/places';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { SelectField, type SelectOption } from '@/design/pickers/SelectField';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import type { BuyerFilters } from './records';
import { NO_BUYER_FILTERS } from './rules';

const TEXTS = {
  title: 'فیلتر مشتریان',
  status: 'وضعیت',
  statusLabel: 'وضعیت مشتری',
  province: 'استان',
  allProvinces: 'همهٔ استان‌ها',
  city: 'شهر',
  allCities: 'همهٔ شهرها',
  provinceFirst: 'اول استان را انتخاب کنید',
  grade: 'گرید مشتری',
  allGrades: 'همهٔ گریدها',
  apply: 'اعمال فیلتر',
} as const;

/**
 * The satisfies check ties each value to the status type of the filters, while as const keeps the
 * literals for the control.
 */
const STATUSES = [
  { value: 'all', label: 'همه' },
  { value: 'active', label: 'فعال' },
  { value: 'inactive', label: 'غیرفعال' },
] as const satisfies { value: BuyerFilters['status']; label: string }[];

type BuyerFilterSheetProps = {
  value: BuyerFilters;
  onApply: (filters: BuyerFilters) => void;
  onClose: () => void;
};

export function BuyerFilterSheet({ value, onApply, onClose }: BuyerFilterSheetProps) {
  // Starts from the applied filters and is then independent of them. Clearing resets only this
  // draft, so the list stays as it was until apply is pressed, and closing drops the draft.
  const [draft, setDraft] = useState(value);
  return (
    <FilterSheet
      testID="sheet-buyer-filters"
      title={TEXTS.title}
      onClose={onClose}
      reset={{ testID: 'btn-buyer-filters-clear', onPress: () => setDraft(NO_BUYER_FILTERS) }}
      apply={{ testID: 'btn-buyer-filters-apply', title: TEXTS.apply, onPress: () => onApply(draft) }}
    >
      <FilterFields draft={draft} change={(part) => setDraft({ ...draft, ...part })} />
    </FilterSheet>
  );
}

/** The service filters by names, so they are the values. */
const byName = (options: readonly SelectOption[] | undefined): SelectOption[] =>
  (options ?? []).map(({ label }) => ({ value: label, label }));

/**
 * A change is merged into the draft of the current render, so fields that belong together must go
 * in one call; a second call in the same handler would undo the first.
 */
type FilterFieldsProps = { draft: BuyerFilters; change: (part: Partial<BuyerFilters>) => void };

function FilterFields({ draft, change }: FilterFieldsProps) {
  const provinces = useProvinces();
  // Loaded by the province id, which is why the draft keeps the id beside the name.
  const cities = useCities(draft.provinceId);
  const grades = useShopGrades();

  // Sets id, name and city together. Another province clears the city, which would belong to the
  // old one; choosing the same province again keeps it. Clearing the province passes null, finds
  // no name and so empties all three.
  const chooseProvince = (provinceId: string | null) =>
    change({
      provinceId,
      province: provinces.data?.find(({ value }) => value === provinceId)?.label ?? null,
      city: provinceId === draft.provinceId ? draft.city : null,
    });

  return (
    <>
      <FormSection title={TEXTS.status}>
        <SegmentedControl
          testID="filter-buyer-status"
          accessibilityLabel={TEXTS.statusLabel}
          options={STATUSES}
          value={draft.status}
          onChange={(status) => change({ status })}
        />
      </FormSection>
      <SelectField
        testID="filter-buyer-province"
        label={TEXTS.province}
        placeholder={TEXTS.allProvinces}
        clearable
        query={provinces}
        value={draft.provinceId}
        onChange={chooseProvince}
      />
      <SelectField
        testID="filter-buyer-city"
        label={TEXTS.city}
        placeholder={draft.provinceId ? TEXTS.allCities : TEXTS.provinceFirst}
        clearable
        disabled={!draft.provinceId}
        query={cities}
        options={byName(cities.data)}
        value={draft.city}
        valueLabel={draft.city ?? undefined}
        onChange={(city) => change({ city })}
      />
      <SelectField
        testID="filter-buyer-grade"
        label={TEXTS.grade}
        placeholder={TEXTS.allGrades}
        clearable
        query={grades}
        options={byName(grades.data)}
        value={draft.grade}
        onChange={(grade) => change({ grade })}
      />
    </>
  );
}
