/*
 * Draws sales over time as two lines: net sales and profit, or the team's sales and the user's own
 * once the latter are passed in. The labels and the empty state come from the main series alone.
 */
import { arrayOf } from '@/core/http/replies';
import { LineChart } from '@/design/charts/LineChart';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { Card } from '@/design/layout/Card';
import type { SalesDashboardReply, TrendPoint } from '../records';

type Series = SalesDashboardReply['series'];
type SalesTrendWidgetProps = {
  series: Series;
  /** The user's own sales, drawn beside those of the team. */
  mine?: Series;
  title?: string;
};

/**
 * The two lines of a team are matched by position, not by label, so both series must cover the
 * same periods in the same order. An empty array for the user's own sales still selects the team
 * view.
 */
export function SalesTrendWidget({ series, mine, title = 'روند فروش' }: SalesTrendWidgetProps) {
  const money = useMoneyFormat();
  const points = arrayOf<TrendPoint>(series);
  // A missing amount stays null and is not turned into a sale of zero.
  const salesOf = (some: readonly TrendPoint[]) => some.map(({ saleAmount }) => saleAmount ?? null);
  return (
    <Card
      testID="widget-sales-trend"
      title={title}
      subtitle="مبالغ بدون مالیات و منهای برگشتی (ریال)"
      isEmpty={!points.some(({ saleAmount, profitAmount }) => saleAmount || profitAmount)}
    >
      <LineChart
        labels={points.map(({ periodLabel }) => periodLabel)}
        formatValue={money.display}
        series={
          mine
            ? [
                { id: 'team', name: 'فروش تیم', values: salesOf(points) },
                { id: 'mine', name: 'فروش من', values: salesOf(arrayOf(mine)) },
              ]
            : [
                { id: 'sale', name: 'فروش خالص', values: salesOf(points) },
                { id: 'profit', name: 'سود', values: points.map(({ profitAmount }) => profitAmount ?? null) },
              ]
        }
      />
    </Card>
  );
}
