import {
  type InfiniteData,
  type Query,
  type QueryClient,
  type QueryFunction,
  type QueryKey,
  type UseInfiniteQueryOptions,
  useInfiniteQuery,
} from '@tanstack/react-query';
import { ApiError } from './http/envelope';
import { useSession } from './session/SessionProvider';
import { skipToast } from './writes/failures';

export const MINUTE_MS = 60_000;

/** For `retry` of a query: tries again at most `times` times. Only the last failure is told to the user. */
export const triesAgain =
  (times: number, isWorthIt = (error: Error) => error instanceof ApiError && error.isRetryable) =>
  (failures: number, error: Error): boolean => {
    const again = failures < times && isWorthIt(error);
    if (again) skipToast(error);
    return again;
  };

/** `refreshPages` reads a list of up to this many pages as a whole. */
const SHORT_LIST_PAGES = 3;

/** The id of the business that the user acts for; null without a profile. */
export type ShopId = string | null;

export function useShopId(): ShopId {
  return useSession().profile?.shopId ?? null;
}

const isRecord = (part: unknown): part is Record<string, unknown> =>
  typeof part === 'object' && part !== null && !Array.isArray(part);
const UNDEFINED = { '': 'undefined' };

/**
 * For `queryKeyHashFn`. The default one leaves out properties that are undefined: the warehouses of a customer who
 * isn't chosen yet (`OwnerNetworkId: undefined`) would share a cache entry with those of the user's own business.
 */
export const hashOfKey = (queryKey: QueryKey): string =>
  JSON.stringify(queryKey, (_, part) => {
    if (part === undefined) return UNDEFINED;
    // The order in which an object was written says nothing.
    return isRecord(part)
      ? Object.fromEntries(Object.entries(part).sort(([a], [b]) => (a < b ? -1 : 1)))
      : part;
  });

export const invalidate = (client: QueryClient, keys: readonly QueryKey[]) =>
  Promise.all(keys.map((queryKey) => client.invalidateQueries({ queryKey })));

/**
 * For `placeholderData`: the last data stays on screen while other data loads, but only if both keys start with
 * `beginning`, which names the business, or the record that is shown.
 */
export const keepRowsOf =
  (beginning: QueryKey) =>
  <Data>(data: Data | undefined, query?: { queryKey: QueryKey }) =>
    beginning.every((part, index) => query?.queryKey[index] === part) ? data : undefined;

export const nextPageOf = ({ currentPage, totalPages }: { currentPage: number; totalPages: number }) =>
  currentPage < totalPages ? currentPage + 1 : undefined;

const isShort = ({ state }: { state: { data?: { pages: unknown[] } } }) =>
  (state.data?.pages.length ?? 0) <= SHORT_LIST_PAGES;

/** Cuts a long list down to its first pages. Do so before a refetch, which reads every loaded page again. */
export const firstPages = <Page, Param>(
  data: InfiniteData<Page, Param> | undefined,
  count: number,
): InfiniteData<Page, Param> | undefined =>
  data && { pages: data.pages.slice(0, count), pageParams: data.pageParams.slice(0, count) };

type Pages<Page> = InfiniteData<Page, number>;
type PagesOptions<Page> = UseInfiniteQueryOptions<Page, Error, Pages<Page>, QueryKey, number> & {
  queryFn: QueryFunction<Page, QueryKey, number>;
};

/** For the signal of each refresh of a list: the pages that it has already asked for, by `pageParam`. */
const refreshes = new WeakMap<AbortSignal, Map<number, Promise<unknown>>>();
/**
 * `readPagesAgain` reads only some pages. It marks its signal with this value, so that `usePages` doesn't ask for all
 * pages when the first one is read.
 */
const ONLY_THIS_PAGE = new Map<number, never>();

/**
 * A list that is read page by page. To refresh it, React Query calls `queryFn` for one loaded page after another. Here
 * the call for the first page sends the requests for all of them, and the later calls only wait for theirs.
 */
