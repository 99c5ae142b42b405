/** The list of sales, and a new one. */
import type { Next } from 'hono';
import { normalizeMobile } from '../../src/core/text/digits';
import { orderCategoryFor } from '../../src/features/orders/kinds';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { listPageOf } from '../../src/fixtures/gridRequest';
import { businessOf } from '../access';
import { firstBusinessOf } from '../accounts';
import { booksOf } from '../books';
import { SUPPLIERS } from '../books/customers';
import { newLine, sellerStateOf } from '../books/order';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody, textOf } from '../requests';
import { setCustomer } from './invoice';
import { customerOf, orderOf, storeOf, warehouseFrom } from './ownOrders';
import { saleRowOf } from './rows';

/**
 * Stands in for the campaign id of an order that has none, so a client can ask for orders outside
 * a campaign by sending this id among salesCampaignIds.
 */
const NO_CAMPAIGN = '00000000-0000-0000-0000-000000000000';

/** One order by its id, or a page of those in a state. */
export function listSales(c: Asked, next: Next) {
  // What is left after these two are taken out goes on to listPageOf as the paging request; the
  // state comes from the path, not from the query.
  const { orderHeaderId, category, ...page } = c.req.query();
  // With an id, the state, the category and the campaigns play no part: the reply is a list of one
  // row, or the request goes on to the next handler when no such order is found.
  if (orderHeaderId) {
    const order = orderOf(c, orderHeaderId);
    return order ? ok({ list: [saleRowOf(order)] }) : next();
  }
  if (!storeOf(c)) return next();
  // Hono gives undefined when the key is absent, and the filter below then lets orders of every
  // campaign through.
  const campaignIds = c.req.queries('salesCampaignIds');
  const found = booksOf(c)
    .orders.ofSeller(businessOf(c))
    .filter(
      (order) =>
        sellerStateOf(order) === c.req.param('state') &&
        (!category || orderCategoryFor(order.kind) === category) &&
        (!campaignIds || campaignIds.includes(order.campaign?.salesCampaignId ?? NO_CAMPAIGN)),
    );
  // Filtering comes before paging, so the other fields of the reply are worked out from the
  // filtered orders, and rows are built just for the page that is sent.
  const { list, ...rest } = listPageOf(found, page);
  return ok({ list: list.map(saleRowOf), ...rest });
}

/**
 * Opens a sale made in person, either for a customer that the store knows or for a walk-in known
 * by name and mobile. A body that is not face to face, or a caller without a store, is passed on
 * to the next handler.
 */
export async function openSale(c: Asked, next: Next) {
  const body = await readBody(c);
  const store = storeOf(c);
  if (!body.isFaceToFace || !store) return next();
  const { orders } = booksOf(c);
  // A number that cannot be normalized becomes empty here, so for a walk-in it is refused below
  // just like a missing one.
  const tel = normalizeMobile(textOf(body.tel)) ?? '';
  const customer = body.ownerNetworkId ? customerOf(c, body.ownerNetworkId) : null;
  const fullName = textOf(body.fullName);
  // A walk-in needs both a name and a number, and the number may not belong to a customer of the
  // same store; that sale has to be opened with the customer's ownerNetworkId.
  if (!customer) {
    if (!fullName || !tel) throw no('نام و شماره موبایل مشتری الزامی است.');
    const known = orders.customers.find((one) => one.store === store && one.mobileNumber === tel);
    if (known) throw no(`این شماره از آن مشتری ثابت «${known.shopName}» است.`);
  }
  // The supplier is optional: without an id the order gets no pull, but an id that matches no
  // supplier is refused.
  const source = SUPPLIERS.find(({ ownerSourceId }) => ownerSourceId === body.requestedOwnerSourceId);
  if (body.requestedOwnerSourceId && !source) throw no('این منبع تأمین پیدا نشد.');
  // The checks above come first, so a request that they refuse opens no order.
  const order = orders.open(null, store, {
    state: ORDER_STATE.purchaseRequest,
    isFaceToFace: true,
    kind: body.category === orderCategoryFor('service') ? 'service' : 'goods',
    warehouseId: warehouseFrom(body.warehouseId),
    contact: { fullName: customer ? '' : fullName, tel, address: textOf(body.address) },
    pull: source ? { source, isProcured: false } : null,
  });
  if (customer) setCustomer(c, order, customer);
  return ok({ list: [{ orderHeaderId: order.orderHeaderId }] });
}

/** POST /control/sales { mobileNumber, count?, lines? }: so many sales of so many lines; gives the id of the last */
export async function openManySales(c: Asked) {
  const {
    mobileNumber,
    count = 1,
    lines = 2,
  } = await readBody<{ mobileNumber: string; count: number; lines: number }>(c);
  const { goods, orders } = booksOf(c);
  const seller = firstBusinessOf(c.get('service').state.accounts, mobileNumber);
  const store = seller && goods.storeOf(seller);
  if (!store) throw refusal(404, 'No such seller.');
  const customers = orders.customers.filter((one) => one.store === store && one.isActive);
  const items = store.items.filter(({ kind }) => kind === 'goods');
  let orderHeaderId = '';
  for (let sale = 0; sale < count; sale++) {
    // Customers and goods are dealt out in turn: with 3 customers, sale 4 gets customers[1], and
    // with 2 lines it starts at items[4 % items.length]. Without goods the index is NaN, the item
    // is undefined and the sale has no lines. Each sale is dated a minute before the one opened
    // ahead of it, so the returned id is that of the oldest.
    ({ orderHeaderId } = orders.open(null, store, {
      state: ORDER_STATE.purchaseRequest,
      isFaceToFace: true,
      customer: customers[sale % customers.length],
      insertDate: new Date(Date.now() - sale * 60_000),
      lines: Array.from({ length: lines }, (_, index) => items[(sale + index) % items.length]).flatMap(
        (item) => (item ? newLine(item, item.mrq ?? 1) : []),
      ),
    }));
  }
  return ok({ orderHeaderId });
}
