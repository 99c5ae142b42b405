import type { Warehouse } from '@/core/lookups/warehouses';
import { toPersianDigits } from '@/core/text/digits';
import { formatJalaliDate } from '@/design/format/dates';
import { formatMoney as countText, MISSING } from '@/design/format/money';
import type { SelectOption } from '@/design/pickers/SelectField';
import type { Tone } from '@/design/theme';
import { joinedText, rowsWithText } from '../matchesText';
import type { StockRow, Transfer, TransferItem, TransferLine, TransferStatus } from './records';

export { countText };

export const isTransferStatus = (value: unknown): value is TransferStatus =>
  value === 'draft' || value === 'final';

// Texts

export const TRANSFER_BADGES = {
  draft: { label: 'پیش نویس', tone: 'info' },
  final: { label: 'نهایی', tone: 'success' },
} as const satisfies Record<TransferStatus, { label: string; tone: Tone }>;

export const transferTitleOf = ({ transferBetweenWarehouseNo: number }: Transfer): string =>
  number === null || number === undefined ? 'حواله' : `حواله ${toPersianDigits(number)}`;

export const itemLabelOf = ({ partNumber, baseItemName }: TransferItem | StockRow): string =>
  [partNumber, baseItemName].filter(Boolean).join(' | ') || 'این کالا';

/** The number of a requisition, once it has one. */
export const requisitionTextOf = (
  text: string | null | undefined,
  number: number | null | undefined,
): string | null => {
  if (text && /[0-9]/.test(text)) return text;
  return number === null || number === undefined ? null : `RH-${number}`;
};

export const senderTextOf = (transfer: Transfer) =>
  requisitionTextOf(transfer.senderRequisitionNoStr, transfer.senderRequisitionNo);
export const receiverTextOf = (transfer: Transfer) =>
  requisitionTextOf(transfer.receiverRequisitionNoStr, transfer.receiverRequisitionNo);

export const finalizeMessageOf = (transfer: Transfer): string =>
  `${transferTitleOf(transfer)} از انبار «${transfer.senderWarehouseName ?? ''}» به انبار «${transfer.receiverWarehouseName ?? ''}» با مجموع ${countText(transfer.totalItems)} کالا در تاریخ ${formatJalaliDate(transfer.insertDate)} صادر شود؟`;

export const deleteTransferMessageOf = (transfer: Transfer): string =>
  `${transferTitleOf(transfer)} و همه کالاهایش حذف می‌شود و رزرو موجودی انبار مبدا آزاد می‌شود.`;

export const deleteItemMessageOf = (transfer: Transfer, item: TransferItem, lineCount = 1): string =>
  [
    `«${itemLabelOf(item)}» از ${transferTitleOf(transfer)} حذف می‌شود.`,
    lineCount > 1 && `هر ${countText(lineCount)} ردیف آن با هم می‌رود.`,
  ]
    .filter(Boolean)
    .join(' ');

// Quantities

/** What is wrong with a quantity to transfer. */
export function validateTransferQty(qty: number | null, onHand?: number | null): string | null {
  if (qty === null || !Number.isSafeInteger(qty) || qty < 1) return 'مقدار معتبری جهت انتقال وارد کنید.';
  if (typeof onHand === 'number' && qty > onHand) return 'تعداد انتقال بیشتر از موجودی در دست است.';
  return null;
}

/** Said when the warehouse has less than was asked for. */
export const cappedNoticeOf = (asked: number, accepted: number): string | null =>
  accepted < asked ? `تعداد به موجودی قابل استفاده انبار کاهش یافت: ${countText(accepted)}` : null;

/** The server answers a new quantity with the one that it took, or with a word that tells nothing of it. */
export function acceptedQtyOf(reply: unknown, asked: number): number {
  const accepted = typeof reply === 'number' ? reply : (reply as { data?: unknown } | null | undefined)?.data;
  if (accepted === null || accepted === undefined || accepted === '') return asked;
  return Number.isFinite(Number(accepted)) ? Number(accepted) : asked;
}

// Items

/** The transfer with what its items come to: its own figures are older while quantities are written. */
export const withItems = (transfer: Transfer, items: readonly TransferItem[] | undefined): Transfer =>
  items
    ? { ...transfer, itemCount: items.length, totalItems: items.reduce((sum, { qty }) => sum + qty, 0) }
    : transfer;

type ItemName = Pick<TransferItem, 'ownerMarketSourceBaseItemId' | 'partNumber'>;

