import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { PERMANENT_LIST_BOL } from '../requisitions/documents';
import type { RequisitionHeader } from '../requisitions/records';
import { hasBillNumber } from '../requisitions/rules';

/** The service is asked once the typing pauses. */
export const SEARCH_PAUSE_MS = 400;

/** Where the goods come from. */
export const originOf = (row: RequisitionHeader) =>
  row.fromWarehouseName || row.ownerSourceName || row.detailOwnerBusinessName;

export const receivingWarehouseOf = (row: RequisitionHeader) => row.warehouseName || row.toWarehouseName;

export const billTextOf = ({ billOfLanding }: RequisitionHeader): string | null =>
  hasBillNumber(billOfLanding) ? toPersianDigits(billOfLanding ?? '') : null;

/** These stand for lists of the service where it expects a bill number, or lead elsewhere. */
const NO_BILLS: readonly string[] = [PERMANENT_LIST_BOL, 'summery', '.', '..'];

/** The bill number to search for, as it was entered there; null when it can be none. */
export function searchedBillOf(typed: string): string | null {
  const bill = toLatinDigits(typed).trim();
  return hasBillNumber(bill) && !NO_BILLS.includes(bill.toLowerCase()) ? bill : null;
}
