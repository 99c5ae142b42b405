import { use, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { ListCaption } from '@/design/lists/ListCaption';
import { ListState } from '@/design/lists/ListState';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { StackTabContext } from '@/frame/navigation/TabStack';
import { useStockChoices } from '../stock/useStockChoices';
import { WarehouseChips } from '../stock/WarehouseChips';
import { InventoryFilterSheet } from './InventoryFilterSheet';
import { useInventoryReport } from './queries';
import type { InventoryReportRow } from './records';
import {
  activeInventoryFilterCount,
  clearInventoryFilters,
  filterInventoryRows,
  formatQuantity,
  NO_FILTERS,
} from './rules';
import { StockList } from './StockList';

const TEXTS = {
  title: 'گزارش موجودی انبار',
  year: (year: string | number) => `سال ${toPersianDigits(year)}`,
  together: 'تجمیع',
  apart: 'به تفکیک تامین کننده',
  onlyInStock: 'فقط کالاهای موجود',
  search: 'کد یا نام کالا',
  searchLabel: 'جستجوی کالا',
  all: (count: number) => `${formatQuantity(count)} قلم کالا`,
  some: (shown: number, all: number) => `${formatQuantity(shown)} از ${formatQuantity(all)} قلم کالا`,
  choicesFailed: 'دریافت فهرست سال مالی یا انبار با خطا مواجه شد.',
  choose: (names: readonly string[]) => `برای دیدن موجودی ${names.join(' و ')} را انتخاب کنید.`,
  whereYear: 'از دکمهٔ «فیلتر» انتخاب کنید؛ گزارش با هر تغییر فیلتر به‌روز می‌شود.',
  where: 'انبار را از ردیف بالای صفحه و بقیه را از دکمهٔ «فیلتر» انتخاب کنید؛ گزارش با هر تغییر به‌روز می‌شود.',
} as const;

const SCREEN = 'screen-warehouse-inventory';
const SKELETONS = [96] as const;
const NO_ROWS: InventoryReportRow[] = [];

/** The stock of a warehouse. Each visit begins anew, the header included. */
export const InventoryReportScreen = () => use(StackTabContext) !== false && <InventoryReport />;

function InventoryReport() {
  const { space } = useTheme();
  const choices = useStockChoices();
  const [warehouseId, setWarehouse] = useState<string | null>(null);
  const [filters, setFilters] = useState(NO_FILTERS);
  const [search, setSearch] = useState('');
  const [isFiltering, setFiltering] = useState(false);

  const fiscalYearId = filters.fiscalYearId ?? choices.defaultYearId;
  const { withoutSource, onlyInStock } = filters;
  const request =
    fiscalYearId !== null && warehouseId ? { fiscalYearId, warehouseId, withoutSource, onlyInStock } : null;
  const report = useInventoryReport(request);
  const rows = report.data ?? NO_ROWS;
  const shown = filterInventoryRows(rows, search, filters);

  const year = choices.years?.find((one) => one.fiscalYearId === fiscalYearId)?.fiscalYear;
  const warehouse = choices.warehouses?.find((one) => one.warehouseId === warehouseId)?.warehouseName;
  const filterCount = activeInventoryFilterCount(filters);
  const missing = [fiscalYearId === null && 'سال مالی', !warehouseId && 'انبار'].filter(
    (name) => name !== false,
  );

  return (
    <MenuScreen
      title={TEXTS.title}
      subtitle={[
        year && TEXTS.year(year),
        warehouse,
        withoutSource ? TEXTS.together : TEXTS.apart,
        onlyInStock && TEXTS.onlyInStock,
      ]
        .filter(Boolean)
        .join(' · ')}
      headerTestID="inventory-header"
      screenTestID={SCREEN}
    >
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <WarehouseChips
          testID="inventory-warehouse"
          warehouses={choices.warehouses}
          value={warehouseId}
          onChange={setWarehouse}
        />
        <SearchField
          testID="input-inventory-search"
          placeholder={TEXTS.search}
          accessibilityLabel={TEXTS.searchLabel}
          value={search}
          onChangeText={setSearch}
          busy={report.isLoading}
        />
        <View style={[styles.row, { gap: space[2] }]}>
          <View style={styles.fill}>
            <ListCaption
              testID="inventory-count"
              text={
                !report.data
                  ? ''
                  : shown.length === rows.length
                    ? TEXTS.all(rows.length)
                    : TEXTS.some(shown.length, rows.length)
              }
              clearTestID="btn-inventory-clear-filters"
              onClear={
                filterCount > 0 || search.trim()
                  ? () => {
                      setSearch('');
                      setFilters(clearInventoryFilters(filters));
                    }
                  : undefined
              }
            />
          </View>
          <FilterButton
            testID="btn-inventory-filter"
            count={filterCount}
            onPress={() => setFiltering(true)}
          />
        </View>

        {request ? (
          <StockList
            key={JSON.stringify(request)}
            report={report}
            rows={shown}
            question={`${search}|${JSON.stringify(filters)}`}
            isEmptyWarehouse={rows.length === 0 && !onlyInStock}
          />
        ) : (
          <ListState
            testID="inventory-options-error"
            query={choices.query}
            failed={TEXTS.choicesFailed}
            skeletons={SKELETONS}
            empty={
              <EmptyState
                testID="inventory-choose"
                icon="warehouse"
                title={TEXTS.choose(missing)}
                description={warehouseId ? TEXTS.whereYear : TEXTS.where}
              />
            }
          />
        )}

        <SheetHolder sheet={isFiltering}>
          {() => (
            <InventoryFilterSheet
              value={filters}
              rows={rows}
              onApply={(applied) => {
                setFilters(applied);
                setFiltering(false);
              }}
              onClose={() => setFiltering(false)}
            />
          )}
        </SheetHolder>
      </Screen>
    </MenuScreen>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
});
