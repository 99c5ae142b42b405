import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useShownFailure } from '@/core/lastingFailure';
import { invalidate, type ShopId, useShopId } from '@/core/queries';
import { toPersianDigits } from '@/core/text/digits';
import { fieldOf, settleFields, writeField } from '@/core/writes/fields';
import { OUTDATED_BY } from '@/core/writes/outdated';
import type { ShownField } from '@/core/writes/useField';
import { useWrite } from '@/core/writes/useWrite';
import { showToast } from '@/design/feedback/toast';
import { fetchCollectedRows } from '../requisitions/api';
import { REQUISITION_REPORT } from '../requisitions/documents';
import { requisitionKeys } from '../requisitions/keys';
import { type CountedLine, patchReadings, withQty } from '../requisitions/lines/lineQuantity';
import { reducedItemRows } from '../requisitions/quantities';
import { useCollectionList, usePrintRequisitions, useShownItems } from '../requisitions/queries';
import type { RequisitionDetail, RequisitionHeader } from '../requisitions/records';
import { isWarehouseTransfer } from '../requisitions/rules';
import { requisitionRecord } from '../requisitions/standing';
import { forgetTicksOfGone } from './picking/storedTicks';
import type { CountsOfTicks } from './picking/ticks';
import { collectedQuantity, collectionWrites } from './writes';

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

/** A requisition as the list shows it by now, also to whoever has waited since the last drawing. */
export function useShownRow() {
  const client = useQueryClient();
  const queryKey = requisitionKeys.collection(useShopId());
  return (row: RequisitionHeader): RequisitionHeader =>
    client
      .getQueryData<RequisitionHeader[]>(queryKey)
      ?.find((one) => one.requisitionHeaderId === row.requisitionHeaderId) ?? row;
}

/** Stores what was typed to a requisition, before anything is asked about it. */
export const useSettleRow = () =>
  useWrite(
    ({ requisitionHeaderId }: RequisitionHeader) => settleFields(requisitionRecord(requisitionHeaderId)),
    { outdates: [] },
  );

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

/** Shows what was accepted. Resolves once the service has told what its requisition comes to. */
function showCollected(
  client: QueryClient,
  shop: ShopId,
  { row: { requisitionHeaderId: id }, line }: CountedLine,
  qty: number,
): Promise<void> {
  patchReadings<RequisitionDetail[]>(client, requisitionKeys.itemsOf(shop, id), (all) =>
    withQty(all, line, qty),
  );
  // What else has changed is read when one comes to it.
  for (const queryKey of outdates) void client.invalidateQueries({ queryKey, refetchType: 'none' });
  return client.invalidateQueries({ queryKey: requisitionKeys.collection(shop) });
}

/**
 * The quantities that are collected for transfers, as fields of their lines. `counts` gets what was typed: whoever types
 * it has the goods in hand.
 */
export function useCollectedQuantities(counts?: CountsOfTicks) {
  const client = useQueryClient();
  const shop = useShopId();
  return (counted: CountedLine): ShownField<number> => {
    const field = fieldOf(collectedQuantity, counted);
    const { requisitionDetailId: id, qty: stored } = counted.line;
    return {
      field: {
        ...field,
        change(draft, editing) {
          counts?.type(id, draft.value);
          field.change(draft, editing);
        },
      },
      stored: stored ?? 0,
      shownIn: requisitionKeys.itemsOf(shop, counted.row.requisitionHeaderId),
      onStored(accepted, asked) {
        const read = showCollected(client, shop, counted, accepted);
        counts?.correct(id, accepted, asked);
        if (accepted < asked) showToast(cappedText(accepted), 'warning');
        return read;
      },
      onRefused() {
        counts?.refuse(id);
        return client.invalidateQueries({ queryKey: requisitionKeys.all });
      },
    };
  };
}

/**
 * Puts back all that the user sees lowered, one line after another; the first failure ends it. What somebody else has
 * lowered meanwhile is told, and not raised.
 */
export function useRestoreQuantities(requisitions: readonly RequisitionHeader[]) {
  const shownItems = useShownItems();
  const quantityOf = useCollectedQuantities();
  return useWrite(
    async () => {
      await settleFields(...requisitions.map((row) => requisitionRecord(row.requisitionHeaderId)));
      const lowered = requisitions
        .filter(isWarehouseTransfer)
        .flatMap((row) => reducedItemRows(shownItems(row)).map((line) => ({ row, line })));
      for (const counted of lowered) {
        const { field, stored, onStored, onRefused } = quantityOf(counted);
        await writeField(field, counted.line.assignmentQty ?? 0, {
          seen: stored,
          // What they come to together is waited for at the end.
          onStored: (accepted, asked) => void onStored?.(accepted, asked),
          onRefused,
        });
      }
    },
    { outdates: [requisitionKeys.all] },
  );
}
