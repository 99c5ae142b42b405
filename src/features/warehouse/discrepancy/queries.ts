/*
 * Reads the pending discrepancies and the details of one, and writes reasons and decisions. The
 * reads are keyed by shop, and each write names the reads that it makes outdated.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { invalidate, MINUTE_MS, useShopId } from '@/core/queries';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { fetchDiscrepancyDetail, fetchPendingDiscrepancies } from './api';
import { discrepancyKeys } from './keys';
import { discrepancyWrites } from './writes';

/**
 * Fresh for half a minute, so the list, its header and the detail screen can share one reading.
 */
export const usePendingDiscrepancies = () =>
  useQuery({
    queryKey: discrepancyKeys.pending(useShopId()),
    queryFn: ({ signal }) => fetchPendingDiscrepancies(signal),
    staleTime: MINUTE_MS / 2,
    retry: false,
  });

/** Read anew by whoever opens it. */
export const useDiscrepancyDetail = (id: string) =>
  useQuery({
    queryKey: discrepancyKeys.detail(useShopId(), id),
    queryFn: ({ signal }) => fetchDiscrepancyDetail(id, signal),
    enabled: !!id,
    staleTime: 0,
    retry: false,
  });

export function useSetDetailReason(masterId: string) {
  // A saved reason touches only this discrepancy's detail, so the pending list is not read again.
  const outdates = [discrepancyKeys.detail(useShopId(), masterId)];
  return useWrite(discrepancyWrites.setReason, { outdates });
}

/** Approves or rejects a line, or a whole discrepancy: that one leaves the list before its sheet closes. */
export function useDecide() {
  const client = useQueryClient();
  return useWrite(discrepancyWrites.decide, {
    outdates: async ({ detailId }) => {
      const reading = invalidate(client, OUTDATED_BY.discrepancy);
      // A decision about a line does not wait for the new reading, since the detail screen marks
      // that line itself. Without a `detailId` the promise lasts until the reading has ended.
      if (!detailId) await reading;
    },
  });
}
