/*
 * Builds the link to the members of one warehouse, with its id as a route parameter.
 */
import type { Href } from 'expo-router';

export const ACCESS_ROUTE = '/warehouse/accessibility';

export const membersRoute = (warehouseId: string): Href => ({
  pathname: `${ACCESS_ROUTE}/[id]`,
  params: { id: warehouseId },
});
