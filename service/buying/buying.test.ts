/*
 * Plays the buying flow through a test client, from an empty basket to a confirmed payment notice,
 * with the refusals and lists around it. Tests get their client and a signed-in caller from start,
 * whose helpers send requests and read the results back from the service's own lists. Calls under
 * /control stand for what happens outside the buyer's hands, such as the seller's answer. The
 * expected amounts and item ids rest on the seeded books, so a change there shows up here.
 */
import type { BasketHeader, BasketLine, BasketRow } from '../../src/features/buying/baskets/records';
import type { GalleryItem } from '../../src/features/buying/catalog/records';
import type { TrackingRow } from '../../src/features/buying/tracking/records';
import type { BasketCampaign } from '../../src/features/orders/campaigns/records';
import { itemTypeFor, orderCategoryFor } from '../../src/features/orders/kinds';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { CAMPAIGN, STORE } from '../../src/fixtures/buying';
import { BUYER, NEW_USER, OWNER_OF_TWO, SELLER } from '../accounts';
import { STORES } from '../books/catalog';
import { createTestClient } from '../testClient';

/**
 * Taken by position, so the order of STORES matters: the second has 10,000 items and the third
 * refuses orders.
 */
const [, LARGE, CLOSED] = STORES;
/**
 * The pump is sold in twelves, which decides the quantities below: 5 is refused and 12 accepted.
 */
const [PUMP, FILTER, PAD] = ['dev-msbi-1', 'dev-msbi-3', 'dev-msbi-4'];

async function start(mobileNumber = BUYER) {
  const client = createTestClient();
  const call = await client.signIn(mobileNumber);
  // Asks for goods only, so a basket of services would not show up here.
  const drafts = async () =>
    (
      await call<{ list: BasketRow[] }>(
        'GET',
        `sal/order/orderHeaderSummery?orderStateId=${ORDER_STATE.draft}&category=${orderCategoryFor('goods')}`,
      )
    ).data.list;
  const requests = async () =>
    (await call<{ list: TrackingRow[] }>('POST', 'sal/order/orderStateList', {})).data.list;
  return {
    client,
    call,
    drafts,
    requests,
    request: async (id: string) => (await requests()).find(({ orderHeaderId }) => orderHeaderId === id),
    // Gives the first request in that state, or an empty id when there is none.
    requestIn: async (state: string) =>
      (await requests()).find(({ orderState }) => orderState === state)?.orderHeaderId ?? '',
    // The extra query is appended as it is and must begin with "&". The list holds at most 50
    // lines, while totalRecords counts beyond the page.
    linesOf: async (id: string, query = '') =>
      (
        await call<{ header: BasketHeader; list: BasketLine[]; totalRecords: number }>(
          'GET',
          `sal/order/orderHeaderListSummery/${id}?pageNumber=1&pageSize=50${query}`,
        )
      ).data,
    /** A new basket of the small store; gives its id. */
    async basket(title = 'تازه') {
      // The new basket is found again by its title, so a test that opens two must give them
      // different titles.
      await call('POST', 'sal/order', { ownerNetworkId: STORE.ownerNetworkId, title });
      return (await drafts()).find((row) => row.title === title)?.orderHeaderId ?? '';
    },
    add: (orderHeaderId: string, marketSourceBaseItemId: string | undefined, orderQty: number) =>
      call('POST', 'sal/order/selectedItems/add', {
        stores: [{ orderHeaderId, items: [{ marketSourceBaseItemId, orderQty }] }],
      }),
    changeState: (orderHeaderId: string, change: object) =>
      call('PUT', 'sal/order/orderStateChange', { orderHeaderId, ...change }),
    // Without a state the request goes one step forward; the first test relies on this twice.
    move: (orderHeaderId: string, stateId?: string, reason?: string) =>
      call('POST', '/control/orders', { orderHeaderId, stateId, reason }),
  };
}

