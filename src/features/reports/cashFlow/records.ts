import type { Report } from '../reply';

/** One record over the whole window. Amounts are texts, as the service writes them. */
export type CashFlowSummary = {
  asOfDateStr?: string | null;
  monthCount?: number | null;
  overdueReceivableStr?: string | null;
  overduePayableStr?: string | null;
  futureReceivableStr?: string | null;
  futurePayableStr?: string | null;
  /** What remains at the end of the window, with what was overdue at its beginning. */
  finalBalanceWithPastStr?: string | null;
  finalBalanceFutureOnlyStr?: string | null;
  /** Some amounts fall due after the window. */
  hasBeyondWindowItems?: boolean | null;
  /** Payables are commitments, of which partial payments aren't taken off yet. */
  payableIsGross?: boolean | null;
  payableNote?: string | null;
};

/** What falls due in one month, was overdue before the window, or lies beyond it. Amounts are whole Rial. */
export type CashFlowBucket = {
  bucketKey: string;
  bucketLabel: string;
  sortOrder: number;
  isPast: boolean;
  isBeyondWindow: boolean;
  receivableAmount: number;
  /** Positive. */
  payableAmount: number;
  netAmount: number;
  cumulativeWithPast: number;
  cumulativeFutureOnly: number;
  payableIsGross: boolean;
  receivableCount?: number | null;
  payableCount?: number | null;
};

export type CashFlowReport = Report<CashFlowSummary, CashFlowBucket>;
