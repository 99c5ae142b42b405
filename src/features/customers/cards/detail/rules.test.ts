/*
 * Pins down the rules of the card: ranges, the joining of replies, amounts, delays, roles, the
 * ledger search and the views of open invoices. The functions are called directly with small
 * hand-made records, without rendering or network.
 */
import { mergeCustomerCard } from './api';
import { datesOf, dayOf, rangeOfDates, rangeProblemOf } from './range';
import type { CustomerCardLedgerRow, OpenInvoice } from './records';
import {
  filterLedgerRows,
  firstRoleOf,
  isZeroAmount,
  isZeroBalance,
  openInvoiceViews,
  overdueView,
  rialOf,
  showsAccountOf,
  statementRoleOptionsOf,
} from './rules';

const day = (text: string) => dayOf(text);

test.each([
  ['neither date', null, null, undefined, null],
  [
    'a start only',
    '2024-03-05',
    null,
    'هر دو تاریخ را وارد کنید؛ تا آن زمان سال مالی جاری نمایش داده می‌شود.',
    null,
  ],
  ['a reversed range', '2024-03-20', '2024-03-05', 'تاریخ پایان نباید پیش از شروع باشد.', null],
  ['a range', '2024-03-05', '2024-03-20', undefined, ['2024-03-05T00:00:00', '2024-03-20T00:00:00']],
  ['one day', '2024-03-05', '2024-03-05', undefined, ['2024-03-05T00:00:00', '2024-03-05T00:00:00']],
])('%s', (_, from, to, problem, sent) => {
  const dates = { fromDate: dayOf(from), toDate: dayOf(to) };
  expect(rangeProblemOf(dates)).toBe(problem);
  // A row without a sent pair expects two nulls, so half and reversed ranges are sent just like no
  // range at all.
  expect(rangeOfDates(dates)).toEqual({ fromDate: sent?.[0] ?? null, toDate: sent?.[1] ?? null });
});

test('ranges end with the day on which they are chosen', () => {
  // 14 October 2026, 18:00 local time; the expected dates are midnights, so the hour must drop
  // out.
  const today = new Date(2026, 9, 14, 18);
  // Thirty days with both ends counted: 16 in September and 14 in October.
  expect(datesOf('last30', today)).toEqual({ fromDate: day('2026-09-15'), toDate: day('2026-10-14') });
  // 23 September 2026 is the first of Mehr, so the month is that of the Persian calendar.
  expect(datesOf('thisMonth', today).fromDate).toEqual(day('2026-09-23'));
  expect(datesOf('fiscal', today)).toEqual({ fromDate: null, toDate: null });
});

test('the details win over the summary, and a part that neither has is empty', () => {
  const summary = {
    header: { city: 'ری' },
    credit: { creditLimit: '1' },
    counterparty: { overall: {}, roles: [] },
  };
  expect(mergeCustomerCard(undefined, undefined)).toBeUndefined();
  expect(mergeCustomerCard(summary, undefined)).toEqual({ ...summary, financial: {} });
  // The details bring only a header and an aging: the header replaces the summary's, credit and
  // counterparty stay, and financial is filled with an empty object.
  expect(mergeCustomerCard(summary, { header: { city: 'قم' }, aging: {} })).toEqual({
    ...summary,
    header: { city: 'قم' },
    financial: {},
    aging: {},
  });
});

// The second row shows that the number wins over the text and is rounded, the third that 0 is an
// amount and not a gap, and the last that a missing amount carries no unit.
test.each([
  ['1,250', undefined, '۱,۲۵۰ ریال'],
  ['1', 1250.6, '۱٬۲۵۱ ریال'],
  ['', 0, '۰ ریال'],
  [' ', null, '—'],
])('the amount %j with the number %j is %s', (text, number, shown) => {
  expect(rialOf(text, number)).toBe(shown);
});

// The last row has both a text and a number: the text is shown, while the tone still comes from
// the -1.
test.each([
  [null, undefined, '—', 'neutral'],
  [null, 0, 'سررسید نشده', 'success'],
  ['', 12, '۱۲ روز تأخیر', 'danger'],
  ['3 روز', -1, '۳ روز', 'success'],
])('the delay %j of %j days is "%s"', (text, days, shown, tone) => {
  expect(overdueView(text, days)).toEqual({ text: shown, tone });
});

