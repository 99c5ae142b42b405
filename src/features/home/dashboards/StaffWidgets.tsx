import { RankedList } from '@/design/figures/RankedList';
import { StatTiles } from '@/design/figures/StatTiles';
import { Card } from '@/design/layout/Card';
import { count } from './figures';
import type { StaffActivity } from './records';

/** The work of everybody in the warehouse. */
export const StaffWidget = ({ staff }: { staff: readonly StaffActivity[] }) => (
  <Card testID="widget-staff" title="عملکرد کارکنان انبار" isEmpty={staff.length === 0}>
    <RankedList
      rows={staff.map((member) => ({
        key: member.userId,
        title: member.name ?? 'نامشخص',
        subtitle: [
          `جمع‌آوری ${count(member.collectingCount)}`,
          `ارسال ${count(member.sentCount)}`,
          `تحویل ${count(member.dispatchedCount)}`,
          `رسید ${count(member.receiptCount)}`,
        ].join(' · '),
        value: count(member.total),
        valueNote: 'جمع',
      }))}
    />
  </Card>
);

/** The user's own work. */
export const MyPerformanceWidget = ({ own }: { own: StaffActivity | undefined }) => (
  <Card
    testID="widget-my-performance"
    title="عملکرد من"
    isEmpty={!own}
    emptyMessage="در این بازه فعالیتی از شما ثبت نشده است"
  >
    <StatTiles
      tiles={[
        {
          key: 'collecting',
          label: 'جمع‌آوری',
          value: count(own?.collectingCount),
          unit: 'حواله',
          tone: 'info',
        },
        { key: 'sent', label: 'ارسال', value: count(own?.sentCount), unit: 'حواله', tone: 'success' },
        {
          key: 'dispatched',
          label: 'تحویل',
          value: count(own?.dispatchedCount),
          unit: 'حواله',
          tone: 'warning',
        },
        { key: 'receipt', label: 'رسید', value: count(own?.receiptCount), unit: 'رسید', tone: 'accent' },
        { key: 'total', label: 'جمع', value: count(own?.total), unit: 'عملیات', tone: 'neutral' },
      ]}
    />
  </Card>
);
