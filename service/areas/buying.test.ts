/*
 * Exercises the buyer's routes through whole HTTP exchanges, handed to the service in memory
 * without opening a port. Each test calls `start`, which builds its own service, logs one account
 * in and returns helpers bound to that session, so no test sees another's baskets. The buyer's
 * steps go through the API, and the seller's answers are played through the control area, which is
 * why it is switched on. The tests read the outcome back through the list routes, since creating a
 * basket returns no id. Expected amounts rest on the fixture stores and their prices.
 */
import type { BasketCampaign, CampaignPreview } from '../../src/features/buying/campaigns/records';
import type {
  BasketHeader,
  BasketLine,
  BasketRow,
  CatalogGroup,
  GalleryItem,
} from '../../src/features/buying/records';
import { itemTypeFor, orderCategoryFor } from '../../src/features/buying/rules';
import type { TrackingRow } from '../../src/features/buying/tracking/rows';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { CAMPAIGN, STORE } from '../../src/fixtures/buying';
import { createService } from '../app';
import { PASSWORD } from '../state/accounts';
import { STORES } from '../state/buyingCatalog';

/**
 * Stores are picked by position, so reordering `STORES` changes what these tests talk to: the
 * second has to be the large one and the fourth the closed one.
 */
const LARGE = STORES[1]?.ownerNetworkId ?? '';
const CLOSED = STORES[3]?.ownerNetworkId ?? '';
/**
 * The pump is sold in multiples of 12, which the tests use both for a refusal (5) and for an
 * accepted quantity (12).
 */
const [PUMP, FILTER, PAD] = ['dev-msbi-1', 'dev-msbi-3', 'dev-msbi-4'];
const BUYER = '09120000001';
const BUYER_WITHOUT_FINANCE = '09120000005';
/** A seller buys too, and may confirm payment notices. */
const SELLER = '09120000002';

async function start(mobileNumber = SELLER) {
  const service = createService({ control: true });
  // `call` reads this variable each time it runs. It is empty for the login itself, which needs no
  // session, and holds the real token for the calls after it.
  let token = '';
  async function call<T>(method: string, path: string, body?: object) {
    // A path with a leading slash is used as it stands, which is how the control area is reached.
    // Other paths get the API prefix.
    const response = await service.request(path.startsWith('/') ? path : `/erp/api/${path}`, {
      method,
      headers: { authorization: `Bearer ${token}` },
      body: body && JSON.stringify(body),
    });
    const reply = (await response.json()) as { data: T; message: { description: string } | null };
    return { status: response.status, data: reply.data, description: reply.message?.description };
  }
  token = (await call<{ token: string }>('POST', 'sec/login', { mobileNumber, password: PASSWORD })).data
    .token;

  const drafts = async () =>
    (
      await call<{ list: BasketRow[] }>(
        'GET',
        `sal/order/orderHeaderSummery?orderStateId=${ORDER_STATE.draft}&category=${orderCategoryFor('goods')}`,
      )
    ).data.list;
  const linesOf = async (id: string, query = '') =>
    (
      await call<{ header: BasketHeader; list: BasketLine[]; totalRecords: number }>(
        'GET',
        `sal/order/orderHeaderListSummery/${id}?pageNumber=1&pageSize=50${query}`,
      )
    ).data;
  // Gives `undefined` once an order is a draft again, because the tracking list holds sent
  // requests only. The tests use that to see that a request went back.
  const request = async (id: string) =>
    (await call<{ list: TrackingRow[] }>('POST', 'sal/order/orderStateList', {})).data.list.find(
      ({ orderHeaderId }) => orderHeaderId === id,
    );
  return {
    call,
    drafts,
    linesOf,
    request,
    /** A new basket of the small store; gives its id. */
    async basket(title = 'تازه') {
      await call('POST', 'sal/order', {
        ownerNetworkId: STORE.ownerNetworkId,
        category: orderCategoryFor('goods'),
        title,
      });
      // The basket is found by its title, so two drafts in one test need different titles. If
      // creation failed, the id is an empty string and later calls find no order.
      return (await drafts()).find((row) => row.title === title)?.orderHeaderId ?? '';
    },
    add: (orderHeaderId: string, marketSourceBaseItemId: string | undefined, orderQty: number) =>
      call('POST', 'sal/order/selectedItems/add', {
        stores: [{ orderHeaderId, items: [{ marketSourceBaseItemId, orderQty }] }],
      }),
    send: (orderHeaderId: string) =>
      call('PUT', 'sal/order/orderStateChange', {
        orderHeaderId,
        stateForward: true,
        currentState: ORDER_STATE.draft,
      }),
    // Without a `stateId` the order goes one step on, as the seller would take it. With the draft
    // state and a reason it comes back rejected.
    move: (orderHeaderId: string, stateId?: string, reason?: string) =>
      call('POST', '/control/orders', { orderHeaderId, stateId, reason }),
  };
}

