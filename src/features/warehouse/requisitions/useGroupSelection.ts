import { useState } from 'react';
import { showToast } from '@/design/feedback/toast';
import { EMPTY_SELECTION, isOutsideGroup, type KeyOf, keepExisting, toggleInGroup } from './groups';
import type { RequisitionHeader } from './records';

type GroupSelection = {
  /** All that can be chosen from. */
  rows: readonly RequisitionHeader[];
  keyOf: KeyOf;
  isSelecting: boolean;
  /** Told of a row that doesn't go with the chosen ones. */
  otherGroup: string;
};

/** The rows that are being chosen. All belong to the group of the first. */
export function useGroupSelection({ rows, keyOf, isSelecting, otherGroup }: GroupSelection) {
  const [chosen, setChosen] = useState(EMPTY_SELECTION);
  // Each choice begins anew, however the last one ended.
  if (!isSelecting && chosen !== EMPTY_SELECTION) setChosen(EMPTY_SELECTION);
  const selection = keepExisting(
    chosen,
    rows.map((row) => row.requisitionHeaderId),
  );
  return {
    ids: selection.ids,
    isChosen: (row: RequisitionHeader) => selection.ids.includes(row.requisitionHeaderId),
    isOutside: (row: RequisitionHeader) => isOutsideGroup(selection, keyOf(row)),
    toggle(row: RequisitionHeader) {
      const next = toggleInGroup(selection, row.requisitionHeaderId, keyOf(row));
      if (next.rejected) showToast(otherGroup, 'warning');
      else setChosen(next.selection);
    },
  };
}
