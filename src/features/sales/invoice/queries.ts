import { type QueryKey, useInfiniteQuery, useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { invalidate, nextPageOf } from '@/core/queries';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import type { Write } from '@/core/writes/write';
import { writeQueueOf } from '@/core/writes/writeQueue';
import { fetchItemSalesHistory, type ItemSalesRequest } from '../../orders/items/salesHistory';
import { saleKeys } from '../keys';
import type { SaleKind } from '../kinds';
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
import type { InvoiceLine, LineChange } from './records';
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

export function useItemSalesHistory(target: ItemSalesRequest | null | undefined) {
  const { partId = '', ownerNetworkId = null, category = null } = target ?? {};
  return useQuery({
    queryKey: saleKeys.itemHistory(partId, ownerNetworkId ?? '', category ?? 'goods'),
    queryFn: ({ signal }) => fetchItemSalesHistory({ partId, ownerNetworkId, category }, signal),
    enabled: !!partId,
  });
}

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
    void invalidate(client, beyond);
    return invalidate(client, [saleKeys.invoice(id)]);
  };
}

/** Ends as soon as the line is there; the invoice is read meanwhile. */
export const useAddLine = (id: string) =>
  useWrite(invoiceWrites.addLine, {
    outdates: useOutdateInvoice(id),
    waitsForScreens: false,
    shownIn: saleKeys.lines(id),
  });

/**
 * Changes a line once the changes before it are through. Ends when the line is read again, so that a field never falls
 * back to its old value in between.
 */
export function useSaveLine(
  id: string,
  write: typeof invoiceWrites.changeLine = invoiceWrites.changeLineField,
) {
  const { mutateAsync } = useWrite(write, { outdates: useOutdateInvoice(id) });
  return (change: LineChange) =>
    writeQueueOf(id).write(change.line.orderDetailId, () => mutateAsync({ orderHeaderId: id, ...change }));
}

export const useDeleteLine = (id: string) =>
  useWrite(invoiceWrites.deleteLine, { outdates: useOutdateInvoice(id) });

/** Ends when the warehouses of the line are read again. */
export function useAllocate(id: string, orderDetailId: string) {
  const client = useQueryClient();
  const outdateInvoice = useOutdateInvoice(id);
  return useWrite(invoiceWrites.allocate, {
    outdates() {
      void outdateInvoice();
      return invalidate(client, [saleKeys.lineWarehouses(orderDetailId)]);
    },
  });
}

type Lines = readonly InvoiceLine[] | undefined;

/**
 * For a sheet that does something with all lines: its write agrees to them as they stood when the sheet was opened. What
 * the user was still writing on them then is theirs, and no change that they would have to be asked about.
 */
function useAgreedLines<Input extends { lines?: Lines }>(
  id: string,
  write: Write<Input>,
): Write<Omit<Input, 'lines'>> {
  const client = useQueryClient();
  const lines = useRef<Promise<Lines>>(undefined);
  useEffect(() => {
    const read = async () => {
      const query = client.getQueryCache().find<{ rows: Lines }>({ queryKey: saleKeys.lines(id) });
      await query?.promise?.catch(() => {});
      return query?.state.data?.rows;
    };
    // Of a change that failed the user was told, and sees what stands.
    lines.current = writeQueueOf(id).flush().then(read, read);
  }, [client, id]);
  return async (input, form) => write({ ...input, lines: await lines.current } as Input, form);
}

export const useBulkAllocate = (id: string) =>
  useWrite(useAgreedLines(id, invoiceWrites.bulkAllocate), {
    outdates: useOutdateInvoice(id),
    waitsForScreens: false,
  });

export const useSellerTotals = (id: Id) =>
  useQuery({
    queryKey: saleKeys.totals(id ?? ''),
    queryFn: () => updateTotals(id ?? '', null),
    enabled: !!id,
    staleTime: 0,
  });

export function useSaveHeaderDiscount(id: string) {
  const client = useQueryClient();
  return useWrite(invoiceWrites.setHeaderDiscount, {
    outdates() {
      void invalidate(client, OUTDATED_BY.saleSum);
      return invalidate(client, [saleKeys.summary(id), saleKeys.totals(id)]);
    },
  });
}

export const useChangeState = (id: string) =>
  useWrite(invoiceWrites.changeState, { outdates: useOutdateInvoice(id, OUTDATED_BY.saleState) });

export const useIssueProforma = (id: string) =>
  useWrite(invoiceWrites.issueProforma, { outdates: useOutdateInvoice(id, OUTDATED_BY.saleState) });

/** Outdates all but the invoice itself, which is gone. */
export const useDeleteInvoice = (id: string) =>
  useWrite(useAgreedLines(id, invoiceWrites.changeState), {
    outdates: OUTDATED_BY.saleState,
    waitsForScreens: false,
  });

export function useChangeBuyer(id: string) {
  const client = useQueryClient();
  const outdateInvoice = useOutdateInvoice(id);
  return useWrite(invoiceWrites.changeBuyer, {
    outdates: () => Promise.all([outdateInvoice(), invalidate(client, [saleKeys.customerHistory(id)])]),
  });
}

export const useRegisterPurchase = (id: string) =>
  useWrite(useAgreedLines(id, invoiceWrites.registerPurchase), { outdates: useOutdateInvoice(id) });
