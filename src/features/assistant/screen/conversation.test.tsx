/*
 * Drives the whole assistant screen as a buyer would, with the answer stream, the plain requests
 * and the native modules replaced. `show` fills a table of replies by path, signs the buyer in,
 * renders the screen and gives helpers that press or type and then wait until the screen is at
 * rest. The table is shared by the module and looked up at the moment of a call, so a test changes
 * what the service says midway by assigning to `replies`. That has to come after `show`, which
 * builds the table anew, and before the press that asks for it.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Keyboard } from 'react-native';
import { nextTask } from '@/core/nextTask';
import { ONE_PRESS_MS } from '@/core/writes/press';
import { moveKeyboard } from '@/testing/keyboard';
import { comeToRest, showInApp, signInBuyer } from '@/testing/render';
import { router } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { answerStreams, type StreamCall, sse } from '@/testing/stream';
import { writeStoredSession } from '../chat/storedSession';
import { AssistantScreen } from './AssistantScreen';

// Jest lifts these mocks above the imports, so the screen already gets the replacements when its
// modules load.
jest.mock('@/platform/streamingFetch', () => ({ streamingFetch: jest.fn() }));
jest.mock('@/platform/imageTools', () => ({ imageTools: {} }));
jest.mock('@/platform/speech', () => ({ speech: { supported: false } }));
jest.mock('./barcode/barcodeScannerModule', () => ({ importBarcodeScanner: jest.fn() }));

const TOOLS = { tools: ['search_products', 'prepare_purchase_order'], attachments: true };
/**
 * The title carries the action id, so the text of a card tells which request it shows: `a` becomes
 * «خرید a». The preview names no stores, so `goodsOf` finds no goods in it, and two such purchases
 * count as possibly the same.
 */
const confirm = (action_id: string, kind = 'purchase_order') =>
  sse('confirm', { action_id, preview: { kind, title: `خرید ${action_id}` } });

/**
 * Taken from the callback of `answerStreams` with its promise unwrapped, so it follows that helper
 * when its replies change.
 */
type Reply = Awaited<ReturnType<Parameters<typeof answerStreams>[0]>>;
/**
 * A function is called again at each request. That suits a generator, which can be read only once,
 * and a connection that throws.
 */
type Replies = Record<string, Reply | (() => Reply)>;
let replies: Replies;

/**
 * What a test passes in is spread last, so it can also replace the capabilities or the greeting.
 */
async function show(more: Replies = {}) {
  replies = { capabilities: { json: TOOLS }, 'welcome?quick=true': { json: { greeting: 'سلام!' } }, ...more };
  answerRequests({ 'POST check': () => ({ cartSellerOwnerId: null }), 'GET profile': () => null });
  const calls = answerStreams(({ path }: StreamCall) => {
    // A path without an entry fails with 500. The last test relies on this: the history of `old`
    // cannot be read until its entry is added.
    const reply = replies[path] ?? { status: 500, json: {} };
    return typeof reply === 'function' ? reply() : reply;
  });
  await signInBuyer();
  const { queryClient } = await showInApp(<AssistantScreen />);
  // One more task runs inside `act` after the queries have settled, so that state set just behind
  // them is rendered before the test looks.
  const rest = async () => {
    await comeToRest(queryClient);
    await act(nextTask);
  };
  await rest();
  // `getByTestId` throws when nothing matches, so a press also checks that the button is there.
  const press = async (testID: string) => {
    await fireEvent.press(screen.getByTestId(testID));
    await rest();
  };
  const say = async (text: string) => {
    await fireEvent.changeText(screen.getByTestId('input-assistant-question'), text);
    await press('btn-assistant-send');
  };
  return { calls, queryClient, rest, press, say };
}

const draft = () => screen.getByTestId('input-assistant-question').props.value;

// An answer without tools counts the same as a 404: the assistant is not offered. A 500 says
// nothing about that, so it can be tried again.
test.each([
  ['none is offered', { status: 404 }, 'assistant-unavailable'],
  ['no tool is there', { json: { tools: [] } }, 'assistant-unavailable'],
  ['the service fails', { status: 500, json: {} }, 'btn-retry'],
])('there is no conversation when %s', async (_, capabilities, shown) => {
  await show({ capabilities });
  expect(screen.getByTestId(shown)).toBeTruthy();
  expect(screen.queryByTestId('input-assistant-question')).toBeNull();
});

/**
 * The answer begins and never ends, because the promise does not settle. The screen stays in the
 * middle of an answer, where a second message cannot go out.
 */
async function* endless() {
  yield sse('delta', { text: 'بله' });
  await new Promise(() => {});
}

