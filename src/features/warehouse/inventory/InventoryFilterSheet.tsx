/*
 * Lets someone edit the filters of the stock report in a sheet, on a draft that the caller doesn't
 * see until it is applied. The draft starts as a copy of `value`, every control writes to it
 * through `change`, and the apply button hands it over whole through `onApply`. Closing passes
 * nothing on, so unapplied edits don't reach the report. The options for brands and suppliers are
 * built from the report's rows.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { TextField } from '@/design/inputs/TextField';
import { BrandPicker, SupplierPicker } from '@/design/pickers/domainPickers';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { useTheme } from '@/design/theme';
import { FiscalYearChips } from '../stock/FiscalYearChips';
import type { InventoryReportRow } from './records';
import { clearInventoryFilters, distinctInventoryValues, QUANTITY_FIELDS, type StockFilters } from './rules';

const TEXTS = {
  title: 'فیلترهای گزارش موجودی',
  together: 'تجمیع لات‌های خرید یک کالا',
  onlyInStock: 'فقط کالاهای دارای موجودی فیزیکی',
  brand: 'برند',
  supplier: 'تامین کننده',
  range: 'بازه موجودی',
  field: 'ستون موجودی',
  apply: 'اعمال فیلترها',
  clear: 'پاک کردن',
} as const;

/**
 * Each key names a field of `StockFilters` and serves both to read the text and to write it back,
 * so it must match that field exactly. The bounds stay as typed text in the draft; nothing is
 * parsed here.
 */
const BOUNDS = [
  { key: 'minQuantity', label: 'حداقل', testID: 'inventory-filter-min-quantity' },
  { key: 'maxQuantity', label: 'حداکثر', testID: 'inventory-filter-max-quantity' },
] as const;

type InventoryFilterSheetProps = {
  /**
   * The filters in force when the sheet opens. Their brand and supplier names also go into
   * building the picker options, so ticking a name in the draft doesn't alter the list being
   * picked from.
   */
  value: StockFilters;
  /** All of the report, which the names are taken from. */
  rows: readonly InventoryReportRow[];
  /**
   * Receives the complete draft, not just what changed. Closing the sheet afterwards is up to the
   * caller.
   */
  onApply: (filters: StockFilters) => void;
  onClose: () => void;
};

export function InventoryFilterSheet({ value, rows, onApply, onClose }: InventoryFilterSheetProps) {
  const { space } = useTheme();
  // `value` is read on the first render only: if it changes while the sheet is mounted, the draft
  // stays as it is.
  const [filters, setFilters] = useState(value);
  // Merges into the draft of the current render: `change({ onlyInStock: true })` leaves the brands
  // and bounds alone. Fields that change together belong in one call, since a second call in the
  // same event would start from the old draft.
  const change = (changed: Partial<StockFilters>) => setFilters({ ...filters, ...changed });
  return (
    <FilterSheet
      testID="inventory-filter-sheet"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-inventory-filter-clear',
        title: TEXTS.clear,
        // Clears the draft only. The report keeps its filters until the apply button is pressed,
        // and closing the sheet instead undoes the clearing.
        onPress: () => setFilters(clearInventoryFilters(filters)),
      }}
      apply={{
        testID: 'btn-inventory-filter-apply',
        title: TEXTS.apply,
        onPress: () => onApply(filters),
      }}
    >
      <FiscalYearChips
        testID="inventory-fiscal-year"
        value={filters.fiscalYearId}
        onChange={(fiscalYearId) => change({ fiscalYearId })}
      />
      <View>
        <CheckRow
          testID="inventory-filter-aggregate"
          label={TEXTS.together}
          checked={filters.withoutSource}
          onChange={(withoutSource) => change({ withoutSource })}
        />
        <CheckRow
          testID="inventory-filter-only-in-stock"
          label={TEXTS.onlyInStock}
          checked={filters.onlyInStock}
          onChange={(onlyInStock) => change({ onlyInStock })}
        />
      </View>
      <FormSection title={TEXTS.brand}>
        <BrandPicker
          options={distinctInventoryValues(rows, 'sourceName', value.sourceNames)}
          selected={filters.sourceNames}
          onChange={(sourceNames) => change({ sourceNames })}
        />
      </FormSection>
      <FormSection title={TEXTS.supplier}>
        <SupplierPicker
          options={distinctInventoryValues(rows, 'sellerName', value.sellerNames)}
          selected={filters.sellerNames}
          onChange={(sellerNames) => change({ sellerNames })}
        />
      </FormSection>
      <FormSection title={TEXTS.range}>
        <ChipGroup
          testID="inventory-filter-quantity-field"
          accessibilityLabel={TEXTS.field}
          options={QUANTITY_FIELDS}
          value={filters.quantityField}
          onChange={(quantityField) => change({ quantityField })}
        />
        <View style={[styles.row, { gap: space[2] }]}>
          {BOUNDS.map(({ key, label, testID }) => (
            <View key={key} style={styles.fill}>
              <TextField
                testID={testID}
                label={label}
                ltr
                keyboardType="decimal-pad"
                value={filters[key]}
                onChangeText={(text) => change({ [key]: text })}
              />
            </View>
          ))}
        </View>
      </FormSection>
    </FilterSheet>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row' }, fill: { flex: 1 } });
