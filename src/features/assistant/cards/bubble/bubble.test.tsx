/*
 * Checks what a message shows in its different states, by drawing the real bubble inside the app's
 * test surroundings. The small builders at the top make messages, choices and cards, and `show`
 * supplies props under which commands are allowed, so each test names only what differs. Signing
 * in and resetting `onCommand` come before each test. The last test wraps the bubble in the scroll
 * contexts itself, because it drives the offset by hand.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Animated } from 'react-native';
import { showInApp, signInBuyer } from '@/testing/render';
import { ASSISTANT_ID, type AssistantCard } from '../../chat/records';
import type { ConversationMessage } from '../../conversation/records';
import { AssistantBubble, type AssistantBubbleProps } from './AssistantBubble';
import { MessageScrollContext, MessageTopContext } from './messageScroll';

// Replaced for the whole module, so that nothing drawn here opens a real stream.
jest.mock('@/platform/streamingFetch', () => ({ streamingFetch: jest.fn() }));

/**
 * A finished answer of the assistant unless `fields` says otherwise. They are spread last and win.
 */
const message = (text: string, fields: Partial<ConversationMessage> = {}): ConversationMessage => ({
  id: 'm',
  participantId: ASSISTANT_ID,
  createdAt: '2026-12-25T10:05:00',
  status: 'complete',
  parts: [{ type: 'text', text }],
  ...fields,
});
/**
 * The second option has no message of its own, which tests the text that is made up for it.
 */
const choices = () => ({
  question: 'کدام؟',
  options: [
    { value: '1', label: 'یک', message: 'اولی' },
    { value: '2', label: 'دو' },
  ],
});
/**
 * The cast allows incomplete records, which the test of the card that cannot be drawn relies on.
 */
const card = (id: string, content: Record<string, unknown>) => ({ id, ...content }) as AssistantCard;

const onCommand = jest.fn();
/**
 * `props` come last, so a test can also take away what is granted here, such as `canCommand`.
 */
const show = (shown: ConversationMessage, props: Partial<AssistantBubbleProps> = {}) =>
  showInApp(
    <AssistantBubble
      message={shown}
      getSessionId={() => 's'}
      onFeedback={jest.fn()}
      onCommand={onCommand}
      canCommand
      {...props}
    />,
  );
const has = (testID: string) => screen.queryByTestId(testID) !== null;

beforeEach(async () => {
  // Reset rather than cleared: queued return values would otherwise leak into the next test.
  onCommand.mockReset();
  await signInBuyer();
});

// Each row names what should be seen. What it leaves out is expected to be absent for the retry
// and rating buttons.
test.each<[string, ConversationMessage, { text?: string; error?: string; canRate?: boolean }]>([
  ['that is about to come', message('', { status: 'streaming' }), { text: '…' }],
  ['of cards alone', message(''), {}],
  ['in words', message('سلام'), { text: 'سلام', canRate: true }],
  ['that broke off', message('سلام', { status: 'error' }), { error: 'پاسخ دستیار دریافت نشد.' }],
])('an answer %s', async (_, shown, { text, error, canRate = false }) => {
  // `onRetry` is given in every case, so the button depends on the status alone.
  await show(shown, { onRetry: jest.fn() });
  if (text) expect(screen.getByText(text)).toBeOnTheScreen();
  if (error) expect(screen.getByText(error)).toBeOnTheScreen();
  expect(has('btn-assistant-retry')).toBe(!!error);
  expect(has('assistant-feedback-m')).toBe(canRate);
});

test('a card that cannot be drawn leaves a line in its place', async () => {
  // React reports an error caught by a boundary on the console, which would clutter the output
  // here.
  jest.spyOn(console, 'error').mockImplementation(() => {});
  await show(message('سلام'), { cards: [card('c', { kind: 'table', table: {} })] });
  expect(screen.getByText('این بخش نمایش داده نشد.')).toBeOnTheScreen();
  expect(screen.getByText('سلام')).toBeOnTheScreen();
  jest.mocked(console.error).mockRestore();
});