test('a basket becomes a request, a proforma and a confirmed payment notice', async () => {
  const { call, linesOf, request, basket, add, send, move, drafts } = await start();
  const id = await basket();
  await add(id, PAD, 3);
  await add(id, FILTER, 10);
  await add(id, 'dev-msbi-7', 2);
  const { list } = await linesOf(id);
  const filter = list.find(({ msbiId }) => msbiId === FILTER);
  // Quantity 0 keeps the line in the basket: there are still 3 items, one of them counted as zero,
  // and 3 + 2 = 5 pieces.
  await call('PUT', 'sal/order/orderDetail', { orderDetailId: filter?.orderDetailId, orderQty: 0 });
  expect((await linesOf(id)).header).toMatchObject({
    itemCount: 3,
    totalItems: 5,
    zeroQtyCount: 1,
    totalDiscount: 1_500_000,
    totalAmount: 71_100_000,
  });

  // The first attempt fails for want of a warehouse and leaves the basket a draft, so the same
  // basket can be sent after one is chosen. Sending drops the line with quantity 0, hence 2 items
  // instead of 3.
  expect(await send(id)).toMatchObject({ status: 400, description: 'انتخاب انبار الزامی است.' });
  await call('PUT', 'sal/order', { orderHeaderId: id, warehouseId: 'dev-wh-1' });
  expect((await send(id)).status).toBe(200);
  expect(await request(id)).toMatchObject({ orderState: ORDER_STATE.purchaseRequest, itemCount: 2 });
  expect((await drafts()).some(({ orderHeaderId }) => orderHeaderId === id)).toBe(false);

  // Nothing is given of the item without stock; a tenth is added as tax, and the buyer's credit taken off.
  await move(id);
  // The total is the requested gross: 71,100,000 after discount plus the 1,500,000 discount. The
  // net is what was assigned: 28,500,000 plus a tenth, 2,850,000, gives 31,350,000. Taking off the
  // credit of 12,265,000 leaves 19,085,000.
  expect(await request(id)).toMatchObject({
    needsBuyerAction: true,
    totalAmount: 72_600_000,
    netAmount: 31_350_000,
    creditOffsetAmount: 12_265_000,
    payableAfterCreditOffset: 19_085_000,
  });

  // Counted while the proforma waits for the buyer. The next step makes it an unconfirmed notice,
  // which still counts, so only the confirmation lowers the number by one.
  const waiting = (await call<number>('GET', 'sal/order/buyerActionCount')).data;
  await move(id);
  const receiptId = (await request(id))?.noticeReceiptId;
  // The cash payment is the full 31,350,000, not the 19,085,000 that remained after credit on the
  // proforma.
  expect((await call('POST', 'orderPayment/v1/list', { orderHeaderId: id })).data).toMatchObject({
    cash: { amount: 31_350_000 },
  });
  const confirm = () => call('PUT', 'fin/receipt/stateChange', { receiptId, stateForward: true });
  expect((await confirm()).status).toBe(200);
  // A notice can be confirmed once; the second try is refused and leaves the state reached by the
  // first.
  expect((await confirm()).status).toBe(400);
  expect(await request(id)).toMatchObject({
    orderState: ORDER_STATE.awaitingSellerFinancialApproval,
    needsBuyerAction: false,
  });
  expect((await call<number>('GET', 'sal/order/buyerActionCount')).data).toBe(waiting - 1);
});

