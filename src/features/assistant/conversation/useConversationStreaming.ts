/*
 * Runs one exchange: adds the user's message, adds an empty reply and fills that reply under its
 * id until it is complete or has failed. The provider decides between a stream of pieces and a
 * single answer. The id of the active reply ties stopping and the streaming flag to the latest
 * question, even if an older exchange ends after it.
 */
import { useState } from 'react';
import { useLatest } from '@/core/useLatest';
import { messageOfFailure } from './failures';
import type { ConversationMessage, ConversationProvider, ConversationSession, MessagePart } from './records';
import type { AddMessage, UpdateMessage } from './useConversationMessages';

const FAILED = 'Failed to generate a reply.';

type StreamingOptions = {
  provider: ConversationProvider;
  session: ConversationSession;
  userParticipantId: string;
  assistantParticipantId: string;
  addMessage: AddMessage;
  updateMessage: UpdateMessage;
  setTyping?: (participantId: string, isTyping: boolean) => void;
};

let lastId = 0;
/** Unique over all conversations of the process. */
function nextMessageId(author: 'user' | 'assistant'): string {
  lastId += 1;
  return `${author}-${lastId}`;
}

const textParts = (text: string): MessagePart[] => [{ type: 'text', text }];

/** Sends what the user says and writes the reply into a message while it comes. */
export function useConversationStreaming(options: StreamingOptions) {
  const latest = useLatest(options);
  const [isStreaming, setIsStreaming] = useState(false);

  const [operations] = useState(() => {
    // Lives in the closure and not in state, so a stop right after sending finds it without
    // waiting for a render.
    let activeReplyId: string | null = null;

    async function sendMessage(text: string, extraParts: readonly MessagePart[] = []): Promise<void> {
      // Provider and callbacks are taken once, so the whole exchange uses the same ones even if
      // the options change meanwhile.
      const sending = latest.current;
      const { provider, assistantParticipantId, addMessage, updateMessage, setTyping } = sending;
      const createdAt = new Date().toISOString();
      const message: ConversationMessage = {
        id: nextMessageId('user'),
        participantId: sending.userParticipantId,
        createdAt,
        status: 'complete',
        parts: [...textParts(text), ...extraParts],
      };
      addMessage(message);

      const replyId = nextMessageId('assistant');
      activeReplyId = replyId;
      setIsStreaming(true);
      addMessage({
        id: replyId,
        participantId: assistantParticipantId,
        createdAt,
        status: 'streaming',
        parts: textParts(''),
      });
      setTyping?.(assistantParticipantId, true);

      // This session was taken before the question was added, so its messages do not include it;
      // the question travels beside it.
      const request = { session: sending.session, message };
      try {
        if (provider.capabilities.streaming) {
          let reply = '';
          for await (const { delta, done } of provider.streamMessage(request)) {
            reply += delta;
            // Each update carries the whole text so far: the pieces "Hel" and "lo" give "Hel",
            // then "Hello".
            const parts = textParts(reply);
            updateMessage(replyId, (old) => ({ ...old, status: done ? 'complete' : 'streaming', parts }));
            // Leaving the loop also closes the iterator, so nothing after the final piece is read.
            if (done) break;
          }
        } else {
          const reply = await provider.sendMessage(request);
          // The placeholder's id is kept over that of the provider, since later updates look the
          // message up by it.
          updateMessage(replyId, () => ({ ...reply, id: replyId, status: 'complete' }));
        }
      } catch (failure) {
        const errorMessage = messageOfFailure(failure, FAILED);
        // The parts are left alone, so text that arrived before the failure stays readable.
        updateMessage(replyId, (old) => ({ ...old, status: 'error', errorMessage }));
      } finally {
        // A later question may have taken the place of this one meanwhile.
        if (activeReplyId === replyId) {
          setTyping?.(assistantParticipantId, false);
          activeReplyId = null;
          setIsStreaming(false);
        }
      }
    }

    function stopGeneration(): void {
      // Does nothing when no reply is active. It does not touch the flag itself: that falls when
      // the exchange ends.
      if (activeReplyId) latest.current.provider.stopGeneration(activeReplyId);
    }

    return { sendMessage, stopGeneration };
  });

  return { isStreaming, ...operations };
}
