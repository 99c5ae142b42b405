import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { writeOnce } from '@/core/lostAnswers';
import { createObservable, useObservable } from '@/core/observable';
import { MINUTE_MS, type ShopId, useShopId } from '@/core/queries';
import { useSession } from '@/core/SessionProvider';
import { api } from '@/core/services';
import { sessionStore } from '@/core/session';
import { isLost, markShown } from '@/core/writes/failures';
import { showToast } from '@/design/feedback/toastStore';
import { addItems, fetchAllLines } from '../../buying/baskets/api';
import { useAddCatalogItem, useDeleteLine, useUpdateLineQty } from '../../buying/baskets/itemWrites';
import {
  allLinesQuery,
  basketsQuery,
  storesQuery,
  useAllBasketLines,
  useStores,
} from '../../buying/baskets/queries';
import type { BasketLine, BasketRow, SellerStore } from '../../buying/baskets/records';
import { refreshBaskets } from '../../buying/baskets/refresh';
import type { CartChange, CartUpdate } from './cartLines';
import type { CartLine } from './records';
import {
  cartOfBasket,
  type SharedCartWrites,
  sharedBasketOf,
  sharedCartWritesOf,
  skippedLinesMessage,
} from './sharedCartRules';

const NO_ROWS: BasketLine[] = [];
const NOT_UPDATED = 'سبد خرید به روز نشد؛ دوباره تلاش کنید.';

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
  retry: 1,
});

/** The one seller with whom the account shares its cart. */
export function useCartSellerOwnerId(): string | null {
  const isSignedIn = useSession().status === 'signedIn';
  return useQuery({ ...cartSellerQuery(useShopId()), enabled: isSignedIn }).data ?? null;
}

const storeOf = (stores: readonly SellerStore[] | undefined, sellerOwnerId: string | null) =>
  sellerOwnerId
    ? stores?.find(({ masterOwnerId }) => masterOwnerId === sellerOwnerId)?.ownerNetworkId
    : undefined;

type IsOwnSession = () => boolean;
type NewLines = SharedCartWrites['added'];

/**
 * The service refuses all lines for the sake of one, as a seller does not sell everything: then each half is tried,
 * until only those are left out that cannot lie in this basket.
 */
async function addLines(
  ownerNetworkId: string,
  orderHeaderId: string,
  lines: NewLines,
  isOwnSession: IsOwnSession,
): Promise<void> {
  if (!lines.length || !isOwnSession()) return;
  const items = lines.map((line) => ({ marketSourceBaseItemId: line.msbi_id, orderQty: line.qty }));
  const readHeld = async () =>
    new Map((await fetchAllLines(orderHeaderId)).lines.map(({ msbiId, qty }) => [msbiId, qty]));
  try {
    await writeOnce(addItems('goods', { ownerNetworkId, orderHeaderId, items }), async () => {
      const held = await readHeld();
      return lines.every((line) => held.get(line.msbi_id) === line.qty);
    });
  } catch (error) {
    if (isLost(error) || lines.length === 1) throw error;
    markShown(error);
    const held = await readHeld();
    const missing = lines.filter((line) => !held.has(line.msbi_id));
    const middle = Math.ceil(missing.length / 2);
    let refusal: unknown;
    for (const half of [missing.slice(0, middle), missing.slice(middle)]) {
      await addLines(ownerNetworkId, orderHeaderId, half, isOwnSession).catch((reason) => {
        if (isLost(reason)) throw reason;
        refusal = reason;
      });
    }
    if (refusal) throw refusal;
  }
}

/** What the updates write with: buying's own mutations, which keep its screens right. */
type Basket = {
  client: QueryClient;
  shop: ShopId;
  addToNewBasket: ReturnType<typeof useAddCatalogItem>['mutateAsync'];
  changeQty: ReturnType<typeof useUpdateLineQty>['mutateAsync'];
  removeLine: ReturnType<typeof useDeleteLine>['mutateAsync'];
};

/** The store's basket and its lines, read anew unless they are no older than `staleTime`. */
async function readBasket({ client, shop }: Basket, ownerNetworkId: string, staleTime: number) {
  const drafts = await client.fetchQuery({ ...basketsQuery(shop, 'goods'), staleTime });
  const found = sharedBasketOf(drafts, ownerNetworkId);
  if (!found) return { found, rows: [] };
  const { lines } = await client.fetchQuery({ ...allLinesQuery(shop, found.orderHeaderId), staleTime });
  return { found, rows: lines };
}

