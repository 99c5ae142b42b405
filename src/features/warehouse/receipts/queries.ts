import { type InfiniteData, type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { type ShopId, useShopId } from '@/core/queries';
import { toPersianDigits } from '@/core/text/digits';
import { fieldOf } from '@/core/writes/fields';
import { OUTDATED_BY } from '@/core/writes/outdated';
import type { ShownField } from '@/core/writes/useField';
import { useWrite } from '@/core/writes/useWrite';
import { showToast } from '@/design/feedback/toast';
import { fetchPermanentList } from '../requisitions/api';
import { requisitionKeys } from '../requisitions/keys';
import { patchReadings, withQty } from '../requisitions/lines/lineQuantity';
import { usePermanentList } from '../requisitions/queries';
import type { ReceiptItemsPage, RequisitionDetail, RequisitionHeader } from '../requisitions/records';
import { receiptWrites, receivedQuantity } from './writes';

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
    /** What the list that it stands in was searched for. */
    search: isSearched ? text : '',
  };
}

/** The quantities that are counted, as fields of their lines. */
export function useReceivedQuantities(row: RequisitionHeader) {
  const client = useQueryClient();
  const shownIn = requisitionKeys.receiptItemsOf(useShopId(), row.requisitionHeaderId);
  return (line: RequisitionDetail): ShownField<number> => ({
    field: fieldOf(receivedQuantity, { row, line }),
    stored: line.qty ?? 0,
    shownIn,
    onStored(accepted, asked) {
      patchReadings<InfiniteData<ReceiptItemsPage>>(client, shownIn, (data) => ({
        ...data,
        pages: data.pages.map((page) => ({ ...page, items: withQty(page.items, line, accepted) })),
      }));
      if (accepted !== asked) showToast(acceptedText(accepted), 'warning');
    },
    // With the lists: somebody else may have received it for good.
    onRefused: () => client.invalidateQueries({ queryKey: requisitionKeys.all }),
  });
}

/** The lines of a receipt as the user has seen them last, in whatever search or page. `warehouse`: as they were read. */
export function useSeenLines(
  requisitionHeaderId: string,
  warehouse: string | null,
): () => RequisitionDetail[] {
  const client = useQueryClient();
  const queryKey = requisitionKeys.receiptItemsIn(useShopId(), requisitionHeaderId, warehouse);
  return () => {
    const readings = client.getQueryCache().findAll({ queryKey });
    const lines = readings
      // What is on screen now counts most.
      .sort(
        (one, other) =>
          Number(one.isActive()) - Number(other.isActive()) ||
          one.state.dataUpdatedAt - other.state.dataUpdatedAt,
      )
      .flatMap(({ state }) => (state.data as InfiniteData<ReceiptItemsPage> | undefined)?.pages ?? [])
      .flatMap(({ items }) => items);
    return [...new Map(lines.map((line) => [line.requisitionDetailId, line])).values()];
  };
}

const outdates = OUTDATED_BY.requisition;

export const useReceive = () => useWrite(receiptWrites.receive, { outdates });
export const useRegisterReceipt = () => useWrite(receiptWrites.register, { outdates });
export const useReturnReceipt = () => useWrite(receiptWrites.return, { outdates });
export const useCancelReceipt = () => useWrite(receiptWrites.cancel, { outdates });
