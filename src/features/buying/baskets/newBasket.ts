import { writeOnce } from '@/core/lostAnswers';
import { sessionStore } from '@/core/session';
import { isLost } from '@/core/writes/failures';
import { addBasket, fetchBaskets } from './api';
import type { BasketRow, NewBasket } from './records';

/**
 * Creating a basket takes several requests, as the server does not say which basket it made. When a later one
 * fails, the drafts that stood before are remembered, so that the next try finds the basket that was made and
 * goes on with it.
 */
const unfinished = new Map<string, ReadonlySet<string>>();
let unfinishedSession: number | null = null;

const trimmed = (title: string | null | undefined) => (title ?? '').trim();
const keyOf = ({ kind, ownerNetworkId, title }: NewBasket) =>
  JSON.stringify([kind, ownerNetworkId, trimmed(title)]);

function attempts() {
  const session = sessionStore.sessionId();
  if (session !== unfinishedSession) unfinished.clear();
  unfinishedSession = session;
  return unfinished;
}

export const idsOf = (baskets: readonly BasketRow[]): ReadonlySet<string> =>
  new Set(baskets.map(({ orderHeaderId }) => orderHeaderId));

/** The basket that was made as asked for, among drafts that were not all known before. */
export function newBasketIn(
  drafts: readonly BasketRow[],
  known: ReadonlySet<string>,
  { ownerNetworkId, title }: NewBasket,
): BasketRow | undefined {
  const wanted = trimmed(title);
  return drafts.find(
    (draft) =>
      draft.storeId === ownerNetworkId &&
      !known.has(draft.orderHeaderId) &&
      (!wanted || trimmed(draft.title) === wanted),
  );
}

type Options = {
  /** The drafts of the kind, when the caller has just read them. */
  drafts?: readonly BasketRow[];
  /** Whether a basket left by an earlier try is still as that try left it. */
  isUntouched: (basket: BasketRow) => boolean | Promise<boolean>;
  /** The message when the server made no basket. */
  failure: string;
};

/** The new basket, or the one that an earlier, unfinished try has made. Call `finishNewBasket` at the end. */
export async function openNewBasket(
  input: NewBasket,
  { drafts, isUntouched, failure }: Options,
): Promise<BasketRow> {
  const key = keyOf(input);
  const before = drafts ?? (await fetchBaskets(input.kind));
  const earlier = attempts().get(key);
  const leftover = earlier && newBasketIn(before, earlier, input);
  if (leftover && (await isUntouched(leftover))) return leftover;

  const known = idsOf(before);
  const findMade = async () => newBasketIn(await fetchBaskets(input.kind), known, input);
  attempts().set(key, known);
  try {
    await writeOnce(addBasket(input), async () => !!(await findMade()));
  } catch (error) {
    // Without an answer the basket may still be made.
    if (!isLost(error)) attempts().delete(key);
    throw error;
  }
  const basket = await findMade();
  if (!basket) throw new Error(failure);
  return basket;
}

/** The basket is as it was asked for: the next one will be another. */
export function finishNewBasket(input: NewBasket): void {
  attempts().delete(keyOf(input));
}
