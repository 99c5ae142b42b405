import { createObservable } from '@/core/observable';
import type { CardRefresh } from './cardRefresh';
import type { AssistantCard, CardsByMessage } from './records';

let lastCardId = 0;
export const nextCardId = () => {
  lastCardId += 1;
  return `card-${lastCardId}`;
};

/** The cards of a conversation, by message. What is meant for no message changes nothing. */
export function createMessageCards(initial: CardsByMessage) {
  const all = createObservable(initial);
  const latestRefreshes = new Map<string, object>();

  const of = (messageId: string | null) => all.get().get(messageId ?? '') ?? [];

  function set(messageId: string | null, cards: readonly AssistantCard[]) {
    if (messageId === null || cards === of(messageId)) return;
    const changed = new Map(all.get());
    if (cards.length) changed.set(messageId, cards);
    else changed.delete(messageId);
    all.set(changed);
  }

  return {
    all,
    of,
    set,
    /** In the place of the one with its id, or as the last. */
    put(messageId: string | null, card: AssistantCard) {
      const cards = of(messageId);
      const isThere = cards.some(({ id }) => id === card.id);
      set(messageId, isThere ? cards.map((old) => (old.id === card.id ? card : old)) : [...cards, card]);
    },
    /** Of several refreshes of the same card the last one counts, and only while it is still wanted. */
    async refresh(messageId: string, cardIndex: number, load: CardRefresh, isWanted: () => boolean) {
      const card = of(messageId)[cardIndex];
      const loading = card && load(card);
      if (!card || !loading) return;
      const request = {};
      latestRefreshes.set(card.id, request);
      const content = await loading;
      if (!isWanted() || latestRefreshes.get(card.id) !== request) return;
      set(
        messageId,
        of(messageId).map((old) => (old.id === card.id ? { ...content, id: card.id } : old)),
      );
    },
  };
}
