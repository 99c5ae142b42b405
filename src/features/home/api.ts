/*
 * Reads the home screen's data from the sales service: the list of dashboards, one dashboard and
 * the salesperson's payable amount. Empty replies become values that the screens can use directly,
 * while failures are thrown to the caller. A signal lets the caller cancel a request.
 */
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { DatePeriod } from '@/design/format/periods';
import { HomeDashboardKind, KIND_PATHS } from './kinds';
import type { HomeDashboardReply, HomeDashboardRequest, HomeResolve } from './records';

export async function fetchHomeResolve(signal?: AbortSignal): Promise<HomeResolve> {
  const { data } = await api.sal.post<Partial<HomeResolve> | null>(
    'home/dashboard/resolve',
    {},
    { silentError: true, signal },
  );
  // An empty reply gives the seller's kind with two empty lists, so callers can go through the
  // lists without checking for null.
  return {
    kind: data?.kind ?? HomeDashboardKind.Seller,
    kindTitle: data?.kindTitle ?? '',
    allowed: arrayOf(data?.allowed),
    available: arrayOf(data?.available),
  };
}

export async function fetchHomeDashboard(
  kind: HomeDashboardKind,
  request: HomeDashboardRequest,
  signal?: AbortSignal,
  { silentError }: { silentError?: boolean } = {},
): Promise<HomeDashboardReply> {
  const { data } = await api.sal.post<HomeDashboardReply | null>(
    `home/dashboard/${KIND_PATHS[kind]}`,
    request,
    { silentError, signal },
  );
  // An empty object stands for a reply without content, so a dashboard has to cope with missing
  // fields.
  return data ?? {};
}

/** What the signed-in salesperson gets for the period, as far as it is settled. */
export async function fetchMyPayable(period: DatePeriod, signal?: AbortSignal): Promise<number | null> {
  const { data } = await api.sal.post<{ totalPayable?: number | null } | null>(
    'commission/my/statement',
    period,
    { signal },
  );
  // `??` keeps an amount of 0 as 0; null means that the reply has no amount.
  return data?.totalPayable ?? null;
}