export const usePages = <Page>({ queryFn, ...options }: PagesOptions<Page>) =>
  useInfiniteQuery({
    ...options,
    queryFn(context): Promise<Page> {
      const { client, queryKey, pageParam, signal } = context;
      const read = (param: number) => Promise.resolve(queryFn({ ...context, signal, pageParam: param }));
      const loaded = client.getQueryData<Pages<Page>>(queryKey)?.pageParams ?? [];
      if (loaded.length > 1 && loaded[0] === pageParam && refreshes.get(signal) !== ONLY_THIS_PAGE) {
        const pages = new Map(loaded.map((param) => [param, read(param)]));
        for (const [param, page] of pages) {
          page.catch((error) => {
            // React Query hasn't called for it yet: then it is asked for again.
            if (pages.delete(param)) skipToast(error);
          });
        }
        refreshes.set(signal, pages);
      }
      const sent = refreshes.get(signal);
      const page = sent?.get(pageParam) as Promise<Page> | undefined;
      // A second try gets an answer of its own.
      sent?.delete(pageParam);
      return page ?? read(pageParam);
    },
  });

/** Puts a row of a list into the cache under `record`, the key of its own screen, unless newer data stands there. */
export function shareRow(client: QueryClient, list: QueryKey, record: QueryKey, row: unknown): void {
  const updatedAt = client.getQueryState(list)?.dataUpdatedAt ?? 0;
  if ((client.getQueryState(record)?.dataUpdatedAt ?? 0) < updatedAt) {
    client.setQueryData(record, row, { updatedAt });
  }
}

type HoldsChange<Page> = (page: Page, index: number, pages: readonly Page[]) => boolean;

/**
 * After a write that changed some rows: reads again the loaded pages that hold them, and short lists as a whole.
 * `queryKey` may stand for several infinite queries. Never rejects: a failure shows in the lists themselves.
 */
export async function refreshPages<Page>(
  client: QueryClient,
  queryKey: QueryKey,
  holds: HoldsChange<Page>,
): Promise<void> {
  const queries = client.getQueryCache().findAll({ queryKey }) as PagesOf<Page>[];
  await Promise.all(queries.map((query) => refreshPagesOf(client, query, holds)));
}

type PagesOf<Page> = Query<InfiniteData<Page>>;

/** The latest refresh of each list. The next one waits for it, so that older rows never replace newer ones. */
const lastRefreshes = new WeakMap<object, Promise<void>>();

function refreshPagesOf<Page>(client: QueryClient, query: PagesOf<Page>, holds: HoldsChange<Page>) {
  const filters = { queryKey: query.queryKey, exact: true };
  // A list that nobody watches is read again when somebody comes back to it.
  if (isShort(query) || query.getObserversCount() === 0) return client.invalidateQueries(filters);
  const refresh = (lastRefreshes.get(query) ?? Promise.resolve())
    .then(() => readPagesAgain(client, query, holds))
    .catch(() => client.invalidateQueries(filters));
  lastRefreshes.set(query, refresh);
  return refresh;
}

async function readPagesAgain<Page>(client: QueryClient, query: PagesOf<Page>, holds: HoldsChange<Page>) {
  const { queryKey } = query;
  const read = query.options.queryFn;
  if (typeof read !== 'function') return;
  const { pages = [], pageParams = [] } = query.state.data ?? {};
  const { signal } = new AbortController();
  refreshes.set(signal, ONLY_THIS_PAGE);
  const reads = pageParams.flatMap((pageParam, index) => {
    const page = pages[index];
    if (page === undefined || !holds(page, index, pages)) return [];
    const context = { client, queryKey, pageParam, direction: 'forward', signal, meta: query.meta } as const;
    return [Promise.resolve(read(context)).then((fresh) => [pageParam, fresh as unknown as Page] as const)];
  });
  const fresh = new Map(await Promise.all(reads));
  // A fetch that is under way will put back all pages as they were when it began: wait for it before writing.
  while (query.state.fetchStatus === 'fetching') await query.promise?.catch(() => {});
  client.setQueryData<InfiniteData<Page>>(
    queryKey,
    (data) =>
      data && {
        ...data,
        pages: data.pages.map((page, index) => fresh.get(data.pageParams[index]) ?? page),
      },
  );
}
