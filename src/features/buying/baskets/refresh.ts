import type { QueryClient } from '@tanstack/react-query';
import { invalidate, refreshPages, type ShopId } from '@/core/queries';
import { basketKeys, campaignKeys } from '../keys';
import { followsQty, type LineQuery } from './lineQuery';
import type { BasketLine, BasketLinesPage } from './records';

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

export const ANY_CHANGE: LinesChange = { touches: () => true };
/** The first page brings the totals. */
export const NO_LINE_CHANGED: LinesChange = { touches: (_, index) => index === 0, apply: (lines) => lines };

export const changedLine = (orderDetailId: string, qty: number): LinesChange => ({
  touches: (page, index, _, query) => index === 0 || followsQty(query) || holdsLine(orderDetailId)(page),
  apply: (lines) => lines.map((line) => (line.orderDetailId === orderDetailId ? { ...line, qty } : line)),
});

export const removedLine = (orderDetailId: string): LinesChange => ({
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
export async function refreshDrafts(client: QueryClient, shop: ShopId, change = ANY_CHANGE) {
  const all = basketKeys.all(shop);
  const lists = client.getQueryCache().findAll({ queryKey: [...all, 'lines'] });
  await Promise.all([
    refreshAllLines(client, shop, change),
    invalidate(client, [
      [...all, 'list'],
      [...all, 'header'],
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
