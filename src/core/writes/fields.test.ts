/*
 * Runs saving fields against a service made of plain variables, on a fake clock that the helpers
 * move on. A test types into the field of the line `pad`, lets time pass, and compares what the
 * service holds with what the field shows. Each send takes the next entry of `fates`, which
 * decides how the try ends. `beforeEach` signs in and resets the variables; `afterEach` ends the
 * session, since fields are kept as long as it lasts.
 */
import { ApiError } from '../http/envelope';
import { api } from '../http/services';
import { sessionStore } from '../session/session';
import { setFailureTeller } from './failures';
import type { FieldKind } from './field';
import { fieldOf, finishTyping, removeWithFields, settleFields, writeField } from './fields';
import { LATE_MS } from './late';
import { pressBegins, pressEnds } from './press';

type Line = { line: string };
let held: Record<string, number>;
let sent: number[];
/** What befalls the next requests that write. */
let fates: ('slow' | 'late' | 'cut' | 'refused')[];
let isConnected: boolean;
let onTheWay: (() => void)[];

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));
const cut = () => new ApiError('network', 'قطع');

const QTY: FieldKind<Line, number, { qty: number }> = {
  record: ({ line }) => ['basket', 'b', 'item', line],
  nameOf: ({ line }) => `تعداد «${line}»`,
  async read({ line }) {
    if (!isConnected) throw cut();
    return line in held ? { qty: held[line] as number } : null;
  },
  valueOf: ({ qty }) => qty,
  async send(qty, { line }) {
    // Each send uses up one fate. When the list is empty, `shift` gives undefined and, with a
    // network, the value arrives at once.
    const fate = fates.shift();
    const arrive = () => {
      sent.push(qty);
      // A value that arrives after its line was deleted must not bring the line back.
      if (line in held) held[line] = qty;
    };
    if (fate === 'slow') await pause(2_500);
    if (fate === 'late') {
      onTheWay.push(arrive);
      throw new ApiError('timeout', 'دیر');
    }
    if (fate === 'refused') throw new ApiError('business', 'موجودی کافی نیست');
    if (fate === 'cut') isConnected = false;
    if (!isConnected) throw cut();
    arrive();
  },
};

const pad = { line: 'pad' };
/**
 * Looked up at each use, as `fieldOf` keeps one field per record name and session: a constant
 * would carry the field of one test into the next.
 */
const field = () => fieldOf(QTY, pad);
const seen = () => field().get().held?.value ?? 4;
/**
 * An empty text has no value. The pause of 700 ms is why the tests wait 800 or 1,000 ms for a
 * value to be sent.
 */
const type = (text: string) =>
  field().change({ text, value: text ? Number(text) : undefined }, { seen: seen(), pause: 700 });
const wait = (time: number) => jest.advanceTimersByTimeAsync(time);
/**
 * Both handlers are attached before the clock moves, so a rejection is not left unhandled. A task
 * that still runs after `time` gives `{}`, which equals neither `{ done: true }` nor an error: the
 * tests thereby also check how soon it ends.
 */
const outcome = async (task: Promise<unknown>, time = 10) => {
  const result: { done?: boolean; error?: string } = {};
  task.then(
    () => Object.assign(result, { done: true }),
    (error) => Object.assign(result, { error: error.message }),
  );
  await wait(time);
  return result;
};
const tell = jest.fn();

beforeEach(() => {
  jest.useFakeTimers();
  sessionStore.set({ status: 'signedIn' });
  held = { pad: 4, filter: 1 };
  [sent, fates, onTheWay, isConnected] = [[], [], [], true];
  tell.mockClear();
  setFailureTeller(tell);
  jest.spyOn(api.sec, 'post').mockImplementation(async () => {
    if (!isConnected) throw cut();
    return { data: null };
  });
});
// Signing out comes first, then the clock runs on by `LATE_MS` while it is still the fake one:
// timers up to that length run out here and not in the next test.
afterEach(async () => {
  sessionStore.set({ status: 'signedOut' });
  await wait(LATE_MS);
  jest.useRealTimers();
});

test('the value typed last is stored, whatever is still on its way', async () => {
  fates = ['slow'];
  // 400 sets out after 700 ms and takes another 2,500, so it is still on its way at 800, when the
  // rest is typed. Of those values only the last is sent, once 400 has arrived.
  type('400');
  await wait(800);
  for (const text of ['40', '4', '', '4', '40']) type(text);
  field().leave();
  expect(field().get().draft).toBeNull();
  await wait(5_000);
  expect([held.pad, sent]).toEqual([40, [400, 40]]);
});

