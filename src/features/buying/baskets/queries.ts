import {
  type QueryClient,
  useInfiniteQuery,
  useMutation,
  useQueries,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import {
  invalidate,
  MINUTE_MS,
  refreshPages,
  refreshWhileShort,
  type ShopId,
  useShopId,
} from '@/core/queries';
import type { BuyingKind } from '../../orders/kinds';
import { basketKeys, campaignKeys } from '../keys';
import { lineWritesOf } from '../quantity/lineWrites';
import {
  addBasket,
  addGalleryItem,
  deleteBaskets,
  deleteLine,
  fetchBasketLines,
  fetchBaskets,
  fetchDefaultLists,
  fetchOwnerSources,
  fetchStores,
  fetchWarehouses,
  sendBasket,
  setBasketWarehouse,
  updateBasketTitle,
  updateLineQty,
} from './api';
import { EMPTY_LINE_QUERY, followsQty, type LineQuery } from './lineQuery';
import { finishNewBasket, openNewBasket } from './newBasket';
import type { BasketLine, BasketLinesPage, BasketRow, NewBasket } from './records';
import { type GalleryCommit, galleryCommit, qtyOfItem } from './rules';

export const LINES_PAGE_SIZE = 50;
const ALL_LINES = 10_000;
const BASKET_NOT_CREATED = 'سبد ساخته نشد؛ دوباره تلاش کنید.';

/** What a write has done to the lines of a basket. */
type LinesChange = {
  /** Whether a page of them has to be read again. */
  touches: (
    page: BasketLinesPage,
    index: number,
    pages: readonly BasketLinesPage[],
    query: LineQuery,
  ) => boolean;
  /** The lines of the basket after the write; absent when only the service knows them. */
  apply?: (lines: BasketLine[]) => BasketLine[];
};

const holdsLine =
  (orderDetailId: string) =>
  ({ lines }: BasketLinesPage) =>
    lines.some((line) => line.orderDetailId === orderDetailId);

const ANY_CHANGE: LinesChange = { touches: () => true };
/** The first page brings the totals. */
const NO_LINE_CHANGED: LinesChange = { touches: (_, index) => index === 0, apply: (lines) => lines };

const changedLine = (orderDetailId: string, qty: number): LinesChange => ({
  touches: (page, index, _, query) => index === 0 || followsQty(query) || holdsLine(orderDetailId)(page),
  apply: (lines) => lines.map((line) => (line.orderDetailId === orderDetailId ? { ...line, qty } : line)),
});

const removedLine = (orderDetailId: string): LinesChange => ({
  // All lines after it move up.
  touches: (_, index, pages) => index === 0 || pages.slice(0, index + 1).some(holdsLine(orderDetailId)),
  apply: (lines) => lines.filter((line) => line.orderDetailId !== orderDetailId),
});

/** The whole baskets behind the quantities in the galleries: read again only when the change is not known. */
function refreshAllLines(client: QueryClient, shop: ShopId, { apply }: LinesChange) {
  const queries = client.getQueryCache().findAll({ queryKey: [...basketKeys.all(shop), 'allLines'] });
  return Promise.all(
    queries.map(({ queryKey, state }) => {
      // What is doubtful stays so, and an answer that is on its way may be older than the change.
      if (!apply || state.isInvalidated || state.fetchStatus === 'fetching')
        return invalidate(client, [queryKey]);
      client.setQueryData<BasketLinesPage>(queryKey, (page) => page && { ...page, lines: apply(page.lines) });
      return undefined;
    }),
  );
}

/** What shows the drafts and their lines, read anew as far as the change has touched it. */
async function refreshDrafts(client: QueryClient, shop: ShopId, change = ANY_CHANGE) {
  const all = basketKeys.all(shop);
  const lists = client.getQueryCache().findAll({ queryKey: [...all, 'lines'] });
  await Promise.all([
    refreshAllLines(client, shop, change),
    invalidate(client, [
      [...all, 'list'],
      [...campaignKeys.all(shop), 'order'],
    ]),
    ...lists.map(({ queryKey }) =>
      refreshPages<BasketLinesPage>(client, queryKey, (page, index, pages) =>
        change.touches(page, index, pages, queryKey[4] as LineQuery),
      ),
    ),
  ]);
}

/** Whatever shows baskets, read anew; resolves when the screens hold the new state. */
export const refreshBaskets = (client: QueryClient, shop: ShopId) =>
  Promise.all([refreshDrafts(client, shop), invalidate(client, [basketKeys.tracking(shop)])]);

export const basketsQuery = (shop: ShopId, kind: BuyingKind) => ({
  queryKey: basketKeys.list(shop, kind),
  queryFn: ({ signal }: { signal: AbortSignal }) => fetchBaskets(kind, signal),
});

const allLinesQuery = (shop: ShopId, orderHeaderId: string) => ({
  queryKey: basketKeys.allLines(shop, orderHeaderId),
  queryFn: ({ signal }: { signal: AbortSignal }) =>
    fetchBasketLines(orderHeaderId, 1, ALL_LINES, null, signal),
});

export function useBaskets(kind: BuyingKind) {
  return useQuery(basketsQuery(useShopId(), kind));
}

export function useBasketLines(
  orderHeaderId: string | null | undefined,
  lineQuery: LineQuery = EMPTY_LINE_QUERY,
) {
  const id = orderHeaderId ?? '';
  return useInfiniteQuery({
    queryKey: basketKeys.lines(useShopId(), id, lineQuery),
    queryFn: ({ pageParam, signal }) => fetchBasketLines(id, pageParam, LINES_PAGE_SIZE, lineQuery, signal),
    enabled: !!id,
    ...refreshWhileShort,
    initialPageParam: 1,
    getNextPageParam: (last, pages) =>
      pages.length * LINES_PAGE_SIZE < last.totalRecords ? pages.length + 1 : undefined,
  });
}

export function useAllBasketLines(orderHeaderId: string | null | undefined) {
  const id = orderHeaderId ?? '';
  return useQuery({ ...allLinesQuery(useShopId(), id), enabled: !!id });
}

/** The drafts of a store that are not requests sent back. */
export const sellerOpenBaskets = (
  baskets: readonly BasketRow[] | null | undefined,
  storeId: string | null | undefined,
): BasketRow[] => (baskets ?? []).filter((basket) => basket.storeId === storeId && !basket.isRejected);

/** The lines of every open basket of a store; null until all of them are known. */
function useSellerLines(kind: BuyingKind, storeId: string | null | undefined, enabled: boolean) {
  const shop = useShopId();
  const baskets = useBaskets(kind);
  const open = sellerOpenBaskets(baskets.data, storeId);
  const reads = useQueries({
    queries: open.map(({ orderHeaderId }) => ({ ...allLinesQuery(shop, orderHeaderId), enabled })),
  });
  if (!baskets.data || (enabled && reads.some(({ data }) => !data))) return null;
  return open.map((basket, index) => ({ basket, lines: reads[index]?.data?.lines ?? [] }));
}

export function useQtyInSellerBaskets(
  kind: BuyingKind,
  storeId: string | null | undefined,
  itemId: string | null | undefined,
): number | null {
  const baskets = useSellerLines(kind, storeId, !!itemId);
  return (
    baskets &&
    qtyOfItem(
      baskets.flatMap(({ lines }) => lines),
      itemId,
    )
  );
}

export type SellerBasketQtys = {
  /** Quantity of each item over the open baskets of the store. */
  all: ReadonlyMap<string, number>;
  /** The same over its campaign baskets. */
  inCampaign: ReadonlyMap<string, number>;
};

export function useSellerBasketQtys(
  kind: BuyingKind,
  storeId: string | null | undefined,
): SellerBasketQtys | null {
  const baskets = useSellerLines(kind, storeId, !!storeId);
  if (!baskets) return null;
  const sumUp = (lines: readonly BasketLine[]) => {
    const sums = new Map<string, number>();
    for (const { msbiId, qty } of lines) if (msbiId) sums.set(msbiId, (sums.get(msbiId) ?? 0) + (qty ?? 0));
    return sums;
  };
  return {
    all: sumUp(baskets.flatMap(({ lines }) => lines)),
    inCampaign: sumUp(baskets.flatMap(({ basket, lines }) => (basket.isCampaignBasket ? lines : []))),
  };
}

type Refresh = (client: QueryClient, shop: ShopId) => unknown;

/** A write is done once the screens hold what it changed, unless `refresh` gives nothing to wait for. */
function useBasketWrite<Input, Result>(
  write: (input: Input) => Promise<Result>,
  refresh: Refresh = refreshBaskets,
) {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({ mutationFn: write, onSuccess: () => refresh(client, shop) });
}

export const useAddBasket = () => useBasketWrite((basket: NewBasket) => addBasket(basket));

export const useUpdateBasketTitle = () =>
  useBasketWrite(
    ({ orderHeaderId, title }: { orderHeaderId: string; title: string }) =>
      updateBasketTitle(orderHeaderId, title),
    (client, shop) => refreshDrafts(client, shop, NO_LINE_CHANGED),
  );

export const useDeleteBasket = () =>
  useBasketWrite((orderHeaderId: string) => deleteBaskets([orderHeaderId]));

/** Sending goes on without waiting for the screens. */
export const useSetWarehouse = () =>
  useBasketWrite(
    ({ orderHeaderId, warehouseId }: { orderHeaderId: string; warehouseId: string }) =>
      setBasketWarehouse(orderHeaderId, warehouseId),
    (client, shop) => void refreshDrafts(client, shop, NO_LINE_CHANGED),
  );

/** Await `lineWritesOf(orderHeaderId).flush()` first, or the basket goes out without its last changes. */
export const useSendBasket = () =>
  useBasketWrite(
    (orderHeaderId: string) => sendBasket(orderHeaderId),
    (client, shop) => {
      refreshDrafts(client, shop, NO_LINE_CHANGED);
      invalidate(client, [basketKeys.tracking(shop)]);
    },
  );

/**
 * The quantity that was written last to each line, as the screens may still hold the one before it; not a number
 * while the service has not answered.
 */
const writtenQtys = new Map<string, number>();

async function writeLineQty(orderDetailId: string, qty: number) {
  writtenQtys.set(orderDetailId, Number.NaN);
  await updateLineQty(orderDetailId, qty);
  writtenQtys.set(orderDetailId, qty);
}

/** Whether there is nothing to write to give a line that quantity. */
export const holdsQty = ({ orderDetailId, qty }: BasketLine, wanted: number) =>
  (qty ?? 0) === wanted && (writtenQtys.get(orderDetailId) ?? wanted) === wanted;

/** A line and its name in the queue of the basket's writes. */
type LineInBasket = { orderHeaderId: string; itemId: string; orderDetailId: string };

/**
 * Writes to one item of a basket after the earlier writes to it. The caller waits until the screens hold the
 * change; later writes, and sending, do not.
 */
async function writeInTurn<Result>(
  { orderHeaderId, itemId }: Pick<LineInBasket, 'orderHeaderId' | 'itemId'>,
  write: () => Promise<Result>,
  refresh: (result: Result) => Promise<unknown>,
): Promise<Result> {
  let refreshed: Promise<unknown> | undefined;
  const written = await lineWritesOf(orderHeaderId).write(itemId, async () => {
    const result = await write();
    // Begins here, so that the next write finds the lines marked as outdated.
    refreshed = refresh(result);
    return result;
  });
  await refreshed;
  return written;
}

export function useUpdateLineQty() {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({
    mutationFn: ({ orderDetailId, qty, ...line }: LineInBasket & { qty: number }) =>
      writeInTurn(
        line,
        () => writeLineQty(orderDetailId, qty),
        () => refreshDrafts(client, shop, changedLine(orderDetailId, qty)),
      ),
  });
}

export function useDeleteLine() {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({
    mutationFn: ({ orderDetailId, ...line }: LineInBasket) =>
      writeInTurn(
        line,
        () => deleteLine(line.orderHeaderId, orderDetailId),
        () => refreshDrafts(client, shop, removedLine(orderDetailId)),
      ),
  });
}

export type CatalogAddition = {
  kind: BuyingKind;
  ownerNetworkId: string;
  /** Without it the item goes into a new basket. */
  orderHeaderId?: string | null;
  marketSourceBaseItemId: string;
  qty: number;
};

async function addToNewBasket(addition: CatalogAddition): Promise<string> {
  const { kind, ownerNetworkId, marketSourceBaseItemId: itemId, qty } = addition;
  const input: NewBasket = { kind, ownerNetworkId };
  // A lost answer may hide that the item did arrive: then it is the only line.
  let arrived: BasketLine | undefined;
  const { orderHeaderId } = await openNewBasket(input, {
    failure: BASKET_NOT_CREATED,
    isUntouched: async (basket) => {
      if (!basket.itemCount) return true;
      const { lines } = await fetchBasketLines(basket.orderHeaderId, 1, 2);
      arrived = lines.length === 1 && lines[0]?.msbiId === itemId ? lines[0] : undefined;
      return !!arrived;
    },
  });
  if (!arrived) {
    await addGalleryItem({ kind, ownerNetworkId, orderHeaderId, marketSourceBaseItemId: itemId, qty });
  } else if (arrived.qty !== qty) {
    await updateLineQty(arrived.orderDetailId, qty);
  }
  finishNewBasket(input);
  return orderHeaderId;
}

/** Gives the basket that the item went into. */
export const useAddCatalogItem = () =>
  useBasketWrite(async (addition: CatalogAddition): Promise<{ orderHeaderId: string }> => {
    const { orderHeaderId } = addition;
    if (!orderHeaderId) return { orderHeaderId: await addToNewBasket(addition) };
    await addGalleryItem({ ...addition, orderHeaderId });
    return { orderHeaderId };
  });

export type ItemQtyChange = {
  kind: BuyingKind;
  ownerNetworkId: string;
  orderHeaderId: string;
  marketSourceBaseItemId: string;
  qty: number;
  /** Holds the line in the basket at quantity 0. */
  keepZero?: boolean;
};
export type ItemQtyOutcome = 'added' | 'updated' | 'removed' | 'unchanged';

const OUTCOMES = { add: 'added', update: 'updated', remove: 'removed' } as const;

/**
 * Sets the quantity of an item in a basket and gives what that came to. A change waits for the earlier ones of
 * the same item and for the lines as they left them, so that a double tap adds the item once.
 */
export function useSetItemQty() {
  const client = useQueryClient();
  const shop = useShopId();

  async function apply(change: ItemQtyChange): Promise<GalleryCommit | null> {
    const { kind, ownerNetworkId, orderHeaderId, marketSourceBaseItemId, qty, keepZero } = change;
    const { lines } = await client.fetchQuery({
      ...allLinesQuery(shop, orderHeaderId),
      staleTime: MINUTE_MS / 2,
    });
    const line = lines.findLast(({ msbiId }) => msbiId === marketSourceBaseItemId);
    const lineOfItem = new Map(line && [[marketSourceBaseItemId, line]]);
    const commit = galleryCommit(marketSourceBaseItemId, qty, lineOfItem, keepZero);
    try {
      if (commit?.kind === 'add') {
        await addGalleryItem({ kind, ownerNetworkId, orderHeaderId, marketSourceBaseItemId, qty });
      } else if (commit?.kind === 'update') {
        await writeLineQty(commit.orderDetailId, commit.qty);
      } else if (commit) {
        await deleteLine(orderHeaderId, commit.orderDetailId);
      }
    } catch (error) {
      // The answer may have been lost on its way: the next change has to read the lines first.
      await client.invalidateQueries({
        queryKey: basketKeys.allLines(shop, orderHeaderId),
        refetchType: 'none',
      });
      throw error;
    }
    return commit;
  }

  async function refresh(commit: GalleryCommit | null) {
    if (!commit) return;
    if (commit.kind === 'add') await refreshDrafts(client, shop);
    else if (commit.kind === 'update')
      await refreshDrafts(client, shop, changedLine(commit.orderDetailId, commit.qty));
    else await refreshDrafts(client, shop, removedLine(commit.orderDetailId));
  }

  return useMutation({
    mutationFn: async (change: ItemQtyChange): Promise<ItemQtyOutcome> => {
      const item = { orderHeaderId: change.orderHeaderId, itemId: change.marketSourceBaseItemId };
      const commit = await writeInTurn(item, () => apply(change), refresh);
      return commit ? OUTCOMES[commit.kind] : 'unchanged';
    },
  });
}

export function useStores(enabled: boolean) {
  return useQuery({
    queryKey: basketKeys.stores(useShopId()),
    queryFn: ({ signal }) => fetchStores(signal),
    enabled,
  });
}

export function useDefaultLists(storeId: string | null | undefined) {
  const store = storeId ?? '';
  return useQuery({
    queryKey: basketKeys.lists(useShopId(), store),
    queryFn: ({ signal }) => fetchDefaultLists(store, signal),
    enabled: !!store,
  });
}

export function useOwnerSources(storeId: string | null | undefined) {
  const store = storeId ?? '';
  return useQuery({
    queryKey: basketKeys.sources(useShopId(), store),
    queryFn: ({ signal }) => fetchOwnerSources(store, signal),
    enabled: !!store,
  });
}

export function useWarehouses(enabled: boolean) {
  return useQuery({
    queryKey: basketKeys.warehouses(useShopId()),
    queryFn: ({ signal }) => fetchWarehouses(signal),
    enabled,
  });
}
