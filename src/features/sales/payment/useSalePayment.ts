import { useEffect, useEffectEvent, useState } from 'react';
import { useOrderCampaign } from '../campaigns/queries';
import { hasCampaign } from '../campaigns/texts';
import { useInvoiceHeader } from '../invoice/queries';
import { FACE_TO_FACE_ORDER_TYPE } from '../invoice/rules';
import { useSaleKind } from '../kinds';
import { usePaymentPlan } from './paymentPlan';
import {
  useCustomerCredit,
  useCustomerCreditOffset,
  useDirectInvoiceGate,
  useMaxCreditDays,
  useOrderReceiptLock,
  usePaymentTerms,
} from './queries';
import { UNLOCKED } from './receiptLock';
import { appliedGate, paymentBlockReason } from './rules';

const PULL_ORIGIN = 'Pull';

export type PaymentRoute = { id?: string; shopGradeId?: string; poNo?: string; origin?: string };

/** A sale that is being paid: its plan, and what decides how it may be paid and whether it may be registered. */
export function useSalePayment({ id = '', poNo, origin, ...route }: PaymentRoute) {
  const { service } = useSaleKind();
  const shopGradeId = route.shopGradeId || null;
  const headerQuery = useInvoiceHeader(id);
  const header = headerQuery.data;
  const creditQuery = useCustomerCredit(header?.ownerNetworkId);
  const { data: creditDays } = useMaxCreditDays(header?.ownerNetworkId);
  const { data: offset } = useCustomerCreditOffset(id);
  const { data: lock = UNLOCKED } = useOrderReceiptLock(id);
  const gate = useDirectInvoiceGate(id, header?.orderType === FACE_TO_FACE_ORDER_TYPE);
  const { data: campaign } = useOrderCampaign(id, !service);
  const { payment, terms, loadTerms } = useOpenedPayment(id, shopGradeId);

  // The state in which the order is paid. It must not follow the order: registering twice would move it on twice.
  const [paidState, setPaidState] = useState<string | null>(null);
  if (!paidState && header?.orderState) setPaidState(header.orderState);

  const isPullOrder = [origin, header?.orderOriginType].includes(PULL_ORIGIN);
  const gateState = { status: gate.data, fetching: gate.isFetching, failed: gate.isError };
  return {
    id,
    shopGradeId,
    orderNumber: poNo || String(header?.poNo ?? ''),
    header,
    isHeaderPending: headerQuery.isPending,
    campaign: hasCampaign(campaign) ? campaign : null,
    credit: creditQuery.data,
    isCreditLoading: creditQuery.isLoading,
    creditDays,
    offset,
    lock,
    gate: appliedGate(gate.data),
    payment,
    terms,
    loadTerms,
    paidState,
    /** Open amounts may become nesieh. */
    canDefer: !!payment.plan?.payableNesieh && !isPullOrder,
    /** What stands in the way of the registration. */
    blockReason: paymentBlockReason(payment.plan, gateState, offset),
    refresh() {
      if (headerQuery.isError) headerQuery.refetch();
      payment.reload();
    },
  };
}

export type SalePaymentState = ReturnType<typeof useSalePayment>;

/** Reads the plan that the order has, and the terms to choose from. */
function useOpenedPayment(orderHeaderId: string, shopGradeId: string | null) {
  const payment = usePaymentPlan(orderHeaderId, shopGradeId);
  const terms = usePaymentTerms();
  const loadTerms = () => terms.mutate({ orderHeaderId, shopGradeId });
  const open = useEffectEvent(() => {
    payment.reload();
    loadTerms();
  });
  useEffect(() => {
    if (orderHeaderId) open();
  }, [orderHeaderId]);
  return { payment, terms, loadTerms };
}
