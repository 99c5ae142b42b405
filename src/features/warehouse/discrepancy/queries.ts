import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { OUTDATED_BY } from '@/core/outdated';
import { invalidate, MINUTE_MS, type ShopId, useShopId } from '@/core/queries';
import { arrivedIf, useWrite } from '@/core/writes';
import { decide, fetchDiscrepancyDetail, fetchPendingDiscrepancies, setDetailReason } from './api';
import { discrepancyKeys } from './keys';
import type { DiscrepancyDecision, DiscrepancyDetail, DiscrepancyLine, ReasonChange } from './records';
import { REASON_OPTIONS, reasonChanged } from './rules';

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

async function fetchLine(masterId: string, detailId: string): Promise<DiscrepancyLine | undefined> {
  const detail = await fetchDiscrepancyDetail(masterId);
  return detail?.rows.find(({ discrepancyDetailId }) => discrepancyDetailId === detailId);
}

/** A form that opens before the lines are read again must not begin with the reason before. */
function showReason(client: QueryClient, shop: ShopId, change: ReasonChange) {
  const { masterId, detailId, reason, description } = change;
  const stored = {
    reason,
    reasonDesc: REASON_OPTIONS.find(({ value }) => value === reason)?.label ?? null,
    reasonDescription: description,
  };
  client.setQueryData<DiscrepancyDetail | null>(
    discrepancyKeys.detail(shop, masterId),
    (detail) =>
      detail && {
        ...detail,
        rows: detail.rows.map((line) =>
          line.discrepancyDetailId === detailId ? { ...line, ...stored } : line,
        ),
      },
  );
}

export function useSetDetailReason() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite({
    write: async (change: ReasonChange) => {
      const result = await setDetailReason(change);
      showReason(client, shop, change);
      return result;
    },
    outdates: ({ masterId }) => invalidate(client, [discrepancyKeys.detail(shop, masterId)]),
    waitsForScreens: false,
    find: async (change) => {
      const line = await fetchLine(change.masterId, change.detailId);
      if (!line || reasonChanged(line, change.reason, change.description ?? '')) return undefined;
      showReason(client, shop, change);
      return arrivedIf(true);
    },
  });
}

/** Approves or rejects a line, or a whole discrepancy: that one leaves the list before its sheet closes. */
export function useDecide() {
  const client = useQueryClient();
  return useWrite({
    write: decide,
    outdates: async ({ detailId }: DiscrepancyDecision) => {
      const reading = invalidate(client, OUTDATED_BY.discrepancy);
      if (!detailId) await reading;
    },
    find: async ({ masterId, detailId }) =>
      arrivedIf(
        detailId
          ? !!(await fetchLine(masterId, detailId))?.isDecided
          : !(await fetchPendingDiscrepancies()).some(({ discrepancyId }) => discrepancyId === masterId),
      ),
  });
}
