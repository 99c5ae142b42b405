import { useInfiniteQuery, useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useSafeRetry } from '@/core/lostAnswers';
import { invalidate, nextPageOf } from '@/core/queries';
import { deleteLine } from '../../buying/baskets/api';
import { lineWritesOf } from '../../buying/quantity/lineWrites';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import { saleKeys } from '../keys';
import type { SaleKind } from '../kinds';
import {
  addLine,
  assignLine,
  bulkAllocate,
  changeBuyer,
  changeState,
  fetchAllBuyers,
  fetchCatalogPrices,
  fetchCustomerHistory,
  fetchInvoiceHeader,
  fetchInvoiceLines,
  fetchInvoiceSummary,
  fetchItemSalesHistory,
  fetchLineWarehouses,
  fetchPurchaseSources,
  fetchSellerWarehouses,
  findAddedLine,
  registerPurchase,
  searchItems,
  updateBySeller,
  updateLine,
} from './api';
import type { InvoiceLines, ItemSalesRequest, NewLine, SellerTotals } from './records';
import { deleteInvoiceBody } from './rules';

type Id = string | null | undefined;

export const useInvoiceHeader = (id: string) =>
  useQuery({
    queryKey: saleKeys.header(id),
    queryFn: ({ signal }) => fetchInvoiceHeader(id, signal),
    enabled: !!id,
  });

export const useInvoiceSummary = (id: string) =>
  useQuery({
    queryKey: saleKeys.summary(id),
    queryFn: ({ signal }) => fetchInvoiceSummary(id, signal),
    enabled: !!id,
  });

export const useInvoiceLines = (id: string) =>
  useQuery({
    queryKey: saleKeys.lines(id),
    queryFn: ({ signal }) => fetchInvoiceLines(id, signal),
    enabled: !!id,
  });

export const useItemSearch = (text: string, kind: SaleKind) =>
  useInfiniteQuery({
    queryKey: saleKeys.itemSearch(text, kind),
    queryFn: ({ pageParam, signal }) => searchItems(text, pageParam, signal, kind),
    enabled: !!text.trim(),
    staleTime: 0,
    initialPageParam: 1,
    getNextPageParam: nextPageOf,
  });

export const useLineWarehouses = (orderDetailId: Id) =>
  useQuery({
    queryKey: saleKeys.lineWarehouses(orderDetailId ?? ''),
    queryFn: ({ signal }) => fetchLineWarehouses(orderDetailId ?? '', signal),
    enabled: !!orderDetailId,
    staleTime: 0,
  });

export const useAllBuyers = (enabled: boolean) =>
  useQuery({
    queryKey: saleKeys.buyerLists,
    queryFn: ({ signal }) => fetchAllBuyers(signal),
    enabled,
    staleTime: 0,
  });

export const useCustomerHistory = (id: string, enabled: boolean) =>
  useQuery({
    queryKey: saleKeys.customerHistory(id),
    queryFn: ({ signal }) => fetchCustomerHistory(id, signal),
    enabled: enabled && !!id,
  });

export function useItemSalesHistory(target: ItemSalesRequest | null | undefined) {
  const { partId = '', ownerNetworkId = null, category = null } = target ?? {};
  return useQuery({
    queryKey: saleKeys.itemHistory(partId, ownerNetworkId ?? '', category ?? 'goods'),
    queryFn: ({ signal }) => fetchItemSalesHistory({ partId, ownerNetworkId, category }, signal),
    enabled: !!partId,
  });
}

export const useSellerWarehouses = (enabled: boolean) =>
  useQuery({
    queryKey: saleKeys.warehouses,
    queryFn: ({ signal }) => fetchSellerWarehouses(signal),
    enabled,
  });

/** The whole catalog: read once, and kept as long as the account stays. */
export const useCatalogPrices = (enabled: boolean) =>
  useQuery({
    queryKey: saleKeys.catalog,
    queryFn: ({ signal }) => fetchCatalogPrices(signal),
    enabled,
    staleTime: Infinity,
    gcTime: Infinity,
  });

export const usePurchaseSources = (enabled: boolean) =>
  useQuery({
    queryKey: saleKeys.purchaseSources,
    queryFn: ({ signal }) => fetchPurchaseSources(signal),
    enabled,
  });

