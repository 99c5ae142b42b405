/*
 * Checks the session list from its parts up to the hooks. Filtering, sorting and grouping run as
 * plain functions over three shared sessions; the list hook then combines them, filters are turned
 * into expressions and back, and saved filters go through a store in memory. Results are shortened
 * to strings of ids such as 'bac', so that one expectation shows both which sessions are there and
 * in which order.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { createFilterCondition, createFilterExpression, createFilterGroup } from '../core/filterExpression';
import { applySessionFilter } from './filter';
import {
  ConversationNonFlatFilterExpressionError,
  filterExpressionToSessionFilter,
  sessionFilterToFilterExpression,
} from './filterConversion';
import { createInMemoryFilterPresetProvider, useFilterPresets } from './filterPresets';
import { groupSessions, type SessionSort, sortSessions } from './order';
import type { ListedSession, SessionFilter } from './records';
import { useConversationSessionList } from './useConversationSessionList';

const idsOf = (sessions: readonly ListedSession[]) => sessions.map(({ id }) => id).join('');
const groupsOf = (groups: { key: string; sessions: ListedSession[] }[]) =>
  groups.map(({ key, sessions }) => `${key}: ${idsOf(sessions)}`);

/**
 * The gaps are deliberate test data: 'c' has no times, and 'b' has neither tags nor a message
 * count. The titles sort as alef, be, pe, which puts 'b' first.
 */
const sessions: ListedSession[] = [
  {
    id: 'a',
    title: 'ب',
    createdAt: '2024-01-01',
    updatedAt: '2024-05-01',
    tags: ['x', 'y'],
    messageCount: 2,
  },
  { id: 'b', title: 'الف', createdAt: '2024-02-01', updatedAt: '2024-04-01', favorite: true, folderId: 'f' },
  { id: 'c', title: 'پ', tags: ['y'], messageCount: 5 },
];
/**
 * 'listed' names 'c' before 'a', yet the filter gives 'ac': a collection selects but doesn't
 * order. 'matched' has both a function and ids, and the function wins.
 */
const collections = [
  { id: 'listed', sessionIds: ['c', 'a'] },
  { id: 'matched', match: ({ id }: ListedSession) => id === 'b', sessionIds: ['a'] },
];

// An empty list of tags filters nothing, an absent flag matches `false`, and an unknown collection
// lets no session pass. In the last case the lower bound equals the time of 'a', which still
// passes, and the empty upper bound doesn't count.
test.each<[SessionFilter, string]>([
  [{}, 'abc'],
  [{ tags: [] }, 'abc'],
  [{ tags: ['y', 'x'] }, 'a'],
  [{ favorite: false }, 'ac'],
  [{ folderId: 'f', favorite: true }, 'b'],
  [{ collectionId: 'listed' }, 'ac'],
  [{ collectionId: 'matched' }, 'b'],
  [{ collectionId: 'absent' }, ''],
  [{ dateRange: { from: '2024-05-01', to: '' }, predicate: ({ id }) => id !== 'c' }, 'a'],
])('the filter %j lets %s pass', (filter, expected) => {
  expect(idsOf(applySessionFilter(sessions, filter, collections))).toBe(expected);
});

// Without times, 'c' is last under 'newest' and first under 'oldest'. The counts are 5 for 'c', 2
// for 'a' and 0 for the absent one of 'b'. A comparator that gives 0 leaves the list as it was.
test.each<[SessionSort, string]>([
  ['newest', 'bac'],
  ['oldest', 'cab'],
  ['lastUpdated', 'abc'],
  ['alphabetical', 'bac'],
  ['mostMessages', 'cab'],
  [() => 0, 'abc'],
])('sorted by %s they are %s', (sortBy, expected) => {
  expect(idsOf(sortSessions(sessions, sortBy))).toBe(expected);
});

test('groups by calendar days, months and years', () => {
  // Five minutes past midnight, while the cases lie at 23:59. Yesterday's is thus only six minutes
  // old and today's is still to come, so a count of elapsed hours would fail.
  const now = new Date(2024, 6, 31, 0, 5);
  // Months count from 1 here, unlike in the Date constructor.
  const at = (year: number, month: number, day: number) =>
    new Date(year, month - 1, day, 23, 59).toISOString();
  const cases: [string | undefined, string][] = [
    [at(2024, 7, 31), 'today'],
    [at(2024, 7, 30), 'yesterday'],
    [at(2024, 8, 1), 'last7'],
    [at(2024, 7, 24), 'last7'],
    [at(2024, 7, 23), 'last30'],
    [at(2024, 6, 30), 'month:2024-06'],
    [at(2023, 12, 31), 'year:2023'],
    [undefined, 'other'],
  ];
  for (const [updatedAt, key] of cases) {
    const grouped = groupSessions({ sessions: [{ id: 'a', title: '', updatedAt }], groupBy: 'date', now });
    expect(grouped.map((group) => group.key)).toEqual([key]);
  }
});

