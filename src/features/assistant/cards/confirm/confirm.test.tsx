/*
 * Drives the confirm card and the state behind it from the first press to the final answer, with
 * the service replaced by scripted answers. Most of it is about doubt: lost, slow or refused
 * answers, where offering the buttons again could order twice. A test presses a button, lets
 * `deciding` read the scripted history, then checks the text, the buttons and what `onDecided` was
 * told. Some tests skip the card and ask `decidingOf` directly.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { whenReachable } from '@/core/writes/reachable';
import { showInApp, signInBuyer } from '@/testing/render';
import { router } from '@/testing/router';
import { answerStreams, type StreamCall } from '@/testing/stream';
import type { ActionDecision, ActionState, ConfirmRequest } from '../../protocol/records';
import { ConfirmCard } from './ConfirmCard';
import { decide, decidingOf, isConfirmed, isUndecided } from './deciding';

jest.mock('@/platform/streamingFetch', () => ({ streamingFetch: jest.fn() }));

// By default the service never becomes reachable, so no card looks for its answer unasked. The one
// test about that replaces the promise for a single call.
jest.mock('@/core/writes/reachable', () => ({ whenReachable: jest.fn(() => new Promise(() => {})) }));

/**
 * The slash in the id makes the path prove its encoding: `a/1` must arrive as `a%2F1`. `fields`
 * replaces whole top-level fields, so a new `preview` would not be merged with this one. Without
 * `state`, deciding starts from null.
 */
const request = (fields: Partial<ConfirmRequest> = {}): ConfirmRequest => ({
  action_id: 'a/1',
  preview: {
    kind: 'purchase_order',
    title: 'سفارش خرید',
    channel: 'network',
    stores: [{ title: 'فروشگاه', lines: [{ name: 'لنت', qty: 2.5 }] }],
    total_rial: 123456789012345,
  },
  ...fields,
});
const DONE: ActionDecision = {
  status: 'done',
  message: 'ثبت شد',
  orders: [{ po_no: 'P-7', order_header_id: 'o7' }],
};
/**
 * Carries the same `action_id` as `request`, since `readState` picks the last confirm event with
 * that id and takes its state.
 */
const historyOf = (state: ActionState) => ({
  json: [{ index: 1, role: 'assistant', events: [{ type: 'confirm', data: request({ state }) }] }],
});
const lost = () => {
  throw new Error('connection lost');
};

const onDecided = jest.fn();
const show = (confirm: ConfirmRequest, props: { superseded?: boolean; resolved?: ActionDecision } = {}) =>
  showInApp(
    <ConfirmCard testID="card" confirm={confirm} getSessionId={() => 's'} onDecided={onDecided} {...props} />,
  );
/**
 * Waits for the button, as it may appear only after an answer has been worked through.
 */
const press = async (choice: 'confirm' | 'cancel' | 'settle') =>
  fireEvent.press(await screen.findByTestId(`card-${choice}`));
const hasButtons = () => screen.queryByTestId('card-confirm') !== null;
const sentTo = (sent: StreamCall[], path: string) => sent.filter((call) => call.path === path).length;
const CONFIRM = 'actions/a%2F1/confirm';

// `onDecided` is shared by all tests, so calls left from one would satisfy or break the next. The
// sign-in matters too: noted decisions are stored under a key made of user and shop.
beforeEach(async () => {
  onDecided.mockReset();
  await signInBuyer();
});

test('a confirmed purchase shows its orders, and both places that draw the request know of it', async () => {
  const confirm = request();
  const sent = answerStreams(() => ({ json: DONE }));
  await show(confirm);
  expect(screen.getByText(/۲٫۵ عدد · در پنل تعیین می‌شود/)).toBeOnTheScreen();
  await press('confirm');
  await fireEvent.press(await screen.findByTestId('card-order-0'));
  expect(router.push).toHaveBeenCalledWith({
    pathname: '/orders/[id]',
    params: { id: 'o7', kind: 'purchase' },
  });
  expect(onDecided).toHaveBeenCalledWith('a/1', DONE);

  // The same request object is shown anew. Its state lives outside the card, so the order is still
  // there and the count of confirm calls stays at 1.
  await screen.unmount();
  await show(confirm);
  // The escapes are the Unicode marks that isolate left-to-right text, which keep the order number
  // readable inside a Persian sentence.
  expect(screen.getByText('شماره سفارش: \u2066P-7\u2069')).toBeOnTheScreen();
  expect(hasButtons()).toBe(false);
  expect(sentTo(sent, CONFIRM)).toBe(1);
});

