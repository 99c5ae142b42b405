/*
 * Works out from invoices, payments and cheques what a customer owes a seller, and holds the
 * replies behind the screens against it. tradeWith computes the expected figures; toldToSeller,
 * toldToBuyer and inBooksOf gather what the replies say under the same keys, so a comparison
 * covers just the keys that a screen gives. The first test does this for four pairs of seller and
 * buyer, from both sides. The second uses tradeWith from the side of the one who owes, and adds up
 * debts and cheques for the balance sheet, the cash flow and the dashboard.
 */
import { parseJalaliInput, toServerDate } from '../../src/design/format/dates';
import { startOfDay } from '../../src/design/format/jalali';
import type { Cheque } from '../../src/features/accounting/cheques/records';
import {
  DEPOSITED_TO_BANK_STATE,
  RECALLED_STATE,
  RECEIVED_STATE,
} from '../../src/features/accounting/cheques/rules';
import type { OrderPaymentHistory } from '../../src/features/accounting/receipts/records';
import { amountValueOf } from '../../src/features/accounting/review/cells';
import type {
  CustomerCardDetails,
  CustomerCardSummary,
} from '../../src/features/customers/cards/detail/records';
import type { CustomerCardListRow } from '../../src/features/customers/cards/list/records';
import type { AccountantDashboardReply } from '../../src/features/home/dashboards/records';
import type { OrderItems, OrderListPage } from '../../src/features/orders/records';
import type { CashFlowBucket } from '../../src/features/reports/cashFlow/records';
import type { DebtRow } from '../../src/features/reports/debts/records';
import type { FollowupRow } from '../../src/features/reports/receivables/records';
import type { StatementLine } from '../../src/features/reports/statements/records';
import { sum } from '../../src/fixtures/values';
import { ACCOUNT } from '../accounting/ledger';
import { idOf, OWNER_OF_TWO, PASSWORD, SELLER } from '../accounts';
import { GRADE } from '../sales/rows';
import { type Call, createTestClient } from '../testClient';
import { STORES } from './catalog';

type List<Row> = { list: Row[] };
type Due = { amount: number; due: Date };

const DAY_MS = 24 * 60 * 60 * 1000;
const ALL = { startRow: 0, endRow: 500 };
/**
 * Position in STORES decides which store is which, so a change of order there swaps the expected
 * names and ids below.
 */
const [YADAK, ALBORZ] = STORES;

/**
 * One mobile number serves two businesses. A login without a place answers with the places to
 * choose from; the second one is sent along with the same login to get the token for mahtab, while
 * signIn gives alborz for that number.
 */
async function start() {
  const { signIn, withToken } = createTestClient();
  const login = { mobileNumber: OWNER_OF_TWO, password: PASSWORD };
  const [, place] = (await withToken()<object[]>('POST', 'sec/login', login)).data;
  const { token } = (await withToken()<{ token: string }>('POST', 'sec/login', { ...login, ...place })).data;
  return {
    yadak: await signIn(SELLER),
    alborz: await signIn(OWNER_OF_TWO),
    mahtab: withToken(token),
  };
}

const rowsOf = async <Row>(call: Call, path: string, body: object = {}) =>
  (await call<List<Row>>('POST', path, body)).data.list;

