import { DonutChart } from '@/design/charts/DonutChart';
import type { DonutSlice } from '@/design/charts/slices';
import { Card } from '@/design/layout/Card';

type MixCardProps = {
  title: string;
  subtitle?: string;
  slices: readonly DonutSlice[];
  formatValue: (value: number) => string;
  /** Of the sum, which stands in the middle. */
  unit: string;
  testID: string;
};

/** The parts of a whole as a ring. */
export function MixCard({ slices, formatValue, unit, ...card }: MixCardProps) {
  const total = slices.reduce((sum, { value }) => sum + value, 0);
  return (
    <Card {...card} isEmpty={total === 0}>
      <DonutChart
        slices={slices}
        formatValue={formatValue}
        centerLabel={formatValue(total)}
        centerCaption={unit}
      />
    </Card>
  );
}
