/*
 * Exercises selling from end to end over HTTP, with signed-in users who act on the same orders.
 * Each test calls start() for a new client, then works through the helpers of handsOf, which turn
 * one action into one or more requests. Replies are judged by status, by a word of the Persian
 * message or by exact amounts, so the prices, tax and discounts of the seeded goods are part of
 * what is checked. Steps within a test build on each other and cannot be reordered.
 */
import type { BasketRow } from '../../src/features/buying/baskets/records';
import { orderCategoryFor } from '../../src/features/orders/kinds';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { PaymentPlan } from '../../src/features/orders/payments';
import type { OrderCampaign } from '../../src/features/sales/campaigns/records';
import type { InvoiceLine, LineWarehouse, OrderHeader } from '../../src/features/sales/invoice/records';
import type { LegacyPaymentRow } from '../../src/features/sales/proforma/records';
import type { ConfirmedOrderRow } from '../../src/features/sales/records';
import {
  type RequisitionHeader,
  STATE_COLLECTION,
  STATE_SHIPPING,
} from '../../src/features/warehouse/requisitions/records';
import { STORE } from '../../src/fixtures/buying';
import { BUYER, OWNER_OF_TWO, SELLER, TRAINEE } from '../accounts';
import { SUPPLIERS } from '../books/customers';
import { RESTRICTED_CAMPAIGN } from '../books/order';
import { PAYMENT_TERMS } from '../books/payments';
import { WAREHOUSES } from '../books/warehouses';
import { type Call, createTestClient } from '../testClient';

const [PUMP, COVER, FILTER, PAD] = ['dev-msbi-1', 'dev-msbi-2', 'dev-msbi-3', 'dev-msbi-4'];
/**
 * The order of WAREHOUSES matters below: stock replies are read by position, with the central
 * warehouse first and the shop second.
 */
const [CENTRAL, SHOP] = WAREHOUSES;
const [AT_ONCE, IN_PARTS] = PAYMENT_TERMS;
const { draft, proforma, invoice, proformaReceived, financialReview } = ORDER_STATE;

/** What a person does with orders, over HTTP as the app does it. */
function handsOf(call: Call) {
  // An absent list becomes an empty one, so callers can index or search the result without a check
  // of their own.
  const rows = async (query: string, state: string = draft) =>
    (await call<{ list: ConfirmedOrderRow[] }>('GET', `sal/order/orderConfirmdList/${state}?${query}`)).data
      .list ?? [];
  const lines = async (id: string) =>
    (await call<{ list: InvoiceLine[] }>('GET', `sal/order/orderHeaderListSummery/${id}`)).data.list;
  // The channel goes straight into the path, so it needs its trailing slash, and a buyer passes an
  // empty text. Leaving the term null reads the plan with the terms chosen earlier; passing one
  // chooses it.
  const plan = async (id: string, channel = 'faceToFace/', paymentTermId: string | null = null) =>
    (
      await call<PaymentPlan>('POST', `orderPayment/${channel}createHeader`, {
        orderHeaderId: id,
        paymentTermId,
      })
    ).data;
  return {
    call,
    rows,
    lines,
    plan,
    // The path names the draft state, yet a query for one order also finds it further on: the
    // service sale below is read this way after it has become a proforma.
    summary: async (id: string) => (await rows(`orderHeaderId=${id}`))[0],
    // A given body replaces the default name and phone as a whole, and since it is spread last it
    // can also override the category.
    async sell(body: object = { fullName: 'ناصر', tel: '09350000099' }) {
      const reply = await call<{ list: [{ orderHeaderId: string }] }>('POST', 'sal/order', {
        isFaceToFace: true,
        category: orderCategoryFor('goods'),
        ...body,
      });
      return reply.data.list[0].orderHeaderId;
    },
    add: (id: string, marketSourceBaseItemId: string | undefined, orderQty: number) =>
      call<{ list: InvoiceLine[] }>('POST', `sal/order/${id}`, { marketSourceBaseItemId, orderQty }),
    change: (line: InvoiceLine | undefined, patch: object) =>
      call('PUT', 'sal/order/orderDetail', { orderDetailId: line?.orderDetailId, ...patch }),
    allocate: (
      line: InvoiceLine | undefined,
      qty: number,
      { warehouseId }: { warehouseId: string } = CENTRAL,
    ) => call<number>('POST', 'sal/assignment', { orderDetailId: line?.orderDetailId, warehouseId, qty }),
    move: (id: string, body: object) =>
      call('PUT', 'sal/order/orderStateChange', { orderHeaderId: id, ...body }),
    issue: (id: string) =>
      call('PUT', 'sal/order/orderStateChange', {
        orderHeaderId: id,
        stateForward: true,
        IsPreOrder: true,
        validTime: 24,
      }),
    /** By bank transfer, from the payer's one account to the seller's. */
    async pay(orderPaymentTermId: string | undefined, amount: number | null | undefined) {
      // A null owner asks for the accounts of whoever is signed in, which makes the same helper
      // work for buyer and seller. The first account is taken.
      const accountOf = async (ownerNetworkId: string | null) =>
        (
          await call<[{ ownerBankDetailId: string }]>('POST', 'fin/ownerbank/payable/list', {
            ownerNetworkId,
          })
        ).data[0].ownerBankDetailId;
      return call('POST', 'fin/voucher', {
        orderPaymentTermId,
        amount: String(amount),
        voucherDesc: '7788',
        ownerBankDetailId: await accountOf(null),
        payeeOwnerBankDetailId: await accountOf(STORE.ownerNetworkId),
      });
    },
  };
}

