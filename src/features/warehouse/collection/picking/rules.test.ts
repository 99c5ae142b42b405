import { allPicked, filterPickItems, type PickLine, parsePicked, pickProgress } from './rules';

const line = (id: string, fields: Partial<PickLine> = {}): PickLine => ({
  requisitionDetailId: id,
  ...fields,
});
const LINES = [line('a', { assignmentQty: 10, qty: 4 }), line('b', { assignmentQty: 2, qty: 2 })];

test.each([
  { name: 'no lines', lines: [], ticked: ['a'], mode: 'requested', expected: [0, 0, 0] },
  { name: 'requested units', lines: LINES, ticked: ['a', 'gone'], mode: 'requested', expected: [1, 10, 83] },
  { name: 'collected units', lines: LINES, ticked: ['a', 'b'], mode: 'collected', expected: [2, 6, 50] },
  {
    name: 'more collected than asked for',
    lines: [line('a', { assignmentQty: 1, qty: 9 })],
    ticked: ['a'],
    mode: 'collected',
    expected: [1, 9, 100],
  },
  {
    name: 'no units, not all ticked',
    lines: [line('a'), line('b', { qty: 0 })],
    ticked: ['a'],
    mode: 'requested',
    expected: [1, 0, 0],
  },
  {
    name: 'no units, all ticked',
    lines: [line('a')],
    ticked: ['a'],
    mode: 'requested',
    expected: [1, 0, 100],
  },
] as const)('progress of $name', ({ lines, ticked, mode, expected }) => {
  const { itemsDone, unitsDone, percent } = pickProgress(lines, new Set<string>(ticked), mode);
  expect([itemsDone, unitsDone, percent]).toEqual(expected);
});

test('all is picked once every line is ticked, and never where there is none', () => {
  expect(allPicked([], new Set())).toBe(false);
  expect(allPicked(LINES, new Set(['a']))).toBe(false);
  expect(allPicked(LINES, new Set(['b', 'a']))).toBe(true);
});

test('a search finds digits and letters however they are written', () => {
  const lines = [
    line('a', { partNumber: 'AB-12' }),
    line('b', { itemName: 'چراغ یدک' }),
    line('c', { omsbiLocation: '1-2-3' }),
  ];
  const found = (search: string, pendingOnly = false) =>
    filterPickItems(lines, search, pendingOnly, new Set(['a'])).map((each) => each.requisitionDetailId);
  expect(found(' ab-۱۲ ')).toEqual(['a']);
  expect(found('يدك')).toEqual(['b']);
  expect(found('', true)).toEqual(['b', 'c']);
  expect(found('12', true)).toEqual([]);
});

test('stored ticks come back for lines that are still there', () => {
  const restored = (stored: string | null) => [...parsePicked(stored, LINES)];
  expect(restored('["b", 7, "gone", "a"]')).toEqual(['b', 'a']);
  for (const stored of [null, '', '{"a":1}', 'a,b']) expect(restored(stored)).toEqual([]);
});
