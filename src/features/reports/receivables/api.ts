/*
 * Posts a follow-up request and splits the reply into a summary and its rows; the summary is null
 * when the reply holds no header record.
 */
import { LEAN_LIST_PARAMS } from '@/core/http/envelope';
import { api } from '@/core/http/services';
import { readReport } from '../reply';
import type { FollowupReport, FollowupRequest, FollowupRow, FollowupSummary } from './records';

export async function fetchReceivablesFollowup(
  request: FollowupRequest,
  signal?: AbortSignal,
): Promise<FollowupReport> {
  const { data } = await api.fin.post('receivable/followup', request, { params: LEAN_LIST_PARAMS, signal });
  const { header: summary, rows } = readReport<FollowupSummary, FollowupRow>(data);
  return { summary, rows };
}