test('fields that change each other are written as they were typed, though the first finds no network', async () => {
  const order: string[] = [];
  const cellOf = (name: string): FieldKind<Line, number, { qty: number }> => ({
    ...QTY,
    record: ({ line }) => ['invoice', line, name],
    turn: ({ line }) => ['invoice', line],
    send: async (value) => {
      order.push(`${name} ${value}`);
      return value;
    },
  });
  const [price, discount] = ['price', 'discount'].map((name) => fieldOf(cellOf(name), pad));
  const enter = (cell = price, value = 7) => {
    cell?.change({ text: String(value), value }, { seen: 4 });
    cell?.leave();
  };
  isConnected = false;
  enter(price);
  await wait(10);
  isConnected = true;
  enter(discount);
  await wait(10_000);
  expect(order).toEqual(['price 7', 'discount 7']);

  isConnected = false;
  enter(price, 8);
  enter(discount, 8);
  // A step doesn't wait for the network.
  expect((await outcome(settleFields(['invoice', 'pad']))).error).toContain('ارتباط برقرار نیست');
  isConnected = true;
  expect((await outcome(settleFields(['invoice', 'pad']))).done).toBe(true);
  expect(order.slice(2)).toEqual(['price 8', 'discount 8']);
});

test('a text that is being typed stays as it is when something is written or refused', async () => {
  fates = ['refused'];
  type('8');
  await wait(1_000);
  expect(field().get()).toMatchObject({
    draft: { text: '8' },
    wanted: null,
    problem: { text: 'موجودی کافی نیست' },
  });
  type('2');
  await wait(1_000);
  expect([held.pad, field().get().draft?.text]).toEqual([2, '2']);
});

test('a value that went back while an earlier one was late is what is stored', async () => {
  fates = ['late'];
  // 2 sets out and gets no answer, 5 must wait until that is settled, and 4 is what the service
  // holds anyway. `sent` stays empty: neither 2 nor 5 has arrived.
  for (const text of ['2', '5', '4']) {
    type(text);
    await wait(800);
  }
  await wait(LATE_MS + 5_000);
  expect([held.pad, sent]).toEqual([4, []]);
});

test('half a number is written only by whoever leaves the field or the screen', async () => {
  field().change({ text: '12', value: 12 }, { seen: 4 });
  // Without a `pause` in the editing, time alone sends nothing, not even after a minute.
  await wait(60_000);
  expect(held.pad).toBe(4);
  finishTyping(['basket', 'b']);
  await wait(10);
  expect(held.pad).toBe(12);
});

test('what a failed reading takes off the screen is half a number, and no longer under a finger', async () => {
  let takeAway = field().subscribe(() => {});
  type('12');
  // Hidden before the 700 ms are over: the text is kept as a draft, but no longer sent by the
  // passing of time.
  takeAway();
  await wait(60_000);
  expect([held.pad, field().get().draft?.text]).toEqual([4, '12']);
  takeAway = field().subscribe(() => {});
  type('120');
  await wait(1_000);
  expect(field().get().draft?.text).toBe('120');
  takeAway();
  expect([held.pad, field().get().draft]).toEqual([120, null]);
  takeAway = field().subscribe(() => {});
  type('');
  takeAway();
  expect(field().get().draft).toBeNull();
});

test('a button is not failed by the next value, which sets out while the screens are read', async () => {
  // 5 is stored within the first 100 ms, and `onStored` then runs until about 1,500. 6 is sent at
  // about 800, in the middle of that, and the button must still report 5 as done.
  const added = writeField(field(), 5, { seen: 4, onStored: () => pause(1_500) });
  await wait(100);
  fates = ['slow'];
  field().change({ value: 6 }, { seen: 5, pause: 700 });
  expect([await outcome(added, 5_000), sent]).toEqual([{ done: true }, [5, 6]]);
});

test('a step stops for what its own press has refused, however long it is held and the screens are read', async () => {
  const hide = field().subscribe(() => {});
  field().change({ text: '7.', problem: 'عدد صحیح نیست' }, { seen: 4, onRefused: () => pause(1_000) });
  pressBegins();
  field().leave();
  await wait(400);
  pressEnds();
  const press = () => outcome(settleFields(['basket', 'b']), 1_000);
  // The elements are awaited in turn, so these are two presses one after the other: the first
  // tells of the refusal, the second goes on without the value.
  expect([await press(), await press()]).toEqual([
    { error: expect.stringContaining('عدد صحیح') },
    { done: true },
  ]);
  hide();
});

