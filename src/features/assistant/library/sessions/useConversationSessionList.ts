/*
 * Holds the choices made for a list of past conversations and derives from them the sessions to
 * show, both flat and in groups. Each choice goes through useControllableState, with the owner's
 * value, a default and a callback. The lists are worked out by a plain function, again only when
 * one of its inputs changes. Favorite ids are merely kept and handed back; they affect neither
 * filter nor order.
 */
import { useMemo, useState } from 'react';
import { useControllableState } from '../../conversation/useControllableState';
import { applySessionFilter } from './filter';
import { groupSessions, type SessionGrouping, type SessionSort, sortSessions } from './order';
import type { ListedSession, SessionCollection, SessionFilter, SessionGroup } from './records';

type SessionListOptions = {
  sessions: readonly ListedSession[];
  collections?: readonly SessionCollection[];
  /**
   * Compared by identity, so a Date made anew in each render would rebuild the lists each time.
   * Without it, the time is taken whenever the lists are built.
   */
  now?: Date;
  groupBy?: SessionGrouping;
  defaultGroupBy?: SessionGrouping;
  onGroupByChange?: (groupBy: SessionGrouping) => void;
  filter?: SessionFilter;
  defaultFilter?: SessionFilter;
  onFilterChange?: (filter: SessionFilter) => void;
  sortBy?: SessionSort;
  defaultSortBy?: SessionSort;
  onSortByChange?: (sortBy: SessionSort) => void;
  favoriteSessionIds?: readonly string[];
  defaultFavoriteSessionIds?: readonly string[];
  onFavoriteSessionIdsChange?: (ids: readonly string[]) => void;
  pinnedSessionIds?: readonly string[];
  defaultPinnedSessionIds?: readonly string[];
  onPinnedSessionIdsChange?: (ids: readonly string[]) => void;
};

type ListedBy = {
  sessions: readonly ListedSession[];
  collections: readonly SessionCollection[] | undefined;
  filter: SessionFilter;
  sortBy: SessionSort;
  groupBy: SessionGrouping;
  pinnedIds: readonly string[];
  now: Date | undefined;
};

/**
 * Shared constants, so that an absent default is the same object in each render.
 */
const NO_IDS: readonly string[] = [];
const EVERY_SESSION: SessionFilter = {};

/**
 * Gives an updater, so several toggles in a row build on each other. New ids go to the end: ['c']
 * toggled with 'b' is ['c', 'b'], and toggled again with 'c' it is ['b'].
 */
const toggled = (id: string) => (ids: readonly string[]) =>
  ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id];

function listSessions({ sessions, collections, filter, sortBy, groupBy, pinnedIds, now }: ListedBy) {
  // The filter comes before the pins, so a pinned session that doesn't pass it isn't shown.
  const sorted = sortSessions(applySessionFilter(sessions, filter, collections), sortBy);
  const byId = new Map(sorted.map((session) => [session.id, session]));
  // The set also drops repeated ids while keeping their first place, which the next step relies on
  // for the pin order.
  const isPinned = new Set(pinnedIds);
  // An id without a session in the filtered list gives [] and so disappears.
  const pinned = [...isPinned].flatMap((id) => byId.get(id) ?? []);
  const rest = sorted.filter(({ id }) => !isPinned.has(id));
  const groupedSessions: SessionGroup[] = groupSessions({ sessions: rest, groupBy, now });
  // Groups were made from the rest only, so a pinned session doesn't occur twice. The array is
  // fresh from groupSessions and may be changed here.
  if (pinned.length) groupedSessions.unshift({ key: 'pinned', sessions: pinned });
  return { visibleSessions: [...pinned, ...rest], groupedSessions };
}

/** Past conversations, filtered, sorted and grouped, the pinned ones first. */
export function useConversationSessionList(options: SessionListOptions) {
  const { sessions, collections, now } = options;
  const [groupBy, setGroupBy] = useControllableState<SessionGrouping>({
    value: options.groupBy,
    defaultValue: options.defaultGroupBy ?? 'none',
    onChange: options.onGroupByChange,
    warnOnSwitchKey: 'conversation-session-list-groupby-controlled-switch',
  });
  const [filter, setFilter] = useControllableState({
    value: options.filter,
    defaultValue: options.defaultFilter ?? EVERY_SESSION,
    onChange: options.onFilterChange,
    warnOnSwitchKey: 'conversation-session-list-filter-controlled-switch',
  });
  const [sortBy, setSortBy] = useControllableState<SessionSort>({
    value: options.sortBy,
    defaultValue: options.defaultSortBy ?? 'lastUpdated',
    onChange: options.onSortByChange,
    warnOnSwitchKey: 'conversation-session-list-sortby-controlled-switch',
  });
  const [favoriteSessionIds, setFavoriteIds] = useControllableState({
    value: options.favoriteSessionIds,
    defaultValue: options.defaultFavoriteSessionIds ?? NO_IDS,
    onChange: options.onFavoriteSessionIdsChange,
    warnOnSwitchKey: 'conversation-session-list-favorites-controlled-switch',
  });
  const [pinnedSessionIds, setPinnedIds] = useControllableState({
    value: options.pinnedSessionIds,
    defaultValue: options.defaultPinnedSessionIds ?? NO_IDS,
    onChange: options.onPinnedSessionIdsChange,
    warnOnSwitchKey: 'conversation-session-list-pinned-controlled-switch',
  });

  // Made in the first render and kept, so the operations keep their identity. They hold the
  // setters of that render, which must therefore go on working in later ones.
  const [operations] = useState(() => ({
    // A sort or a grouping can itself be a function, which the setter would call.
    setGroupBy: (next: SessionGrouping) => setGroupBy(() => next),
    setSortBy: (next: SessionSort) => setSortBy(() => next),
    // A filter is a plain object, so it needs no wrapping.
    setFilter: (next: SessionFilter) => setFilter(next),
    toggleFavorite: (sessionId: string) => setFavoriteIds(toggled(sessionId)),
    togglePinned: (sessionId: string) => setPinnedIds(toggled(sessionId)),
  }));

  // The lists may be long, and whoever shows them compares by identity.
  const lists = useMemo(
    () => listSessions({ sessions, collections, filter, sortBy, groupBy, pinnedIds: pinnedSessionIds, now }),
    [sessions, collections, filter, sortBy, groupBy, pinnedSessionIds, now],
  );

  // This record is new in each render; memoize on its members, not on the whole.
  return { groupBy, filter, sortBy, favoriteSessionIds, pinnedSessionIds, ...operations, ...lists };
}
