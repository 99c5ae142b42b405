/*
 * Builds the cache keys of the reports as arrays that grow from the general to the specific. Each
 * group starts with the shared reports area, then its own name, so a shorter key is a prefix of
 * the longer ones and can address them together.
 */
import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { DebtFilters, DebtVariantKey } from './debts/records';
import type { FollowupRequest } from './receivables/records';
import type { StatementKind, StatementRequest } from './statements/records';

const all = [AREA.reports] as const;

const cashFlow = [...all, 'cashFlow'] as const;
export const cashFlowKeys = {
  all: cashFlow,
  /** What the keys of all the reports of one business begin with. */
  ofShop: (shop: ShopId) => [...cashFlow, 'report', shop] as const,
  // Extends ofShop, so that the prefix of a business and its full keys can't drift apart.
  report: (shop: ShopId, months: number) => [...cashFlowKeys.ofShop(shop), months] as const,
};

const debts = [...all, 'debts'] as const;
export const debtsKeys = {
  all: debts,
  // The shop comes before the variant and filters, so equal filters in two businesses still give
  // separate entries.
  list: (shop: ShopId, variant: DebtVariantKey, filters: DebtFilters) =>
    [...debts, 'list', shop, variant, filters] as const,
};

const statements = [...all, 'financialStatements'] as const;
export const financialStatementsKeys = {
  all: statements,
  statement: (shop: ShopId, kind: StatementKind, request: StatementRequest) =>
    [...statements, 'statement', shop, kind, request] as const,
};

const receivables = [...all, 'receivables'] as const;
export const receivablesKeys = {
  all: receivables,
  /** What the keys of all the reports of one business begin with. */
  ofShop: (shop: ShopId) => [...receivables, 'followup', shop] as const,
  // Whatever the request holds becomes part of the key, so another dimension or filter is another
  // entry.
  followup: (shop: ShopId, request: FollowupRequest) => [...receivablesKeys.ofShop(shop), request] as const,
};
