/*
 * Draws the sales by kind as a ring, by turning the rows into slices for the mix card.
 */
import { arrayOf } from '@/core/http/replies';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import type { SaleShareRow } from '../records';
import { MixCard } from './MixCard';

type SaleTypeMixWidgetProps = { rows: readonly SaleShareRow[] | null | undefined; title?: string };

export function SaleTypeMixWidget({ rows, title = 'ترکیب نوع فروش' }: SaleTypeMixWidgetProps) {
  const money = useMoneyFormat();
  // Net sales can be negative, and a ring has no room for that: 800 and -200 become 800 and 0,
  // with 800 as the sum.
  const slices = arrayOf<SaleShareRow>(rows).map(({ key, label, saleAmount }) => ({
    key: key ?? label,
    label,
    value: Math.max(0, saleAmount ?? 0),
  }));
  return (
    <MixCard
      testID="widget-sale-type-mix"
      title={title}
      subtitle="سهم نقدی و اعتباری از فروش خالص"
      slices={slices}
      formatValue={money.display}
      unit="ریال"
    />
  );
}
