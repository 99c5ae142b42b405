import { useMutation } from '@tanstack/react-query';
import { use, useState } from 'react';
import { isLost, useSafeRetry } from '@/core/lostAnswers';
import { type PaymentDetail, type PaymentPlan, paidAmountOf } from '../../orders/payments';
import { ReceiptLockContext } from './receiptLock';

/** Reads the plan again, and ends when it is there; gives null when it cannot be read. */
export type OnPlanChanged = () => Promise<PaymentPlan | null>;

/** The row of the plan that a section registers its payments on. */
export type SectionProps = {
  orderHeaderId: string;
  orderPaymentId: string;
  /** What is open of the row: the suggested amount. */
  remain: number;
  /** What was registered on it. */
  payments: readonly PaymentDetail[];
  onChanged: OnPlanChanged;
};

/** A write of a section, after which the plan is read again. `run` tells whether it worked. */
export function usePaymentWrite<Input>(write: (input: Input) => Promise<unknown>, onChanged: OnPlanChanged) {
  const { mutateAsync, isPending } = useMutation({ mutationFn: write });
  async function run(input: Input, onWritten?: () => void): Promise<boolean> {
    try {
      await mutateAsync(input);
    } catch (error) {
      // The answer may have been lost on its way: the plan shows whether the payment arrived all the same.
      if (isLost(error)) await onChanged();
      return false;
    }
    onWritten?.();
    await onChanged();
    return true;
  }
  return { run, isPending };
}

type PaymentBody = { orderPaymentTermId: string; amount: string };

type NewPayment<Body> = {
  add: (body: Body) => Promise<void>;
  paymentType: 'pos' | 'voucher' | 'cheque';
  /** What was registered so far. */
  payments: readonly PaymentDetail[];
  onChanged: OnPlanChanged;
};

/** Registers a further payment, and only once, even if the answer is lost. */
export function useAddPayment<Body extends PaymentBody>({
  add,
  paymentType,
  payments,
  onChanged,
}: NewPayment<Body>) {
  const addOnce = useSafeRetry({
    write: async (body: Body) => {
      await add(body);
      return true;
    },
    before: () => new Set(payments.map(({ paymentId }) => paymentId)),
    find: async ({ orderPaymentTermId, amount }, known) => {
      const plan = await onChanged();
      if (!plan) throw new Error('The payments could not be read.');
      const rows = [...(plan.cash?.list ?? []), ...(plan.credit?.list ?? [])];
      const row = rows.find(({ orderPaymentId }) => orderPaymentId === orderPaymentTermId);
      const isThere = row?.paymentDetailList?.some(
        (payment) =>
          payment.paymentType === paymentType &&
          !known.has(payment.paymentId) &&
          paidAmountOf(payment.amount) === Number(amount),
      );
      return isThere || undefined;
    },
  });
  return usePaymentWrite(addOnce, onChanged);
}

/** The form of a further payment; none while it is closed. */
export function usePaymentDraft<Draft extends object>(empty: Draft, opensAtStart: boolean) {
  const { canAdd } = use(ReceiptLockContext);
  const [draft, setDraft] = useState<Draft | null>(opensAtStart ? empty : null);
  if (draft && !canAdd) setDraft(null);
  return {
    draft: canAdd ? draft : null,
    open: () => setDraft(empty),
    close: () => setDraft(null),
    change: (part: Partial<Draft>) => setDraft((current) => current && { ...current, ...part }),
  };
}
