import { type InfiniteData, type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { toPersianDigits } from '@/core/digits';
import { ALL_ROWS_LIMIT } from '@/core/envelope';
import { type ShopId, useShopId } from '@/core/queries';
import { showToast } from '@/design/feedback/toast';
import { fetchPermanentList, fetchReceiptItems } from '../requisitions/api';
import { requisitionKeys } from '../requisitions/keys';
import { useLineQuantities, writeItemQty } from '../requisitions/lineQuantities';
import { usePermanentList } from '../requisitions/queries';
import type { ReceiptItemsPage, RequisitionHeader } from '../requisitions/records';

const acceptedText = (accepted: number) => `تعداد دریافتی ${toPersianDigits(accepted)} ثبت شد.`;

type IsIt = (row: RequisitionHeader) => boolean;

/** The text of a search that has found a receipt. */
function searchThatFound(client: QueryClient, shop: ShopId, isIt: IsIt): string | null {
  const queryKey = requisitionKeys.permanentLists(shop);
  const searches = client.getQueriesData<RequisitionHeader[]>({ queryKey });
  const found = searches.find(([key, rows]) => key.at(-1) && rows?.some(isIt));
  return found ? String(found[0].at(-1)) : null;
}

/**
 * A receipt that waits to be counted. One that was opened from a search may be missing in the whole list: then that
 * search is read again, as an old answer would offer what cannot be done any more.
 */
export function usePermanentRow(requisitionHeaderId: string) {
  const client = useQueryClient();
  const shop = useShopId();
  const isIt: IsIt = (row) => row.requisitionHeaderId === requisitionHeaderId;
  const [opened] = useState(() => ({ at: Date.now(), search: searchThatFound(client, shop, isIt) }));
  const list = usePermanentList('');
  const listed = list.data?.find(isIt);
  const isSearched = !listed && !list.isLoading && opened.search !== null;
  const text = opened.search ?? '';
  const search = useQuery({
    queryKey: requisitionKeys.permanent(shop, text),
    queryFn: ({ signal }) => fetchPermanentList(text, signal),
    enabled: isSearched,
    staleTime: 0,
    retry: false,
  });
  const found = search.dataUpdatedAt >= opened.at ? search.data?.find(isIt) : undefined;
  return {
    row: listed ?? (isSearched ? found : undefined),
    query: isSearched ? search : list,
    /** The list that it stands in, read anew. */
    fetchStage: () => fetchPermanentList(isSearched ? text : ''),
  };
}

/** The quantities that were counted. Each is shown as it was accepted; after a failure all are read again. */
export function useReceivedQuantities(requisitionHeaderId: string) {
  const client = useQueryClient();
  const queryKey = requisitionKeys.receiptItemsOf(useShopId(), requisitionHeaderId);

  const fetchLines = async () =>
    (await fetchReceiptItems(requisitionHeaderId, { pageSize: ALL_ROWS_LIMIT })).items;

  function show(lineId: string, qty: number) {
    // A page on its way would put the old quantity back.
    for (const { promise, state } of client.getQueryCache().findAll({ queryKey, fetchStatus: 'fetching' })) {
      const readAgain = () => client.invalidateQueries({ queryKey });
      if (state.data) void promise?.then(readAgain, readAgain);
    }
    client.setQueriesData<InfiniteData<ReceiptItemsPage>>(
      { queryKey },
      (data) =>
        data && {
          ...data,
          pages: data.pages.map((page) => ({
            ...page,
            items: page.items.map((line) => (line.requisitionDetailId === lineId ? { ...line, qty } : line)),
          })),
        },
    );
  }

  return useLineQuantities({
    queue: requisitionHeaderId,
    write: async (lineId, qty) => {
      const accepted = await writeItemQty(lineId, qty, fetchLines).catch((error) => {
        void client.invalidateQueries({ queryKey });
        throw error;
      });
      if (accepted !== qty) showToast(acceptedText(accepted), 'warning');
      return accepted;
    },
    onAccepted: show,
  });
}