/**
 * Both sign in through one client, so what the seller does to an order is seen by the buyer and
 * the other way round.
 */
async function start() {
  const client = createTestClient();
  return {
    client,
    seller: handsOf(await client.signIn(SELLER)),
    buyer: handsOf(await client.signIn(BUYER)),
  };
}

/**
 * Gives undefined when no terms are chosen, when the cash share is missing or when its list is
 * empty, so tests can assert on that directly.
 */
const cashRowOf = (plan: PaymentPlan) => plan.cash?.list?.[0];

test('a walk-in sale: allocated in part, discounted, paid in three ways and registered', async () => {
  const { seller } = await start();
  const id = await seller.sell();
  expect(await seller.add(id, COVER, 3)).toMatchObject({ status: 400 });
  await seller.add(id, PAD, 20);
  const [pad] = await seller.lines(id);

  // The shop shows ten and gives six; the line takes no more than it was ordered.
  const warehouses = await seller.call<LineWarehouse[]>(
    'GET',
    `sal/order/orderWarehouseInv/${pad?.orderDetailId}`,
  );
  expect(warehouses.data[1]).toMatchObject({ qty: 10, assignmentQty: 0 });
  // The reply is the quantity really allocated, not the one asked for. The shop gives 6 of 10, and
  // of the 20 asked from the central warehouse only 14 still fit into the line of 20.
  expect((await seller.allocate(pad, 10, SHOP)).data).toBe(6);
  expect((await seller.allocate(pad, 20)).data).toBe(14);
  // Lowering the order from 20 to 10 must cut the allocation too, or more would be given than was
  // ordered.
  await seller.change(pad, { orderQty: 10 });
  expect((await seller.lines(id))[0]).toMatchObject({ qty: 10, assignmentQty: 10 });

  // 100 million, less 10 for the line and a tenth of the rest, plus a tenth of tax.
  await seller.change(pad, { discount: 10_000_000 });
  // Ten pads at 10,000,000 are 100,000,000. The line discount leaves 90,000,000, ten percent of
  // that is 9,000,000, and tax is taken on the remaining 81,000,000, which gives 8,100,000 and a
  // total of 89,100,000.
  const totals = { headerDiscountAmt: 9_000_000, vatStr: '8,100,000', totalStr: '89,100,000' };
  const discount = (leakage: number | null) =>
    seller.call('PUT', 'sal/order/orderUpdateBySeller', { orderHeaderId: id, leakage, vat: null });
  expect((await discount(10)).data).toMatchObject(totals);
  // The same field takes a small number as a percentage and a large one as an amount. This amount
  // is one more than the 90,000,000 it would be taken from, so it is refused.
  expect((await discount(90_000_001)).status).toBe(400);

  expect((await seller.issue(id)).status).toBe(200);
  // An issued proforma is locked against edits. Moving it back to draft must keep the agreed
  // amounts, which the summary then confirms.
  expect((await seller.change(pad, { orderQty: 12 })).description).toMatch(/قفل/);
  await seller.move(id, { stateForward: false, currentState: proforma });
  expect(await seller.summary(id)).toMatchObject({
    orderStateId: draft,
    totalNetAssignmentPayableAmt: 89_100_000,
  });
  await seller.issue(id);

  expect((await seller.plan(id)).cash).toBeNull();
  const row = cashRowOf(await seller.plan(id, undefined, AT_ONCE.paymentTermId));
  const finalize = () => seller.move(id, { stateForward: true, currentState: proforma });
  // The three payments have to add up to 89,100,000: 40,000,000 by card, 9,100,000 in cash and
  // 40,000,000 by cheque. Before the cheque 40,000,000 is open, so a transfer of one more is
  // refused and finalizing names the open sum.
  const pos = { orderPaymentTermId: row?.orderPaymentId, trackingNumber: '12', amount: '40000000' };
  await seller.call('POST', 'fin/posPayment', pos);
  const cashBox = { orderHeaderId: id, cash: '9100000', receiptCashDetailId: 'box' };
  await seller.call('PUT', 'fin/receipt', cashBox);
  expect((await seller.pay(row?.orderPaymentId, 40_000_001)).status).toBe(400);
  expect((await finalize()).description).toMatch(/۴۰٬۰۰۰٬۰۰۰ ریال .*پرداخت نشده/);
  const gate = async () => (await seller.call('GET', `sal/order/directInvoiceGate/${id}`)).data;
  expect(await gate()).toMatchObject({ applies: true, allowed: false, paid: 49_100_000, remain: 40_000_000 });
  const cheque = { chequeSayadi: '1'.repeat(16), chequeDateTime: '2027-01-01T00:00:00', amount: '40000000' };
  await seller.call('POST', 'fin/cheque', { orderPaymentTermId: row?.orderPaymentId, ...cheque });
  expect(await gate()).toMatchObject({ allowed: true, remain: 0, message: null });
  // Other terms are asked for while payments are in place, and the reply must hold no cash row.
  expect(cashRowOf(await seller.plan(id, undefined, IN_PARTS.paymentTermId))).toBeUndefined();

  expect((await finalize()).status).toBe(200);
  expect((await seller.call<OrderHeader>('GET', `sal/order/orderHeaderId/${id}`)).data.orderState).toBe(
    invoice,
  );
  const paid = cashRowOf(await seller.plan(id))?.paymentDetailList?.[0];
  // Once the sale is registered its payments are closed. Taking back the card payment, emptying
  // the cash and deleting the whole plan are tried one after another, and each must be refused
  // with the same wording.
  const writes = [
    await seller.call('POST', 'fin/posPayment/del', { posPaymentId: paid?.paymentId }),
    await seller.call('PUT', 'fin/receipt', { orderHeaderId: id, cash: 0 }),
    await seller.call('DELETE', `orderPayment/delete/faceToFace/withDetails/${id}`),
  ];
  for (const write of writes)
    expect(write).toMatchObject({ status: 400, description: expect.stringMatching(/تایید شده/) });
});

