import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { ApiError } from '@/core/http/envelope';
import { api } from '@/core/http/services';
import { createObservable, useObservable } from '@/core/observable';
import { MINUTE_MS, type ShopId, useShopId } from '@/core/queries';
import { useSession } from '@/core/session/SessionProvider';
import { sessionStore } from '@/core/session/session';
import { defineWrite } from '@/core/writes/defineWrite';
import { isLost, shownText, skipToast } from '@/core/writes/failures';
import { fieldOf, settleFields, writeField } from '@/core/writes/fields';
import { lateTriesFor } from '@/core/writes/late';
import { whenReachable } from '@/core/writes/reachable';
import { type Opening, type Write, whenKnown } from '@/core/writes/write';
import { showToast } from '@/design/feedback/toastStore';
import { fetchAllLines, fetchBaskets } from '../../buying/baskets/api';
import { basketQty, itemOfLine, itemWrites } from '../../buying/baskets/itemWrites';
import {
  allLinesQuery,
  basketsQuery,
  storesQuery,
  useAllBasketLines,
  useStores,
} from '../../buying/baskets/queries';
import type { BasketLine, BasketRow, SellerStore } from '../../buying/baskets/records';
import { refreshBaskets } from '../../buying/baskets/refresh';
import { type CartChange, type CartUpdate, cartKeyOf, qtyInCart } from './cartLines';
import type { CartLine } from './records';
import {
  cartOfBasket,
  type SharedCartWrites,
  sharedBasketOf,
  sharedCartWritesOf,
  skippedLinesMessage,
} from './sharedCartRules';

const NO_ROWS: BasketLine[] = [];
const NEVER_STALE = Number.POSITIVE_INFINITY;
export const NOT_UPDATED = 'سبد خرید به روز نشد؛ دوباره تلاش کنید.';

export const cartSellerQuery = (shop: ShopId) => ({
  queryKey: ['access', 'cartSeller', shop] as const,
  queryFn: async ({ signal }: { signal: AbortSignal }) => {
    const { data } = await api.sec.post<{ cartSellerOwnerId?: string | null } | null>('check', undefined, {
      silentError: true,
      background: true,
      signal,
    });
    return data?.cartSellerOwnerId || null;
  },
  staleTime: 10 * MINUTE_MS,
});

/** The one seller with whom the account shares its cart; null for none, and absent until that is known. */
export function useCartSellerOwnerId(): string | null | undefined {
  const isSignedIn = useSession().status === 'signedIn';
  return useQuery({ ...cartSellerQuery(useShopId()), enabled: isSignedIn }).data;
}

const storeOf = (stores: readonly SellerStore[] | undefined, sellerOwnerId: string | null) =>
  sellerOwnerId
    ? stores?.find(({ masterOwnerId }) => masterOwnerId === sellerOwnerId)?.ownerNetworkId
    : undefined;

type BasketNow = { found: BasketRow | undefined; rows: BasketLine[] };

async function readBasket(ownerNetworkId: string): Promise<BasketNow> {
  const found = sharedBasketOf(await fetchBaskets('goods'), ownerNetworkId);
  return { found, rows: found ? (await fetchAllLines(found.orderHeaderId)).lines : [] };
}

type CartEdit = {
  ownerNetworkId: string;
  change: CartChange;
  /** An update that outlives its session writes nothing more. */
  isOwnSession: () => boolean;
};
type NewLines = SharedCartWrites['added'];

/**
 * The service refuses all lines for the sake of one, as a seller does not sell everything: then each half is tried,
 * until only those are left out that cannot lie in this basket.
 */
async function addLines(
  edit: CartEdit,
  form: Opening,
  orderHeaderId: string,
  lines: NewLines,
): Promise<void> {
  const { ownerNetworkId, isOwnSession } = edit;
  if (!lines.length || !isOwnSession()) return;
  const items = lines.map((line) => ({ marketSourceBaseItemId: line.msbi_id, orderQty: line.qty }));
  try {
    await itemWrites.addItems({ kind: 'goods', ownerNetworkId, orderHeaderId, items }, form);
  } catch (error) {
    if (isLost(error) || lines.length === 1) throw error;
    skipToast(error);
    const middle = Math.ceil(lines.length / 2);
    let refusal: unknown;
    for (const half of [lines.slice(0, middle), lines.slice(middle)]) {
      await addLines(edit, form, orderHeaderId, half).catch((reason) => {
        if (isLost(reason)) throw reason;
        refusal = reason;
      });
    }
    if (refusal) throw refusal;
  }
}

