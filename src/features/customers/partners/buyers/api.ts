import { type GridRequest, gridRequestOf } from '@/core/gridRequest';
import { listOf } from '@/core/replies';
import { api } from '@/core/services';
import { withTexts } from '../texts';
import {
  BUYER_TEXTS,
  type BuyerFilters,
  type BuyerKind,
  type BuyerPage,
  type BuyerRow,
  type BuyerTab,
} from './records';
import {
  type AddBuyerBody,
  BUYER_LIST_KINDS,
  BUYER_TAB_TYPE,
  buyerFilterModel,
  buyerSearchColumns,
  buyerSearchTerm,
  mergeBuyerRows,
  type UpdateBuyerBody,
} from './rules';

/** Rows of a page over all kinds. */
const BUYER_PAGE = 30;
const BUYER_SEARCH_ROWS = 50;

export async function fetchBuyers(
  kind: BuyerKind,
  startRow: number,
  endRow: number,
  signal?: AbortSignal,
  filterModel?: GridRequest['filterModel'],
): Promise<{ list: BuyerRow[]; totalCount: number }> {
  const request: GridRequest & { model: { legalType: number } } = {
    ...gridRequestOf({ startRow, endRow, filterModel }),
    model: { legalType: BUYER_TAB_TYPE[kind] },
  };
  const { data } = await api.shop.post('buyer/aggrid', request, { signal });
  return {
    list: listOf<BuyerRow>(data).map((row) => withTexts(row, BUYER_TEXTS)),
    totalCount: data?.totalCount ?? 0,
  };
}

export const buyerPageSize = (tab: BuyerTab) => Math.ceil(BUYER_PAGE / BUYER_LIST_KINDS[tab].length);

/** The rows of each kind from `start` on, persons first. */
export async function fetchBuyerPage(
  tab: BuyerTab,
  filters: BuyerFilters,
  start: number,
  signal?: AbortSignal,
): Promise<BuyerPage> {
  const filterModel = buyerFilterModel(filters);
  const replies = await Promise.all(
    BUYER_LIST_KINDS[tab].map((kind) =>
      fetchBuyers(kind, start, start + buyerPageSize(tab), signal, filterModel),
    ),
  );
  return {
    list: replies.flatMap(({ list }) => list),
    more: replies.some(({ list, totalCount }) => list.length > 0 && start + list.length < totalCount),
  };
}

/** The service searches one column at a time. */
export async function searchBuyers(
  tab: BuyerTab,
  text: string,
  filters: BuyerFilters,
  signal?: AbortSignal,
): Promise<BuyerPage> {
  const filterModel = buyerFilterModel(filters);
  const contains = { filterType: 'text', type: 'contains', filter: buyerSearchTerm(text) } as const;
  const replies = await Promise.all(
    BUYER_LIST_KINDS[tab].flatMap((kind) =>
      buyerSearchColumns(text, kind).map((column) =>
        fetchBuyers(kind, 0, BUYER_SEARCH_ROWS, signal, { ...filterModel, [column]: contains }),
      ),
    ),
  );
  return { list: mergeBuyerRows(replies.map(({ list }) => list)), more: false };
}

export async function addBuyer(body: AddBuyerBody): Promise<void> {
  await api.root.post('shop/buyer', body);
}

export async function updateBuyer(body: UpdateBuyerBody): Promise<void> {
  await api.shop.put('buyer', body);
}

export async function deleteBuyer({ shopId, userId }: Pick<BuyerRow, 'shopId' | 'userId'>): Promise<void> {
  await api.root.delete(`shop/buyer/${encodeURIComponent(shopId)}/${encodeURIComponent(userId)}`);
}
