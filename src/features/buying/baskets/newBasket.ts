import { sessionStore } from '@/core/session/session';
import { creation } from '@/core/writes/kinds';
import type { Form } from '@/core/writes/write';
import { addBasket, fetchBaskets } from './api';
import type { BasketRow, NewBasket } from './records';

const trimmed = (title: string | null | undefined) => (title ?? '').trim();

/** What tells a new basket among the drafts. One that was filled already is somebody else's, or not new any more. */
export const newBasketRow = {
  idOf: ({ orderHeaderId }: BasketRow) => orderHeaderId,
  isOf: (draft: BasketRow, { ownerNetworkId, title, defaultListHeaderId }: NewBasket) =>
    draft.storeId === ownerNetworkId &&
    trimmed(draft.title) === trimmed(title) &&
    (!!defaultListHeaderId || !draft.itemCount),
};

const unfinished = new Map<string, string>();
const keyOf = (purpose: readonly unknown[]) => JSON.stringify([sessionStore.sessionId(), ...purpose]);

/** Baskets that were made for something that has not gone into them yet: the next try goes on with them. */
export const unfinishedBaskets = {
  find: (purpose: readonly unknown[], drafts: readonly BasketRow[]) =>
    drafts.find(({ orderHeaderId }) => orderHeaderId === unfinished.get(keyOf(purpose))),
  has: (purpose: readonly unknown[]) => unfinished.has(keyOf(purpose)),
  keep: (purpose: readonly unknown[], orderHeaderId: string) =>
    void unfinished.set(keyOf(purpose), orderHeaderId),
  finish: (purpose: readonly unknown[]) => void unfinished.delete(keyOf(purpose)),
};

const purposeOf = ({ kind, ownerNetworkId, title }: NewBasket) => [
  'newBasket',
  kind,
  ownerNetworkId,
  trimmed(title),
];

/** Nobody fills in a form for such a basket: each try goes on with the one before. */
const EVERY_TRY: Form = {};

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
  const { kind } = input;
  const purpose = purposeOf(input);
  let given = drafts;
  if (unfinishedBaskets.has(purpose)) {
    given ??= await fetchBaskets(kind);
    const leftover = unfinishedBaskets.find(purpose, given);
    if (leftover && (await isUntouched(leftover))) return leftover;
  }

  let before: readonly BasketRow[] = [];
  const open = creation<NewBasket, BasketRow, BasketRow>({
    ...newBasketRow,
    record: () => purpose,
    async read() {
      before = given ?? (await fetchBaskets(kind));
      given = undefined;
      return before;
    },
    async send() {
      await addBasket(input);
      // The server does not say which basket it made.
      const known = new Set(before.map(newBasketRow.idOf));
      const made = (await fetchBaskets(kind)).find(
        (draft) =>
          !known.has(draft.orderHeaderId) &&
          draft.storeId === input.ownerNetworkId &&
          (!trimmed(input.title) || trimmed(draft.title) === trimmed(input.title)),
      );
      if (!made) throw new Error(failure);
      return made;
    },
    found: (draft) => draft,
  });
  const basket = await open(input, EVERY_TRY);
  unfinishedBaskets.keep(purpose, basket.orderHeaderId);
  return basket;
}

/** The basket is as it was asked for: the next one will be another. */
export function finishNewBasket(input: NewBasket): void {
  unfinishedBaskets.finish(purposeOf(input));
}
