import { together } from '@/core/together';
import { useGroupItems, useRounds } from '../../requisitions/queries';
import type { RequisitionHeader } from '../../requisitions/records';
import { useCollecting } from '../picking/useCollecting';
import { gatheredByMember, lineAsPickItem, mergeCollectionLines, partsOf } from './rules';
import { useGroupWrites } from './useGroupWrites';

type Group = {
  members: readonly RequisitionHeader[];
  /** Of the ticks. */
  storageKey: string;
  /** Keeps the members on screen while they leave the list; null lets them go. */
  hold: (members: readonly RequisitionHeader[] | null) => void;
  onConfirmed: () => void;
};

/** The requisitions of a group: their lines merged, how far they are gathered, and what can be done with them. */
export function useGroupPicking({ members, storageKey, hold, onConfirmed }: Group) {
  const queries = useGroupItems(members);
  const isRead = queries.every(({ data }) => data);
  const reading = together(queries, isRead || undefined);
  const lines = mergeCollectionLines(
    members.map((requisition, index) => ({ requisition, items: queries[index]?.data ?? [] })),
  );
  const rounds = useRounds(members);
  const collecting = useCollecting({
    requisitions: members,
    lines: isRead
      ? lines.map((line) => ({ ...lineAsPickItem(line), parts: partsOf(line, members, rounds) }))
      : undefined,
    storageKey,
    queue: storageKey,
  });
  const writes = useGroupWrites({
    members,
    gathered: () => gatheredByMember(members, lines, collecting.picking.gathered()),
    hold,
    onConfirmed,
  });
  return {
    ...collecting,
    members,
    lines,
    isRead,
    query: { ...reading, isPending: !isRead, isFetching: reading.isRefetching },
    /** Names the writes of the quantities. */
    queue: storageKey,
    writes,
    isBusy:
      writes.isConfirming ||
      writes.isSaving ||
      writes.isDissolving ||
      collecting.isRestoring ||
      collecting.isWaiting,
  };
}

export type GroupPickingState = ReturnType<typeof useGroupPicking>;
