import { useQueryClient } from '@tanstack/react-query';
import { use, useState } from 'react';
import { invalidate } from '@/core/queries';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import type { Write } from '@/core/writes/write';
import { wholeRialProblem } from '@/design/format/money';
import { showMistake } from '@/design/inputs/FieldError';
import type { PaymentDetail } from '@/features/orders/payments';
import type { ReadPlan } from '../paymentPlan';
import { ReceiptLockContext } from '../receiptLock';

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

/**
 * A write of a section. The plan is read again after it, whether it went well or not: somebody else may have changed
 * the payments. A form closes at once, a confirmation only when the plan shows what was done.
 */
export function usePaymentWrite<Input>(
  write: Write<Input>,
  onChanged: OnPlanChanged,
  waitsForScreens = false,
) {
  const client = useQueryClient();
  return useWrite(write, {
    outdates() {
      void invalidate(client, OUTDATED_BY.payment);
      return onChanged();
    },
    waitsForScreens,
  });
}

/** The form of a further payment; none while it is closed. While it is being saved nothing in it can be changed. */
export function usePaymentDraft<Draft extends { amount: string }>(
  empty: Draft,
  opensAtStart: boolean,
  isSaving: boolean,
) {
  const { canAdd } = use(ReceiptLockContext);
  const [draft, setDraft] = useState<Draft | null>(opensAtStart ? empty : null);
  /** From the first try until the form closes. */
  const [showsErrors, setShowsErrors] = useState(false);
  if (draft && !canAdd) setDraft(null);
  function close() {
    setShowsErrors(false);
    setDraft(null);
  }
  return {
    draft: canAdd ? draft : null,
    isSaving,
    showsErrors,
    amountError: showsErrors && draft ? wholeRialProblem(draft.amount) : undefined,
    open: () => setDraft(empty),
    close,
    change(part: Partial<Draft>) {
      if (!isSaving) setDraft((current) => current && { ...current, ...part });
    },
    /** Shows from now on what is wrong, and tells whether nothing is. */
    check(isValid = true): boolean {
      setShowsErrors(true);
      const isRight = isValid && !!draft && !wholeRialProblem(draft.amount);
      if (!isRight) showMistake();
      return isRight;
    },
  };
}
