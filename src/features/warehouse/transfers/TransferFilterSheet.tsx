/*
 * Lets the user narrow the transfers by sending and receiving warehouse. The options are the
 * distinct names found in the given rows, so no separate list of warehouses is loaded. Choices
 * gather in a local copy and reach the caller only through the apply button.
 */
import { useState } from 'react';
import { SelectField } from '@/design/pickers/SelectField';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { distinctValues } from '../requisitions/search';
import type { Transfer } from './records';
import { NO_TRANSFER_FILTERS, type TransferFilters } from './rules';

const TEXTS = { title: 'فیلترها', all: 'همه', apply: 'اعمال فیلتر', clear: 'پاک کردن' } as const;

/**
 * For each select, `key` is the entry of the filters it sets, and `field` the property of a
 * transfer that its names are read from.
 */
const FIELDS = [
  { key: 'senderWarehouse', label: 'انبار مبدا', field: 'senderWarehouseName' },
  { key: 'receiverWarehouse', label: 'انبار مقصد', field: 'receiverWarehouseName' },
] as const;

type TransferFilterSheetProps = {
  /** All of the open tab, which the names are taken from. */
  rows: readonly Transfer[];
  value: TransferFilters;
  /** Closes the sheet too. */
  onApply: (filters: TransferFilters) => void;
  onClose: () => void;
};

export function TransferFilterSheet({ rows, value, onApply, onClose }: TransferFilterSheetProps) {
  // Taken from `value` once, at mounting. Closing without applying drops the changes, and a later
  // change of `value` is not followed while the sheet stays mounted.
  const [filters, setFilters] = useState(value);
  return (
    <FilterSheet
      testID="sheet-transfer-filters"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-transfer-filters-clear',
        title: TEXTS.clear,
        // Empties the copy alone; the list stays filtered until the user applies.
        onPress: () => setFilters(NO_TRANSFER_FILTERS),
      }}
      apply={{
        testID: 'btn-transfer-filters-apply',
        title: TEXTS.apply,
        onPress: () => onApply(filters),
      }}
    >
      {FIELDS.map(({ key, label, field }) => (
        <SelectField
          key={key}
          testID={`filter-transfer-${key}`}
          label={label}
          placeholder={TEXTS.all}
          options={distinctValues(rows, (row) => row[field]).map((name) => ({ value: name, label: name }))}
          value={filters[key]}
          // The list may have changed since it was chosen.
          valueLabel={filters[key] ?? undefined}
          clearable
          onChange={(name) => setFilters({ ...filters, [key]: name })}
        />
      ))}
    </FilterSheet>
  );
}
