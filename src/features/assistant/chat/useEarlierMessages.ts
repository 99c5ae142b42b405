/*
 * Reads the stored history of a session on demand and keeps the part that precedes the messages
 * now on the screen. The user's questions since the opening serve to find where that part ends.
 * Its cards go to the caller through a callback, and its messages stay in the state here.
 */
import { useState } from 'react';
import type { ConversationMessage } from '../conversation/records';
import { fetchHistory } from '../protocol/api';
import { cardsOf, entriesBefore, historyToMessages, textOf } from './history';
import { type AssistantBoot, type CardsByMessage, type EarlierMessages, USER_ID } from './records';

const NONE: readonly ConversationMessage[] = [];

type Reading = { messages: readonly ConversationMessage[]; failure: unknown; isReading: boolean };

async function readBefore(sessionId: string, since: readonly ConversationMessage[]) {
  const history = (await fetchHistory(sessionId)) ?? [];
  const asked = since.filter(({ participantId }) => participantId === USER_ID).map(textOf);
  const entries = entriesBefore(history, asked);
  const cards = cardsOf(entries);
  return { messages: historyToMessages(entries, cards), cards };
}

/** What was said before a conversation was opened, where it could not be read at once. */
export function useEarlierMessages(
  boot: AssistantBoot,
  /** What was said since. */
  getMessages: () => readonly ConversationMessage[],
  onCards: (cards: CardsByMessage) => void,
): EarlierMessages & { messages: readonly ConversationMessage[] } {
  // Starts with the failure of the opening, so the screen can tell from the beginning that
  // something is left to read.
  const [reading, setReading] = useState<Reading>({
    messages: NONE,
    failure: boot.failure,
    isReading: false,
  });
  const read = async () => {
    // Without a session there is no history to ask for, and a reading under way is not doubled.
    if (!boot.sessionId || reading.isReading) return;
    setReading({ ...reading, isReading: true });
    try {
      const { messages, cards } = await readBefore(boot.sessionId, getMessages());
      // The cards go first, so that the messages are not drawn without them.
      onCards(cards);
      setReading({ messages, failure: undefined, isReading: false });
    } catch (failure) {
      // Messages already read stay; the failure is replaced and a new attempt becomes possible.
      setReading({ ...reading, failure, isReading: false });
    }
  };
  return { ...reading, read };
}
