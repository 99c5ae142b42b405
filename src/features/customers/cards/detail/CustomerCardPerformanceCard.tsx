import { View } from 'react-native';
import { Skeleton } from '@/design/feedback/Skeleton';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { InfoRow } from './InfoRow';
import type { CardPerformance } from './records';
import { countOf, rialIn, textOf } from './rules';
import { Summary } from './Summary';

type CustomerCardPerformanceCardProps = {
  performance: CardPerformance | null | undefined;
  detailsPending: boolean;
};

export function CustomerCardPerformanceCard({
  performance,
  detailsPending,
}: CustomerCardPerformanceCardProps) {
  if (!performance) return detailsPending ? <Skeleton height={180} /> : null;
  return (
    <CollapsibleCard
      testID="customer-card-performance"
      title="عملکرد مشتری"
      summary={<Summary value={countOf(performance.purchaseCount)} />}
    >
      <View>
        <InfoRow label="آخرین خرید" value={textOf(performance.lastPurchaseDateStr)} />
        <InfoRow label="تعداد خرید" value={countOf(performance.purchaseCount)} />
        <InfoRow label="مجموع خرید" value={rialIn(performance, 'purchaseTotal')} />
        <InfoRow label="میانگین هر خرید" value={rialIn(performance, 'purchaseAvg')} />
        <InfoRow label="بیشترین مبلغ سفارش" value={rialIn(performance, 'maxOrderAmount')} />
        <InfoRow label="تعداد برگشتی" value={countOf(performance.returnCount)} />
        <InfoRow label="مبلغ برگشتی" value={rialIn(performance, 'returnTotal')} />
        <InfoRow label="مجموع تخفیفات" value={rialIn(performance, 'discountTotal')} />
      </View>
    </CollapsibleCard>
  );
}
