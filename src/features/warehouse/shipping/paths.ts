/*
 * Gives the route of the shipping list, and builds on it the route of one requisition with its id
 * as parameter.
 */
import type { Href } from 'expo-router';
import type { RequisitionHeader } from '../requisitions/records';

export const SHIPPING_ROUTE = '/warehouse/bill-of-lading';

export const shippingRoute = ({ requisitionHeaderId: id }: RequisitionHeader): Href => ({
  pathname: `${SHIPPING_ROUTE}/[id]`,
  params: { id },
});
