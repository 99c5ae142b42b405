/*
 * Shows the stock of one warehouse in one fiscal year, with search and filters. The year, the
 * warehouse and two of the filters form the request; the search text and the filters are then
 * applied to the rows that came back, without another request for a mere change of text. While the
 * year or the warehouse is missing, no request is formed and the screen says what to choose. The
 * state lives in `InventoryReport`, which is unmounted when the tab context is false, and so each
 * visit starts from the defaults.
 */
import { use, useState } from 'react';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Screen } from '@/design/layout/Screen';
import { ListState } from '@/design/lists/ListState';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { StackTabContext } from '@/frame/navigation/TabStack';
import { ListSearch } from '../ListSearch';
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
/**
 * One shared array, so that the rows keep their identity from render to render while there is no
 * data.
 */
const NO_ROWS: InventoryReportRow[] = [];

/** The stock of a warehouse. Each visit begins anew, the header included. */
export const InventoryReportScreen = () => use(StackTabContext) !== false && <InventoryReport />;

function InventoryReport() {
  const choices = useStockChoices();
  const [warehouseId, setWarehouse] = useState<string | null>(null);
  const search = useInventorySearch();
  const { text, filters } = search;
  const { withoutSource, onlyInStock } = filters;
  // A year chosen in the filters goes before the default one. The default isn't copied into the
  // filters, so it can arrive late and still take effect.
  const fiscalYearId = filters.fiscalYearId ?? choices.defaultYearId;
  // Null until both the year and the warehouse are known. Only these four values belong to the
  // request; brands, suppliers and quantity bounds stay out of it. The list below uses the request
  // as its key, so a change in any of the four mounts a fresh list, while typing in the search
  // doesn't.
  const request =
    fiscalYearId !== null && warehouseId ? { fiscalYearId, warehouseId, withoutSource, onlyInStock } : null;
  const report = useInventoryReport(request);
  const rows = report.data ?? NO_ROWS;
  // Works on the loaded rows, while the filter sheet gets the unfiltered `rows`, so that its names
  // don't shrink with the search.
  const shown = filterInventoryRows(rows, text, filters);
  // Equal lengths mean that nothing was filtered out, and the total is enough. With 7 of 120 rows
  // left, both numbers are shown.
  const counted =
    shown.length === rows.length ? TEXTS.all(rows.length) : TEXTS.some(shown.length, rows.length);
  // The request holds ids, so the names for the subtitle are looked up. They are undefined until
  // the choices have loaded, and the subtitle then leaves them out.
  const year = choices.years?.find((one) => one.fiscalYearId === fiscalYearId)?.fiscalYear;
  const warehouse = choices.warehouses?.find((one) => one.warehouseId === warehouseId)?.warehouseName;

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
        <ListSearch
          name="inventory"
          search={search}
          placeholder={TEXTS.search}
          label={TEXTS.searchLabel}
          busy={report.isLoading}
          caption={report.data ? counted : ''}
        >
          {(close) => (
            <InventoryFilterSheet
              value={filters}
              rows={rows}
              onApply={(applied) => {
                // The draft replaces the screen's filters as a whole. If it changes the year or
                // one of the two switches, this also leads to a new request.
                search.setFilters(applied);
                close();
              }}
              onClose={close}
            />
          )}
        </ListSearch>
        {request ? (
          <StockList
            key={JSON.stringify(request)}
            report={report}
            rows={shown}
            question={`${text}|${JSON.stringify(filters)}`}
            isEmptyWarehouse={rows.length === 0 && !onlyInStock}
          />
        ) : (
          <MissingChoices
            query={choices.query}
            hasYear={fiscalYearId !== null}
            hasWarehouse={!!warehouseId}
          />
        )}
      </Screen>
    </MenuScreen>
  );
}

/** What is looked for in the report. */
function useInventorySearch() {
  const [text, type] = useState('');
  const [filters, setFilters] = useState(NO_FILTERS);
  return {
    text,
    type,
    filters,
    setFilters,
    filterCount: activeInventoryFilterCount(filters),
    // Resets the text together with the filters. It uses the same `clearInventoryFilters` as the
    // sheet, starting from the current filters, so both ways of clearing follow one rule.
    clear() {
      type('');
      setFilters(clearInventoryFilters(filters));
    },
  };
}

type MissingChoicesProps = {
  /**
   * The query behind the years and warehouses, whose loading and failure are shown in place of the
   * hint.
   */
  query: ReturnType<typeof useStockChoices>['query'];
  hasYear: boolean;
  hasWarehouse: boolean;
};

/** Says what must be chosen before there is a report. */
function MissingChoices({ query, hasYear, hasWarehouse }: MissingChoicesProps) {
  // Holds at least one name, as this is rendered only without a request. If both are missing, the
  // title joins them with "و"; if just the year is, the hint points to the filter button alone.
  const missing = [!hasYear && 'سال مالی', !hasWarehouse && 'انبار'].filter((name) => name !== false);
  return (
    <ListState
      testID="inventory-options-error"
      query={query}
      failed={TEXTS.choicesFailed}
      skeletons={SKELETONS}
      empty={
        <EmptyState
          testID="inventory-choose"
          icon="warehouse"
          title={TEXTS.choose(missing)}
          description={hasWarehouse ? TEXTS.whereYear : TEXTS.where}
        />
      }
    />
  );
}
