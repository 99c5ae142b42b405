import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { useShownFailure } from '@/core/lastingFailure';
import { invalidate, type ShopId, useShopId } from '@/core/queries';
import { toPersianDigits } from '@/core/text/digits';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { showToast } from '@/design/feedback/toast';
import { fetchCollectedRows } from '../requisitions/api';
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

/** Whether those that have left the list were all confirmed, be it late or by somebody else. */
export function useWereConfirmed(ids: readonly string[], haveLeft: boolean) {
  const { data, error, isFetching } = useQuery({
    queryKey: requisitionKeys.collected(useShopId(), ids),
    async queryFn({ signal }) {
      const rows = await fetchCollectedRows(signal);
      const collected = new Set(rows.map((row) => row.requisitionHeaderId));
      return ids.every((id) => collected.has(id));
    },
    enabled: haveLeft && ids.length > 0,
    staleTime: 0,
    retry: false,
  });
  // That they have left is said all the same.
  useShownFailure(error, true);
  return { wereConfirmed: data === true, isFetching };
}

const outdates = OUTDATED_BY.requisition;

export const useAcceptCollection = () => useWrite(collectionWrites.accept, { outdates });
export const useReturnCollection = () => useWrite(collectionWrites.return, { outdates });
export const useCreateCollectionBatch = () => useWrite(collectionWrites.createBatch, { outdates });
export const useDissolveCollectionBatch = () => useWrite(collectionWrites.dissolveBatch, { outdates });
export const useConfirmCollectionBatch = () => useWrite(collectionWrites.confirmBatch, { outdates });

export function useConfirmRequisitions() {
  const client = useQueryClient();
  return useWrite(
    async (members: Parameters<typeof collectionWrites.acceptEach>[0], form) => {
      const result = await collectionWrites.acceptEach(members, form);
      // One may be seen later to have been confirmed after all.
      for (const { known } of result.failed) void known?.then(() => invalidate(client, outdates));
      return result;
    },
    { outdates },
  );
}

export const usePrintCollection = () => usePrintRequisitions(REQUISITION_REPORT);

/** Lists show sums of the quantities. An old one would be asked about as if somebody else had changed it. */
function outdateSums(client: QueryClient, shop: ShopId, ids: Set<string>) {
  if (!ids.size) return;
  client.setQueryData<RequisitionHeader[]>(requisitionKeys.collection(shop), (rows) =>
    rows?.map((row) =>
      ids.has(row.requisitionHeaderId) ? { ...row, rdCountRows: undefined, rdSumQty: undefined } : row,
    ),
  );
  ids.clear();
  void invalidate(client, outdates);
}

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
  const shop = useShopId();
  const changed = useRef({ ids: new Set<string>(), isLeft: false });
  useEffect(() => {
    const own = changed.current;
    own.isLeft = false;
    return () => {
      own.isLeft = true;
      outdateSums(client, shop, own.ids);
    };
  }, [client, shop]);
  const shownItems = useShownItems();
  // An accepted quantity is shown without reading anything.
  const { mutateAsync: write } = useWrite(collectionWrites.quantity, { outdates: [] });
  const quantities = useLineQuantities({
    queue,
    async write(lineId, qty, seen) {
      const isOwner = (row: RequisitionHeader) =>
        shownItems(row).some(({ requisitionDetailId }) => requisitionDetailId === lineId);
      const row = (requisitions.find(isOwner) ?? requisitions[0]) as RequisitionHeader;
      const accepted = await write({ row, lineId, seen: { qty: seen }, typed: { qty } });
      const { ids, isLeft } = changed.current;
      ids.add(row.requisitionHeaderId);
      if (isLeft) outdateSums(client, shop, ids);
      return accepted;
    },
    readAgain: () => client.invalidateQueries({ queryKey: requisitionKeys.all }),
    onAccepted: patch,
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