/** Reads the whole invoice anew; resolves when its screens hold the new state. */
export function useRefreshInvoice(id: string) {
  const client = useQueryClient();
  return () => invalidate(client, [saleKeys.invoice(id)]);
}

/** The pending lists are long, and nobody who writes on an invoice waits for them. */
function useRefreshPending() {
  const client = useQueryClient();
  return () => void invalidate(client, [saleKeys.allPending]);
}

/** Ends as soon as the line is there; the invoice is read meanwhile. */
export function useAddLine(orderHeaderId: string) {
  const client = useQueryClient();
  const refresh = useRefreshInvoice(orderHeaderId);
  const add = useSafeRetry({
    write: addLine,
    before: () => {
      const lines = client.getQueryData<InvoiceLines>(saleKeys.lines(orderHeaderId));
      return new Set(lines?.rows.map(({ orderDetailId }) => orderDetailId));
    },
    find: findAddedLine,
  });
  return useMutation({
    mutationFn: (line: Omit<NewLine, 'orderHeaderId'>) => add({ ...line, orderHeaderId }),
    onSettled: () => void refresh(),
  });
}

/** Ends once the lines are read again, so that a field never falls back to its old value in between. */
export function useUpdateLine(id: string) {
  return useMutation({ mutationFn: updateLine, onSettled: useRefreshInvoice(id) });
}

export function useDeleteLine(id: string) {
  return useMutation({
    mutationFn: (orderDetailId: string) => deleteLine(id, orderDetailId),
    onSettled: useRefreshInvoice(id),
  });
}

export function useAssignLine(id: string) {
  const refresh = useRefreshInvoice(id);
  return useMutation({ mutationFn: assignLine, onSettled: () => void refresh() });
}

export function useBulkAllocate(id: string) {
  const refresh = useRefreshInvoice(id);
  return useMutation({ mutationFn: bulkAllocate, onSuccess: () => void refresh() });
}

/**
 * The totals are read with a write that changes nothing. Reads and writes take turns, so that no older answer comes
 * last. The outcome is settled inside its turn: a failure here must not keep the invoice from moving on.
 */
async function updateTotals(orderHeaderId: string, leakage: number | null): Promise<SellerTotals> {
  const [answer] = await lineWritesOf(orderHeaderId).write('totals', () =>
    Promise.allSettled([updateBySeller({ orderHeaderId, leakage, vat: null })]),
  );
  if (answer.status === 'rejected') throw answer.reason;
  return answer.value;
}

export const useSellerTotals = (id: Id) =>
  useQuery({
    queryKey: saleKeys.totals(id ?? ''),
    queryFn: () => updateTotals(id ?? '', null),
    enabled: !!id,
    staleTime: 0,
  });

export function useSaveHeaderDiscount(id: string) {
  const client = useQueryClient();
  return useMutation({
    mutationFn: (leakage: number) => updateTotals(id, leakage),
    onSuccess: (totals) => client.setQueryData(saleKeys.totals(id), totals),
  });
}

export function useChangeState(id: string) {
  const client = useQueryClient();
  const refresh = useRefreshInvoice(id);
  const refreshPending = useRefreshPending();
  return useMutation({
    mutationFn: (body: OrderStateChangeBody) => changeState(body),
    onSuccess: () => {
      refreshPending();
      return refresh();
    },
    // The order may stand in another state than was believed.
    onError: () => invalidate(client, [saleKeys.header(id)]),
  });
}

export function useDeleteInvoice() {
  const refreshPending = useRefreshPending();
  return useMutation({
    mutationFn: ({ orderHeaderId, currentState }: { orderHeaderId: string; currentState: Id }) =>
      changeState(deleteInvoiceBody(orderHeaderId, currentState)),
    onSettled: refreshPending,
  });
}

export function useChangeBuyer(id: string) {
  const client = useQueryClient();
  const refreshPending = useRefreshPending();
  return useMutation({
    mutationFn: changeBuyer,
    onSuccess: () => {
      refreshPending();
      return invalidate(client, [saleKeys.invoice(id), saleKeys.customerHistory(id)]);
    },
  });
}

export function useRegisterPurchase(id: string) {
  const refresh = useRefreshInvoice(id);
  const refreshPending = useRefreshPending();
  return useMutation({
    mutationFn: registerPurchase,
    onSuccess: () => {
      refreshPending();
      return refresh();
    },
  });
}
