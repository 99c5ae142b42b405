import { ApiError } from '@/core/envelope';
import { sessionStore } from '@/core/session';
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
  const title = trimmed(input.title);
  const before = drafts ?? (await fetchBaskets(input.kind));
  const newIn = (rows: readonly BasketRow[], known: ReadonlySet<string>) =>
    rows.find(
      (row) =>
        row.storeId === input.ownerNetworkId &&
        !known.has(row.orderHeaderId) &&
        (!title || trimmed(row.title) === title),
    );

  const earlier = attempts().get(key);
  const leftover = earlier && newIn(before, earlier);
  if (leftover && (await isUntouched(leftover))) return leftover;

  const known = new Set(before.map(({ orderHeaderId }) => orderHeaderId));
  attempts().set(key, known);
  try {
    await addBasket(input);
  } catch (error) {
    // Refused. Without any answer the basket may have been made all the same.
    if (error instanceof ApiError && error.status !== undefined) attempts().delete(key);
    throw error;
  }
  const basket = newIn(await fetchBaskets(input.kind), known);
  if (!basket) throw new Error(failure);
  return basket;
}

/** The basket is as it was asked for: the next one will be another. */
export function finishNewBasket(input: NewBasket): void {
  attempts().delete(keyOf(input));
}
