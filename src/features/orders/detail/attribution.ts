/*
 * Joins the items of an order with the credits for them, and picks the columns that the
 * attribution shows. attributionItemsOf reduces the loosely typed items to what is needed,
 * toAttributionRows matches credits by orderDetailId, and attributionColumns limits the server's
 * columns to those in COLUMNS. The functions keep no state and do not change their arguments.
 */
import type { Tone } from '@/design/theme';
import { type ColumnMeta, flattenMeta } from '@/frame/tables/columns';
import type { AttributionCredit, OrderItem, OrderKind } from '../records';

export const UNKNOWN = 'نامشخص';

/** By the number of the source; its name comes from the server. */
export const SOURCE_TONE: Readonly<Record<number, Tone>> = {
  1: 'info',
  2: 'neutral',
  3: 'neutral',
  4: 'warning',
  5: 'warning',
};

/**
 * The order and labels here apply when the server sends no columns. The fields are also the full
 * set that isKnownField accepts, and AttributionField is derived from them.
 */
const COLUMNS = [
  { field: 'rowNumber', label: 'ردیف' },
  { field: 'itemName', label: 'کالا' },
  { field: 'salespersonName', label: 'فروشنده' },
  { field: 'share', label: 'سهم' },
  { field: 'source', label: 'منشأ' },
] as const;
type AttributionField = (typeof COLUMNS)[number]['field'];
export type AttributionColumn = { field: AttributionField; label: string };

type AttributionItem = { orderDetailId: string; rowNumber: number; itemName: string };

export type AttributionRow = {
  /**
   * Used as the list key: the item's own id when it has no credit, otherwise that id with the
   * place of the credit, such as d-0-1.
   */
  id: string;
  rowNumber: number;
  itemName: string;
  salespersonName: string;
  sharePercentStr: string | null;
  source: number | null;
  sourceTitle: string;
};

/** Only an invoiced sale is credited to somebody. */
export const hasAttribution = (kind: OrderKind, invoiceNo: string | null | undefined): boolean =>
  kind === 'sale' && !!invoiceNo;

/**
 * An item whose orderDetailId is not a string is left out of the attribution. A missing rowNumber
 * becomes 0 and a missing name an empty string.
 */
export const attributionItemsOf = (items: readonly OrderItem[]): AttributionItem[] =>
  items.flatMap(({ orderDetailId, rowNumber, itemName }) =>
    typeof orderDetailId === 'string'
      ? { orderDetailId, rowNumber: Number(rowNumber ?? 0), itemName: String(itemName ?? '') }
      : [],
  );

/** A row for each credit of an item, or one that says that nobody is known. */
export function toAttributionRows(
  items: readonly AttributionItem[],
  credits: readonly AttributionCredit[],
): AttributionRow[] {
  // Grouping first costs one pass over the credits and spares a search through them for each item.
  // Credits of one item keep their order, and a credit whose item is not in the list is not read
  // again.
  const creditsOf = new Map<unknown, AttributionCredit[]>();
  for (const credit of credits) {
    const own = creditsOf.get(credit.orderDetailId);
    if (own) own.push(credit);
    else creditsOf.set(credit.orderDetailId, [credit]);
  }
  return items.flatMap(({ orderDetailId, rowNumber, itemName }) => {
    // Names use `||`, so an empty string also becomes UNKNOWN. The source uses `??`, so the number
    // 0 would be kept.
    const rowOf = (id: string, credit: AttributionCredit): AttributionRow => ({
      id,
      rowNumber,
      itemName,
      salespersonName: credit.salespersonName || UNKNOWN,
      sharePercentStr: credit.sharePercentStr ?? null,
      source: credit.attributionSource ?? null,
      sourceTitle: credit.attributionSourceTitle || UNKNOWN,
    });
    // Either undefined or a list with at least one credit, since a list is created together with
    // its first. Two credits for d-0 give rows d-0-0 and d-0-1; d-1 without any gives one row from
    // an empty credit, with UNKNOWN as its salesperson.
    const own = creditsOf.get(orderDetailId);
    return own
      ? own.map((credit, place) => rowOf(`${orderDetailId}-${place}`, credit))
      : rowOf(orderDetailId, {});
  });
}

const isKnownField = (field: string): field is AttributionField =>
  COLUMNS.some((column) => column.field === field);

/** The server's columns that this app knows; all of them when the server names no columns. */
export function attributionColumns(
  meta: readonly (ColumnMeta | null)[] | null | undefined,
): readonly AttributionColumn[] {
  // Two cases that look alike differ: no columns at all gives the five defaults, while columns
  // that are all unknown give an empty list.
  const columns = flattenMeta(meta);
  if (!columns.length) return COLUMNS;
  return columns.flatMap(({ field, header }) => (isKnownField(field) ? { field, label: header } : []));
}

/**
 * '60' becomes '60٪', and null or an empty string a dash. The text '0' is not empty, so it becomes
 * '0٪'.
 */
export const shareText = ({ sharePercentStr }: Pick<AttributionRow, 'sharePercentStr'>): string =>
  sharePercentStr ? `${sharePercentStr}٪` : '—';
