import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { writeOnce } from '@/core/lostAnswers';
import { invalidate, useShopId } from '@/core/queries';
import { basketKeys } from '../../buying/keys';
import { fetchPaymentPlan } from '../../orders/api';
import { PROFORMA_KEY, proformaKeys, saleKeys } from '../keys';
import { confirmBuyerPayment, createPaymentHeader, fetchBuyerProformaOrder } from '../payment/api';
import { hasMissingImage } from '../payment/rules';
import type { ConfirmedOrderRow } from '../records';
import { fetchLegacyPayments, fetchProformaItems, fetchProformaList, submitEditedPayments } from './api';
import type { EditedPaymentRow } from './records';
import { hasPaymentTree } from './rules';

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

export function useSubmitEditedPayments(orderHeaderId: string) {
  const client = useQueryClient();
  return useMutation({
    mutationFn: ({ rows, hadPrevious }: { rows: readonly EditedPaymentRow[]; hadPrevious: boolean }) =>
      submitEditedPayments(orderHeaderId, rows, hadPrevious),
    // Awaited: the proforma must show what was saved once the sheet has gone.
    onSuccess: () => invalidate(client, [proformaKeys.legacy(orderHeaderId), PROFORMA_KEY]),
  });
}

type PaidProforma = { orderHeaderId: string; shopGradeId: string | null; state: string | null };

/** Hands the payments of a proforma to the seller; gives false, and sends nothing, when a picture is missing. */
export function useConfirmProforma() {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({
    mutationFn: async ({ orderHeaderId, shopGradeId, state }: PaidProforma): Promise<boolean> => {
      const plan = await createPaymentHeader(orderHeaderId, null, shopGradeId, 'buyer');
      if (hasMissingImage(plan)) return false;
      const known = client.getQueryData<ConfirmedOrderRow | null>(saleKeys.buyerProformaOrder(orderHeaderId));
      await writeOnce(confirmBuyerPayment(orderHeaderId, state), async () => {
        if (!known) return false;
        const row = await fetchBuyerProformaOrder(orderHeaderId);
        return row?.orderStateId !== known.orderStateId;
      });
      return true;
    },
    onSuccess: (isConfirmed, { orderHeaderId }) => {
      if (!isConfirmed) return;
      // Not awaited: the way back must not wait for the lists.
      invalidate(client, [saleKeys.buyerProforma(orderHeaderId), PROFORMA_KEY, basketKeys.tracking(shop)]);
    },
  });
}