test('what cannot be sent yet stays in the composer, and a second reading that fails ends nothing', async () => {
  const { say, queryClient, rest } = await show({ messages: () => ({ pieces: endless() }) });
  expect(screen.getByText('سلام!')).toBeTruthy();
  await say('لنت');
  expect(draft()).toBe('');
  await fireEvent.changeText(screen.getByTestId('input-assistant-question'), 'ترمز');
  // Submitting from the keyboard while an answer still runs must leave the draft alone; emptying
  // the composer here would lose what was typed.
  await fireEvent(screen.getByTestId('input-assistant-question'), 'submitEditing');
  expect(draft()).toBe('ترمز');

  // Three readings follow one another: a failure keeps the conversation as it was, while a 404 and
  // then an empty list of tools bring the notice. The composer keeps its draft under the notice,
  // unlike at the start, where it is not shown at all.
  replies.capabilities = { status: 500, json: {} };
  await act(() => queryClient.invalidateQueries({ queryKey: ['assistant', 'capabilities'] }));
  await rest();
  expect(draft()).toBe('ترمز');
  expect(screen.queryByTestId('assistant-unavailable')).toBeNull();
  replies.capabilities = { status: 404 };
  await act(() => queryClient.invalidateQueries({ queryKey: ['assistant', 'capabilities'] }));
  await rest();
  expect(screen.getByTestId('assistant-unavailable')).toHaveTextContent(/دستیار در دسترس نیست/);
  expect(draft()).toBe('ترمز');
  replies.capabilities = { json: { tools: [] } };
  await act(() => queryClient.invalidateQueries({ queryKey: ['assistant', 'capabilities'] }));
  await rest();
  expect(screen.getByTestId('assistant-unavailable')).toBeTruthy();
});

test('the keyboard makes room for the answer once a double tap is over, unless one types on', async () => {
  const { say } = await show({ messages: { pieces: [sse('done')] } });
  const dismiss = jest.spyOn(Keyboard, 'dismiss');
  await moveKeyboard(300);
  // Waits in real time for as long as a double tap counts as one press, since the keyboard must
  // not move away under the second tap.
  const isOver = () => act(() => new Promise((resolve) => setTimeout(resolve, ONE_PRESS_MS)));
  await say('لنت');
  expect(dismiss).not.toHaveBeenCalled();
  await isOver();
  expect(dismiss).toHaveBeenCalledTimes(1);
  await say('ترمز');
  // Typing within that wait calls the dismissal off, so the count stays at the 1 from the first
  // message.
  await fireEvent.changeText(screen.getByTestId('input-assistant-question'), 'و');
  await isOver();
  expect(dismiss).toHaveBeenCalledTimes(1);
  await moveKeyboard(0);
});

// `isReplacedBy` counts `old` as replaced by `a`: both are purchases, and `old` names no goods
// that `a` would lack. `b` is of another kind and stands beside them. So `b` is pinned first, `a`
// once `b` is put off, and nothing after `a` is confirmed, because `old` does not come back.
test('the newest request waits above the composer until it is decided or put off', async () => {
  const { say, press, calls } = await show({
    messages: {
      pieces: [
        sse('session', { session_id: 's' }),
        confirm('old'),
        confirm('a'),
        confirm('b', 'receipt'),
        sse('done'),
      ],
    },
    'actions/a/confirm': { json: { status: 'done', message: 'ثبت شد' } },
  });
  await say('بخر');
  const pinned = () => screen.queryByTestId('assistant-pinned-card');
  expect(pinned()).toHaveTextContent(/خرید b/);
  await press('btn-pinned-later');
  expect(pinned()).toHaveTextContent(/خرید a/);
  await press('assistant-pinned-card-confirm');
  expect(pinned()).toBeNull();
  expect(calls.filter(({ path }) => path === 'actions/a/confirm')).toHaveLength(1);
});

test('a broken answer is not taken back once its purchase is confirmed, or may be', async () => {
  const broken = async function* () {
    // Both events go out in one piece, so the session and the request have arrived before the
    // stream breaks.
    yield sse('session', { session_id: 's' }) + confirm('a');
    throw new Error('socket closed');
  };
  const lost = () => {
    throw new Error('connection lost');
  };
  // Set only when the confirmation is requested, so it must be called after the press. A second
  // confirmation puts a new resolver here. The cast below is needed because `Reply` is the
  // unwrapped type and a promise does not fit it.
  let answer: (reply: Reply) => void = () => {};
  const { say, press, rest, calls } = await show({
    messages: () => ({ pieces: broken() }),
    'actions/a/confirm': () => new Promise<Reply>((resolve) => (answer = resolve)) as unknown as Reply,
    'sessions/s/messages': lost,
  });
  await say('بخر');
  const canRetry = () => screen.queryByTestId('btn-assistant-retry') !== null;
  expect(canRetry()).toBe(true);
  await press('assistant-pinned-card-confirm');
  // Sending the question again could lead to a second purchase, so the retry goes as soon as the
  // confirmation is on its way, not just when it succeeds.
  expect(canRetry()).toBe(false);
  // Its answer is lost, and then that of the conversation.
  await act(async () => answer({ status: 500, json: {} }));
  await rest();
  expect(screen.getByTestId('assistant-pinned-card-settle')).toBeTruthy();
  expect(canRetry()).toBe(false);

  // Lets the history say what became of `a`; pressing settle reads it.
  const stateIs = (status: string) => {
    const data = { action_id: 'a', preview: { kind: 'purchase_order' }, state: { status } };
    replies['sessions/s/messages'] = {
      json: [{ index: 1, role: 'assistant', events: [{ type: 'confirm', data }] }],
    };
  };
  // Pending means that nothing has come of the purchase, so the question may be retried and the
  // request confirmed again.
  stateIs('pending');
  await press('assistant-pinned-card-settle');
  expect(canRetry()).toBe(true);
  await press('assistant-pinned-card-confirm');
  await act(async () => answer({ json: { status: 'done', orders: [{ po_no: 'P-7' }] } }));
  await rest();
  expect(canRetry()).toBe(false);
  expect(screen.getByText(/P-7/)).toBeTruthy();
  // The question itself went out once, whatever happened to the confirmations.
  expect(calls.filter(({ path }) => path === 'messages')).toHaveLength(1);
});

