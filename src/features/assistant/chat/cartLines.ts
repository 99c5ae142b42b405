import { formatMoneyInput } from '@/design/format/money';
import type { CartEvent } from '../protocol/records';
import type { CartItem, CartLine, CartProduct } from './records';

/** Gives the new lines of a cart, and leaves the old ones as they are. */
export type CartChange = (lines: readonly CartLine[]) => readonly CartLine[];

export const cartKeyOf = ({
  msbi_id: itemId,
  product_id: productId,
}: Pick<CartProduct, 'msbi_id' | 'product_id'>) => String(itemId || productId);

export const minQtyOf = ({ min_order_qty: min }: Pick<CartProduct, 'min_order_qty'>) => Math.max(min ?? 1, 1);

const lineOf = (product: CartProduct, qty: number): CartLine => ({
  product_id: product.product_id,
  msbi_id: product.msbi_id || null,
  name: product.name,
  part_number: product.part_number ?? null,
  unit_price_rial: product.unit_price_rial ?? null,
  min_order_qty: product.min_order_qty ?? null,
  qty: Math.max(qty, minQtyOf(product)),
});

export const qtyInCart = (lines: readonly CartLine[], key: string): number =>
  lines.find((line) => cartKeyOf(line) === key)?.qty ?? 0;

const withQty = (lines: readonly CartLine[], key: string, qtyOf: (line: CartLine) => number) =>
  lines.map((line) => (cartKeyOf(line) === key ? { ...line, qty: qtyOf(line) } : line));

export const removeFromCart = (lines: readonly CartLine[], key: string): readonly CartLine[] =>
  lines.filter((line) => cartKeyOf(line) !== key);

export function addToCart(
  lines: readonly CartLine[],
  product: CartProduct,
  qty: number,
): readonly CartLine[] {
  const key = cartKeyOf(product);
  if (!qtyInCart(lines, key)) return [...removeFromCart(lines, key), lineOf(product, qty)];
  return withQty(lines, key, (line) => line.qty + Math.max(qty, 1));
}

export function setCartQty(
  lines: readonly CartLine[],
  product: CartProduct,
  qty: number,
): readonly CartLine[] {
  const key = cartKeyOf(product);
  if (qty <= 0) return removeFromCart(lines, key);
  if (!lines.some((line) => cartKeyOf(line) === key)) return [...lines, lineOf(product, qty)];
  return withQty(lines, key, () => Math.max(qty, minQtyOf(product)));
}

/** The goods of a campaign lie in its basket also without a quantity: those are not ordered. */
export const orderedLines = (lines: readonly CartLine[]) => lines.filter(({ qty }) => qty > 0);
const orderedKeys = (lines: readonly CartLine[]) => new Set(orderedLines(lines).map(cartKeyOf));

export function addAllToCart(lines: readonly CartLine[], items: readonly CartItem[]): readonly CartLine[] {
  const ordered = orderedKeys(lines);
  const added = new Map<string, CartLine>();
  for (const { product, qty } of items) {
    const key = cartKeyOf(product);
    if (!ordered.has(key) && !added.has(key)) added.set(key, lineOf(product, qty));
  }
  return [...lines.filter((line) => !added.has(cartKeyOf(line))), ...added.values()];
}

export function applyCartEvent(
  lines: readonly CartLine[],
  { action, product, qty }: CartEvent,
): readonly CartLine[] {
  if (action === 'remove') return removeFromCart(lines, cartKeyOf(product));
  return action === 'set' ? setCartQty(lines, product, qty) : addToCart(lines, product, qty);
}

export const qtyText = (qty: number) => formatMoneyInput(String(qty));

export function cartNoteFor({ action, product: { name }, qty }: CartEvent): string {
  if (action === 'remove') return `${name} از سبد حذف شد.`;
  const count = qtyText(qty);
  return action === 'set' ? `تعداد ${name} در سبد ${count} شد.` : `${count} عدد ${name} به سبد اضافه شد.`;
}

/** What a change did to the cart, read from what the cart held before and after it. */
export type CartUpdate = {
  before: readonly CartLine[];
  after: readonly CartLine[];
  /** Nobody could say what the cart holds now. */
  isUnknown?: boolean;
  /** Finds it out later, where the change may have arrived. */
  look?: () => Promise<CartUpdate>;
  /** When to look. */
  known?: Promise<void>;
};

export type WriteCart = (change: CartChange) => Promise<CartUpdate>;

/** Takes back what was done to one product, and leaves what was done to it since. */
export const undoOf =
  ({ before, after }: CartUpdate, key: string): CartChange =>
  (lines) => {
    const qty = qtyInCart(lines, key) + qtyInCart(before, key) - qtyInCart(after, key);
    if (qty <= 0) return removeFromCart(lines, key);
    if (lines.some((line) => cartKeyOf(line) === key)) return withQty(lines, key, () => qty);
    return [...lines, ...withQty(before, key, () => qty).filter((line) => cartKeyOf(line) === key)];
  };

/** How many of the products went into the cart, and how many lay there already. */
export function countAdded({ before, after }: CartUpdate, items: readonly CartItem[]) {
  const [held, arrived] = [orderedKeys(before), orderedKeys(after)];
  const missing = new Set(items.map(({ product }) => cartKeyOf(product)).filter((key) => !held.has(key)));
  return {
    added: [...missing].filter((key) => arrived.has(key)).length,
    already: items.length - missing.size,
  };
}
