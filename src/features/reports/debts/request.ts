/*
 * Builds the body that asks for one page of debts and works out where the next page starts. The
 * chosen variant first blanks the advanced filters it doesn't offer; what remains becomes a filter
 * model by column, with empty filters left out. The variant also supplies the flags that tell the
 * two kinds of debt apart.
 */
import { type GridFilter, type GridRequest, gridRequestOf, rangeFilter } from '@/core/http/gridRequest';
import type { AdvancedDebtFilters, DebtFilters, DebtPage, DebtVariantKey } from './records';
import { DEBT_VARIANTS } from './variants';

export const PAGE_SIZE = 20;

export type DebtListBody = {
  agGridRequest: GridRequest;
  isSeller: boolean;
  isReceipt?: boolean;
  onlyOpen: true;
  detailId: null;
  agingBucket: number | null;
  searchText: string | null;
};

/** Without the filters that the variant doesn't offer. */
export function advancedFor(advanced: AdvancedDebtFilters, variant: DebtVariantKey): AdvancedDebtFilters {
  // Widened to strings because Object.entries yields plain string keys, which includes() on the
  // narrower union would reject.
  const offered: readonly string[] = DEBT_VARIANTS[variant].fields;
  // Fields that aren't offered become null rather than disappear, so the result still has each key
  // and the cast holds.
  return Object.fromEntries(
    Object.entries(advanced).map(([field, value]) => [field, offered.includes(field) ? value : null]),
  ) as AdvancedDebtFilters;
}

const containing = (filter: string | null): GridFilter | null =>
  filter === null ? null : { filterType: 'text', type: 'contains', filter };

/**
 * Tests against null, not falsiness, keep a flag of 0 (due today) as the set value '0'. The dates
 * widen to whole days: a dueTo of 2026-11-02 becomes 2026-11-02T23:59:59, so debts of that day
 * still match.
 */
function filterModelOf(flag: number | null, advanced: AdvancedDebtFilters): GridRequest['filterModel'] {
  const { buyerDetailCode: code, dueFrom, dueTo } = advanced;
  const filters: Record<string, GridFilter | null> = {
    flag: flag === null ? null : { filterType: 'set', values: [String(flag)] },
    buyerDetailCode: code === null ? null : { filterType: 'number', type: 'equals', filter: code },
    description: containing(advanced.description),
    salesInvoiceNo: containing(advanced.salesInvoiceNo),
    amountStr: rangeFilter('number', advanced.amountFrom, advanced.amountTo),
    overdueDays: rangeFilter('number', advanced.overdueFrom, advanced.overdueTo),
    paymentDate: rangeFilter('date', dueFrom && `${dueFrom}T00:00:00`, dueTo && `${dueTo}T23:59:59`),
  };
  // The null entries were placeholders; without this step, unused columns would go out as null
  // filters.
  return Object.fromEntries(
    Object.entries(filters).filter((entry): entry is [string, GridFilter] => entry[1] !== null),
  );
}

export function debtListRequest(
  { search, flag, agingBucket, advanced }: DebtFilters,
  startRow: number,
  variant: DebtVariantKey = 'payable',
): DebtListBody {
  // isReceipt is compared with undefined below because false must still be sent; a truthiness test
  // would drop it for the payable variant.
  const { isSeller, isReceipt } = DEBT_VARIANTS[variant];
  return {
    agGridRequest: gridRequestOf({
      startRow,
      endRow: startRow + PAGE_SIZE,
      filterModel: filterModelOf(flag, advancedFor(advanced, variant)),
    }),
    isSeller,
    ...(isReceipt !== undefined && { isReceipt }),
    onlyOpen: true,
    detailId: null,
    agingBucket,
    searchText: search?.trim() || null,
  };
}

/** Where the next page begins: after a short page too, right behind the rows that have come. */
export function nextStartRowOf(last: DebtPage, pages: readonly DebtPage[]): number | undefined {
  // Counts the rows received instead of multiplying pages by PAGE_SIZE: pages of 20 and 15 out of
  // 45 give 35. An empty page ends the list even if the total promises more, or the same start row
  // would be requested again and again.
  const loaded = pages.reduce((sum, { rows }) => sum + rows.length, 0);
  return last.rows.length > 0 && loaded < last.totalRows ? loaded : undefined;
}
