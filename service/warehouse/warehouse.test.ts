/*
 * Runs whole warehouse procedures through a test client, as several signed-in users, and checks
 * the answers together with what stock, lists and histories show afterwards. Each test begins with
 * start, which signs in the seller and returns helpers bound to that session for listing a stage,
 * moving a requisition and reading stock. The requests inside a test build on each other, so their
 * order is part of what is tested: quantities are counted before a move, and a bill of lading is
 * written before goods are expected to have left. Refusals are checked by status or by a word of
 * the message, mostly right before the same step succeeds.
 */
import type { PriceViewPage } from '../../src/features/products/records';
import type { InvoiceLine, LineWarehouse } from '../../src/features/sales/invoice/records';
import {
  REQUISITION_KIND,
  type RequisitionDetail,
  type RequisitionHeader,
  STATE_COLLECTION,
  STATE_SHIPPING,
} from '../../src/features/warehouse/requisitions/records';
import { BUYER, SELLER, TRAINEE, WAREHOUSEMAN } from '../accounts';
import { WAREHOUSES } from '../books/warehouses';
import { FISCAL_YEARS } from '../business/routes';
import { type Call, createTestClient } from '../testClient';
import { COUNT_REASON, DISCREPANCY_STATES } from './discrepancies';
import { STATE_PRIORITY_COLLECTION } from './rows';

/**
 * The tests depend on the order of these lists: the first two warehouses, and the current fiscal
 * year before the last one.
 */
const [CENTRAL, SHOP] = WAREHOUSES;
const [THIS_YEAR, LAST_YEAR] = FISCAL_YEARS;
const PAD = 'dev-item-4';

/**
 * One loose shape for many lists. The Record part lets a test name fields that the two record
 * types do not declare.
 */
type Row = RequisitionHeader & RequisitionDetail & Record<string, never>;
type Stock = { ownerMarketSourceBaseItemId: string; invQty: number; onHandOty: number };

/**
 * A body makes the request a POST, none makes it a GET. Some routes answer with a bare array and
 * others with an object around the list; both come out as an array.
 */
const listFrom = async <T = Row>(call: Call, path: string, body?: object) => {
  const { data } = await call<{ list: T[] } | T[]>(body ? 'POST' : 'GET', `inv/${path}`, body);
  return Array.isArray(data) ? data : data.list;
};

async function start() {
  const client = createTestClient();
  const seller = await client.signIn(SELLER);
  const stage = (state: string) => listFrom(seller, `sellerRequisition?rStateId=${state}`);
  // Moves forward unless told otherwise. The extra fields are spread last, so passing stateForward
  // false turns the same call into a return.
  const move = (requisitionHeaderId: string | undefined, more: object = {}) =>
    seller('PUT', 'inv/requisition/stateChange', { requisitionHeaderId, stateForward: true, ...more });
  const stockOf = async (warehouseId: string) => {
    // With withoutSource the report has one row for each item. Otherwise this item would come once
    // for each of its listings.
    const asked = { warehouseId, fiscalYearId: THIS_YEAR?.fiscalYearId, withoutSource: true };
    const rows = await listFrom<Stock>(seller, 'warehouse/repinv', asked);
    return rows.find(({ ownerMarketSourceBaseItemId }) => ownerMarketSourceBaseItemId === PAD);
  };
  return { client, seller, stage, move, stockOf };
}

