/**
 * Orders that the assistant prepares. When one is confirmed it becomes a real one in the books, as it was shown, or
 * not at all.
 */
import { toPersianDigits } from '../../src/core/text/digits';
import type { ActionDecision, ConfirmLine } from '../../src/features/assistant/protocol/records';
import { snapOrderQty } from '../../src/features/buying/quantity/orderUnits';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { sum } from '../../src/fixtures/values';
import type { Books } from '../books';
import type { Store } from '../books/catalog';
import { amountsOf, entriesOf } from '../books/figures';
import { onHandOf } from '../books/goods';
import { isDraft, newLine, type Order } from '../books/order';
import { WAREHOUSES } from '../books/warehouses';
import { sendBasket } from '../buying/steps';
import { requestNoOf } from '../orders/rows';
import type { Session } from '../state';
import type { Action, Actions } from './actions';
import type { Wanted } from './conversations';

/**
 * With external, the preview and the opened order name a general outside source in place of the
 * store.
 */
export type Channel = 'network' | 'external';
const OUTSIDE = 'منبع بیرونی';
const CHANGED = 'قیمت‌ها یا کالاهای این سفارش در این فاصله تغییر کرده است؛ سفارشی ثبت نشد. دوباره سفارش دهید.';
const [CENTRAL] = WAREHOUSES;

type Figures = ReturnType<typeof amountsOf>;
/** What goes to one seller. */
type Part = {
  /**
   * The store that the part's goods are in; its reason for not taking orders is read again at
   * confirmation.
   */
  store: Store;
  /** What would be ordered now, and what it would amount to in the order itself. */
  figures: () => Figures;
  /**
   * Changes the books, so it is called only after a confirmation has passed its checks. Figures
   * may be called as often as needed.
   */
  order: () => Order;
};

/**
 * A line without a price shows no total, so that an unknown amount doesn't look like zero.
 */
const linesOf = ({ lines }: Figures): ConfirmLine[] =>
  lines.map(({ item, qty, netAmount }) => ({
    name: item.title,
    part_number: item.partNumber,
    qty,
    unit_price_rial: item.price,
    line_total_rial: item.price ? netAmount : null,
  }));

/**
 * Shared by new purchases and the cart. It shows the figures now, and hands over a run function
 * that computes them again and places the orders.
 */
function prepare(
  actions: Actions,
  owner: Session,
  parts: readonly Part[],
  { warnings, channel }: { warnings: string[]; channel: Channel },
): Action {
  // Computes afresh at each call. Figures and parts go by the same index. The total leaves out
  // tax, as the outcome text says.
  const preview = () => {
    const figures = parts.map((part) => part.figures());
    return {
      stores: parts.map(({ store }, index) => ({
        title: channel === 'external' ? OUTSIDE : store.masterOwnerBusinessName,
        lines: linesOf(figures[index]!),
      })),
      total_rial: sum(figures, ({ payable, vat }) => payable - vat),
    };
  };
  // Kept as it was shown; the confirmation is measured against this copy.
  const offered = preview();

  const run = (): ActionDecision => {
    // Compares titles, quantities, prices and totals by their content. If a price went from 100 to
    // 110 after the preview, the texts differ and no order is made.
    if (JSON.stringify(preview()) !== JSON.stringify(offered)) return { status: 'failed', message: CHANGED };
    // All sellers are checked before the first order is made; a check inside the loop below could
    // leave one seller's order placed and another's refused.
    const closed = parts.find(({ store }) => store.cannotOrderReason);
    if (closed) return { status: 'failed', message: closed.store.cannotOrderReason };
    const orders = parts.map((part) => {
      const order = part.order();
      return { po_no: requestNoOf(order, 'purchase'), order_header_id: order.orderHeaderId };
    });
    return { status: 'done', message: 'درخواست خرید ثبت شد.', orders };
  };

  // Nothing is ordered here: the preview is registered for its owner along with run.
  return actions.prepare(
    owner,
    {
      kind: 'purchase_order',
      title: 'پیش‌نمایش سفارش خرید',
      channel,
      ...offered,
      warnings,
      outcome: 'با تأیید، درخواست خرید برای فروشنده فرستاده می‌شود. مبلغ‌ها پس از تخفیف و پیش از مالیات است.',
    },
    run,
  );
}

