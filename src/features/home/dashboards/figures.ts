import { formatCode, formatMoney } from '@/design/format/money';
import { percentText } from '@/design/format/texts';
import type { Tone } from '@/design/theme';
import type { CommissionSummary, SalesKpi } from './records';

type Figure = number | null | undefined;

// Dashboards write their figures by these names. Amounts go through `useMoneyFormat`.
export const count = formatMoney;
export const percent = percentText;
/** Codes, ranks and dates, as they came. */
export const digits = formatCode;

type ChangeView = { text: string; tone: Tone; direction: 'up' | 'down' | 'flat' | 'new' };
/** A change of a percentage is told in points. */
type ChangeMode = 'percent' | 'points';

const isFigure = (value: Figure): value is number => typeof value === 'number' && Number.isFinite(value);

/** How a figure moved since the period before; nothing where there was none. */
export function changeView(
  change: Figure,
  hasPrevious: boolean,
  mode: ChangeMode = 'percent',
): ChangeView | undefined {
  if (!hasPrevious) return undefined;
  if (!isFigure(change)) return { text: 'جدید', tone: 'accent', direction: 'new' };
  if (change === 0) return { text: 'بدون تغییر', tone: 'neutral', direction: 'flat' };
  const size = percentText(Math.abs(change));
  const amount = mode === 'points' ? `${size.slice(0, -1)} واحد درصد` : size;
  return change > 0
    ? { text: `▲ ${amount} افزایش`, tone: 'success', direction: 'up' }
    : { text: `▼ ${amount} کاهش`, tone: 'danger', direction: 'down' };
}

export const kpiChange = (kpi: SalesKpi | null | undefined, change: Figure, mode?: ChangeMode) =>
  changeView(change, kpi?.previous != null, mode);

/** How much of the sales has been paid, in percent with one decimal. */
export const collectionRate = (collected: Figure, sales: Figure): number | null =>
  sales ? Math.round(((collected ?? 0) / sales) * 1000) / 10 : null;

export const shareOf = (part: Figure, total: Figure): number =>
  isFigure(total) && total > 0 ? ((part ?? 0) / total) * 100 : 0;

/** Missing as soon as one of its two parts is. */
export const commissionTotal = (commission: CommissionSummary | null | undefined): number | null =>
  commission?.approvedAmount == null || commission.pendingAmount == null
    ? null
    : commission.approvedAmount + commission.pendingAmount;

export const HIGH_RISK_DAYS = 60;

export function debtorRisk(overdueDays: Figure): { label: string; tone: Tone } {
  const days = overdueDays ?? 0;
  if (days > HIGH_RISK_DAYS) return { label: 'بالا', tone: 'danger' };
  return days >= 1 ? { label: 'متوسط', tone: 'warning' } : { label: 'پایین', tone: 'success' };
}

/** Sales without a known seller come under this one. */
const NOBODY = '00000000-0000-0000-0000-000000000000';

export const sellerName = (name: string | null | undefined, ownerUserInfoId: string) =>
  name && ownerUserInfoId !== NOBODY ? name : 'نامشخص';
