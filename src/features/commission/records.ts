import type { ColumnMeta } from '@/frame/tables/columns';

export const LINE_KIND = { salesperson: 1, supervisor: 2, pool: 3 } as const;
export const APPROVED_RESULT = 2;
export const MANAGER_ADJUSTMENT = 2;

export type CommissionStep = {
  /** The formula in metric codes. */
  expression: string;
  /** The same in words. */
  expressionFa?: string | null;
  result: number | null;
};

export type CommissionAdjustment = {
  commissionAdjustmentId: string;
  source: number;
  sourceTitle: string;
  amount: number;
  reason: string;
};

/** One calculated result: the plan of a customer, a supervisor's share of one, or a share of an area's pool. */
export type CommissionLine = {
  /** A locked result has one, a live calculation has none. */
  commissionResultId?: string | null;
  customerPurchasePlanId?: string | null;
  /** On a pool line the area. */
  customerName?: string | null;
  planName?: string | null;
  fromDateStr?: string | null;
  toDateStr?: string | null;
  /** One of `LINE_KIND`; the salesperson's own without it. */
  kind?: number | null;
  kindTitle?: string | null;
  resultState?: number | null;
  resultStateTitle?: string | null;
  /** The figures of the formula by metric code. */
  variables: Record<string, number | null>;
  steps: CommissionStep[];
  adjustments: CommissionAdjustment[];
  /** Null when the calculation failed. */
  commission?: number | null;
  adjustmentTotal?: number | null;
  payable?: number | null;
  error?: string | null;
  note?: string | null;
  nextTierAchievementStr?: string | null;
  amountToNextTierStr?: string | null;
  commissionPlanTitle?: string | null;
  commissionPlanVersion?: number | null;
};

type Listed = 'variables' | 'steps' | 'adjustments';
export type CommissionLineReply = Omit<CommissionLine, Listed> & {
  [Field in Listed]?: CommissionLine[Field] | null;
};

/** The open plans up to now. */
type LiveCommission = {
  commission?: number | null;
  netSales?: number | null;
  collected?: number | null;
  lines: CommissionLine[];
};

export type CommissionOverview = {
  live: LiveCommission | null;
  locked: CommissionLine[];
  lockedTotal: number;
};

export type CommissionStatement = {
  salespersonName: string | null;
  fromDateStr: string;
  toDateStr: string;
  lines: CommissionLine[];
  totalCommission: number;
  totalAdjustments: number;
  totalPayable: number;
  unapprovedCount: number;
};

export type PooledCommission = { meta: ColumnMeta[]; list: CommissionLine[] };

export type CommissionMetric = { code: string; title?: string | null; unit?: string | null };

/** The first and the last day of a Jalali month, both at midnight. */
export type MonthRange = { fromDate: string; toDate: string };
