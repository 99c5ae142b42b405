import { useQueryClient } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { invalidate } from '@/core/queries';
import type { PaymentPlan } from '../../orders/payments';
import { saleKeys } from '../keys';
import { createPaymentHeader } from './api';
import type { PaymentChannel } from './rules';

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
  /** What a reload asks for: sections hold handlers of earlier renders. */
  const term = useRef<string | null>(null);

  function select(termId: string | null) {
    term.current = termId;
    setShown(({ plan }) => ({ plan, termId }));
  }

  /** Builds the plan under a term, or reads the one that the order has. */
  async function read(paymentTermId: string | null): Promise<ReadPlan> {
    const order = requests.current;
    order.sent += 1;
    const request = order.sent;
    setRunning((count) => count + 1);
    try {
      const plan = await createPaymentHeader(orderHeaderId, paymentTermId, shopGradeId, channel);
      if (request > order.answered) {
        order.answered = request;
        term.current = plan?.paymentTermId ?? paymentTermId;
        setShown({ plan, termId: term.current });
      }
      // What the server derives from the payments.
      const derived = [saleKeys.directInvoiceGate, saleKeys.receiptLock, saleKeys.creditOffset];
      invalidate(
        client,
        derived.map((keyOf) => keyOf(orderHeaderId)),
      );
      return plan;
    } catch {
      return undefined;
    } finally {
      setRunning((count) => count - 1);
      setWasRead(true);
    }
  }

  return {
    ...shown,
    reading: running > 0 || !wasRead,
    read,
    reload: () => read(term.current),
    /** Takes a plan that was read elsewhere. Answers that are still on their way no longer count. */
    show(plan: PaymentPlan | null) {
      requests.current.answered = requests.current.sent;
      term.current = plan?.paymentTermId ?? null;
      setShown({ plan, termId: term.current });
    },
    /** Shows the term at once, and the former one again when no plan can be built under it. */
    async choose(termId: string | null) {
      const former = term.current;
      select(termId);
      const plan = await read(termId);
      if (!plan && term.current === termId) select(former);
      return plan;
    },
  };
}
