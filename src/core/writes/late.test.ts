/*
 * Runs writes against a fake service that can time out first and carry the write out afterwards,
 * to check when such a late try holds back the next write. While `isSlow` is set, `send` queues
 * its act and throws; `arrive` then carries out the queue. Each test lets a try time out, clears
 * `isSlow`, and tells from the outcome of the next write whether the earlier try still counts.
 */
import { ApiError } from '../http/envelope';
import { setFailureTeller } from './failures';
import { change, creation, removal, step } from './kinds';
import { LATE_MS } from './late';

type Qty = { qty: number };
let held: { lines: Record<string, number>; isSent: boolean };
/** What the service is still busy with. */
let onTheWay: (() => unknown)[];
let isSlow: boolean;

async function send(act: () => unknown) {
  if (!isSlow) return void act();
  onTheWay.push(act);
  throw new ApiError('timeout', 'late');
}
function arrive() {
  // `splice(0)` empties the queue before the acts run, so a second `arrive` doesn't carry out the
  // same try again.
  for (const act of onTheWay.splice(0)) act();
}

type LineEdit = { line: string; seen: Qty; typed: Qty };
const lineOf = ({ line }: { line: string }) => ['basket', 'b', 'line', line];
const qtyOf = (qty: number) => ({ qty });
const qty = change<LineEdit, Qty, Qty, void>({
  record: (edit) => [...lineOf(edit), 'qty'],
  // A line that is gone reads as null, not as quantity 0.
  read: async ({ line }) => (line in held.lines ? qtyOf(held.lines[line] ?? 0) : null),
  valuesOf: (row) => row,
  names: { qty: 'تعداد' },
  send: ({ qty }, { line }) => send(() => Object.assign(held.lines, { [line]: qty })),
});
const order = step<void, typeof held, void>({
  record: () => ['basket', 'b'],
  read: async () => held,
  isDone: ({ isSent }) => isSent,
  canStart: () => true,
  send: () => send(() => Object.assign(held, { isSent: true })),
});

beforeEach(() => {
  jest.useFakeTimers();
  setFailureTeller(() => {});
  held = { lines: { pad: 1, filter: 1 }, isSent: false };
  onTheWay = [];
  isSlow = true;
});
afterEach(async () => {
  // Late tries are kept in a set that outlives a test. Waiting out `LATE_MS` while the timers are
  // still faked expires them; else one left open could stop the next test's write to basket `b`.
  await jest.advanceTimersByTimeAsync(LATE_MS);
  jest.useRealTimers();
});

const pads = (seen: number, typed: number) => qty({ line: 'pad', seen: qtyOf(seen), typed: qtyOf(typed) });
const outcomeOf = async (write: Promise<unknown>) => {
  const outcome: { isOver?: boolean; error?: unknown } = {};
  // Not awaited, so a write that never settles gives an empty outcome instead of hanging the test.
  write.then(
    () => Object.assign(outcome, { isOver: true }),
    (error) => Object.assign(outcome, { isOver: true, error }),
  );
  // Long enough for the promises to settle, but shorter than the 1 s before a late try is first
  // looked at by its timer.
  await jest.advanceTimersByTimeAsync(10);
  return outcome;
};

test('an order stops while one of its lines may still arrive', async () => {
  await outcomeOf(pads(1, 60));
  isSlow = false;
  // The order's record `['basket', 'b']` is the beginning of the line's record, so the open try
  // for 60 concerns it, though the service is quick again.
  expect((await outcomeOf(order())).error).toMatchObject({ kind: 'timeout' });
  expect(held.isSent).toBe(false);
  arrive();
  expect(await outcomeOf(order())).toEqual({ isOver: true });
  expect(held).toMatchObject({ isSent: true, lines: { pad: 60 } });
});

test("an order isn't stopped by what is on its way to a deleted line", async () => {
  const remove = removal<{ line: string }, number, void>({
    record: lineOf,
    read: async ({ line }) => held.lines[line],
    send: async ({ line }) => void delete held.lines[line],
  });
  await outcomeOf(qty({ line: 'filter', seen: qtyOf(1), typed: qtyOf(60) }));
  isSlow = false;
  expect(await outcomeOf(remove({ line: 'filter' }))).toEqual({ isOver: true });
  // `arrive` is never called here: the try for 60 is still queued when the order goes through.
  expect(await outcomeOf(order())).toEqual({ isOver: true });
});

test('a form is stopped by its last try, though an earlier one has arrived', async () => {
  let title = 'a';
  const rename = change<
    { seen: { title: string }; typed: { title: string } },
    { title: string },
    string,
    void
  >({
    record: () => ['title'],
    read: async () => title,
    valuesOf: (held) => ({ title: held }),
    names: { title: 'عنوان' },
    send: (values) =>
      send(() => {
        title = values.title;
      }),
  });
  const form = {};
  const to = (typed: string) => outcomeOf(rename({ seen: { title: 'a' }, typed: { title: typed } }, form));
  await to('b');
  arrive();
  await to('c');
  isSlow = false;
  // `b` has arrived, `c` hasn't: if `d` were sent now, `c` could overwrite it later.
  expect((await to('d')).error).toMatchObject({ kind: 'timeout' });
  arrive();
  expect(await to('d')).toEqual({ isOver: true });
  expect(title).toBe('d');
});

test('what a colleague adds meanwhile is not taken for a late try, which would then be made twice', async () => {
  const rows = ['theirs'];
  const add = creation<string, string, unknown>({
    record: () => ['rows'],
    read: async () => [...rows],
    idOf: (row) => row,
    isOf: (row, input) => row.startsWith(input),
    // The suffix is the number of rows at arrival: `mine 2` came after two others, and sending it
    // once more would add `mine 3`.
    send: (name) => send(() => rows.push(`${name} ${rows.length}`)),
  });
  const form = {};
  await outcomeOf(add('mine', form));
  isSlow = false;
  rows.push('theirs too');
  await outcomeOf(add('mine', form));
  expect((await outcomeOf(add('mine', form))).error).toMatchObject({ kind: 'timeout' });
  arrive();
  expect(await outcomeOf(add('mine', form))).toEqual({ isOver: true });
  expect(rows).toEqual(['theirs', 'theirs too', 'mine 2']);
});

test('whoever has seen in the list that a late try arrived adds another without being asked', async () => {
  const rows: string[] = [];
  const add = creation<string, string, unknown>({
    record: () => ['seen rows'],
    read: async () => [...rows],
    idOf: (row) => row,
    isOf: (row, input) => row.startsWith(input),
    send: (name) => send(() => rows.push(`${name} ${rows.length}`)),
  });
  await outcomeOf(add('mine', {}));
  arrive();
  isSlow = false;
  // Until the phone has found it.
  await jest.advanceTimersByTimeAsync(5_000);
  const openedAt = Date.now();
  // The look after 1 s has noted the arrival. `sawAt: 1` lies before it, so that list can't have
  // shown the row; `sawAt: openedAt` lies after it, and the second `mine` goes through.
  expect((await outcomeOf(add('mine', { openedAt, sawAt: 1 }))).error).toMatchObject({ kind: 'business' });
  expect(await outcomeOf(add('mine', { openedAt, sawAt: openedAt }))).toEqual({ isOver: true });
  expect(rows).toEqual(['mine 0', 'mine 1']);
});
