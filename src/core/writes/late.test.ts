import { ApiError } from '../http/envelope';
import { sessionStore } from '../session/session';
import { setFailureTeller } from './failures';
import { change, creation, removal, step } from './kinds';
import { LATE_MS } from './late';
import { whenKnown } from './write';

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
  for (const act of onTheWay.splice(0)) act();
}

type LineEdit = { line: string; seen: Qty; typed: Qty };
const lineOf = ({ line }: { line: string }) => ['basket', 'b', 'line', line];
const qtyOf = (qty: number) => ({ qty });
const field = change<LineEdit, Qty, Qty, void>({
  record: lineOf,
  read: async ({ line }) => (line in held.lines ? qtyOf(held.lines[line] ?? 0) : null),
  valuesOf: (row) => row,
  names: { qty: 'تعداد' },
  isOneField: true,
  send: ({ qty }, { line }) => send(() => Object.assign(held.lines, { [line]: qty })),
});
const remove = removal<{ line: string }, true, void>({
  record: lineOf,
  read: async ({ line }) => (line in held.lines ? true : null),
  send: ({ line }) => send(() => void delete held.lines[line]),
});
const order = step<void, typeof held, void>({
  record: () => ['basket', 'b'],
  read: async () => held,
  isDone: ({ isSent }) => isSent,
  isSeen: () => true,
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
  await jest.advanceTimersByTimeAsync(LATE_MS);
  jest.useRealTimers();
});

const pads = (seen: number, typed: number) => field({ line: 'pad', seen: qtyOf(seen), typed: qtyOf(typed) });
const outcomeOf = async (write: Promise<unknown>) => {
  const outcome: { isOver?: boolean; error?: unknown } = {};
  write.then(
    () => Object.assign(outcome, { isOver: true }),
    (error) => Object.assign(outcome, { isOver: true, error }),
  );
  await jest.advanceTimersByTimeAsync(10);
  return outcome;
};

test.each([
  ['arrives', true],
  ['is lost', false],
])(
  'a quantity typed after one that took too long is written after it, when that one %s',
  async (_, arrives) => {
    const first = await outcomeOf(pads(1, 60));
    const known = jest.fn();
    whenKnown(first.error)?.then(known);
    isSlow = false;
    const second = await outcomeOf(pads(1, 8));
    const other = await outcomeOf(field({ line: 'filter', seen: qtyOf(1), typed: qtyOf(3) }));
    expect([second, other, known.mock.calls.length]).toEqual([{}, { isOver: true }, 0]);
    expect(held.lines).toEqual({ pad: 1, filter: 3 });

    if (arrives) arrive();
    await jest.advanceTimersByTimeAsync(arrives ? 6_000 : LATE_MS);
    expect(second).toEqual({ isOver: true });
    expect(known).toHaveBeenCalled();
    expect(held.lines.pad).toBe(8);
  },
);

test('a deletion that took too long removes nothing that was given another quantity since', async () => {
  expect((await outcomeOf(remove({ line: 'pad' }))).error).toBeDefined();
  isSlow = false;
  const typed = await outcomeOf(pads(1, 8));
  expect(typed).toEqual({});
  arrive();
  await jest.advanceTimersByTimeAsync(6_000);
  expect(typed.error).toMatchObject({ kind: 'business' });
  expect(held.lines).toEqual({ filter: 1 });
});

test('an order waits for each of its lines', async () => {
  await outcomeOf(pads(1, 60));
  isSlow = false;
  expect((await outcomeOf(order())).error).toMatchObject({ kind: 'timeout' });
  expect(held.isSent).toBe(false);
  arrive();
  expect(await outcomeOf(order())).toEqual({ isOver: true });
  expect(held).toMatchObject({ isSent: true, lines: { pad: 60 } });
});

test('a form waits for its last try, though an earlier one has arrived', async () => {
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

test('what still waits when the session ends is told as not stored', async () => {
  const tell = jest.fn();
  setFailureTeller(tell);
  await outcomeOf(pads(1, 60));
  isSlow = false;
  const waiting = await outcomeOf(pads(1, 8));
  tell.mockClear();
  sessionStore.set({ status: 'signedOut' });
  await jest.advanceTimersByTimeAsync(6_000);
  expect(tell).toHaveBeenCalledWith(waiting.error);
  expect(held.lines.pad).toBe(1);
});
