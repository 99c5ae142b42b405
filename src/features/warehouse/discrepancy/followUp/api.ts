/*
 * Fetches one page of the follow-up report and the choices of a domain, and turns both loosely
 * shaped replies into values the callers can use without further checks.
 */
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { Choice } from '@/core/lookups/choices';
import type { FollowUpFilters, FollowUpPage } from './records';
import { followUpRequestOf } from './rules';

/**
 * Numbers may come as text or null and the lists are unchecked, so the fields are converted one by
 * one below.
 */
type PageReply = { list?: unknown; byStatus?: unknown } & Partial<
  Record<'page' | 'pageSize' | 'totalCount', number | string | null>
>;

export async function fetchFollowUpPage(
  filters: FollowUpFilters,
  page: number,
  signal?: AbortSignal,
): Promise<FollowUpPage> {
  const { data } = await api.inv.post<PageReply | null>(
    'report/discrepancyFollowUp',
    followUpRequestOf(filters, page),
    { signal },
  );
  // A missing number becomes NaN and null becomes 0; both fall back, to the asked page or to 0.
  return {
    rows: arrayOf(data?.list),
    page: Number(data?.page) || page,
    pageSize: Number(data?.pageSize) || 0,
    totalCount: Number(data?.totalCount) || 0,
    byStatus: arrayOf(data?.byStatus),
  };
}

type DomainRow = { referenceId?: unknown; desc?: string | null };

export async function fetchDomainChoices(domain: string, signal?: AbortSignal): Promise<Choice[]> {
  const { data } = await api.cor.get('domain', { params: { domain }, signal });
  // Entries without a text id are dropped, and one without a description shows its id instead.
  return arrayOf<DomainRow>(data).flatMap(({ referenceId, desc }) =>
    referenceId && typeof referenceId === 'string'
      ? [{ value: referenceId, label: desc || referenceId }]
      : [],
  );
}
