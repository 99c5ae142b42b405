import { useQueryClient } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { invalidate } from '@/core/queries';
import { isLost } from '@/core/writes/failures';
import { whenReachable } from '@/core/writes/reachable';
import { useWrite } from '@/core/writes/useWrite';
import { isCut, isUnknown, whenKnown } from '@/core/writes/write';
import type { PaymentPlan } from '../../orders/payments';
import { saleKeys } from '../keys';
import { createPaymentHeader } from './api';
import type { PaymentChannel } from './rules';
import { paymentWrites } from './writes';

/** Reads again what a failed write was about: somebody else may have changed it, or the write arrives after all. */
export function readAfterFailure(error: unknown, read: () => unknown): void {
  const known = whenKnown(error) ?? (isLost(error) ? whenReachable() : undefined);
  void known?.then(read);
  // Out of reach, nothing could be read now.
  if (!known || (isUnknown(error) && !isCut(error))) void read();
}

/** Null for an order without a plan, undefined when the plan could not be read. */
export type ReadPlan = PaymentPlan | null | undefined;

/**
 * The payment plan of an order as a payment screen holds it. Requests may overlap: what an earlier one answers
 * never replaces the answer of a later one. A plan that cannot be read leaves the shown one as it is.
 */
export function usePaymentPlan(
  orderHeaderId: string,
  shopGradeId: string | null,
  channel: PaymentChannel = 'faceToFace',
) {
  const client = useQueryClient();
  const [shown, setShown] = useState<{ plan: PaymentPlan | null; termId: string | null }>({
    plan: null,
    termId: null,
  });
  const [running, setRunning] = useState(0);
  // A screen that has just opened is about to ask.
  const [wasRead, setWasRead] = useState(!orderHeaderId);
  const requests = useRef({ sent: 0, answered: 0 });
  /** The term that is shown; sections hold handlers of earlier renders. */
  const term = useRef<string | null>(null);
  /** The term that the service named last. */
  const knownTerm = useRef<string | null>(null);
  // What the server derives from the payments.
  const derived = [saleKeys.directInvoiceGate, saleKeys.receiptLock, saleKeys.creditOffset].map((keyOf) =>
    keyOf(orderHeaderId),
  );
  const build = useWrite(paymentWrites.chooseTerm, { outdates: derived, waitsForScreens: false });

  function select(termId: string | null) {
    term.current = termId;
    setShown(({ plan }) => ({ plan, termId }));
  }

  function accept(plan: PaymentPlan | null) {
    term.current = plan?.paymentTermId ?? null;
    knownTerm.current = term.current ?? knownTerm.current;
    setShown({ plan, termId: term.current });
    client.setQueryData(saleKeys.seenPlan(orderHeaderId), plan);
  }

  /** Reads the plan that the order has, under whichever term somebody has chosen. */
  async function read(paymentTermId: null = null): Promise<ReadPlan> {
    const order = requests.current;
    order.sent += 1;
    const request = order.sent;
    setRunning((count) => count + 1);
    try {
      const plan = await createPaymentHeader(orderHeaderId, paymentTermId, shopGradeId, channel);
      if (request > order.answered) {
        order.answered = request;
        accept(plan);
      }
      void invalidate(client, derived);
      return plan;
    } catch {
      return undefined;
    } finally {
      setRunning((count) => count - 1);
      setWasRead(true);
    }
  }

  /** Takes a plan that was read elsewhere. Answers that are still on their way no longer count. */
  function show(plan: PaymentPlan | null) {
    requests.current.answered = requests.current.sent;
    accept(plan);
  }

  return {
    ...shown,
    reading: running > 0 || build.isPending || !wasRead,
    read,
    reload: () => read(),
    show,
    /** Shows the term at once, and the former one again when no plan can be built under it. */
    async choose(termId: string | null): Promise<ReadPlan> {
      if (!termId) return read();
      const former = term.current;
      select(termId);
      try {
        const order = { orderHeaderId, shopGradeId, channel };
        const choice = { ...order, termId, seenTermId: knownTerm.current, seen: shown.plan };
        const plan = await build.mutateAsync(choice);
        if (plan) show(plan);
        else select(former);
        return plan;
      } catch (error) {
        if (term.current === termId) select(former);
        readAfterFailure(error, () => read());
        return undefined;
      }
    },
  };
}