test('what the service refuses leaves the basket as it was', async () => {
  const { call, linesOf, basket, add, send } = await start(BUYER_WITHOUT_FINANCE);
  const id = await basket();
  await add(id, PAD, 1);
  // Taken before the refusals and compared at the end, so a refusal that changed a line, a
  // quantity or a header total would show up.
  const before = await linesOf(id);
  const redeem = (code: string) =>
    call('POST', 'sal/salesCampaign/buyer/voucher/redeem', { orderHeaderId: id, code });
  const receipt = (
    await call<{ list: TrackingRow[] }>('POST', 'sal/order/orderStateList', {})
  ).data.list.find(({ orderState }) => orderState === ORDER_STATE.financialReview);
  // The calls run one after another while the array is being built, and the loop below only checks
  // their replies. The deletion mixes a draft with a sent order and must remove neither, or the
  // last comparison would fail. An unknown order is passed along by the buyer's route and ends as
  // a 404, where a non-empty text is enough.
  const refusals = [
    [await add(id, PUMP, 5), 400, /مضربی از ۱۲/],
    [await add(id, PAD, -1), 400, /تعداد/],
    [await add(id, 'unknown', 1), 400, /در فهرست این فروشنده نیست/],
    [await add(id, STORES[1]?.items[0]?.marketSourceBaseItemId, 40), 400, /در فهرست این فروشنده نیست/],
    [await redeem('SPRING-05'), 400, /گذشته/],
    [await redeem('NONE'), 400, /پیدا نشد/],
    [await call('POST', 'sal/order', { ownerNetworkId: CLOSED }), 400, /بسته است/],
    [await call('DELETE', 'sal/order', { orderHeaderIds: [id, 'dev-po-1'] }), 400, /فرستاده شده/],
    [await send(await basket('خالی')), 400, /خالی/],
    [await send('unknown'), 404, /./],
    [
      await call('PUT', 'fin/receipt/stateChange', {
        receiptId: receipt?.noticeReceiptId,
        stateForward: true,
      }),
      403,
      /دسترسی/,
    ],
  ] as const;
  for (const [reply, status, text] of refusals) {
    expect(reply.status).toBe(status);
    expect(reply.description).toMatch(text);
  }
  expect(await linesOf(id)).toEqual(before);
});

test('a request goes back: by the buyer for a revision, by the seller as rejected', async () => {
  const { call, drafts, request, move } = await start();
  const revise = (orderHeaderId: string, editStateBackDesc: string) =>
    call('PUT', 'sal/order/orderStateChange', { orderHeaderId, stateForward: false, editStateBackDesc });
  // A reason of blanks is trimmed to nothing and refused. The second order cannot be revised
  // because its payment is already registered.
  expect((await revise('dev-po-1', ' ')).status).toBe(400);
  expect((await revise('dev-po-3', 'کم شود')).description).toMatch(/پس از ثبت پرداخت/);
  expect((await revise('dev-po-1', 'کم شود')).status).toBe(200);
  await move('dev-po-4', ORDER_STATE.draft, 'موجودی نداریم');
  expect(await request('dev-po-1')).toBeUndefined();
  const rows = new Map((await drafts()).map((row) => [row.orderHeaderId, row]));
  // Both orders are drafts again, but only the one the seller sent back carries the rejected mark
  // and the seller's reason.
  expect(rows.get('dev-po-1')).toMatchObject({ isRejected: false });
  expect(rows.get('dev-po-4')).toMatchObject({ isRejected: true, editStateBackDesc: 'موجودی نداریم' });
});

