/*
 * Calls the report endpoints as a signed-in client would and checks that their figures agree with
 * each other and that menus are enforced. Each test makes its own client and signs in as a buyer,
 * a seller or an owner of two businesses, depending on which menus it needs. Amounts are compared
 * between replies instead of with fixed figures, so the sample books can change without breaking
 * the sums. Page sizes and the number of rows do matter in the debts and cash flow tests.
 */
import type { CashFlowBucket } from '../../src/features/reports/cashFlow/records';
import type { FollowupRow, FollowupSummary } from '../../src/features/reports/receivables/records';
import { AGING_FIELDS } from '../../src/features/reports/receivables/records';
import { DIMENSION_OPTIONS, followupRequestOf } from '../../src/features/reports/receivables/rules';
import { BUYER, OWNER_OF_TWO, SELLER } from '../accounts';
import { type Call, createTestClient } from '../testClient';

type Followup = { header: { list: FollowupSummary[] }; list: FollowupRow[] };

test('however receivables are grouped, they add up to the same', async () => {
  const { signIn } = createTestClient();
  const seller = await signIn(SELLER);
  // Every total of every grouping goes into one set, so equal totals collapse into a single member
  // and a deviating one shows up as a second.
  const totals = new Set<number>();
  for (const { value: groupBy } of DIMENSION_OPTIONS) {
    const request = followupRequestOf({ groupBy, kind: 'all', onlyOverdue: false });
    const { header, list } = (await seller<Followup>('POST', 'fin/receivable/followup', request)).data;
    const sumOf = (fields: readonly (keyof FollowupRow)[]) =>
      list.reduce((sum, row) => fields.reduce((part, field) => part + Number(row[field]), sum), 0);
    // Three routes to the same sum: the header's total, the totals of the rows, and the aging
    // columns added across all rows.
    totals
      .add(header.list[0]?.totalAmount ?? 0)
      .add(sumOf(['totalAmount']))
      .add(sumOf(AGING_FIELDS));
  }
  // The one-element pattern demands exactly one distinct total.
  expect([...totals]).toEqual([expect.any(Number)]);
  // Rules out that the totals agree merely because every list was empty.
  expect([...totals][0]).toBeGreaterThan(0);
});

test('all cheques that wait are among the cheques, also those of who owes something else too', async () => {
  const { signIn } = createTestClient();
  const seller = await signIn(SELLER);
  const chequesIn = async (kind: 'all' | 'cheque') => {
    const request = followupRequestOf({ groupBy: 'customer', kind, onlyOverdue: false });
    return (await seller<Followup>('POST', 'fin/receivable/followup', request)).data.header.list[0]
      ?.openChequeAmount;
  };
  // Narrowing the rows to cheques must leave the header's open cheque amount as it was, also for
  // customers who have other claims besides.
  expect(await chequesIn('cheque')).toBe(await chequesIn('all'));
});

test('who lacks the menu gets no statement, and a comparison stays within the year', async () => {
  const { signIn } = createTestClient();
  const ask = async (mobile: string, body: object) =>
    (await (await signIn(mobile))('POST', 'fin/statement/balancesheet', body)).status;
  expect(await ask(BUYER, {})).toBe(403);
  expect(await ask(SELLER, {})).toBe(200);
  // Equal dates are not reversed, so the 400 has to come from the limits of the fiscal year.
  const compareFromDate = '2025-01-01T00:00:00';
  expect(await ask(SELLER, { compareFromDate, compareToDate: compareFromDate })).toBe(400);
});

type Listed = { list: { amount: number; flag: number }[]; totalRecords: number };

test('debts are paged and filtered, for those alone who hold the menu of their kind', async () => {
  const { signIn } = createTestClient();
  const [buyer, seller, both] = [await signIn(BUYER), await signIn(SELLER), await signIn(OWNER_OF_TWO)];
  const ask = (call: Call, isSeller: boolean, agGridRequest: object) =>
    call<Listed>('POST', 'fin/receipt/repCredit', { isSeller, agGridRequest });
  const first = { startRow: 0, endRow: 20 };
  expect((await ask(buyer, true, first)).status).toBe(403);
  expect((await ask(seller, false, first)).status).toBe(403);
  expect((await ask(both, false, first)).status).toBe(200);

  // The third page is expected to be the last, which holds only while there are 40 to 60 debts: 52
  // of them would leave 12 rows.
  const { totalRecords } = (await ask(both, true, first)).data;
  expect((await ask(both, true, { startRow: 40, endRow: 60 })).data.list).toHaveLength(totalRecords - 40);
  // A set filter sends its values as text although the flag is a number. Comparing sets also fails
  // on an empty list, so at least one late debt must exist.
  const late = { flag: { filterType: 'set', values: ['-1'] } };
  const { list } = (await ask(both, true, { startRow: 0, endRow: 60, filterModel: late })).data;
  expect(new Set(list.map(({ flag }) => flag))).toEqual(new Set([-1]));
});

test('the cash flow adds up what the other reports list', async () => {
  const { signIn } = createTestClient();
  const both = await signIn(OWNER_OF_TWO);
  const ask = async <Reply>(path: string, body: object) => (await both<Reply>('POST', path, body)).data;
  const { list: buckets } = await ask<{ list: CashFlowBucket[] }>('fin/report/cashflow', { months: 6 });
  const request = followupRequestOf({ groupBy: 'customer', kind: 'all', onlyOverdue: false });
  const { header } = await ask<Followup>('fin/receivable/followup', request);
  // The page of 100 rows must hold each list whole, or the sum of the debts falls short of the
  // cash flow.
  const debtsOf = async (isSeller: boolean) =>
    (await ask<Listed>('fin/receipt/repCredit', { isSeller, agGridRequest: { startRow: 0, endRow: 100 } }))
      .list;
  const debts = [...(await debtsOf(true)), ...(await debtsOf(false))];
  const sumOf = (amounts: number[]) => amounts.reduce((sum, amount) => sum + amount, 0);
  // Six months, plus one bucket for what is past and one for what lies beyond.
  expect(buckets).toHaveLength(8);
  expect(sumOf(buckets.map(({ receivableAmount }) => receivableAmount))).toBe(header.list[0]?.totalAmount);
  expect(sumOf(buckets.map(({ payableAmount }) => payableAmount))).toBe(
    sumOf(debts.map(({ amount }) => amount)),
  );
});