/** What a customer bought and has not paid, from the invoices, the payments and the cheques themselves. */
async function tradeWith(seller: Call, name: string, detailId: string, credit: number) {
  const { list } = (
    await seller<OrderListPage>('POST', 'sal/order/orderStateSellerList', {
      requestKind: 1,
      agGridRequest: { ...ALL, filterModel: {}, sortModel: [] },
    })
  ).data;
  // The list holds the orders of other customers too. Here sellerBusinessName is compared with the
  // name of the customer, and an order without an invoice number doesn't count as bought.
  const sold = list.filter((row) => row.sellerBusinessName === name && row.invoiceNoStr);
  const cheques = await rowsOf<Cheque>(seller, 'fin/cheque/list', { isReceipt: true, detailId });
  const inState = (...states: string[]) =>
    cheques.filter(({ chequeState, receiptKind }) => !receiptKind && states.includes(chequeState ?? ''));
  // A recalled cheque is a debt again, due on the date of the cheque. Cheques that are received or
  // deposited stay out of the debts and are summed apart at the end.
  const dues: Due[] = inState(RECALLED_STATE).map(({ chequeAmount, chequeDate }) => ({
    amount: Number(chequeAmount),
    due: new Date(chequeDate ?? ''),
  }));
  let bought = 0;
  for (const { orderHeaderId, insertDate } of sold) {
    const { list: items } = (
      await seller<OrderItems>('GET', `sal/order/orderConfirmdListDetail/${orderHeaderId}`)
    ).data;
    const net = sum(items, ({ totalPrice }) => Number(totalPrice));
    // Tax is a tenth of the whole order, rounded once and not line by line: 57,000,000 net gives
    // 62,700,000 payable.
    const payable = net + Math.round(net / 10);
    const { cash } = (
      await seller<OrderPaymentHistory>('POST', 'orderPayment/v1/list', {
        orderHeaderId,
        shopGradeId: GRADE.shopGradeId,
      })
    ).data;
    // The reply has one payment beside a list of others, and both parts count. Without a cash part
    // the sum is 0, so the whole order stays open.
    const paid = sum([cash?.cash, ...(cash?.list ?? [])], (item) => item?.amountPrice ?? 0);
    // A deferred rest is due on its agreed date. If there is no such date, or it can't be read,
    // the order was due on the day it was entered.
    const due = parseJalaliInput(cash?.nesieh?.paymentDate ?? '') ?? new Date(insertDate ?? '');
    // An order that is paid in full or beyond adds no debt, and what was paid too much doesn't
    // lower another one.
    if (payable > paid) dues.push({ amount: payable - paid, due });
    bought += payable;
  }
  // What the seller owed before goes off the oldest.
  let rest = credit;
  // The sort has to come before the settling, since each step takes from the same rest. In another
  // order the total owed would stay the same, but the days late, the overdue part and the penalty
  // would differ.
  const open = dues
    .sort((a, b) => Number(a.due) - Number(b.due))
    .flatMap(({ amount, due }) => {
      // With a credit of 12,265,000 and debts of 10,000,000 and 5,000,000, the older debt is
      // settled whole, 2,265,000 goes off the next one and 2,735,000 stays open.
      const settled = Math.min(rest, amount);
      rest -= settled;
      // Both ends are taken at the start of their day, so the hour of the run doesn't matter.
      // Rounding evens out a day of 23 or 25 hours where the clocks change. A due date three days
      // ago gives -3, thus 3 days late.
      const dueIn = Math.round((Number(startOfDay(due)) - Number(startOfDay(new Date()))) / DAY_MS);
      // A debt that the credit covers whole drops out, so it isn't counted among the items either.
      return amount > settled ? [{ amount: amount - settled, late: Math.max(0, -dueIn) }] : [];
    });
  // What is due today has 0 days late and isn't overdue yet.
  const overdue = open.filter(({ late }) => late);
  // The penalty is rounded per debt before it is summed: 30,000,000 that is 12 days late costs
  // 300,000. With nothing open, the leading 0 keeps daysLate from becoming minus infinity.
  return {
    bought,
    owed: sum(open, ({ amount }) => amount),
    items: open.length,
    overdue: sum(overdue, ({ amount }) => amount),
    daysLate: Math.max(0, ...open.map(({ late }) => late)),
    // Two and a half percent a month.
    penalty: sum(open, ({ amount, late }) => Math.round((amount * 0.025 * late) / 30)),
    cheques: sum(inState(RECEIVED_STATE, DEPOSITED_TO_BANK_STATE), ({ chequeAmount }) =>
      Number(chequeAmount),
    ),
  };
}
type Trade = Awaited<ReturnType<typeof tradeWith>>;

/** Each figure as a screen tells it; a screen leaves out what it doesn't show. */
type Told = readonly [screen: string, figures: Partial<Trade>];

async function toldToSeller(seller: Call, detailId: string, code: number): Promise<Told[]> {
  const followup = await rowsOf<FollowupRow>(seller, 'fin/receivable/followup', { groupBy: 'customer' });
  // The follow-up is matched by code, the other replies by detailId. A customer missing here gives
  // zeros, which can't pass, because the test first requires a debt above zero.
  const row = followup.find(({ detailCode }) => detailCode === code);
  const card = { detailId };
  const { financial, aging, performance } = (
    await seller<CustomerCardDetails>('POST', 'fin/credit/customerCard/details', card)
  ).data;
  const { counterparty } = (
    await seller<CustomerCardSummary>('POST', 'fin/credit/customerCard/summary', card)
  ).data;
  const credits = await seller<List<Record<string, number>>>(
    'GET',
    `buz/ownerNetworkCredit?ownerNetworkId=${detailId}`,
  );
  const [credit] = credits.data.list;
  const accounts = await rowsOf<Record<string, string>>(seller, 'fin/detail/list', {
    level: 4,
    accountIds: [ACCOUNT.customers],
  });
  const account = accounts.find((one) => one.detailId === detailId);
  // Card figures go through Number without a fallback, so a missing one becomes NaN and fails the
  // comparison instead of passing as 0.
  return [
    [
      'follow-up',
      {
        owed: row?.totalAmount ?? 0,
        items: row?.itemCount ?? 0,
        overdue: row?.overdueAmount ?? 0,
        daysLate: row?.maxOverdueDays ?? 0,
        penalty: row?.penaltyAmount ?? 0,
        cheques: row?.openChequeAmount ?? 0,
      },
    ],
    [
      'card',
      {
        bought: Number(performance?.purchaseTotalVal),
        owed: Number(financial?.balanceVal),
        items: Number(aging?.itemCount),
        overdue: Number(financial?.overdueAmountVal),
        daysLate: Number(aging?.maxOverdueDays),
        cheques: Number(counterparty?.overall.unclearedChequesVal),
      },
    ],
    ['credits', { owed: credit?.usedCredit, cheques: credit?.debtWithUnclearedCheque }],
    ['ledger', { owed: amountValueOf(account?.remDebitStr) }],
  ];
}