test('zero is told from the digits, whatever separates them', () => {
  expect(['۰٬۰۰۰', '—', undefined].map((balance) => isZeroBalance({ balance }))).toEqual([true, true, true]);
  // The digits here are Arabic-Indic, a different set from the Persian ones above.
  expect(isZeroBalance({ balance: '٠٥' })).toBe(false);
  // Where text and number disagree, as in the last two calls, the number decides.
  expect([isZeroAmount('0,000', null), isZeroAmount('5', 0), isZeroAmount('0', 5)]).toEqual([
    true,
    true,
    false,
  ]);
});

test('a statement is offered for the active roles, or for the customer, and for all together', () => {
  // The only role is not visible, so the customer takes its place and the choice is never left
  // empty.
  expect(statementRoleOptionsOf([{ role: 2, isVisible: false }])).toEqual([
    { value: 1, label: 'مشتری' },
    { value: 0, label: 'همه' },
  ]);
  // A role without a description is labelled with its number.
  expect(statementRoleOptionsOf([{ role: 3, isVisible: true }]).map(({ label }) => label)).toEqual([
    '3',
    'همه',
  ]);
});

test('entries name their account where there are several', () => {
  // The blank code does not count as an account, and the repeated one counts once.
  const rows = [{ accountCodeStr: '1' }, { accountCodeStr: '' }, { accountCodeStr: '1' }];
  expect(showsAccountOf({ role: 3, rows })).toBe(false);
  expect(showsAccountOf({ role: 3, rows: [...rows, { accountCodeStr: '2' }] })).toBe(true);
  // With all roles together (role 0) the account is named even if the rows share one.
  expect(showsAccountOf({ role: 0, rows })).toBe(true);
});

test('the ledger is searched by its texts and its amounts', () => {
  const rows: CustomerCardLedgerRow[] = [
    { rowNumber: 1, debit: '۱۲٬۵۰۰', description: 'فروش كالا' },
    { rowNumber: 2, debitVal: 12500, documentNoStr: 'IN-7' },
    { rowNumber: 3, credit: '99' },
  ];
  const found = (query: string) => filterLedgerRows(rows, query).map(({ rowNumber }) => rowNumber);
  expect(found('  ')).toEqual([1, 2, 3]);
  // Row 1 is found by its Persian text and row 2 by its number alone.
  expect(found('12,500')).toEqual([1, 2]);
  // Both words must match, in either digit script and letter case; row 1 has the amount but not
  // the document number.
  expect(found('۱۲۵۰۰ in-۷')).toEqual([2]);
  // The query has the Persian kaf and the row the Arabic one, which must count as the same letter.
  expect(found('کالا')).toEqual([1]);
});

test('a cheque of its own has a title and a key, and the parts of an invoice show where there are several', () => {
  // The blank cheque state makes the description the subtitle, and the return of 0 gives no return
  // text.
  const item = {
    sourceId: 's',
    chequeStateDesc: ' ',
    description: 'چک 12',
    returnAmount: '0',
    returnAmountVal: 0,
  };
  // The second entry has neither id nor number, so its key comes from its index, 1. The item with
  // source s occurs in both entries.
  const invoices: OpenInvoice[] = [
    { orderHeaderId: 'o1', invoiceNoStr: 'IN-1', items: [item] },
    { items: [item, { ...item, sourceId: 't', returnAmountVal: 1500 }] },
  ];
  const [invoice, cheque] = openInvoiceViews(invoices);
  expect(invoice).toMatchObject({ key: 'o1', title: 'IN-۱', items: [] });
  expect(cheque).toMatchObject({
    key: 'standalone-1',
    title: 'چک مستقل',
    items: [
      { key: 'standalone-1-s', subtitle: 'چک ۱۲', returnText: undefined },
      { key: 'standalone-1-t', returnText: 'برگشت از فروش ۱٬۵۰۰ ریال' },
    ],
  });
});

// In the last row hasActivity is undefined, which must not count as a customer without entries.
test.each([
  ['the customer has entries', true, true, 1],
  ['only the supplier has', false, true, 2],
  ['nobody has', false, false, 1],
  ['nothing is said of the customer', undefined, true, 1],
])('where %s, the account of the right role is shown first', (_, customer, supplier, first) => {
  const roles = [
    { role: 1, isVisible: true, hasActivity: customer },
    { role: 2, isVisible: true, hasActivity: supplier },
  ];
  expect(firstRoleOf(roles)).toBe(first);
});