test('a basket becomes a request, a proforma and a confirmed payment notice', async () => {
  const { call, linesOf, request, basket, add, changeState, move, drafts } = await start();
  const id = await basket();
  await add(id, PAD, 3);
  await add(id, FILTER, 10);
  const filter = (await linesOf(id)).list.find(({ msbiId }) => msbiId === FILTER);
  // Leaves a line of zero in the basket, to show how it is counted before and after sending.
  await call('PUT', 'sal/order/orderDetail', { orderDetailId: filter?.orderDetailId, orderQty: 0 });
  // Two lines, 3 + 0 pieces, one line at zero. The discount comes from the pads alone: 3 ×
  // 500,000.
  const header = { itemCount: 2, totalItems: 3, zeroQtyCount: 1, totalDiscount: 1_500_000 };
  expect((await linesOf(id)).header).toMatchObject(header);

  const send = () => changeState(id, { stateForward: true, currentState: ORDER_STATE.draft });
  // Nothing but the warehouse is lacking, as the same call succeeds once it is set.
  expect(await send()).toMatchObject({ status: 400, description: 'انتخاب انبار الزامی است.' });
  await call('PUT', 'sal/order', { orderHeaderId: id, warehouseId: 'dev-wh-1' });
  expect((await send()).status).toBe(200);
  // The count falls from 2 to 1, since the line of zero is not part of the request.
  expect(await request(id)).toMatchObject({ orderState: ORDER_STATE.purchaseRequest, itemCount: 1 });
  expect((await drafts()).some(({ orderHeaderId }) => orderHeaderId === id)).toBe(false);

  // A tenth is added as tax, and the buyer's credit taken off.
  await move(id);
  // The goods come to 28,500,000 after discount; with a tenth added that is 31,350,000. Credit of
  // 12,265,000 leaves 19,085,000 to pay.
  expect(await request(id)).toMatchObject({
    needsBuyerAction: true,
    netAmount: 31_350_000,
    payableAfterCreditOffset: 19_085_000,
  });
  await move(id);
  // Read only after the second move, when the request has a notice to confirm.
  const receiptId = (await request(id))?.noticeReceiptId;
  expect((await call('POST', 'orderPayment/v1/list', { orderHeaderId: id })).data).toMatchObject({
    cash: { amount: 31_350_000 },
  });
  const confirm = () => call('PUT', 'fin/receipt/stateChange', { receiptId, stateForward: true });
  // The calls run one after the other, so the second meets a notice that is already confirmed and
  // must fail.
  expect([(await confirm()).status, (await confirm()).status]).toEqual([200, 400]);
  expect(await request(id)).toMatchObject({ needsBuyerAction: false });
});

test('what the service refuses leaves the basket as it was', async () => {
  const { client, call, linesOf, requestIn, request, basket, add, changeState } = await start(NEW_USER);
  const id = await basket();
  await add(id, PAD, 1);
  // Taken before the refusals and compared as a whole at the end, so a partial change to a line or
  // to the header would show.
  const before = await linesOf(id);
  const sent = await requestIn(ORDER_STATE.financialReview);
  const receiptId = (await request(sent))?.noticeReceiptId;
  const send = (orderHeaderId: string) => changeState(orderHeaderId, { stateForward: true });
  // A second account on the same service; the basket of the first must look unknown to it, hence
  // 404.
  const other = await client.signIn(BUYER);
  // The awaits run in order while the array is built, so every request has been made before the
  // first reply is checked. The deletion mixes a draft with a sent order: the draft must survive.
  // The pattern /./ asks only for some message.
  const refusals = [
    [await add(id, PUMP, 5), 400, /مضربی از ۱۲/],
    [await add(id, PAD, -1), 400, /تعداد/],
    [await add(id, LARGE?.items[0]?.marketSourceBaseItemId, 40), 400, /در فهرست این فروشنده نیست/],
    [
      await call('POST', 'sal/salesCampaign/buyer/voucher/redeem', { orderHeaderId: id, code: 'NONE' }),
      400,
      /پیدا نشد/,
    ],
    [await call('POST', 'sal/order', { ownerNetworkId: CLOSED?.ownerNetworkId }), 400, /بسته است/],
    [await call('DELETE', 'sal/order', { orderHeaderIds: [id, sent] }), 400, /فرستاده شده/],
    [await send(await basket('خالی')), 400, /خالی/],
    [await send('unknown'), 404, /./],
    [await other('PUT', 'sal/order', { orderHeaderId: id, title: 'x' }), 404, /./],
    [await call('PUT', 'fin/receipt/stateChange', { receiptId, stateForward: true }), 403, /دسترسی/],
  ] as const;
  for (const [reply, status, text] of refusals) {
    expect(reply.status).toBe(status);
    expect(reply.description).toMatch(text);
  }
  expect(await linesOf(id)).toEqual(before);
});

