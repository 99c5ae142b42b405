/*
 * Lets the user edit a copy of the order filters and hands the result over in one go. Changes stay
 * in the sheet's draft until apply is pressed; closing drops them. Clearing skips the draft and
 * applies the empty filters at once. The status is chosen in the list header, so the sheet carries
 * it through unchanged.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { ProvincePicker } from '@/design/pickers/domainPickers';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import type { FacetOption, OrderKind } from '../records';
import { facetLabel } from './ListHeader';
import { DAYS_OPTIONS, EMPTY_FILTERS, ORIGIN_OPTIONS, type OrderFilters } from './request';

const TEXTS = {
  title: { sale: 'فیلتر درخواست‌های فروش', purchase: 'فیلتر درخواست‌های خرید' },
  days: 'مدت در وضعیت فعلی',
  origin: 'منشأ ایجاد',
  province: 'استان',
  rejected: 'فقط برگشتی‌ها',
  inPerson: 'فقط تحویل حضوری',
  faceToFace: 'فقط فروش حضوری',
  clear: 'پاک کردن',
  apply: 'اعمال فیلترها',
} as const;

type OrderFilterSheetProps = {
  kind: OrderKind;
  /**
   * The filters in force when the sheet opens, including the status, which has no control here.
   */
  value: OrderFilters;
  /**
   * Offered with their counts. An empty list hides the whole section, as there would be nothing to
   * pick.
   */
  provinces: readonly FacetOption[];
  /**
   * Receives a complete set of filters, not just the changed ones. The screen stores them and
   * closes the sheet in its handler.
   */
  onApply: (filters: OrderFilters) => void;
  onClose: () => void;
};

export function OrderFilterSheet({ kind, value, provinces, onApply, onClose }: OrderFilterSheetProps) {
  // `value` is read on the first render alone. The sheet has to be mounted anew for each opening,
  // or it would show the draft of the last time.
  const [draft, setDraft] = useState(value);
  // Lays the changed fields over the draft, so each control can pass just its own: `change({ days
  // })` leaves origin, province and the checks as they were.
  const change = (part: Partial<OrderFilters>) => setDraft({ ...draft, ...part });
  // Province and face-to-face selling are offered for sales alone. The screen resets the filters
  // when the kind changes, so a value set for sales doesn't stay on unseen for purchases.
  const isSale = kind === 'sale';
  return (
    <FilterSheet
      testID="orders-filter-sheet"
      title={TEXTS.title[kind]}
      onClose={onClose}
      reset={{
        testID: 'btn-orders-filter-clear',
        title: TEXTS.clear,
        // Takes the status from `value`; `EMPTY_FILTERS` alone would also undo the chip chosen in
        // the header.
        onPress: () => onApply({ ...EMPTY_FILTERS, status: value.status }),
      }}
      apply={{
        testID: 'btn-orders-filter-apply',
        title: TEXTS.apply,
        // The draft started as a copy of `value`, so it still holds the status.
        onPress: () => onApply(draft),
      }}
    >
      <FormSection title={TEXTS.days}>
        <ChipGroup
          testID="filter-days"
          accessibilityLabel={TEXTS.days}
          options={DAYS_OPTIONS}
          value={draft.days}
          onChange={(days) => change({ days })}
        />
      </FormSection>
      <FormSection title={TEXTS.origin}>
        <ChipGroup
          testID="filter-origin"
          accessibilityLabel={TEXTS.origin}
          options={ORIGIN_OPTIONS}
          value={draft.origin}
          onChange={(origin) => change({ origin })}
        />
      </FormSection>
      {isSale && provinces.length > 0 && (
        <FormSection title={TEXTS.province}>
          <ProvincePicker
            options={provinces.map((option) => ({ value: option.value, label: facetLabel(option) }))}
            value={draft.province}
            onChange={(province) => change({ province })}
          />
        </FormSection>
      )}
      <View>
        <CheckRow
          testID="filter-rejected"
          label={TEXTS.rejected}
          checked={draft.rejected}
          onChange={(rejected) => change({ rejected })}
        />
        <CheckRow
          testID="filter-in-person"
          label={TEXTS.inPerson}
          checked={draft.inPersonDelivery}
          onChange={(inPersonDelivery) => change({ inPersonDelivery })}
        />
        {isSale && (
          <CheckRow
            testID="filter-face-to-face"
            label={TEXTS.faceToFace}
            checked={draft.faceToFace}
            onChange={(faceToFace) => change({ faceToFace })}
          />
        )}
      </View>
    </FilterSheet>
  );
}
