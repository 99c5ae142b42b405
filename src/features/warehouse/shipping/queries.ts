/*
 * Binds two shipping writes to `useWrite` as hooks, each with the `OUTDATED_BY` group of the data
 * that it touches.
 */
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { shippingWrites } from './writes';

export const useSaveBillOfLading = () =>
  useWrite(shippingWrites.billOfLading, { outdates: OUTDATED_BY.requisition });

export const useSaveFactorDescription = () =>
  useWrite(shippingWrites.factorDescription, {
    outdates: OUTDATED_BY.order,
    // The print that follows needs none of them.
    waitsForScreens: false,
  });