test('what a buyer sends, the seller prices, the buyer pays and the seller registers is one order', async () => {
  const { seller, buyer } = await start();
  await buyer.call('POST', 'sal/order', { ownerNetworkId: STORE.ownerNetworkId, title: 'تازه' });
  const baskets = await buyer.call<{ list: BasketRow[] }>(
    'GET',
    `sal/order/orderHeaderSummery?orderStateId=${draft}`,
  );
  // The order's id is looked up by title in the buyer's list of baskets, so the title has to be
  // one that no other basket there bears.
  const id = baskets.data.list.find(({ title }) => title === 'تازه')?.orderHeaderId ?? '';
  const items = [{ marketSourceBaseItemId: FILTER, orderQty: 20 }];
  await buyer.call('POST', 'sal/order/selectedItems/add', { stores: [{ orderHeaderId: id, items }] });
  // A basket stays hidden from the seller until the buyer sends it.
  expect(await seller.summary(id)).toBeUndefined();
  await buyer.call('PUT', 'sal/order', { orderHeaderId: id, warehouseId: CENTRAL.warehouseId });
  await buyer.move(id, { stateForward: true });

  expect((await seller.rows('isFaceToFace=true'))[0]).toMatchObject({ orderHeaderId: id, totalItems: 20 });
  // The proforma cannot go out before something is allocated. Half of the 20 ordered is enough,
  // and the buyer then pays for those ten only.
  expect((await seller.issue(id)).description).toMatch(/تخصیص/);
  const [line] = await seller.lines(id);
  await seller.allocate(line, 10);
  await seller.issue(id);
  // Ten filters at 9,100,000 with tax.
  const received = (await buyer.rows('isRejected=false', proforma)).find((row) => row.orderHeaderId === id);
  expect(received).toMatchObject({
    totalNetAssignmentPayableAmt: 100_100_000,
    orderStateId: proformaReceived,
  });

  const plan = await buyer.plan(id, '', IN_PARTS.paymentTermId);
  // The terms split 100,100,000 into 30 percent at once, 30,030,000, and the rest on credit. The
  // customer's credit of 12,265,000 goes off the cash part and leaves 17,765,000, the most that a
  // transfer for it may be.
  expect(plan).toMatchObject({ cash: { amount: 30_030_000 }, credit: { amount: 70_070_000 } });
  const offset = await buyer.call('GET', `sal/order/customerCreditOffset/${id}`);
  expect(offset.data).toMatchObject({ appliedCredit: 12_265_000, netPayable: 17_765_000 });
  const periods = plan.credit?.list ?? [];
  expect((await buyer.pay(cashRowOf(plan)?.orderPaymentId, 17_765_001)).status).toBe(400);
  await buyer.pay(cashRowOf(plan)?.orderPaymentId, 17_765_000);
  for (const period of periods) await buyer.pay(period.orderPaymentId, period.amount);
  const confirm = () => buyer.move(id, { stateForward: true, currentState: proformaReceived });
  // Paying is not enough: each payment needs an image of its receipt before the buyer may confirm.
  // The plan is read again to get the ids of the payments, and one file is uploaded for each.
  expect((await confirm()).description).toMatch(/تصویر/);
  const full = await buyer.plan(id, '');
  const details = [full.cash, full.credit]
    .flatMap((share) => share?.list ?? [])
    .flatMap((row) => row.paymentDetailList ?? []);
  for (const { paymentId } of details) {
    const form = new FormData();
    form.append('file', new File(['x'], 'receipt.jpg', { type: 'image/jpeg' }));
    form.append('orderHeaderId', id);
    form.append('id', paymentId);
    expect((await buyer.call('POST', 'orderPayment/upload', form)).data).toMatch(/^uploads/);
  }
  expect((await confirm()).status).toBe(200);
  expect((await buyer.rows('isRejected=false', proforma)).some((row) => row.orderHeaderId === id)).toBe(
    false,
  );
  // After the buyer's confirmation even a payment of 1 is refused.
  expect((await buyer.pay(periods[0]?.orderPaymentId, 1)).status).toBe(400);

  // The seller gives more after all: the confirmed payments stay, and the difference is open.
  await buyer.call('POST', '/control/orders', { orderHeaderId: id });
  await seller.move(id, { stateForward: false });
  await seller.allocate(line, 11);
  await seller.issue(id);
  const receipts = await buyer.call<{ list: object[] }>('POST', 'fin/receipt/list', { orderHeaderId: id });
  expect(receipts.data.list).toHaveLength(2);
  expect((await buyer.call('POST', 'fin/voucher/del', { voucherId: details[0]?.paymentId })).status).toBe(
    400,
  );
  expect((await seller.move(id, { stateForward: true })).description).toMatch(/پرداخت نشده/);
  const grown = await seller.plan(id);
  for (const row of [grown.cash, grown.credit].flatMap((share) => share?.list ?? [])) {
    // The remaining sum of the cash row does not count the credit that was set off, so it is
    // subtracted here to avoid paying too much. Rows with a period belong to the credit share and
    // are paid in full.
    const credit = row.period ? 0 : 12_265_000;
    await seller.pay(row.orderPaymentId, (row.remain ?? 0) - credit);
  }
  expect((await seller.move(id, { stateForward: true })).status).toBe(200);
  expect((await buyer.call<OrderHeader>('GET', `sal/order/orderHeaderId/${id}`)).data.orderState).toBe(
    invoice,
  );
});

