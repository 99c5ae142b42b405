/*
 * Checks that the first press of each listed button really sends its write request. Each row of
 * `PRESSES` names the expected request and has an opener, which brings the preview server to the
 * right state, reads what the screen would read, and returns the press itself. The test notes how
 * many requests were sent before the press and inspects only the later ones. `sheetOf` and
 * `paymentOf` do the shared reading, and a closing test covers the opposite case, where nothing
 * remains to be undone and nothing may be sent.
 */
import { fieldOf, writeField } from '@/core/writes/fields';
import { saleFixtures } from '@/fixtures/salePayment';
import { demoId } from '@/fixtures/values';
import { servePreview } from '@/testing/preview';
import type { SentRequest } from '@/testing/server';
import { saleCampaignWrites } from './campaigns/writes';
import { allocation } from './invoice/allocationWrites';
import {
  fetchAllBuyers,
  fetchInvoiceHeader,
  fetchInvoiceLines,
  fetchInvoiceSummary,
  fetchLineWarehouses,
  searchItems,
  updateTotals,
} from './invoice/api';
import { lineCells, valuesOf } from './invoice/lines/writes';
import {
  bulkAllocationBody,
  changeBuyerBody,
  deleteInvoiceBody,
  finalizeBody,
  issueProformaBody,
  payableOf,
  returnToDraftBody,
} from './invoice/rules';
import { buyerOf, discountOnWhole, invoiceWrites } from './invoice/writes';
import { EMPTY_NEW_CUSTOMER, invoiceForExistingBuyer } from './newSale/rules';
import { newSaleWrites } from './newSale/writes';
import { createPaymentHeader } from './payment/api';
import { chequeBody, EMPTY_CHEQUE } from './payment/cheque';
import { cashBoxOf, paymentWrites } from './payment/writes';

// Replaces the platform's file appending with a plain form field, so the picture row needs no real
// file behind its empty `uri`.
jest.mock('@/platform/upload', () => ({
  upload: { appendFile: async (form: FormData, field: string) => form.append(field, 'x') },
}));

const TERM = demoId(1001);
const CASH_BOX = demoId(1201);
/**
 * A due date far enough ahead that the deferral rows do not depend on the day the tests run.
 */
const IN_A_CENTURY = '2120-01-01T00:00:00';

/** One sale of ten pieces, as the preview has it. Its summary is rounded otherwise than its totals. */
function serveSale() {
  // Replies are altered as text: the first `4,950,000` found in a `PayableAmtStr` becomes
  // `4,950,001`. A press that compared the summary's figure with the totals' would therefore see a
  // difference that nobody made. Requests with a `FormData` body are not rewritten.
  const service = servePreview(saleFixtures(), (reply, { body }) => {
    if (body instanceof FormData) return null;
    const text = JSON.stringify(reply());
    return JSON.parse(text.replace('PayableAmtStr":"4,950,000', 'PayableAmtStr":"4,950,001'));
  });
  // The line has to exist before its ten pieces can be assigned to it, so these two calls keep
  // their order.
  service.ask('POST order/x', { ownerMarketSourceBaseItemId: demoId(101), orderQty: 10 });
  service.ask('POST assignment', { orderDetailId: demoId(901), qty: 10 });
  return service;
}

type Service = ReturnType<typeof serveSale>;
type Channel = 'faceToFace' | 'buyer';

/**
 * Reads header, summary, totals and lines together, as the invoice screen's data. It throws when
 * there is no line, so a broken fixture fails here with a clear message and not later inside a
 * press.
 */
async function sheetOf(orderHeaderId: string) {
  const [header, summary, totals, { rows: lines }] = await Promise.all([
    fetchInvoiceHeader(orderHeaderId),
    fetchInvoiceSummary(orderHeaderId),
    updateTotals(orderHeaderId, null),
    fetchInvoiceLines(orderHeaderId),
  ]);
  const [line] = lines;
  if (!line) throw new Error('The sale has no line.');
  return { header, summary, lines, line, payable: payableOf(totals, summary) };
}

