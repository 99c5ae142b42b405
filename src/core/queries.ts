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
import { markShown } from './writes/failures';

export const MINUTE_MS = 60_000;

/** Reads again after a failure, `times` at most. Only the last one is for the user. */
export const triesAgain =
  (times: number, isWorthIt = (error: Error) => error instanceof ApiError && error.isRetryable) =>
  (failures: number, error: Error): boolean => {
    const again = failures < times && isWorthIt(error);
    if (again) markShown(error);
    return again;
  };

/** How many pages of a list a refresh reads again; they are asked for one after another. */
const REFRESHED_PAGES = 3;

/** The active business; null without a profile. */
export type ShopId = string | null;

export function useShopId(): ShopId {
  return useSession().profile?.shopId ?? null;
}

const isRecord = (part: unknown): part is Record<string, unknown> =>
  typeof part === 'object' && part !== null && !Array.isArray(part);
const UNDEFINED = { '': 'undefined' };

/**
 * Tells keys apart, for `queryKeyHashFn`. By itself the cache leaves out what is undefined: the warehouses of a customer
 * who isn't chosen yet would be those of one's own business.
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
 * For `placeholderData`: what was read last stays on screen while something else loads, but only under the same
 * beginning of the key: the business, or the record that is shown.
 */
export const keepRowsOf =
  (beginning: QueryKey) =>
  <Data>(data: Data | undefined, query?: { queryKey: QueryKey }) =>
    beginning.every((part, index) => query?.queryKey[index] === part) ? data : undefined;

export const nextPageOf = ({ currentPage, totalPages }: { currentPage: number; totalPages: number }) =>
  currentPage < totalPages ? currentPage + 1 : undefined;

const isShort = ({ state }: { state: { data?: { pages: unknown[] } } }) =>
  (state.data?.pages.length ?? 0) <= REFRESHED_PAGES;

/** A refetch reads every page that is there, one after another: so what is left of a long list before it. */
export const firstPages = <Page, Param>(
  data: InfiniteData<Page, Param> | undefined,
  count: number,
): InfiniteData<Page, Param> | undefined =>
  data && { pages: data.pages.slice(0, count), pageParams: data.pageParams.slice(0, count) };

type Pages<Page> = InfiniteData<Page, number>;
type PagesOptions<Page> = UseInfiniteQueryOptions<Page, Error, Pages<Page>, QueryKey, number> & {
  queryFn: QueryFunction<Page, QueryKey, number>;
};

/** The pages that one refresh has asked for. */
const refreshes = new WeakMap<AbortSignal, ReadonlyMap<number, Promise<unknown>>>();
const SINGLE_PAGES = new Map<number, never>();

/**
 * A list that is read page by page. A refresh reads all that was loaded, and by itself would ask for one page after
 * another: here the first asks for all of them.
 */
export const usePages = <Page>({ queryFn, ...options }: PagesOptions<Page>) =>
  useInfiniteQuery({
    ...options,
    queryFn(context): Promise<Page> {
      const { client, queryKey, pageParam, signal } = context;
      const read = (param: number) => Promise.resolve(queryFn({ ...context, signal, pageParam: param }));
      const loaded = client.getQueryData<Pages<Page>>(queryKey)?.pageParams ?? [];
      if (loaded.length > 1 && loaded[0] === pageParam && refreshes.get(signal) !== SINGLE_PAGES) {
        const pages = loaded.map((param) => [param, read(param)] as const);
        // One that fails is told when its turn comes.
        for (const [, page] of pages) page.catch(() => {});
        refreshes.set(signal, new Map(pages));
      }
      return (refreshes.get(signal)?.get(pageParam) as Promise<Page> | undefined) ?? read(pageParam);
    },
  });

/** Hands a row of a list to the screen of that record, unless a later reading of it is known. */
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

/** The refresh of a list that was asked for last. Each waits for the one before, whose answer is older. */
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
  refreshes.set(signal, SINGLE_PAGES);
  const reads = pageParams.flatMap((pageParam, index) => {
    const page = pages[index];
    if (page === undefined || !holds(page, index, pages)) return [];
    const context = { client, queryKey, pageParam, direction: 'forward', signal, meta: query.meta } as const;
    return [Promise.resolve(read(context)).then((fresh) => [pageParam, fresh as unknown as Page] as const)];
  });
  const fresh = new Map(await Promise.all(reads));
  // A page that is on its way puts the others back as they were when it was asked for.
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