async function carryOut(
  edit: CartEdit,
  form: Opening,
  found: BasketRow | undefined,
  writes: SharedCartWrites,
) {
  const { ownerNetworkId, isOwnSession } = edit;
  const { removed, changed, added } = writes;
  const writeLine = async (row: BasketLine, qty: number | null) => {
    if (!found || !isOwnSession()) return;
    const line = itemOfLine(found.orderHeaderId, row);
    const seenQty = row.qty ?? 0;
    if (qty === null) return itemWrites.removeLine({ ...line, seenQty });
    const field = fieldOf(basketQty, line);
    await writeField(field, qty, { seen: seenQty }).catch((error) => {
      const { wanted, draft } = field.get();
      if (wanted?.value !== qty) throw error;
      // The cart finds out what became of it, and its user may ask once more: the field must not do it as well.
      if (!draft) field.drop();
      skipToast(error);
      throw new ApiError('network', error.message);
    });
  };
  // The goods of a campaign stay in its basket; those without a quantity are not ordered.
  for (const row of removed) await writeLine(row, found?.isCampaignBasket ? 0 : null);
  for (const { row, qty } of changed) await writeLine(row, qty);

  let orderHeaderId = found?.orderHeaderId;
  let rest = added;
  let refusal: unknown;
  while (!orderHeaderId && rest[0] && isOwnSession()) {
    const [{ msbi_id: marketSourceBaseItemId, qty }] = rest as [NewLines[number]];
    rest = rest.slice(1);
    try {
      ({ orderHeaderId } = await itemWrites.addToNewBasket(
        { kind: 'goods', ownerNetworkId, marketSourceBaseItemId, qty },
        form,
      ));
    } catch (error) {
      if (isLost(error)) throw error;
      refusal = error;
    }
  }
  if (orderHeaderId) await addLines(edit, form, orderHeaderId, rest);
  if (refusal) throw refusal;
}

/**
 * Makes the change once more after a try whose answer was lost. What has arrived of it is left alone; while that isn't
 * clear, so is whatever else has moved.
 */
function changeTheRest(
  change: CartChange,
  before: readonly CartLine[],
  now: readonly CartLine[],
  isDoubtful: boolean,
) {
  const tried = change(before);
  const isDone = (line: CartLine) => {
    const [held, wanted] = [now, tried].map((lines) => qtyInCart(lines, cartKeyOf(line)));
    return held !== qtyInCart(before, cartKeyOf(line)) && (isDoubtful || held === wanted);
  };
  return [...change(now).filter((line) => !isDone(line)), ...now.filter(isDone)];
}

const recordOf = (ownerNetworkId: string) => ['sharedCart', ownerNetworkId];

const changeBasket = defineWrite<CartEdit, BasketNow, readonly CartLine[]>({
  record: ({ ownerNetworkId }) => recordOf(ownerNetworkId),
  read: ({ ownerNetworkId }) => readBasket(ownerNetworkId),
  judge(held, edit, { lost, opening }) {
    const { found, rows } = held;
    const { change, isOwnSession } = edit;
    const now = cartOfBasket(rows);
    const before = lost?.before && cartOfBasket(lost.before.rows);
    const resultOf = (one: CartEdit) => JSON.stringify(one.change(before ?? now));
    const isRepeated = before && lost.sent.every((sent) => resultOf(sent) === resultOf(edit));
    const writes = sharedCartWritesOf(
      rows,
      isRepeated ? changeTheRest(change, before, now, lost.isDoubtful) : change(now),
    );
    const given = isRepeated ? before : now;
    if (!writes.removed.length && !writes.changed.length && !writes.added.length && !writes.skipped.length) {
      return { found: given };
    }
    return {
      async send() {
        const skipped = skippedLinesMessage(writes.skipped);
        if (skipped && isOwnSession()) showToast(skipped, 'danger');
        await carryOut(edit, opening, found, writes).catch((error) => {
          // Of a part that nobody could look for, or that may still arrive, the whole is not known either.
          const isLate = found && lateTriesFor(['basket', found.orderHeaderId]).length > 0;
          throw isLost(error) ? new ApiError(isLate ? 'timeout' : error.kind, error.message) : error;
        });
        return given;
      },
      isAnother: !isRepeated,
      // Its parts are waited for one by one.
      hasLastArrived: !!lost && JSON.stringify(held) !== JSON.stringify(lost.before),
    };
  },
});

/**
 * Applies a change to the basket as it stands now. Gives what the cart held before. What was typed in the baskets comes
 * first; what of that the service has refused is told, and holds nothing up.
 */
export const updateCart: Write<CartEdit, readonly CartLine[]> = async (edit, form) => {
  const settle = () => settleFields(['basket']);
  await settle().catch(settle);
  return changeBasket(edit, form);
};

