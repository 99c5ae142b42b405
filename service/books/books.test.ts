/*
 * Drives the service through its requests, as a seller and as a buyer, and checks that one amount
 * comes out the same wherever it reappears. Each test begins with `start`, which signs both in and
 * hands out small helpers for the steps of a sale. The usual path is `sell`, a first `move`,
 * `planOf` with payments or `defer`, and a second `move` that makes the invoice; the steps depend
 * on each other in that order. Most expected amounts are worked out by hand from the prepared
 * data, so a change to that data changes them too.
 */
import type { CreditCustomerRow } from '../../src/core/lookups/customerCredit';
import { toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import type { OwnerBankAccount } from '../../src/features/accounting/banks/records';
import type { Cheque } from '../../src/features/accounting/cheques/records';
import { CHEQUE_ACTIONS, RECEIVED_STATE } from '../../src/features/accounting/cheques/rules';
import type { AccountingReceipt, OrderPaymentHistory } from '../../src/features/accounting/receipts/records';
import type { GalleryItem } from '../../src/features/buying/catalog/records';
import type {
  CustomerCardDetails,
  CustomerCardSummary,
} from '../../src/features/customers/cards/detail/records';
import type { CustomerCardListRow } from '../../src/features/customers/cards/list/records';
import type { SalesDashboardReply } from '../../src/features/home/dashboards/records';
import { orderRowRequest } from '../../src/features/orders/list/request';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { PaymentPlan } from '../../src/features/orders/payments';
import type { OrderListPage } from '../../src/features/orders/records';
import type { PriceViewPage } from '../../src/features/products/records';
import type { FollowupRow } from '../../src/features/reports/receivables/records';
import type { InvoiceLine, LineWarehouse } from '../../src/features/sales/invoice/records';
import type { CustomerCreditOffset } from '../../src/features/sales/payment/records';
import { STORE } from '../../src/fixtures/buying';
import { amountText } from '../../src/fixtures/values';
import { BUYER, idOf, OWNER_OF_TWO, SELLER } from '../accounts';
import { type Call, createTestClient } from '../testClient';
import { PAYMENT_TERMS } from './payments';
import { WAREHOUSES } from './warehouses';

/**
 * Two ids for one product: `msbiId` puts it on an order, `itemId` reads its stock and changes its
 * price. They have to stay a pair, or the checks of price and stock would look at different goods.
 */
const PAD = { msbiId: 'dev-msbi-4', itemId: 'dev-item-4' };
/**
 * The buyer as the seller knows it. The same id serves as `ownerNetworkId` on orders and credit
 * and as `detailId` on cards and cheques; in the receivables this customer appears with code 1001.
 */
const CUSTOMER = idOf(4, 1);
const [CENTRAL] = WAREHOUSES;
/**
 * Taken by position, so the tests depend on which term stands first in the list.
 */
const [AT_ONCE] = PAYMENT_TERMS;
const TODAY = toServerDate(new Date());

type List<Row> = { list: Row[] };
/**
 * A body makes it a POST, no body a GET. An empty object counts as a body, which is how lists
 * without a filter are still asked for by POST.
 */
const rowsOf = async <Row>(call: Call, path: string, body?: object) =>
  (await call<List<Row>>(body ? 'POST' : 'GET', path, body)).data.list;

/**
 * Called anew by each test, because fixed amounts such as the 12,265,000 that the seller owes the
 * buyer hold only before anything has been sold or sent back.
 */
async function start() {
  const client = createTestClient();
  const [seller, buyer] = [await client.signIn(SELLER), await client.signIn(BUYER)];
  const stockOf = async () =>
    (await rowsOf<PriceViewPage['list'][number]>(seller, 'inv/omsbi/prc', { omsbiId: PAD.itemId }))[0]
      ?.stock ?? 0;
  // One step per call, forward by default. `body` is spread last, so `{ stateForward: false }`
  // turns the step around.
  const move = (call: Call, orderHeaderId: string, body: object = {}) =>
    call('PUT', 'sal/order/orderStateChange', {
      orderHeaderId,
      stateForward: true,
      IsPreOrder: true,
      validTime: 24,
      ...body,
    });
  // Reads the order back to find its line, so the line must exist already. It takes the first line
  // only, which is enough for the orders that `sell` makes.
  const allocate = async (id: string, qty: number) => {
    const [line] = await rowsOf<InvoiceLine>(seller, `sal/order/orderHeaderListSummery/${id}`);
    return seller('POST', 'sal/assignment', {
      orderDetailId: line?.orderDetailId,
      warehouseId: CENTRAL.warehouseId,
      qty,
    });
  };
  // Also serves to read the plan again: without a term the field is left out of the JSON, and the
  // reply shows the payments as they now stand.
  const planOf = async (id: string, paymentTermId?: string) =>
    (
      await seller<PaymentPlan>('POST', 'orderPayment/faceToFace/createHeader', {
        orderHeaderId: id,
        paymentTermId,
      })
    ).data;
  // Puts off `dueAmount` of a payment row for two days. The whole reply is returned, so that a
  // test can check its status.
  const defer = (row: string | undefined, dueAmount: number) =>
    seller('POST', 'orderPayment/faceToFace/nesieh', {
      orderPaymentTermId: row,
      dueDate: `${toServerDate(addDays(new Date(), 2))}T00:00:00`,
      dueAmount,
    });
  /** A sale to the buyer; gives its id. */
  async function sell(qty: number) {
    // The order starts empty; the product is added next and then allocated in full from the
    // central warehouse. Allocation needs the id of the line, so it can't come earlier.
    const [order] = await rowsOf<{ orderHeaderId: string }>(seller, 'sal/order', {
      isFaceToFace: true,
      ownerNetworkId: CUSTOMER,
    });
    const id = order?.orderHeaderId ?? '';
    await seller('POST', `sal/order/${id}`, { marketSourceBaseItemId: PAD.msbiId, orderQty: qty });
    await allocate(id, qty);
    return id;
  }
  return { client, seller, buyer, stockOf, move, allocate, planOf, defer, sell };
}

test('one sale has the same figures on every screen', async () => {
  const { seller, buyer, stockOf, move, planOf, defer, sell } = await start();
  const dashboard = async () =>
    (
      await seller<SalesDashboardReply>('POST', 'sal/home/dashboard/saleManager', {
        fromDate: TODAY,
        toDate: TODAY,
      })
    ).data;
  // Taken before the sale, because the books already hold other sales and debts. The checks
  // further down compare the difference, not the absolute figures.
  const before = { stock: await stockOf(), home: await dashboard() };

  // The new price reaches the catalog and the sale.
  const price = 11_000_000;
  // Must come before `sell`, since the line of the order is expected to carry the new price.
  await seller('PUT', 'inv/ownerMarketSourceBaseItem', {
    ownerMarketSourceBaseItemId: PAD.itemId,
    salePrice: price,
  });
  const [offered] = await rowsOf<GalleryItem>(
    buyer,
    `inv/items/search?ownerNetworkId=${STORE.ownerNetworkId}&searchText=51107`,
  );
  expect(offered?.price).toBe(price);
  const id = await sell(10);
  const [line] = await rowsOf<InvoiceLine>(seller, `sal/order/orderHeaderListSummery/${id}`);
  expect(line?.price).toBe(price);

  // 110 million, less 5 percent, plus a tenth; the seller owes the buyer 12,265,000.
  const [net, payable, paid] = [104_500_000, 114_950_000, 50_000_000];
  // 114,950,000 - 50,000,000 - 12,265,000 = 52,685,000. This one number is then looked for on the
  // screens of both sides.
  const owed = payable - paid - 12_265_000;
  await move(seller, id);
  // The payment and the deferral both refer to this row of the plan, so the plan has to be made
  // before either. The row exists once the order has made its first move.
  const row = (await planOf(id, AT_ONCE.paymentTermId)).cash?.list?.[0]?.orderPaymentId;
  const pos = { orderPaymentTermId: row, trackingNumber: '12', amount: String(paid) };
  await seller('POST', 'fin/posPayment', pos);
  // Payment, deferral and the buyer's credit now cover the payable exactly: 50,000,000 +
  // 52,685,000 + 12,265,000 = 114,950,000.
  expect((await defer(row, owed)).status).toBe(200);
  expect((await move(seller, id)).status).toBe(200);

  const [credit] = await rowsOf<CreditCustomerRow>(
    seller,
    `buz/ownerNetworkCredit?ownerNetworkId=${CUSTOMER}`,
  );
  // The deferred rest counts as used credit, and nothing remains of what the seller owed, because
  // the sale has taken up all 12,265,000.
  expect(credit).toMatchObject({ usedCredit: owed, creditorBalance: 0 });
  const card = { detailId: CUSTOMER };
  const summary = (await seller<CustomerCardSummary>('POST', 'fin/credit/customerCard/summary', card)).data;
  const details = (await seller<CustomerCardDetails>('POST', 'fin/credit/customerCard/details', card)).data;
  expect(summary.financial).toMatchObject({ balanceVal: owed });
  expect(details.openInvoices).toMatchObject([
    { orderHeaderId: id, totalAmountVal: payable, remainAmountVal: owed },
  ]);

  const [order] = (
    await seller<OrderListPage>('POST', 'sal/order/orderStateSellerList', orderRowRequest('sale', id))
  ).data.list;
  // The order list and the sales figure on the dashboard are without tax, 104,500,000, while the
  // open invoice above shows the payable with tax.
  expect(order).toMatchObject({ orderState: ORDER_STATE.invoice, netAssignmentAmount: net });
  const home = await dashboard();
  expect((home.kpi?.current?.saleAmount ?? 0) - (before.home.kpi?.current?.saleAmount ?? 0)).toBe(net);
  expect((home.receivable?.totalAmount ?? 0) - (before.home.receivable?.totalAmount ?? 0)).toBe(owed);

  const receivables = await rowsOf<FollowupRow>(seller, 'fin/receivable/followup', { groupBy: 'customer' });
  expect(receivables.find(({ detailCode }) => detailCode === 1001)?.totalAmount).toBe(owed);
  // The same debt from the other side. An array in `toMatchObject` must also match in length, so
  // the buyer may have this one row and no other.
  expect(await rowsOf(buyer, 'fin/receipt/repCredit', { isSeller: false })).toMatchObject([{ amount: owed }]);
  const [counterpart] = await rowsOf<CustomerCardListRow>(buyer, 'fin/credit/remain', {});
  expect(counterpart).toMatchObject({ detailName: 'فروشگاه نمونهٔ یدک', remCreditStr: amountText(owed) });
  const parties = await rowsOf<{ detailId: string; remDebitStr: string }>(seller, 'fin/detail/list', {
    level: 4,
    accountIds: ['m2'],
  });
  expect(parties.find(({ detailId }) => detailId === CUSTOMER)?.remDebitStr).toBe(amountText(owed));

  // Two lookups: the order leads to its notice, and the id found there leads to the receipt. The
  // receipt in turn gives the grade and the document that the next requests need.
  const [notice] = await rowsOf<AccountingReceipt>(seller, 'fin/receipt/list', { orderHeaderId: id });
  const [receipt] = await rowsOf<AccountingReceipt>(seller, 'fin/receipt/list', {
    receiptId: notice?.receiptId,
  });
  expect(receipt?.receiptAmountStr).toBe(amountText(paid));
  const history = await seller<OrderPaymentHistory>('POST', 'orderPayment/v1/list', {
    orderHeaderId: id,
    shopGradeId: receipt?.ownerGradeId,
  });
  // The history keeps the two parts apart: the deferred rest under `nesieh`, the payment by card
  // in the list.
  expect(history.data.cash).toMatchObject({ nesieh: { amountPrice: owed }, list: [{ amountPrice: paid }] });
  const document = await seller<{ amount: number }>('POST', 'fin/document/byId', {
    documentId: receipt?.documentId,
  });
  expect(document.data.amount).toBe(paid);

  expect(await stockOf()).toBe(before.stock - 10);
  // A further sale that is allocated but not moved on. Its piece must already be missing from what
  // the warehouses offer for the line, so their sum has to lie below the stock that the first sale
  // left.
  const next = await sell(1);
  const [other] = await rowsOf<InvoiceLine>(seller, `sal/order/orderHeaderListSummery/${next}`);
  const warehouses = await seller<LineWarehouse[]>(
    'GET',
    `sal/order/orderWarehouseInv/${other?.orderDetailId}`,
  );
  const left = warehouses.data.reduce((sum, { qty }) => sum + (qty ?? 0), 0);
  expect(left).toBeLessThan(before.stock - 10);
});

test('every account adds up: what is open, less what the seller owes, is the balance', async () => {
  const { seller } = await start();
  const credits = await rowsOf<CreditCustomerRow>(seller, 'buz/ownerNetworkCredit');
  const receivables = await rowsOf<FollowupRow>(seller, 'fin/receivable/followup', { groupBy: 'customer' });
  // Only customers with something open have a row here. The others are read as 0 below and must
  // then have no used credit either.
  const open = new Map(receivables.map(({ detailCode, totalAmount }) => [detailCode, totalAmount]));
  // Keeps the loop from passing on empty or nearly empty data.
  expect(open.size).toBeGreaterThan(10);
  for (const { detailCode, usedCredit } of credits) {
    // The code stands on both sides only so that a failure names the customer.
    expect([detailCode, open.get(detailCode) ?? 0]).toEqual([detailCode, usedCredit]);
  }
});

test('a cheque that comes back uses up what the seller owed, on the next proforma too', async () => {
  const { seller, move, sell } = await start();
  const id = await sell(10);
  await move(seller, id);
  // Reads the credit in two places: what the seller still owes the customer, and how much of it
  // this order takes up.
  const owed = async () => {
    const [credit] = await rowsOf<CreditCustomerRow>(
      seller,
      `buz/ownerNetworkCredit?ownerNetworkId=${CUSTOMER}`,
    );
    const offset = await seller<CustomerCreditOffset>('GET', `sal/order/customerCreditOffset/${id}`);
    return [credit?.creditorBalance, offset.data.appliedCredit];
  };
  // Ten pieces cost far more than 12,265,000, so the order takes up the whole credit.
  expect(await owed()).toEqual([12_265_000, 12_265_000]);

  const cheques = await rowsOf<Cheque>(seller, 'fin/cheque/list', { isReceipt: true, detailId: CUSTOMER });
  // Picks the cheque by the start of its serial number. If none matched, the fallback would leave
  // `chequeId` undefined.
  const { chequeId, chequeAmount } = cheques.find(({ chequeSerial }) => chequeSerial?.startsWith('44')) ?? {};
  const step = { chequeId, currentState: RECEIVED_STATE, passedDate: TODAY };
  const { operation } = CHEQUE_ACTIONS.reject;
  expect((await seller('PUT', 'fin/cheque/operation', { ...step, operation })).status).toBe(200);
  // A returned cheque is no payment any more, so its amount comes off what the seller owed. Both
  // places must show the smaller sum, although the order was moved on before the cheque came back.
  const left = 12_265_000 - Number(chequeAmount);
  expect(await owed()).toEqual([left, left]);
});

test('removing all payments keeps what came over the gateway; a deferred rest that grows needs credit again', async () => {
  const { client, seller, stockOf, move, allocate, planOf, defer, sell } = await start();
  const id = await sell(40);
  await move(seller, id);
  const row = (await planOf(id, AT_ONCE.paymentTermId)).cash?.list?.[0]?.orderPaymentId;
  // The gateway answers with the address of a payment page. A POST to that page completes the
  // payment; only its path is used, because the request goes straight to the service under test.
  const page = (await seller<string>('POST', 'gateway', { orderPaymentId: row, amount: 1_000_000 })).data;
  await client.service.request(new URL(page).pathname, { method: 'POST' });
  // A small card payment, there to be removed. After the deletion just the online one may be left,
  // and the check on the array would fail on a second entry.
  await seller('POST', 'fin/posPayment', { orderPaymentTermId: row, trackingNumber: '1', amount: '5000' });
  await seller('DELETE', `orderPayment/delete/faceToFace/withDetails/${id}`);
  expect((await planOf(id)).cash?.list?.[0]?.paymentDetailList).toMatchObject([
    { paymentType: 'online', amount: 1_000_000 },
  ]);

  // Forty pieces come to 418,000,000, so 404,735,000 is left to defer after the credit and the
  // online payment.
  const rest = 418_000_000 - 12_265_000 - 1_000_000;
  expect((await defer(row, rest)).status).toBe(200);
  // Steps back so that the quantity can be changed. The line then needs a new allocation, since
  // the first one was for 40.
  await move(seller, id, { stateForward: false });
  const [line] = await rowsOf<InvoiceLine>(seller, `sal/order/orderHeaderListSummery/${id}`);
  await seller('PUT', 'sal/order/orderDetail', { orderDetailId: line?.orderDetailId, orderQty: 60 });
  await allocate(id, 60);
  await move(seller, id);
  // Read just before the step that must fail. At 60 pieces the payable grows by half to
  // 627,000,000, and the credit granted for the old rest no longer carries it.
  const stock = await stockOf();
  expect((await move(seller, id)).description).toMatch(/اعتبار/);
  // A refused step must not have taken any goods out of the warehouse.
  expect(await stockOf()).toBe(stock);
});

test('a request may do its work and lose its answer', async () => {
  const { client, seller, stockOf } = await start();
  // The rule matches the path of the price change only, so the reads that follow get their
  // answers.
  await client.call('POST', '/control/rules', { path: '*/ownerMarketSourceBaseItem', lose: true });
  const reprice = { ownerMarketSourceBaseItemId: PAD.itemId, salePrice: 12_000_000 };
  await expect(seller('PUT', 'inv/ownerMarketSourceBaseItem', reprice)).rejects.toThrow();
  const [item] = await rowsOf<PriceViewPage['list'][number]>(seller, 'inv/omsbi/prc', {
    omsbiId: PAD.itemId,
  });
  // The new price proves that the work was done, although the caller saw nothing but a failed
  // request.
  expect([item?.salePrice, item?.stock]).toEqual([12_000_000, await stockOf()]);
});

test('codes are kept in Latin digits, a company needs no city, and an account names its branch as it is called', async () => {
  const { client, seller } = await start();
  // Has no city and writes its national id in Persian digits: the two things that this test is
  // about.
  const company = {
    legalType: 2,
    shopName: 'نو',
    mobileNumber: '09350000077',
    cityId: '',
    nationalId: '۱۴۰۰۷۶۵۴۳۲۱',
  };
  expect((await seller('POST', 'shop/buyer', company)).status).toBe(200);
  // The same data for legal type 1 is refused, so the missing city is let through for the company
  // only.
  expect((await seller('POST', 'shop/buyer', { ...company, legalType: 1 })).status).toBe(400);
  // Finds the new buyer by its mobile number, which is why that number must not occur elsewhere in
  // the data.
  const [known] = await rowsOf<{ nationalId: string }>(seller, 'shop/buyer/aggrid', {
    filterModel: { mobileNumber: { filterType: 'text', type: 'equals', filter: company.mobileNumber } },
    model: { legalType: 2 },
  });
  expect(known?.nationalId).toBe('14007654321');

  const owner = await client.signIn(OWNER_OF_TWO);
  const account = async () => (await rowsOf<OwnerBankAccount>(owner, 'fin/ownerbank/list', {}))[0];
  const { bankBranchId, bankNameId } = (await account()) ?? {};
  // Keeps the ids of the existing branch, so this changes that branch and adds none. The account
  // is then read again and must show the new name, and the number as 901 in Latin digits, though
  // the account itself was never written to.
  const branch = { bankBranchId, bankNameId, branchName: 'میدان', branchNo: '۹۰۱', address: 'تهران' };
  expect((await owner('PUT', 'fin/branch', branch)).status).toBe(200);
  expect(await account()).toMatchObject({ branchName: 'میدان', branchNo: '901' });
});
