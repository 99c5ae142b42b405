/*
 * Compares the sales regions as bars of how far each has reached its target, with the share and
 * the minimum told in the text beside them.
 */
import { arrayOf } from '@/core/http/replies';
import { BarList } from '@/design/figures/BarList';
import { type MoneyFormat, useMoneyFormat } from '@/design/format/amountDisplay';
import { Card } from '@/design/layout/Card';
import { count, percent } from './figures';
import type { SalesDashboardReply, SalesRegion } from './records';

/**
 * A region with a target tells its achievement; one whose target is missing or 0 tells its share
 * instead. The minimum is added unless it is null or undefined, so a minimum of 0 is still written
 * out.
 */
function sideText(region: SalesRegion, money: MoneyFormat): string {
  const { targetAmount, achievementPercent, sharePercent, minAmount, minReached } = region;
  const main = targetAmount ? `تحقق ${percent(achievementPercent)}` : percent(sharePercent);
  if (minAmount == null) return main;
  return `${main} · حداقل ${money.display(minAmount)} · ${minReached ? 'رسید' : 'نرسید'}`;
}

/**
 * A null percentage marks a region without a target and brings up the `emptyBarText`; a target
 * with no achievement yet gives 0, which is an ordinary empty bar.
 */
export function RegionsWidget({ regions }: { regions: SalesDashboardReply['regions'] }) {
  const money = useMoneyFormat();
  const rows = arrayOf<SalesRegion>(regions);
  return (
    <Card
      testID="widget-regions"
      title="عملکرد مناطق"
      subtitle="فروش و تحقق هدف برنامه جاری هر ناحیه"
      isEmpty={rows.length === 0}
    >
      <BarList
        emptyBarText="بی‌هدف"
        items={rows.map((region) => ({
          key: region.saleGroupId ?? region.name,
          label: region.name,
          valueText: money.display(region.saleAmount),
          valueFull: count(region.saleAmount),
          percentText: sideText(region, money),
          percent: region.targetAmount ? (region.achievementPercent ?? 0) : null,
        }))}
      />
    </Card>
  );
}
