/*
 * Pins down the pure rules for discrepancies and for their follow-up report: how quantities are
 * written, when a whole discrepancy may be decided, how a status text is read, and what a filter
 * request carries. Each test calls the functions directly with small literals, so nothing is
 * rendered or fetched. Expected texts are compared in Persian, digits included, and a change of
 * wording in the rules shows up here.
 */
import {
  EMPTY_FOLLOW_UP_FILTERS,
  followUpFilterCount,
  followUpRequestOf,
  nextFollowUpPage,
} from './followUp/rules';
import type { ActionedLine } from './records';
import {
  canFinalize,
  DECISION_TEXTS,
  finalizeAllowed,
  formatQty,
  OTHER_REASON,
  outcomeIn,
  reasonErrors,
} from './rules';

// Fractions stop at three decimals, and a plus appears only for a signed value above zero. The
// minus of -2 belongs to the number itself, and a signed 0 stays bare.
test.each([
  [undefined, false, '—'],
  [1234567.891, false, '۱٬۲۳۴٬۵۶۷٫۸۹۱'],
  [0.12345, false, '۰٫۱۲۳'],
  [-2, true, '-۲'],
  [3, true, '+۳'],
  [0, true, '۰'],
  [3, false, '۳'],
])('the quantity %p is shown (signed: %p) as %p', (qty, signed, text) => {
  expect(formatQty(qty, signed)).toBe(text);
});

/**
 * Fills only the two fields that matter here, hence the cast: `lines(true, false)` gives line "0"
 * decided and line "1" waiting.
 */
const lines = (...actioned: boolean[]) =>
  actioned.map((isActioned, n) => ({ discrepancyDetailId: `${n}`, isActioned }) as ActionedLine);

test('a whole discrepancy is decided after all of its lines', () => {
  expect(canFinalize({ detailCount: 0, pendingDetailCount: 0 })).toBe(false);
  expect(canFinalize({ detailCount: 3, pendingDetailCount: 0 })).toBe(true);
  expect(canFinalize({ detailCount: 3, pendingDetailCount: 1 })).toBe(false);
  // Two decided lines out of three prove nothing about the third, so the server's count of one
  // pending line still holds.
  expect(canFinalize({ detailCount: 3, pendingDetailCount: 1 }, lines(true, true))).toBe(false);
  // Here the lines cover the whole count, and they outweigh a pending count that lags behind.
  expect(canFinalize({ detailCount: 2, pendingDetailCount: 2 }, lines(true, true))).toBe(true);
  expect(finalizeAllowed(undefined, [])).toBe(false);
  expect(finalizeAllowed(undefined, lines(true, false))).toBe(false);
  expect(finalizeAllowed(undefined, lines(true))).toBe(true);
});

test('a reason is needed, and for another one its description', () => {
  expect(Object.keys(reasonErrors('', ''))).toEqual(['reason']);
  expect(Object.keys(reasonErrors(OTHER_REASON, ' '))).toEqual(['description']);
  expect(reasonErrors(OTHER_REASON, 'شکسته')).toEqual({});
});

// The first status mentions approval, but not at its start. The second is a negation, and the last
// lacks the word that marks a finished act.
test.each([
  ['در انتظار تایید', null],
  ['تایید نشده', null],
  [undefined, null],
  ['تأیید نهایی شده', 'تایید شده'],
  ['رد شده', 'رد شده'],
  ['حل شده', 'حل شده'],
  ['تایید انبار', null],
])('the status %p tells of the decision %p', (status, outcome) => {
  expect(outcomeIn(status)).toBe(outcome);
});

test('the approval tells what it brings about, however the kind is written', () => {
  const { message } = DECISION_TEXTS.approveMaster;
  const kind = 'd8e9f0a1-b2c3-4567-89ab-cdef01234567';
  expect(message({ label: '', discrepancyKind: kind.toUpperCase() })).toContain('سند اصلاحی حساب مشتری');
  expect(message({ label: '' })).toContain('پس از تایید، اصلاحات لازم ثبت می‌شود. این عملیات');
});

test('a whole discrepancy is told from the others of its kind by its date', () => {
  const decision = { label: 'کسری', insertDate: '2026-03-21T10:05:00' };
  for (const kind of ['approveMaster', 'rejectMaster'] as const) {
    expect(DECISION_TEXTS[kind].message(decision)).toMatch('مغایرت «کسری» ثبت‌شده در ۱۴۰۵/۰۱/۰۱، ۱۰:۰۵ به‌طور');
  }
});

test('the follow-up is asked for what was chosen, and nothing else', () => {
  const filters = { ...EMPTY_FOLLOW_UP_FILTERS, discrepancyNo: ' ۱٬۲۳', requisitionNo: '12a' };
  // The round trip through JSON drops keys that are undefined, as sending the request would, so
  // `toEqual` sees what really goes out.
  const request = (changes: Partial<typeof filters>) =>
    JSON.parse(JSON.stringify(followUpRequestOf({ ...filters, ...changes }, 2)));
  expect(request({})).toEqual({ discrepancyNo: 123, page: 2, pageSize: 50 });
  expect(request({ discrepancyNo: '', document: 'without' })).toEqual({
    hasDocument: false,
    page: 2,
    pageSize: 50,
  });
  // The number counts, while "12a" is no number: it is neither sent nor counted. Below, the two
  // days count as one filter, which makes 2.
  expect(followUpFilterCount(filters)).toBe(1);
  expect(followUpFilterCount({ ...filters, fromDay: '2026-01-01', toDay: '2026-01-02' })).toBe(2);
  expect(followUpFilterCount(EMPTY_FOLLOW_UP_FILTERS)).toBe(0);
});

test('the report ends with its last row, also where the server tells no page size', () => {
  const page = { rows: [], byStatus: [], pageSize: 0, totalCount: 120 };
  // With 50 rows a page, 120 rows need three pages: 100 are covered after page 2, and page 3 is
  // the last.
  expect([1, 2, 3].map((number) => nextFollowUpPage({ ...page, page: number }))).toEqual([2, 3, undefined]);
});
