export type FollowupDimension = 'customer' | 'seller' | 'salegroup' | 'province' | 'city';

export type FollowupRequest = {
  groupBy: FollowupDimension;
  isSeller: true;
  /** 0 on credit, 1 by cheque, 2 the balance of the account; null all of them. */
  kind: number | null;
  detailId: null;
  onlyOverdue: boolean;
  overdueAmountsOnly: boolean;
};

/** What is owed in each bucket of age, youngest first. */
export const AGING_FIELDS = [
  'notDueAmount',
  'week1Amount',
  'week2Amount',
  'week3Amount',
  'week4Amount',
  'bucket31To60',
  'bucket60Plus',
] as const;

/** The open receivables of one customer, or of all customers who share something. Amounts in Rial. */
export type FollowupRow = {
  groupBy: FollowupDimension;
  groupKey?: string | number | null;
  groupLabel?: string | null;
  detailCode?: string | number | null;
  partyCount?: number | null;
  /** With the balance of the account; without uncollected cheques and the penalty. */
  totalAmount?: number | null;
  overdueAmount?: number | null;
  overdueCount?: number | null;
  itemCount?: number | null;
  maxOverdueDays?: number | null;
  oldestDueDate?: string | null;
  openChequeAmount?: number | null;
  penaltyAmount?: number | null;
} & { [Field in (typeof AGING_FIELDS)[number]]?: number | null };

export type FollowupSummary = {
  totalAmount?: number | null;
  openChequeAmount?: number | null;
  openChequeCount?: number | null;
  overdueAmount?: number | null;
  overdueCount?: number | null;
  itemCount?: number | null;
  partyCount?: number | null;
  maxOverdueDays?: number | null;
  penaltyAmount?: number | null;
  /** Percent a month. */
  penaltyRate?: number | null;
};

export type FollowupReport = { summary: FollowupSummary | null; rows: FollowupRow[] };
