/*
 * Describes the two writes on an item's address, storing one and taking it away, as data for the
 * shared write helpers. Both name the same record and read it back through the same fetch.
 */
import { change, type Edit, step } from '@/core/writes/kinds';
import { deleteAllocate, fetchAllocateRow, saveAllocate } from './api';
import { hasLocation, plainLocation } from './location';
import type { StoredItem, StoredItemKey } from './records';

type Address = { address: string };
const NAMES = { address: 'آدرس کالا' } as const;

const record = ({ warehouseId, ownerMarketSourceBaseItemId }: StoredItemKey) => [
  'location',
  warehouseId,
  ownerMarketSourceBaseItemId,
];
const read = (item: StoredItemKey) => fetchAllocateRow(item);

const placeOf = ({ omsbiLocation }: Pick<StoredItem, 'omsbiLocation'>) => ({
  [NAMES.address]: plainLocation(omsbiLocation),
});

export const locationWrites = {
  save: change<StoredItemKey & Edit<Address>, Address, StoredItem>({
    record,
    read,
    valuesOf: ({ omsbiLocation }) => ({ address: plainLocation(omsbiLocation) }),
    names: NAMES,
    send: ({ address }, _, item) => saveAllocate(item, address),
  }),

  /** The item stays, without a place. */
  delete: step<Pick<StoredItem, keyof StoredItemKey | 'omsbiLocation'>, StoredItem | null>({
    record,
    read,
    // A null row counts neither as done nor as ready to start, since both checks ask for an item
    // first. For a row that exists exactly one of the two holds, so a delete without an address is
    // done already.
    isDone: (item) => !!item && !hasLocation(item),
    canStart: (item) => !!item && hasLocation(item),
    seen: placeOf,
    facts: (item) => (item && hasLocation(item) ? placeOf(item) : {}),
    send: deleteAllocate,
  }),
};
