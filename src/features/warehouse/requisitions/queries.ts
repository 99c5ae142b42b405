import { useInfiniteQuery, useQueries, useQuery, useQueryClient } from '@tanstack/react-query';
import { ALL_ROWS_LIMIT } from '@/core/envelope';
import { OUTDATED_BY } from '@/core/outdated';
import { keepRowsOf, type ShopId, useShopId } from '@/core/queries';
import { arrivedIf, useWrite } from '@/core/writes';
import type { WriteResult } from '@/core/writes/writeTo';
import { showToast } from '@/design/feedback/toast';
import { createReport, openReport } from '@/frame/printing/report';
import {
  changeRequisitionState,
  confirmCollectionBatch,
  createCollectionBatch,
  deleteReceipt,
  dissolveCollectionBatch,
  fetchBills,
  fetchBolSummary,
  fetchCarrierDetails,
  fetchCollectionList,
  fetchOrderForPrint,
  fetchPermanentList,
  fetchReceiptItems,
  fetchRequisitionFreight,
  fetchRequisitionItems,
  fetchShippingHistory,
  fetchShippingList,
  printRequisitions,
  saveFactorDescription,
  saveTransport,
  type TransportBody,
} from './api';
import { isTransportStored } from './documents';
import { batchMemberIds, sharedBatchId } from './groups';
import { requisitionKeys } from './keys';
import type { RequisitionDetail, RequisitionHeader, RequisitionStateChange } from './records';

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
  const isHistory = kind === 'history';
  return useQuery({
    queryKey: isHistory ? requisitionKeys.history(shop) : requisitionKeys.shipping(shop),
    queryFn: ({ signal }) => (isHistory ? fetchShippingHistory(signal) : fetchShippingList(signal)),
    enabled,
    retry: false,
  });
}

const itemsQuery = (shop: ShopId, requisitionHeaderId: string, warehouseId: string | null) => ({
  queryKey: requisitionKeys.items(shop, requisitionHeaderId, warehouseId),
  queryFn: ({ signal }: { signal: AbortSignal }) =>
    fetchRequisitionItems(requisitionHeaderId, warehouseId, signal),
  retry: false,
});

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
  return useQueries({
    queries: rows.map((row) => itemsQuery(shop, row.requisitionHeaderId, row.fromWarehouseId ?? null)),
  });
}

/** Shows a quantity that the server has accepted without reading the lines again. */
export function usePatchItemQty() {
  const client = useQueryClient();
  const shop = useShopId();
  return (requisitionDetailId: string, qty: number) =>
    void client.setQueriesData<RequisitionDetail[]>({ queryKey: requisitionKeys.allItems(shop) }, (lines) =>
      lines?.some((line) => line.requisitionDetailId === requisitionDetailId)
        ? lines.map((line) => (line.requisitionDetailId === requisitionDetailId ? { ...line, qty } : line))
        : lines,
    );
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
    queryFn: ({ signal }) => fetchBills(billNumber ?? '', searchText, signal),
    enabled: !!billNumber,
    staleTime: 0,
    retry: false,
  });

export function usePermanentList(searchText: string, enabled = true) {
  const shop = useShopId();
  const text = searchText.trim();
  return useQuery({
    queryKey: requisitionKeys.permanent(shop, text),
    queryFn: ({ signal }) => fetchPermanentList(text, signal),
    placeholderData: keepRowsOf(requisitionKeys.permanentLists(shop)),
    enabled,
    retry: false,
  });
}

type ReceiptItemsOptions = { paged: boolean; warehouseId?: string | null; searchText?: string };

/** The lines of a receipt, by pages or all at once. */
export function useReceiptItems(
  requisitionHeaderId: string,
  { paged, warehouseId = null, searchText = '' }: ReceiptItemsOptions,
) {
  const text = searchText.trim();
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
    queryFn: ({ signal }) => fetchRequisitionFreight(requisitionHeaderId, signal),
    enabled: enabled && !!requisitionHeaderId,
    staleTime: 0,
    gcTime: 0,
    retry: false,
  });

export const useCarrierDetails = (enabled: boolean) =>
  useQuery({
    queryKey: requisitionKeys.carriers(useShopId()),
    queryFn: ({ signal }) => fetchCarrierDetails(signal),
    enabled,
  });

const ELSEWHERE = {
  forward: 'این درخواست با تلاش پیشین شما به مرحلهٔ بعد رفته است و برنگشت.',
  back: 'این درخواست با تلاش پیشین شما برگشته است و به مرحلهٔ بعد نرفت.',
  byOthers: 'این درخواست در این فاصله از این فهرست رفته است؛ تغییری داده نشد.',
} as const;

