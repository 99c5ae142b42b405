/*
 * Keeps the state of an upload list as functions over a map from id to entry, none of which
 * changes the map it gets. A change of status goes through the table of moves, while a plain patch
 * bypasses it. Which entries start next is worked out from list order and free places.
 */
import type { Concurrency, FileEntry, FileEntryStatus } from './records';

/**
 * No status leads to itself, so a repeated move has no effect. A failed entry can't go straight
 * back to 'uploading'; it passes through 'retrying' or 'processing'.
 */
const MOVES: Readonly<Record<FileEntryStatus, readonly FileEntryStatus[]>> = {
  idle: ['queued', 'processing', 'failed'],
  processing: ['queued', 'failed', 'canceled'],
  queued: ['waiting', 'uploading', 'canceled'],
  waiting: ['uploading', 'canceled'],
  uploading: ['completed', 'failed', 'paused', 'canceled'],
  paused: ['uploading', 'canceled'],
  retrying: ['uploading', 'failed', 'canceled'],
  failed: ['retrying', 'processing', 'canceled'],
  completed: [],
  canceled: [],
};

export const canTransition = (from: FileEntryStatus, to: FileEntryStatus): boolean =>
  MOVES[from].includes(to);

/**
 * Tells apart ids made within one millisecond; the time part tells them from those of an earlier
 * run.
 */
let lastNumber = 0;
export function nextFileEntryId(): string {
  lastNumber += 1;
  return `file-${Date.now().toString(36)}-${lastNumber}`;
}

export const createFileEntry = (file: File, id: string): FileEntry => ({
  id,
  file,
  status: 'idle',
  progress: 0,
  uploadedBytes: 0,
  speed: null,
  retryCount: 0,
});

/** Entries by id, in list order. An operation that changes nothing gives back the very map that it got. */
export type FileEntryMap = ReadonlyMap<string, FileEntry>;
/**
 * The id is left out because it is also the key in the map.
 */
type EntryPatch = Partial<Omit<FileEntry, 'id'>>;

export const toFileEntryMap = (entries: readonly FileEntry[]): FileEntryMap =>
  new Map(entries.map((entry) => [entry.id, entry]));

export const fromFileEntryMap = (map: FileEntryMap): FileEntry[] => [...map.values()];

export function addEntries(map: FileEntryMap, entries: readonly FileEntry[]): FileEntryMap {
  if (!entries.length) return map;
  const next = new Map(map);
  // Setting a known id keeps its place, so a patched entry doesn't move in the list; new ones go
  // to the end.
  for (const entry of entries) next.set(entry.id, entry);
  return next;
}

/** Merges the patch whatever the status. */
export function patchEntry(map: FileEntryMap, id: string, patch: EntryPatch): FileEntryMap {
  const entry = map.get(id);
  return entry ? addEntries(map, [{ ...entry, ...patch }]) : map;
}

/** Moves the entry on, where its status allows that. */
export function transitionEntry(
  map: FileEntryMap,
  id: string,
  status: FileEntryStatus,
  patch: EntryPatch = {},
): FileEntryMap {
  const entry = map.get(id);
  // The status is spread last, so the patch can't override the one that was checked.
  return entry && canTransition(entry.status, status) ? patchEntry(map, id, { ...patch, status }) : map;
}

export function removeEntry(map: FileEntryMap, id: string): FileEntryMap {
  if (!map.has(id)) return map;
  const next = new Map(map);
  next.delete(id);
  return next;
}

export function clearEntryError(map: FileEntryMap, id: string): FileEntryMap {
  const entry = map.get(id);
  if (!entry?.error) return map;
  // Takes the member out altogether instead of setting it to undefined. The status stays as it is.
  const { error, ...rest } = entry;
  return addEntries(map, [rest]);
}

export function removeEntriesByStatus(map: FileEntryMap, statuses: readonly FileEntryStatus[]): FileEntryMap {
  const kept = fromFileEntryMap(map).filter(({ status }) => !statuses.includes(status));
  // Filtering can only drop entries, so an equal count means that nothing changed.
  return kept.length === map.size ? map : toFileEntryMap(kept);
}

export const DEFAULT_PARALLEL_LIMIT = 3;

export function resolveConcurrencyLimit(concurrency: Concurrency): number {
  if (concurrency === 'sequential') return 1;
  if (concurrency === 'parallel') return DEFAULT_PARALLEL_LIMIT;
  // 2.7 gives 2, and 0 or less gives 1, so the queue can't come to a standstill.
  return Math.max(Math.trunc(concurrency), 1);
}

/**
 * With 2 active and a limit of 3, one entry starts, the first in the list. The bound at 0 matters
 * when the limit has been lowered: with 5 active and a limit of 3, slice(0, -2) would take all but
 * the last two.
 */
export const selectNextToStart = (
  entries: readonly FileEntry[],
  activeCount: number,
  limit: number,
): FileEntry[] =>
  entries
    .filter(({ status }) => status === 'queued' || status === 'retrying')
    .slice(0, Math.max(limit - activeCount, 0));
