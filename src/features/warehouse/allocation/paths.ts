/*
 * Builds the route to an item, with its id in the path and the warehouse as a further param, since
 * it takes both to name a stored item.
 */
import type { Href } from 'expo-router';
import type { StoredItemKey } from './records';

export const ALLOCATION_ROUTE = '/warehouse/allocate';

export const itemRoute = ({ warehouseId, ownerMarketSourceBaseItemId: id }: StoredItemKey): Href => ({
  pathname: `${ALLOCATION_ROUTE}/[id]`,
  params: { id, warehouseId },
});