// With neither the confirmation nor the history answered, `a` may or may not be registered. As `b`
// might be the same purchase, it has to wait for `a`.
test('no other purchase is confirmed, nor the conversation left, while nobody knows of the first', async () => {
  const lost = () => {
    throw new Error('connection lost');
  };
  const { say, press, calls } = await show({
    messages: { pieces: [sse('session', { session_id: 's' }), confirm('a'), sse('done')] },
    'actions/a/confirm': lost,
    'sessions/s/messages': lost,
  });
  await say('بخر');
  await press('assistant-pinned-card-confirm');
  replies.messages = { pieces: [confirm('b'), sse('done')] };
  await say('بخر');
  const pinned = () => screen.getByTestId('assistant-pinned-card');
  // `a` stays pinned although `b` is newer, since what became of `a` must be settled first.
  expect(pinned()).toHaveTextContent(/خرید a/);
  // The pattern covers the confirm button of any card, in the conversation as well as above the
  // composer.
  expect(screen.queryByTestId(/-confirm$/)).toBeNull();
  expect(screen.getByText('اول باید معلوم شود که «خرید a» ثبت شده است یا نه.')).toBeTruthy();
  await press('btn-assistant-new');
  expect(screen.getByText(/«خرید a» ثبت شده است یا نه و در گفتگوی تازه/)).toBeTruthy();

  // Failed is as good as done for this purpose: it is known what came of `a`. The pin passes to
  // `b`, and a new conversation can begin.
  const data = { action_id: 'a', preview: { kind: 'purchase_order' }, state: { status: 'failed' } };
  replies['sessions/s/messages'] = {
    json: [{ index: 1, role: 'assistant', events: [{ type: 'confirm', data }] }],
  };
  await press('assistant-pinned-card-settle');
  expect(pinned()).toHaveTextContent(/خرید b/);
  expect(screen.queryByText(/در گفتگوی تازه/)).toBeNull();
  expect(screen.getByTestId('assistant-pinned-card-confirm')).toBeTruthy();
  // Settling reads the history and must not confirm `a` a second time.
  expect(calls.filter(({ path }) => path === 'actions/a/confirm')).toHaveLength(1);
  await press('btn-assistant-new');
  expect(screen.getByTestId('assistant-welcome')).toBeTruthy();
});

test('a conversation goes on while its history cannot be read, and a new one begins without it', async () => {
  // Stored before the screen is shown, so that it finds the session `old` when it starts.
  await writeStoredSession('buyer', 'old', 'shop');
  const { press, say, calls } = await show({ messages: { pieces: [sse('delta', { text: 'بله' })] } });
  await say('سلام');
  expect(calls.at(-1)?.body).toMatchObject({ sessionId: 'old' });
  // The second entry is the message that was just sent. It must be recognised as such and appear
  // once, not twice.
  replies['sessions/old/messages'] = {
    json: {
      messages: [
        { index: 1, role: 'user', content: 'قدیمی', created_at: null },
        { index: 2, role: 'user', content: 'سلام' },
      ],
    },
  };
  await press('btn-assistant-earlier');
  expect(screen.getByText('قدیمی')).toBeTruthy();
  expect(screen.getAllByText('سلام')).toHaveLength(1);
  expect(screen.queryByTestId('assistant-earlier')).toBeNull();
  // Marks where the calls stand, so that the check below sees only those made by beginning anew.
  const reads = calls.length;
  await press('btn-assistant-new');
  expect(screen.queryByText('قدیمی')).toBeNull();
  expect(screen.getByTestId('assistant-welcome')).toBeTruthy();
  expect(calls.slice(reads).map(({ path }) => path)).not.toContain('sessions/old/messages');
  await press('btn-assistant-cart');
  expect(router.push).toHaveBeenCalledWith({ pathname: '/basket', params: { from: 'assistant' } });
});
