import { sessionStore } from '@/core/session/session';
import type { FactRow } from '@/core/writes/facts';
import { isLost, skipToast } from '@/core/writes/failures';
import type { FieldKind } from '@/core/writes/field';
import { isOwnValue } from '@/core/writes/fields';
import { change, creation, type Edit, removal, step } from '@/core/writes/kinds';
import { stopped, unlessRefused, WriteStopped } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import { matchesText } from '../matchesText';
import { fetchCollectionList } from '../requisitions/api';
import { sizeOf, stageStep } from '../requisitions/standing';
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
import {
  countText,
  lineNameOf,
  lineOfItem,
  linesOfItem,
  placesOf,
  qtyOfItem,
  validateTransferQty,
} from './rules';

type Creation = NewTransfer & { receiverWarehouseName: string | null | undefined };

/** Drafts name who made them by nothing but a text. */
function isByUser({ insertUser }: Transfer): boolean {
  const { user } = sessionStore.get();
  return (
    !user || !insertUser || [user.firstName, user.lastName].every((name) => matchesText([insertUser], name))
  );
}

const QTY = 'تعداد انتقال';
const SEVERAL =
  'این کالا در این فاصله در چند ردیف به حواله افزوده شده است؛ آن را در حواله حذف کنید و دوباره بیفزایید.';
const FINAL = 'این حواله در این فاصله نهایی شده است و حذف نمی‌شود.';
const partNameOf = ({ partNumber, baseItemName }: Pick<TransferItem, 'partNumber' | 'baseItemName'>) =>
  partNumber || baseItemName || '';

type OneTransfer = Pick<Transfer, 'transferBetweenWarehouseId'>;
/** With what the user was shown that it holds: its items, or in a list no more than their number and sum. */
type SeenTransfer = OneTransfer &
  Pick<Transfer, 'itemCount' | 'totalItems'> & { items?: readonly TransferItem[] };
type HeldTransfer = Transfer & { items: readonly TransferItem[] };

/** Names a transfer, or a part of it, for its writes. */
export const transferRecord = (transferBetweenWarehouseId: string, ...part: readonly string[]) => [
  'transfer',
  transferBetweenWarehouseId,
  ...part,
];

async function readTransfer({
  transferBetweenWarehouseId: id,
  items: seen,
}: SeenTransfer): Promise<HeldTransfer | null> {
  for (const isDraft of [true, false]) {
    const transfers = await fetchTransfers(isDraft);
    const transfer = transfers.find((one) => one.transferBetweenWarehouseId === id);
    if (!transfer) continue;
    const reading = fetchTransferItems(id);
    // Who was shown no items agrees to none of them.
    const items = (await (seen ? reading : unlessRefused(reading))) ?? [];
    return { ...transfer, items, isApproved: !isDraft };
  }
  return null;
}

const sumsOf = ({ itemCount, totalItems }: SeenTransfer) => ({
  'تعداد کالا': itemCount ?? undefined,
  'مجموع کالاها': totalItems ?? undefined,
});
const quantitiesOf = (items: readonly TransferItem[]) => ({
  [QTY]: items.map(
    (item): FactRow => ({
      id: item.ownerMarketSourceBaseItemId,
      name: partNameOf(item),
      value: item.qty,
    }),
  ),
});

const oneTransfer = {
  record: ({ transferBetweenWarehouseId }: OneTransfer) => transferRecord(transferBetweenWarehouseId),
  read: readTransfer,
  canStart: (transfer: HeldTransfer | null) => transfer?.isApproved === false,
  seen: (transfer: SeenTransfer) => (transfer.items ? quantitiesOf(transfer.items) : sumsOf(transfer)),
  facts: (transfer: HeldTransfer | null) =>
    transfer ? { ...sumsOf(transfer), ...quantitiesOf(transfer.items) } : {},
};

// The lines of a transfer

type Qty = { qty: number };
type OneLine = OneTransfer &
  Pick<TransferItem, 'ownerMarketSourceBaseItemId' | 'partNumber' | 'baseItemName'>;
/** `accepted` is what the transfer holds of the item now: 0 when the warehouse had none left. */
type AddedItem = Pick<WriteResult, 'hadMessage'> & { accepted: number };

const lineRecord = (line: OneLine) =>
  transferRecord(line.transferBetweenWarehouseId, 'line', line.ownerMarketSourceBaseItemId);
const qtyRecord = (line: OneLine) => [...lineRecord(line), 'qty'];
const readLines = async (line: OneLine) =>
  linesOfItem(await fetchTransferItems(line.transferBetweenWarehouseId), line);

