import { sessionStore } from '@/core/session/session';
import { creation } from '@/core/writes/kinds';
import type { Form } from '@/core/writes/write';
import type { BuyingKind } from '../../orders/kinds';
import { addBasket, fetchAllLines, fetchBaskets } from './api';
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

/** An item that was to go into a basket; an answer that was lost may have left it there. */
type Filling = { itemId: string; qtys: readonly number[]; form: Form };
type Unfinished = { orderHeaderId: string; title?: string | null; filling?: Filling };

const unfinished = new Map<string, Unfinished>();
const keyOf = (purpose: readonly unknown[]) => JSON.stringify([sessionStore.sessionId(), ...purpose]);

/** Baskets that were made for something that has not gone into them yet: the next try goes on with them. */
export const unfinishedBaskets = {
  /**
   * The basket of an earlier try while it is as that try left it: whoever has renamed or filled it since uses it for
   * something else. `held`: the item has arrived after all.
   */
  async find(
    purpose: readonly unknown[],
    { kind, itemId, drafts }: { kind: BuyingKind; itemId?: string; drafts?: readonly BasketRow[] },
  ): Promise<(Unfinished & { held: boolean }) | undefined> {
    const left = unfinished.get(keyOf(purpose));
    if (!left) return undefined;
    const { orderHeaderId, title, filling } = left;
    const draft = (drafts ?? (await fetchBaskets(kind))).find((one) => one.orderHeaderId === orderHeaderId);
    if (!draft || trimmed(draft.title) !== trimmed(title)) return undefined;
    // A campaign puts its items in without a quantity.
    const filled = (await fetchAllLines(orderHeaderId)).lines.filter(({ qty }) => qty);
    const isOwn = filled.every(
      ({ msbiId, qty }) =>
        msbiId === itemId && filling?.itemId === itemId && filling?.qtys.includes(qty ?? 0),
    );
    return isOwn ? { ...left, held: filled.length > 0 } : undefined;
  },
  keep: (purpose: readonly unknown[], basket: Unfinished) => void unfinished.set(keyOf(purpose), basket),
  finish: (purpose: readonly unknown[]) => void unfinished.delete(keyOf(purpose)),
};

/** Nobody fills in a form for such a basket: each try goes on with the one before. */
const EVERY_TRY: Form = {};

type Options = {
  /** The drafts of the kind, when the caller has just read them. */
  drafts?: readonly BasketRow[];
  /** The message when the server made no basket. */
  failure: string;
};

/** Makes a basket and gives it, which the service doesn't. */
export function openNewBasket(input: NewBasket, { drafts, failure }: Options): Promise<BasketRow> {
  const { kind, ownerNetworkId, title, requestedOwnerSourceId } = input;
  let given = drafts;
  let before: readonly BasketRow[] = [];
  const open = creation<NewBasket, BasketRow, BasketRow>({
    ...newBasketRow,
    record: () => ['newBasket', kind, ownerNetworkId, trimmed(title), requestedOwnerSourceId || null],
    async read() {
      before = given ?? (await fetchBaskets(kind));
      given = undefined;
      return before;
    },
    async send() {
      await addBasket(input);
      const known = new Set(before.map(newBasketRow.idOf));
      const made = (await fetchBaskets(kind)).find(
        (draft) =>
          !known.has(draft.orderHeaderId) &&
          draft.storeId === ownerNetworkId &&
          (!trimmed(title) || trimmed(draft.title) === trimmed(title)),
      );
      if (!made) throw new Error(failure);
      return made;
    },
    found: (draft) => draft,
  });
  return open(input, EVERY_TRY);
}
