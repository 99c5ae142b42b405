import { use, useState } from 'react';
import { OUTDATED_BY } from '@/core/outdated';
import { useWrite } from '@/core/writes';
import { isLost } from '@/core/writes/failures';
import { showToast } from '@/design/feedback/toast';
import { wholeRialProblem } from '@/design/format/money';
import { type PaymentDetail, type PaymentPlan, paidAmountOf } from '@/features/orders/payments';
import type { ReadPlan } from '../paymentPlan';
import { ReceiptLockContext } from '../receiptLock';
import { rowOf, rowsOf } from '../rules';

/** Reads the plan again, and ends when it is there. */
export type OnPlanChanged = () => Promise<ReadPlan>;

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

type PaymentWrite<Input> = {
  write: (input: Input) => Promise<unknown>;
  /** Whether a plan shows what was written; `known` are the payments that were there before. */
  isDone: (plan: PaymentPlan | null, input: Input, known: ReadonlySet<string>) => boolean;
  payments?: readonly PaymentDetail[];
  onChanged: OnPlanChanged;
};

/** A write of a section, after which the plan is read again. One whose answer was lost is looked for in the plan. */
export function usePaymentWrite<Input>({ write, isDone, payments = [], onChanged }: PaymentWrite<Input>) {
  const { mutateAsync, isPending } = useWrite<Input, 'written' | 'found', Set<string>>({
    write: async (input) => {
      await write(input);
      return 'written';
    },
    outdates: OUTDATED_BY.payment,
    waitsForScreens: false,
    before: () => new Set(payments.map(({ paymentId }) => paymentId)),
    find: async (input, known) => {
      const plan = await onChanged();
      if (plan === undefined) throw new Error('The payments could not be read.');
      return isDone(plan, input, known) ? 'found' : undefined;
    },
  });

  /** For a sheet, which shows the failure. */
  async function run(input: Input, onWritten?: () => void): Promise<void> {
    try {
      const outcome = await mutateAsync(input);
      onWritten?.();
      if (outcome === 'written') await onChanged();
    } catch (error) {
      // Refused, as when somebody else has changed the payments meanwhile.
      if (!isLost(error)) void onChanged();
      throw error;
    }
  }

  return {
    run,
    /** For a form, which stays as it is after a failure; the client has told of it. */
    submit: (input: Input, onWritten?: () => void) => run(input, onWritten).catch(() => {}),
    isPending,
  };
}

type AddPayment<Body> = Pick<PaymentWrite<Body>, 'write' | 'payments' | 'onChanged'> & {
  paymentType: 'pos' | 'voucher' | 'cheque';
};

/** Registers a further payment, and only once, however often an answer is lost. */
export const useAddPayment = <Body extends { orderPaymentTermId: string; amount: string }>({
  paymentType,
  ...add
}: AddPayment<Body>) =>
  usePaymentWrite({
    ...add,
    isDone: (plan, { orderPaymentTermId, amount }: Body, known) =>
      !!rowOf(plan, orderPaymentTermId)?.paymentDetailList?.some(
        (payment) =>
          payment.paymentType === paymentType &&
          !known.has(payment.paymentId) &&
          paidAmountOf(payment.amount) === Number(amount),
      ),
  });

export const useDeletePayment = (write: (paymentId: string) => Promise<unknown>, onChanged: OnPlanChanged) =>
  usePaymentWrite({
    write,
    onChanged,
    isDone: (plan, deleted: string) =>
      !rowsOf(plan).some(({ paymentDetailList }) =>
        paymentDetailList?.some(({ paymentId }) => paymentId === deleted),
      ),
  });

/** The form of a further payment; none while it is closed. */
export function usePaymentDraft<Draft extends { amount: string }>(empty: Draft, opensAtStart: boolean) {
  const { canAdd } = use(ReceiptLockContext);
  const [draft, setDraft] = useState<Draft | null>(opensAtStart ? empty : null);
  /** From the first try until a payment was saved. */
  const [showsErrors, setShowsErrors] = useState(false);
  if (draft && !canAdd) setDraft(null);
  return {
    draft: canAdd ? draft : null,
    showsErrors,
    amountError: showsErrors && draft ? wholeRialProblem(draft.amount) : undefined,
    open: () => setDraft(empty),
    close: () => setDraft(null),
    change: (part: Partial<Draft>) => setDraft((current) => current && { ...current, ...part }),
    /** Shows from now on what is wrong, and tells whether nothing is. */
    check(isValid = true): boolean {
      setShowsErrors(true);
      const problem = draft && wholeRialProblem(draft.amount);
      // The field lies a screen above the button.
      if (problem) showToast(problem, 'danger');
      return isValid && !!draft && !problem;
    },
    saved() {
      setShowsErrors(false);
      setDraft(null);
    },
  };
}
