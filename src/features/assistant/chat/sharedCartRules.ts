/*
 * Translates between a basket kept as rows and the cart shown in the chat, and performs no write
 * itself. Rows are grouped under the key of the cart line they turn into, so reading and writing
 * agree on which rows are the same item. Reading sums a group into one cart line; writing compares
 * the groups with the wanted lines and sorts the outcome into removals, changes, additions and
 * skipped lines.
 */
import { toPersianDigits } from '@/core/text/digits';
import { sellerOpenBaskets } from '../../buying/baskets/queries';
import type { BasketLine, BasketRow } from '../../buying/baskets/records';
import { cartKeyOf } from './cartLines';
import type { CartLine } from './records';

const qtyOf = ({ qty }: BasketLine) => qty ?? 0;
/**
 * Dates are compared as strings, so a basket without one counts as the oldest; of equal dates the
 * first in the list wins.
 */
const dateOf = ({ insertDate }: BasketRow) => insertDate ?? '';

/** The basket that the cart mirrors: the newest one of the store that was not sent back. */
export const sharedBasketOf = (
  baskets: readonly BasketRow[],
  storeId: string | null | undefined,
): BasketRow | undefined =>
  sellerOpenBaskets(baskets, storeId).reduce<BasketRow | undefined>(
    (newest, basket) => (newest && dateOf(newest) >= dateOf(basket) ? newest : basket),
    undefined,
  );

/**
 * The id falls through on 0 and empty text as well as on null, whereas a price of 0 is kept as a
 * price.
 */
export const cartLineOfBasket = (row: BasketLine): CartLine => ({
  product_id: String(row.baseItemId || row.itemNumber || row.orderDetailId),
  msbi_id: row.msbiId ?? null,
  name: row.itemDesc ?? '',
  part_number: row.partNumber || null,
  unit_price_rial: row.price ?? null,
  min_order_qty: null,
  qty: qtyOf(row),
});

function byKey(rows: readonly BasketLine[]): Map<string, BasketLine[]> {
  const groups = new Map<string, BasketLine[]>();
  for (const row of rows) {
    const key = cartKeyOf(cartLineOfBasket(row));
    const group = groups.get(key);
    if (group) group.push(row);
    else groups.set(key, [row]);
  }
  return groups;
}

const sumOf = (rows: readonly BasketLine[]) => rows.reduce((sum, row) => sum + qtyOf(row), 0);

/** A basket may hold an item in several lines; the cart shows it once. */
export const cartOfBasket = (rows: readonly BasketLine[]): CartLine[] =>
  [...byKey(rows).values()].map((same) => ({ ...cartLineOfBasket(same[0]!), qty: sumOf(same) }));

export type SharedCartWrites = {
  removed: BasketLine[];
  changed: { row: BasketLine; qty: number }[];
  added: (CartLine & { msbi_id: string })[];
  /** Without the seller's item they cannot lie in a basket. */
  skipped: CartLine[];
};

/** What makes the basket hold the lines of the cart. */
export function sharedCartWritesOf(
  rows: readonly BasketLine[],
  lines: readonly CartLine[],
): SharedCartWrites {
  const writes: SharedCartWrites = { removed: [], changed: [], added: [], skipped: [] };
  // If two cart lines share a key, the later one counts.
  const wanted = new Map(lines.map((line) => [cartKeyOf(line), line]));
  const held = byKey(rows);
  for (const [key, same] of held) {
    const line = wanted.get(key);
    if (!line) {
      writes.removed.push(...same);
      continue;
    }
    // Positive when the basket holds too little. Rows of 2 and 3 with 1 wanted give -4: the row of
    // 3 is removed, which leaves -1, and the row of 2 becomes 1. With 7 wanted, the row of 3
    // becomes 5 and the other stays untouched.
    let difference = line.qty - sumOf(same);
    // Later rows give way first. Reversing in place is harmless to the caller, because the group
    // is an array that byKey built.
    for (const row of same.reverse()) {
      if (!difference) break;
      const qty = Math.max(0, qtyOf(row) + difference);
      difference -= qty - qtyOf(row);
      if (qty) writes.changed.push({ row, qty });
      else writes.removed.push(row);
    }
  }
  for (const [key, line] of wanted) {
    if (held.has(key)) continue;
    const { msbi_id: itemId } = line;
    if (itemId) writes.added.push({ ...line, msbi_id: itemId });
    else writes.skipped.push(line);
  }
  return writes;
}

export function skippedLinesMessage(skipped: readonly CartLine[]): string | null {
  const [first] = skipped;
  if (!first) return null;
  return skipped.length === 1
    ? `«${first.name}» به سبد اضافه نشد؛ منبع فروش این کالا مشخص نیست.`
    : `${toPersianDigits(skipped.length)} کالا به سبد اضافه نشد؛ منبع فروش آن‌ها مشخص نیست.`;
}
