import type { CartEvent } from '../protocol/records';
import {
  applyCartEvent,
  type CartUpdate,
  cartKeyOf,
  cartNoteFor,
  qtyInCart,
  undoOf,
  type WriteCart,
} from './cartLines';
import type { CardContent, CartNoteLine } from './records';

/** What an answer has done to one product of the cart, as far as it is known by now. */
export type CartEffect = { event: CartEvent; update: CartUpdate };

const WRITING = (name: string) => `تغییر «${name}» در سبد ثبت می‌شود…`;
const NOT_KNOWN = (name: string) =>
  `هنوز معلوم نیست که تغییر «${name}» در سبد ثبت شد یا نه. با برقراری ارتباط، نتیجه همین‌جا نوشته می‌شود.`;
const NOT_SEEN = (name: string) => `تغییر «${name}» در سبد خرید دیده نمی‌شود؛ سبد را ببینید.`;

function qtysOf({ event, update: { before, after } }: CartEffect) {
  const key = cartKeyOf(event.product);
  return {
    before: qtyInCart(before, key),
    held: qtyInCart(after, key),
    wanted: qtyInCart(applyCartEvent(before, event), key),
  };
}

/** Stands until it is known what has come of the event. */
export const writingNoteOf = ({ product }: CartEvent): CardContent => ({
  kind: 'note',
  text: WRITING(product.name),
});

/** The note of a cart event says what the cart holds now, and claims nothing that it does not hold. */
export function noteOf({ event, update }: CartEffect): CardContent {
  const { before, held, wanted } = qtysOf({ event, update });
  if (update.look) return { kind: 'note', text: NOT_KNOWN(event.product.name) };
  if (update.isUnknown || held !== wanted) return { kind: 'note', text: NOT_SEEN(event.product.name) };
  if (event.action === 'remove') return { kind: 'note', text: cartNoteFor(event) };
  const qty = event.action === 'set' ? held : held - before;
  const { product_id, name, unit_price_rial } = event.product;
  const cart: CartNoteLine = { product_id, name, qty: held, unit_price_rial: unit_price_rial ?? null };
  return { kind: 'note', text: cartNoteFor({ ...event, qty }), ...(held ? { cart } : {}) };
}

/** Finds out what became of a change whose answer was lost. */
export async function lookAgain(effect: CartEffect): Promise<void> {
  const { look } = effect.update;
  if (look) effect.update = await look();
}

/** Undoes an effect; false when the cart could not be put right. */
export async function takeEffectBack(effect: CartEffect, writeCart: WriteCart): Promise<boolean> {
  await lookAgain(effect);
  const { before: first, held, wanted } = qtysOf(effect);
  // Anything else was done by others as well.
  if (effect.update.look || (held !== first && held !== wanted)) return false;
  const key = cartKeyOf(effect.event.product);
  const undo = undoOf(effect.update, key);
  const { before, after, isUnknown } = await writeCart(undo);
  return !isUnknown && qtyInCart(after, key) === qtyInCart(undo(before), key);
}
