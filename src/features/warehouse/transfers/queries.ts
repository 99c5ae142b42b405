/*
 * Joins the screens to the requests for transfers: reads are queries keyed by shop, and writes are
 * hooks around transferWrites that all name the same data as outdated. The queries made here are
 * not tried again after a failure. A single transfer is not requested by its id but looked up in
 * the draft and final lists, so its row depends on both.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { defaultFiscalYearOf, useFiscalYears } from '@/core/lookups/fiscalYears';
import { useShopId } from '@/core/queries';
import { together } from '@/core/together';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { fetchTransferItems, fetchTransfers, fetchTransfersInProgress, fetchWarehouseProducts } from './api';
import { transferKeys } from './keys';
import type { Transfer, TransferStatus } from './records';
import { transferWrites } from './writes';

export function useTransferList(status: TransferStatus) {
  // Drafts and finals differ in both key and request by this boolean, so they are two entries in
  // the cache.
  const isDraft = status === 'draft';
  return useQuery({
    queryKey: transferKeys.list(useShopId(), isDraft),
    queryFn: ({ signal }) => fetchTransfers(isDraft, signal),
    retry: false,
  });
}

const withId = (id: string) => (transfer: Transfer) => transfer.transferBetweenWarehouseId === id;

/** One transfer, wherever it is listed. */
export function useTransferRow(id: string) {
  const drafts = useTransferList('draft');
  const finals = useTransferList('final');
  const draft = drafts.data?.find(withId(id));
  const listed = draft ?? finals.data?.find(withId(id));
  const [last, keep] = useState(listed);
  // Setting state while rendering makes React render again at once; the comparison ends this as
  // soon as the kept row is the listed one. A row missing from both lists leaves the kept one as
  // it was.
  if (listed && listed !== last) keep(listed);
  // It may have left one list before the other is read.
  const row = listed ?? (drafts.isFetching || finals.isFetching ? last : undefined);
  // A row without the flag is judged by its list: false when found among the drafts, otherwise
  // true. With no row at all the status is 'final'.
  const isApproved = row?.isApproved ?? !draft;
  const status: TransferStatus = isApproved ? 'final' : 'draft';
  return { row, status, query: together([drafts, finals], row) };
}

export const useTransferItems = (id: string, enabled = true) =>
  useQuery({
    queryKey: transferKeys.items(useShopId(), id),
    queryFn: ({ signal }) => fetchTransferItems(id, signal),
    enabled: enabled && !!id,
    retry: false,
  });

/** What a warehouse can send, as it stands in the default fiscal year. Read at every opening of the sheet. */
export function useWarehouseProducts(warehouseId: string) {
  const years = useFiscalYears();
  // Stays empty until a default year is known, which keeps the stock query below from being sent
  // without one.
  const fiscalYearId = defaultFiscalYearOf(years.data)?.fiscalYearId ?? '';
  const stock = useQuery({
    queryKey: transferKeys.products(useShopId(), warehouseId, fiscalYearId),
    queryFn: ({ signal }) => fetchWarehouseProducts(warehouseId, fiscalYearId, signal),
    enabled: !!warehouseId && fiscalYearId !== '',
    staleTime: 0,
    retry: false,
  });
  // A disabled query stays pending, so without a year the years query is handed out in its place;
  // otherwise a failure to read the years would look like endless loading.
  return {
    rows: stock.data,
    hasNoFiscalYear: years.isSuccess && fiscalYearId === '',
    /** The one that is waited for, or has failed. */
    query: fiscalYearId === '' ? years : stock,
  };
}

export const useTransfersInProgress = () =>
  useQuery({
    queryKey: transferKeys.inProgress(useShopId()),
    queryFn: ({ signal }) => fetchTransfersInProgress(signal),
    retry: false,
  });

const outdates = OUTDATED_BY.requisition;

export const useCreateTransfer = () =>
  useWrite(transferWrites.create, { outdates, shownIn: transferKeys.list(useShopId(), true) });
export const useDeleteTransfer = () => useWrite(transferWrites.delete, { outdates });
export const useFinalizeTransfer = () => useWrite(transferWrites.finalize, { outdates });
export const useAddTransferItem = () => useWrite(transferWrites.addItem, { outdates });
export const useDeleteTransferItem = () => useWrite(transferWrites.deleteItem, { outdates });
export const useCollectTransferInProgress = () => useWrite(transferWrites.collect, { outdates });