/** `detailId` is that of the seller among the cards of the buyer. */
async function toldToBuyer(buyer: Call, detailId: string, sellerName: string): Promise<Told[]> {
  const { counterparty } = (
    await buyer<CustomerCardSummary>('POST', 'fin/credit/customerCard/summary', { detailId })
  ).data;
  // A counterparty can have several roles; what the buyer owes is read from the entry with role 2,
  // which carries the purchases.
  const supplier = counterparty?.roles.find(({ role }) => role === 2);
  const told: Told[] = [
    [
      'card of the seller',
      {
        owed: Number(supplier?.balanceVal),
        overdue: Number(supplier?.purchases?.overdueVal),
        daysLate: Number(supplier?.purchases?.maxOverdueDays),
      },
    ],
  ];
  const cards = await rowsOf<CustomerCardListRow>(buyer, 'fin/credit/remain', ALL);
  const row = cards.find((one) => one.detailId === detailId);
  told.push(['cards', { daysLate: Number(row?.maxOverdueDays) }]);
  const debts = await buyer<List<DebtRow>>('POST', 'fin/receipt/repCredit', {
    isSeller: false,
    agGridRequest: ALL,
  });
  // A buyer who gets another status for this list has no such screen to compare, so it is left out
  // and doesn't fail the test.
  if (debts.status === 200) {
    // The list isn't limited to one seller, so rows are picked by the name of the business.
    const own = debts.data.list.filter(({ ownerBusinessName }) => ownerBusinessName === sellerName);
    // Overdue rows carry the flag -1, and their paymentDeadline counts below zero: -4 means 4 days
    // late.
    const late = own.filter(({ flag }) => flag === -1);
    told.push([
      'debts',
      {
        owed: sum(own, ({ amount }) => amount ?? 0),
        items: own.length,
        overdue: sum(late, ({ amount }) => amount ?? 0),
        daysLate: Math.max(0, ...own.map(({ paymentDeadline }) => -(paymentDeadline ?? 0))),
        penalty: sum(own, ({ penalty }) => penalty ?? 0),
      },
    ]);
  }
  return told;
}

/** Who buys here in the books of a business that sells too. */
async function inBooksOf(buyer: Call, detailId: string): Promise<Told> {
  const suppliers = { level: 4, accountIds: [ACCOUNT.suppliers] };
  const account = (await rowsOf<Record<string, string>>(buyer, 'fin/detail/list', suppliers)).find(
    (one) => one.detailId === detailId,
  );
  const lines = await rowsOf<Record<string, string>>(buyer, 'fin/document/detail', {
    accountId: ACCOUNT.suppliers,
    detailId,
    pageSize: 500,
  });
  // The supplier account is read by kind of document, so that other credits on it don't count as
  // purchases.
  const bought = lines.filter(({ documentTypeDesc }) => documentTypeDesc === 'سند خرید');
  return [
    'ledger of the buyer',
    {
      owed: amountValueOf(account?.remCreditStr),
      bought: sum(bought, ({ creditStr }) => amountValueOf(creditStr)),
    },
  ];
}

