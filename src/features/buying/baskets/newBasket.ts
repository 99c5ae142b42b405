import { sessionStore } from '@/core/session/session';
import { defineWrite } from '@/core/writes/defineWrite';
import { lateTriesFor } from '@/core/writes/late';
import type { Opening } from '@/core/writes/write';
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

type Unfinished = {
  title?: string | null;
  /** The item that was to go into it; an answer that was lost may have left it there. */
  filling?: { itemId: string; qtys: readonly number[]; form: Opening };
};
type Left = Unfinished & { orderHeaderId: string };

/** By their ids. `purpose`: what they are for besides the item; `at`: when that was last tried. */
const unfinished = new Map<string, Unfinished & { purpose: string; at: number }>();
const keyOf = (purpose: readonly unknown[]) => JSON.stringify([sessionStore.sessionId(), ...purpose]);

/** Baskets that were made for something that has not gone into them yet: the next try goes on with them. */
export const unfinishedBaskets = {
  /**
   * The basket in which an earlier try has left the item or still may, and else an empty one. Whoever has renamed or
   * filled it since uses it for something else, and whoever has seen in the list that it got its campaign after all wants
   * another one. `held`: the item has arrived after all.
   */
  async find(
    purpose: readonly unknown[],
    { kind, itemId, sawAt = 0 }: { kind: BuyingKind; itemId?: string; sawAt?: number },
  ): Promise<(Left & { held: boolean }) | undefined> {
    const left = [...unfinished].filter(([, one]) => one.purpose === keyOf(purpose));
    if (!left.length) return undefined;
    const drafts = new Map((await fetchBaskets(kind)).map((draft) => [draft.orderHeaderId, draft]));
    const isFor = ({ filling }: Unfinished) => filling?.itemId === itemId;
    const itsOwnFirst = left.sort(([, one], [, other]) => Number(isFor(other)) - Number(isFor(one)));
    for (const [orderHeaderId, one] of itsOwnFirst) {
      const draft = drafts.get(orderHeaderId);
      const isOver = draft?.isCampaignBasket && sawAt > one.at;
      if (!draft || isOver || trimmed(draft.title) !== trimmed(one.title)) continue;
      // A campaign puts its items in without a quantity.
      const filled = (await fetchAllLines(orderHeaderId)).lines.filter(({ qty }) => qty);
      const isUsable = isFor(one)
        ? filled.every(({ msbiId, qty }) => msbiId === itemId && one.filling?.qtys.includes(qty ?? 0))
        : !filled.length && !lateTriesFor(['basket', orderHeaderId]).length;
      if (isUsable) return { ...one, orderHeaderId, held: filled.length > 0 };
    }
    return undefined;
  },
  keep: (purpose: readonly unknown[], { orderHeaderId, ...basket }: Left) =>
    void unfinished.set(orderHeaderId, { ...basket, purpose: keyOf(purpose), at: Date.now() }),
  finish: (orderHeaderId: string) => void unfinished.delete(orderHeaderId),
};

/** `failure`: the message when the service made no basket. */
type OwnBasket = NewBasket & { failure: string };

const open = defineWrite<OwnBasket, readonly BasketRow[], BasketRow>({
  record: ({ kind, ownerNetworkId, title, requestedOwnerSourceId }) => [
    'newBasket',
    kind,
    ownerNetworkId,
    trimmed(title),
    requestedOwnerSourceId || null,
  ],
  read: ({ kind }) => fetchBaskets(kind),
  judge(drafts, basket, { lost }) {
    const { kind, ownerNetworkId, title, failure } = basket;
    const newIn = (now: readonly BasketRow[], before: readonly BasketRow[]) => {
      const known = new Set(before.map(newBasketRow.idOf));
      return now.filter((draft) => !known.has(draft.orderHeaderId));
    };
    // Another one that has appeared since is somebody's own, and nobody has to be asked about it.
    const left = lost?.before && newIn(drafts, lost.before).find((draft) => newBasketRow.isOf(draft, basket));
    if (left) return { found: left };
    return {
      async send() {
        await addBasket(basket);
        const made = newIn(await fetchBaskets(kind), drafts).find(
          (draft) =>
            draft.storeId === ownerNetworkId && (!trimmed(title) || trimmed(draft.title) === trimmed(title)),
        );
        if (!made) throw new Error(failure);
        return made;
      },
    };
  },
});

/** Nobody fills in a form for such a basket: each try goes on with the one before. */
const EVERY_TRY: Opening = {};

/** Makes a basket and gives its id, which the service doesn't. */
export const openNewBasket = async (basket: OwnBasket): Promise<string> =>
  (await open(basket, EVERY_TRY)).orderHeaderId;
