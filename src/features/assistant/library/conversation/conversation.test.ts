/*
 * Tests the conversation hooks together with the mock provider and the reaction toggle.
 * openConversation mounts the message, typing and streaming hooks as one chat, and heldStream
 * gives a test control over when each piece of a reply arrives. A test sends, hands over pieces,
 * and reads the chat's state between them, so the states in the middle of a reply can be checked
 * as well as the end. The last tests cover a list that changes owner, the prompt and the
 * reactions.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useState } from 'react';
import type { ConversationMessage, ConversationProvider, StreamDelta } from '../../conversation/records';
import { useConversationMessages } from '../../conversation/useConversationMessages';
import { useConversationStreaming } from '../../conversation/useConversationStreaming';
import { kitWarnings, resetWarnOnceCache } from '../../conversation/warnOnce';
import { createMockConversationProvider } from './mockProvider';
import { toggleReaction } from './toggleReaction';
import { useConversationPrompt } from './useConversationPrompt';
import { useConversationTyping } from './useConversationTyping';

const session = { id: 'session', status: 'active', participants: [], messages: [] };

/**
 * The mock with its stream replaced; its capabilities still say that it streams.
 */
const streamOf = (streamMessage: ConversationProvider['streamMessage']): ConversationProvider => ({
  ...createMockConversationProvider(),
  streamMessage,
});

/**
 * Returns the live result, not a snapshot: read current again after each act, for every render
 * replaces it.
 */
async function openConversation(provider: ConversationProvider) {
  const { result } = await renderHook(() => {
    const { messages, addMessage, updateMessage } = useConversationMessages();
    const { typingParticipantIds, setTyping } = useConversationTyping();
    const streaming = useConversationStreaming({
      provider,
      session,
      userParticipantId: 'user',
      assistantParticipantId: 'assistant',
      addMessage,
      updateMessage,
      setTyping,
    });
    return { messages, typingParticipantIds, ...streaming };
  });
  return result;
}

/** A stream whose pieces the test lets go. */
function heldStream() {
  // Does nothing until the stream is first asked for a piece; from then on it holds the resolver
  // of the latest wait.
  let hand: (piece: StreamDelta | Error) => void = () => {};
  async function* stream() {
    for (;;) {
      // The resolver is set as soon as the reader asks for the next piece. A piece handed over
      // before that is lost, since it meets the empty function or a promise that is already
      // settled.
      const piece = await new Promise<StreamDelta | Error>((resolve) => {
        hand = resolve;
      });
      // An Error goes through the same channel as the pieces and breaks the stream where the
      // reader waits.
      if (piece instanceof Error) throw piece;
      yield piece;
    }
  }
  // The inner call looks up hand when it runs, so it reaches the newest resolver. The async act
  // lets the reader take the piece and the hooks render before the test goes on.
  return { stream, hand: (piece: StreamDelta | Error) => act(async () => hand(piece)) };
}

/**
 * A part that isn't text gives false, so an unexpected kind of part fails the comparison.
 */
const said = ({ parts }: ConversationMessage) => parts.map((part) => part.type === 'text' && part.text);

test('a reply grows in its own message until its last piece', async () => {
  const { stream, hand } = heldStream();
  const chat = await openConversation(streamOf(stream));
  let ended = false;
  await act(async () => {
    // Not awaited: the promise settles with the end of the reply, and no piece has been handed
    // over yet, so waiting here would hang the test.
    chat.current.sendMessage('  سلام ').then(() => {
      ended = true;
    });
  });
  expect(chat.current).toMatchObject({ isStreaming: true, typingParticipantIds: ['assistant'] });
  // The user's text keeps its blanks here; the trimming belongs to the prompt hook. The reply's
  // message is there, empty, before its first piece.
  expect(chat.current.messages).toMatchObject([
    { participantId: 'user', status: 'complete', parts: [{ text: '  سلام ' }] },
    { participantId: 'assistant', status: 'streaming', parts: [{ text: '' }] },
  ]);
  await hand({ delta: 'در', done: false });
  const [question, partial] = chat.current.messages;
  expect(said(partial!)).toEqual(['در']);
  await hand({ delta: 'ود', done: true });
  // toBe checks identity: the growing reply must leave the question's object as it is, while the
  // reply keeps its id from the first piece to the last.
  expect(chat.current.messages[0]).toBe(question);
  expect(chat.current.messages[1]).toMatchObject({ id: partial!.id, status: 'complete' });
  expect(said(chat.current.messages[1]!)).toEqual(['درود']);
  expect(chat.current).toMatchObject({ isStreaming: false, typingParticipantIds: [] });
  expect(ended).toBe(true);
});

// The second case holds an empty reason, which must arrive as an empty string and not be replaced
// by another text.
test.each([
  [new Error('قطع شد'), 'قطع شد'],
  [new Error(''), ''],
])('a broken stream keeps its text and says why: %s', async (failure, errorMessage) => {
  const { stream, hand } = heldStream();
  const chat = await openConversation(streamOf(stream));
  await act(async () => void chat.current.sendMessage('?'));
  await hand({ delta: 'نیمه', done: false });
  await hand(failure);
  expect(chat.current.messages[1]).toMatchObject({
    status: 'error',
    errorMessage,
    parts: [{ text: 'نیمه' }],
  });
  expect(chat.current.isStreaming).toBe(false);
});

