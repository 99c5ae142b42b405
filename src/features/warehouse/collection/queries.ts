import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { toPersianDigits } from '@/core/digits';
import { OUTDATED_BY } from '@/core/outdated';
import { invalidate, useShopId } from '@/core/queries';
import { showToast } from '@/design/feedback/toast';
import { fetchCollectionList, fetchRequisitionItems } from '../requisitions/api';
import { REQUISITION_REPORT } from '../requisitions/documents';
import { requisitionKeys } from '../requisitions/keys';
import { useLineQuantities, writeItemQty } from '../requisitions/lineQuantities';
import {
  useChangeRequisitionState,
  useCollectionList,
  usePatchItemQty,
  usePrintRequisitions,
} from '../requisitions/queries';
import type { RequisitionDetail, RequisitionHeader } from '../requisitions/records';
import { forgetTicksOfGone } from './picking/storedTicks';

const cappedText = (accepted: number) =>
  `موجودی آزاد کافی نیست؛ تعداد به ${toPersianDigits(accepted)} محدود شد.`;

const NO_ROWS: RequisitionHeader[] = [];

/** What waits to be collected. */
export function useCollectionRows() {
  const shop = useShopId();
  const query = useCollectionList();
  const { data } = query;
  useEffect(() => {
    if (data) void forgetTicksOfGone(shop, new Set(data.map((row) => row.requisitionHeaderId)));
  }, [data, shop]);
  return { query, rows: data ?? NO_ROWS };
}

/** Accepts a requisition or returns it. */
export const useCollectionChange = () => useChangeRequisitionState(fetchCollectionList);

export const usePrintCollection = () => usePrintRequisitions(REQUISITION_REPORT);

/**
 * The quantities that are collected for transfers. `queue` names the writes of a screen. What was not accepted whole
 * is told, and after a failure all is read again.
 */
export function useCollectedQuantities(queue: string, requisitions: readonly RequisitionHeader[]) {
  const client = useQueryClient();
  const patch = usePatchItemQty();
  const hasChanged = useRef(false);
  const fetchLines = async () => {
    const lines = requisitions.map((row) =>
      fetchRequisitionItems(row.requisitionHeaderId, row.fromWarehouseId),
    );
    return (await Promise.all(lines)).flat();
  };
  useEffect(
    () => () => {
      // Other screens show sums of them.
      if (hasChanged.current) void invalidate(client, OUTDATED_BY.requisition);
      hasChanged.current = false;
    },
    [client],
  );
  return useLineQuantities({
    queue,
    write: (lineId, qty) =>
      writeItemQty(lineId, qty, fetchLines).catch((error) => {
        void client.invalidateQueries({ queryKey: requisitionKeys.all });
        throw error;
      }),
    onAccepted: (lineId, qty) => {
      hasChanged.current = true;
      patch(lineId, qty);
    },
    onCapped: (accepted) => showToast(cappedText(accepted), 'warning'),
  });
}

type ShortLine = Pick<RequisitionDetail, 'requisitionDetailId' | 'assignmentQty'>;
type Restoring = Pick<ReturnType<typeof useCollectedQuantities>, 'flush' | 'commit'> & {
  /** Reads anew of which lines less was collected than asked for. */
  readShortLines: () => Promise<readonly ShortLine[]>;
};

/** Puts back all that was asked for, one line after another; the first failure ends it. */
export function useRestoreQuantities({ flush, commit, readShortLines }: Restoring) {
  const client = useQueryClient();
  return useMutation({
    mutationFn: async () => {
      await flush();
      for (const { requisitionDetailId, assignmentQty } of await readShortLines()) {
        await commit(requisitionDetailId, assignmentQty ?? 0);
      }
    },
    onSettled: () => client.invalidateQueries({ queryKey: requisitionKeys.all }),
  });
}
