/*
 * Takes one order from the basket of a buyer through pricing, payment, invoice and warehouse, and
 * checks what it changes in the figures of the seller. The figures are read before, after the
 * payment and at the end; agreed first makes sure that the screens showing the same figure give
 * one value. The end is compared with the start plus the constants below, so the test doesn't
 * depend on what the books held already. The steps build on each other and have to run in this
 * order.
 */
import { toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import type { AccountingReceipt, OrderPaymentHistory } from '../../src/features/accounting/receipts/records';
import { amountValueOf } from '../../src/features/accounting/review/cells';
import type { BasketRow } from '../../src/features/buying/baskets/records';
import type { CommissionOverview, CommissionStatement } from '../../src/features/commission/records';
import type { CustomerCardDetails } from '../../src/features/customers/cards/detail/records';
import type { CustomerCardListRow } from '../../src/features/customers/cards/list/records';
import type {
  AccountantDashboardReply,
  ExecutiveDashboardReply,
  SalesDashboardReply,
} from '../../src/features/home/dashboards/records';
import { orderRowRequest } from '../../src/features/orders/list/request';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { PaymentPlan } from '../../src/features/orders/payments';
import type { OrderListPage } from '../../src/features/orders/records';
import type { CashFlowBucket } from '../../src/features/reports/cashFlow/records';
import type { FollowupSummary } from '../../src/features/reports/receivables/records';
import type { StatementLine } from '../../src/features/reports/statements/records';
import type { InvoiceLine } from '../../src/features/sales/invoice/records';
import type { DirectInvoiceGate } from '../../src/features/sales/payment/records';
import { type RequisitionHeader, STATE_COLLECTION } from '../../src/features/warehouse/requisitions/records';
import { STORE } from '../../src/fixtures/buying';
import { amountText, sum } from '../../src/fixtures/values';
import { ACCOUNTANT, BUYER, idOf, SELLER, WAREHOUSEMAN } from '../accounts';
import { lastDayOf, thisMonth, tradeIn } from '../commission/plans';
import { type Call, createTestClient } from '../testClient';
import { PAYMENT_TERMS } from './payments';
import { WAREHOUSES } from './warehouses';

const PAD = 'dev-msbi-4';
const [, SHOP] = WAREHOUSES;
const [AT_ONCE] = PAYMENT_TERMS;
const dayIn = (days: number) => toServerDate(addDays(new Date(), days));

/** Six pads at ten million, less a twentieth and with a tenth of tax. The seller already owes the buyer a part. */
const [NET, PAYABLE, CREDIT, PAID] = [57_000_000, 62_700_000, 12_265_000, 30_000_000];
/**
 * What the buyer defers: 62,700,000 less 12,265,000 and 30,000,000 leaves 20,435,000.
 */
const OWED = PAYABLE - CREDIT - PAID;

type List<Row> = { list: Row[] };

/**
 * The four accounts sign in through one client, and the figures are read as seller and accountant,
 * however far the buyer and the warehouse have come.
 */
async function start() {
  const client = createTestClient();
  const [buyer, seller, accountant, warehouseman] = [
    await client.signIn(BUYER),
    await client.signIn(SELLER),
    await client.signIn(ACCOUNTANT),
    await client.signIn(WAREHOUSEMAN),
  ];
  // Binds a caller and unwraps the data without looking at the status. Steps whose status matters
  // call the account directly.
  const post =
    (call: Call) =>
    async <Reply>(path: string, body: object = {}) =>
      (await call<Reply>('POST', path, body)).data;
  const [ask, askAsAccountant] = [post(seller), post(accountant)];

  /** What the screens of the business say of its money, each by itself. */
  async function figures() {
    // Thirty days with today included, so that an invoice made during the test falls into the
    // period.
    const period = { fromDate: dayIn(-29), toDate: dayIn(0) };
    const manager = await ask<SalesDashboardReply>('sal/home/dashboard/saleManager', period);
    const executive = await ask<ExecutiveDashboardReply>('sal/home/dashboard/executive', period);
    const money = await askAsAccountant<AccountantDashboardReply>('sal/home/dashboard/accountant', period);
    const followup = await askAsAccountant<{ header: List<FollowupSummary> }>('fin/receivable/followup');
    const flow = await askAsAccountant<List<CashFlowBucket>>('fin/report/cashflow', { months: 12 });
    const accounts = await askAsAccountant<List<Record<string, string>>>('fin/account/list', { level: 3 });
    // Debit less credit: assets come out positive, while sales and debts to suppliers come out
    // negative and are negated where they are used. Accounts are found by their Persian names, so
    // renaming one breaks the lookup.
    const balanceOf = (name: string) => {
      const account = accounts.list.find(({ accountName }) => accountName === name);
      return amountValueOf(account?.remDebitStr) - amountValueOf(account?.remCreditStr);
    };
    const lines = await Promise.all(
      ['incomestatement', 'balancesheet'].map((path) =>
        askAsAccountant<List<StatementLine>>(`fin/statement/${path}`),
      ),
    );
    // Searches both statements, so a code must not occur in the two with different meanings. A
    // missing line gives undefined, which agreed rejects.
    const lineOf = (code: string) =>
      lines.flatMap(({ list }) => list).find(({ lineCode }) => lineCode === code)?.amount;
    const commission = await ask<CommissionOverview>('sal/commission/my');
    // The plans that closed with the last month.
    const closing = toServerDate(lastDayOf(thisMonth() - 1));
    // Both ends are the same day, the last of the previous month, so the statement is asked for
    // that closing alone.
    const statement = await ask<CommissionStatement>('sal/commission/my/statement', {
      fromDate: closing,
      toDate: closing,
    });
    // Approved and pending amounts together are compared with the locked commission, the forecast
    // with the live one.
    const { approvedAmount, pendingAmount, forecastAmount } = manager.commission ?? {};
    // Every entry lists one figure as different replies give it, and the first value is the one
    // passed on. An entry with a single value is checked merely for being a number.
    return {
      sales: [lineOf('REV_SALES'), -balanceOf('فروش کالا')],
      salesOfPeriod: [manager.kpi?.current?.saleAmount, executive.kpi?.current?.saleAmount],
      receivable: [
        manager.receivable?.totalAmount,
        executive.receivable?.totalAmount,
        money.receivable?.totalAmount,
        followup.header.list[0]?.totalAmount,
        sum(flow.list, ({ receivableAmount }) => receivableAmount),
        balanceOf('مشتریان'),
        lineOf('ASSET_AR'),
      ],
      cash: [money.cashAndBankBalance, balanceOf('صندوق') + balanceOf('بانک‌ها'), lineOf('ASSET_CASH')],
      cheques: [
        money.chequesInProgressAmount,
        followup.header.list[0]?.openChequeAmount,
        balanceOf('چک‌های دریافتنی'),
        lineOf('ASSET_CHEQUES'),
      ],
      payable: [
        sum(flow.list, ({ payableAmount }) => payableAmount),
        -balanceOf('تامین‌کنندگان'),
        lineOf('LIAB_AP'),
      ],
      commission: [commission.live?.commission, forecastAmount],
      lockedCommission: [
        commission.lockedTotal,
        (approvedAmount ?? 0) + (pendingAmount ?? 0),
        statement.totalPayable,
        sum(manager.sellers ?? [], (member) => member.commission ?? 0),
      ],
      commissionedSales: [commission.live?.netSales],
      commissionedReceipts: [commission.live?.collected],
      lockedSales: [tradeIn(statement.lines).netSales, manager.commission?.netSales],
      lockedReceipts: [tradeIn(statement.lines).collected, manager.commission?.collected],
      unbalanced: [lineOf('BALANCE_CHECK')],
    };
  }
  return { buyer, seller, warehouseman, ask, askAsAccountant, figures };
}

type Figures = Awaited<ReturnType<Awaited<ReturnType<typeof start>>['figures']>>;
/** The one figure that several screens show. */
const agreed = (figures: Figures) =>
  Object.fromEntries(
    Object.entries(figures).map(([name, values]) => {
      // The set merges equal values, so agreement leaves the name and one number. Values of 5, 5
      // and 6 leave 5 and 6, and the failure shows the name with both.
      expect([name, ...new Set(values)]).toEqual([name, expect.any(Number)]);
      return [name, values[0]];
    }),
  ) as Record<keyof Figures, number>;

test('an order has the same figures from the basket to the ledger, for all who work on it', async () => {
  const { buyer, seller, warehouseman, ask, askAsAccountant, figures } = await start();
  // Read before the first step, since the later comparisons add to these values.
  const before = agreed(await figures());

  // The buyer asks for it, the seller gives and prices it.
  await buyer('POST', 'sal/order', { ownerNetworkId: STORE.ownerNetworkId, title: 'تازه' });
  const baskets = await buyer<List<BasketRow>>(
    'GET',
    `sal/order/orderHeaderSummery?orderStateId=${ORDER_STATE.draft}`,
  );
  // The reply to the creation isn't used; the basket is found again by its title, which must
  // therefore be unique among the drafts.
  const id = baskets.data.list.find(({ title }) => title === 'تازه')?.orderHeaderId ?? '';
  const order = { orderHeaderId: id };
  const items = [{ marketSourceBaseItemId: PAD, orderQty: 6 }];
  await buyer('POST', 'sal/order/selectedItems/add', { stores: [{ ...order, items }] });
  await buyer('PUT', 'sal/order', { ...order, warehouseId: SHOP.warehouseId });
  // Moves the order one state on, on behalf of whoever calls. A refusal stops the test here rather
  // than at a wrong figure much later.
  const forward = async (call: Call, more: object = {}) =>
    expect(
      await call('PUT', 'sal/order/orderStateChange', { ...order, stateForward: true, ...more }),
    ).toMatchObject({ status: 200 });
  await forward(buyer);
  const [line] = (await seller<List<InvoiceLine>>('GET', `sal/order/orderHeaderListSummery/${id}`)).data.list;
  // The seller gives all six pieces from the warehouse that the buyer chose, so the order is
  // priced for its full quantity.
  await ask('sal/assignment', { orderDetailId: line?.orderDetailId, warehouseId: SHOP.warehouseId, qty: 6 });
  await forward(seller, { IsPreOrder: true, validTime: 24 });

  // The buyer pays a part and defers the rest.
  const terms = { ...order, paymentTermId: AT_ONCE.paymentTermId };
  const plan = (await buyer<PaymentPlan>('POST', 'orderPayment/createHeader', terms)).data;
  // The plan starts from the full amount with tax; the credit isn't taken off at this point.
  expect(plan.cash?.amount).toBe(PAYABLE);
  const orderPaymentTermId = plan.cash?.list?.[0]?.orderPaymentId;
  // Null asks for the accounts of the buyer itself, a network id for those of the seller. The
  // first account of the list is taken.
  const accountOf = async (ownerNetworkId: string | null) =>
    (await buyer<{ ownerBankDetailId: string }[]>('POST', 'fin/ownerbank/payable/list', { ownerNetworkId }))
      .data[0]?.ownerBankDetailId;
  await buyer('POST', 'fin/voucher', {
    orderPaymentTermId,
    amount: String(PAID),
    voucherDesc: '7788',
    ownerBankDetailId: await accountOf(null),
    payeeOwnerBankDetailId: await accountOf(STORE.ownerNetworkId),
  });
  // The plan is read again, this time without a term, because the id of the payment exists only
  // after the voucher. The picture is attached to that id.
  const paid = (await buyer<PaymentPlan>('POST', 'orderPayment/createHeader', order)).data;
  const form = new FormData();
  form.append('file', new File(['x'], 'receipt.jpg', { type: 'image/jpeg' }));
  form.append('orderHeaderId', id);
  form.append('id', paid.cash?.list?.[0]?.paymentDetailList?.[0]?.paymentId ?? '');
  await buyer('POST', 'orderPayment/upload', form);
  // The date lies three days ahead, and the amount is the exact rest, so that part payment, credit
  // and deferral make up the order.
  const rest = { orderPaymentTermId, dueDate: `${dayIn(3)}T00:00:00`, dueAmount: OWED };
  expect((await buyer('POST', 'orderPayment/nesieh', rest)).status).toBe(200);
  await forward(buyer);
  const [notice] = (await buyer<List<AccountingReceipt>>('POST', 'fin/receipt/list', order)).data.list;
  const { receiptId } = notice ?? {};
  // The receipt of the buyer has to move on as well. Its id is kept, because the accountant looks
  // up the same receipt after the invoice.
  expect((await buyer('PUT', 'fin/receipt/stateChange', { receiptId, stateForward: true })).status).toBe(200);
  // Nothing is sold yet.
  expect(agreed(await figures())).toEqual(before);

  // The seller invoices it, the warehouse sends it.
  const gate = await seller<DirectInvoiceGate>('GET', `sal/order/directInvoiceGate/${id}`);
  // The gate counts the credit as paid: 30,000,000 and 12,265,000 are 42,265,000, and with
  // 20,435,000 deferred nothing remains of 62,700,000.
  expect(gate.data).toMatchObject({ invoiceAmount: PAYABLE, paid: PAID + CREDIT, nesiyeh: OWED, remain: 0 });
  // From here on the order counts as a sale; the same call before it left the figures untouched.
  await forward(seller);
  const collections = `inv/sellerRequisition?rStateId=${STATE_COLLECTION}`;
  // The list has other requisitions in collection too, so the one for this order is picked by its
  // id.
  const requisition = (await warehouseman<List<RequisitionHeader>>('GET', collections)).data.list.find(
    ({ orderHeaderId }) => orderHeaderId === id,
  );
  const { requisitionHeaderId } = requisition ?? {};
  expect(requisition).toMatchObject({ rdSumQty: 6 });
  const collected = { requisitionHeaderId, stateForward: true };
  expect((await warehouseman('PUT', 'inv/requisition/stateChange', collected)).status).toBe(200);
  const bill = { requisitionHeaderId, billOfLanding: '81' };
  expect((await warehouseman('PUT', 'inv/requisition', bill)).status).toBe(200);

  // Order, receipt and payments
  const sale = await ask<OrderListPage>('sal/order/orderStateSellerList', orderRowRequest('sale', id));
  // The expected array has one element, so exactly one row must come back. Its amount is the net
  // one, without tax.
  expect(sale.list).toMatchObject([{ orderState: ORDER_STATE.invoice, netAssignmentAmount: NET }]);
  const [receipt] = (await askAsAccountant<List<AccountingReceipt>>('fin/receipt/list', { receiptId })).list;
  // The receipt covers the money that was paid, not the credit, beside the full payable amount of
  // the order.
  expect(receipt).toMatchObject({
    receiptAmountStr: amountText(PAID),
    payableAmountStr: amountText(PAYABLE),
  });
  const history = await askAsAccountant<OrderPaymentHistory>('orderPayment/v1/list', {
    ...order,
    shopGradeId: receipt?.ownerGradeId,
  });
  expect(history.cash).toMatchObject({ nesieh: { amountPrice: OWED }, list: [{ amountPrice: PAID }] });
  const { documentId } = receipt ?? {};
  expect(await askAsAccountant('fin/document/byId', { documentId })).toMatchObject({ amount: PAID });

  // The account of the customer, from both sides
  const card = { detailId: idOf(4, 1) };
  const details = await askAsAccountant<CustomerCardDetails>('fin/credit/customerCard/details', card);
  expect(details.financial).toMatchObject({ balanceVal: OWED });
  expect(details.openInvoices).toMatchObject([
    { orderHeaderId: id, totalAmountVal: PAYABLE, remainAmountVal: OWED },
  ]);
  const debts = (await buyer<List<object>>('POST', 'fin/receipt/repCredit', { isSeller: false })).data;
  // The buyer must see this one debt and no other, equal to the balance on the card that the
  // seller sees.
  expect(debts.list).toMatchObject([{ amount: OWED }]);
  const [counterpart] = (await buyer<List<CustomerCardListRow>>('POST', 'fin/credit/remain', {})).data.list;
  expect(counterpart).toMatchObject({ remCreditStr: amountText(OWED) });

  // Receipts earn commission without their tax, so the settled share is applied to the net amount.
  // The credit counts as settled: 57,000,000 × 42,265,000 / 62,700,000 rounds to 38,422,727.
  const settled = Math.round((NET * (PAYABLE - OWED)) / PAYABLE);
  const after = agreed(await figures());
  // Figures not named here, such as cheques, debts to suppliers and locked commission, must stay
  // as they were. Cash grows by the payment alone, since the credit brought no money in.
  expect(after).toEqual({
    ...before,
    sales: before.sales + NET,
    salesOfPeriod: before.salesOfPeriod + NET,
    receivable: before.receivable + OWED,
    cash: before.cash + PAID,
    commissionedSales: before.commissionedSales + NET,
    commissionedReceipts: before.commissionedReceipts + settled,
    commission: expect.any(Number),
    unbalanced: 0,
  });
  // The amount depends on the commission plans, so the test asks only that it grew.
  expect(after.commission).toBeGreaterThan(before.commission);
});
