/*
 * Builds the routes for picking one requisition or a group; the ids of a group travel as one
 * parameter, so a and b become 'a,b'.
 */
import type { Href } from 'expo-router';
import type { RequisitionHeader } from '../requisitions/records';

export const COLLECTION_ROUTE = '/warehouse/ready-for-collection';

export const pickingRoute = ({ requisitionHeaderId: id }: RequisitionHeader): Href => ({
  pathname: `${COLLECTION_ROUTE}/[id]`,
  params: { id },
});

export const groupRoute = (ids: readonly string[]): Href => ({
  pathname: `${COLLECTION_ROUTE}/group`,
  params: { ids: ids.join(',') },
});
