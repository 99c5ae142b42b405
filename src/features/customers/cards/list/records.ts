/*
 * Types that carry a customer card list from its filters to the server and back, plus one list of
 * filter names that also exists at run time. Filters joined with search text form a query, which
 * becomes a request with a row range. A page comes back with its rows, the column descriptions
 * needed to read them, and a total that tells whether more rows remain.
 */
import type { GridRequest } from '@/core/http/gridRequest';
import type { ServerDate } from '@/design/format/dates';
import type { TreeNode } from '@/design/pickers/TreeSelect';
import type { ColumnMeta } from '@/frame/tables/columns';

export type BalanceStatus = 'debtor' | 'creditor' | 'settled';

export type CustomerCardFilters = {
  fromDate: ServerDate | null;
  toDate: ServerDate | null;
  /** A province or a city. */
  locationId: string | null;
  customerGroupIds: readonly string[];
  balanceStatus: BalanceStatus | null;
  partyTypeIds: readonly string[];
};

export type CustomerCardQuery = CustomerCardFilters & { search: string | null };

export type CustomerCardRequest = {
  agGridRequest: GridRequest;
  searchText?: string;
  /**
   * Partial, because filters that are not set are left out and not sent as null.
   */
  filters?: Partial<CustomerCardFilters>;
};

/** A counterparty with the columns that `meta` describes. Amounts are texts of the server. */
export type CustomerCardListRow = {
  /**
   * Each field may be absent, null or, for codes and amounts, a number, so readers test the type
   * first.
   */
  detailId?: string | null;
  detailName?: string | null;
  detailCode?: string | number | null;
  city?: string | null;
  creditAmountStr?: string | number | null;
  creditStr?: string | number | null;
  debitStr?: string | number | null;
  remCreditStr?: string | number | null;
  remDebitStr?: string | number | null;
  maxOverdueDays?: string | number | null;
};

/** Of the whole filtered list. */
export type CustomerCardListSummary = {
  counterpartyCount: number;
  debtorTotalStr: string;
  creditorTotalStr: string;
  activeCreditTotalStr: string;
  netBalanceStr: string;
};

export const FILTER_KEYS = ['dateRange', 'location', 'customerGroup', 'balanceStatus', 'partyType'] as const;
/**
 * Derived from the tuple above, so a name added there is allowed in `supported` at once.
 */
type FilterKey = (typeof FILTER_KEYS)[number];

type FilterChoice = { id: string; title: string };

export type CustomerCardFilterOptions = {
  supported: readonly FilterKey[];
  locations: readonly TreeNode[];
  customerGroups: readonly FilterChoice[];
  partyTypes: readonly FilterChoice[];
};

export type CustomerCardPage = {
  rows: CustomerCardListRow[];
  meta: ColumnMeta[];
  totalRows: number;
  summary: CustomerCardListSummary | null;
  filterOptions: CustomerCardFilterOptions | null;
};
