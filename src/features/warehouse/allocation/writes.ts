import { toPersianDigits } from '@/core/text/digits';
import { change, type Edit, step } from '@/core/writes/kinds';
import { deleteAllocate, fetchAllocateRow, saveAllocate } from './api';
import { hasLocation, plainLocation } from './location';
import type { StoredItem, StoredItemKey } from './records';

type Address = { address: string };

const record = ({ warehouseId, ownerMarketSourceBaseItemId }: StoredItemKey) => [
  'location',
  warehouseId,
  ownerMarketSourceBaseItemId,
];
const read = (item: StoredItemKey) => fetchAllocateRow(item);

export const locationWrites = {
  save: change<StoredItemKey & Edit<Address>, Address, StoredItem>({
    record,
    read,
    valuesOf: ({ omsbiLocation }) => ({ address: plainLocation(omsbiLocation) }),
    names: { address: 'آدرس کالا' },
    send: ({ address }, _, item) => saveAllocate(item, address),
  }),

  /** The item stays, without a place. */
  delete: step<Pick<StoredItem, keyof StoredItemKey | 'omsbiLocation'>, StoredItem | null>({
    record: (item) => [...record(item), 'delete'],
    read,
    isDone: (item) => !!item && !hasLocation(item),
    isSeen: (item) => !!item,
    differs: (item, seen) =>
      plainLocation(item?.omsbiLocation) !== plainLocation(seen.omsbiLocation) &&
      `در این فاصله آدرس کالا به «${toPersianDigits(item?.omsbiLocation || '—')}» تغییر کرده است. اگر باز هم می‌خواهید حذف شود، دوباره بزنید.`,
    send: deleteAllocate,
  }),
};
