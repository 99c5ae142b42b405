/*
 * Translates between the flat session filter and the tree that a filter editor works on. One
 * direction writes each set field as a condition under a single 'and' group; the other folds such
 * conditions back into a filter, one at a time. The pairs of field and operator written by the
 * first are the ones that memberOf reads, so a new field needs a change on both sides.
 */
import {
  createFilterCondition,
  createFilterExpression,
  createFilterGroup,
  type FilterCondition,
  type FilterExpression,
  type GenerateId,
  isFilterGroup,
} from '../core/filterExpression';
import type { SessionFilter } from './records';

export class ConversationNonFlatFilterExpressionError extends Error {
  override name = 'ConversationNonFlatFilterExpressionError';
  constructor() {
    super(
      "SV-conversation-090: cannot convert this @solvaneui/filter-core FilterExpression to a flat SessionFilter — it contains a nested group and/or 'or'/'not' logic. SessionFilter can only represent a single AND list of top-level conditions.",
    );
  }
}

/**
 * Carries the field and operator as properties, so a caller can name the condition without reading
 * the message.
 */
export class ConversationUnsupportedFilterConditionError extends Error {
  override name = 'ConversationUnsupportedFilterConditionError';
  constructor(
    readonly field: string,
    readonly operator: string,
  ) {
    super(
      `SV-conversation-091: cannot convert condition (field '${field}', operator '${operator}') to SessionFilter — no equivalent exists. See packages/plugins/conversation/core/src/features/session-list/adapters's mapping table doc comment for the full supported set.`,
    );
  }
}

/** The filter as an expression that a generic filter editor can edit. A predicate has no equivalent there. */
export function sessionFilterToFilterExpression(
  filter: SessionFilter = {},
  { generateId }: { generateId?: GenerateId } = {},
): FilterExpression {
  const conditions: FilterCondition[] = [];
  // An undefined generateId falls through to the default counter of the create functions.
  const add = (field: string, operator: string, value?: string) =>
    conditions.push(createFilterCondition({ field, operator, value }, generateId));
  const addText = (field: 'folderId' | 'collectionId' | 'type' | 'assistantId' | 'modelId') => {
    const value = filter[field];
    if (value !== undefined) add(field, 'equals', value);
  };

  addText('folderId');
  addText('collectionId');
  // Each tag becomes its own condition: ['a', 'b'] gives two, which the 'and' group joins. An
  // empty list leaves no trace.
  for (const tag of filter.tags ?? []) add('tags', 'contains', tag);
  addText('type');
  addText('assistantId');
  addText('modelId');
  for (const flag of ['favorite', 'archived', 'pinned'] as const) {
    // The flag's value goes into the operator and the condition has no value: favorite: false
    // becomes the operator 'false'. Testing against undefined keeps that false from being skipped.
    if (filter[flag] !== undefined) add(flag, String(filter[flag]));
  }
  // Both bounds are written under updatedAt, the session's field, and return to dateRange on the
  // way back.
  if (filter.dateRange?.from) add('updatedAt', 'onOrAfter', filter.dateRange.from);
  if (filter.dateRange?.to) add('updatedAt', 'onOrBefore', filter.dateRange.to);

  // Ids are drawn from the inside out: the conditions first, then the group, then the expression.
  // With two conditions and a fresh counter these are 1 and 2, then 3, then 4.
  return createFilterExpression(createFilterGroup('and', conditions, generateId), generateId);
}

/** What the condition adds to the filter so far. */
function memberOf({ field, operator, value }: FilterCondition, filter: SessionFilter): SessionFilter {
  // A value of undefined or null becomes an empty string, and a number becomes its digits.
  const text = String(value ?? '');
  switch (`${field} ${operator}`) {
    case 'folderId equals':
    case 'collectionId equals':
    case 'type equals':
    case 'assistantId equals':
    case 'modelId equals':
      return { [field]: text };
    case 'tags contains':
      // Copies the tags gathered so far, because the caller's assignment replaces the whole
      // member.
      return { tags: [...(filter.tags ?? []), text] };
    case 'favorite true':
    case 'favorite false':
    case 'archived true':
    case 'archived false':
    case 'pinned true':
    case 'pinned false':
      // The case labels admit just 'true' and 'false', so comparing with one of them settles the
      // flag.
      return { [field]: operator === 'true' };
    case 'updatedAt onOrAfter':
      // Keeps the other bound: after a from, an onOrBefore condition adds to beside it, in either
      // order.
      return { dateRange: { ...filter.dateRange, from: text } };
    case 'updatedAt onOrBefore':
      return { dateRange: { ...filter.dateRange, to: text } };
    default:
      throw new ConversationUnsupportedFilterConditionError(field, operator);
  }
}

/** Fails for what a flat filter cannot say. */
export function filterExpressionToSessionFilter({ root }: FilterExpression): SessionFilter {
  // Checked even for an empty root: an 'or' without children is refused, while an empty 'and'
  // gives an empty filter.
  if (root.logic !== 'and') throw new ConversationNonFlatFilterExpressionError();
  const filter: SessionFilter = {};
  for (const child of root.children) {
    // A nested group is refused even if it is an 'and' that could be flattened.
    if (isFilterGroup(child)) throw new ConversationNonFlatFilterExpressionError();
    // The filter grows in the order of the children. Tags add up and the two date bounds join, but
    // for a repeated field such as folderId the last condition stands.
    Object.assign(filter, memberOf(child, filter));
  }
  return filter;
}
