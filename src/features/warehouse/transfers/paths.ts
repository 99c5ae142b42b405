/*
 * Holds the routes of the transfers and builds links to them, handing over ids and statuses as
 * params, so that the router fills in the [id] part of a path.
 */
import type { Href } from 'expo-router';
import type { TransferStatus } from './records';

export const TRANSFERS_ROUTE = '/warehouse/transfer';
export const NEW_TRANSFER_ROUTE = `${TRANSFERS_ROUTE}/new` as const;

/** The list with one of its tabs open. */
export const transfersRoute = (status: TransferStatus): Href => ({
  pathname: TRANSFERS_ROUTE,
  params: { status },
});

export const transferRoute = (id: string): Href => ({ pathname: `${TRANSFERS_ROUTE}/[id]`, params: { id } });

export const IN_PROGRESS_ROUTE = '/warehouse/transfers-in-progress';

export const inProgressRoute = (id: string): Href => ({
  pathname: `${IN_PROGRESS_ROUTE}/[id]`,
  params: { id },
});