// Beside text, a receipt without doubt stays hidden. With no text it is all the answer has, and is
// shown.
test.each([
  ['سلام', false, false],
  ['سلام', true, true],
  ['', false, true],
])('a receipt beside %j with a doubt: %s is shown: %s', async (text, needs_review, isShown) => {
  const receipt = { index: 1, attachment_id: 'p', fields: { bank: { value: 'x', needs_review } } };
  await show(message(text), { cards: [card('c', { kind: 'receipt', receipt })], canPrepareReceipt: true });
  expect(has('assistant-receipt-m-0')).toBe(isShown);
  // The form follows the doubt and not the visibility: in the last row the receipt is shown
  // without it.
  expect(has('assistant-receipt-prepare-m-0')).toBe(needs_review);
});

test('what was corrected in the form of a receipt is not registered as it was read', async () => {
  const fields = { amount_rial: { value: 1250, needs_review: true } };
  const receipt = { index: 2, attachment_id: 'p', fields };
  await show(message('ثبت کنم؟'), {
    cards: [card('a', { kind: 'receipt', receipt: { index: 1 } }), card('b', { kind: 'receipt', receipt })],
    canPrepareReceipt: true,
    replies: [{ label: 'بله', text: 'بله' }],
  });
  // The 1 is the place among all the cards of the message, counted from 0. Hidden cards keep their
  // number.
  const amount = screen.getByTestId('assistant-receipt-prepare-m-1-amount');
  const isOffered = [];
  for (const typed of ['1250', '12500', '1250']) {
    await fireEvent.changeText(amount, typed);
    isOffered.push(has('assistant-reply-بله'));
  }
  // Typing the amount that was read brings the reply back, so it is the difference that counts and
  // not the act of editing.
  expect(isOffered).toEqual([true, false, true]);
});

test('a choice is sent once, and stays chosen when its row is drawn anew', async () => {
  // Made once and used for both renderings. What was chosen is remembered for the record itself,
  // so a new but equal card would start afresh.
  const cards = [card('c', { kind: 'choices', choices: choices() })];
  const props = { cards, isNewest: true };
  // The first attempt is refused and the later ones succeed.
  onCommand.mockReturnValueOnce(false).mockReturnValue(true);
  await show(message(''), props);
  await fireEvent.press(screen.getByTestId('assistant-choices-m-0-2'));
  // It could not be sent.
  await fireEvent.press(screen.getByTestId('assistant-choices-m-0-1'));
  // After the refusal the other option could still be pressed. Option 2 sends a text built from
  // its value, option 1 its own message.
  expect(onCommand.mock.calls).toEqual([['اقلام 2'], ['اولی']]);
  await screen.unmount();
  await show(message(''), props);
  expect(screen.getByTestId('assistant-choices-m-0-2')).toBeDisabled();
});

// Two separate reasons: the message is no longer the newest, or commands are not allowed at all.
test.each([{ isNewest: false }, { isNewest: true, canCommand: false }])(
  'nothing can be chosen with %j',
  async (props) => {
    // Replies are given just in the second case, where `canCommand` has to keep them away.
    await show(message('الف'), {
      cards: [card('c', { kind: 'choices', choices: choices() })],
      replies: props.canCommand === false ? [{ label: 'بله', text: 'بله' }] : [],
      ...props,
    });
    expect(screen.getByTestId('assistant-choices-m-0-1')).toBeDisabled();
    expect(has('assistant-reply-بله')).toBe(false);
  },
);

test('the face follows the list until it meets the end of its message', async () => {
  const scrollY = new Animated.Value(0);
  await showInApp(
    <MessageScrollContext value={scrollY}>
      <MessageTopContext value={100}>
        <AssistantBubble message={message('سلام')} getSessionId={() => null} />
      </MessageTopContext>
    </MessageScrollContext>,
  );
  // Nothing is laid out in tests, so the height is reported by hand. 360 less the 60 of the side
  // block leaves 300 to slide.
  await fireEvent(screen.getByTestId('assistant-message-m'), 'layout', {
    nativeEvent: { layout: { height: 360 } },
  });
  const offsets = [];
  for (const offset of [50, 150, 900]) {
    await act(async () => scrollY.setValue(offset));
    offsets.push(screen.getByTestId('assistant-side-m').props.style.transform[0].translateY);
  }
  // Before the top at 100 it rests, at 150 it has moved by 50, and far beyond it stops at 300.
  expect(offsets).toEqual([0, 50, 300]);
});
