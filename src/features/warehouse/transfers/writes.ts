import { sessionStore } from '@/core/session/session';
import { isLost, markShown } from '@/core/writes/failures';
import { change, creation, type Edit, removal, step } from '@/core/writes/kinds';
import type { WriteResult } from '@/core/writes/writeTo';
import { matchesText } from '../matchesText';
import { fetchCollectionList } from '../requisitions/api';
import { sizeDifference, stageStep } from '../requisitions/standing';
import {
  addTransferItem,
  collectTransferInProgress,
  createTransfer,
  deleteTransfer,
  deleteTransferItem,
  fetchTransferItems,
  fetchTransfers,
  fetchTransfersInProgress,
  finalizeTransfer,
  updateTransferItem,
} from './api';
import type { NewTransfer, Transfer, TransferItem } from './records';
import { countText, itemChangesText, lineKeyOf, lineNameOf, lineOfItem, withItems } from './rules';

type Creation = NewTransfer & { receiverWarehouseName: string | null | undefined };

/** Drafts name who made them by nothing but a text. */
function isByUser({ insertUser }: Transfer): boolean {
  const { user } = sessionStore.get();
  return (
    !user || !insertUser || [user.firstName, user.lastName].every((name) => matchesText([insertUser], name))
  );
}

type OneTransfer = Pick<Transfer, 'transferBetweenWarehouseId'>;
/** With what the user was shown that it holds: its items, or in a list no more than their number and sum. */
type SeenTransfer = OneTransfer &
  Pick<Transfer, 'itemCount' | 'totalItems'> & { items?: readonly TransferItem[] };
type HeldTransfer = Transfer & { items: readonly TransferItem[] };

async function readTransfer({ transferBetweenWarehouseId: id }: OneTransfer): Promise<HeldTransfer | null> {
  for (const isDraft of [true, false]) {
    const transfers = await fetchTransfers(isDraft);
    const transfer = transfers.find((one) => one.transferBetweenWarehouseId === id);
    if (!transfer) continue;
    const items = await fetchTransferItems(id);
    return { ...withItems(transfer, items), items, isApproved: !isDraft };
  }
  return null;
}

const holdsOther = (transfer: HeldTransfer, { items, ...seen }: SeenTransfer) =>
  items
    ? itemChangesText(transfer.items, items) !== ''
    : (['itemCount', 'totalItems'] as const).some(
        (name) => (seen[name] ?? transfer[name]) !== transfer[name],
      );

const changesText = ({ items }: HeldTransfer, { items: seen }: SeenTransfer) =>
  seen ? ` (${itemChangesText(items, seen)})` : '';

const holdingOf = ({ itemCount, totalItems }: Transfer) =>
  `${countText(itemCount)} کالا با مجموع ${countText(totalItems)}`;

const oneTransfer = {
  record: ({ transferBetweenWarehouseId }: OneTransfer) => ['transfer', transferBetweenWarehouseId],
  read: readTransfer,
  isSeen: (transfer: HeldTransfer | null) => transfer?.isApproved === false,
  differs: (transfer: HeldTransfer | null, seen: SeenTransfer) =>
    transfer &&
    holdsOther(transfer, seen) &&
    `در این فاصله کالاهای حواله تغییر کرده است${changesText(transfer, seen)} و اکنون ${holdingOf(transfer)} است. اگر همین را می‌خواهید، دوباره بزنید.`,
};

// The lines of a transfer

type Qty = { qty: number };
type NewItem = OneTransfer & Pick<TransferItem, 'ownerMarketSourceBaseItemId' | 'partNumber'>;
/** `accepted` is what the transfer holds of the item now: 0 when the warehouse had none left. */
type AddedItem = Pick<WriteResult, 'hadMessage'> & { accepted: number };
/** `lineKey` as `lineKeyOf` gives it. */
type OneLine = OneTransfer & { lineKey: string };

const oneLine = {
  record: ({ transferBetweenWarehouseId, lineKey }: OneLine) => [
    'transfer',
    transferBetweenWarehouseId,
    'line',
    lineKey,
  ],
  read: async ({ transferBetweenWarehouseId, lineKey }: OneLine) =>
    (await fetchTransferItems(transferBetweenWarehouseId)).find((item) => lineKeyOf(item) === lineKey),
};

const qtyField = {
  names: { qty: 'تعداد انتقال' },
  textOf: (_: keyof Qty, { qty }: Qty) => countText(qty),
};

