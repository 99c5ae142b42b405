import { useSyncExternalStore } from 'react';
import type { AssistantCard } from '../chat/records';
import { isCorrected, preparingOf } from '../receipts/preparing';
import { decidingOf, isConfirmed } from './confirm/deciding';

/**
 * Something has come of the card, or may still come of it: an order, a receipt. Nothing else in the conversation tells
 * of it, or keeps it from being done twice.
 */
export function hasOutcome(card: AssistantCard): boolean {
  if (card.kind === 'confirm') return isConfirmed(decidingOf(card.confirm).get());
  if (card.kind !== 'receipt') return false;
  const { mode } = preparingOf(card.receipt).get();
  return mode === 'confirm' || mode === 'done';
}

const stateOf = (card: AssistantCard) => {
  if (card.kind === 'confirm') return decidingOf(card.confirm);
  return card.kind === 'receipt' ? preparingOf(card.receipt) : null;
};

const useSome = (cards: readonly AssistantCard[], holds: (card: AssistantCard) => boolean): boolean =>
  useSyncExternalStore(
    (tell) => {
      const leave = cards.map((card) => stateOf(card)?.subscribe(tell));
      return () => {
        for (const unsubscribe of leave) unsubscribe?.();
      };
    },
    () => cards.some(holds),
  );

/** Whether something has come of one of the cards, or may still come of it. */
export const useHasOutcome = (cards: readonly AssistantCard[]) => useSome(cards, hasOutcome);

/**
 * Whether a receipt was corrected or registered in its card. The assistant doesn't know of it: told to go on, it would
 * register what it has read, or the same once more.
 */
export const useHasOwnReceipt = (cards: readonly AssistantCard[]) =>
  useSome(cards, (card) => card.kind === 'receipt' && (hasOutcome(card) || isCorrected(card.receipt)));
