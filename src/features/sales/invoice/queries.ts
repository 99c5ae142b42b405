import { type QueryKey, useInfiniteQuery, useQuery, useQueryClient } from '@tanstack/react-query';
import { lineWritesOf } from '@/core/lineWrites';
import { OUTDATED_BY } from '@/core/outdated';
import { invalidate, nextPageOf } from '@/core/queries';
import { useWrite } from '@/core/writes';
import { saleKeys } from '../keys';
import type { SaleKind } from '../kinds';
import {
  addLine,
  assignLine,
  bulkAllocate,
  changeBuyer,
  changeState,
  deleteLine,
  fetchAllBuyers,
  fetchCatalogPrices,
  fetchCustomerHistory,
  fetchInvoiceHeader,
  fetchInvoiceLines,
  fetchInvoiceSummary,
  fetchItemSalesHistory,
  fetchLineWarehouses,
  fetchPurchaseSources,
  findAddedLine,
  registerPurchase,
  searchItems,
  updateBySeller,
  updateLine,
} from './api';
import type {
  BulkAllocation,
  InvoiceLines,
  ItemSalesRequest,
  LineAssignment,
  LineChange,
  LineUpdate,
  LineWarehouse,
  NewLine,
  SellerTotals,
} from './records';
import { deleteInvoiceBody, discountAmountOf, holdsHeaderDiscount } from './rules';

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

const linesQuery = (id: string) => ({
  queryKey: saleKeys.lines(id),
  queryFn: ({ signal }: { signal: AbortSignal }) => fetchInvoiceLines(id, signal),
});

export const useInvoiceLines = (id: string) => useQuery({ ...linesQuery(id), enabled: !!id });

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
export function useAddLine(orderHeaderId: string) {
  const client = useQueryClient();
  return useWrite({
    write: (line: Omit<NewLine, 'orderHeaderId'>) => addLine({ ...line, orderHeaderId }),
    before: () => {
      const lines = client.getQueryData<InvoiceLines>(saleKeys.lines(orderHeaderId));
      return new Set(lines?.rows.map(({ orderDetailId }) => orderDetailId));
    },
    find: (line, known) => findAddedLine({ ...line, orderHeaderId }, known),
    outdates: useOutdateInvoice(orderHeaderId),
    waitsForScreens: false,
  });
}

/**
 * Changes a line once the changes before it are through. Ends when the line is read again, so that a field never falls
 * back to its old value in between.
 */
export function useSaveLine(id: string) {
  const client = useQueryClient();
  const { mutateAsync } = useWrite({
    write: (update: LineUpdate) => updateLine(id, update),
    outdates: useOutdateInvoice(id),
  });

  /** Of the value that the line has by now: its quantity or price may have changed since the percentage was typed. */
  const discountOf = async (orderDetailId: string, percent: number) => {
    // Asks only where the last reading is outdated.
    const { rows } = await client.fetchQuery({ ...linesQuery(id), staleTime: Number.POSITIVE_INFINITY });
    const line = rows.find((row) => row.orderDetailId === orderDetailId);
    return discountAmountOf(percent, line?.assignmentAmt ?? 0);
  };

  return (orderDetailId: string, change: LineChange) =>
    lineWritesOf(id).write(orderDetailId, async () => {
      const patch =
        'discountPercent' in change
          ? { discount: await discountOf(orderDetailId, change.discountPercent) }
          : change;
      await mutateAsync({ orderDetailId, ...patch });
    });
}

export const useDeleteLine = (id: string) =>
  useWrite({
    write: (orderDetailId: string) => deleteLine(id, orderDetailId),
    outdates: useOutdateInvoice(id),
  });

export function useAssignLine(id: string, orderDetailId: string) {
  const client = useQueryClient();
  const heldIn = (rows: readonly LineWarehouse[] | undefined, warehouseId: string) =>
    rows?.find((row) => row.warehouseId === warehouseId)?.assignmentQty ?? 0;
  return useWrite({
    write: (assignment: Omit<LineAssignment, 'orderDetailId'>) =>
      assignLine({ orderDetailId, ...assignment }),
    before: () => client.getQueryData<LineWarehouse[]>(saleKeys.lineWarehouses(orderDetailId)),
    // The server may have taken less than it was asked for.
    find: async ({ warehouseId }, before) => {
      const held = heldIn(await fetchLineWarehouses(orderDetailId), warehouseId);
      return held === heldIn(before, warehouseId) ? undefined : held;
    },
    outdates: useOutdateInvoice(id),
    waitsForScreens: false,
  });
}

export function useBulkAllocate(id: string) {
  const client = useQueryClient();
  return useWrite({
    write: (allocation: BulkAllocation) =>
      bulkAllocate(allocation, client.getQueryData<InvoiceLines>(saleKeys.lines(id))?.rows ?? []),
    outdates: useOutdateInvoice(id),
    waitsForScreens: false,
  });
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
  const keep = (totals: SellerTotals) => {
    client.setQueryData(saleKeys.totals(id), totals);
    return totals;
  };
  return useWrite({
    write: async (leakage: number) => keep(await updateTotals(id, leakage)),
    find: async (leakage) => {
      const totals = await updateTotals(id, null);
      return holdsHeaderDiscount(totals, leakage) ? keep(totals) : undefined;
    },
    outdates: () => {
      void invalidate(client, OUTDATED_BY.saleSum);
      return invalidate(client, [saleKeys.summary(id)]);
    },
  });
}

export const useChangeState = (id: string) =>
  useWrite({ write: changeState, outdates: useOutdateInvoice(id, OUTDATED_BY.saleState) });

/** Outdates all but the invoice itself, which is gone. */
export const useDeleteInvoice = () =>
  useWrite({
    write: ({ orderHeaderId, currentState }: { orderHeaderId: string; currentState: Id }) =>
      changeState(deleteInvoiceBody(orderHeaderId, currentState)),
    outdates: OUTDATED_BY.saleState,
    waitsForScreens: false,
  });

export function useChangeBuyer(id: string) {
  const client = useQueryClient();
  const outdateInvoice = useOutdateInvoice(id);
  return useWrite({
    write: changeBuyer,
    outdates: () => Promise.all([outdateInvoice(), invalidate(client, [saleKeys.customerHistory(id)])]),
  });
}

export const useRegisterPurchase = (id: string) =>
  useWrite({ write: registerPurchase, outdates: useOutdateInvoice(id) });
