/*
 * Shows the total and the overdue receivables as two tiles, each with its number of parties as a
 * note. Both tiles stay when the summary is missing; their figures are then passed on as undefined
 * for the formatters to write.
 */
import { StatTiles } from '@/design/figures/StatTiles';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { Card } from '@/design/layout/Card';
import { count } from '../figures';
import type { ReceivableSummary } from '../records';

type ReceivableWidgetProps = { receivable: ReceivableSummary | null | undefined; title?: string };

export function ReceivableWidget({ receivable, title = 'مطالبات باز' }: ReceivableWidgetProps) {
  const money = useMoneyFormat();
  // Shared by both tiles, so that their notes are worded alike.
  const parties = (number: number | null | undefined) => `${count(number)} طرف حساب`;
  return (
    <Card testID="widget-receivable" title={title} subtitle="مستقل از بازه انتخابی" live>
      <StatTiles
        tiles={[
          {
            key: 'total',
            label: 'جمع مطالبات',
            tone: 'info',
            note: parties(receivable?.partyCount),
            ...money.kpi(receivable?.totalAmount),
          },
          {
            key: 'overdue',
            label: 'معوق',
            tone: 'danger',
            note: parties(receivable?.overdueCount),
            ...money.kpi(receivable?.overdueAmount),
          },
        ]}
      />
    </Card>
  );
}