test('one warehouse gives its part of a sale back after another has sent its own', async () => {
  const { seller } = await start();
  const { call } = seller;
  // A function and not a value, because the debt to the customer is read again at the end, after
  // the goods have come back.
  const customerOf = async () =>
    (
      await call<{ list: [{ shopNetworkId: string; remDebit: number }] }>('POST', 'shop/buyer/lov/search', {
        legalType: 1,
        searchText: 'مرادی',
      })
    ).data.list[0];
  const { shopNetworkId, remDebit } = await customerOf();
  expect(remDebit).toBe(0);
  const id = await seller.sell({ ownerNetworkId: shopNetworkId });
  await seller.add(id, PAD, 20);
  const [pad] = await seller.lines(id);
  const stock = async () =>
    (await call<LineWarehouse[]>('GET', `sal/order/orderWarehouseInv/${pad?.orderDetailId}`)).data.map(
      ({ qty }) => qty ?? 0,
    );
  // The stock is noted before anything is allocated, as later checks compare against these two
  // numbers.
  const [central = 0, shop = 0] = await stock();
  await seller.allocate(pad, 6, SHOP);
  await seller.allocate(pad, 14);
  await seller.issue(id);
  const row = cashRowOf(await seller.plan(id, undefined, AT_ONCE.paymentTermId));
  await seller.pay(row?.orderPaymentId, row?.remain);
  expect((await seller.move(id, { stateForward: true, currentState: proforma })).status).toBe(200);
  expect((await stock()).slice(0, 2)).toEqual([central - 14, shop - 6]);

  // The list can hold requisitions of other orders, so it is narrowed to this sale.
  const listOf = async (query: string) =>
    (await call<{ list: RequisitionHeader[] }>('GET', `inv/sellerRequisition?${query}`)).data.list.filter(
      ({ orderHeaderId }) => orderHeaderId === id,
    );
  // Registering the sale made a requisition for each warehouse. They are read once, before any is
  // moved, so that both ids are still at hand after the first has left this state.
  const parts = await listOf(`rStateId=${STATE_COLLECTION}`);
  const move = (from: string, body: object) =>
    call('PUT', 'inv/requisition/stateChange', {
      requisitionHeaderId: parts.find(({ fromWarehouseId }) => fromWarehouseId === from)?.requisitionHeaderId,
      ...body,
    });
  await move(SHOP.warehouseId, { stateForward: true });
  const sent = (await listOf(`rStateId=${STATE_SHIPPING}`))[0]?.requisitionHeaderId;
  await call('PUT', 'inv/requisition', { requisitionHeaderId: sent, billOfLanding: '71' });
  const back = { stateForward: false, description: 'پیدا نشد' };
  expect((await move(CENTRAL.warehouseId, back)).status).toBe(200);

  // Only the central warehouse gets its 14 back. The shop's 6 are on their way and stay out of
  // stock, and the line keeps its 20 ordered with 6 given.
  expect((await stock()).slice(0, 2)).toEqual([central, shop - 6]);
  expect(await listOf('showHistory=true')).toMatchObject([{ requisitionHeaderId: sent, rdSumQty: 6 }]);
  expect(await listOf(`rStateId=${STATE_COLLECTION}`)).toEqual([]);
  expect((await seller.lines(id))[0]).toMatchObject({ qty: 20, assignmentQty: 6 });
  // Fourteen pads at ten million, less a twentieth and with a tenth of tax, were paid and not given.
  const gate = await call('GET', `sal/order/directInvoiceGate/${id}`);
  // Six pads are 60,000,000, less a twentieth 57,000,000, with tax 62,700,000. All twenty were
  // paid with 209,000,000, so the difference of 146,300,000 becomes a debt to the customer.
  expect(gate.data).toMatchObject({ invoiceAmount: 62_700_000, remain: 0 });
  expect((await customerOf()).remDebit).toBe(146_300_000);
});

