/*
 * Finds the largest magnitude in a chart's series, picks from it one divisor for the whole axis,
 * and writes each tick as a quotient by that divisor in Persian digits.
 */
import { toPersianDigits } from '@/core/text/digits';
import type { ChartDataset } from './types';

const UNITS = [
  { divisor: 1_000_000_000_000, label: 'هزار میلیارد' },
  { divisor: 1_000_000_000, label: 'میلیارد' },
  { divisor: 1_000_000, label: 'میلیون' },
  { divisor: 1_000, label: 'هزار' },
] as const;

type AxisScale = { divisor: number; label?: string };

/** The unit in which the largest value is short enough for an axis. */
export function axisScale({ series }: Pick<ChartDataset, 'series'>): AxisScale {
  let largest = 0;
  for (const { values } of series) {
    for (const value of values) largest = Math.max(largest, Math.abs(value ?? 0));
  }
  // `UNITS` runs from large to small, so the first divisor that fits is the largest: 2_500_000
  // gives 1_000_000. Below 1_000 there is no label.
  return UNITS.find(({ divisor }) => divisor <= largest) ?? { divisor: 1 };
}

export function scaledTick(value: number, divisor: number): string {
  const quotient = value / divisor;
  // 9.96 becomes "10.0" and then "10"; 12.34 becomes "12".
  const text = Number.isInteger(quotient)
    ? String(quotient)
    : quotient.toFixed(Math.abs(quotient) < 10 ? 1 : 0).replace(/\.0$/, '');
  return toPersianDigits(text.replace('.', '٫'));
}
