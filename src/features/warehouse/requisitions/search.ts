import { joinedText, rowsWithText } from '../matchesText';
import type { RequisitionHeader } from './records';

/** Texts to match exactly as they are shown; null for all. */
export type RequisitionFilters = {
  kind: string | null;
  fromWarehouse: string | null;
  toWarehouse: string | null;
  province: string | null;
  city: string | null;
  /** Only those that can be collected with others. */
  batchableOnly: boolean;
};

export const NO_FILTERS: RequisitionFilters = {
  kind: null,
  fromWarehouse: null,
  toWarehouse: null,
  province: null,
  city: null,
  batchableOnly: false,
};

export const activeFilterCount = (filters: RequisitionFilters): number =>
  Object.values(filters).filter((value) => value !== null && value !== undefined && value !== false).length;

const { compare } = new Intl.Collator('fa');

/** What a filter can be chosen from. */
export const distinctValues = <Row>(
  rows: readonly Row[],
  pick: (row: Row) => string | null | undefined,
): string[] => [...new Set(rows.map(pick).filter((value): value is string => !!value?.trim()))].sort(compare);

const searchTextOf = (row: RequisitionHeader) =>
  joinedText([
    row.factorId,
    row.referenceId,
    row.detailOwnerBusinessName,
    row.buyerMobile,
    row.billOfLanding,
    row.invoiceNo,
  ]);

const isExactly = (wanted: string | null, value: string | null | undefined) =>
  wanted === null || wanted === value;

/** The rows with these values whose texts hold the whole search as one piece. */
export function filterRequisitions(
  rows: readonly RequisitionHeader[],
  search: string,
  filters: RequisitionFilters,
): RequisitionHeader[] {
  return rowsWithText(rows, searchTextOf, search).filter(
    (row) =>
      isExactly(filters.kind, row.requisitionKindDesc) &&
      isExactly(filters.fromWarehouse, row.fromWarehouseName) &&
      isExactly(filters.toWarehouse, row.toWarehouseName) &&
      isExactly(filters.province, row.prev) &&
      isExactly(filters.city, row.city),
  );
}