test('a campaign sale keeps its items, its prices and its conditions', async () => {
  const { seller } = await start();
  const known = await seller.call<{ list: [{ shopNetworkId: string }] }>('POST', 'shop/buyer/lov/search', {
    legalType: 1,
  });
  const [{ shopNetworkId: ownerNetworkId }] = known.data.list;
  const id = await seller.sell({ ownerNetworkId });
  const { salesCampaignId } = RESTRICTED_CAMPAIGN;
  await seller.call('POST', 'sal/salesCampaign/order', { orderHeaderId: id, salesCampaignId });
  const [pad] = await seller.lines(id);
  // Choosing the campaign puts its compulsory item into the sale by itself, with a quantity of
  // zero that the seller has yet to fill in.
  expect(pad).toMatchObject({ msbiId: PAD, qty: 0, inCampaign: true });
  // The requests are sent in turn while the list is built, and each must fail for its own reason:
  // a foreign item, a price of one's own, removing the compulsory line and a discount on the whole
  // order.
  const refusals = [
    [await seller.add(id, PUMP, 12), /فقط کالاهای خود/],
    [await seller.change(pad, { price: 1 }), /از خود طرح/],
    [await seller.call('DELETE', 'sal/order/orderDetail', { orderDetailId: pad?.orderDetailId }), /اجباری/],
    [
      await seller.call('PUT', 'sal/order/orderUpdateBySeller', { orderHeaderId: id, leakage: 5 }),
      /تخفیف کلی/,
    ],
  ] as const;
  for (const [reply, text] of refusals) expect(reply.description).toMatch(text);

  const campaign = async () =>
    (await seller.call<OrderCampaign>('GET', `sal/salesCampaign/order/${id}`)).data;
  await seller.change(pad, { orderQty: 1 });
  await seller.allocate(pad, 1);
  expect((await seller.issue(id)).description).toMatch(/حداقل خرید/);
  await seller.change(pad, { orderQty: 4 });
  // Changing the quantity after allocation makes the line stale, and allocating it again clears
  // that. Four pads at 10,000,000 then bring a campaign discount of a twentieth, 2,000,000.
  expect(await campaign()).toMatchObject({ needsReapply: true, staleRowNumbers: [1] });
  await seller.allocate(pad, 4);
  expect(await campaign()).toMatchObject({
    needsReapply: false,
    campaignDiscount: 2_000_000,
    progress: { applied: true },
  });
  expect((await seller.issue(id)).status).toBe(200);
  expect((await seller.rows(`salesCampaignIds=${salesCampaignId}`, proforma))[0]?.orderHeaderId).toBe(id);

  // Its terms are for goods.
  const service = await seller.sell({ ownerNetworkId, category: orderCategoryFor('service') });
  await seller.call('POST', 'sal/salesCampaign/order', { orderHeaderId: service, salesCampaignId });
  await seller.add(service, 'dev-service-1', 1);
  await seller.call('PUT', 'sal/order/orderUpdateBySeller', { orderHeaderId: service, leakage: 10 });
  // The discount on the whole order is allowed here, unlike in the goods sale above. The service
  // costs 42,000,000; ten percent less is 37,800,000, and with tax 41,580,000. An itemCount of 1
  // shows that no compulsory item was put in.
  expect((await seller.rows(`salesCampaignIds=${salesCampaignId}`))[0]).toMatchObject({
    orderHeaderId: service,
    itemCount: 1,
    totalNetAssignmentPayableAmt: 41_580_000,
  });
});

