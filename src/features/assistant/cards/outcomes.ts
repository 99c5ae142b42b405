import { useSyncExternalStore } from 'react';
import type { AssistantCard } from '../chat/records';
import { preparingOf } from '../receipts/preparing';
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

/** Whether something has come of one of the cards, or may still come of it. */
export const useHasOutcome = (cards: readonly AssistantCard[]): boolean =>
  useSyncExternalStore(
    (tell) => {
      const leave = cards.map((card) => stateOf(card)?.subscribe(tell));
      return () => {
        for (const unsubscribe of leave) unsubscribe?.();
      };
    },
    () => cards.some(hasOutcome),
  );
