/*
 * Lets the user set filters on a draft of their own and hands over the whole draft only when apply
 * is pressed. The switch and the selects all change that one draft, each replacing its own key and
 * keeping the rest. The choices of a select are the distinct values found in the rows, so they
 * follow the list in hand and need no reading of their own.
 */
import { useState } from 'react';
import { SelectField } from '@/design/pickers/SelectField';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { SwitchRow } from '@/design/sheets/SwitchRow';
import type { RequisitionHeader } from '../records';
import { distinctValues, NO_FILTERS, type RequisitionFilters } from '../search';

const TEXTS = {
  title: 'فیلترها',
  apply: 'اعمال فیلتر',
  clear: 'پاک کردن',
  all: 'همه',
  batchable: 'فقط سفارش‌های قابل تجمیع',
  whatIsBatchable: 'سفارش‌هایی که دست‌کم یک سفارش هم‌مبدا و هم‌مقصد دارند، گروه‌به‌گروه',
} as const;

/**
 * Ties each filter to the field of a row that its options are taken from; the names may differ, as
 * `province` is read from `prev`. `as const` keeps them as literals, so the compiler checks both
 * `filters[key]` and `row[field]`.
 */
const FIELDS = [
  { key: 'kind', label: 'نوع درخواست', field: 'requisitionKindDesc' },
  { key: 'fromWarehouse', label: 'انبار ارسال کننده', field: 'fromWarehouseName' },
  { key: 'toWarehouse', label: 'انبار مقصد', field: 'toWarehouseName' },
  { key: 'province', label: 'استان', field: 'prev' },
  { key: 'city', label: 'شهر', field: 'city' },
] as const;

type RequisitionFilterSheetProps = {
  /** The whole list, which the options are taken from. */
  rows: readonly RequisitionHeader[];
  /**
   * The filters in force when the sheet opens.
   */
  value: RequisitionFilters;
  /** Closes the sheet too. */
  onApply: (filters: RequisitionFilters) => void;
  /**
   * Leaves without applying: the draft is not handed over.
   */
  onClose: () => void;
  /** Offers to show only what can be collected together. */
  batchableOption?: boolean;
};

/** Narrows a list of requisitions. Mounted while it is open. */
export function RequisitionFilterSheet({
  rows,
  value,
  onApply,
  onClose,
  batchableOption = false,
}: RequisitionFilterSheetProps) {
  // The prop is only the starting value. A later change of it does not reach the draft, which
  // works because the sheet is mounted anew at each opening.
  const [filters, setFilters] = useState(value);
  return (
    <FilterSheet
      testID="sheet-requisition-filters"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-filters-clear',
        title: TEXTS.clear,
        // Empties the draft alone; the list keeps its filters until apply is pressed.
        onPress: () => setFilters(NO_FILTERS),
      }}
      apply={{ testID: 'btn-filters-apply', title: TEXTS.apply, onPress: () => onApply(filters) }}
    >
      {batchableOption && (
        <SwitchRow
          testID="filter-batchableOnly"
          label={TEXTS.batchable}
          stateLabel={TEXTS.whatIsBatchable}
          value={filters.batchableOnly}
          onValueChange={(batchableOnly) => setFilters({ ...filters, batchableOnly })}
        />
      )}
      {FIELDS.map(({ key, label, field }) => {
        // Taken from all the rows and not from those that match the draft, so choosing a city does
        // not shorten the list of provinces. A field that yields no text gets no select.
        const texts = distinctValues(rows, (row) => row[field]);
        return (
          texts.length > 0 && (
            <SelectField
              key={key}
              testID={`filter-${key}`}
              label={label}
              placeholder={TEXTS.all}
              options={texts.map((text) => ({ value: text, label: text }))}
              value={filters[key]}
              // The list may have changed since it was chosen.
              valueLabel={filters[key] ?? undefined}
              clearable
              onChange={(text) => setFilters({ ...filters, [key]: text })}
            />
          )
        );
      })}
    </FilterSheet>
  );
}