test('a transfer goes from its draft to the other warehouse, and what is missing is a discrepancy', async () => {
  const { client, seller, stage, move, stockOf } = await start();
  // Taken before the draft exists, because the draft itself already lowers what is free.
  const before = { central: await stockOf(CENTRAL.warehouseId), shop: await stockOf(SHOP.warehouseId) };
  const warehouses = { senderWarehouseId: CENTRAL.warehouseId, receiverWarehouseId: SHOP.warehouseId };
  const draft = await seller<{ transferBetweenWarehouseId: string }>(
    'POST',
    'inv/transferbetweenwarehouses',
    warehouses,
  );
  const transfer = { transferBetweenWarehouseId: draft.data.transferBetweenWarehouseId };
  // An empty draft cannot be finalized.
  expect((await seller('PUT', 'inv/updatetransferbetweenwarehouses', transfer)).status).toBe(400);
  const item = { ...transfer, ownerMarketSourceBaseItemId: PAD };
  await seller('POST', 'inv/transferbetweenwarehousesdetails', { ...item, qty: 3 });
  // The 3 already on the line are added back to what is free, so an excessive wish ends at exactly
  // the free stock from before the draft.
  const all = await seller<number>('PUT', 'inv/transferbetweenwarehousesdetails', { ...item, qty: 9999 });
  expect(all.data).toBe(before.central?.onHandOty);
  // A draft holds its goods before it is finalized: nothing is free any more in the central
  // warehouse.
  expect((await stockOf(CENTRAL.warehouseId))?.onHandOty).toBe(0);
  // Back to 5, the quantity that the rest of the test counts from.
  await seller('PUT', 'inv/transferbetweenwarehousesdetails', { ...item, qty: 5 });
  const warehouseman = await client.signIn(WAREHOUSEMAN);
  // The warehouseman lacks the role for finalizing, so the transfer stays a draft until the seller
  // repeats the request.
  expect((await warehouseman('PUT', 'inv/updatetransferbetweenwarehouses', transfer)).status).toBe(403);
  await seller('PUT', 'inv/updatetransferbetweenwarehouses', transfer);

  // Takes the first waiting requisition to be the one just finalized.
  const [waiting] = await stage(STATE_PRIORITY_COLLECTION);
  const id = waiting?.requisitionHeaderId;
  const collect = { currentState: STATE_PRIORITY_COLLECTION };
  expect((await move(id, collect)).status).toBe(200);
  // The same request again names a stage that the requisition has left, so it is refused and does
  // not move it a second time.
  expect((await move(id, collect)).status).toBe(400);
  const [line] = await listFrom(seller, `requisitionDetail/${id}`);
  const count = async (requisitionDetailId: string | undefined, qty: number) =>
    (await seller<{ qty: number }>('PUT', 'inv/requisitionDetail', { requisitionDetailId, qty })).data.qty;
  // The answer is the quantity that was accepted: 4 fits, while 8 is cut down to the 5 asked for.
  expect([await count(line?.requisitionDetailId, 4), await count(line?.requisitionDetailId, 8)]).toEqual([
    4, 5,
  ]);
  // One piece fewer than asked for, so that the numbers asked for and collected can be told apart
  // from here on.
  await count(line?.requisitionDetailId, 4);
  await move(id);
  // The move before brought it to shipping. Without a bill of lading it cannot go further.
  expect((await move(id)).description).toMatch(/بارنامه/);
  // In shipping the list shows the 4 collected; before that it showed the 5 asked for.
  expect((await listFrom(seller, 'transferbetweenwarehousesDetails/list', transfer))[0]?.qty).toBe(4);

  const bill = { requisitionHeaderId: id, description: '', billOfLanding: 'T/77' };
  await seller('PUT', 'inv/requisition', bill);
  // Writing the bill is enough to take the 4 out of the books, without another move.
  expect((await stockOf(CENTRAL.warehouseId))?.invQty).toBe((before.central?.invQty ?? 0) - 4);
  // The bill was written as T/77 and is found in lower case too. The slash is encoded so that it
  // does not split the path.
  const [arrived] = await listFrom(warehouseman, 'requisition/bol/t%2F77');
  expect(arrived).toMatchObject({ warehouseName: SHOP.warehouseName, referenceId: waiting?.referenceId });
  // Accepts the delivery, which makes it ready for counting; the move after the count is the one
  // that receives it.
  await move(arrived?.requisitionHeaderId);
  const [counted] = await listFrom(seller, `requisition/bol/rhid/${arrived?.requisitionHeaderId}`);
  expect(await count(counted?.requisitionDetailId, 3)).toBe(3);
  await move(arrived?.requisitionHeaderId);
  // The shop gains the 3 that were counted, not the 4 that were sent.
  expect((await stockOf(SHOP.warehouseId))?.invQty).toBe((before.shop?.invQty ?? 0) + 3);
  // Asked for with the sender's id, the history still holds rows of both sides.
  const history = await listFrom(seller, `requisition/stateHistory/${id}`);
  expect(new Set(history.map(({ stage: side }) => side))).toEqual(new Set(['حواله', 'رسید']));

  type Discrepancy = { discrepancyId: string; rows: { discrepancyDetailId: string; difference: number }[] };
  const [found] = await listFrom<Discrepancy>(seller, 'discrepancy/pending');
  const path = `inv/discrepancy/${found?.discrepancyId}`;
  const row = (await seller<Discrepancy>('GET', path)).data.rows[0];
  // 3 counted minus 4 sent is -1.
  expect(row?.difference).toBe(-1);
  const currentState = DISCREPANCY_STATES.pending.id;
  // The discrepancy as a whole waits for its rows, and a row waits for a reason. The next requests
  // go through this in turn: the row is refused, gets its reason, is approved, and then the whole
  // is approved.
  expect((await seller('PUT', `${path}/approve`, { currentState })).description).toMatch(/ردیف/);
  const ofLine = `inv/discrepancy/detail/${row?.discrepancyDetailId}`;
  expect((await seller('PUT', `${ofLine}/approve?currentState=${currentState}`)).status).toBe(400);
  await seller('PUT', `${ofLine}/reason`, { reason: COUNT_REASON, description: null });
  expect((await seller('PUT', `${ofLine}/approve?currentState=${currentState}`)).status).toBe(200);
  expect((await seller('PUT', `${path}/approve`, { currentState })).status).toBe(200);
  const [followed] = await listFrom(warehouseman, 'report/discrepancyFollowUp', { page: 1, pageSize: 50 });
  expect(followed).toMatchObject({ discrepancyId: found?.discrepancyId, approvedDetailCount: 1 });
});

