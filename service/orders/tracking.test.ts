/*
 * Reads the order list, sales credit and order items through the test client, with list bodies
 * built by the app's own request helpers. The first test follows one seeded order as a draft,
 * moves it to invoice through the control route, then checks its row, credits and items, and the
 * buyer's view of it. The draft checks have to come before that move, and all that follows rests
 * on it. The second test changes nothing and looks at sorting and search over a longer range.
 */
import {
  EMPTY_FILTERS,
  type OrderListQuery,
  orderListRequest,
  orderRowRequest,
} from '../../src/features/orders/list/request';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { AttributionReply, OrderItems, OrderListPage } from '../../src/features/orders/records';
import { BUYER, SELLER, shopIdOf } from '../accounts';
import { seededOrderId } from '../books/seed';
import { createTestClient } from '../testClient';

const QUERY: OrderListQuery = {
  kind: 'sale',
  range: 'last30',
  search: null,
  sort: 'newest',
  filters: EMPTY_FILTERS,
};

test('what a buyer sent is found among the sales of the seller, and is credited once it is invoiced', async () => {
  const { call, signIn } = createTestClient();
  const seller = await signIn(SELLER);
  const id = seededOrderId({ shopId: shopIdOf(1) }, 6);
  // Asks as the seller unless another signed-in caller is passed, as the purchase check at the end
  // does.
  const list = async (body: object, ask = seller) =>
    (await ask<OrderListPage>('POST', 'sal/order/orderStateSellerList', body)).data;
  const rowOf = async () => (await list(orderRowRequest('sale', id))).list[0];
  const creditOf = async () =>
    (await seller<{ list: AttributionReply['attribution'][] }>('GET', `sal/salesAttribution/order/${id}`))
      .data.list[0];

  expect(await rowOf()).toMatchObject({ orderState: ORDER_STATE.draft, invoiceNoStr: null, isOpen: true });
  expect(await creditOf()).toBeUndefined();
  await call('POST', '/control/orders', { orderHeaderId: id, stateId: ORDER_STATE.invoice });
  const row = await rowOf();
  // For a sale, Mirrored means that isFaceToFace is false; the same order is Direct in the buyer's
  // purchases below.
  expect(row).toMatchObject({ orderState: ORDER_STATE.invoice, isOpen: false, orderOriginType: 'Mirrored' });

  const found = await list(orderListRequest({ ...QUERY, search: row?.invoiceNoStr ?? '' }, 1));
  expect(found.list.map(({ orderHeaderId }) => orderHeaderId)).toEqual([id]);
  const { list: items } = (await seller<OrderItems>('GET', `sal/order/orderConfirmdListDetail/${id}`)).data;
  // toEqual compares by position, so the credits must come in the order of the items.
  expect((await creditOf())?.credits?.map(({ orderDetailId }) => orderDetailId)).toEqual(
    items.map(({ orderDetailId }) => orderDetailId),
  );

  const purchase = await list(orderRowRequest('purchase', id), await signIn(BUYER));
  expect(purchase.list).toMatchObject([{ orderHeaderId: id, orderOriginType: 'Direct', prev: null }]);
});

test('who has waited longest comes before all that is closed, and a number is found without its hyphen', async () => {
  const seller = await createTestClient().signIn(SELLER);
  const list = async (query: Partial<OrderListQuery>) =>
    (
      await seller<OrderListPage>(
        'POST',
        'sal/order/orderStateSellerList',
        orderListRequest({ ...QUERY, range: 'last12m', ...query }, 1),
      )
    ).data.list;
  const days = (await list({ sort: 'longestInState' })).map(({ daysInCurrentState }) => daysInCurrentState);
  // Closed rows have null here, which fails this check, so an open order must lead.
  expect(days[0]).toBeGreaterThan(0);
  const { invoiceNoStr } = (await list({})).find((row) => row.invoiceNoStr) ?? {};
  const found = await list({ search: invoiceNoStr?.replace('-', '') });
  expect(found.map((row) => row.invoiceNoStr)).toEqual([invoiceNoStr]);
});