test('goods of a pull order come from its supplier first; a service needs neither warehouse nor proforma', async () => {
  const { seller } = await start();
  const [supplier] = SUPPLIERS;
  // Naming a supplier's source is what turns the sale into a pull order.
  const pull = await seller.sell({
    fullName: 'ناصر',
    tel: '09350000099',
    requestedOwnerSourceId: supplier?.ownerSourceId,
  });
  await seller.add(pull, FILTER, 10);
  expect((await seller.issue(pull)).description).toMatch(/تأمین کششی/);
  const { pullOwnerSourceId: ownerSourceId, warehouseId } = (await seller.summary(pull)) ?? {};
  const purchase = { orderHeaderId: pull, ownerSourceId, warehouseId, refNo: '17' };
  const register = (more = {}) => seller.call('POST', 'sal/order/purchaseOrder', { ...purchase, ...more });
  expect((await register({ ownerSourceId: SUPPLIERS[1]?.ownerSourceId })).status).toBe(400);
  // The two requests run in the order written: the first registers the purchase, and the same one
  // again is refused. The purchase also allocates all ten filters, so no allocation is needed
  // before issuing.
  expect([(await register()).status, (await register()).status]).toEqual([200, 400]);
  expect(await seller.summary(pull)).toMatchObject({ pullProcurementStatus: 'Finalized', assignmentQty: 10 });
  expect((await seller.issue(pull)).status).toBe(200);

  const service = await seller.sell({
    fullName: 'ناصر',
    tel: '09350000099',
    category: orderCategoryFor('service'),
  });
  expect((await seller.add(service, PAD, 1)).status).toBe(400);
  await seller.add(service, 'dev-service-1', 1);
  // No allocation comes before this move, and none is required for a service. Its price of
  // 42,000,000 with a tenth of tax makes 46,200,000.
  expect((await seller.move(service, { stateForward: true, IsPreOrder: null })).status).toBe(200);
  expect(await seller.summary(service)).toMatchObject({
    orderState: proforma,
    totalNetAssignmentPayableAmt: 46_200_000,
  });
});

