import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { defaultFiscalYearOf, useFiscalYears } from '@/core/lookups/fiscalYears';
import { OUTDATED_BY } from '@/core/outdated';
import { type ShopId, useShopId } from '@/core/queries';
import { together } from '@/core/together';
import { arrivedIf, useCreation, useWrite } from '@/core/writes';
import type { WriteResult } from '@/core/writes/writeTo';
import {
  addTransferItem,
  collectTransferInProgress,
  createTransfer,
  deleteTransfer,
  deleteTransferItem,
  fetchRequisitionStateHistory,
  fetchTransferItems,
  fetchTransfers,
  fetchTransfersInProgress,
  fetchWarehouseProducts,
  finalizeTransfer,
  updateTransferItem,
} from './api';
import { transferKeys } from './keys';
import type { NewTransfer, Transfer, TransferItem, TransferLine, TransferStatus } from './records';
import { lineNameOf, lineOfItem } from './rules';

export function useTransferList(status: TransferStatus) {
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
  const row = draft ?? finals.data?.find(withId(id));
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
  const fiscalYearId = defaultFiscalYearOf(years.data)?.fiscalYearId ?? '';
  const stock = useQuery({
    queryKey: transferKeys.products(useShopId(), warehouseId, fiscalYearId),
    queryFn: ({ signal }) => fetchWarehouseProducts(warehouseId, fiscalYearId, signal),
    enabled: !!warehouseId && fiscalYearId !== '',
    staleTime: 0,
    retry: false,
  });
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

export const useRequisitionStateHistory = (requisitionHeaderId: string | null | undefined) =>
  useQuery({
    queryKey: transferKeys.history(useShopId(), requisitionHeaderId ?? ''),
    queryFn: ({ signal }) => fetchRequisitionStateHistory(requisitionHeaderId ?? '', signal),
    enabled: !!requisitionHeaderId,
    retry: false,
  });

type Creation = NewTransfer & { receiverWarehouseName: string | null | undefined };

export function useCreateTransfer() {
  // One whose answer was lost is known by not having been among them.
  useTransferList('draft');
  return useCreation<Creation, Transfer>({
    write: createTransfer,
    outdates: OUTDATED_BY.requisition,
    listKey: transferKeys.list(useShopId(), true),
    fetchRows: () => fetchTransfers(true),
    idOf: (draft) => draft.transferBetweenWarehouseId,
    isOf: (draft, { senderWarehouseId, receiverWarehouseName }) =>
      draft.senderWarehouseId === senderWarehouseId &&
      (draft.receiverWarehouseName ?? null) === (receiverWarehouseName ?? null),
  });
}

export const useDeleteTransfer = () =>
  useWrite({
    write: deleteTransfer,
    outdates: OUTDATED_BY.requisition,
    find: async (id) => {
      const lists = await Promise.all([fetchTransfers(true), fetchTransfers(false)]);
      return arrivedIf(!lists.flat().some(withId(id)));
    },
  });

export const useFinalizeTransfer = () =>
  useWrite({
    write: finalizeTransfer,
    outdates: OUTDATED_BY.requisition,
    find: async (id) => arrivedIf((await fetchTransfers(false)).some(withId(id))),
  });

type ItemToAdd = {
  transferBetweenWarehouseId: string;
  ownerMarketSourceBaseItemId: string;
  partNumber: string | null | undefined;
  qty: number;
};

/** `accepted` is what the transfer holds of the item now: 0 when the warehouse had none left. */
type AddedItem = Pick<WriteResult, 'hadMessage'> & { accepted: number };

/** Reads the items again, and shows them at once. */
async function readItems(client: QueryClient, shop: ShopId, id: string): Promise<TransferItem[]> {
  const items = await fetchTransferItems(id);
  client.setQueryData(transferKeys.items(shop, id), items);
  return items;
}

/**
 * The server would add an item a second time to what is there. So one that the transfer holds already, as a first try
 * has arrived without its answer, only gets its quantity.
 */
export function useAddTransferItem() {
  const client = useQueryClient();
  const shop = useShopId();

  async function settle(items: readonly TransferItem[], item: ItemToAdd): Promise<AddedItem | undefined> {
    const line = lineOfItem(items, item);
    if (!line) return undefined;
    const { transferBetweenWarehouseId: id, qty } = item;
    const accepted = line.qty === qty ? qty : await updateTransferItem({ ...lineNameOf(id, line), qty });
    return { hadMessage: false, accepted };
  }

  return useWrite({
    outdates: OUTDATED_BY.requisition,
    find: async (item: ItemToAdd) =>
      settle(await readItems(client, shop, item.transferBetweenWarehouseId), item),
    write: async (item: ItemToAdd): Promise<AddedItem> => {
      const { transferBetweenWarehouseId: id, ownerMarketSourceBaseItemId, qty } = item;
      const known = client.getQueryState<TransferItem[]>(transferKeys.items(shop, id));
      const items = known?.data && !known.isInvalidated ? known.data : await readItems(client, shop, id);
      const settled = await settle(items, item);
      if (settled) return settled;
      const { hadMessage } = await addTransferItem({
        transferBetweenWarehouseId: id,
        ownerMarketSourceBaseItemId,
        purchaseOwnerMarketSourceBaseItemId: null,
        qty,
      });
      // Without an answer here the item was added all the same.
      const after = await readItems(client, shop, id).catch(() => null);
      return { hadMessage, accepted: after ? (lineOfItem(after, item)?.qty ?? 0) : qty };
    },
  });
}

/** Gives the quantity that was accepted. */
export function useUpdateTransferItem() {
  return useWrite({
    write: updateTransferItem,
    outdates: OUTDATED_BY.requisition,
    // The next quantity is counted meanwhile.
    waitsForScreens: false,
    find: async ({ transferBetweenWarehouseId, qty, ...line }) => {
      const items = await fetchTransferItems(transferBetweenWarehouseId);
      const stored = items.find(
        (item) => item.ownerMarketSourceBaseItemId === line.ownerMarketSourceBaseItemId,
      )?.qty;
      return stored === qty ? qty : undefined;
    },
  });
}

export const useDeleteTransferItem = () =>
  useWrite({
    write: deleteTransferItem,
    outdates: OUTDATED_BY.requisition,
    find: async ({ transferBetweenWarehouseId, ownerMarketSourceBaseItemId: id }: TransferLine) => {
      const items = await fetchTransferItems(transferBetweenWarehouseId);
      return arrivedIf(!items.some((item) => item.ownerMarketSourceBaseItemId === id));
    },
  });

/** One that has left the list was moved on, even if nobody heard of it. */
export const useCollectTransferInProgress = () =>
  useWrite({
    write: collectTransferInProgress,
    outdates: OUTDATED_BY.requisition,
    find: async (id) =>
      arrivedIf(
        !(await fetchTransfersInProgress()).some(({ requisitionHeaderId }) => requisitionHeaderId === id),
      ),
  });