describe('after a lost answer', () => {
  test('an order that was made is found, and not offered again', async () => {
    // Only the confirm call fails. The look into the history that follows succeeds, and its `done`
    // state stands in for the lost answer.
    const sent = answerStreams(({ path }) =>
      path === CONFIRM ? lost() : historyOf({ status: 'done', result: DONE }),
    );
    await show(request());
    await press('confirm');
    expect(await screen.findByText('شماره سفارش: \u2066P-7\u2069')).toBeOnTheScreen();
    expect(hasButtons()).toBe(false);
    expect(onDecided).toHaveBeenCalledWith('a/1', DONE);
    expect(sentTo(sent, CONFIRM)).toBe(1);
  });

  test('nothing is offered until the service tells what became of it', async () => {
    let isOffline = true;
    // While offline the history fails as well, which leaves the outcome unknown and offers only
    // `settle`. Once back, `pending` shows that nothing was done, so the buttons return and there
    // is no decision to report.
    answerStreams(() => (isOffline ? lost() : historyOf({ status: 'pending' })));
    await show(request());
    await press('confirm');
    await screen.findByTestId('card-settle');
    expect(hasButtons()).toBe(false);
    isOffline = false;
    await press('settle');
    await screen.findByTestId('card-confirm');
    expect(onDecided).not.toHaveBeenCalled();
  });

  test('it is looked for by itself once the service can be reached', async () => {
    let reach = () => {};
    // Keeps the resolver, so that the test chooses the moment at which the service can be reached
    // again.
    jest.mocked(whenReachable).mockReturnValueOnce(new Promise((resolve) => (reach = resolve)));
    let isOffline = true;
    answerStreams(() => (isOffline ? lost() : historyOf({ status: 'done', result: DONE })));
    await show(request());
    await press('confirm');
    await screen.findByTestId('card-settle');
    isOffline = false;
    reach();
    expect(await screen.findByText('شماره سفارش: \u2066P-7\u2069')).toBeOnTheScreen();
    expect(onDecided).toHaveBeenCalledWith('a/1', DONE);
  });

  test('one that the conversation does not know is asked for again, and nothing takes its place', async () => {
    const confirm = request();
    let answer: () => { json: unknown } = lost;
    answerStreams(({ path }) => (path === CONFIRM ? answer() : { json: [] }));
    await decide(confirm, 'confirm', 's');
    // An empty history gives no state, which sets `mustBeRepeated`. The request then counts as not
    // undecided, and even a superseded card keeps its buttons.
    expect(isUndecided(decidingOf(confirm).get())).toBe(false);
    await show(confirm, { superseded: true });
    expect(hasButtons()).toBe(true);
    answer = () => ({ json: DONE });
    await press('confirm');
    expect(await screen.findByText('ثبت شد')).toBeOnTheScreen();
  });
});

// These statuses lie from 300 to 499, so they count as real answers and no history is read. For
// 409 and 404 the notice is fixed, while 410 and 422 show the service's own message. Only 410 and
// 404 close the request.
test.each([
  [409, undefined, 'این پیشنهاد در حال ثبت است؛ چند ثانیه بعد دوباره تأیید کنید.', true],
  [410, 'دیر شد', 'دیر شد', false],
  [404, 'x', 'این پیشنهاد در دسترس نیست.', false],
  [422, 'اعتبار کافی نیست', 'اعتبار کافی نیست', true],
])('a refusal with %s shows its reason', async (status, message, notice, canTryAgain) => {
  answerStreams(() => ({ status, json: { message } }));
  await show(request());
  await press('confirm');
  expect(await screen.findByText(notice)).toBeOnTheScreen();
  expect(hasButtons()).toBe(canTryAgain);
  expect(screen.queryByText('منقضی شد') !== null).toBe(!canTryAgain);
});

