/*
 * Reads discrepancies from api.inv and sends the decisions about them. The fetches take an abort
 * signal and give their rows as lists, while the writes are PUTs that go through writeTo and
 * resolve to its WriteResult. Ids are URI-encoded before they enter a path.
 */
import { arrayOf, listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { type WriteResult, writeTo } from '@/core/writes/writeTo';
import type { Discrepancy, DiscrepancyDecision, DiscrepancyDetail, ReasonBody } from './records';
import { PENDING_DISCREPANCY_STATE } from './rules';

export async function fetchPendingDiscrepancies(signal?: AbortSignal): Promise<Discrepancy[]> {
  const { data } = await api.inv.get('discrepancy/pending', { signal });
  return listOf(data);
}

const pathOf = (id: string) => `discrepancy/${encodeURIComponent(id)}`;
const linePathOf = (id: string) => `discrepancy/detail/${encodeURIComponent(id)}`;

/** Null when there is no such discrepancy. */
export async function fetchDiscrepancyDetail(
  id: string,
  signal?: AbortSignal,
): Promise<DiscrepancyDetail | null> {
  const { data } = await api.inv.get<DiscrepancyDetail | null>(pathOf(id), { signal });
  return data ? { ...data, rows: arrayOf(data.rows) } : null;
}

export const setDetailReason = (detailId: string, body: ReasonBody): Promise<WriteResult> =>
  writeTo(api.inv, 'put', `${linePathOf(detailId)}/reason`, body);

const VERBS = {
  approveDetail: 'approve',
  rejectDetail: 'reject',
  approveMaster: 'approve',
  rejectMaster: 'reject',
} as const;

/**
 * A detailId makes this a decision on one line, with the expected state in the query string.
 * Without one the whole is decided and the state travels in the body: approveMaster with masterId
 * 'd' puts to discrepancy/d/approve.
 */
export function decide({ kind, masterId, detailId }: DiscrepancyDecision): Promise<WriteResult> {
  const verb = VERBS[kind];
  return detailId
    ? writeTo(api.inv, 'put', `${linePathOf(detailId)}/${verb}?currentState=${PENDING_DISCREPANCY_STATE}`)
    : writeTo(api.inv, 'put', `${pathOf(masterId)}/${verb}`, {
        notes: null,
        currentState: PENDING_DISCREPANCY_STATE,
      });
}