/** Nothing is left to do here, but not because it was done. */
function tellWhere(text: string): WriteResult {
  showToast(text, 'warning');
  return { data: null, hadMessage: true };
}

/**
 * Moves a requisition to the next stage or back. The change names no stage: one that was moved already, by a first try
 * whose answer was lost or by somebody else, would go a stage too far. So `fetchStage` reads the list that it stands in
 * before each change.
 */
export function useChangeRequisitionState(fetchStage: () => Promise<readonly RequisitionHeader[]>) {
  const isThere = async ({ requisitionHeaderId: id }: RequisitionStateChange) =>
    (await fetchStage()).some((row) => row.requisitionHeaderId === id);
  return useWrite({
    write: async (change: RequisitionStateChange): Promise<WriteResult> =>
      (await isThere(change)) ? changeRequisitionState(change) : tellWhere(ELSEWHERE.byOthers),
    outdates: OUTDATED_BY.requisition,
    identityOf: ({ requisitionHeaderId }) => requisitionHeaderId,
    before: ({ stateForward }) => stateForward,
    find: async (change, wentForward) => {
      if (await isThere(change)) return undefined;
      if (change.stateForward === wentForward) return arrivedIf(true);
      return tellWhere(wentForward ? ELSEWHERE.forward : ELSEWHERE.back);
    },
  });
}

/** One whose answer was lost shows in the list. */
const useBatchWrite = <Input>(
  write: (input: Input) => Promise<unknown>,
  isDone: (rows: readonly RequisitionHeader[], input: Input) => boolean,
) =>
  useWrite({
    write,
    outdates: OUTDATED_BY.requisition,
    find: async (input: Input) => arrivedIf(isDone(await fetchCollectionList(), input)),
  });

const isEmptyBatch = (rows: readonly RequisitionHeader[], batchId: string) =>
  !batchMemberIds(rows, batchId).length;

export const useCreateCollectionBatch = () =>
  useBatchWrite(
    createCollectionBatch,
    (rows, ids) => !!sharedBatchId(rows.filter((row) => ids.includes(row.requisitionHeaderId))),
  );
export const useConfirmCollectionBatch = () => useBatchWrite(confirmCollectionBatch, isEmptyBatch);
export const useDissolveCollectionBatch = () => useBatchWrite(dissolveCollectionBatch, isEmptyBatch);

/** With its bill of lading a requisition leaves the warehouse. One whose answer was lost shows in the lists. */
export const useSaveTransport = () =>
  useWrite({
    write: (body: TransportBody) => saveTransport(body),
    outdates: OUTDATED_BY.requisition,
    find: async (body) => {
      const id = body.requisitionHeaderId;
      const rows = (await Promise.all([fetchShippingList(), fetchShippingHistory()])).flat();
      const row = rows.find(({ requisitionHeaderId }) => requisitionHeaderId === id);
      const freight = body.freightPayer ? await fetchRequisitionFreight(id) : null;
      return arrivedIf(!!row && isTransportStored(body, row, freight));
    },
  });

/** `fetchStage`: as for a change of its state. */
export const useDeleteReceipt = (fetchStage: () => Promise<readonly RequisitionHeader[]>) =>
  useWrite({
    write: deleteReceipt,
    outdates: OUTDATED_BY.requisition,
    find: async (id) => arrivedIf(!(await fetchStage()).some((row) => row.requisitionHeaderId === id)),
  });

/** Prints several requisitions as one. */
export function usePrintRequisitions(reportName: string) {
  const { isPending, mutateAsync } = useWrite({
    write: (ids: readonly string[]) => printRequisitions(reportName, ids),
    outdates: [],
  });
  return {
    isPrinting: isPending,
    async print(ids: readonly string[]) {
      // A failure is told by a toast.
      const address = await mutateAsync(ids).catch(() => undefined);
      if (address !== undefined) await openReport(address);
    },
  };
}

type Report = { reportName: string; reportParams: Readonly<Record<string, unknown>> };
export const useCreateReport = () =>
  useWrite({
    write: ({ reportName, reportParams }: Report) => createReport(reportName, reportParams),
    outdates: [],
  });

type FactorDescription = { orderHeaderId: string; factorDescription: string };
export const useSaveFactorDescription = () =>
  useWrite({
    write: ({ orderHeaderId, factorDescription }: FactorDescription) =>
      saveFactorDescription(orderHeaderId, factorDescription),
    outdates: OUTDATED_BY.order,
    // The print that follows needs none of them.
    waitsForScreens: false,
  });
