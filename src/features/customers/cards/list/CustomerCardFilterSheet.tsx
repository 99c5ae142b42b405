/*
 * Shows the filters that the service supports and collects the choices in a draft. Each control
 * writes its part into the draft, and the list sees nothing of it until apply hands the whole
 * draft to `onApply`. A section appears only if its key is in `supported`; groups, party types and
 * locations need options to choose from as well.
 */
import { useState } from 'react';
import { DateRangeField } from '@/design/calendar/DateRangeField';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { showMistake } from '@/design/inputs/FieldError';
import { SalesGroupPicker } from '@/design/pickers/domainPickers';
import { TreeSelect } from '@/design/pickers/TreeSelect';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { dayOf, REVERSED_RANGE, serverDayOf } from '../detail/range';
import type { BalanceStatus, CustomerCardFilterOptions, CustomerCardFilters } from './records';
import { EMPTY_FILTERS } from './request';

const TEXTS = {
  title: 'فیلترهای کارت طرف مقابل',
  clear: 'پاک کردن',
  apply: 'اعمال فیلترها',
  range: 'بازهٔ تاریخ',
  balance: 'وضعیت مانده',
  group: 'گروه فروش',
  party: 'نوع طرف حساب',
  location: 'استان و شهر',
  searchLocation: 'جستجوی استان یا شهر',
  noLocation: 'استان یا شهری نیست.',
} as const;

/**
 * 'all' exists for the chips only: the draft holds null for it, so it is turned into null when
 * chosen and back into 'all' when shown.
 */
const BALANCES = [
  { value: 'all', label: 'همه' },
  { value: 'debtor', label: 'بدهکار' },
  { value: 'creditor', label: 'بستانکار' },
  { value: 'settled', label: 'تسویه' },
] as const satisfies { value: BalanceStatus | 'all'; label: string }[];

type CustomerCardFilterSheetProps = {
  value: CustomerCardFilters;
  options: CustomerCardFilterOptions;
  /**
   * Gets the complete set of filters, not just the changed ones, so the receiver can replace what
   * it holds.
   */
  onApply: (filters: CustomerCardFilters) => void;
  onClose: () => void;
};

/** Offers what the service can filter by. */
export function CustomerCardFilterSheet({
  value,
  options: { supported, customerGroups, partyTypes, locations },
  onApply,
  onClose,
}: CustomerCardFilterSheetProps) {
  // `value` only seeds the draft on mount; a later change of it does not reach a sheet that is
  // already open.
  const [draft, setDraft] = useState(value);
  // Merges into the draft of the current render, so fields that change together belong in one
  // call, as the two dates do; a second call in the same handler would overwrite the first.
  const change = (part: Partial<CustomerCardFilters>) => setDraft({ ...draft, ...part });
  const { fromDate, toDate, partyTypeIds } = draft;
  // Needs both ends, so a range that is open on one side passes, and so does a single day. From
  // 2026-10-14 to 2026-10-01 is reversed.
  const isReversed = !!fromDate && !!toDate && fromDate > toDate;
  return (
    <FilterSheet
      testID="sheet-customer-card-filters"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-customer-card-filters-clear',
        title: TEXTS.clear,
        // Goes past the draft and applies the empty filters at once, so a reversed range in the
        // draft does not hold it up.
        onPress: () => onApply(EMPTY_FILTERS),
      }}
      apply={{
        testID: 'btn-customer-card-filters-apply',
        title: TEXTS.apply,
        // A reversed range never reaches `onApply`; the draft stays as it is, with the error at
        // the date field.
        onPress: () => {
          if (isReversed) showMistake();
          else onApply(draft);
        },
      }}
    >
      {supported.includes('dateRange') && (
        <FormSection title={TEXTS.range}>
          <DateRangeField
            testID="input-customer-card-range"
            value={{ from: dayOf(fromDate), to: dayOf(toDate) }}
            error={isReversed ? REVERSED_RANGE : undefined}
            onChange={({ from, to }) => change({ fromDate: serverDayOf(from), toDate: serverDayOf(to) })}
          />
        </FormSection>
      )}
      {supported.includes('balanceStatus') && (
        <FormSection title={TEXTS.balance}>
          <ChipGroup
            testID="customer-card-balance"
            accessibilityLabel={TEXTS.balance}
            options={BALANCES}
            value={draft.balanceStatus ?? 'all'}
            onChange={(chosen) => change({ balanceStatus: chosen === 'all' ? null : chosen })}
          />
        </FormSection>
      )}
      {supported.includes('customerGroup') && customerGroups.length > 0 && (
        <FormSection title={TEXTS.group}>
          <SalesGroupPicker
            options={customerGroups}
            selected={draft.customerGroupIds}
            onChange={(customerGroupIds) => change({ customerGroupIds })}
          />
        </FormSection>
      )}
      {supported.includes('partyType') && partyTypes.length > 0 && (
        <FormSection title={TEXTS.party}>
          {partyTypes.map(({ id, title }) => (
            <CheckRow
              key={id}
              testID={`customer-card-party-${id}`}
              label={title}
              checked={partyTypeIds.includes(id)}
              onChange={(checked) => {
                // Taking the id out first keeps it from being listed twice. With c and d chosen,
                // unchecking c leaves d; checking e gives c, d, e.
                const others = partyTypeIds.filter((other) => other !== id);
                change({ partyTypeIds: checked ? [...others, id] : others });
              }}
            />
          ))}
        </FormSection>
      )}
      {supported.includes('location') && locations.length > 0 && (
        <FormSection title={TEXTS.location}>
          <TreeSelect
            testID="input-customer-card-location"
            mode="single"
            nodes={locations}
            selected={draft.locationId ? [draft.locationId] : []}
            onChange={([locationId = null]) => change({ locationId })}
            searchPlaceholder={TEXTS.searchLocation}
            emptyText={TEXTS.noLocation}
          />
        </FormSection>
      )}
    </FilterSheet>
  );
}
