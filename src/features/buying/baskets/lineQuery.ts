import { normalizeSearchText } from '@/core/text/searchText';
import { amountOfText, readTypedAmount } from '@/design/format/money';
import type { QuickSearchItem } from '../catalog/records';

export const LINE_RANGE_FIELDS = ['price', 'discount', 'netAmount', 'qty', 'rowNumber'] as const;
export type LineRangeField = (typeof LINE_RANGE_FIELDS)[number];
type LineRange = { from?: string; to?: string };

/** Filter and sort of a basket's lines. */
export type LineQuery = {
  /** Each entry is the value of a `VehicleOption`. */
  vehicleIds: string[];
  partNumber: string;
  itemDesc: string;
  producer: string;
  /** Bounds as they were typed. */
  ranges: Partial<Record<LineRangeField, LineRange>>;
  hasQty: boolean;
  /** Null keeps the order of the rows. */
  sortField: string | null;
  sortDir: 'asc' | 'desc';
};

export const EMPTY_LINE_QUERY: LineQuery = {
  vehicleIds: [],
  partNumber: '',
  itemDesc: '',
  producer: '',
  ranges: {},
  hasQty: false,
  sortField: null,
  sortDir: 'asc',
};

/** The ranges of whole Rial. */
const MONEY_FIELDS: ReadonlySet<LineRangeField> = new Set(['price', 'netAmount']);
export const isMoneyRange = (field: LineRangeField) => MONEY_FIELDS.has(field);

function boundOf({ ranges }: LineQuery, field: LineRangeField, end: keyof LineRange): number | null {
  const text = readTypedAmount(ranges[field]?.[end] ?? '', { decimals: field === 'discount' });
  const bound = amountOfText(text);
  if (bound === null) return null;
  // Bounds are whole numbers; with a fraction they leave out nothing that lies within.
  const whole = end === 'from' ? Math.floor(bound) : Math.ceil(bound);
  return Number.isSafeInteger(whole) ? whole : null;
}

/** The fields whose value changes with the quantity. */
const QTY_FIELDS = ['discount', 'netAmount', 'qty'] as const satisfies LineRangeField[];
const LINE_TEXT_FIELDS = ['partNumber', 'itemDesc', 'producer'] as const;

export function lineQueryParams(query: LineQuery): Record<string, string> {
  const params: Record<string, string> = {};
  for (const field of LINE_TEXT_FIELDS) {
    const text = query[field].trim();
    if (text) params[field] = text;
  }
  for (const field of LINE_RANGE_FIELDS) {
    const from = boundOf(query, field, 'from');
    const to = boundOf(query, field, 'to');
    if (from !== null) params[`${field}From`] = String(from);
    if (to !== null) params[`${field}To`] = String(to);
  }
  if (query.hasQty) params.hasQty = 'true';
  if (query.vehicleIds.length) params.vehicleIds = query.vehicleIds.join(',');
  if (query.sortField) {
    params.sortField = query.sortField;
    params.sortDir = query.sortDir;
  }
  return params;
}

/** Whether a new quantity can take a line to another page, or out of the list. */
export const followsQty = ({ hasQty, ranges, sortField }: LineQuery) =>
  hasQty || QTY_FIELDS.some((field) => field === sortField || !!ranges[field]);

/** How many filters are set; the sort is none. */
export function lineQueryCount(query: LineQuery): number {
  const texts = LINE_TEXT_FIELDS.filter((field) => query[field].trim()).length;
  const ranges = LINE_RANGE_FIELDS.filter(
    (field) => boundOf(query, field, 'from') !== null || boundOf(query, field, 'to') !== null,
  ).length;
  return texts + ranges + Number(query.hasQty) + Number(query.vehicleIds.length > 0);
}

/** Holds the results of an item search against the filter of the basket's lines. */
export function searchItemMatches(
  item: Pick<QuickSearchItem, 'itemPartNumber' | 'display' | 'producer' | 'salePrice'> & {
    vehicleIds?: readonly string[] | null;
  },
  query: LineQuery,
): boolean {
  const holds = (text: string | null | undefined, part: string) =>
    normalizeSearchText(text ?? '').includes(normalizeSearchText(part));
  if (!holds(item.itemPartNumber, query.partNumber)) return false;
  if (!holds(item.display, query.itemDesc) || !holds(item.producer, query.producer)) return false;

  const from = boundOf(query, 'price', 'from');
  const to = boundOf(query, 'price', 'to');
  if (from !== null || to !== null) {
    const price = item.salePrice;
    if (price == null || (from !== null && price < from) || (to !== null && price > to)) return false;
  }

  if (!query.vehicleIds.length) return true;
  const chosen = new Set(query.vehicleIds.flatMap((group) => group.split(',')).filter(Boolean));
  return (item.vehicleIds ?? []).some((id) => chosen.has(id));
}