test('the end of an earlier reply leaves the later one running', async () => {
  const first = heldStream();
  const second = heldStream();
  const streams = [first.stream, second.stream];
  // Each send takes the next stream, so the first message gets the first reply and the second the
  // second.
  const chat = await openConversation(streamOf(() => streams.shift()!()));
  await act(async () => void chat.current.sendMessage('1'));
  await act(async () => void chat.current.sendMessage('2'));
  // Only the first reply ends here. The assistant is still typing, because the second is open.
  await first.hand({ delta: '', done: true });
  expect(chat.current).toMatchObject({ isStreaming: true, typingParticipantIds: ['assistant'] });
  await second.hand({ delta: '', done: true });
  expect(chat.current.isStreaming).toBe(false);
  // Two questions and two replies make four messages, and none may share an id even when sent
  // close together.
  expect(new Set(chat.current.messages.map(({ id }) => id)).size).toBe(4);
});

test('the mock provider answers at once or word by word, and stops', async () => {
  const mock = createMockConversationProvider({ chunkDelayMs: 1 });
  // Without the streaming capability the hook asks for the whole answer through sendMessage.
  const whole = { ...mock, capabilities: { ...mock.capabilities, streaming: false } };
  const chat = await openConversation(whole);
  await act(async () => chat.current.sendMessage('one two'));
  expect(chat.current.messages[1]).toMatchObject({ status: 'complete', parts: [{ text: 'Echo: one two' }] });
  // The mock names its answer mock-…-reply, yet the message in the list keeps the id that the hook
  // gave it.
  expect(chat.current.messages[1]!.id).toMatch(/^assistant-\d+$/);

  const streamed = await openConversation(mock);
  await act(async () => {
    const sending = streamed.current.sendMessage('one two');
    // The stop comes before the first word is out. That word still arrives, since the mock looks
    // for a stop before its pause and not after it, so three words are cut to 'Echo:'.
    streamed.current.stopGeneration();
    await sending;
  });
  expect(streamed.current.messages[1]).toMatchObject({ status: 'complete', parts: [{ text: 'Echo:' }] });
});

test('an owner who takes the list over after mounting gets it, with one warning', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  kitWarnings.isOn = true;
  const { result } = await renderHook(() => {
    // Starts undefined, so the hook keeps the list itself until take hands it an array.
    const [owned, setOwned] = useState<readonly ConversationMessage[]>();
    return { take: setOwned, ...useConversationMessages({ messages: owned, onMessagesChange: setOwned }) };
  });
  await act(async () => result.current.take([]));
  const message = { id: 'a', participantId: 'user', createdAt: '', status: 'complete', parts: [] } as const;
  // Taken after the switch and compared below: adding a message must not change the function's
  // identity.
  const { addMessage } = result.current;
  await act(async () => addMessage(message));
  // No message has this id, so the list stays as it is and the updater's result appears nowhere.
  await act(async () => result.current.updateMessage('absent', () => ({ ...message, id: 'b' })));
  expect(result.current.messages).toEqual([message]);
  expect(result.current.addMessage).toBe(addMessage);
  expect(warn).toHaveBeenCalledTimes(1);
  // The switch and the set of shown keys belong to the module, and would otherwise carry over into
  // later tests.
  kitWarnings.isOn = false;
  resetWarnOnceCache();
  warn.mockRestore();
});

test('a prompt goes out once, trimmed, and never blank', async () => {
  const onSubmit = jest.fn();
  const { result } = await renderHook(() => useConversationPrompt({ onSubmit }));
  // All four calls run before the next render, so submit must read the newest value and not the
  // drawn one. The first finds nothing, the second sends, and the third finds the prompt already
  // emptied.
  await act(async () => {
    result.current.submit();
    result.current.setPromptValue('  سلام ');
    result.current.submit();
    result.current.submit();
  });
  expect(onSubmit.mock.calls).toEqual([['سلام']]);
  expect(result.current.promptValue).toBe('');
});

test('reactions are given and taken back where they stand', () => {
  const bare: ConversationMessage = {
    id: 'a',
    participantId: 'u',
    createdAt: '',
    status: 'complete',
    parts: [],
  };
  const both = toggleReaction(toggleReaction(bare, '👍', 'ali'), '❤️', 'ali');
  // Sara joins the existing entry, so the thumb keeps its place before the heart.
  const joined = toggleReaction(both, '👍', 'sara');
  expect(joined.reactions).toEqual([
    { emoji: '👍', participantIds: ['ali', 'sara'] },
    { emoji: '❤️', participantIds: ['ali'] },
  ]);
  // The heart's last participant takes it back, and the entry goes with him rather than staying
  // with an empty list.
  expect(toggleReaction(joined, '❤️', 'ali').reactions).toEqual([joined.reactions![0]]);
  expect(bare.reactions).toBeUndefined();
});