/** A proforma with a term, and what was paid by then. */
async function paymentOf(
  orderHeaderId: string,
  { ask }: Service,
  paid?: string,
  channel: Channel = 'faceToFace',
) {
  // The sale becomes a proforma first, then gets a plan for both channels, and only then is paid,
  // because a payment belongs to a row of the plan.
  ask('PUT order/orderStateChange', { IsPreOrder: true });
  ask('POST orderPayment/faceToFace/createHeader', { paymentTermId: TERM });
  ask('POST orderPayment/createHeader', { paymentTermId: TERM });
  // One body serves every kind of payment: `amount` and `trackingNumber` for some, `cash` for the
  // receipt, `dueDate` for a deferral. Without `paid` the plan stays unpaid.
  if (paid) ask(paid, { amount: '500', trackingNumber: '7', cash: '500', dueDate: IN_A_CENTURY });
  // The null term makes this a read of the plan that stands, which is why `isWrite` leaves out
  // such requests.
  const plan = await createPaymentHeader(orderHeaderId, null, null, channel);
  const row = plan?.cash?.list?.[0];
  if (!row) throw new Error('The sale has no plan.');
  const order = { orderHeaderId, channel };
  // An unpaid row has no details, so `payment` falls back to an empty id; only rows that asked for
  // a payment may rely on it.
  const [payment = { paymentId: '' }] = row.paymentDetailList ?? [];
  return { order, plan, payment, remain: row.remain ?? 0, orderPaymentTermId: row.orderPaymentId };
}

type Press = () => Promise<unknown>;

