import { DonutChart } from '@/design/charts/DonutChart';
import type { DonutSlice } from '@/design/charts/slices';
import { Card } from '@/design/layout/Card';

type MixCardProps = {
  title: string;
  subtitle?: string;
  slices: readonly DonutSlice[];
  formatValue: (value: number) => string;
  /** What the parts add up to; shown in the middle with its unit. */
  total: number;
  unit: string;
  isEmpty: boolean;
  testID: string;
};

/** The parts of a whole as a ring. */
export const MixCard = ({ slices, formatValue, total, unit, ...card }: MixCardProps) => (
  <Card {...card}>
    <DonutChart
      slices={slices}
      formatValue={formatValue}
      centerLabel={formatValue(total)}
      centerCaption={unit}
    />
  </Card>
);
