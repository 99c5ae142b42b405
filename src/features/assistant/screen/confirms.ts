import { normalizeSearchText } from '@/core/text/searchText';
import type { CardsByMessage } from '../chat/records';
import { NAMELESS } from '../protocol/payloads';
import type { ConfirmLine, ConfirmRequest, ReceiptQuestions } from '../protocol/records';

/** The goods of a purchase; none for a receipt, or where the request does not say all of them. */
function goodsOf({ preview: { stores } }: ConfirmRequest): readonly ConfirmLine[] {
  const lines = stores?.map((store) => store.lines ?? []) ?? [];
  return lines.every(({ length }) => length) ? lines.flat() : [];
}

const namesOf = ({ name, part_number: partNumber }: ConfirmLine) =>
  [name === NAMELESS ? '' : name, partNumber ?? ''].map(normalizeSearchText);

/** As far as both say what they are: the price and the number of pieces may differ. */
function isSameGood(one: ConfirmLine, other: ConfirmLine): boolean {
  const others = namesOf(other);
  return namesOf(one).every((name, index) => !name || !others[index] || name === others[index]);
}

const isAmong = (goods: readonly ConfirmLine[], good: ConfirmLine) =>
  goods.some((other) => isSameGood(good, other));

/** What was corrected or asked for again comes in a new request, with all the goods of the old one. */
function isReplacedBy(request: ConfirmRequest, later: ConfirmRequest): boolean {
  if (later.action_id === request.action_id || later.preview.kind !== request.preview.kind) return false;
  const goods = goodsOf(later);
  return goodsOf(request).every((good) => isAmong(goods, good));
}

/** Those whose place a later one has taken. Purchases of other goods stand beside each other. */
export const supersededRequests = (requests: readonly ConfirmRequest[]): ReadonlySet<string> =>
  new Set(
    requests.flatMap((request, index) =>
      requests.slice(index + 1).some((later) => isReplacedBy(request, later)) ? request.action_id : [],
    ),
  );

/** The newest request that still waits: it stays in sight above the composer. `settled` holds what need not wait. */
export const pinnedConfirm = (
  requests: readonly ConfirmRequest[],
  settled: (actionId: string) => boolean,
): ConfirmRequest | undefined =>
  requests.findLast(({ action_id: id, state }) => (!state || state.status === 'pending') && !settled(id));

/** Whether both together might order or register something twice. */
function mayDoubleIt(one: ConfirmRequest, other: ConfirmRequest): boolean {
  if (one.preview.kind !== other.preview.kind) return false;
  const [goods, others] = [goodsOf(one), goodsOf(other)];
  return !goods.length || !others.length || goods.some((good) => isAmong(others, good));
}

/** The others that might order or register the same. */
export function othersLike(requests: readonly ConfirmRequest[], actionId: string): ConfirmRequest[] {
  const done = requests.find(({ action_id: id }) => id === actionId);
  return requests.filter((other) => done && other !== done && mayDoubleIt(done, other));
}

/** Of which of the unsettled ones it must be known first what has come, before that request can be decided. */
export const holderIn = (
  unsettled: readonly ConfirmRequest[],
  request: ConfirmRequest,
): ConfirmRequest | undefined =>
  unsettled.includes(request) ? undefined : unsettled.find((other) => mayDoubleIt(other, request));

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