test('a debt, a cheque and a purchase are the same on every screen, for both sides', async () => {
  const { yadak, alborz, mahtab } = await start();
  const [yadakName, alborzName] = [
    YADAK?.masterOwnerBusinessName ?? '',
    ALBORZ?.masterOwnerBusinessName ?? '',
  ];
  // Each seller knows the other one as its second customer.
  const [alborzId, yadakId] = [idOf(4, 2), idOf(4, 100_002)];
  // The credit is what the seller owed the customer beforehand, and tradeWith takes it off the
  // oldest debts. The id is that of the customer in the books of the seller. In the last two pairs
  // the stores buy from each other, so each appears on both sides.
  const pairs = [
    { seller: yadak, name: 'فروشگاه مهتاب', id: idOf(4, 3), code: 1003, credit: 12_265_000, buyer: mahtab },
    { seller: alborz, name: 'فروشگاه مهتاب', id: idOf(4, 100_003), code: 1003, credit: 0, buyer: mahtab },
    { seller: yadak, name: alborzName, id: alborzId, code: 1002, credit: 12_265_000, buyer: alborz },
    { seller: alborz, name: yadakName, id: yadakId, code: 1002, credit: 0, buyer: yadak },
  ];
  // At least one pair must be overdue in part. If the overdue sum were zero or the whole debt
  // everywhere, a screen that mixed up the two could still pass.
  const late = new Set<boolean>();
  for (const { seller, name, id, code, credit, buyer } of pairs) {
    const trade = await tradeWith(seller, name, id, credit);
    expect(trade.owed).toBeGreaterThan(0);
    late.add(trade.overdue > 0 && trade.overdue < trade.owed);
    const [store, sellerName, sellerId] =
      seller === yadak ? [YADAK, yadakName, yadakId] : [ALBORZ, alborzName, alborzId];
    const isSeller = buyer !== mahtab;
    // A buyer that sells too knows the seller by a detail id in its own books; the other buyer
    // uses the network id of the store.
    const cardId = isSeller ? sellerId : (store?.ownerNetworkId ?? '');
    const told = [
      ...(await toldToSeller(seller, id, code)),
      ...(await toldToBuyer(buyer, cardId, sellerName)),
      ...(isSeller ? [await inBooksOf(buyer, cardId)] : []),
    ];
    for (const [screen, figures] of told) {
      const expected = Object.fromEntries(
        Object.keys(figures).map((figure) => [figure, trade[figure as keyof Trade]]),
      );
      // Both sides repeat the names and the screen, so a failure shows which pair and which reply
      // differ.
      expect([name, sellerName, screen, figures]).toEqual([name, sellerName, screen, expected]);
    }
  }
  // Some owe what is due beside what isn't.
  expect(late).toContain(true);
});

test('what a business owes is in its balance sheet and its cash flow, and all cheques are in the follow-up', async () => {
  const { yadak, alborz } = await start();
  const today = toServerDate(new Date());
  // Here call is the business that owes and other is the store it bought from; the id, the name
  // and the credit are those that tradeWith needs in the books of the other.
  for (const [call, other, id, name, credit] of [
    [yadak, alborz, idOf(4, 100_002), YADAK?.masterOwnerBusinessName, 0],
    [alborz, yadak, idOf(4, 2), ALBORZ?.masterOwnerBusinessName, 12_265_000],
  ] as const) {
    const { owed } = await tradeWith(other, name ?? '', id, credit);
    const toSuppliers = await rowsOf<DebtRow>(call, 'fin/receipt/repCredit', {
      isSeller: true,
      agGridRequest: ALL,
    });
    // What a business owes is its debt to the other store plus its debts to suppliers, and both
    // the cash flow and the ledger account must reach that sum.
    const expected = owed + sum(toSuppliers, ({ amount }) => amount ?? 0);
    const flow = await rowsOf<CashFlowBucket>(call, 'fin/report/cashflow', { months: 12 });
    const accounts = await rowsOf<Record<string, string>>(call, 'fin/account/list', { level: 3 });
    const suppliers = accounts.find(({ accountId }) => accountId === ACCOUNT.suppliers);
    expect([sum(flow, ({ payableAmount }) => payableAmount), amountValueOf(suppliers?.remCreditStr)]).toEqual(
      [expected, expected],
    );

    const held = await rowsOf<Cheque>(call, 'fin/cheque/list', {
      isReceipt: true,
      chequeState: [RECEIVED_STATE, DEPOSITED_TO_BANK_STATE],
    });
    const cheques = sum(
      held.filter(({ receiptKind }) => !receiptKind),
      ({ chequeAmount }) => Number(chequeAmount),
    );
    // The range is today alone, yet the cheques in progress must equal those held from any day.
    const period = { fromDate: today, toDate: today };
    const home = await call<AccountantDashboardReply>('POST', 'sal/home/dashboard/accountant', period);
    const followup = await rowsOf<FollowupRow>(call, 'fin/receivable/followup');
    expect([
      home.data.chequesInProgressAmount,
      sum(followup, ({ openChequeAmount }) => openChequeAmount ?? 0),
    ]).toEqual([cheques, cheques]);
  }
  // The difference between the two sides of the sheet must come out as exactly 0.
  const sheet = await rowsOf<StatementLine>(yadak, 'fin/statement/balancesheet');
  expect(sheet.find(({ lineCode }) => lineCode === 'BALANCE_CHECK')?.amount).toBe(0);
});
