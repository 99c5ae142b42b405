import { useQuery } from '@tanstack/react-query';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { fetchPaymentPlan } from '../../orders/api';
import { proformaKeys } from '../keys';
import { fetchLegacyPayments, fetchProformaItems, fetchProformaList } from './api';
import { hasPaymentTree } from './rules';
import { proformaWrites } from './writes';

export function useProformaList(isRejected: boolean) {
  return useQuery({
    queryKey: proformaKeys.list(isRejected),
    queryFn: ({ signal }) => fetchProformaList(isRejected, signal),
  });
}

/** How many proformas wait for the buyer. */
export const useProformaCount = (): number => useProformaList(false).data?.length ?? 0;

export function useProformaItems(orderHeaderId: string) {
  return useQuery({
    queryKey: proformaKeys.items(orderHeaderId),
    queryFn: ({ signal }) => fetchProformaItems(orderHeaderId, signal),
  });
}

/** The payments in the older form, which an order has as long as it has no payment plan. */
export function useLegacyPayments(orderHeaderId: string, shopGradeId: string, enabled: boolean) {
  const isAsked = enabled && !!orderHeaderId;
  const tree = useQuery({
    queryKey: proformaKeys.tree(orderHeaderId, shopGradeId),
    queryFn: ({ signal }) => fetchPaymentPlan(orderHeaderId, shopGradeId, signal),
    enabled: isAsked && !!shopGradeId,
  });
  const hasNoPlan = !shopGradeId || (!tree.isPending && !hasPaymentTree(tree.data ?? null));
  const isLegacy = isAsked && hasNoPlan;
  const legacy = useQuery({
    queryKey: proformaKeys.legacy(orderHeaderId),
    queryFn: ({ signal }) => fetchLegacyPayments(orderHeaderId, signal),
    enabled: isLegacy,
  });
  return { payments: isLegacy ? legacy.data : undefined, isLoading: tree.isLoading || legacy.isLoading };
}

/** Awaited: the proforma must show what was saved once the sheet has gone. */
export const useCorrectPayments = () => useWrite(proformaWrites.correct, { outdates: OUTDATED_BY.payment });

export const useConfirmProforma = () =>
  useWrite(proformaWrites.confirm, {
    // What stands in both would be read twice.
    outdates: [...new Set([...OUTDATED_BY.order, ...OUTDATED_BY.payment])],
    // The way back must not wait for the lists.
    waitsForScreens: false,
  });
