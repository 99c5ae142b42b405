/*
 * Ties the readings of requisitions, receipts, bills and shipping to the query cache, and printing
 * to mutations. The key of each query is built with the current shop, and its abort signal is
 * passed on, so a reading that nobody needs any more can be cancelled. Hooks that build the same
 * key share one answer: the lines are tied to theirs by itemsQuery, and the state history serves
 * two hooks. useSeenRound goes past the cache on purpose, since its promise must belong to one
 * opening.
 */
import { useInfiniteQuery, useMutation, useQueries, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { ALL_ROWS_LIMIT } from '@/core/http/envelope';
import { keepRowsOf, type ShopId, useShopId } from '@/core/queries';
import { skipToast } from '@/core/writes/failures';
import { createReport, openReport } from '@/frame/printing/report';
import {
  fetchBills,
  fetchBolSummary,
  fetchCarrierDetails,
  fetchCollectionList,
  fetchOrderForPrint,
  fetchPermanentList,
  fetchReceiptItems,
  fetchRequisitionFreight,
  fetchRequisitionItems,
  fetchRequisitionStateHistory,
  fetchShippingHistory,
  fetchShippingList,
  printRequisitions,
} from './api';
import { requisitionKeys } from './keys';
import type { RequisitionDetail, RequisitionHeader } from './records';
import { roundOf } from './standing';

/**
 * Sets only how much is asked for; whether more follows is judged by the lines that came.
 */
const RECEIPT_ITEMS_PAGE_SIZE = 20;

export const useCollectionList = () =>
  useQuery({
    queryKey: requisitionKeys.collection(useShopId()),
    queryFn: ({ signal }) => fetchCollectionList(signal),
    retry: false,
  });

export type ShippingListKind = 'register' | 'history';

export function useShippingList(kind: ShippingListKind, enabled = true) {
  const shop = useShopId();
  // Chooses both the key and the reading. They have to change together, or the answer of one list
  // would be kept under the key of the other.
  const isHistory = kind === 'history';
  return useQuery({
    queryKey: isHistory ? requisitionKeys.history(shop) : requisitionKeys.shipping(shop),
    queryFn: ({ signal }) => (isHistory ? fetchShippingHistory(signal) : fetchShippingList(signal)),
    enabled,
    retry: false,
  });
}

/**
 * The one place that ties the key of the lines to their reading. useRequisitionItems,
 * useGroupItems and useShownItems all go through it, so with the same shop, requisition and
 * warehouse they meet in the same cache entry.
 */
const itemsQuery = (shop: ShopId, requisitionHeaderId: string, warehouseId: string | null) => ({
  queryKey: requisitionKeys.items(shop, requisitionHeaderId, warehouseId),
  queryFn: ({ signal }: { signal: AbortSignal }) =>
    fetchRequisitionItems(requisitionHeaderId, warehouseId, signal),
  retry: false,
});

/**
 * The warehouse is part of the key, so lines read for one warehouse do not stand in for those of
 * another. Without an id nothing is read, whatever `enabled` says.
 */
export const useRequisitionItems = (
  requisitionHeaderId: string,
  warehouseId: string | null = null,
  enabled = true,
) =>
  useQuery({
    ...itemsQuery(useShopId(), requisitionHeaderId, warehouseId),
    enabled: enabled && !!requisitionHeaderId,
  });

/** The lines of several requisitions, each as its own warehouse collects it. */
export function useGroupItems(rows: readonly RequisitionHeader[]) {
  const shop = useShopId();
  // The results come in the order of `rows`, so they can be matched by index. A missing warehouse
  // becomes null, just as in useShownItems.
  return useQueries({
    queries: rows.map((row) => itemsQuery(shop, row.requisitionHeaderId, row.fromWarehouseId ?? null)),
  });
}

export const useRequisitionStateHistory = (requisitionHeaderId: string | null | undefined) =>
  useQuery({
    queryKey: requisitionKeys.stateHistory(useShopId(), requisitionHeaderId ?? ''),
    // The fallback only satisfies the types: without an id the query is switched off.
    queryFn: ({ signal }) => fetchRequisitionStateHistory(requisitionHeaderId ?? '', signal),
    enabled: !!requisitionHeaderId,
    retry: false,
  });

/** Nobody waits to read it, and what needs it does without: no toast tells that it failed. */
async function readHistory(requisitionHeaderId: string, signal?: AbortSignal) {
  try {
    return await fetchRequisitionStateHistory(requisitionHeaderId, signal);
  } catch (error) {
    // Marked and then thrown on, because the reading must still count as failed; returning an
    // empty history instead would pass for a known one.
    skipToast(error);
    throw error;
  }
}

/** The round of each, as `roundOf` counts, where it is known. */
export function useRounds(rows: readonly RequisitionHeader[]) {
  const shop = useShopId();
  // Uses the same key as useRequisitionStateHistory, so a history read by either is there for
  // both.
  const histories = useQueries({
    queries: rows.map(({ requisitionHeaderId: id }) => ({
      queryKey: requisitionKeys.stateHistory(shop, id),
      queryFn: ({ signal }: { signal: AbortSignal }) => readHistory(id, signal),
      retry: false,
    })),
  });
  // A history that is being read again counts as unknown even while older data is held, because a
  // new round may have begun since. The answers keep the order of `rows`.
  return histories.map(({ data, isFetching }) => (isFetching || !data ? undefined : roundOf(data)));
}

/** The round in which a requisition was when a sheet opened over it. A write waits until it is known. */
export function useSeenRound({ requisitionHeaderId }: RequisitionHeader): Promise<number | undefined> {
  // The initializer starts the reading at mounting, and later drawings keep the same promise, even
  // if another requisition is passed in. A failed reading gives undefined, so whoever waits for it
  // goes on without a round.
  const [round] = useState(() => readHistory(requisitionHeaderId).then(roundOf, () => undefined));
  return round;
}

/** The lines of a requisition as they are shown by now, also to whoever has waited since the last drawing. */
export function useShownItems() {
  const client = useQueryClient();
  const shop = useShopId();
  // Looks into the cache when it is called, not when the hook ran, so a handler that has been
  // waiting sees quantities patched in the meantime. It reads nothing from the server: lines that
  // are not cached under this warehouse give an empty array.
  return ({ requisitionHeaderId, fromWarehouseId = null }: RequisitionHeader): RequisitionDetail[] =>
    client.getQueryData(itemsQuery(shop, requisitionHeaderId, fromWarehouseId).queryKey) ?? [];
}

export const useBolSummary = (enabled = true) =>
  useQuery({
    queryKey: requisitionKeys.bolSummary(useShopId()),
    queryFn: ({ signal }) => fetchBolSummary(signal),
    enabled,
    retry: false,
  });

export const useBill = (billNumber: string | null | undefined, searchText: string) =>
  useQuery({
    queryKey: requisitionKeys.bill(useShopId(), billNumber ?? '', searchText),
    // Without a bill number nothing is asked. The search text enters the key just as it is, so
    // each text has an answer of its own.
    queryFn: ({ signal }) => fetchBills(billNumber ?? '', searchText, signal),
    enabled: !!billNumber,
    staleTime: 0,
    retry: false,
  });

export function usePermanentList(searchText: string, enabled = true) {
  const shop = useShopId();
  // Trimmed before it enters the key, so ` ab ` and `ab` share one answer.
  const text = searchText.trim();
  return useQuery({
    queryKey: requisitionKeys.permanent(shop, text),
    queryFn: ({ signal }) => fetchPermanentList(text, signal),
    placeholderData: keepRowsOf(requisitionKeys.permanentLists(shop)),
    enabled,
    retry: false,
  });
}

/**
 * The warehouse and the text reach the request only with `paged`; otherwise the whole receipt is
 * asked for in a single page.
 */
type ReceiptItemsOptions = { paged: boolean; warehouseId?: string | null; searchText?: string };

/** The lines of a receipt, by pages or all at once. */
export function useReceiptItems(
  requisitionHeaderId: string,
  { paged, warehouseId = null, searchText = '' }: ReceiptItemsOptions,
) {
  const text = searchText.trim();
  // For a receipt read at once, `all` takes the place of the warehouse in the key. Otherwise its
  // one large page could be taken for the first page of a paged reading, or the other way round.
  return useInfiniteQuery({
    queryKey: requisitionKeys.receiptItems(
      useShopId(),
      requisitionHeaderId,
      paged ? warehouseId : 'all',
      text,
    ),
    queryFn: ({ pageParam, signal }) =>
      fetchReceiptItems(
        requisitionHeaderId,
        paged
          ? { pageNumber: pageParam, pageSize: RECEIPT_ITEMS_PAGE_SIZE, warehouseId, searchText: text }
          : { pageNumber: 1, pageSize: ALL_ROWS_LIMIT },
        signal,
      ),
    enabled: !!requisitionHeaderId,
    retry: false,
    initialPageParam: 1,
    // With a total of 45 and two pages of 20, 40 lines are loaded and page 3 is next; its 5 lines
    // make 45 and end the reading. An empty page ends it too, or a total larger than the lines
    // really given would keep asking for more.
    getNextPageParam: (last, pages) => {
      const loaded = pages.reduce((count, page) => count + page.items.length, 0);
      return paged && last.items.length > 0 && loaded < last.total ? pages.length + 1 : undefined;
    },
  });
}

/** Read anew at each print. */
export const useOrderForPrint = (orderHeaderId: string | null | undefined) =>
  useQuery({
    queryKey: requisitionKeys.order(useShopId(), orderHeaderId ?? ''),
    // An answer is stale at once and dropped when nobody uses it, so a print does not start from
    // an order kept from before.
    queryFn: ({ signal }) => fetchOrderForPrint(orderHeaderId ?? '', signal),
    enabled: !!orderHeaderId,
    staleTime: 0,
    gcTime: 0,
    retry: false,
  });

/** Read at every opening of the form that changes it. */
export const useRequisitionFreight = (requisitionHeaderId: string, enabled: boolean) =>
  useQuery({
    queryKey: requisitionKeys.freight(useShopId(), requisitionHeaderId),
    // Nothing is kept after the form closes, so the next opening has no old values to show while
    // the new ones are on their way.
    queryFn: ({ signal }) => fetchRequisitionFreight(requisitionHeaderId, signal),
    enabled: enabled && !!requisitionHeaderId,
    staleTime: 0,
    gcTime: 0,
    retry: false,
  });

/**
 * Sets neither `retry` nor a stale time, so the defaults of the query client hold here.
 */
export const useCarrierDetails = (enabled: boolean) =>
  useQuery({
    queryKey: requisitionKeys.carriers(useShopId()),
    queryFn: ({ signal }) => fetchCarrierDetails(signal),
    enabled,
  });

/** Prints several requisitions as one. */
export function usePrintRequisitions(reportName: string) {
  const { isPending, mutateAsync } = useMutation({
    mutationFn: (ids: readonly string[]) => printRequisitions(reportName, ids),
  });
  return {
    isPrinting: isPending,
    async print(ids: readonly string[]) {
      // A failure is told by a toast.
      const address = await mutateAsync(ids).catch(() => undefined);
      // Undefined means that the printing failed: no report is opened, and `print` still resolves,
      // so a caller cannot tell a failure by waiting for it.
      if (address !== undefined) await openReport(address);
    },
  };
}

type Report = { reportName: string; reportParams: Readonly<Record<string, unknown>> };
/**
 * Hands the outcome to the caller and opens nothing, unlike usePrintRequisitions.
 */
export const useCreateReport = () =>
  useMutation({
    mutationFn: ({ reportName, reportParams }: Report) => createReport(reportName, reportParams),
  });
