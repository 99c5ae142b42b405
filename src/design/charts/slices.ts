export type DonutSlice = { key: string; label: string; value: number };

const MOST_SLICES = 5;
const OTHER = { key: '__other', label: 'سایر' } as const;

/** The largest parts of a whole, with the small ones gathered into a last one. */
export function prepareSlices(slices: readonly DonutSlice[]): DonutSlice[] {
  const sorted = slices.filter(({ value }) => value > 0).sort((a, b) => b.value - a.value);
  if (sorted.length <= MOST_SLICES) return sorted;
  const rest = sorted.slice(MOST_SLICES - 1);
  return [
    ...sorted.slice(0, MOST_SLICES - 1),
    { ...OTHER, value: rest.reduce((sum, { value }) => sum + value, 0) },
  ];
}
