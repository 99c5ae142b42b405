/*
 * Checks the pure rules of addresses and paging without a screen or server. The tables fix how an
 * address is read and written, when a save is refused, when another page follows, and what a
 * filtered question sends.
 */
import { nextPageOf, pageRequest, questionOf, type StoredItemPage } from './list';
import {
  checkSave,
  filledSlots,
  formatLocation,
  LOCATION_INVALID,
  LOCATION_REQUIRED,
  LOCATION_UNCHANGED,
  parseLocation,
} from './location';

// Covers an empty piece between separators, outer spaces, extra parts that must survive, and null,
// which has no filled slot and is written as empty text.
test.each([
  ['A-1-2|B--5', 2, 'A-1-2|B--5'],
  ['A-1-2||B', 2, 'A-1-2|B--'],
  [' A -1', 1, 'A-1-'],
  ['A-1-2-9-x', 1, 'A-1-2-9-x'],
  [null, 0, ''],
])('the address %j has %i places and is written %j', (text, count, written) => {
  expect(filledSlots(text)).toHaveLength(count);
  expect(formatLocation(parseLocation(text))).toBe(written);
});

// One case for each outcome: a forbidden character, nothing filled in, the same address but for
// spaces, and a real change that keeps the rest "-9".
test.each([
  [{ row: '-' }, null, { problem: LOCATION_INVALID }],
  [{}, 'A-1-2', { problem: LOCATION_REQUIRED }],
  [{ row: 'A', column: '1', cell: ' 2' }, ' A-1-2 ', { problem: LOCATION_UNCHANGED }],
  [{ row: 'A', column: '1', cell: '3', rest: '-9' }, 'A-1-2-9', { address: 'A-1-3-9' }],
])('a slot %j in place of %j', (fields, stored, result) => {
  // Blank parts first, so that each case names only the fields it is about.
  const slot = { key: 'k', row: '', column: '', cell: '', rest: '', ...fields };
  expect(checkSave([slot], stored)).toEqual(result);
});

test('another order of the same places is a change', () => {
  expect(checkSave(parseLocation('B-1-1|A-1-1'), 'A-1-1|B-1-1')).toEqual({ address: 'B-1-1|A-1-1' });
});

test('a full page is followed by another until all rows were received, kept or not', () => {
  // The rows are left empty on purpose: only the received count may decide.
  const page = (received: number, total: number | null): StoredItemPage => ({ rows: [], received, total });
  // In order: 20 of 45, 20 of 20, a full page with no known total, 40 of 40 over two pages, and a
  // short page of 19.
  expect(
    [[page(20, 45)], [page(20, 20)], [page(20, null)], [page(20, 40), page(20, 40)], [page(19, 45)]].map(
      nextPageOf,
    ),
  ).toEqual([2, undefined, 2, undefined, undefined]);
});

test('a search is sent as it was typed', () => {
  // The outer spaces go, but the Persian digits are sent as they are. Page 3 gives the range from
  // 40 to 60.
  const question = questionOf({ search: ' ۱۲۰ ', searchColumn: 'partNumber', status: 'unallocated' });
  expect(pageRequest(question, 3)).toMatchObject({
    startRow: 40,
    endRow: 60,
    filterModel: {
      partNumber: { filterType: 'text', type: 'contains', filter: '۱۲۰' },
      omsbiLocation: { filterType: 'text', type: 'blank' },
    },
  });
});
