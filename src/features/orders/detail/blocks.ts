/*
 * Turns the server's replies into the blocks that the items and attribution tabs put into one
 * list. itemBlocksOf filters the items and reads the server's columns in order, while
 * attributionBlocksOf takes joined rows from the attribution helpers and spreads their fields over
 * title, badge and facts. Values are formatted here, with digits made Persian, so the card that
 * draws a block needs to know nothing of its origin.
 */
import { toPersianDigits } from '@/core/text/digits';
import { formatMoney, MISSING } from '@/design/format/money';
import type { Tone } from '@/design/theme';
import { filterRowsBySearch } from '@/frame/tables/columns';
import type { AttributionReply, OrderItem, OrderItems } from '../records';
import { joined, textOrMissing } from '../texts';
import {
  attributionColumns,
  attributionItemsOf,
  SOURCE_TONE,
  shareText,
  toAttributionRows,
} from './attribution';

/** A fact without a value is not shown. */
export type Fact = readonly [label: string, value: string | null | undefined];

/** An item of a request, as one of its tabs tells of it. */
export type ItemBlock = {
  key: string;
  testID: string;
  title: string;
  badge?: { label: string; tone?: Tone };
  facts: readonly Fact[];
};

export const NO_BLOCKS: readonly ItemBlock[] = [];

/** The server's own text of a value goes before the value. */
function cellText(item: OrderItem, field: string): string {
  // For field 'price' this looks at priceStr first and turns to price when that is null or
  // undefined.
  const value = item[`${field}Str`] ?? item[field];
  // Compared one by one because 0 and false are real values: they go on to be formatted as a
  // number and as 'خیر'.
  if (value === undefined || value === null || value === '') return MISSING;
  if (typeof value === 'number') return formatMoney(value);
  if (typeof value === 'boolean') return value ? 'بله' : 'خیر';
  return toPersianDigits(String(value));
}

/** The items that a search finds. The first column names an item, the others tell of it. */
export function itemBlocksOf({ list, meta }: OrderItems, search: string): ItemBlock[] {
  // The search gets all columns, the naming one included. A column without a headerName is
  // labelled by its field.
  const columns = meta.map(({ field, headerName }) => ({ field, header: headerName ?? field }));
  // With no columns `first` is undefined, so each block has MISSING as its title and no facts.
  const [first, ...others] = columns;
  return filterRowsBySearch(list, columns, search).map((item, place) => ({
    key: String(item.orderDetailId ?? place),
    testID: 'order-item',
    title: first ? cellText(item, first.field) : MISSING,
    facts: others.map(({ field, header }) => [header, cellText(item, field)]),
  }));
}

export function attributionBlocksOf(
  { list }: OrderItems,
  { attribution, meta }: AttributionReply,
): ItemBlock[] {
  // Columns with an empty label are removed before `shown` is built, so they add nothing to the
  // title or badge either.
  const columns = attributionColumns(meta).filter(({ label }) => label);
  const shown = new Set(columns.map(({ field }) => field));
  // Without an attribution the credits are empty, and each item still gets one block that names
  // nobody.
  return toAttributionRows(attributionItemsOf(list), attribution?.credits ?? []).map((row) => ({
    key: row.id,
    testID: `attribution-row-${row.id}`,
    title: joined(
      shown.has('rowNumber') ? toPersianDigits(row.rowNumber) : null,
      shown.has('itemName') ? textOrMissing(row.itemName) : null,
    ),
    badge: shown.has('source')
      ? { label: row.sourceTitle, tone: row.source === null ? undefined : SOURCE_TONE[row.source] }
      : undefined,
    facts: columns.flatMap(({ field, label }): Fact[] => {
      // Facts follow the order of the columns. Row number and item name are already in the title
      // and the source in the badge, so those fields give no fact here.
      if (field === 'share') return [[label, toPersianDigits(shareText(row))]];
      return field === 'salespersonName' ? [[label, row.salespersonName]] : [];
    }),
  }));
}