async function write(
  { addToNewBasket, changeQty, removeLine }: Basket,
  ownerNetworkId: string,
  found: BasketRow | undefined,
  { removed, changed, added }: SharedCartWrites,
  isOwnSession: IsOwnSession,
) {
  const lineOf = (row: BasketLine) => ({
    orderHeaderId: found?.orderHeaderId ?? '',
    itemId: row.msbiId ?? row.orderDetailId,
    orderDetailId: row.orderDetailId,
  });
  for (const row of removed) {
    if (!isOwnSession()) return;
    // The goods of a campaign stay in its basket; those without a quantity are not ordered.
    await (found?.isCampaignBasket ? changeQty({ ...lineOf(row), qty: 0 }) : removeLine(lineOf(row)));
  }
  for (const { row, qty } of changed) if (isOwnSession()) await changeQty({ ...lineOf(row), qty });

  let orderHeaderId = found?.orderHeaderId;
  let rest = added;
  let refusal: unknown;
  while (!orderHeaderId && rest[0] && isOwnSession()) {
    const [{ msbi_id: marketSourceBaseItemId, qty }] = rest as [NewLines[number]];
    rest = rest.slice(1);
    try {
      ({ orderHeaderId } = await addToNewBasket({
        kind: 'goods',
        ownerNetworkId,
        marketSourceBaseItemId,
        qty,
      }));
    } catch (error) {
      if (isLost(error)) throw error;
      refusal = error;
    }
  }
  if (orderHeaderId) await addLines(ownerNetworkId, orderHeaderId, rest, isOwnSession);
  if (refusal) throw refusal;
}

/** Applies a change to the basket as it stands now. Never rejects: what the cart holds then tells what has arrived. */
async function apply(
  basket: Basket,
  sellerOwnerId: string,
  change: CartChange,
  isOwnSession: IsOwnSession,
): Promise<CartUpdate> {
  let before: readonly CartLine[] = [];
  let ownerNetworkId: string | undefined;
  if (!isOwnSession()) return { before, after: before };
  try {
    ownerNetworkId = storeOf(
      await basket.client.fetchQuery({ ...storesQuery(basket.shop), staleTime: MINUTE_MS }),
      sellerOwnerId,
    );
    if (!ownerNetworkId) throw new Error(NOT_UPDATED);
    const { found, rows } = await readBasket(basket, ownerNetworkId, 0);
    before = cartOfBasket(rows);
    const writes = sharedCartWritesOf(rows, change(before));
    const skipped = skippedLinesMessage(writes.skipped);
    if (skipped && isOwnSession()) showToast(skipped, 'danger');
    await write(basket, ownerNetworkId, found, writes, isOwnSession);
  } catch {
    if (isOwnSession()) showToast(NOT_UPDATED, 'danger');
  }
  if (!isOwnSession() || !ownerNetworkId) return { before, after: before };
  try {
    await refreshBaskets(basket.client, basket.shop);
    // Only what no screen shows has to be read here.
    const { rows } = await readBasket(basket, ownerNetworkId, Number.POSITIVE_INFINITY);
    return { before, after: cartOfBasket(rows) };
  } catch {
    return { before, after: before };
  }
}

/** Updates go out one after another, those of an earlier conversation too. */
let lastUpdate: Promise<unknown> = Promise.resolve();

function applyInTurn(basket: Basket, sellerOwnerId: string, change: CartChange): Promise<CartUpdate> {
  const sessionId = sessionStore.sessionId();
  const isOwnSession = () => sessionStore.sessionId() === sessionId;
  const update = lastUpdate.then(() => apply(basket, sellerOwnerId, change, isOwnSession));
  lastUpdate = update;
  return update;
}

/** The cart of an account with a cart seller: the buyer's draft basket there. */
export function useSharedCart(sellerOwnerId: string | null) {
  const client = useQueryClient();
  const shop = useShopId();
  const storeId = storeOf(useStores(!!sellerOwnerId).data, sellerOwnerId);
  const baskets = useQuery({ ...basketsQuery(shop, 'goods'), enabled: !!storeId });
  const basketId = storeId && sharedBasketOf(baskets.data ?? [], storeId)?.orderHeaderId;
  const rows = useAllBasketLines(basketId).data?.lines;
  const serverLines = cartOfBasket((basketId && rows) || NO_ROWS);
  /** What the cart comes to with the updates that are on their way. */
  const [expected] = useState(() => createObservable<readonly CartLine[] | null>(null));
  const expectedLines = useObservable(expected);

  const addToNewBasket = useAddCatalogItem().mutateAsync;
  const changeQty = useUpdateLineQty().mutateAsync;
  const removeLine = useDeleteLine().mutateAsync;

  return {
    lines: expectedLines ?? serverLines,
    async update(change: CartChange, sellerId: string): Promise<CartUpdate> {
      const lines = change(expected.get() ?? serverLines);
      expected.set(lines);
      const basket = { client, shop, addToNewBasket, changeQty, removeLine };
      const update = await applyInTurn(basket, sellerId, change);
      if (expected.get() === lines) expected.set(null);
      return update;
    },
  };
}