test('a request goes back: by the buyer for a revision, by the seller as rejected', async () => {
  const { drafts, requestIn, changeState, move } = await start();
  const revise = (id: string, editStateBackDesc: string) =>
    changeState(id, { stateForward: false, editStateBackDesc });
  const proforma = await requestIn(ORDER_STATE.proformaReceived);
  const request = await requestIn(ORDER_STATE.purchaseRequest);
  // A reason of blanks counts as none.
  expect((await revise(proforma, ' ')).status).toBe(400);
  // A request already in financial review can't be called back, even with a reason.
  expect((await revise(await requestIn(ORDER_STATE.financialReview), 'کم شود')).status).toBe(400);
  expect((await revise(proforma, 'کم شود')).status).toBe(200);
  // Draft as the target, with a reason, is the seller's rejection.
  await move(request, ORDER_STATE.draft, 'موجودی نداریم');
  // Both requests are drafts again, and isRejected alone tells who sent them back.
  const rows = new Map((await drafts()).map((row) => [row.orderHeaderId, row]));
  expect(rows.get(proforma)).toMatchObject({ isRejected: false });
  expect(rows.get(request)).toMatchObject({ isRejected: true, editStateBackDesc: 'موجودی نداریم' });
});

test('a campaign brings its items into the basket and applies once its conditions hold', async () => {
  const { call, linesOf, basket } = await start();
  const id = await basket();
  const { salesCampaignId } = CAMPAIGN;
  await call('POST', 'sal/salesCampaign/buyer/order', { orderHeaderId: id, salesCampaignId });
  const { list } = await linesOf(id);
  // The items arrive at zero, so choosing a campaign orders nothing by itself.
  expect(list.map(({ msbiId, qty }) => [msbiId, qty])).toEqual([
    [PUMP, 0],
    [FILTER, 0],
  ]);
  const orderDetailId = list[0]?.orderDetailId;
  expect((await call('DELETE', 'sal/order/orderDetail', { orderDetailId })).status).toBe(400);
  const progress = async () =>
    (await call<BasketCampaign>('GET', `sal/salesCampaign/buyer/order/${id}`)).data.progress;
  // With every line at zero the whole 50,000,000 is still to be reached.
  expect(await progress()).toMatchObject({ applied: false, remainingAmount: 50_000_000 });
  // Twelve pumps are one full pack and enough for the campaign, though the filter stays at zero.
  await call('PUT', 'sal/order/orderDetail', { orderDetailId, orderQty: 12 });
  expect(await progress()).toMatchObject({ applied: true, percent: 100, reasons: [] });
});

test("the buyer's report of campaigns agrees with its requests", async () => {
  const { call, requests } = await start();
  const { data } = await call<{ list: object[] }>('POST', 'sal/salesCampaign/buyer/report', {});
  const own = (await requests()).filter(({ salesCampaignId }) => salesCampaignId);
  // Without this, two empty lists would agree and the next check would prove nothing.
  expect(own.length).toBeGreaterThan(0);
  // The rows are compared by position, so both lists must keep the same order.
  expect(data.list).toMatchObject(
    own.map(({ poNoStr, totalAmount }) => ({ requestNo: poNoStr, gross: totalAmount })),
  );
});

