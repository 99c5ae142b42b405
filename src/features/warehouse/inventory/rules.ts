/*
 * Holds the filters of the inventory report and applies those that need no server. `StockRequest`
 * is the part that is sent, while brands, suppliers and quantity bounds are checked against rows
 * already loaded. Bounds stay as typed text in `StockFilters` and are parsed when rows are
 * filtered or active filters are counted, so both agree on which bounds are in force.
 */
import type { FiscalYear } from '@/core/lookups/fiscalYears';
import { plainNumberText } from '@/core/text/numberText';
import { searchOptions } from '@/design/pickers/searchOptions';
import { quantityText } from '../stock/quantityText';
import type { InventoryReportRow, StockRow } from './records';

/**
 * The values are field names of `StockRow`, because `filterInventoryRows` reads the chosen one
 * straight from the row.
 */
export const QUANTITY_FIELDS = [
  { value: 'invQty', label: 'موجودی فیزیکی' },
  { value: 'onHandOty', label: 'قابل فروش' },
  { value: 'blockQty', label: 'در تخصیص' },
  { value: 'sumInQty', label: 'وارده' },
  { value: 'sumOutQty', label: 'صادره' },
] as const;
export type QuantityField = (typeof QUANTITY_FIELDS)[number]['value'];

/** What the server narrows the report by. */
export type StockRequest = {
  fiscalYearId: FiscalYear['fiscalYearId'];
  warehouseId: string;
  /** The suppliers of an item count together. */
  withoutSource: boolean;
  onlyInStock: boolean;
};

/**
 * The two picked fields are shared with the request, so changing them calls for a new report; the
 * names and bounds below do not.
 */
export type StockFilters = Pick<StockRequest, 'withoutSource' | 'onlyInStock'> & {
  /** Null: the default year. */
  fiscalYearId: StockRequest['fiscalYearId'] | null;
  // The rest is left to the phone.
  sourceNames: readonly string[];
  sellerNames: readonly string[];
  quantityField: QuantityField;
  /** As they were typed. */
  minQuantity: string;
  maxQuantity: string;
};

/**
 * Here `withoutSource` rests at true, so it is false that counts as an active filter.
 */
export const NO_FILTERS: StockFilters = {
  fiscalYearId: null,
  withoutSource: true,
  onlyInStock: false,
  sourceNames: [],
  sellerNames: [],
  quantityField: 'invQty',
  minQuantity: '',
  maxQuantity: '',
};

/** The fiscal year stays. */
export const clearInventoryFilters = ({ fiscalYearId }: StockFilters): StockFilters => ({
  ...NO_FILTERS,
  fiscalYearId,
});

/**
 * Takes "12", "12.", ".5" and "-5". The test comes before `Number`, which would turn an empty text
 * into 0 and "0x1f" into 31.
 */
const NUMBER = /^-?(\d+\.?\d*|\.\d+)$/;

/** Null for nothing, and for whatever is no number. */
export function parseQuantityBound(text: string): number | null {
  const number = plainNumberText(text);
  return NUMBER.test(number) ? Number(number) : null;
}

const boundsOf = ({ minQuantity, maxQuantity }: StockFilters) =>
  [parseQuantityBound(minQuantity), parseQuantityBound(maxQuantity)] as const;

/**
 * Counts kinds of filter, not values: three brands add one, and a lower and an upper bound
 * together add one. The fiscal year and the quantity field are left out.
 */
export const activeInventoryFilterCount = (filters: StockFilters): number =>
  [
    !filters.withoutSource,
    filters.onlyInStock,
    filters.sourceNames.length > 0,
    filters.sellerNames.length > 0,
    boundsOf(filters).some((bound) => bound !== null),
  ].filter(Boolean).length;

/**
 * Brand and supplier are not part of the searched text; they have filters of their own.
 */
export const searchTextOf = ({ partNumber, baseItemName }: StockRow) =>
  `${partNumber ?? ''} ${baseItemName ?? ''}`;

export function filterInventoryRows(
  rows: readonly InventoryReportRow[],
  search: string,
  filters: StockFilters,
): readonly InventoryReportRow[] {
  const [min, max] = boundsOf(filters);
  const sources = new Set(filters.sourceNames);
  const sellers = new Set(filters.sellerNames);
  // An empty choice lets every row through. Row names are trimmed as in `distinctInventoryValues`,
  // so "بوش " matches the offered "بوش". A row without a name fails as soon as something is
  // chosen, since blank names are not offered.
  const isIn = (names: ReadonlySet<string>, name: string | null | undefined) =>
    !names.size || names.has((name ?? '').trim());

  function isWithinBounds(row: InventoryReportRow): boolean {
    // Without this, rows that lack the quantity would vanish even when no bound is set.
    if (min === null && max === null) return true;
    const quantity = row[filters.quantityField];
    // Both ends are included, so bounds of 10 and 10 keep exactly 10. A missing quantity is not
    // taken as 0 and fails any bound, even an upper one of 0.
    return typeof quantity === 'number' && quantity >= (min ?? -Infinity) && quantity <= (max ?? Infinity);
  }
  // A row has to pass the search and all three checks. The search runs first, so the checks see
  // only its matches.
  return searchOptions(rows, search, searchTextOf, rows.length).items.filter(
    (row) => isIn(sources, row.sourceName) && isIn(sellers, row.sellerName) && isWithinBounds(row),
  );
}

/** The brands or suppliers of the rows, and before them those that are chosen, which the rows may lack by now. */
export const distinctInventoryValues = (
  rows: readonly StockRow[],
  field: 'sourceName' | 'sellerName',
  chosen: readonly string[],
): string[] => [...new Set([...chosen, ...rows.map((row) => (row[field] ?? '').trim())])].filter(Boolean);

/**
 * 12.3456 is shown as 12.346 in Persian digits.
 */
const MAX_DECIMALS = 3;
export const formatQuantity = (quantity: number | null | undefined) => quantityText(quantity, MAX_DECIMALS);
