/**
 * Describes a filter as a tree: an expression holds a root group, and groups hold conditions or
 * further groups. The create functions give each node an id, from the caller's generator or else
 * from a counter that all of them share.
 */
export type FilterCondition = { id: string; field: string; operator: string; value?: unknown };
type FilterGroup = { id: string; logic: 'and' | 'or' | 'not'; children: readonly FilterNode[] };
type FilterNode = FilterCondition | FilterGroup;
export type FilterExpression = { id: string; root: FilterGroup };

export type GenerateId = () => string;

/**
 * Counts for the whole module, so default ids don't repeat between expressions while it stays
 * loaded.
 */
let lastId = 0;
function nextFilterId(): string {
  lastId += 1;
  return `filter-${lastId}`;
}

export const createFilterCondition = (
  { field, operator, value }: Omit<FilterCondition, 'id'>,
  generateId: GenerateId = nextFilterId,
): FilterCondition => ({ id: generateId(), field, operator, value });

export const createFilterGroup = (
  logic: FilterGroup['logic'],
  children: readonly FilterNode[],
  generateId: GenerateId = nextFilterId,
): FilterGroup => ({ id: generateId(), logic, children });

export const createFilterExpression = (
  root: FilterGroup,
  generateId: GenerateId = nextFilterId,
): FilterExpression => ({ id: generateId(), root });

/**
 * The children key alone tells the two kinds apart, so a condition must not carry one.
 */
export const isFilterGroup = (node: FilterNode): node is FilterGroup => 'children' in node;