/** A quantity that was typed here may have arrived since it was seen: that is no change by others. */
function typedHere({ transferBetweenWarehouseId }: OneTransfer, items: readonly TransferItem[]) {
  const places = placesOf(items);
  return items.filter(
    (item, index) =>
      places[index] === 0 && isOwnValue(qtyRecord({ transferBetweenWarehouseId, ...item }), item.qty),
  );
}
const asSeen = (
  items: readonly TransferItem[],
  own: readonly TransferItem[],
  seen: readonly TransferItem[],
) => items.map((item) => (own.includes(item) && linesOfItem(seen, item)[0]) || item);

/** How much of an item a draft moves. The warehouse may have less than is asked for. */
export const TRANSFER_QTY: FieldKind<OneLine, number, TransferItem> = {
  record: qtyRecord,
  nameOf: (line) => `${QTY} «${partNameOf(line)}»`,
  read: async (line) => (await readLines(line))[0],
  valueOf: ({ qty }) => qty,
  async send(qty, { transferBetweenWarehouseId }, item) {
    const problem = validateTransferQty(qty);
    if (problem) throw new WriteStopped(problem);
    return updateTransferItem({ ...lineNameOf(transferBetweenWarehouseId, item), qty });
  },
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

  delete: removal<SeenTransfer, HeldTransfer>({
    record: oneTransfer.record,
    read: readTransfer,
    seen: oneTransfer.seen,
    facts(transfer, { items: seen = [] }) {
      const own = typedHere(transfer, transfer.items);
      return {
        ...sumsOf({ ...transfer, totalItems: own.length ? undefined : transfer.totalItems }),
        ...quantitiesOf(asSeen(transfer.items, own, seen)),
      };
    },
    async send({ transferBetweenWarehouseId }, { isApproved }) {
      if (isApproved) throw new WriteStopped(FINAL);
      return deleteTransfer(transferBetweenWarehouseId);
    },
  }),

  finalize: step<SeenTransfer, HeldTransfer | null>({
    ...oneTransfer,
    isDone: (transfer) => !!transfer?.isApproved,
    moved: (transfer) =>
      transfer
        ? `این حواله در این فاصله با ${countText(transfer.itemCount)} کالا با مجموع ${countText(transfer.totalItems)} نهایی شده است.`
        : 'این حواله در این فاصله حذف شده است.',
    send: ({ transferBetweenWarehouseId }) => finalizeTransfer(transferBetweenWarehouseId),
  }),

  /**
   * The service would add an item to what is there of it. So one that the transfer holds by now, of a first try or of
   * somebody else, gets its quantity instead.
   */
  addItem: change<OneLine & Edit<Qty>, Qty, readonly TransferItem[], AddedItem>({
    record: lineRecord,
    read: ({ transferBetweenWarehouseId }) => fetchTransferItems(transferBetweenWarehouseId),
    valuesOf: (items, item) => ({ qty: qtyOfItem(items, item) }),
    names: { qty: QTY },
    async send({ qty }, item, items) {
      const { transferBetweenWarehouseId: id, ownerMarketSourceBaseItemId } = item;
      const line = lineOfItem(items, item);
      if (line && linesOfItem(items, line).length > 1) throw stopped(SEVERAL);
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
        skipToast(failure);
        return null;
      });
      return { accepted: added ? qtyOfItem(added, item) : qty, hadMessage };
    },
    found: (items, item) => ({ accepted: qtyOfItem(items, item), hadMessage: false }),
  }),

  /** `lines`: all that the user has seen of the item, which go together. */
  deleteItem: removal<
    OneLine & { lines: readonly TransferItem[] },
    readonly [TransferItem, ...TransferItem[]]
  >({
    record: lineRecord,
    async read(line) {
      const [first, ...others] = await readLines(line);
      return first && [first, ...others];
    },
    // Added again it would be the same line, which a late deletion would take away.
    hasNoId: true,
    seen: ({ lines }) => quantitiesOf(lines),
    facts: (lines, line) => quantitiesOf(asSeen(lines, typedHere(line, lines), line.lines)),
    send: ({ transferBetweenWarehouseId }, [item]) =>
      deleteTransferItem(lineNameOf(transferBetweenWarehouseId, item)),
  }),

  /** The sending warehouse takes up the requisition of a transfer. */
  collect: stageStep({
    kind: 'collect transfer',
    from: () => fetchTransfersInProgress(),
    to: () => fetchCollectionList(),
    isDone: ({ row }) => !!row,
    seen: ({ row }) => sizeOf(row),
    facts: ({ row }) => sizeOf(row),
    send: ({ row }) => collectTransferInProgress(row.requisitionHeaderId),
  }),
};
