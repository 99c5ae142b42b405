import type { ServerDate } from '@/design/format/dates';

/** What the business owes its suppliers, or the sellers that it buys from. */
export type DebtVariantKey = 'payable' | 'buyer';

/** One open debt. Any field may be missing. */
export type DebtRow = {
  buyerDetailCode?: number | null;
  buyerDetailName?: string | null;
  ownerBusinessName?: string | null;
  ownerProvince?: string | null;
  ownerCity?: string | null;
  /** Whole Rial. */
  amount?: number | null;
  paymentDate?: string | null;
  /** Days until it is due, negative once it is overdue. */
  paymentDeadline?: number | null;
  /** -1 overdue, 0 due today, 1 not yet due. */
  flag?: number | null;
  agingBucket?: number | null;
  agingBucketDesc?: string | null;
  description?: string | null;
  referenceKindDesc?: string | null;
  referenceNumberStr?: string | null;
  penalty?: number | null;
  memo?: string | null;
};

export type DebtPage = { rows: DebtRow[]; totalRows: number };

/** As typed; '' for an empty field. */
export type DebtFilterInput = {
  buyerDetailCode: string;
  description: string;
  salesInvoiceNo: string;
  amountFrom: string;
  amountTo: string;
  overdueFrom: string;
  overdueTo: string;
  dueFrom: Date | null;
  dueTo: Date | null;
};

/** What the filter sheet applies. */
export type DebtSheetFilters = { advanced: DebtFilterInput; aging: string };

export type AdvancedDebtFilters = {
  buyerDetailCode: number | null;
  description: string | null;
  salesInvoiceNo: string | null;
  amountFrom: number | null;
  amountTo: number | null;
  overdueFrom: number | null;
  overdueTo: number | null;
  dueFrom: ServerDate | null;
  dueTo: ServerDate | null;
};

/** What one list asks for. */
export type DebtFilters = {
  search: string | null;
  flag: number | null;
  agingBucket: number | null;
  advanced: AdvancedDebtFilters;
};