test('open amounts are deferred within the time and the credit of a known customer', async () => {
  const { seller, buyer } = await start();
  // The search finds the customer record of the buyer who is also signed in, so each order can be
  // followed from both sides.
  const known = await seller.call<{ list: { shopNetworkId: string; mobileNumber: string }[] }>(
    'POST',
    'shop/buyer/lov/search',
    {
      legalType: 2,
      searchText: BUYER,
    },
  );
  const ownerNetworkId = known.data.list[0]?.shopNetworkId;
  // Sells pads, issues the proforma and asks to defer all that is open. On the way it checks that
  // the buyer sees the order only after it is issued. The deferred amount is the sum left after
  // the credit, or the row's remainder when there is no such offset.
  const defer = async (qty: number, days: number) => {
    const id = await seller.sell({ ownerNetworkId });
    await seller.add(id, PAD, qty);
    const [line] = await seller.lines(id);
    await seller.allocate(line, qty);
    expect((await buyer.rows('isRejected=false', proforma)).some((row) => row.orderHeaderId === id)).toBe(
      false,
    );
    await seller.issue(id);
    expect((await buyer.rows('isRejected=false', proforma)).some((row) => row.orderHeaderId === id)).toBe(
      true,
    );
    const row = cashRowOf(await seller.plan(id, undefined, AT_ONCE.paymentTermId));
    const offset = await seller.call<{ netPayable: number } | null>(
      'GET',
      `sal/order/customerCreditOffset/${id}`,
    );
    const due = new Date(Date.now() + days * 24 * 60 * 60 * 1000).toISOString();
    const reply = await seller.call('POST', 'orderPayment/faceToFace/nesieh', {
      orderHeaderId: id,
      orderPaymentTermId: row?.orderPaymentId,
      dueDate: due,
      dueAmount: offset.data?.netPayable ?? row?.remain,
    });
    return { id, ...reply };
  };
  // Eight days are refused because of the time, even for a small order; two days are accepted. The
  // last call keeps the two days, so only the used-up credit can stop it.
  expect((await defer(2, 8)).description).toMatch(/مهلت/);
  const deferred = await defer(40, 2);
  expect(deferred.status).toBe(200);
  expect((await seller.move(deferred.id, { stateForward: true })).status).toBe(200);
  // 418 million less the credit that went off; nothing of it is left for the next order.
  const credit = await seller.call<{ list: object[] }>(
    'GET',
    `buz/ownerNetworkCredit?ownerNetworkId=${ownerNetworkId}`,
  );
  // 418,000,000 less the credit of 12,265,000 is 405,735,000.
  expect(credit.data.list[0]).toMatchObject({ usedCreditStr: '405,735,000', creditorBalanceStr: '0' });
  expect((await defer(10, 2)).description).toMatch(/اعتبار/);
});

