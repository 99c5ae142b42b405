/*
 * Posts a statement request to the path of its kind and reshapes the reply into a
 * FinancialStatement.
 */
import { api } from '@/core/http/services';
import { readReport } from '../reply';
import {
  type FinancialStatement,
  STATEMENT_KIND,
  type StatementHeader,
  type StatementKind,
  type StatementLine,
  type StatementRequest,
} from './records';

/**
 * Typed as a Record over the kinds, so adding a kind without a path fails to compile.
 */
const STATEMENT_PATH: Record<StatementKind, string> = {
  [STATEMENT_KIND.incomeStatement]: 'statement/incomestatement',
  [STATEMENT_KIND.balanceSheet]: 'statement/balancesheet',
};

export async function fetchStatement(
  kind: StatementKind,
  request: StatementRequest,
  signal?: AbortSignal,
): Promise<FinancialStatement> {
  const { data } = await api.fin.post(STATEMENT_PATH[kind], request, { signal });
  // The reply calls them rows; from here on they are lines.
  const { header, columns, rows: lines } = readReport<StatementHeader, StatementLine>(data);
  return { header, columns, lines };
}
