/*
 * Pins the pure rules behind the accounting review with small literal rows: how selections and
 * filters become request bodies, and how replies become cell texts, totals, columns and sorted
 * lists. The tests call the functions directly, so they need no server and no rendering, and they
 * share nothing but the column helper. The selections are built with the real accountSelectionOf
 * and detailSelectionOf, so the request tests also cover how ids are turned into texts. Expected
 * texts are in Persian because they are compared exactly as they reach the screen.
 */
import type { FlatColumn } from '@/frame/tables/columns';
import { arrangeAccounts } from './accounts';
import { amountValueOf, cardColumnsOf, cellText, repeatedDepthsOf, totalsOf } from './cells';
import { activeFilterCount, EMPTY_FILTERS, filtersSummary, parseDocumentNumber } from './filters';
import { accountSelectionOf, detailSelectionOf, EMPTY_SELECTION } from './levels';
import {
  accountListBody,
  detailFilterModel,
  detailListBody,
  documentDetailBody,
  documentScopeOf,
  stringifyFilterValues,
} from './requests';

const column = (field: string, header = ''): FlatColumn => ({ field, header });

test('what is selected in one level narrows the others, and never its own', () => {
  const selection = {
    1: accountSelectionOf({ accountId: 1 }),
    2: accountSelectionOf({ accountId: 'k', parentAccountId: 1 }),
    3: accountSelectionOf({ accountId: 'm', parentAccountId: 'k' }),
    4: detailSelectionOf({ detailId: 'd', accountIds: ['m', 'n'] }),
  };
  // toEqual passes over keys that are undefined, so each expectation names just the ids that the
  // level sends.
  const scope = (level: 1 | 2 | 3) => {
    const { accountIds, parentAccountIds, grandParentAccountIds, detailId } = accountListBody(
      level,
      EMPTY_FILTERS,
      selection,
    );
    return { accountIds, parentAccountIds, grandParentAccountIds, detailId };
  };
  // Level 1 is narrowed by the parent of the selected ledger, not by the selected group: the
  // number 1 comes back as the text '1'.
  expect(scope(1)).toEqual({ accountIds: ['1'], detailId: 'd' });
  expect(scope(2)).toEqual({ parentAccountIds: ['1'], accountIds: ['k'], detailId: 'd' });
  // The party's accounts travel in one id, 'm,n', which accountListBody splits at the comma into
  // two.
  expect(scope(3)).toEqual({
    parentAccountIds: ['k'],
    grandParentAccountIds: ['1'],
    accountIds: ['m', 'n'],
    detailId: 'd',
  });
  expect(detailListBody(EMPTY_FILTERS, selection)).toMatchObject({
    level: 4,
    accountIds: ['m'],
    parentAccountIds: ['m'],
    showAll: false,
  });
  expect(documentScopeOf(selection)).toEqual({ accountId: 'm', fromLevel: 3 });
  // The party has an id too, but just the levels 3, 2 and 1 are looked through for an account, so
  // the level 4 comes without accountId.
  expect(documentScopeOf({ ...EMPTY_SELECTION, 4: selection[4] })).toEqual({ fromLevel: 4 });
});

test('nothing that is missing is sent, not even as an empty place in a list', () => {
  expect(accountListBody(1, EMPTY_FILTERS, EMPTY_SELECTION)).toEqual({
    isActive: true,
    withUnBalanced: false,
    isBalanced: true,
    level: 1,
    hasTurnover: true,
  });
  const withoutParent = { ...EMPTY_SELECTION, 2: accountSelectionOf({ accountId: 'k' }) };
  // Needed besides toEqual, which would accept a key holding undefined; this one fails if the key
  // is there at all.
  expect(accountListBody(1, EMPTY_FILTERS, withoutParent)).not.toHaveProperty('accountIds');
});

test('the range of days and numbers is sent under every name that the service reads', () => {
  const filters = {
    fromDate: '2026-03-01',
    toDate: '2026-03-20',
    fromCode: 3,
    toCode: 9,
    withUnBalanced: true,
  };
  // The false values must survive: withoutEmpty drops undefined and empty texts, not everything
  // falsy. With no selection, fromLevel falls back to 1.
  expect(documentDetailBody(filters, EMPTY_SELECTION, 1405)).toEqual({
    isActive: true,
    withUnBalanced: true,
    isBalanced: false,
    fromDate: '2026-03-01T00:00:00',
    toDate: '2026-03-20T00:00:00',
    fromCode: 3,
    toCode: 9,
    fromNumber: 3,
    toNumber: 9,
    level: 5,
    fiscalYearId: 1405,
    fromLevel: 1,
    mergeRows: false,
  });
  expect(activeFilterCount(filters)).toBe(5);
  expect(filtersSummary({ fromCode: 12, withUnBalanced: true })).toBe('از شماره: ۱۲ · همراه با اسناد ناتراز');
  expect(filtersSummary(EMPTY_FILTERS)).toBe('بدون فیلتر');
});

// Zero is no document number, signs between digits are skipped, and 9007199254740992 is one more
// than the largest integer that a number holds safely.
test.each([
  ['۱۲۳', 123],
  ['12-34', 1234],
  ['0', undefined],
  ['سند', undefined],
  ['9007199254740992', undefined],
])('the document number %s is read as %s', (text, number) => expect(parseDocumentNumber(text)).toBe(number));