export const transferWrites = {
  create: creation<Creation, Transfer>({
    record: () => ['transfers'],
    read: () => fetchTransfers(true),
    idOf: (draft) => draft.transferBetweenWarehouseId,
    isOf: (draft, { senderWarehouseId, receiverWarehouseName }) =>
      draft.senderWarehouseId === senderWarehouseId &&
      (draft.receiverWarehouseName ?? null) === (receiverWarehouseName ?? null) &&
      isByUser(draft),
    send: createTransfer,
  }),

  delete: step<SeenTransfer, HeldTransfer | null>({
    ...oneTransfer,
    isDone: (transfer) => !transfer,
    moved: () => 'این حواله در این فاصله نهایی شده است و حذف نمی‌شود.',
    send: ({ transferBetweenWarehouseId }) => deleteTransfer(transferBetweenWarehouseId),
  }),

  finalize: step<SeenTransfer, HeldTransfer | null>({
    ...oneTransfer,
    isDone: (transfer, seen, agreed) => !!transfer?.isApproved && !holdsOther(transfer, agreed ?? seen),
    moved: (transfer) =>
      transfer
        ? `این حواله در این فاصله با ${holdingOf(transfer)} نهایی شده است.`
        : 'این حواله در این فاصله حذف شده است.',
    send: ({ transferBetweenWarehouseId }) => finalizeTransfer(transferBetweenWarehouseId),
  }),

  /**
   * The service would add an item to what is there of it. So one that the transfer holds by now, of a first try or of
   * somebody else, gets its quantity instead.
   */
  addItem: change<NewItem & Edit<Qty>, Qty, readonly TransferItem[], AddedItem>({
    ...qtyField,
    record: ({ transferBetweenWarehouseId, ...item }) => [
      ...oneLine.record({ transferBetweenWarehouseId, lineKey: lineKeyOf(item) }),
      'new',
    ],
    read: ({ transferBetweenWarehouseId }) => fetchTransferItems(transferBetweenWarehouseId),
    valuesOf: (items, item) => ({ qty: lineOfItem(items, item)?.qty ?? 0 }),
    async send({ qty }, item, items) {
      const { transferBetweenWarehouseId: id, ownerMarketSourceBaseItemId } = item;
      const line = lineOfItem(items, item);
      if (line)
        return { accepted: await updateTransferItem({ ...lineNameOf(id, line), qty }), hadMessage: false };
      const { hadMessage } = await addTransferItem({
        transferBetweenWarehouseId: id,
        ownerMarketSourceBaseItemId,
        purchaseOwnerMarketSourceBaseItemId: null,
        qty,
      });
      const added = await fetchTransferItems(id).catch((failure) => {
        // Once they can be read again, they tell how much of it was added.
        if (isLost(failure)) throw failure;
        markShown(failure);
        return null;
      });
      return { accepted: added ? (lineOfItem(added, item)?.qty ?? 0) : qty, hadMessage };
    },
    found: (_, { typed }) => ({ accepted: typed.qty, hadMessage: false }),
  }),

  /** Gives the quantity that was accepted. */
  changeQty: change<OneLine & Edit<Qty>, Qty, TransferItem, number>({
    ...oneLine,
    ...qtyField,
    isOneField: true,
    valuesOf: ({ qty }) => ({ qty }),
    send: ({ qty }, { transferBetweenWarehouseId }, item) =>
      updateTransferItem({ ...lineNameOf(transferBetweenWarehouseId, item), qty }),
    found: ({ qty }) => qty,
  }),

  deleteItem: removal<OneLine & Qty, TransferItem>({
    ...oneLine,
    // Added again it would be the same line, which a late deletion would take away.
    isPlace: true,
    differs: ({ qty }, seen) =>
      qty !== seen.qty &&
      `در این فاصله «${qtyField.names.qty}» به «${countText(qty)}» تغییر کرده است. اگر باز هم می‌خواهید حذف شود، دوباره بزنید.`,
    send: ({ transferBetweenWarehouseId }, item) =>
      deleteTransferItem(lineNameOf(transferBetweenWarehouseId, item)),
  }),

  /** The sending warehouse takes up the requisition of a transfer. */
  collect: stageStep({
    from: () => fetchTransfersInProgress(),
    to: () => fetchCollectionList(),
    isDone: ({ row }) => !!row,
    differs: ({ row: now }, { row }) => sizeDifference(now, row),
    send: ({ row }) => collectTransferInProgress(row.requisitionHeaderId),
  }),
};