/** By the request that each sends: what its screen reads, and then its button. */
const PRESSES: [string, (id: string, service: Service) => Promise<Press>][] = [
  [
    'POST order',
    async () => {
      const [buyer = { shopNetworkId: '' }] = await fetchAllBuyers();
      const delivery = { isFaceToFace: true, warehouseId: null, requestedOwnerSourceId: null };
      const body = invoiceForExistingBuyer('private', buyer, delivery);
      return () => newSaleWrites.addSale({ body, kind: 'goods' });
    },
  ],
  [
    'POST buyer',
    async () => () => {
      const values = { ...EMPTY_NEW_CUSTOMER, firstName: 'نوید', mobileNumber: '09120000009' };
      return newSaleWrites.addBuyer({ kind: 'private', values, mobiles: [values.mobileNumber] });
    },
  ],
  [
    'POST salesCampaign/order',
    async (orderHeaderId) => () => {
      // `seen` is null because the fixture sale is opened with no campaign chosen, so the press is
      // a change from none to one.
      const typed = { salesCampaignId: demoId(1501) };
      return saleCampaignWrites.apply({ orderHeaderId, seen: { salesCampaignId: null }, typed });
    },
  ],
  [
    'POST order/*',
    async (orderHeaderId) => {
      const [item] = (await searchItems('', 1, undefined, 'goods')).list;
      return () => invoiceWrites.addLine({ ...item, orderHeaderId, orderQty: 2 });
    },
  ],
  [
    'PUT order/orderDetail',
    async (orderHeaderId) => {
      // `seen` is taken from the line just read, so the price is the only cell that differs from
      // what the server holds.
      const { line } = await sheetOf(orderHeaderId);
      return () =>
        invoiceWrites.changeLine({ orderHeaderId, line, seen: valuesOf(line), typed: { price: 5 } });
    },
  ],
  [
    'PUT order/orderDetail',
    async (orderHeaderId) => {
      // `seen` is 10 because `serveSale` ordered ten pieces; another number would look like a
      // change made elsewhere.
      const { line } = await sheetOf(orderHeaderId);
      return () => writeField(fieldOf(lineCells.qty, { orderHeaderId, line }), 5, { seen: 10 });
    },
  ],
  [
    'DELETE order/orderDetail',
    async (orderHeaderId) => {
      const { line } = await sheetOf(orderHeaderId);
      return () => invoiceWrites.deleteLine({ orderHeaderId, line });
    },
  ],
  [
    'POST assignment',
    async (orderHeaderId) => {
      const { line } = await sheetOf(orderHeaderId);
      // All ten pieces were assigned by `serveSale`, hence `seen: 10`, and the press lowers the
      // allocation to 1.
      const [warehouse = { warehouseId: '' }] = await fetchLineWarehouses(line.orderDetailId);
      return () => writeField(fieldOf(allocation, { orderHeaderId, line, warehouse }), 1, { seen: 10 });
    },
  ],
  [
    'POST assignment/multilist',
    async (orderHeaderId) => {
      const { lines } = await sheetOf(orderHeaderId);
      // The range covers row 1 alone, the single line that `serveSale` adds.
      const range = { fromRowNumber: '1', toRowNumber: '1', warehouseId: demoId(311) };
      const warehouseNames = new Map([[range.warehouseId, 'انبار مرکزی نمونه']]);
      const body = bulkAllocationBody(orderHeaderId, [range]);
      return () => invoiceWrites.bulkAllocate({ allocation: body, lines, warehouseNames });
    },
  ],
  [
    'PUT order/orderUpdateBySeller',
    async (orderHeaderId) => () =>
      writeField(fieldOf(discountOnWhole, { orderHeaderId }), { amount: 200_000 }, { seen: { percent: 0 } }),
  ],
  [
    'PUT order/orderStateChange',
    async (id) => {
      // The summary goes into the body alone, and the rest of the sheet, `payable` included, is
      // passed as what the user saw.
      const { summary, ...seen } = await sheetOf(id);
      return () => invoiceWrites.issueProforma({ body: issueProformaBody(id, 24, summary), seen });
    },
  ],
  [
    'PUT order/orderStateChange',
    async (id, service) => {
      // The plan is made before the header is read, so `header.orderState` is that of the proforma
      // and the body goes out with the current state. Reading the header first would pass the
      // draft's state.
      const { plan } = await paymentOf(id, service, 'POST voucher');
      const { header } = await sheetOf(id);
      const body = returnToDraftBody(id, header.orderState);
      return () => invoiceWrites.returnToDraft({ body, seen: { header, plan } });
    },
  ],
  [
    'PUT order/orderStateChange',
    async (id) => {
      const { header, lines } = await sheetOf(id);
      const body = deleteInvoiceBody(id, header.orderState);
      return () => invoiceWrites.deleteInvoice({ body, seen: { header, lines } });
    },
  ],
  [
    'PUT order/orderStateChange',
    async (id, service) => {
      // The receipt carries the full 4,950,000, where the other rows pay 500, so the sale is
      // covered before it is registered.
      service.ask('PUT receipt', { cash: '4950000' });
      const { plan } = await paymentOf(id, service);
      const { header } = await sheetOf(id);
      const body = finalizeBody(id, header.orderState);
      return () => invoiceWrites.registerSale({ body, seen: { header, plan } });
    },
  ],
  [
    'PUT order',
    async (orderHeaderId) => () => {
      const seen = { factorDescription: '' };
      return invoiceWrites.saveDescription({ orderHeaderId, seen, typed: { factorDescription: 'نو' } });
    },
  ],
  [
    'PUT order/changeBuyer',
    async (id) => {
      const { header } = await sheetOf(id);
      const [buyer = { shopNetworkId: '' }] = await fetchAllBuyers();
      const body = changeBuyerBody(id, buyer, null);
      // Both `seen` and `typed` go through `buyerOf`, so the write compares like with like.
      const seen = buyerOf(header.ownerNetworkId, header.warehouseId);
      return () => invoiceWrites.changeBuyer({ body, seen, typed: buyerOf(buyer.shopNetworkId, null) });
    },
  ],
  [
    'POST order/purchaseOrder',
    async (orderHeaderId) => {
      const { lines } = await sheetOf(orderHeaderId);
      const purchase = { orderHeaderId, ownerSourceId: '', refNo: '1', factorDescription: '', category: '' };
      return () => invoiceWrites.registerPurchase({ purchase, lines });
    },
  ],

  // The term that the order has builds its plan anew; its plan may not have been read.
  ...[true, false].map((wasRead): (typeof PRESSES)[number] => [
    'POST orderPayment/faceToFace/createHeader',
    async (id, service) => {
      // Run twice: with a voucher paid and the plan passed as seen, and with no payment and null
      // for both seen values although the server has a plan. The term is the one already chosen in
      // both runs, and the request must still go out.
      const { order, plan } = await paymentOf(id, service, wasRead ? 'POST voucher' : undefined);
      const termId = plan?.paymentTermId ?? '';
      const seen = wasRead ? { seenTermId: termId, seen: plan } : { seenTermId: null, seen: null };
      return () => paymentWrites.chooseTerm({ ...order, termId, ...seen });
    },
  ]),
  ...(['POST voucher', undefined] as const).map((paid): (typeof PRESSES)[number] => [
    'DELETE orderPayment/delete/faceToFace/withDetails/*',
    async (id, service) => {
      // Covers a plan with a voucher in it and one with no payment at all; both must send the
      // delete.
      const { order, plan } = await paymentOf(id, service, paid);
      return () => paymentWrites.removeAll({ ...order, seen: plan });
    },
  ]),
  [
    'POST posPayment',
    async (id, service) => {
      const { order, orderPaymentTermId } = await paymentOf(id, service);
      const body = { orderPaymentTermId, amount: '500', trackingNumber: '7', detailId: '' };
      return () => paymentWrites.addPos({ ...order, seen: [], body });
    },
  ],
  [
    'POST voucher',
    async (id, service) => {
      const { order, orderPaymentTermId } = await paymentOf(id, service);
      const body = { orderPaymentTermId, amount: '500', voucherDesc: '7', ownerBankDetailId: '' };
      return () => paymentWrites.addVoucher({ ...order, seen: [], accounts: [], body });
    },
  ],
  [
    'POST cheque',
    async (id, service) => {
      // The very same cheque stands there, and was seen.
      const { order, payment, orderPaymentTermId } = await paymentOf(id, service, 'POST cheque');
      // The body repeats the amount of the cheque that `paymentOf` has already entered, and `seen`
      // lists that cheque. The press must count as a new cheque and not as one that was already
      // written.
      const body = chequeBody({ ...EMPTY_CHEQUE, amount: '500' }, orderPaymentTermId, true);
      return () => paymentWrites.addCheque({ ...order, seen: [payment], body });
    },
  ],
  ...(['Pos', 'Voucher', 'Cheque'] as const).map((type): (typeof PRESSES)[number] => {
    // The type picks both the path and the method: `Pos` pays through `POST posPayment`, calls
    // `deletePos` and expects `POST posPayment/del`.
    const path = { Pos: 'posPayment', Voucher: 'voucher', Cheque: 'cheque' }[type];
    return [
      `POST ${path}/del`,
      async (id, service) => {
        const { order, payment } = await paymentOf(id, service, `POST ${path}`);
        return () => paymentWrites[`delete${type}`]({ ...order, payment });
      },
    ];
  }),
  [
    'POST orderPayment/faceToFace/upload',
    async (id, service) => {
      const { order, payment } = await paymentOf(id, service, 'POST voucher');
      const image = { uri: '', mimeType: 'image/png' };
      return () => paymentWrites.attachPicture({ ...order, ...payment, image, seen: null });
    },
  ],
  [
    'PUT receipt',
    async (id, service) => {
      const { order, plan } = await paymentOf(id, service);
      const typed = { amount: '500', cashBoxId: CASH_BOX };
      return () => paymentWrites.saveCashBox({ ...order, seen: cashBoxOf(plan), typed });
    },
  ],
  [
    'PUT receipt',
    async (id, service) => {
      // Starts from a receipt of 500, so `cashBoxOf(plan)` describes something that can be
      // deleted.
      const { order, plan } = await paymentOf(id, service, 'PUT receipt');
      return () => paymentWrites.deleteCashBox({ ...order, seen: cashBoxOf(plan) });
    },
  ],
  [
    'POST orderPayment/faceToFace/nesieh',
    async (id, service) => {
      // Defers the whole amount left on the row, since `remain` comes from the plan as it was
      // read.
      const { order, remain, orderPaymentTermId } = await paymentOf(id, service);
      const deferral = { orderPaymentTermId, dueDate: IN_A_CENTURY, dueAmount: remain };
      return () => paymentWrites.defer({ ...order, ...deferral });
    },
  ],
  [
    'POST orderPayment/nesieh',
    async (id, service) => {
      // The deferral is made before the plan is read, so `remain` is the figure after it. This row
      // uses the buyer's channel, whose request path has no `faceToFace` in it.
      const { order, remain, orderPaymentTermId } = await paymentOf(
        id,
        service,
        'POST orderPayment/nesieh',
        'buyer',
      );
      const seen = { dueDate: IN_A_CENTURY, remain };
      return () => paymentWrites.takeBackDeferral({ ...order, orderPaymentTermId, seen });
    },
  ],
];

