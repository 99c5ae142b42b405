import { useQuery, useQueryClient } from '@tanstack/react-query';
import { writeOnce } from '@/core/lostAnswers';
import { OUTDATED_BY } from '@/core/outdated';
import { useWrite } from '@/core/writes';
import { fetchPaymentPlan } from '../../orders/api';
import type { PaymentPlan } from '../../orders/payments';
import { proformaKeys, saleKeys } from '../keys';
import { confirmBuyerPayment, createPaymentHeader, fetchBuyerProformaOrder } from '../payment/api';
import { agreedOf, hasMissingImage } from '../payment/rules';
import type { ConfirmedOrderRow } from '../records';
import { fetchLegacyPayments, fetchProformaItems, fetchProformaList, submitEditedPayments } from './api';
import type { EditedPaymentRow } from './records';
import { hasPaymentTree, holdsEdits } from './rules';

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

export const useSubmitEditedPayments = (orderHeaderId: string) =>
  useWrite({
    write: async ({ rows, hadPrevious }: { rows: readonly EditedPaymentRow[]; hadPrevious: boolean }) => {
      await submitEditedPayments(orderHeaderId, rows, hadPrevious);
      return true;
    },
    find: async ({ rows }) => holdsEdits(await fetchLegacyPayments(orderHeaderId), rows) || undefined,
    // Awaited: the proforma must show what was saved once the sheet has gone.
    outdates: OUTDATED_BY.payment,
  });

type PaidProforma = {
  orderHeaderId: string;
  shopGradeId: string | null;
  state: string | null;
  /** The plan that the buyer has seen and agrees to. */
  seen: PaymentPlan | null;
};

/** What stands in the way of a confirmation shows in the plan as it is by now; nothing was sent then. */
type Confirmation = { outcome: 'confirmed' | 'imageMissing' | 'changed'; plan: PaymentPlan | null };

/** Hands the payments of a proforma to the seller, if they are still those that the buyer has seen. */
export function useConfirmProforma() {
  const client = useQueryClient();
  return useWrite({
    write: async ({ orderHeaderId, shopGradeId, state, seen }: PaidProforma): Promise<Confirmation> => {
      const plan = await createPaymentHeader(orderHeaderId, null, shopGradeId, 'buyer');
      if (hasMissingImage(plan)) return { outcome: 'imageMissing', plan };
      if (agreedOf(plan) !== agreedOf(seen)) return { outcome: 'changed', plan };
      const known = client.getQueryData<ConfirmedOrderRow | null>(saleKeys.buyerProformaOrder(orderHeaderId));
      await writeOnce(confirmBuyerPayment(orderHeaderId, state), async () => {
        if (!known) return false;
        const row = await fetchBuyerProformaOrder(orderHeaderId);
        return row?.orderStateId !== known.orderStateId;
      });
      return { outcome: 'confirmed', plan };
    },
    // What stands in both would be read twice.
    outdates: [...new Set([...OUTDATED_BY.order, ...OUTDATED_BY.payment])],
    // The way back must not wait for the lists.
    waitsForScreens: false,
  });
}
