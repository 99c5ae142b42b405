/*
 * Sends the commission requests and turns loosely filled replies into records with no gaps in
 * their lists and totals. Each fetch function posts, passes its abort signal on and normalizes the
 * data; failures are not caught here and reach the caller. Every line, whichever reply it came in,
 * goes through normalizeLine.
 */
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { ColumnMeta } from '@/frame/tables/columns';
import type {
  CommissionLine,
  CommissionLineReply,
  CommissionMetric,
  CommissionOverview,
  CommissionStatement,
  MonthRange,
  PooledCommission,
} from './records';

/**
 * The defaults stand after the spread so that they win over null in the reply. LineDetail counts
 * on this when it lists variables, steps and adjustments.
 */
export const normalizeLine = (line: CommissionLineReply): CommissionLine => ({
  ...line,
  variables: line.variables ?? {},
  steps: arrayOf(line.steps),
  adjustments: arrayOf(line.adjustments),
});

const linesOf = (reply: unknown) => arrayOf<CommissionLineReply>(reply).map(normalizeLine);

export function normalizeMyCommission(
  reply: Partial<CommissionOverview> | null | undefined,
): CommissionOverview {
  // A missing live part stays null and is not turned into an empty one, so the two can be told
  // apart.
  const live = reply?.live;
  return {
    live: live ? { ...live, lines: linesOf(live.lines) } : null,
    locked: linesOf(reply?.locked),
    lockedTotal: reply?.lockedTotal ?? 0,
  };
}

/**
 * Makes a full statement even of an empty reply: no lines, totals of 0 and empty dates. The name
 * stays null, for which the sheet draws its sign for a missing value.
 */
export function normalizeStatement(
  reply: Partial<CommissionStatement> | null | undefined,
): CommissionStatement {
  return {
    salespersonName: reply?.salespersonName ?? null,
    fromDateStr: reply?.fromDateStr ?? '',
    toDateStr: reply?.toDateStr ?? '',
    lines: linesOf(reply?.lines),
    totalCommission: reply?.totalCommission ?? 0,
    totalAdjustments: reply?.totalAdjustments ?? 0,
    totalPayable: reply?.totalPayable ?? 0,
    unapprovedCount: reply?.unapprovedCount ?? 0,
  };
}

export async function fetchMyCommission(signal?: AbortSignal): Promise<CommissionOverview> {
  // Both dates are sent as null, so this request names no period, unlike the two below.
  const { data } = await api.sal.post('commission/my', { fromDate: null, toDate: null }, { signal });
  return normalizeMyCommission(data);
}

export async function fetchMyPooledCommission(
  range: MonthRange,
  signal?: AbortSignal,
): Promise<PooledCommission> {
  const { data } = await api.sal.post('commission/my/pooled', range, { signal });
  return { meta: arrayOf<ColumnMeta>(data?.meta), list: linesOf(data?.list) };
}

export async function fetchMyCommissionStatement(
  range: MonthRange,
  signal?: AbortSignal,
): Promise<CommissionStatement> {
  const { data } = await api.sal.post('commission/my/statement', range, { signal });
  return normalizeStatement(data);
}

/** The reply to any formula lists all that a formula may speak of: their names and units. */
export async function fetchCommissionMetrics(signal?: AbortSignal): Promise<CommissionMetric[]> {
  // The formula is the constant 0, since only the variables of the reply are used.
  const { data } = await api.sal.post('commission/formula/validate', { formulaText: '0' }, { signal });
  return arrayOf(data?.variables);
}
