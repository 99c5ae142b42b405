import type { DatePeriod } from '@/design/format/periods';
import { type HomeDashboardKind, hasComparison, isKind, isWarehouseKind } from './kinds';
import type { HomeDashboardReply, HomeDashboardRequest, HomeResolve } from './records';

/** The dashboards between which the user may switch. */
export const viewsOf = ({ allowed, available }: HomeResolve): HomeDashboardKind[] =>
  allowed.filter(isKind).filter((kind) => available.includes(kind));

export function pickView(
  stored: HomeDashboardKind | null,
  views: readonly HomeDashboardKind[],
  serverKind: number,
): HomeDashboardKind | null {
  if (stored !== null && views.includes(stored)) return stored;
  if (isKind(serverKind) && (views.length === 0 || views.includes(serverKind))) return serverKind;
  return views[0] ?? null;
}

/** The dashboard that the home screen shows; null where the user has none. */
export function shownView(resolve: HomeResolve, stored: HomeDashboardKind | null): HomeDashboardKind | null {
  const views = viewsOf(resolve);
  return views.length > 0 ? pickView(stored, views, resolve.kind) : null;
}

export function dashboardRequest(
  kind: HomeDashboardKind,
  { fromDate, toDate }: DatePeriod,
  warehouseIds: readonly string[] = [],
): HomeDashboardRequest {
  return {
    fromDate,
    toDate,
    ...(hasComparison(kind) && { compareWithPrevious: true }),
    ...(isWarehouseKind(kind) && { warehouseIds: warehouseIds.length > 0 ? warehouseIds : null }),
  };
}

export const forecastPendingOf = (reply: HomeDashboardReply | null | undefined): boolean =>
  reply?.commission?.forecastPending === true;

/** Vowel marks, joiners and blanks, which the service doesn't write alike everywhere. */
const bare = (text: string) => text.replace(/[\u064b-\u0652\u200c\s]/g, '');

const speaksOf = (phrase: string) => {
  const wanted = bare(phrase);
  return (text: string | null | undefined) => bare(text ?? '').includes(wanted);
};

export const isNoDashboardMessage = speaksOf('داشبوردی تعریف نشده');
export const isNotAllowedMessage = speaksOf('برای نقش شما مجاز نیست');
export const isDashboardMissingStatus = (status: number | undefined) => status === 404;

/** Whether a refusal only means that there is no dashboard for the user. */
export const saysNoDashboard = ({ message, status }: { message: string; status?: number }) =>
  isNoDashboardMessage(message) || isDashboardMissingStatus(status);
