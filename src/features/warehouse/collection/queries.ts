import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { invalidate, useShopId } from '@/core/queries';
import { toPersianDigits } from '@/core/text/digits';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { showToast } from '@/design/feedback/toast';
import { REQUISITION_REPORT } from '../requisitions/documents';
import { requisitionKeys } from '../requisitions/keys';
import { useLineQuantities } from '../requisitions/lineQuantities';
import { reducedItemRows } from '../requisitions/quantities';
import {
  useCollectionList,
  usePatchItemQty,
  usePrintRequisitions,
  useShownItems,
} from '../requisitions/queries';
import type { RequisitionHeader } from '../requisitions/records';
import { isWarehouseTransfer } from '../requisitions/rules';
import { forgetTicksOfGone } from './picking/storedTicks';
import { collectionWrites } from './writes';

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

const outdates = OUTDATED_BY.requisition;

export const useAcceptCollection = () => useWrite(collectionWrites.accept, { outdates });
export const useReturnCollection = () => useWrite(collectionWrites.return, { outdates });
export const useCreateCollectionBatch = () => useWrite(collectionWrites.createBatch, { outdates });
export const useDissolveCollectionBatch = () => useWrite(collectionWrites.dissolveBatch, { outdates });
export const useConfirmCollectionBatch = () => useWrite(collectionWrites.confirmBatch, { outdates });
export const useConfirmRequisitions = () => useWrite(collectionWrites.acceptEach, { outdates });

export const usePrintCollection = () => usePrintRequisitions(REQUISITION_REPORT);

/**
 * The quantities that are collected for transfers. `queue` names the writes of a screen. What was not accepted whole
 * is told, and after a failure all is read again.
 */
export function useCollectedQuantities(
  queue: string,
  requisitions: readonly RequisitionHeader[],
  onCorrected: (lineId: string, qty: number) => void,
) {
  const client = useQueryClient();
  const patch = usePatchItemQty();
  const hasChanged = useRef(false);
  useEffect(
    () => () => {
      // Other screens show sums of them.
      if (hasChanged.current) void invalidate(client, outdates);
      hasChanged.current = false;
    },
    [client],
  );
  const shownItems = useShownItems();
  // An accepted quantity is shown without reading anything.
  const { mutateAsync: write } = useWrite(collectionWrites.quantity, { outdates: [] });
  const quantities = useLineQuantities({
    queue,
    write(lineId, qty, seen) {
      const isOwner = (row: RequisitionHeader) =>
        shownItems(row).some(({ requisitionDetailId }) => requisitionDetailId === lineId);
      const row = (requisitions.find(isOwner) ?? requisitions[0]) as RequisitionHeader;
      return write({ row, lineId, seen: { qty: seen }, typed: { qty } });
    },
    readAgain: () => client.invalidateQueries({ queryKey: requisitionKeys.all }),
    onAccepted: (lineId, qty) => {
      hasChanged.current = true;
      patch(lineId, qty);
    },
    onCapped: (accepted) => showToast(cappedText(accepted), 'warning'),
  });
  return {
    ...quantities,
    /** By whoever has the goods in hand. */
    async correct(lineId: string, qty: number, seen: number) {
      const accepted = await quantities.commit(lineId, qty, seen);
      onCorrected(lineId, accepted);
      return accepted;
    },
  };
}

type Restoring = Pick<ReturnType<typeof useCollectedQuantities>, 'flush' | 'commit'> & {
  requisitions: readonly RequisitionHeader[];
};

/**
 * Puts back all that the user sees lowered, one line after another; the first failure ends it. What somebody else has
 * lowered meanwhile is told, and not raised.
 */
export function useRestoreQuantities({ flush, commit, requisitions }: Restoring) {
  const shownItems = useShownItems();
  return useWrite(
    async () => {
      await flush();
      const lowered = reducedItemRows(requisitions.filter(isWarehouseTransfer).flatMap(shownItems));
      for (const { requisitionDetailId, assignmentQty, qty } of lowered) {
        await commit(requisitionDetailId, assignmentQty ?? 0, qty ?? 0);
      }
    },
    { outdates: [requisitionKeys.all] },
  );
}
