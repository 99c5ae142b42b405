import type { FiscalYear } from '@/core/lookups/fiscalYears';
import type { ServerDateValue } from '@/design/format/dates';
import type { ColumnMeta } from '@/frame/tables/columns';

export const STATEMENT_KIND = { incomeStatement: 1, balanceSheet: 2 } as const;
export type StatementKind = (typeof STATEMENT_KIND)[keyof typeof STATEMENT_KIND];

export const STATEMENT_LINE_TYPE = {
  /** A section heading. */
  header: 1,
  accountRange: 2,
  /** A computed line, such as a total. */
  formula: 3,
  /** An empty separator. */
  spacer: 4,
} as const;

/** The line whose amount says by how much a balance sheet fails to balance. */
export const BALANCE_CHECK_LINE_CODE = 'BALANCE_CHECK';

type DateParam = string | null;

export type StatementRequest = {
  /** None stands for the default year; without dates that is reported as a whole. */
  fiscalYearId: null;
  fromDate: DateParam;
  toDate: DateParam;
  compareFromDate: DateParam;
  compareToDate: DateParam;
  /** Counts balanced documents only. */
  isBalanced: boolean;
  includeHiddenLines: boolean;
};

/** The parameters that the service applied. */
export type StatementHeader = {
  statementId?: string;
  title?: string | null;
  kind?: StatementKind;
  /** 1 the turnover of the period, 2 the balance at its end. */
  measure?: number | null;
  isSystemDefinition?: boolean;
  ownerBusinessName?: string | null;
  fiscalYear?: FiscalYear['fiscalYear'];
  fromDate?: ServerDateValue;
  toDate?: ServerDateValue;
  fromDateStr?: string | null;
  toDateStr?: string | null;
  compareFromDate?: ServerDateValue;
  compareToDate?: ServerDateValue;
  isBalancedOnly?: boolean;
  /** How many control lines there are; they come on request only. */
  hiddenLineCount?: number | null;
};

export type StatementLine = {
  /** Counted from 1. */
  rowNumber: number;
  lineCode: string;
  label?: string | null;
  lineType: number;
  /** How deep the line is nested, from 0. */
  indent?: number | null;
  isBold?: boolean;
  amount?: number | null;
  amountStr?: string;
  compareAmount?: number | null;
  compareAmountStr?: string;
  variance?: number | null;
  varianceStr?: string;
  isHidden?: boolean;
};

export type FinancialStatement = {
  header: StatementHeader | null;
  columns: ColumnMeta[];
  /** In the order to show. */
  lines: StatementLine[];
};