/**
 * A shortage is a warning and doesn't stop the order. A quantity equal to the stock gives none.
 */
const shortagesOf = (wanted: readonly Wanted[]): string[] =>
  wanted.flatMap(({ item, qty }) =>
    onHandOf(item) < qty ? `موجودی «${item.title}» کمتر از این تعداد است.` : [],
  );

export function preparePurchase(
  books: Books,
  actions: Actions,
  owner: Session,
  asked: readonly Wanted[],
  channel: Channel = 'network',
): Action {
  // Snapped before anything is computed, so preview, warnings and order lines share one quantity.
  const wanted = asked.map(({ item, qty }) => ({ item, qty: snapOrderQty(qty, item) }));
  // Both lists have the same order, so the index finds what was asked. If 7 was asked and snapping
  // gave 10, the warning names ۱۰; an unchanged quantity gives none.
  const rounded = wanted.flatMap(({ item, qty }, index) =>
    qty === asked[index]?.qty
      ? []
      : `تعداد «${item.title}» به ${toPersianDigits(qty)} رسید تا با حداقل و بستهٔ سفارش بخواند.`,
  );
  // One part for each store that has wanted goods. Three items from two stores make two parts, and
  // so two orders. Items are matched by identity, so they must come from the stores' own lists.
  const parts = books.goods.stores.flatMap((store): Part[] => {
    const own = wanted.filter(({ item }) => store.items.includes(item));
    if (!own.length) return [];
    return [
      {
        store,
        // Reads the price from the item at each call, which is how a later change shows up in the
        // comparison.
        figures: () =>
          amountsOf(
            own.map(({ item, qty }) => ({ item, qty, price: item.price ?? 0 })),
            null,
          ),
        // Opens the order with the central warehouse and the snapped quantities, then moves it to
        // the state of a purchase request.
        order() {
          const order = books.orders.open(owner.business, store, {
            warehouseId: CENTRAL.warehouseId,
            externalSeller: channel === 'external' ? OUTSIDE : null,
            lines: own.map(({ item, qty }) => newLine(item, qty)),
          });
          books.orders.enterState(order, ORDER_STATE.purchaseRequest, owner.business);
          return order;
        },
      },
    ];
  });
  return prepare(actions, owner, parts, { warnings: [...rounded, ...shortagesOf(wanted)], channel });
}

/** Sends the cart itself: what was ordered doesn't stay in it. */
export function prepareCart(books: Books, actions: Actions, owner: Session, cart: Order): Action {
  // Still a draft, and still the same object in the books. A cart that was sent or removed in the
  // meantime fails this.
  const isOpen = () => isDraft(cart) && books.orders.find(cart.orderHeaderId) === cart;
  // A cart that is no longer open has no entries. Its new preview then differs from one that
  // showed lines, and the confirmation fails instead of sending it twice.
  const entries = () => (isOpen() ? entriesOf(cart, 'ordered').filter(({ qty }) => qty > 0) : []);
  const part: Part = {
    store: cart.store,
    // Includes the cart's campaign and voucher, so a change in either that alters the amounts also
    // stops the confirmation.
    figures: () => amountsOf(entries(), cart.campaign, { voucherAmount: cart.voucher?.amount }),
    order() {
      // Fills in a warehouse only where none was chosen. It happens at confirmation, so a preview
      // alone doesn't touch the cart.
      cart.warehouseId ??= CENTRAL.warehouseId;
      sendBasket(books, cart, owner.business);
      return cart;
    },
  };
  return prepare(actions, owner, [part], { warnings: shortagesOf(entries()), channel: 'network' });
}
