import type { CardsByMessage } from '../chat/records';
import type { ConfirmRequest, ReceiptQuestions } from '../protocol/records';

/** A request that was corrected or made again comes anew: of each kind only the newest still stands. */
export function supersededRequests(requests: readonly ConfirmRequest[]): ReadonlySet<string> {
  const newest = new Map(requests.map(({ preview, action_id }) => [preview.kind, action_id]));
  const standing = new Set(newest.values());
  return new Set(requests.map(({ action_id }) => action_id).filter((id) => !standing.has(id)));
}

/** What waits for a confirmation, in the order of the conversation. */
export const confirmsIn = (cards: CardsByMessage): ConfirmRequest[] =>
  [...cards.values()].flat().flatMap((card) => (card.kind === 'confirm' ? card.confirm : []));

/** The newest request that still waits: it stays in sight above the composer. `settled` holds what need not wait. */
export const pinnedConfirm = (
  requests: readonly ConfirmRequest[],
  settled: (actionId: string) => boolean,
): ConfirmRequest | undefined =>
  requests.findLast(({ action_id: id, state }) => (!state || state.status === 'pending') && !settled(id));

/** Of which of the unsettled ones it must be known first what has come, before that request can be decided. */
export const holderIn = (
  unsettled: readonly ConfirmRequest[],
  request: ConfirmRequest,
): ConfirmRequest | undefined =>
  unsettled.includes(request)
    ? undefined
    : unsettled.find(({ preview }) => preview.kind === request.preview.kind);

/**
 * The questions whose answers can still be corrected: the last ones, until another receipt is read or something has
 * come of the request that was made of the answers.
 */
export function correctableQuestions(
  cards: CardsByMessage,
  isOpen: (request: ConfirmRequest) => boolean,
): ReceiptQuestions | null {
  let last: ReceiptQuestions | null = null;
  for (const card of [...cards.values()].flat()) {
    if (card.kind === 'questions') last = card.questions;
    const isPast =
      card.kind === 'receipt' ||
      (card.kind === 'confirm' && card.confirm.preview.kind === 'receipt' && !isOpen(card.confirm));
    if (isPast) last = null;
  }
  return last;
}