test('a campaign brings its items into the basket and discounts it once its conditions hold', async () => {
  const { call, linesOf, basket, add } = await start();
  const id = await basket();
  await add(id, PAD, 1);
  const { salesCampaignId } = CAMPAIGN;
  await call('POST', 'sal/salesCampaign/buyer/order', { orderHeaderId: id, salesCampaignId });
  const { list } = await linesOf(id);
  // Tying the campaign adds its items with quantity 0 after the line that was already there, so
  // the buyer still chooses how many to take.
  expect(list.map(({ msbiId, qty }) => [msbiId, qty])).toEqual([
    [PAD, 1],
    [PUMP, 0],
    [FILTER, 0],
  ]);
  const pump = list[1]?.orderDetailId;
  // The pump cannot be removed while the basket is tied to the campaign.
  expect(
    (await call('DELETE', 'sal/order/orderDetail', { orderHeaderId: id, orderDetailId: pump })).status,
  ).toBe(400);
  const progress = async () =>
    (await call<BasketCampaign>('GET', `sal/salesCampaign/buyer/order/${id}`)).data.progress;
  // One pad brings the basket no nearer: the full 50,000,000 and 10 pieces are still to go. Twelve
  // pumps then meet both conditions.
  expect(await progress()).toMatchObject({ applied: false, remainingAmount: 50_000_000, remainingQty: 10 });
  await call('PUT', 'sal/order/orderDetail', { orderDetailId: pump, orderQty: 12 });
  expect(await progress()).toMatchObject({ applied: true, percent: 100, reasons: [] });

  const preview = async (qty: number) =>
    (
      await call<CampaignPreview>('POST', 'sal/salesCampaign/buyer/preview', {
        sellerOwnerId: STORE.masterOwnerId,
        salesCampaignId,
        lines: [{ marketSourceBaseItemId: PUMP, qty, unitPrice: 34_496_000 }],
      })
    ).data;
  // 12 × 34,496,000 = 413,952,000, and 8 percent of that is 33,116,160. A single pump stays below
  // both the amount and the quantity, so it earns nothing.
  expect(await preview(12)).toMatchObject({ totalGross: 413_952_000, totalDiscount: 33_116_160 });
  expect(await preview(1)).toMatchObject({ totalDiscount: 0, campaigns: [{ applied: false }] });
});

test('a large store and a long basket are paged, searched and filtered', async () => {
  const { call, linesOf } = await start(BUYER);
  const search = async (query: string) =>
    (
      await call<{ list: GalleryItem[]; totalPages: number; totalRecords: number }>(
        'GET',
        `inv/items/search?ownerNetworkId=${LARGE}&itemType=${itemTypeFor('goods')}&pageSize=24&${query}`,
      )
    ).data;
  // 10,000 items at 24 a page fill 416 pages and leave 16 for page 417. The doubled space in the
  // next search must not keep titles from matching.
  expect(await search('pageNumber=417')).toMatchObject({ totalPages: 417, totalRecords: 10_000 });
  const found = await search(
    `searchText=${encodeURIComponent('لنت  سمند')}&groupIds=dev-g-brake&sort=price_asc`,
  );
  expect(found.list).toHaveLength(24);
  // Items without a price count as infinitely dear, so they have to come last in ascending order.
  const prices = found.list.map(({ price }) => price ?? Number.POSITIVE_INFINITY);
  expect(prices).toEqual([...prices].sort((a, b) => a - b));
  expect(found.list.every(({ title }) => /لنت.*سمند/.test(title ?? ''))).toBe(true);
  // A part and a vehicle narrow each other.
  const brakes = (await search('groupIds=dev-g-brake')).totalRecords;
  expect((await search('groupIds=dev-g-brake&groupIds=dev-v-1')).totalRecords).toBeLessThan(brakes);

  const groups = (
    await call<CatalogGroup[]>('GET', `inv/items/catalog-groups?ownerNetworkId=${LARGE}&sellerItemsOnly=true`)
  ).data;
  // The count shown beside the first group has to agree with what the search finds under the same
  // restriction.
  expect(groups[0]?.itemCount).toBe((await search('sellerItemsOnly=true')).totalRecords);

  const made = await call<{ orderHeaderId: string }>('POST', '/control/baskets', { mobileNumber: BUYER });
  const lines = await linesOf(made.data.orderHeaderId, '&priceTo=5000000&sortField=price&sortDir=desc');
  // The header describes the whole basket whatever the filter, while `totalRecords` counts the
  // lines that passed it.
  expect(lines.header.itemCount).toBe(500);
  expect(lines.totalRecords).toBeLessThan(500);
  expect(lines.list).toHaveLength(50);
  // In descending order the first line must be the dearest of the page. A missing price counts as
  // 0.
  expect(Math.max(...lines.list.map(({ price }) => price ?? 0))).toBe(lines.list[0]?.price);
});
