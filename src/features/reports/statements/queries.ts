/*
 * Wraps fetchStatement in a cached query, keyed by shop, kind and request, so a change in any of
 * them reads anew; a failure is reported without a retry.
 */
import { useQuery } from '@tanstack/react-query';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { financialStatementsKeys } from '../keys';
import { fetchStatement } from './api';
import type { StatementKind, StatementRequest } from './records';

export function useFinancialStatement(kind: StatementKind, request: StatementRequest) {
  return useQuery({
    queryKey: financialStatementsKeys.statement(useShopId(), kind, request),
    queryFn: ({ signal }) => fetchStatement(kind, request, signal),
    staleTime: MINUTE_MS,
    retry: false,
  });
}
