import { useState } from 'react';
import { allPicked, filterPickItems, type PickMode, pickProgress } from './rules';
import { type PickedLine, useTicks } from './ticks';

const NO_LINES: PickedLine[] = [];

type Picking = {
  /** Where the ticks are kept. */
  storageKey: string;
  /** Once they are known. */
  lines: readonly PickedLine[] | undefined;
  mode: PickMode;
};

/** What a picking screen knows of its lines: the ticks, the search, and how far the work is. */
export function usePicking({ storageKey, lines: known, mode }: Picking) {
  const ticks = useTicks(storageKey, known);
  const { ticked } = ticks;
  const [search, setSearch] = useState('');
  const [pendingOnly, setPendingOnly] = useState(false);
  const lines = known ?? NO_LINES;
  const progress = pickProgress(lines, ticked, mode);
  return {
    ...ticks,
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
