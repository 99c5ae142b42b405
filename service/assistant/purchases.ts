/** Orders that the assistant prepares; each becomes a real one in the books when it is confirmed. */
import { toPersianDigits } from '../../src/core/text/digits';
import type { ActionDecision, ConfirmLine } from '../../src/features/assistant/protocol/records';
import { snapOrderQty } from '../../src/features/buying/quantity/orderUnits';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { Books } from '../books';
import type { Store } from '../books/catalog';
import { amountsOf } from '../books/figures';
import { onHandOf } from '../books/goods';
import { newLine } from '../books/order';
import { WAREHOUSES } from '../books/warehouses';
import { requestNoOf } from '../orders/rows';
import type { Session } from '../state';
import type { Action, Actions } from './actions';
import type { Wanted } from './conversations';

export type Channel = 'network' | 'external';
const OUTSIDE = 'منبع بیرونی';
const PRICES_CHANGED = 'قیمت‌ها در این فاصله تغییر کرده است؛ سفارشی ثبت نشد. دوباره سفارش دهید.';
const [CENTRAL] = WAREHOUSES;

type Part = { store: Store; wanted: Wanted[] };

function byStore({ goods }: Books, wanted: readonly Wanted[]): Part[] {
  return goods.stores
    .map((store) => ({ store, wanted: wanted.filter(({ item }) => store.items.includes(item)) }))
    .filter((part) => part.wanted.length);
}

/** What the lines will amount to in the order itself, before tax. */
const figuresOf = (wanted: readonly Wanted[]) =>
  amountsOf(
    wanted.map(({ item, qty }) => ({ item, qty, price: item.price ?? 0 })),
    null,
  );

const linesOf = (wanted: readonly Wanted[]): ConfirmLine[] =>
  figuresOf(wanted).lines.map(({ item, qty, netAmount }) => ({
    name: item.title,
    part_number: item.partNumber,
    qty,
    unit_price_rial: item.price,
    line_total_rial: item.price ? netAmount : null,
  }));

function warningsOf(asked: readonly Wanted[], wanted: readonly Wanted[]): string[] {
  const isShort = ({ item, qty }: Wanted) => onHandOf(item) < qty;
  return wanted.flatMap((one, index) => [
    ...(one.qty === asked[index]?.qty
      ? []
      : [`تعداد «${one.item.title}» به ${toPersianDigits(one.qty)} رسید تا با حداقل و بستهٔ سفارش بخواند.`]),
    ...(isShort(one) ? [`موجودی «${one.item.title}» کمتر از این تعداد است.`] : []),
  ]);
}

/** Says what would be ordered. It is ordered at the prices that were shown, or not at all. */
export function preparePurchase(
  books: Books,
  actions: Actions,
  owner: Session,
  asked: readonly Wanted[],
  channel: Channel = 'network',
): Action {
  const wanted = asked.map(({ item, qty }) => ({ item, qty: snapOrderQty(qty, item) }));
  const parts = byStore(books, wanted);

  const offered = figuresOf(wanted).net;

  const run = (): ActionDecision => {
    if (figuresOf(wanted).net !== offered) return { status: 'failed', message: PRICES_CHANGED };
    const closed = parts.find(({ store }) => store.cannotOrderReason);
    if (closed) return { status: 'failed', message: closed.store.cannotOrderReason };
    const orders = parts.map((part) => {
      const order = books.orders.open(owner.business, part.store, {
        warehouseId: CENTRAL.warehouseId,
        externalSeller: channel === 'external' ? OUTSIDE : null,
        lines: part.wanted.map(({ item, qty }) => newLine(item, qty)),
      });
      books.orders.enterState(order, ORDER_STATE.purchaseRequest, owner.business);
      return { po_no: requestNoOf(order, 'purchase'), order_header_id: order.orderHeaderId };
    });
    return { status: 'done', message: 'درخواست خرید ثبت شد.', orders };
  };

  return actions.prepare(
    owner,
    {
      kind: 'purchase_order',
      title: 'پیش‌نمایش سفارش خرید',
      channel,
      stores: parts.map((part) => ({
        title: channel === 'external' ? OUTSIDE : part.store.masterOwnerBusinessName,
        lines: linesOf(part.wanted),
      })),
      total_rial: offered,
      warnings: warningsOf(asked, wanted),
      outcome: 'با تأیید، درخواست خرید برای فروشنده فرستاده می‌شود. مبلغ‌ها پس از تخفیف و پیش از مالیات است.',
    },
    run,
  );
}