test('a step writes what was counted without a network, or names it', async () => {
  fates = ['cut'];
  type('1');
  field().leave();
  await wait(10);
  expect(field().get()).toMatchObject({ stand: 'cut', wanted: { value: 1 } });
  expect(await outcome(settleFields(['basket', 'b']))).toEqual({
    error: expect.stringContaining('«۱» هنوز ثبت نشده'),
  });
  isConnected = true;
  expect(await outcome(settleFields(['basket', 'b']))).toEqual({ done: true });
  expect(held.pad).toBe(1);
});

test('a late value stops a step at once, and one that never arrives is written again', async () => {
  fates = ['late'];
  type('1');
  // Settling doesn't wait for the 700 ms of the pause: the value is sent, gets no answer and is
  // reported within 10 ms.
  expect(await outcome(settleFields(['basket', 'b']))).toEqual({ error: expect.stringContaining('در راه') });
  await wait(LATE_MS);
  expect(await outcome(settleFields(['basket', 'b']))).toEqual({ done: true });
  expect([held.pad, sent]).toEqual([1, [1]]);
});

test('what can never be stored is named at the next step, once', async () => {
  fates = ['late', 'late', 'late'];
  type('1');
  field().leave();
  await wait(4 * LATE_MS);
  // A fourth send would find no fate left and store 1. The problem shows that the field has given
  // up before that.
  expect(field().get()).toMatchObject({ wanted: null, problem: { isKnown: false } });
  expect(await outcome(settleFields(['basket', 'b']))).toEqual({
    error: expect.stringContaining('«۱» ثبت نشد'),
  });
  expect(await outcome(settleFields(['basket', 'b']))).toEqual({ done: true });
  // Whoever goes on has accepted it.
  expect(field().get().problem).toBeNull();
});

test("a colleague's value stays and is told; one's own is never taken for it", async () => {
  type('5');
  await wait(1_000);
  type('6');
  await wait(1_000);
  expect([held.pad, tell.mock.calls.length]).toEqual([6, 0]);
  type('7');
  held.pad = 50;
  await wait(1_000);
  expect(held.pad).toBe(50);
  expect(field().get()).toMatchObject({
    problem: { text: expect.stringContaining('«۵۰»') },
    held: { value: 50 },
  });
  // The same 7 now passes, as `seen()` gives 50: the user has had the colleague's value before
  // them.
  type('7');
  await wait(1_000);
  expect(held.pad).toBe(7);
});

test('a deletion takes along what waits, and gives it back where it fails', async () => {
  type('5');
  await outcome(
    removeWithFields(['basket', 'b', 'item', 'pad'], async () => Promise.reject(new Error('نه'))),
    1_000,
  );
  expect(held.pad).toBe(5);
  fates = ['late'];
  type('6');
  await wait(800);
  const removed = outcome(
    removeWithFields(['basket', 'b', 'item', 'pad'], async () => {
      delete held.pad;
    }),
  );
  expect(await removed).toEqual({ done: true });
  await wait(LATE_MS);
  expect([held, tell.mock.calls.length]).toEqual([{ filter: 1 }, 0]);
});

test('a button gets what was accepted, or why nothing was', async () => {
  expect(await outcome(writeField(field(), 9, { seen: 4 }))).toEqual({ done: true });
  fates = ['refused'];
  expect(await outcome(writeField(field(), 10, { seen: 9 }))).toEqual({ error: 'موجودی کافی نیست' });
  // It has been told, and doesn't stay beside the value that is valid.
  expect(field().get().problem).toBeNull();
});

test.each([
  ['cut', 'signedOut', 1],
  ['late', 'signedOut', 1],
  // Whoever changes the business was warned before.
  ['late', 'signedIn', 0],
] as const)(
  'what is %s when the session ends is neither read nor written in the next: %s',
  async (fate, status, told) => {
    fates = [fate];
    type('1');
    await wait(800);
    // With the network back, only the end of the session can keep the value from being written.
    isConnected = true;
    const read = jest.spyOn(QTY, 'read');
    // Setting `signedIn` again stands for a change of business: that ends the session too, but
    // `tellOpen` speaks only after a sign-out.
    sessionStore.set({ status });
    await wait(2 * LATE_MS);
    expect([held.pad, sent, read.mock.calls]).toEqual([4, [], []]);
    expect(tell).toHaveBeenCalledTimes(told);
    read.mockRestore();
  },
);
