/*
 * Gives the route of the discrepancy list and of one discrepancy below it.
 */
import type { Href } from 'expo-router';

export const DISCREPANCIES_ROUTE = '/warehouse/discrepancy';

export const reviewRoute = (discrepancyId: string): Href => ({
  pathname: `${DISCREPANCIES_ROUTE}/[id]`,
  params: { id: discrepancyId },
});
