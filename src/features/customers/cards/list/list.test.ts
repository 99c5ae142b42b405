/*
 * Checks the plain functions behind the list without rendering or network: how a request is built,
 * how paging goes on, how replies are parsed and how values, headers and names are put into words.
 * The expected texts are what users read, with Persian digits and dates.
 */
import { parseCustomerCardPage, parseFilterOptions, parseSummary } from './api';
import type { CustomerCardFilters, CustomerCardPage } from './records';
import { activePanelFilterCount, buildCustomerCardRequest, EMPTY_FILTERS, nextStartRowOf } from './request';
import { displayValueOf, nameWithCity, summaryCardsOf, valueLeavesOf, valueLookOf } from './rules';

/**
 * Starts from the parse of an empty reply, so the other fields have their empty values. The rows
 * are blank, as paging looks only at how many there are.
 */
const page = (rowCount: number, totalRows: number): CustomerCardPage => ({
  ...parseCustomerCardPage({}),
  rows: Array.from({ length: rowCount }, () => ({})),
  totalRows,
});

test('a request holds only the filters that are set', () => {
  // Starting at 20, the request ends at 40, so a page holds 20 rows. Unset filters and search
  // leave no key behind, not even an empty one.
  const request = buildCustomerCardRequest({ ...EMPTY_FILTERS, search: null }, 20);
  expect(Object.keys(request)).toEqual(['agGridRequest']);
  expect(request.agGridRequest).toMatchObject({ startRow: 20, endRow: 40 });
  expect(
    buildCustomerCardRequest({ ...EMPTY_FILTERS, fromDate: '2026-10-14', search: 'بهار' }, 0),
  ).toMatchObject({ searchText: 'بهار', filters: { fromDate: '2026-10-14' } });
});

// Counts groups, not values: both dates make one, and so do the two party types c and d.
test.each<[Partial<CustomerCardFilters>, number]>([
  [{}, 0],
  [{ toDate: '2026-10-14' }, 1],
  [{ fromDate: '2026-10-01', toDate: '2026-10-14', balanceStatus: 'debtor' }, 2],
  [{ locationId: 'a', customerGroupIds: ['b'], partyTypeIds: ['c', 'd'] }, 3],
])('filters %j make %i groups', (filters, count) => {
  expect(activePanelFilterCount({ ...EMPTY_FILTERS, ...filters })).toBe(count);
});

// Two pages of 20 out of 45 go on at 40, and 45 rows end the list. An empty page ends it too,
// although only 20 of 45 have come; otherwise the same start row would be asked for again and
// again.
test('pages go on from the rows that have come, until the last page says that it is all', () => {
  const pages = [page(20, 45), page(20, 45)];
  expect(nextStartRowOf(pages[1]!, pages)).toBe(40);
  expect(nextStartRowOf(page(5, 45), [...pages, page(5, 45)])).toBeUndefined();
  expect(nextStartRowOf(page(0, 45), [page(20, 45), page(0, 45)])).toBeUndefined();
});

test('what a reply lacks is empty, and what it says of unknown filters counts for nothing', () => {
  expect(parseCustomerCardPage(null)).toEqual({
    rows: [],
    meta: [],
    totalRows: 0,
    summary: null,
    filterOptions: null,
  });
  expect(parseFilterOptions({ supported: ['colour'] })).toBeNull();
  expect(parseFilterOptions({ supported: ['colour', 'balanceStatus'] })).toEqual({
    supported: ['balanceStatus'],
    locations: [],
    customerGroups: [],
    partyTypes: [],
  });
  expect(parseSummary({ counterpartyCount: '3' })).toBeNull();
  const summary = parseSummary({ counterpartyCount: 3, debtorTotalStr: '1,250', netBalanceStr: '' });
  expect(summary).toMatchObject({ debtorTotalStr: '1,250', netBalanceStr: '0' });
  // The tiles come in the order count, debtor, creditor, active credit, net. The two absent
  // amounts and the empty one all read as zero.
  expect(summaryCardsOf(summary!).map(({ value }) => value)).toEqual(['۳', '۱٬۲۵۰', '۰', '۰', '۰']);
});

// Only the nearest group gives its name: the outer H does not appear in the headers. The column
// detailName yields no value column.
test('value columns are named after the group that they lie in', () => {
  const group = {
    headerName: 'G',
    children: [
      { field: 'remDebitStr', headerName: 'D' },
      { field: 'remCreditStr', headerName: 'C' },
    ],
  };
  expect(valueLeavesOf([{ field: 'detailName' }, { headerName: 'H', children: [group] }])).toEqual([
    { field: 'remDebitStr', header: 'G · D' },
    { field: 'remCreditStr', header: 'G · C' },
  ]);
});

// A text twin ending in Str wins over the number and is trimmed; a blank one falls back to the
// number. Amounts get thousands separators, but a count of days does not: 1234 days stay
// ungrouped. False is a value with its own word, while empty and absent show the dash.
test.each([
  [{ maxOverdueDays: 1234 }, 'maxOverdueDays', '۱۲۳۴'],
  [{ maxOverdueDays: 12, maxOverdueDaysStr: ' 12 روز ' }, 'maxOverdueDays', '۱۲ روز'],
  [{ maxOverdueDays: 12, maxOverdueDaysStr: ' ' }, 'maxOverdueDays', '۱۲'],
  [{ debitStr: 1234 }, 'debitStr', '۱٬۲۳۴'],
  [{ isActive: false }, 'isActive', 'خیر'],
  [{ day: '2026-10-14T00:00:00' }, 'day', '۱۴۰۵/۰۷/۲۲'],
  [{ day: '' }, 'day', '—'],
  [{}, 'day', '—'],
])('%j shows %s as %s', (row, field, text) => {
  expect(displayValueOf(row, field)).toBe(text);
});

// The words for creditor and debtor decide even behind a group name that speaks of a balance; a
// header without any known word is neutral.
test.each([
  ['مانده · بستانکار', 'success'],
  ['مانده · بدهکار', 'danger'],
  ['مانده اعتبار', 'info'],
  ['بیشترین تأخیر', 'accent'],
  ['بستانکار', 'success'],
  ['کد', 'neutral'],
])('the column %s has the tone %s', (header, tone) => {
  expect(valueLookOf(header).tone).toBe(tone);
});

// A city of mere spaces counts as none. The empty result matters to the row card, which replaces
// it with its sign for a missing value.
test('a counterparty is named with its city, when it has one', () => {
  expect(nameWithCity({ detailName: 'بهار', city: ' ری ' })).toBe('بهار | ری');
  expect(nameWithCity({ city: ' ' })).toBe('');
});
