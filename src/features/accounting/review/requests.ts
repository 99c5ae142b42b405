import type { GridFilter, GridRequest } from '@/core/http/gridRequest';
import { toLatinDigits } from '@/core/text/digits';
import { dateParamOf, type ReviewFilters } from './filters';
import type { AccountLevel, ReviewSelection } from './levels';

export type RequestBody = Readonly<Record<string, unknown>>;
export type FiscalYearId = string | number | undefined;
export type SortModel = GridRequest['sortModel'];
export type FilterModel = GridRequest['filterModel'];

export const DETAIL_PAGE_SIZE = 20;
export const DOCUMENT_PAGE_SIZE = 20;

const filterFields = ({ withUnBalanced, fromDate, toDate, fromCode, toCode }: ReviewFilters) => ({
  isActive: true,
  withUnBalanced,
  fromDate: dateParamOf(fromDate),
  toDate: dateParamOf(toDate),
  fromCode,
  toCode,
  isBalanced: !withUnBalanced,
});

const withoutEmpty = (body: RequestBody): RequestBody =>
  Object.fromEntries(Object.entries(body).filter(([, value]) => value !== undefined && value !== ''));

/** The one id as a list. Without it there is no list: an empty place in one would match no account. */
const onlyThis = (id: string | undefined) => (id ? [id] : undefined);

/** What narrows the accounts of a level: those selected above it and right below it. */
function accountScope(level: AccountLevel, selection: ReviewSelection) {
  const { 1: group, 2: ledger, 3: subsidiary, 4: party } = selection;
  switch (level) {
    case 1:
      return { accountIds: onlyThis(ledger?.parentId) };
    case 2:
      return { parentAccountIds: onlyThis(group?.id), accountIds: onlyThis(subsidiary?.parentId) };
    default:
      return {
        parentAccountIds: onlyThis(ledger?.id),
        accountIds: party?.id ? party.id.split(',') : undefined,
        grandParentAccountIds: onlyThis(group?.id),
      };
  }
}

export const accountListBody = (level: AccountLevel, filters: ReviewFilters, selection: ReviewSelection) =>
  withoutEmpty({
    ...filterFields(filters),
    level,
    ...accountScope(level, selection),
    detailId: selection[4]?.detailId,
    hasTurnover: true,
  });

export function detailListBody(filters: ReviewFilters, selection: ReviewSelection) {
  const accountIds = onlyThis(selection[3]?.id);
  return withoutEmpty({
    ...filterFields(filters),
    level: 4,
    accountIds,
    parentAccountIds: accountIds,
    showAll: false,
    hasTurnover: true,
  });
}

/** The deepest selected account decides. */
export function documentScopeOf(selection: ReviewSelection): { accountId?: string; fromLevel: number } {
  for (const level of [3, 2, 1] as const) {
    const accountId = selection[level]?.id;
    if (accountId) return { accountId, fromLevel: level };
  }
  return { fromLevel: selection[4] ? 4 : 1 };
}

/** The service reads the range of numbers under either pair of names. */
const turnoverFields = (filters: ReviewFilters, fiscalYearId: FiscalYearId) => ({
  ...filterFields(filters),
  level: 5,
  fiscalYearId,
  fromNumber: filters.fromCode,
  toNumber: filters.toCode,
});

export const documentDetailBody = (
  filters: ReviewFilters,
  selection: ReviewSelection,
  fiscalYearId: FiscalYearId,
) =>
  withoutEmpty({
    ...turnoverFields(filters, fiscalYearId),
    detailId: selection[4]?.detailId,
    ...documentScopeOf(selection),
    mergeRows: !!selection[4]?.detailId,
  });

/** All that one party has turned over, whatever is selected. */
export const detailTurnoverBody = (filters: ReviewFilters, fiscalYearId: FiscalYearId, detailId: string) =>
  withoutEmpty({ ...turnoverFields(filters, fiscalYearId), detailId, fromLevel: 4 });

/** Digits alone are a code, anything else is a name. */
export function detailFilterModel(search: string, recordType: string | null): FilterModel {
  const text = search.trim();
  const code = toLatinDigits(text);
  const filterOf = (filter: string): GridFilter => ({ filterType: 'text', type: 'contains', filter });
  return {
    ...(text && (/^\d+$/.test(code) ? { detailCode: filterOf(code) } : { detailName: filterOf(text) })),
    ...(recordType && { recordType: { filterType: 'set', values: [recordType] } }),
  };
}

/** The service's own export takes the values of filters as texts only. */
export function stringifyFilterValues(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(stringifyFilterValues);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, one]) => [
      key,
      key === 'filter' && one !== undefined && one !== null && typeof one !== 'object'
        ? String(one)
        : stringifyFilterValues(one),
    ]),
  );
}
