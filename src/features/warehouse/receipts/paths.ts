/*
 * Holds the route of receipt registration and builds the link to one receipt from its header id.
 */
import type { Href } from 'expo-router';
import type { RequisitionHeader } from '../requisitions/records';

export const RECEIPTS_ROUTE = '/warehouse/receipt-registration';

export const receiptRoute = ({ requisitionHeaderId: id }: RequisitionHeader): Href => ({
  pathname: `${RECEIPTS_ROUTE}/[id]`,
  params: { id },
});
