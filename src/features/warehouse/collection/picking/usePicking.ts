import { useState } from 'react';
import { allPicked, filterPickItems, type PickLine, type PickMode, pickProgress } from './rules';
import { useTicks } from './ticks';

const NO_LINES: PickLine[] = [];

type Picking = {
  /** Where the ticks are kept. */
  storageKey: string;
  /** Once they are known. */
  lines: readonly PickLine[] | undefined;
  mode: PickMode;
};

/** What a picking screen knows of its lines: the ticks, the search, and how far the work is. */
export function usePicking({ storageKey, lines: known, mode }: Picking) {
  const { ticked, toggle } = useTicks(storageKey, known);
  const [search, setSearch] = useState('');
  const [pendingOnly, setPendingOnly] = useState(false);
  const lines = known ?? NO_LINES;
  const progress = pickProgress(lines, ticked, mode);
  return {
    ticked,
    toggle,
    search,
    setSearch,
    pendingOnly,
    setPendingOnly,
    progress,
    remaining: progress.itemsTotal - progress.itemsDone,
    isComplete: allPicked(lines, ticked),
    shownIds: new Set(
      filterPickItems(lines, search, pendingOnly, ticked).map((line) => line.requisitionDetailId),
    ),
  };
}

export type PickingState = ReturnType<typeof usePicking>;
