/*
 * Serves the lists, history, items and attribution of orders under `sal`, and gives `control` a
 * way to move an order. All of it works on the one `orders` from `createBooks`, so a move made
 * through `control` shows in the next list. A list goes from the orders of one side through
 * `listedOrderOf` to `orderListOf`, which gets the grid's filters with the hyphens put in. A list
 * request without a grid and an attribution for an unknown order are passed on to the next
 * handler.
 */
import { REQUEST_KIND } from '../../src/features/orders/list/request';
import { attributionOf, creditOf, type OrderListInput, orderListOf } from '../../src/fixtures/orders';
import { personNameOf, placesOf } from '../accounts';
import { createBooks } from '../books';
import { salespersonOf } from '../books/customers';
import { isDraft, isRoadState, nextState, type Order } from '../books/order';
import type { Area } from '../context';
import { ok, refusal } from '../replies';
import { about, readBody, requireSession } from '../requests';
import { orderOf } from '../sales/ownOrders';
import { invoiceNoOf } from './rows';
import { listedItemsOf, listedOrderOf } from './tracking';

/**
 * In these columns 1053 and IN-1053 stay as they are, because the pattern wants letters at the
 * start with a digit right behind them.
 */
const NUMBER_COLUMNS: readonly string[] = ['invoiceNoStr', 'poNoStr'];

/** Whoever looks for IN1053 means IN-1053. */
const withHyphens = (grid: NonNullable<OrderListInput['agGridRequest']>): typeof grid => ({
  ...grid,
  filterModel: Object.fromEntries(
    Object.entries(grid.filterModel ?? {}).map(([column, filter]) => [
      column,
      filter.filterType === 'text' && NUMBER_COLUMNS.includes(column)
        ? { ...filter, filter: String(filter.filter ?? '').replace(/^([a-z]+)(?=\d)/i, '$1-') }
        : filter,
    ]),
  ),
});

/**
 * The requests that a business sent and was sent, as its lists show them.
 *
 * Plays the seller: POST /control/orders { orderHeaderId, stateId?, reason? } moves an order, else one state on.
 */
export const ordersArea: Area = ({ state, area, use, control }) => {
  const { orders } = use(createBooks);
  const sal = area('sal');

  const sellerOf = ({ store }: Order) =>
    placesOf(state.accounts).find(({ business }) => business.shopId === store.sellerShopId);

  sal.post('order/orderStateSellerList', async (c, next) => {
    const body = await readBody<OrderListInput>(c);
    if (!body.agGridRequest) return next();
    const { business } = requireSession(c);
    const kind = body.requestKind === REQUEST_KIND.purchase ? 'purchase' : 'sale';
    // A buyer's drafts are baskets not sent yet, so they stay out of the list.
    const own =
      kind === 'sale'
        ? orders.ofSeller(business)
        : orders.ofBuyer(business).filter((order) => !isDraft(order));
    const today = new Date();
    return ok(
      orderListOf(
        own.map((order) => listedOrderOf(order, kind)),
        { ...body, agGridRequest: withHyphens(body.agGridRequest) },
        today,
        true,
      ),
    );
  });
  // The buyer's screens ask for theirs under the same paths.
  sal.get(
    'order/stateHistory/:id',
    about(orderOf, ({ history }) => ({ list: history })),
  );
  sal.get('order/orderConfirmdListDetail/:id', about(orderOf, listedItemsOf));
  sal.get('salesAttribution/order/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    if (!order) return next();
    if (!invoiceNoOf(order)) return ok({ list: [], meta: [] });
    const seller = sellerOf(order)?.account;
    // The customer's salesperson comes first, then the seller in person; without either the name
    // is empty. The one name is credited with every line.
    const name = order.customer ? salespersonOf(order.customer) : seller ? personNameOf(seller) : '';
    const credits = order.lines.map(({ orderDetailId }) => creditOf(orderDetailId, name, 100));
    return ok(attributionOf(order.orderHeaderId, name, credits));
  });

  control.post('orders', async (c) => {
    const { orderHeaderId, stateId, reason } = await readBody<{
      orderHeaderId: string;
      stateId: string;
      reason: string;
    }>(c);
    const order = orders.find(orderHeaderId);
    if (!order) throw refusal(404, 'No such order.');
    // A state in the request goes before the next one on the road; when neither gives a road
    // state, the order is left alone.
    const next = stateId ?? nextState(order);
    if (!next || !isRoadState(next)) throw refusal(400, 'No order comes to this state.');
    // Moves are written in the seller's name. When the store has no business here, the order stays
    // where it is and the answer is still ok.
    const seller = sellerOf(order)?.business;
    if (seller) orders.play(order, next, seller, reason);
    return ok();
  });
};
