/*
 * Cuts the provinces down to at most six rows, the sixth holding the sums of all the rest.
 */
import type { SaleShareRow } from './records';

const MOST_ROWS = 5;

/** The provinces that sell most, and all others as one. */
export function provinceRows(provinces: readonly SaleShareRow[]): SaleShareRow[] {
  // Sorting works in place, so it is done on a copy; a province without an amount ranks as zero.
  const sorted = [...provinces].sort((a, b) => (b.saleAmount ?? 0) - (a.saleAmount ?? 0));
  const others = sorted.slice(MOST_ROWS);
  if (others.length === 0) return sorted;
  const sumOf = (field: 'saleAmount' | 'sharePercent') =>
    others.reduce((sum, province) => sum + (province[field] ?? 0), 0);
  return [
    ...sorted.slice(0, MOST_ROWS),
    {
      key: '__other',
      label: 'سایر استان‌ها',
      saleAmount: sumOf('saleAmount'),
      sharePercent: sumOf('sharePercent'),
    },
  ];
}