test('a party is searched by code when only digits are typed, else by name', () => {
  const text = { filterType: 'text', type: 'contains' };
  expect(detailFilterModel(' ۱۲ ', null)).toEqual({ detailCode: { ...text, filter: '12' } });
  // A name goes out as typed, with its Arabic letter and Persian digit; a code alone gets Latin
  // digits.
  expect(detailFilterModel('علي ۲', 'Vendor')).toEqual({
    detailName: { ...text, filter: 'علي ۲' },
    recordType: { filterType: 'set', values: ['Vendor'] },
  });
  expect(detailFilterModel(' ', null)).toEqual({});
  // Just a plain value under the key 'filter' becomes text. The number under 'type' stays, null
  // stays, and an object under 'filter' is walked into instead.
  expect(stringifyFilterValues({ a: [{ filter: 12, type: 1 }], filter: { filter: null } })).toEqual({
    a: [{ filter: '12', type: 1 }],
    filter: { filter: null },
  });
});

// Brackets and a minus on either side make an amount negative; what cannot be read counts as 0, so
// sums and sorting go on.
test.each([
  ['(4,000,000)', -4_000_000],
  ['۴,۰۰۰-', -4000],
  ['-12.5', -12.5],
  ['—', 0],
  ['1.2.3', 0],
  [null, 0],
])('the amount %s is %s', (text, value) => expect(amountValueOf(text)).toBe(value));

test('accounts are found by code and name as one piece, and sorted stably', () => {
  const rows = [
    { accountCode: '10', accountName: 'بانک ملی', debitStr: '5' },
    { accountCode: '۲', accountName: 'صندوق', debitStr: '1,000' },
    { accountCode: 1, accountName: 'اسناد', debitStr: '5' },
  ];
  const codes = (search: string, sort: Parameters<typeof arrangeAccounts>[2]) =>
    arrangeAccounts(rows, search, sort).map(({ accountCode }) => accountCode);
  // Codes compare as numbers across scripts, 1 before ۲ before 10; as texts, 10 would come before
  // ۲.
  expect(codes('', 'code')).toEqual([1, '۲', '10']);
  expect(codes('', 'name')).toEqual([1, '10', '۲']);
  // The largest debit leads. The two rows with 5 keep the order they came in, '10' before 1.
  expect(codes('', 'debit')).toEqual(['۲', '10', 1]);
  expect(codes('۱۰ بانك', 'code')).toEqual(['10']);
  expect(codes('بانک 10', 'code')).toEqual([]);
});

test.each([
  ['recordType', {}, 'سایر'],
  ['recordType', { recordType: 'Broker' }, 'Broker'],
  ['isActive', { isActive: 'true' }, 'فعال'],
  ['isActive', {}, 'غیرفعال'],
  [
    'detailName',
    { recordType: 'CustomerLegal', detailName: 'فروشگاه 2', city: '', province: 'یزد' },
    'فروشگاه 2 | یزد',
  ],
  ['detailName', { recordType: 'Vendor', detailName: ' ' }, '—'],
  ['debitStr', { debitStr: '(1,200)' }, '(۱,۲۰۰)'],
  ['debitStr', { debitStr: '' }, '—'],
  ['regDate', { regDate: '2026-03-21T00:00:00' }, '۱۴۰۵/۰۱/۰۱'],
  ['note', { note: 'فاکتور 12' }, 'فاکتور ۱۲'],
])('the cell %s of %j', (field, row, text) => expect(cellText(row, column(field))).toBe(text));

// The key named undefined is a trap: a column without a sum of its own must not look one up under
// that name and show 1. An empty sum is left out as well.
test('totals are the sums that the server gives, and no others', () => {
  const columns = ['debitStr', 'creditStr', 'runningBalance_ScopedStr', 'accountName'].map((field) =>
    column(field, field),
  );
  expect(totalsOf({ sumDebitStr: '7', sumCreditStr: '', undefined: 1 }, columns)).toEqual([
    { field: 'debitStr', label: 'جمع debitStr', value: '7' },
  ]);
  expect(totalsOf(null, columns)).toEqual([]);
});

test('the summary leaves out the columns that the server marks, whole groups too', () => {
  const meta = [
    { field: 'rowNumber' },
    { field: 'accountName' },
    { field: 'debitStr', headerName: 'بدهکار' },
    { headerName: 'والد', inSummary: false, children: [{ field: 'parentAccountName', headerName: 'نام' }] },
  ];
  // The row number is dropped in both displays, and accountName because it is passed as left out.
  // A column without a mark counts as part of the summary.
  const fields = (isFull: boolean) => cardColumnsOf(meta, isFull, ['accountName']).map(({ field }) => field);
  expect(fields(false)).toEqual(['debitStr']);
  expect(fields(true)).toEqual(['debitStr', 'parentAccountName']);
});

// The depth counts equal leading fields: a new accountCode gives 10, a full repeat 11, and a new
// regDate 2, although the accountCode after it is the same. Lines without a documentId repeat
// nothing, even when they are alike.
test('a line repeats of the line before only what leads up to the first difference', () => {
  const line = { documentId: 'a', tempRegNumberStr: '1', accountCode: '11' };
  expect(
    repeatedDepthsOf([
      line,
      { ...line, accountCode: '12' },
      { ...line, accountCode: '12' },
      { ...line, regDate: 'x', accountCode: '12' },
      { ...line, documentId: 'b' },
      { tempRegNumberStr: '1' },
      { tempRegNumberStr: '1' },
    ]),
  ).toEqual([0, 10, 11, 2, 0, 0, 0]);
});