/** Without these, some requests only read. */
const isWrite = ({ body }: SentRequest) => {
  // Only an explicit null marks a read. A body without these keys, or no body at all, gives
  // undefined, which is not null, so the request counts as a write.
  const { paymentTermId, leakage } = (body ?? {}) as Record<string, unknown>;
  return paymentTermId !== null && leakage !== null;
};

/**
 * Counts up across the whole table, so that no row reuses the sale id of an earlier one and
 * inherits what was remembered about it.
 */
let sales = 0;

test.each(PRESSES)('a first press sends %s', async (request, open) => {
  const service = serveSale();
  // What was written to one sale is known for a while.
  const id = `sale-${++sales}`;
  const press = await open(id, service);
  // Taken after `open` and before `press`, so the reads that prepared the screen cannot satisfy
  // the expectation.
  const read = service.sent.length;
  await press();
  const sent = service.sent.slice(read).filter(isWrite);
  // The star stands for the sale's id: in a full run the fourth row expects `POST order/sale-4`.
  // Further writes beside the expected one are allowed.
  expect(sent.map(({ method, url }) => `${method} ${url}`)).toContain(request.replace('*', id));
});

// Nothing was deferred in the first half, and in the second the payments are deleted on the server
// before the press, with no plan seen.
test('nothing is sent where nothing is left to take back', async () => {
  const service = serveSale();
  const { order, orderPaymentTermId, remain } = await paymentOf('empty', service);
  const row = { ...order, orderPaymentTermId, seen: { dueDate: IN_A_CENTURY, remain } };
  await paymentWrites.takeBackDeferral(row);
  service.ask('DELETE orderPayment/delete/faceToFace/withDetails/empty');
  await paymentWrites.removeAll({ ...order, seen: null });
  // Requests ending in `createHeader` are left out because reading the plan uses that path too;
  // anything else that was sent fails the test.
  expect(service.sent.filter(({ url }) => !/createHeader$/.test(url))).toEqual([]);
});