test('a sale that the warehouse sends back is a proforma again, and its goods are in stock', async () => {
  const { seller, stage, move } = await start();
  // A requisition with an order id comes from a sale; the others in this stage have none.
  const sold = (await stage(STATE_COLLECTION)).find(({ orderHeaderId }) => orderHeaderId);
  // Reads the stock as the price screen shows it, for the first item of the order, so the test
  // covers what a seller sees and not just the warehouse report.
  const stock = async () => {
    const lines = await seller<{ list: InvoiceLine[] }>(
      'GET',
      `sal/order/orderHeaderListSummery/${sold?.orderHeaderId}`,
    );
    const omsbiId = lines.data.list[0]?.itemNumber;
    return (await listFrom<PriceViewPage['list'][number]>(seller, 'omsbi/prc', { omsbiId }))[0]?.stock ?? 0;
  };
  const before = await stock();
  const back = { stateForward: false };
  // A return without a reason is refused and must change nothing, since the next request repeats
  // it with one.
  expect((await move(sold?.requisitionHeaderId, back)).status).toBe(400);
  expect((await move(sold?.requisitionHeaderId, { ...back, description: 'شکسته بود' })).status).toBe(200);
  expect(await stock()).toBeGreaterThan(before);
  // The order is gone from collection.
  expect(await stage(STATE_COLLECTION)).not.toContainEqual(
    expect.objectContaining({ orderHeaderId: sold?.orderHeaderId }),
  );
  const { data } = await seller<{ list: { reason: string }[] }>(
    'GET',
    `sal/order/stateHistory/${sold?.orderHeaderId}`,
  );
  // The reason given in the warehouse arrives as the last entry in the history of the order.
  expect(data.list.at(-1)?.reason).toBe('شکسته بود');
});

test('what goes back to a supplier is among the shipments once it has its bill of lading', async () => {
  const { seller, stage, move } = await start();
  const isReturn = ({ requisitionKind }: RequisitionHeader) =>
    requisitionKind === REQUISITION_KIND.returnedPurchase;
  const id = (await stage(STATE_COLLECTION)).find(isReturn)?.requisitionHeaderId;
  // One move takes it from collection to shipping, which does not yet make it a shipment.
  await move(id);
  const sent = async () => (await listFrom(seller, 'sellerRequisition?showHistory=true')).filter(isReturn);
  expect(await sent()).toEqual([]);
  // There is no further move: writing the bill is what puts it among the shipments.
  await seller('PUT', 'inv/requisition', { requisitionHeaderId: id, billOfLanding: '72' });
  expect(await sent()).toMatchObject([{ requisitionHeaderId: id, billOfLanding: '72' }]);
});

test('of a batch all are accepted or none', async () => {
  const { seller, stage } = await start();
  const rows = await stage(STATE_COLLECTION);
  // The group shares one destination, the shop. The requisition of a sale picked below does not
  // belong with it, so a batch of both is refused.
  const group = rows.filter(({ toWarehouseId }) => toWarehouseId === SHOP.warehouseId);
  const ids = group.map(({ requisitionHeaderId }) => requisitionHeaderId);
  const batch = (requisitionHeaderIds: (string | undefined)[]) =>
    seller<{ collectionBatchId: string }>('POST', 'inv/collectionBatch', { requisitionHeaderIds });
  const other = rows.find(({ orderHeaderId }) => orderHeaderId)?.requisitionHeaderId;
  expect((await batch([ids[0], other])).status).toBe(400);
  const { collectionBatchId } = (await batch(ids)).data;
  const confirm = () => seller('PUT', 'inv/collectionBatch/stateChange', { collectionBatchId });
  // A requisition with a single line is needed here: setting that line to 0 leaves it with nothing
  // collected, which blocks its step forward.
  const single = group.find(({ rdCountRows }) => rdCountRows === 1)?.requisitionHeaderId;
  const [line] = await listFrom(seller, `requisitionDetail/${single}`);
  const write = (qty: number) =>
    seller('PUT', 'inv/requisitionDetail', { requisitionDetailId: line?.requisitionDetailId, qty });
  await write(0);
  expect((await confirm()).status).toBe(400);
  // The others in the batch could have gone on, yet the number in collection is unchanged, so none
  // of them moved.
  expect((await stage(STATE_COLLECTION)).length).toBe(rows.length);
  await write(1);
  expect((await confirm()).status).toBe(200);
  const shipped = (await stage(STATE_SHIPPING)).map(({ requisitionHeaderId }) => requisitionHeaderId);
  // With 1 collected, the same batch goes to shipping as a whole.
  expect(shipped).toEqual(expect.arrayContaining(ids));
});

