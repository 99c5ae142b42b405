/*
 * Reads the items of each member, merges them into lines, lets the ticks run over those lines and
 * hands the ticked quantities to the writes. The result is one state for the whole group, busy
 * while any part of it is.
 */
import { together } from '@/core/together';
import { useGroupItems, useRounds } from '../../requisitions/queries';
import { useCollecting } from '../picking/useCollecting';
import { gatheredByMember, lineAsPickItem, mergeCollectionLines, partsOf } from './rules';
import { useGroupWrites } from './useGroupWrites';

/**
 * What the writes take, except gathered, which the hook supplies itself.
 */
type Group = Omit<Parameters<typeof useGroupWrites>[0], 'gathered'> & {
  /** Of the ticks. */
  storageKey: string;
};

/** The requisitions of a group: their lines merged, how far they are gathered, and what can be done with them. */
export function useGroupPicking({ storageKey, ...group }: Group) {
  const { members } = group;
  const queries = useGroupItems(members);
  const isRead = queries.every(({ data }) => data);
  const reading = together(queries, isRead || undefined);
  // Queries and members are paired by index. One that isn't read yet counts as empty, so the lines
  // may be partial until isRead.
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
  });
  const writes = useGroupWrites({
    ...group,
    // A function, so that the ticks are collected when a confirmation starts, not at each render.
    gathered: () => gatheredByMember(members, lines, collecting.picking.gathered()),
  });
  return {
    ...collecting,
    members,
    lines,
    isRead,
    query: { ...reading, isPending: !isRead, isFetching: reading.isRefetching },
    writes,
    isBusy: collecting.isBusy || writes.isConfirming || writes.isSaving || writes.isDissolving,
  };
}

export type GroupPickingState = ReturnType<typeof useGroupPicking>;
