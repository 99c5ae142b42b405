/*
 * Turns a filter into a list of tests and keeps the sessions that pass them all, in their given
 * order. A field left undefined adds no test, so an empty filter keeps everything.
 */
import type { ListedSession, SessionCollection, SessionFilter } from './records';

type Test = (session: ListedSession) => boolean;

const TEXTS = ['folderId', 'type', 'assistantId', 'modelId'] as const;
const FLAGS = ['favorite', 'archived', 'pinned'] as const;

function inCollection(collection: SessionCollection | undefined): Test {
  // An unknown collection matches nothing, rather than dropping the condition and showing every
  // session.
  if (!collection) return () => false;
  // A collection's own match goes before its list of ids.
  if (collection.match) return collection.match;
  const ids = new Set(collection.sessionIds);
  return ({ id }) => ids.has(id);
}

function testsOf(filter: SessionFilter, collections: readonly SessionCollection[]): Test[] {
  const { collectionId, tags, dateRange, predicate } = filter;
  const tests: Test[] = [];
  for (const field of TEXTS) {
    const wanted = filter[field];
    if (wanted !== undefined) tests.push((session) => session[field] === wanted);
  }
  for (const flag of FLAGS) {
    const wanted = filter[flag];
    // A missing flag counts as false, so archived: false also finds sessions that never had the
    // flag.
    if (wanted !== undefined) tests.push((session) => (session[flag] ?? false) === wanted);
  }
  if (collectionId !== undefined) tests.push(inCollection(collections.find(({ id }) => id === collectionId)));
  // Every tag must be present; an empty list passes all.
  if (tags) tests.push((session) => tags.every((tag) => session.tags?.includes(tag)));
  if (dateRange?.from) {
    const from = Date.parse(dateRange.from);
    // Negated on purpose of the result for NaN: a session without a readable date compares false
    // and so passes. The bound itself is included.
    tests.push(({ updatedAt = '' }) => !(Date.parse(updatedAt) < from));
  }
  if (dateRange?.to) {
    const to = Date.parse(dateRange.to);
    tests.push(({ updatedAt = '' }) => !(Date.parse(updatedAt) > to));
  }
  if (predicate) tests.push(predicate);
  return tests;
}

export function applySessionFilter(
  sessions: readonly ListedSession[],
  filter: SessionFilter,
  collections: readonly SessionCollection[] = [],
): ListedSession[] {
  // Built once for the whole list, so dates are parsed and id sets made before the sessions are
  // gone through.
  const tests = testsOf(filter, collections);
  return sessions.filter((session) => tests.every((passes) => passes(session)));
}