test('whoever works in no warehouse is told so, until a manager adds them', async () => {
  const { client, seller } = await start();
  const [buyer, trainee] = [await client.signIn(BUYER), await client.signIn(TRAINEE)];
  const path = `inv/sellerRequisition?rStateId=${STATE_COLLECTION}`;
  // Two different answers: the buyer is refused outright, while the trainee gets a normal answer
  // saying that no warehouse is assigned.
  expect((await buyer('GET', path)).status).toBe(403);
  expect((await trainee('GET', path)).data).toEqual({ noWarehouseAccess: true });
  type Candidate = { ownerUserInfoId: string; ownerUserName: string };
  const candidates = (await seller<Candidate[]>('GET', 'shop/warehouseman/list')).data;
  // A name that is not among the candidates is sent without a user id, so the service has to
  // refuse it.
  const add = (name: string) => {
    const { ownerUserInfoId } = candidates.find(({ ownerUserName }) => ownerUserName === name) ?? {};
    const { warehouseId } = SHOP;
    return seller('POST', 'inv/wrehouseOwnerUser', { warehouseId, ownerUserInfoId, isSupervisor: false });
  };
  // Added one after the other, because the second request repeats the first and must find that
  // person already there.
  const results = [await add('امید سلیمی'), await add('امید سلیمی'), await add('حمید نجفی')];
  expect(results.map(({ status }) => status)).toEqual([200, 400, 400]);
  const rows = await listFrom(trainee, `sellerRequisition?rStateId=${STATE_COLLECTION}`);
  // Once added, the trainee sees requisitions that leave the shop and none from other warehouses.
  expect(new Set(rows.map(({ fromWarehouseId }) => fromWarehouseId))).toEqual(new Set([SHOP.warehouseId]));
});

test('an address that somebody else has changed is not overwritten; the price screens show the new one', async () => {
  const { seller } = await start();
  const place = { warehouseId: CENTRAL.warehouseId, ownerMarketSourceBaseItemId: 'dev-item-1' };
  const [row] = await listFrom<{ warehouseOmsbiId: string; omsbiLocation: string }>(
    seller,
    'warehouseOmsbi/list',
    { ...place, agGridRequest: { startRow: 0, endRow: 20 } },
  );
  // Sends the address that the caller last saw along with the new one, so the service can tell
  // whether it has changed in between.
  const change = (currentOmsbiLocation: string | undefined) =>
    seller('PUT', 'inv/warehouseOmsbi', {
      warehouseOmsbiId: row?.warehouseOmsbiId,
      omsbiLocation: 'A-1-',
      currentOmsbiLocation,
    });
  expect((await change(row?.omsbiLocation)).status).toBe(200);
  // The very same request fails the second time, as the address it names as current has just been
  // replaced.
  expect((await change(row?.omsbiLocation)).status).toBe(400);
  // Asked for without a warehouse, the way to look up an item across all of them; the first row is
  // expected to be the one changed.
  const shown = await listFrom<LineWarehouse & { omsbiLocation: string }>(seller, 'warehouseOmsbi/list', {
    ownerMarketSourceBaseItemId: 'dev-item-1',
  });
  expect(shown[0]?.omsbiLocation).toBe('A-1-');
});

test('a stock card goes from one year into the next, and ends with the stock', async () => {
  const { seller, stockOf } = await start();
  const cardOf = (year: typeof THIS_YEAR) =>
    listFrom<{ balance: { quantity: number } }>(seller, 'omsbiCardex', {
      FiscalYearId: year?.fiscalYearId,
      WarehouseId: CENTRAL.warehouseId,
      OwnerSourceBaseItemId: PAD,
    });
  const [last, now] = [await cardOf(LAST_YEAR), await cardOf(THIS_YEAR)];
  // The opening row alone would make the next check say little, so last year must have at least
  // one movement.
  expect(last.length).toBeGreaterThan(1);
  // The opening of this year equals the last balance of the year before.
  expect(now[0]?.balance).toEqual(last.at(-1)?.balance);
  // The card and the stock report are separate answers, and their closing quantities must agree.
  expect(now.at(-1)?.balance.quantity).toBe((await stockOf(CENTRAL.warehouseId))?.invQty);
});
