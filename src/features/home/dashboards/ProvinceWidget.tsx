/*
 * Ranks the provinces by sale as bars, with a switch that changes the text beside them but not
 * their length.
 */
import { useState } from 'react';
import { arrayOf } from '@/core/http/replies';
import { BarList } from '@/design/figures/BarList';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { Card } from '@/design/layout/Card';
import { count, percent, shareOf } from './figures';
import { provinceRows } from './provinces';
import type { ExecutiveDashboardReply } from './records';

const MEASURES = [
  { value: 'share', label: 'سهم' },
  { value: 'amount', label: 'مبلغ (ریال)' },
] as const;
/**
 * Derived from the options, so a new option widens the state's type as well.
 */
type Measure = (typeof MEASURES)[number]['value'];

export function ProvinceWidget({ data }: { data: ExecutiveDashboardReply }) {
  const money = useMoneyFormat();
  const [measure, setMeasure] = useState<Measure>('share');
  const provinces = provinceRows(arrayOf(data.provinceMix));
  // Bars are measured against the largest share and not against 100, so shares of 40 and 20 fill
  // the whole bar and half of it. The 1 keeps the scale above zero when all shares are missing or
  // 0, and gives `Math.max` a finite result for an empty list.
  const scale = Math.max(1, ...provinces.map(({ sharePercent }) => sharePercent ?? 0));
  return (
    <Card testID="widget-provinces" title="فروش استان‌ها" isEmpty={provinces.length === 0}>
      <ChipGroup
        testID="province-mode"
        accessibilityLabel="نمایش بر اساس"
        options={MEASURES}
        value={measure}
        onChange={setMeasure}
      />
      <BarList
        items={provinces.map(({ key, label, saleAmount, sharePercent }) => ({
          key: key ?? label,
          label,
          percent: shareOf(sharePercent, scale),
          ...(measure === 'share'
            ? { valueText: percent(sharePercent) }
            : { valueText: money.display(saleAmount), valueFull: count(saleAmount) }),
        }))}
      />
    </Card>
  );
}
