/*
 * Checks the path from typed filters to the body of a debt request, and where the next page
 * begins. Typed fields go through advancedOf into a DebtFilters value, which debtListRequest turns
 * into grid filters for one variant. The paging cases need only row counts, so their rows are
 * empty objects.
 */
import { activeAdvancedCount, advancedOf, agingBucketOf, EMPTY_DRAFT, flagOf, numberOf } from './filters';
import type { DebtFilterInput, DebtFilters, DebtPage } from './records';
import { debtListRequest, nextStartRowOf } from './request';

/**
 * Typed fields overlay an empty draft, so a test names just what it fills in; the second argument
 * replaces whole top-level filters.
 */
const filtersOf = (typed: Partial<DebtFilterInput>, more: Partial<DebtFilters> = {}): DebtFilters => ({
  search: null,
  flag: null,
  agingBucket: null,
  advanced: advancedOf({ ...EMPTY_DRAFT, ...typed }),
  ...more,
});

// Persian digits, grouping marks, a direction mark and a slash as decimal point are read. Number()
// alone would turn '0x10' into 16, '1e3' into 1000 and ' ' into 0, so these rows pin that they
// give null.
test.each([
  ['۲ ۰۱۰', 2010],
  ['٥٬٠٠٠،٠٠٠', 5_000_000],
  ['\u200e-3', -3],
  ['12٫5', 12.5],
  ['۱٬۲۰۰/۵', 1200.5],
  ['20a', null],
  ['0x10', null],
  ['1e3', null],
  ['1.2.3', null],
  [' ', null],
])('reads the typed number "%s" as %s', (text, number) => expect(numberOf(text)).toBe(number));

test.each(['all', '7', '-1', '1.5', ''])('"%s" is no bucket', (choice) =>
  expect(agingBucketOf(choice)).toBeNull(),
);

test('an unfiltered list asks for the open debts of its variant alone', () => {
  const unfiltered = filtersOf({}, { search: '  ' });
  const body = debtListRequest(unfiltered, 0);
  expect(body).toMatchObject({
    agGridRequest: { startRow: 0, endRow: 20, sortModel: [], filterModel: {} },
    isSeller: true,
    isReceipt: false,
    onlyOpen: true,
    detailId: null,
    agingBucket: null,
    searchText: null,
  });
  // A start row of 20 ends at 40, one page further on.
  const ofBuyer = debtListRequest(unfiltered, 20, 'buyer');
  expect(ofBuyer).toMatchObject({ isSeller: false, agGridRequest: { startRow: 20, endRow: 40 } });
  // toMatchObject ignores extra keys, so the missing isReceipt needs its own check.
  expect(ofBuyer).not.toHaveProperty('isReceipt');
});

test('filters go out by column, and a variant sends only those that it offers', () => {
  // Months count from 0 in Date, so month 10 is November and dueTo goes out as 2026-11-02, up to
  // the last second of that day.
  const filters = filtersOf(
    {
      buyerDetailCode: '۲۰۱۰',
      description: ' ۴۴۱۲ ',
      salesInvoiceNo: ' ۸۸ ',
      amountFrom: '5,000,000',
      overdueFrom: '30',
      overdueTo: '10',
      dueTo: new Date(2026, 10, 2),
    },
    { flag: flagOf('today'), agingBucket: agingBucketOf('3') },
  );
  const { agGridRequest, agingBucket } = debtListRequest(filters, 0);
  // The invoice number arrives with Latin digits, while the description keeps the Persian ones as
  // typed; both are trimmed.
  expect(agGridRequest.filterModel).toEqual({
    flag: { filterType: 'set', values: ['0'] },
    buyerDetailCode: { filterType: 'number', type: 'equals', filter: 2010 },
    description: { filterType: 'text', type: 'contains', filter: '۴۴۱۲' },
    salesInvoiceNo: { filterType: 'text', type: 'contains', filter: '88' },
    amountStr: { filterType: 'number', type: 'greaterThanOrEqual', filter: 5_000_000 },
    overdueDays: { filterType: 'number', type: 'inRange', filter: 30, filterTo: 10 },
    paymentDate: { filterType: 'date', type: 'lessThanOrEqual', filter: '2026-11-02T23:59:59' },
  });
  expect(agingBucket).toBe(3);
  // Seven fields are filled in but six filters count, because overdueFrom and overdueTo make one
  // range.
  expect(activeAdvancedCount(filters.advanced)).toBe(6);
  // The buyer variant drops the code, the invoice number and the amount. The flag stays, since it
  // isn't among the advanced filters that a variant can withhold.
  expect(Object.keys(debtListRequest(filters, 0, 'buyer').agGridRequest.filterModel)).toEqual([
    'flag',
    'description',
    'overdueDays',
    'paymentDate',
  ]);
});

test.each([
  [[20], 45, 20],
  [[20, 15], 45, 35],
  [[20, 20, 5], 45, undefined],
  [[20, 20, 0], 50, undefined],
])('after pages of %j of %i rows the next one begins at %s', (lengths, totalRows, start) => {
  const pages: DebtPage[] = lengths.map((length) => ({ rows: Array(length).fill({}), totalRows }));
  expect(nextStartRowOf(pages.at(-1) as DebtPage, pages)).toBe(start);
});