/** What the cart holds now, for all screens that show it. */
async function readCart(client: QueryClient, shop: ShopId, storeId: string) {
  await refreshBaskets(client, shop);
  // Only what no screen shows has to be read here.
  const drafts = await client.fetchQuery({ ...basketsQuery(shop, 'goods'), staleTime: NEVER_STALE });
  const id = sharedBasketOf(drafts, storeId)?.orderHeaderId;
  const page = id && (await client.fetchQuery({ ...allLinesQuery(shop, id), staleTime: NEVER_STALE }));
  return cartOfBasket(page ? page.lines : []);
}

/** Never rejects: what the cart holds then tells what has arrived. */
async function apply(
  client: QueryClient,
  shop: ShopId,
  sellerOwnerId: string,
  change: CartChange,
  readAt: number,
  isOwnSession: () => boolean,
): Promise<CartUpdate> {
  /** Absent while nothing can have been sent. */
  let before: readonly CartLine[] | undefined;
  let ownerNetworkId: string | undefined;
  let known: Promise<void> | undefined;
  if (!isOwnSession()) return { before: [], after: [] };
  try {
    ownerNetworkId = storeOf(
      await client.fetchQuery({ ...storesQuery(shop), staleTime: MINUTE_MS }),
      sellerOwnerId,
    );
    if (!ownerNetworkId) throw new Error(NOT_UPDATED);
    // Where the update fails, it counts from what it has found.
    const note: CartChange = (lines) => {
      before = lines;
      return change(lines);
    };
    // Whoever has seen what became of an earlier change wants another one, though it may be the same.
    before = await updateCart({ ownerNetworkId, change: note, isOwnSession }, { sawAt: readAt });
  } catch (error) {
    known = whenKnown(error);
    if (isOwnSession()) showToast(shownText(error, NOT_UPDATED), 'danger');
  }
  const held = before;
  const storeId = ownerNetworkId;
  if (!storeId) return { before: [], after: [], isUnknown: true };
  const unknown = { before: held ?? [], after: held ?? [], isUnknown: true };
  const readAfter = async (): Promise<CartUpdate> => {
    if (!isOwnSession()) return unknown;
    const [late] = lateTriesFor(recordOf(storeId));
    if (late) return { ...unknown, look: readAfter, known: late.over };
    try {
      const after = await readCart(client, shop, storeId);
      return { before: held ?? after, after };
    } catch {
      return { ...unknown, look: readAfter, known: whenReachable() };
    }
  };
  if (!known) return readAfter();
  // What the screens show is doubtful from now on, also before it can be read.
  void refreshBaskets(client, shop);
  return { ...unknown, look: readAfter, known };
}

/** Updates go out one after another, those of an earlier conversation too. */
let lastUpdate: Promise<unknown> = Promise.resolve();

function applyInTurn(
  client: QueryClient,
  shop: ShopId,
  sellerOwnerId: string,
  change: CartChange,
  readAt: number,
): Promise<CartUpdate> {
  const sessionId = sessionStore.sessionId();
  const isOwnSession = () => sessionStore.sessionId() === sessionId;
  const update = lastUpdate.then(() => apply(client, shop, sellerOwnerId, change, readAt, isOwnSession));
  lastUpdate = update;
  return update;
}

/** The cart of an account with a cart seller: the buyer's draft basket there. */
export function useSharedCart(sellerOwnerId: string | null = null) {
  const client = useQueryClient();
  const shop = useShopId();
  const storeId = storeOf(useStores(!!sellerOwnerId).data, sellerOwnerId);
  const baskets = useQuery({ ...basketsQuery(shop, 'goods'), enabled: !!storeId });
  const basketId = storeId && sharedBasketOf(baskets.data ?? [], storeId)?.orderHeaderId;
  const basket = useAllBasketLines(basketId);
  const serverLines = cartOfBasket((basketId && basket.data?.lines) || NO_ROWS);
  const readAt = basketId ? basket.dataUpdatedAt : baskets.dataUpdatedAt;
  /** What the cart comes to with the updates that are on their way. */
  const [expected] = useState(() => createObservable<readonly CartLine[] | null>(null));
  const expectedLines = useObservable(expected);

  return {
    lines: expectedLines ?? serverLines,
    async update(change: CartChange, sellerId: string): Promise<CartUpdate> {
      const lines = change(expected.get() ?? serverLines);
      expected.set(lines);
      const update = await applyInTurn(client, shop, sellerId, change, readAt);
      if (expected.get() === lines) expected.set(null);
      return update;
    },
  };
}
