import { type QueryKey, skipToken, useInfiniteQuery, useQuery, useQueryClient } from '@tanstack/react-query';
import { invalidate, nextPageOf } from '@/core/queries';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import type { Write } from '@/core/writes/write';
import { showToast } from '@/design/feedback/toast';
import { fetchItemSalesHistory, type ItemSalesRequest } from '../../orders/items/salesHistory';
import { saleKeys } from '../keys';
import { type SaleKind, useSaleKind } from '../kinds';
import {
  fetchAllBuyers,
  fetchCatalogPrices,
  fetchCustomerHistory,
  fetchInvoiceHeader,
  fetchInvoiceLines,
  fetchInvoiceSummary,
  fetchLineWarehouses,
  fetchPurchaseSources,
  searchItems,
  updateTotals,
} from './api';
import type { LineChange } from './lines/writes';
import { invoiceWrites } from './writes';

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

export const useAllBuyers = () =>
  useQuery({
    queryKey: saleKeys.buyerLists,
    queryFn: ({ signal }) => fetchAllBuyers(signal),
    staleTime: 0,
  });

export const useCustomerHistory = (id: string) =>
  useQuery({
    queryKey: saleKeys.customerHistory(id),
    queryFn: ({ signal }) => fetchCustomerHistory(id, signal),
    enabled: !!id,
  });

export const useItemSalesHistory = (request: ItemSalesRequest | null | undefined) =>
  useQuery({
    queryKey: saleKeys.itemHistory(request),
    queryFn: request?.partId ? ({ signal }) => fetchItemSalesHistory(request, signal) : skipToken,
  });

/** The whole catalog: read once, and kept until a price changes or the account does. */
export const useCatalogPrices = (enabled: boolean) =>
  useQuery({
    queryKey: saleKeys.catalog,
    queryFn: ({ signal }) => fetchCatalogPrices(signal),
    enabled,
    staleTime: Infinity,
    gcTime: Infinity,
  });

export const usePurchaseSources = () =>
  useQuery({
    queryKey: saleKeys.purchaseSources,
    queryFn: ({ signal }) => fetchPurchaseSources(signal),
  });

/** Reads the whole invoice anew; resolves when its screens hold the new state. */
export function useRefreshInvoice(id: string) {
  const client = useQueryClient();
  return () => invalidate(client, [saleKeys.invoice(id)]);
}

/** Whoever writes on an invoice waits for its own screen, and not for the lists that show its sum. */
function useOutdateInvoice(id: string, beyond: readonly QueryKey[] = OUTDATED_BY.saleSum) {
  const client = useQueryClient();
  return () => {
    // What its lines hold in the warehouses may have moved with it: no sheet opens on the figures from before.
    client.removeQueries({ queryKey: saleKeys.allLineWarehouses, type: 'inactive' });
    void invalidate(client, [...beyond, saleKeys.allLineWarehouses]);
    return invalidate(client, [saleKeys.invoice(id)]);
  };
}

/**
 * Ends as soon as the line is there; the invoice is read meanwhile. Only a service counts before it is allocated: what
 * follows needs the new sum.
 */
export function useAddLine(id: string) {
  const { service } = useSaleKind();
  return useWrite(invoiceWrites.addLine, {
    outdates: useOutdateInvoice(id),
    waitsForScreens: service,
    shownIn: saleKeys.lines(id),
  });
}

/** Where the cells of the lines are shown. */
export function useShownInLines(id: string) {
  const outdate = useOutdateInvoice(id);
  return { shownIn: saleKeys.lines(id), onStored: outdate, onRefused: outdate };
}

/** Makes the changes of a line one after another, up to the first that fails. */
const changeLine: Write<readonly LineChange[], void> = async (changes, form) => {
  for (const change of changes) await invoiceWrites.changeLine(change, form);
};

export const useChangeLine = (id: string) => useWrite(changeLine, { outdates: useOutdateInvoice(id) });

export const useDeleteLine = (id: string) =>
  useWrite(invoiceWrites.deleteLine, { outdates: useOutdateInvoice(id) });

const NOT_ACCEPTED = 'تعداد تخصیص مورد قبول سیستم نمی‌باشد.';

/** Where the allocation of a line is shown. */
export function useShownInAllocation(id: string, orderDetailId: string) {
  const client = useQueryClient();
  const shownIn = saleKeys.lineWarehouses(orderDetailId);
  const outdate = () => {
    void invalidate(client, OUTDATED_BY.saleSum);
    return invalidate(client, [saleKeys.invoice(id), shownIn]);
  };
  return {
    shownIn,
    onStored(accepted: number, asked: number) {
      if (accepted !== asked) showToast(NOT_ACCEPTED, 'warning');
      return outdate();
    },
    onRefused: outdate,
  };
}

export const useBulkAllocate = (id: string) =>
  useWrite(invoiceWrites.bulkAllocate, { outdates: useOutdateInvoice(id) });

export const useSellerTotals = (id: Id) =>
  useQuery({
    queryKey: saleKeys.totals(id ?? ''),
    queryFn: () => updateTotals(id ?? '', null),
    enabled: !!id,
    staleTime: 0,
  });

/** Where the discount on the whole is shown. */
export function useShownInTotals(id: string) {
  const client = useQueryClient();
  const outdate = () => {
    void invalidate(client, OUTDATED_BY.saleSum);
    return invalidate(client, [saleKeys.summary(id), saleKeys.totals(id)]);
  };
  // The invoice may be a draft no longer.
  return { shownIn: saleKeys.totals(id), onStored: outdate, onRefused: useOutdateInvoice(id) };
}

export const useIssueProforma = (id: string) =>
  useWrite(invoiceWrites.issueProforma, { outdates: useOutdateInvoice(id, OUTDATED_BY.saleState) });

export const useReturnToDraft = (id: string) =>
  useWrite(invoiceWrites.returnToDraft, { outdates: useOutdateInvoice(id, OUTDATED_BY.saleState) });

/** Outdates all but the invoice itself, which is gone. */
export const useDeleteInvoice = () =>
  useWrite(invoiceWrites.deleteInvoice, { outdates: OUTDATED_BY.saleState, waitsForScreens: false });

export function useChangeBuyer(id: string) {
  const client = useQueryClient();
  const outdateInvoice = useOutdateInvoice(id);
  return useWrite(invoiceWrites.changeBuyer, {
    outdates: () => Promise.all([outdateInvoice(), invalidate(client, [saleKeys.customerHistory(id)])]),
  });
}

export const useRegisterPurchase = (id: string) =>
  useWrite(invoiceWrites.registerPurchase, { outdates: useOutdateInvoice(id) });
