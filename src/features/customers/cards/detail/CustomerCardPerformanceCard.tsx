/*
 * Shows a customer's buying figures as a collapsible card, with the number of purchases visible
 * beside the title. Counts go through countOf and amounts through rialIn, which prefers the number
 * beside the server's text.
 */
import { View } from 'react-native';
import { Skeleton } from '@/design/feedback/Skeleton';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { FactRow } from '@/design/text/FactRow';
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
  // Null and undefined mean the same here. Without figures, a skeleton holds the place while the
  // details are loading, and afterwards the card is left out altogether. Figures that are there
  // are shown even if detailsPending is still true.
  if (!performance) return detailsPending ? <Skeleton height={180} /> : null;
  return (
    <CollapsibleCard
      testID="customer-card-performance"
      title="عملکرد مشتری"
      summary={<Summary value={countOf(performance.purchaseCount)} />}
    >
      <View>
        <FactRow label="آخرین خرید" value={textOf(performance.lastPurchaseDateStr)} />
        <FactRow label="تعداد خرید" value={countOf(performance.purchaseCount)} />
        <FactRow label="مجموع خرید" value={rialIn(performance, 'purchaseTotal')} />
        <FactRow label="میانگین هر خرید" value={rialIn(performance, 'purchaseAvg')} />
        <FactRow label="بیشترین مبلغ سفارش" value={rialIn(performance, 'maxOrderAmount')} />
        <FactRow label="تعداد برگشتی" value={countOf(performance.returnCount)} />
        <FactRow label="مبلغ برگشتی" value={rialIn(performance, 'returnTotal')} />
        <FactRow label="مجموع تخفیفات" value={rialIn(performance, 'discountTotal')} />
      </View>
    </CollapsibleCard>
  );
}