/**
 * An item that is added by several people may stand in several lines. The service is told no more than the item: a new
 * quantity goes to its first line, and a deletion takes all of them away.
 */
export const linesOfItem = (
  items: readonly TransferItem[],
  { ownerMarketSourceBaseItemId: id }: Pick<ItemName, 'ownerMarketSourceBaseItemId'>,
): TransferItem[] => items.filter((item) => item.ownerMarketSourceBaseItemId === id);

/** Which line of its item each is, from 0. */
export function placesOf(items: readonly TransferItem[]): number[] {
  const counts = new Map<string, number>();
  return items.map(({ ownerMarketSourceBaseItemId: id }) => {
    const place = counts.get(id) ?? 0;
    counts.set(id, place + 1);
    return place;
  });
}

/** The line that an item has in a transfer: its own, or that of the same part from another source. */
export const lineOfItem = (
  items: readonly TransferItem[],
  { ownerMarketSourceBaseItemId: id, partNumber }: ItemName,
): TransferItem | undefined =>
  items.find((item) => item.ownerMarketSourceBaseItemId === id) ??
  (partNumber ? items.find((item) => item.partNumber === partNumber) : undefined);

/** All that a transfer holds of an item. */
export function qtyOfItem(items: readonly TransferItem[], item: ItemName): number {
  const line = lineOfItem(items, item);
  return line ? linesOfItem(items, line).reduce((sum, { qty }) => sum + qty, 0) : 0;
}

export const lineNameOf = (transferBetweenWarehouseId: string, item: TransferItem): TransferLine => ({
  transferBetweenWarehouseId,
  senderRequisitionHeaderId: item.senderRequisitionHeaderId,
  senderRequisitionDetailId: null,
  ownerMarketSourceBaseItemId: item.ownerMarketSourceBaseItemId,
});

// Choices

export const warehouseOptionsOf = (warehouses: readonly Warehouse[]): SelectOption[] =>
  warehouses.map(({ warehouseId, warehouseName }) => ({
    value: warehouseId,
    label: warehouseName || MISSING,
  }));

export const receiverOptionsOf = (warehouses: readonly Warehouse[], senderId: string | null) =>
  warehouseOptionsOf(warehouses.filter(({ warehouseId }) => warehouseId !== senderId));

/** What of the stock can still be added to a transfer. */
export function productOptionsOf(stock: readonly StockRow[], items: readonly TransferItem[]): SelectOption[] {
  const ids = new Set(items.map((item) => item.ownerMarketSourceBaseItemId));
  const partNumbers = new Set(items.map((item) => item.partNumber).filter(Boolean));
  return stock
    .filter(
      ({ ownerMarketSourceBaseItemId: id, partNumber, onHandOty }) =>
        !ids.has(id) && !(partNumber && partNumbers.has(partNumber)) && (onHandOty ?? 0) > 0,
    )
    .map(({ ownerMarketSourceBaseItemId, partNumber, display, baseItemName, onHandOty }) => ({
      value: ownerMarketSourceBaseItemId,
      label: display || baseItemName || partNumber || MISSING,
      detail: `${partNumber ? `کد ${partNumber} · ` : ''}موجودی در دست: ${countText(onHandOty)}`,
    }));
}

// The list

/** Names of warehouses; null for all. */
export type TransferFilters = { senderWarehouse: string | null; receiverWarehouse: string | null };

export const NO_TRANSFER_FILTERS: TransferFilters = { senderWarehouse: null, receiverWarehouse: null };

export const transferFilterCount = (filters: TransferFilters): number =>
  Object.values(filters).filter((name) => name !== null).length;

const searchTextOf = (transfer: Transfer) =>
  joinedText([
    transfer.transferBetweenWarehouseNo,
    transfer.senderWarehouseName,
    transfer.receiverWarehouseName,
    senderTextOf(transfer),
    receiverTextOf(transfer),
    transfer.insertUser,
  ]);

/** The transfers between these warehouses whose texts hold the whole search as one piece. */
export function filterTransfers(
  transfers: readonly Transfer[],
  search: string,
  { senderWarehouse, receiverWarehouse }: TransferFilters,
): Transfer[] {
  return rowsWithText(transfers, searchTextOf, search).filter(
    (transfer) =>
      (!senderWarehouse || transfer.senderWarehouseName === senderWarehouse) &&
      (!receiverWarehouse || transfer.receiverWarehouseName === receiverWarehouse),
  );
}