test('a seller offers its campaigns and vouchers in its own store only, and to others', async () => {
  const { client, call } = await start();
  const offered = async (list: string, sellerOwnerId?: string) =>
    (await call<object[]>('POST', `sal/salesCampaign/buyer/${list}`, { sellerOwnerId })).data.length;
  for (const list of ['available', 'voucher/all']) {
    // One offer in the store that has the campaign, none in the large store.
    expect([await offered(list, STORE.masterOwnerId), await offered(list, LARGE?.masterOwnerId)]).toEqual([
      1, 0,
    ]);
  }
  const mine = async (ask: typeof call) => (await ask<object[]>('GET', 'sal/salesCampaign/buyer/mine')).data;
  expect(await mine(call)).toHaveLength(1);
  // The seller is not among the buyers of its own store, so its list is empty.
  expect(await mine(await client.signIn(SELLER))).toEqual([]);
});

test('a large store and a long basket are paged, searched and filtered', async () => {
  const { call, linesOf } = await start();
  const search = async (query: string) =>
    (
      await call<{ list: GalleryItem[]; totalPages: number; totalRecords: number }>(
        'GET',
        `inv/items/search?ownerNetworkId=${LARGE?.ownerNetworkId}&itemType=${itemTypeFor('goods')}&pageSize=24&${query}`,
      )
    ).data;
  // 10,000 items at 24 a page fill 416 pages and leave 16 for page 417.
  expect(await search('pageNumber=417')).toMatchObject({ totalPages: 417, totalRecords: 10_000 });
  // The two spaces are deliberate input: the words must be matched apart from the spacing between
  // them.
  const found = await search(`searchText=${encodeURIComponent('لنت  سمند')}&sort=price_asc`);
  expect(found.list.every(({ title }) => /لنت.*سمند/.test(title ?? ''))).toBe(true);
  // An item without a price counts as infinitely dear, so it must come last.
  const prices = found.list.map(({ price }) => price ?? Number.POSITIVE_INFINITY);
  expect(prices).toEqual([...prices].sort((a, b) => a - b));
  const brakes = (await search('groupIds=dev-g-brake')).totalRecords;
  // A second group narrows the result, so brake parts for one vehicle are fewer than all brake
  // parts.
  expect((await search('groupIds=dev-g-brake&groupIds=dev-v-1')).totalRecords).toBeLessThan(brakes);

  // No number of lines is sent, so the default of 500 applies.
  const made = await call<{ orderHeaderId: string }>('POST', '/control/baskets', { mobileNumber: BUYER });
  const lines = await linesOf(made.data.orderHeaderId, '&priceTo=5000000&sortField=price&sortDir=desc');
  // The filter cuts totalRecords, but the header still describes the whole basket.
  expect(lines.header.itemCount).toBe(500);
  expect(lines.totalRecords).toBeLessThan(500);
  // The dearest line on the page comes first, as the descending sort demands.
  expect(Math.max(...lines.list.map(({ price }) => price ?? 0))).toBe(lines.list[0]?.price);
});

test('the seller finds what a buyer has sent, and no drafts; nobody else does', async () => {
  const { client, add, basket, call, changeState } = await start();
  const [seller, stranger] = [await client.signIn(SELLER), await client.signIn(OWNER_OF_TWO)];
  const id = await basket();
  await add(id, PAD, 1);
  const isFoundBy = async (ask: typeof call) =>
    (await ask('GET', `sal/order/orderHeaderId/${id}`)).status === 200;
  // Checked before sending, so the later success can only come from the change of state.
  expect(await isFoundBy(seller)).toBe(false);
  await call('PUT', 'sal/order', { orderHeaderId: id, warehouseId: 'dev-wh-1' });
  await changeState(id, { stateForward: true });
  expect([await isFoundBy(seller), await isFoundBy(stranger)]).toEqual([true, false]);
});