// A failed result without orders or a receipt proves that nothing was made. With orders in it, or
// with no result at all, something may exist, so it counts as confirmed.
test.each<[string, ActionState, boolean]>([
  [
    'a refused purchase',
    { status: 'failed', result: { status: 'failed', message: 'قیمت‌ها تغییر کرده' } },
    false,
  ],
  ['one that failed half way', { status: 'failed', result: { orders: DONE.orders } }, true],
  ['one of which only the failure is known', { status: 'failed', error: 'خطا' }, true],
  ['a cancelled one', { status: 'cancelled' }, false],
])('something may have come of %s: %s', (_, state, isPossible) => {
  expect(isConfirmed(decidingOf(request({ state })).get())).toBe(isPossible);
});

/**
 * Long past by any clock, yet it must not close a request: only the service's own `expired` state
 * does.
 */
const PAST = '2020-01-01T00:00:00Z';
test.each<[string, ConfirmRequest, Parameters<typeof show>[1], string, boolean]>([
  ['open', request({ expires_at: '' }), {}, 'خرید از شبکه', true],
  ['late by the clock of the phone', request({ expires_at: PAST }), {}, 'خرید از شبکه', true],
  ['expired', request({ state: { status: 'expired' } }), {}, 'منقضی شد', false],
  ['superseded', request(), { superseded: true }, 'جایگزین شد', false],
  [
    'done before it was superseded',
    request({ state: { status: 'done' } }),
    { superseded: true },
    'خرید از شبکه',
    false,
  ],
  ['cancelled elsewhere', request(), { resolved: { status: 'cancelled' } }, 'لغو شد', false],
  [
    'failed',
    request({ expires_at: PAST, state: { status: 'failed', error: 'بسته است' } }),
    {},
    'بسته است',
    false,
  ],
])('a request that is %s', async (_, confirm, props, text, canDecide) => {
  await show(confirm, props);
  expect(screen.getByText(text)).toBeOnTheScreen();
  expect(hasButtons()).toBe(canDecide);
});

test('one that the service is busy with is followed to its end', async () => {
  jest.useFakeTimers();
  try {
    let state: ActionState = { status: 'executing' };
    answerStreams(() => historyOf(state));
    await show(request({ state }));
    expect(screen.getByText('در حال ثبت…')).toBeOnTheScreen();
    state = { status: 'done', result: DONE };
    // One pause between two looks lasts 3000 ms, so the next look finds the finished state.
    await act(() => jest.advanceTimersByTimeAsync(3000));
    expect(screen.getByText('شماره سفارش: \u2066P-7\u2069')).toBeOnTheScreen();
  } finally {
    jest.useRealTimers();
  }
});

test('a decision that the service is slow to take is waited for, and nothing takes its place', async () => {
  // The fake clock moves `Date.now` along with the timers, and `lateUntil` is compared with it.
  jest.useFakeTimers();
  try {
    const confirm = request();
    let state: ActionState = { status: 'pending' };
    answerStreams(({ path }) => (path === CONFIRM ? { status: 504, json: {} } : historyOf(state)));
    await show(confirm);
    await press('confirm');
    // After a 504 a `pending` state is not believed until `lateUntil` has passed. The looks go on
    // every 3 seconds, beyond the usual limit of five, and the card stays busy.
    await act(() => jest.advanceTimersByTimeAsync(30_000));
    expect(isUndecided(decidingOf(confirm).get())).toBe(false);
    expect(hasButtons()).toBe(false);
    state = { status: 'done', result: DONE };
    await act(() => jest.advanceTimersByTimeAsync(3_000));
    expect(screen.getByText('شماره سفارش: \u2066P-7\u2069')).toBeOnTheScreen();

    const other = request();
    state = { status: 'pending' };
    // Not awaited, because it ends only when the clock is moved below. After 50 seconds the late
    // period is over, and `pending` now means that nothing came of it.
    void decide(other, 'confirm', 's');
    await act(() => jest.advanceTimersByTimeAsync(50_000));
    expect(isUndecided(decidingOf(other).get())).toBe(true);
  } finally {
    // Runs after a failure too, or later tests would wait on timers that never fire.
    jest.useRealTimers();
  }
});
