/*
 * Orders and groups lists of past conversations without changing the array it is given. Sorting
 * picks one comparator for the chosen order and runs it over a copy. Grouping asks for the keys of
 * each session and collects the sessions as they come, so a group keeps the order of its input and
 * a caller sorts before it groups.
 */
import type { ListedSession, SessionGroup } from './records';

type Comparator = (a: ListedSession, b: ListedSession) => number;
export type SessionSort = 'newest' | 'oldest' | 'alphabetical' | 'lastUpdated' | 'mostMessages' | Comparator;

export type SessionGrouping =
  | 'none'
  | 'date'
  | 'folder'
  | 'tags'
  | 'assistant'
  | 'model'
  | 'workspace'
  | 'project'
  | 'type'
  | ((session: ListedSession) => string);

const DAY_MS = 86_400_000;
const { compare: compareTexts } = new Intl.Collator();

/** Sessions without a readable time are the oldest. */
function byTime(sessions: readonly ListedSession[], field: 'createdAt' | 'updatedAt'): Comparator {
  // Times are parsed once per session instead of at each comparison. The keys are the session
  // objects themselves, so the comparator works only for sessions of this very list.
  const times = new Map(
    sessions.map((session) => {
      const time = Date.parse(session[field] ?? '');
      return [session, Number.isNaN(time) ? Number.MIN_SAFE_INTEGER : time];
    }),
  );
  return (a, b) => times.get(a)! - times.get(b)!;
}

function comparatorOf(sessions: readonly ListedSession[], sortBy: SessionSort): Comparator {
  if (typeof sortBy === 'function') return sortBy;
  switch (sortBy) {
    case 'oldest':
      return byTime(sessions, 'createdAt');
    case 'newest':
    case 'lastUpdated': {
      const earliestFirst = byTime(sessions, sortBy === 'newest' ? 'createdAt' : 'updatedAt');
      // Swapping the arguments, rather than reversing the sorted list, leaves sessions of equal
      // time in their given order. Those without a time come last here.
      return (a, b) => earliestFirst(b, a);
    }
    case 'alphabetical':
      return (a, b) => compareTexts(a.title, b.title);
    case 'mostMessages':
      return (a, b) => (b.messageCount ?? 0) - (a.messageCount ?? 0);
    default:
      return () => 0;
  }
}

export const sortSessions = (sessions: readonly ListedSession[], sortBy: SessionSort): ListedSession[] =>
  [...sessions].sort(comparatorOf(sessions, sortBy));

/** The number of the local calendar day; a day of 23 or 25 hours counts as one. */
const dayNumber = (time: Date) => Date.UTC(time.getFullYear(), time.getMonth(), time.getDate()) / DAY_MS;

/**
 * Seen on 31 July 2024, 24 July is 7 days back and gives 'last7', 23 July gives 'last30', and 30
 * June, 31 days back, gives 'month:2024-06'.
 */
function dateKey(updatedAt: string | undefined, now: Date): string {
  const updated = new Date(updatedAt ?? '');
  if (Number.isNaN(updated.getTime())) return 'other';
  const days = dayNumber(now) - dayNumber(updated);
  if (days === 0) return 'today';
  if (days === 1) return 'yesterday';
  // A time in the future lands here too, as its count of days is negative.
  if (days <= 7) return 'last7';
  if (days <= 30) return 'last30';
  // The year matters only beyond 30 days: 20 December seen on 5 January is still 'last30'.
  const year = updated.getFullYear();
  if (year !== now.getFullYear()) return `year:${year}`;
  return `month:${year}-${String(updated.getMonth() + 1).padStart(2, '0')}`;
}

function keysOf(session: ListedSession, groupBy: SessionGrouping, now: Date): Iterable<string> {
  if (typeof groupBy === 'function') return [groupBy(session)];
  switch (groupBy) {
    case 'date':
      return [dateKey(session.updatedAt, now)];
    case 'folder':
      return [session.folderId ?? 'unfiled'];
    case 'tags':
      // The set keeps a session whose tag is listed twice from standing twice in one group.
      return session.tags?.length ? new Set(session.tags) : ['untagged'];
    case 'assistant':
      return [session.assistantId ?? 'unassigned'];
    case 'model':
      return [session.modelId ?? 'unspecified'];
    case 'workspace':
      return [session.workspaceId ?? 'unassigned'];
    case 'project':
      return [session.projectId ?? 'unassigned'];
    case 'type':
      return [session.type ?? 'other'];
    default:
      return ['other'];
  }
}

type Grouped = { sessions: readonly ListedSession[]; groupBy: SessionGrouping; now?: Date };

/** Groups in the order in which their keys first occur; a session with several tags stands in several. */
export function groupSessions({ sessions, groupBy, now = new Date() }: Grouped): SessionGroup[] {
  // An empty list gives no group at all, not an empty one.
  if (groupBy === 'none') return sessions.length ? [{ key: 'all', sessions: [...sessions] }] : [];
  const groups = new Map<string, SessionGroup>();
  for (const session of sessions) {
    for (const key of keysOf(session, groupBy, now)) {
      const group = groups.get(key);
      if (group) group.sessions.push(session);
      else groups.set(key, { key, sessions: [session] });
    }
  }
  return [...groups.values()];
}
