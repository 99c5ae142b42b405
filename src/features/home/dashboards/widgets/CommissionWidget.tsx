/*
 * Shows a commission as a row of tiles in a card. The tiles are built apart from the component, as
 * a pure function of the summary and the money format, so they can be had without rendering. Four
 * of them are there for any summary, and up to three more follow, depending on which forecast
 * fields came. The card adds a caption under the tiles when a finished forecast exists, and then
 * whatever children it was given.
 */
import type { PropsWithChildren } from 'react';
import { AppText } from '@/design/AppText';
import { type StatTile, StatTiles } from '@/design/figures/StatTiles';
import { type MoneyFormat, useMoneyFormat } from '@/design/format/amountDisplay';
import { Card } from '@/design/layout/Card';
import { count } from '../figures';
import type { CommissionSummary } from '../records';
import { projectionNote } from './TargetWidgets';

export const FORECAST_LABEL = 'پیش‌بینی — تا پایان دوره تغییر می‌کند';

export function commissionTiles(commission: CommissionSummary, money: MoneyFormat): StatTile[] {
  const { forecastPending, forecastAmount, forecastPeriodStr, forecastConditionalAmount } = commission;
  const { forecastProjectedAmount, forecastProjectedMinReached } = commission;
  const tiles: StatTile[] = [
    { key: 'approved', label: 'پورسانت قطعی', tone: 'success', ...money.kpi(commission.approvedAmount) },
    { key: 'pending', label: 'در انتظار تسویه', tone: 'warning', ...money.kpi(commission.pendingAmount) },
    { key: 'net', label: 'فروش مشمول', tone: 'info', ...money.kpi(commission.netSales) },
    {
      key: 'collected',
      label: 'وصول‌شده',
      tone: 'accent',
      note: `${count(commission.planCount)} برنامه`,
      ...money.kpi(commission.collected),
    },
  ];
  const forecast = { key: 'forecast', label: 'پیش‌بینیِ این دوره', tone: 'info' } as const;
  // A pending forecast wins over an amount that came with it: the tile then says that it is being
  // calculated. With neither, there is no forecast tile.
  if (forecastPending) {
    tiles.push({ ...forecast, value: 'در حال محاسبه…', note: FORECAST_LABEL });
  } else if (forecastAmount != null) {
    tiles.push({ ...forecast, note: forecastPeriodStr || FORECAST_LABEL, ...money.kpi(forecastAmount) });
  }
  // Shown only where it tells something new: a forecast of 0 with a conditional 500 adds this
  // tile, 500 and 500 does not.
  if (forecastConditionalAmount != null && forecastConditionalAmount !== forecastAmount) {
    tiles.push({
      key: 'conditional',
      label: 'در صورت رسیدن به حداقل',
      tone: 'accent',
      note: FORECAST_LABEL,
      ...money.kpi(forecastConditionalAmount),
    });
  }
  // The check is for null, so a projection of zero still gets its tile. Its note falls back to the
  // general label while it is unknown whether the minimum will be reached.
  if (forecastProjectedAmount != null) {
    tiles.push({
      key: 'projected',
      label: 'پیش‌بینی پایان ماه',
      tone: 'info',
      note:
        forecastProjectedMinReached == null ? FORECAST_LABEL : projectionNote(forecastProjectedMinReached),
      ...money.kpi(forecastProjectedAmount),
    });
  }
  return tiles;
}

type CommissionWidgetProps = PropsWithChildren<{
  commission: CommissionSummary | null | undefined;
  title?: string;
  subtitle?: string;
}>;

export function CommissionWidget({
  commission,
  title = 'پورسانت فروش',
  subtitle = 'از برنامه‌های بسته‌شده (قفل‌شده)',
  children,
}: CommissionWidgetProps) {
  const money = useMoneyFormat();
  const { forecastAmount, forecastPending, forecastPeriodStr } = commission ?? {};
  return (
    <Card testID="widget-commission" title={title} subtitle={subtitle}>
      <StatTiles tiles={commissionTiles(commission ?? {}, money)} />
      {forecastAmount != null && !forecastPending && (
        <AppText variant="caption" tone="muted">
          {`${FORECAST_LABEL}${forecastPeriodStr ? ` · ${forecastPeriodStr}` : ''}. با قطعی و در انتظار جمع نمی‌شود.`}
        </AppText>
      )}
      {children}
    </Card>
  );
}
