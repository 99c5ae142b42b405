import { useMutation } from '@tanstack/react-query';
import { use, useState } from 'react';
import { ApiError } from '@/core/envelope';
import { ReceiptLockContext } from './receiptLock';

/** Reads the plan again, and ends when it is there. */
export type OnPlanChanged = () => Promise<unknown>;

/** A write of a section, after which the plan is read again. `run` tells whether it worked. */
export function usePaymentWrite<Input>(write: (input: Input) => Promise<unknown>, onChanged: OnPlanChanged) {
  const { mutateAsync, isPending } = useMutation({ mutationFn: write });
  async function run(input: Input, onWritten?: () => void): Promise<boolean> {
    try {
      await mutateAsync(input);
    } catch (error) {
      // The answer may have been lost on its way: the plan shows whether the payment arrived all the same.
      if (error instanceof ApiError && error.isRetryable) await onChanged();
      return false;
    }
    onWritten?.();
    await onChanged();
    return true;
  }
  return { run, isPending };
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
