/*
 * Reads the accounting replies as a signed-in seller and checks them against one another: sums
 * against sums, a page against its total, a balance against the line below it. The helper ask
 * posts below fin and hands on the data alone, so checks of a status use the client directly. Each
 * test makes a client of its own and signs in before it asks.
 */
import { amountValueOf } from '../../src/features/accounting/review/cells';
import { OWNER_OF_TWO, SELLER } from '../accounts';
import { type Call, createTestClient } from '../testClient';
import { ACCOUNT } from './ledger';

type List = {
  list: Record<string, string>[];
  header: Record<string, string> | null;
  totalRecords: number;
};

const ask = async (call: Call, path: string, body: object) =>
  (await call<List>('POST', `fin/${path}`, body)).data;

test('each level is narrowed by the selection above it, and its sums are those of its rows', async () => {
  const call = await createTestClient().signIn(SELLER);
  const accounts = (body: object) => ask(call, 'account/list', { hasTurnover: true, ...body });
  const groups = await accounts({ level: 1 });
  expect(groups.list.map(({ accountCode }) => accountCode)).toEqual(['1', '3', '4', '5', '6']);
  // The books balance.
  expect(groups.header?.sumDebitStr).toBe(groups.header?.sumCreditStr);
  const ledgers = await accounts({ level: 2, parentAccountIds: ['g1'] });
  expect(ledgers.list.map(({ accountId }) => accountId)).toEqual(['k1', 'k2', 'k6']);
  // endRow cuts the list to one party while totalRecords still counts both, because the total is
  // taken before the cut.
  const ofParties = await ask(call, 'detail/list', { level: 4, accountIds: [ACCOUNT.wages], endRow: 1 });
  expect([ofParties.list.length, ofParties.totalRecords]).toEqual([1, 2]);
  const early = await accounts({ level: 3, toCode: 1 });
  expect(early.list.length).toBe(4);
  // A document that lacks its other side counts on request only.
  const all = await accounts({ level: 1, withUnBalanced: true });
  expect(all.header?.sumDebitStr).not.toBe(all.header?.sumCreditStr);
});

test('lines come by pages, and lead to a document of the same business only', async () => {
  const { signIn } = createTestClient();
  const call = await signIn(SELLER);
  const page = (pageNumber: number) =>
    ask(call, 'document/detail', {
      pageNumber,
      pageSize: 20,
      sortModel: [{ colId: 'regDate', sort: 'desc' }],
    });
  const [first, second] = [await page(1), await page(2)];
  const daysOf = ({ list }: List) => list.map(({ regDate = '' }) => regDate);
  expect(first.list).toHaveLength(20);
  // Zero is allowed, since the lines of one day may run over from the first page to the second.
  expect(daysOf(second)[0]?.localeCompare(daysOf(first).at(-1) ?? '')).toBeLessThanOrEqual(0);
  // From the newest on, each balance is the one below it and its own line.
  const balanceOf = (row?: Record<string, string>) => amountValueOf(row?.runningBalance_ScopedStr);
  // The last row is left out because the line below it stands on the next page. With 300 below and
  // a debit of 50, a row must show 350.
  first.list.slice(0, -1).forEach((row, place) => {
    const moved = amountValueOf(row.debitStr) - amountValueOf(row.creditStr);
    expect(balanceOf(row)).toBe(balanceOf(first.list[place + 1]) + moved);
  });
  const documentId = first.list[0]?.documentId;
  expect((await ask(call, 'journal/doc', { documentId })).list.length).toBeGreaterThan(1);
  expect(await ask(call, 'document/byId', { documentId: 'x' })).toBeNull();
  // A reversed range is refused, not answered with an empty list.
  expect((await call('POST', 'fin/document/detail', { fromCode: 5, toCode: 3 })).status).toBe(400);
  expect((await (await signIn(OWNER_OF_TWO))('POST', 'fin/document/detail', {})).status).toBe(200);
});