test('"yesterday" outlives a day of 23 hours', () => {
  // Tehran put its clocks forward in the night that began 22 March 2022.
  const now = new Date(2022, 2, 23, 12);
  // With that clock change, noon on the 21st is 47 hours before noon on the 23rd. Whole spans of
  // 24 hours would make that one day, 'yesterday'; calendar days make it two.
  const updatedAt = new Date(2022, 2, 21, 12).toISOString();
  const yesterday = new Date(2022, 2, 22, 12).toISOString();
  const listed = [
    { id: 'a', title: '', updatedAt },
    { id: 'b', title: '', updatedAt: yesterday },
  ];
  expect(groupsOf(groupSessions({ sessions: listed, groupBy: 'date', now }))).toEqual([
    'last7: a',
    'yesterday: b',
  ]);
});

test('pinned sessions come first, in the order in which they were pinned', async () => {
  const { result } = await renderHook(() =>
    useConversationSessionList({ sessions, collections, defaultGroupBy: 'tags' }),
  );
  // Session 'a' has two tags and so stands in two groups.
  expect(groupsOf(result.current.groupedSessions)).toEqual(['x: a', 'y: ac', 'untagged: b']);
  // Both pins are set in one batch, so the second must build on the first. The comparator is
  // passed bare to show that it is stored and not called as a state updater.
  await act(async () => {
    result.current.togglePinned('c');
    result.current.togglePinned('b');
    result.current.setSortBy((a, b) => b.id.localeCompare(a.id));
  });
  expect(idsOf(result.current.visibleSessions)).toBe('cba');
  // A pinned session leaves its other groups: 'y' loses 'c', and 'untagged' goes away with 'b'.
  expect(groupsOf(result.current.groupedSessions)).toEqual(['pinned: cb', 'x: a', 'y: a']);
  await act(async () => {
    result.current.setFilter({ collectionId: 'listed' });
    result.current.togglePinned('c');
    result.current.setGroupBy('none');
  });
  // 'b' is still pinned, but the filter shuts it out, so there is no pinned group. The rest
  // follows the comparator set before.
  expect(groupsOf(result.current.groupedSessions)).toEqual(['all: ca']);
});

test('a filter goes to an expression and back', () => {
  const filter: SessionFilter = {
    folderId: 'f',
    collectionId: 'c',
    tags: ['x', 'y'],
    type: 't',
    favorite: false,
    pinned: true,
    dateRange: { from: '2024-01-01', to: '2024-02-01' },
  };
  let made = 0;
  const generateId = () => `id${++made}`;
  // The predicate is a function and has no condition to stand for it. It is dropped, which is why
  // the way back gives the filter without it.
  const expression = sessionFilterToFilterExpression({ ...filter, predicate: () => true }, { generateId });
  // Nine conditions take an id each, and two more are drawn besides, 11 in all.
  expect(made).toBe(expression.root.children.length + 2);
  // Each tag and each bound of the date range becomes a condition of its own, and a flag is told
  // by the operator alone.
  expect(expression.root.children).toMatchObject([
    { field: 'folderId', operator: 'equals', value: 'f' },
    { field: 'collectionId' },
    { field: 'tags', operator: 'contains', value: 'x' },
    { field: 'tags' },
    { field: 'type' },
    { field: 'favorite', operator: 'false', value: undefined },
    { field: 'pinned', operator: 'true' },
    { field: 'updatedAt', operator: 'onOrAfter' },
    { field: 'updatedAt', operator: 'onOrBefore', value: '2024-02-01' },
  ]);
  expect(filterExpressionToSessionFilter(expression)).toEqual(filter);
  expect(filterExpressionToSessionFilter(sessionFilterToFilterExpression())).toEqual({});
});

test('refuses expressions that a flat filter cannot say', () => {
  const title = createFilterCondition({ field: 'title', operator: 'equals', value: 'a' });
  const convert = (root: Parameters<typeof createFilterExpression>[0]) => () =>
    filterExpressionToSessionFilter(createFilterExpression(root));
  // An 'or' at the root is refused even when it is empty, and so is a group within a group.
  expect(convert(createFilterGroup('or', []))).toThrow(ConversationNonFlatFilterExpressionError);
  expect(convert(createFilterGroup('and', [createFilterGroup('and', [])]))).toThrow('SV-conversation-090');
  expect(convert(createFilterGroup('and', [title]))).toThrow(
    "091: cannot convert condition (field 'title', operator 'equals')",
  );
});

test('saved filters follow the store, and survive its failures', async () => {
  const store = createInMemoryFilterPresetProvider([
    { id: 'a', name: '1' },
    { id: 'b', name: '2' },
  ]);
  const { result } = await renderHook(() => useFilterPresets({ provider: store }));
  await waitFor(() => expect(result.current.loading).toBe(false));
  await act(async () => result.current.save({ id: 'a', name: '3' }));
  const saved = [
    { id: 'a', name: '3' },
    { id: 'b', name: '2' },
  ];
  expect(result.current.presets).toEqual(saved);

  // The hook looks up the method on the store at the time of the call, so replacing it here takes
  // effect without another render.
  store.list = async () => {
    throw new Error('gone');
  };
  await act(async () => result.current.reload());
  expect(result.current).toMatchObject({ presets: saved, loading: false, error: new Error('gone') });
  store.remove = store.list as never;
  // The failure reaches the caller, and the reload that would follow a removal isn't run.
  await expect(result.current.remove('a')).rejects.toThrow('gone');
});