test('an online payment arrives once; older payments are corrected', async () => {
  const { client, buyer } = await start();
  const [row] = await buyer.rows('isRejected=false', proforma);
  const id = row?.orderHeaderId ?? '';
  const cash = cashRowOf(await buyer.plan(id, '', AT_ONCE.paymentTermId));
  const start_ = { orderHeaderId: id, orderPaymentId: cash?.orderPaymentId, gatewayId: 'g', amount: 5000 };
  const page = (await buyer.call<string>('POST', 'gateway', start_)).data;
  // The payment page is posted to twice, as a repeated callback would do, and a single payment of
  // 5000 must result. Only the path of the address is used, since the request goes straight to the
  // service.
  for (const _ of [1, 2]) await client.service.request(new URL(page).pathname, { method: 'POST' });
  expect(cashRowOf(await buyer.plan(id, ''))?.paymentDetailList).toMatchObject([
    { paymentType: 'online', amount: 5000 },
  ]);

  const [returned] = await buyer.rows('isRejected=true', proforma);
  const path = `orderPayment/${returned?.orderHeaderId}`;
  const older = (await buyer.call<LegacyPaymentRow[]>('GET', path)).data;
  // An empty list changes nothing, so the stored rows are checked as they are and still fail.
  expect((await buyer.call('PUT', path, [])).status).toBe(400);
  // The changed amount is there to be ignored, because only the tracking number and the image are
  // taken over. Correcting this one row is enough to send the order to financial review.
  const mended = { ...older[1], trackingNumber: '5512', imageName: 'uploads/x.jpg', amount: '1' };
  expect((await buyer.call('PUT', path, [mended])).status).toBe(200);
  expect(await buyer.rows('isRejected=true', proforma)).toEqual([]);
  expect(
    (await buyer.call<OrderHeader>('GET', `sal/order/orderHeaderId/${returned?.orderHeaderId}`)).data
      .orderState,
  ).toBe(financialReview);
});

test('refuses whoever lacks the right, and orders of others', async () => {
  const { client, seller } = await start();
  const [trainee, stranger] = [
    handsOf(await client.signIn(TRAINEE)),
    handsOf(await client.signIn(OWNER_OF_TWO)),
  ];
  const id = await trainee.sell();
  await trainee.add(id, PAD, 1);
  const [line] = await trainee.lines(id);
  const customer = { isFaceToFace: true, shopName: 'تازه', mobileNumber: '09350000098', cityId: '101' };
  // A trainee may open a sale and add lines, but allocating, issuing and adding customers are
  // forbidden. The seller can work on the trainee's order, so the refusals come from the role and
  // not from the order.
  expect((await trainee.allocate(line, 1)).status).toBe(403);
  await seller.allocate(line, 1);
  expect((await trainee.issue(id)).status).toBe(403);
  expect((await trainee.call('POST', 'shop/buyer', customer)).status).toBe(403);
  expect((await seller.call('POST', 'shop/buyer', customer)).status).toBe(200);
  expect((await seller.call('POST', 'shop/buyer', customer)).status).toBe(400);
  // The phone number now belongs to a known customer, so a walk-in sale under it is refused.
  const known = { isFaceToFace: true, fullName: 'x', tel: customer.mobileNumber };
  expect((await seller.call('POST', 'sal/order', known)).description).toMatch(/مشتری ثابت/);
  const foreign = [
    await stranger.issue(id),
    await stranger.change(line, { price: 1 }),
    await stranger.allocate(line, 0),
    await stranger.call('GET', `sal/order/orderHeaderId/${id}`),
    await stranger.call('DELETE', `orderPayment/delete/faceToFace/withDetails/${id}`),
  ];
  // Orders of another business are answered as not found rather than forbidden. The summary
  // afterwards shows that the stranger's allocation of zero left the quantity at 1.
  expect(foreign.map(({ status }) => status)).toEqual([404, 404, 404, 404, 404]);
  expect(await seller.summary(id)).toMatchObject({ assignmentQty: 1 });
});

test('large sales are made on demand', async () => {
  const { seller } = await start();
  const made = await seller.call<{ orderHeaderId: string }>('POST', '/control/sales', {
    mobileNumber: SELLER,
    lines: 1000,
  });
  // Without a page size only the first 50 lines are sent, while the summary still counts all 1000.
  expect(await seller.lines(made.data.orderHeaderId)).toHaveLength(50);
  expect(await seller.summary(made.data.orderHeaderId)).toMatchObject({ itemCount: 1000 });
  await seller.call('POST', '/control/sales', { mobileNumber: SELLER, count: 20_000 });
  // The page is asked for larger than the number of sales, so that all of them come in one reply.
  // The count exceeds 20,000 because the sale made before is in the list too.
  expect((await seller.rows('pageSize=100000')).length).toBeGreaterThan(20_000);
});
