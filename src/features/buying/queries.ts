/*
 * Connects the screens for baskets, gallery and catalog to the server calls of `./api` through
 * TanStack Query. Reads are cached under keys built from the session's shop id, and ids that are
 * still missing leave a query disabled instead of skipping its hook. Most basket writes go through
 * `useBasketWrite`, which ends by refreshing whatever shows baskets. `useSetItemQty` differs: it
 * puts its work into the basket's write queue, compares the wanted quantity with the lines as last
 * read and only then decides between adding, updating and removing. Quantities over several
 * baskets come from one full line read per open basket, which shares its cache entries with that
 * comparison.
 */
import {
  type QueryClient,
  type QueryKey,
  useInfiniteQuery,
  useMutation,
  useQueries,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { useSession } from '@/core/SessionProvider';
import {
  addBasket,
  addFavorite,
  addGalleryItem,
  deleteBaskets,
  deleteLine,
  fetchBasketLines,
  fetchBaskets,
  fetchCatalogBrands,
  fetchCatalogGroups,
  fetchDefaultLists,
  fetchFavoriteIds,
  fetchOwnerSources,
  fetchStores,
  fetchWarehouses,
  quickSearch,
  removeFavorite,
  searchGallery,
  sendBasket,
  setBasketWarehouse,
  updateBasketTitle,
  updateLineQty,
} from './api';
import { type BrandScope, type CategoryNode, catalogTreeOf } from './catalogTree';
import { basketKeys, campaignKeys, type ShopId } from './keys';
import { finishNewBasket, openNewBasket } from './newBasket';
import { lineWritesOf } from './quantity/lineWrites';
import {
  type BasketLine,
  type BasketRow,
  type BuyingKind,
  type CatalogGroup,
  type GalleryQuery,
  type NewBasket,
  QUICK_SEARCH_MIN,
} from './records';
import { EMPTY_LINE_QUERY, galleryCommit, type LineQuery, qtyOfItem } from './rules';

/**
 * Both the size asked of the server and the step by which `useBasketLines` works out whether
 * another page exists, so the two have to stay the same number.
 */
export const LINES_PAGE_SIZE = 50;
/**
 * A read of the whole basket asks for page 1 at this size and for no second page, so it covers
 * baskets of up to 10,000 lines.
 */
const ALL_LINES = 10_000;
export const MINUTE_MS = 60_000;
/**
 * A gallery with up to this many loaded pages is refetched on mount, focus and reconnect; a longer
 * one is left as it is.
 */
const REFRESHED_PAGES = 3;
const BASKET_NOT_CREATED = 'سبد ساخته نشد؛ دوباره تلاش کنید.';
/**
 * Shared at module level so that a missing answer gives the same array reference on each render.
 */
const NO_GROUPS: CatalogGroup[] = [];
const NO_CATEGORIES: CategoryNode[] = [];

export function useShopId(): ShopId {
  return useSession().profile?.shopId ?? null;
}

/**
 * Each key works as a prefix: TanStack Query marks all queries below it stale and refetches those
 * in use. The promise settles once these refetches are done, which lets callers wait for new data.
 */
export const invalidate = (client: QueryClient, keys: readonly QueryKey[]) =>
  Promise.all(keys.map((queryKey) => client.invalidateQueries({ queryKey })));

/** Whatever shows baskets, read anew; resolves when the screens hold the new state. */
export const refreshBaskets = (client: QueryClient, shop: ShopId) => {
  // The segments written out below must agree with what `basketKeys` and `campaignKeys` build. A
  // segment that matches no cached key is no error; those screens would just keep their old data.
  const all = basketKeys.all(shop);
  return invalidate(client, [
    [...all, 'list'],
    [...all, 'lines'],
    [...all, 'allLines'],
    basketKeys.tracking(shop),
    [...campaignKeys.all(shop), 'order'],
  ]);
};

// Baskets and their lines

export const basketsQuery = (shop: ShopId, kind: BuyingKind, state: 'draft' = 'draft') => ({
  queryKey: basketKeys.list(shop, kind, state),
  // Handing the signal on lets TanStack Query cancel the request when its result is no longer
  // wanted.
  queryFn: ({ signal }: { signal: AbortSignal }) => fetchBaskets(kind, state, signal),
});

/**
 * One definition for `useAllBasketLines`, `useSellerLines` and `useSetItemQty`, so that they read
 * and refresh the same cache entry for a basket.
 */
const allLinesQuery = (shop: ShopId, orderHeaderId: string) => ({
  queryKey: basketKeys.allLines(shop, orderHeaderId),
  queryFn: ({ signal }: { signal: AbortSignal }) =>
    fetchBasketLines(orderHeaderId, 1, ALL_LINES, null, signal),
});

export function useBaskets(kind: BuyingKind, state: 'draft' = 'draft') {
  return useQuery(basketsQuery(useShopId(), kind, state));
}

export function useBasketLines(
  orderHeaderId: string | null | undefined,
  lineQuery: LineQuery = EMPTY_LINE_QUERY,
) {
  // Hooks have to run on every render, so a missing id becomes an empty string for the key, and
  // `enabled` holds the request back.
  const id = orderHeaderId ?? '';
  return useInfiniteQuery({
    queryKey: basketKeys.lines(useShopId(), id, lineQuery),
    queryFn: ({ pageParam, signal }) => fetchBasketLines(id, pageParam, LINES_PAGE_SIZE, lineQuery, signal),
    enabled: !!id,
    initialPageParam: 1,
    // Counts whole pages, not received lines. With 120 records, one page gives 50 < 120 and asks
    // for page 2, two pages give 100 < 120 and ask for page 3, and three pages give 150, which
    // ends the list.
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
  // `useQueries` takes a list whose length may change between renders, which separate `useQuery`
  // calls could not. Its results keep the order of `open`, and the pairing by index below depends
  // on that.
  const reads = useQueries({
    queries: open.map(({ orderHeaderId }) => ({ ...allLinesQuery(shop, orderHeaderId), enabled })),
  });
  // A read that failed without data also keeps the result null, so a partial sum is never passed
  // on. A store without open baskets gives an empty list, not null. When `enabled` is false the
  // lines are not waited for, and baskets not in the cache count as empty.
  if (!baskets.data || (enabled && reads.some(({ data }) => !data))) return null;
  return open.map((basket, index) => ({ basket, lines: reads[index]?.data?.lines ?? [] }));
}

export function useQtyInSellerBaskets(
  kind: BuyingKind,
  storeId: string | null | undefined,
  itemId: string | null | undefined,
): number | null {
  // Without an item no lines are requested; the result is then 0 as soon as the baskets are known,
  // and null before that.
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
  // Adds up by item across baskets: 2 in one basket and 3 in another give 5. A line without an
  // item id is skipped, while a line without a quantity still enters its item, with 0.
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

/**
 * The promise returned from `onSuccess` is awaited by the mutation, so it stays pending until the
 * refetches are done. A failed write refreshes nothing.
 */
function useBasketWrite<Input, Result>(write: (input: Input) => Promise<Result>) {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({ mutationFn: write, onSuccess: () => refreshBaskets(client, shop) });
}

export const useAddBasket = () => useBasketWrite((basket: NewBasket) => addBasket(basket));

export const useUpdateBasketTitle = () =>
  useBasketWrite(({ orderHeaderId, title }: { orderHeaderId: string; title: string }) =>
    updateBasketTitle(orderHeaderId, title),
  );

export const useDeleteBasket = () =>
  useBasketWrite((orderHeaderId: string) => deleteBaskets([orderHeaderId]));

export const useSetWarehouse = () =>
  useBasketWrite(({ orderHeaderId, warehouseId }: { orderHeaderId: string; warehouseId: string }) =>
    setBasketWarehouse(orderHeaderId, warehouseId),
  );

/** Await `lineWritesOf(orderHeaderId).flush()` first, or the basket goes out without its last changes. */
export const useSendBasket = () => useBasketWrite((orderHeaderId: string) => sendBasket(orderHeaderId));

export const useUpdateLineQty = () =>
  useBasketWrite(({ orderDetailId, qty }: { orderDetailId: string; qty: number }) =>
    updateLineQty(orderDetailId, qty),
  );

export const useDeleteLine = () =>
  useBasketWrite(({ orderHeaderId, orderDetailId }: { orderHeaderId: string; orderDetailId: string }) =>
    deleteLine(orderHeaderId, orderDetailId),
  );

export type CatalogAddition = {
  kind: BuyingKind;
  ownerNetworkId: string;
  /** Without it the item goes into a new basket. */
  orderHeaderId?: string | null;
  marketSourceBaseItemId: string;
  qty: number;
};

/**
 * Opens a basket, puts the item into it and gives the basket's id. `openNewBasket` may settle on a
 * basket that already holds the item from an earlier attempt, so the add is only sent when
 * `arrived` is still empty.
 */
async function addToNewBasket(addition: CatalogAddition): Promise<string> {
  const { kind, ownerNetworkId, marketSourceBaseItemId: itemId, qty } = addition;
  // The same input goes to `openNewBasket` and `finishNewBasket`, so both speak of the same new
  // basket.
  const input: NewBasket = { kind, ownerNetworkId };
  // A lost answer may hide that the item did arrive: then it is the only line.
  let arrived: BasketLine | undefined;
  const { orderHeaderId } = await openNewBasket(input, {
    failure: BASKET_NOT_CREATED,
    // Accepts an empty basket, or one whose single line is this very item. Asking for two lines is
    // enough to tell one line from several. `arrived` is assigned anew at each check that reads
    // lines, so a basket that was turned down leaves no line behind.
    isUntouched: async (basket) => {
      if (!basket.itemCount) return true;
      const { lines } = await fetchBasketLines(basket.orderHeaderId, 1, 2);
      arrived = lines.length === 1 && lines[0]?.msbiId === itemId ? lines[0] : undefined;
      return !!arrived;
    },
  });
  // With a wanted quantity of 3, an item that has not arrived is added with 3, one that arrived
  // with 1 is updated to 3, and one that arrived with 3 needs no write.
  if (!arrived) {
    await addGalleryItem({ kind, ownerNetworkId, orderHeaderId, marketSourceBaseItemId: itemId, qty });
  } else if (arrived.qty !== qty) {
    await updateLineQty(arrived.orderDetailId, qty);
  }
  // Reached only after the item is in place; if one of the writes above throws, the new basket is
  // not reported as finished.
  finishNewBasket(input);
  return orderHeaderId;
}

/** Gives the basket that the item went into. */
export const useAddCatalogItem = () =>
  useBasketWrite(async (addition: CatalogAddition): Promise<{ orderHeaderId: string }> => {
    const { orderHeaderId } = addition;
    // An empty string counts as no basket too, just like null.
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

/**
 * Sets the quantity of an item in a basket and gives what that came to. A change waits for the earlier ones of
 * the same item and for the lines as they left them, so that a double tap adds the item once.
 */
export function useSetItemQty() {
  const client = useQueryClient();
  const shop = useShopId();

  // Runs as one queued step: read the lines, let `galleryCommit` decide, write, then refresh.
  // Deciding from lines read inside the step, not from those the screen showed at the tap, is what
  // keeps a second tap from adding the item again.
  async function apply(change: ItemQtyChange): Promise<ItemQtyOutcome> {
    const { kind, ownerNetworkId, orderHeaderId, marketSourceBaseItemId, qty, keepZero } = change;
    // Cached lines younger than 30 seconds are reused unless they were invalidated; otherwise this
    // waits for a new read. A failed read throws before anything is written.
    const { lines } = await client.fetchQuery({
      ...allLinesQuery(shop, orderHeaderId),
      staleTime: MINUTE_MS / 2,
    });
    // If several lines carry the item, the last one is changed and the others stay as they are.
    // Without a line the map below is built from `undefined`, which makes it empty.
    const line = lines.findLast(({ msbiId }) => msbiId === marketSourceBaseItemId);
    const lineOfItem = new Map(line && [[marketSourceBaseItemId, line]]);
    const commit = galleryCommit(marketSourceBaseItemId, qty, lineOfItem, keepZero);
    // Nothing was written, so there is nothing to refresh either.
    if (!commit) return 'unchanged';
    try {
      if (commit.kind === 'add') {
        await addGalleryItem({ kind, ownerNetworkId, orderHeaderId, marketSourceBaseItemId, qty });
      } else if (commit.kind === 'update') {
        await updateLineQty(commit.orderDetailId, commit.qty);
      } else {
        await deleteLine(orderHeaderId, commit.orderDetailId);
      }
    } catch (error) {
      // The answer may have been lost on its way: the next change has to read the lines first.
      await client.invalidateQueries({
        queryKey: basketKeys.allLines(shop, orderHeaderId),
        refetchType: 'none',
      });
      // Passed on so that the mutation ends as failed; the invalidation above only marks the lines
      // stale and does not request them.
      throw error;
    }
    // Awaited here and not in an `onSuccess`, because the next change in the queue may start only
    // when the lines show this one.
    await refreshBaskets(client, shop);
    return commit.kind === 'add' ? 'added' : commit.kind === 'update' ? 'updated' : 'removed';
  }

  return useMutation({
    // Queued per basket and item: the write is handed over as a function, so its lines are read
    // when its turn comes and not when it is requested.
    mutationFn: (change: ItemQtyChange) =>
      lineWritesOf(change.orderHeaderId).write(change.marketSourceBaseItemId, () => apply(change)),
  });
}

// What a basket needs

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

// Gallery, search and catalog

export function useCatalogBrands(enabled = true) {
  return useQuery({
    queryKey: basketKeys.catalogBrands(useShopId()),
    queryFn: ({ signal }) => fetchCatalogBrands(signal),
    enabled,
    staleTime: 5 * MINUTE_MS,
  });
}

/**
 * Gives the number of the following page, or `undefined` on the last one, which TanStack Query
 * takes as the end of the list. An empty result with 0 pages ends at once.
 */
const nextPageOf = ({ currentPage, totalPages }: { currentPage: number; totalPages: number }) =>
  currentPage < totalPages ? currentPage + 1 : undefined;

/** A refresh reads every loaded page again, one after another: only a short gallery is worth it. */
const isShortGallery = ({ state }: { state: { data?: { pages: unknown[] } } }) =>
  (state.data?.pages.length ?? 0) <= REFRESHED_PAGES;

/**
 * The whole query is part of the key, so a changed filter starts again at page 1. With 3 loaded
 * pages a stale gallery is refetched on return to the window, with 4 it is not; an explicit
 * refetch is not held back by this.
 */
export function useGallery(query: GalleryQuery, enabled = true) {
  return useInfiniteQuery({
    queryKey: basketKeys.gallery(useShopId(), query),
    queryFn: ({ pageParam, signal }) => searchGallery(query, pageParam, signal),
    enabled,
    refetchOnMount: isShortGallery,
    refetchOnWindowFocus: isShortGallery,
    refetchOnReconnect: isShortGallery,
    initialPageParam: 1,
    getNextPageParam: nextPageOf,
  });
}

export function useQuickSearch(storeId: string, kind: BuyingKind, text: string) {
  // Trimmed before it enters the key, so that spaces around the text neither start a new search
  // nor count towards the minimum length.
  const searchString = text.trim();
  return useInfiniteQuery({
    queryKey: basketKeys.quick(useShopId(), storeId, kind, searchString),
    queryFn: ({ pageParam, signal }) =>
      quickSearch({ kind, ownerNetworkId: storeId, searchString, pageNumber: pageParam }, signal),
    enabled: searchString.length >= QUICK_SEARCH_MIN,
    initialPageParam: 1,
    getNextPageParam: nextPageOf,
  });
}

/**
 * Kept outside the hook so that its reference is stable: `select` then runs again only when the
 * ids change, and the set stays the same between renders.
 */
const asSet = (ids: string[]): ReadonlySet<string> => new Set(ids);

export function useFavorites() {
  return useQuery({
    queryKey: basketKeys.favorites(useShopId()),
    queryFn: ({ signal }) => fetchFavoriteIds(signal),
    select: asSet,
  });
}

/**
 * `on` is the state wanted after the call, not the present one. The favorites shown change when
 * the invalidated query has been read again.
 */
export function useToggleFavorite() {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({
    mutationFn: (input: { marketSourceBaseItemId: string; ownerNetworkId: string; on: boolean }) =>
      input.on
        ? addFavorite(input.marketSourceBaseItemId, input.ownerNetworkId)
        : removeFavorite(input.marketSourceBaseItemId),
    onSuccess: () => invalidate(client, [basketKeys.favorites(shop)]),
  });
}

export type CatalogTree = {
  categories: CategoryNode[];
  isLoading: boolean;
  isError: boolean;
  refetch: () => void;
};

/**
 * Joins two reads: all groups of the store, empty ones included, and the groups of the chosen
 * brand. The second runs only when a brand is given.
 */
export function useCatalogTree(
  storeId: string | null | undefined,
  kind: BuyingKind,
  brand: BrandScope | null,
): CatalogTree {
  const shop = useShopId();
  const store = storeId ?? '';
  const all = useQuery({
    queryKey: basketKeys.catalogGroups(shop, store, kind, null, true),
    queryFn: ({ signal }) => fetchCatalogGroups({ ownerNetworkId: store, kind, includeEmpty: true }, signal),
    enabled: !!store,
    staleTime: 10 * MINUTE_MS,
  });
  const ofBrand = useQuery({
    queryKey: basketKeys.catalogGroups(shop, store, kind, brand, false),
    queryFn: ({ signal }) => fetchCatalogGroups({ ownerNetworkId: store, kind, brand }, signal),
    enabled: !!store && !!brand,
    staleTime: 10 * MINUTE_MS,
  });

  // Without the brand's groups every category would look empty.
  const isBrandMissing = !!brand && ofBrand.isError && !ofBrand.data;
  const groups = all.data ?? NO_GROUPS;
  // Null tells `catalogTreeOf` that no brand is chosen; an empty list means a brand whose groups
  // are not there, for instance while they load.
  const brandGroups = brand ? (ofBrand.data ?? NO_GROUPS) : null;
  return {
    categories: isBrandMissing ? NO_CATEGORIES : catalogTreeOf(groups, brandGroups, kind),
    isLoading: all.isLoading || (!!brand && ofBrand.isLoading),
    isError: all.isError || isBrandMissing,
    refetch: () => {
      // Repeats only what failed: the store's groups, the brand's groups or both. If neither
      // failed, it reads the store's groups again.
      if (all.isError || !isBrandMissing) all.refetch();
      if (isBrandMissing) ofBrand.refetch();
    },
  };
}
