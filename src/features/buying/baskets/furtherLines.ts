/**
 * The quantity of an item is one field from before its line exists, so that field is named after the item. Where a basket
 * holds the item in several lines, it is that of the line that was read first; the further ones are named after
 * themselves. No single reading tells which is which: it may be a page, filtered or sorted, and a line must not change its
 * field under the finger when another one comes or goes.
 */
import { ofSession } from '@/core/session/session';
import type { BasketLine } from './records';

/** `first`: by its item. */
type KnownLines = { first: Map<string, string>; further: Set<string> };

const baskets = ofSession(() => new Map<string, KnownLines>());

/** `isWhole`: the basket holds no others, so that an item whose first line is gone can get a new one. */
export function markFurtherLines(orderHeaderId: string, lines: BasketLine[], isWhole: boolean): BasketLine[] {
  const known: KnownLines = baskets().get(orderHeaderId) ?? { first: new Map(), further: new Set() };
  baskets().set(orderHeaderId, known);
  const { first, further } = known;
  if (isWhole) {
    const there = new Set(lines.map(({ orderDetailId }) => orderDetailId));
    for (const [itemId, id] of first) if (!there.has(id)) first.delete(itemId);
  }
  for (const { msbiId, orderDetailId: id } of lines) {
    if (!msbiId || further.has(id)) continue;
    if ((first.get(msbiId) ?? id) === id) first.set(msbiId, id);
    else further.add(id);
  }
  return lines.map((line) => (further.has(line.orderDetailId) ? { ...line, isFurther: true } : line));
}
