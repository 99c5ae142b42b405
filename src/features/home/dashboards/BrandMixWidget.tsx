/*
 * Lists the brands of the sales reply as bars, each with its amount and its share of the sales.
 */
import { arrayOf } from '@/core/http/replies';
import { BarList } from '@/design/figures/BarList';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { Card } from '@/design/layout/Card';
import { count, percent } from './figures';
import type { SaleShareRow, SalesDashboardReply } from './records';

/**
 * The bar's length is the share itself, not scaled to the largest brand. A missing share gives a
 * bar of 0, and the label stands in for a missing key, so labels must then be unique.
 */
export function BrandMixWidget({ rows }: { rows: SalesDashboardReply['brandMix'] }) {
  const money = useMoneyFormat();
  const brands = arrayOf<SaleShareRow>(rows);
  return (
    <Card
      testID="widget-brands"
      title="فروش به تفکیک برند"
      subtitle="پنج برند برتر؛ پورسانت برندی تعریف نشده است"
      isEmpty={brands.length === 0}
    >
      <BarList
        items={brands.map(({ key, label, saleAmount, sharePercent }) => ({
          key: key ?? label,
          label,
          valueText: money.display(saleAmount),
          valueFull: count(saleAmount),
          percentText: percent(sharePercent),
          percent: sharePercent ?? 0,
        }))}
      />
    </Card>
  );
}
