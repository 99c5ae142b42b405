import { ApiError } from '@/core/http/envelope';
import type { Facts } from '@/core/writes/facts';
import { holdFailure, isLost, releaseFailure, skipToast } from '@/core/writes/failures';
import { step } from '@/core/writes/kinds';
import { stopped } from '@/core/writes/write';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { ORDER_STATE } from '../../orders/orderState';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import type { PaymentPlan } from '../../orders/payments';
import { createPaymentHeader, fetchPaidStanding } from '../payment/api';
import type { PaidStanding } from '../payment/records';
import { confirmBlockReason, hasRemovablePayments, lossIn, paidFacts, planFacts } from '../payment/rules';
import { changeState, fetchInvoiceHeader, fetchInvoiceLines, fetchInvoiceSummary, updateTotals } from './api';
import { customerTitle } from './customer/texts';
import { lineFacts } from './lines/facts';
import type { InvoiceLine, OrderHeader } from './records';
import type { Payable } from './rules';

/** A sale as its seller saw it when they were asked; left out is what wasn't shown there. */
export type SeenSale = {
  header: OrderHeader | undefined;
  payable?: Payable;
  lines?: readonly InvoiceLine[];
  /** The payments as they were seen last; null where the order was seen to have none. */
  plan?: PaymentPlan | null;
};

type StateChange = { body: OrderStateChangeBody; seen: SeenSale };

type Standing = Pick<SeenSale, 'payable' | 'lines'> & {
  header: OrderHeader;
  /** Absent where the service doesn't tell it. */
  paid?: PaidStanding;
};

/** The goods may have been received by the time that one looks. */
const REGISTERED = [ORDER_STATE.invoice, ORDER_STATE.goodsReceived];
/** Out of the draft goods go to their proforma, and a service even further. */
const ISSUED = [
  ORDER_STATE.proforma,
  ORDER_STATE.proformaUnderReview,
  ORDER_STATE.financialReview,
  ORDER_STATE.awaitingSellerFinancialApproval,
  ORDER_STATE.collecting,
  ...REGISTERED,
];

/** An earlier try may have been carried out: only of this one is it known that it changed nothing. */
const MOVED = 'در این فاصله وضعیت این سفارش تغییر کرده است و این بار چیزی ثبت نشد. وضعیت تازه را ببینید.';
const ISSUED_BY_OTHERS =
  'در این فاصله پیش‌فاکتور این سفارش صادر شده است، شاید با مبلغ یا مدت اعتبار دیگری. وضعیت تازه را ببینید.';
const PAYMENT_OPEN = (reason: string) => `در این فاصله پرداخت‌های این فاکتور تغییر کرده است. ${reason}`;

const REMOVE_PAYMENTS = 'در «روش پرداخت» همهٔ پرداخت‌ها را حذف کنید و بعد خود فاکتور را.';
/** What comes before the deletion of an invoice that has payments, by the state that it is in. */
const PAID: Readonly<Record<string, string>> = {
  [ORDER_STATE.proforma]: `این فاکتور پرداخت ثبت‌شده دارد و با آن حذف نمی‌شود. ابتدا ${REMOVE_PAYMENTS}`,
  [ORDER_STATE.draft]: `پرداخت‌های این فاکتور پس از «اصلاح» هم مانده‌اند و فاکتور با آن‌ها حذف نمی‌شود. ابتدا آن را دوباره به پیش‌فاکتور ببرید، ${REMOVE_PAYMENTS}`,
};

const standsIn = ({ header }: Standing, states: readonly string[]) =>
  states.includes(header.orderState ?? '');
const isWhereSeen = ({ orderState }: OrderHeader, { currentState }: OrderStateChangeBody) =>
  !currentState || orderState === currentState;

/** Whoever takes the step may not know the state: once the sale is there, it isn't moved on any further. */
const leadsTo = (states: readonly string[]) => ({
  isDone: (now: Standing) => standsIn(now, states),
  canStart: (now: Standing, { body }: StateChange) => isWhereSeen(now.header, body) && !standsIn(now, states),
});
const registration = leadsTo(REGISTERED);

/** What the seller saw is read where they saw it. */
async function readPayable(orderHeaderId: string, { field }: Payable): Promise<Payable | undefined> {
  const text =
    field === 'totalStr'
      ? (await updateTotals(orderHeaderId, null)).totalStr
      : (await fetchInvoiceSummary(orderHeaderId))?.[field];
  return text ? { field, text } : undefined;
}

async function readStanding({ body, seen }: StateChange, isRegistration = false): Promise<Standing> {
  const { orderHeaderId } = body;
  const [header, payable] = await Promise.all([
    fetchInvoiceHeader(orderHeaderId),
    seen.payable && readPayable(orderHeaderId, seen.payable),
  ]);
  const isOpen = isWhereSeen(header, body);
  const readPaid = () =>
    fetchPaidStanding(orderHeaderId, header.ownerNetworkGradeId || null).catch((error) => {
      // Nothing is registered unseen. Elsewhere an order may have no plan to tell of.
      if ((isOpen && isRegistration) || !(error instanceof ApiError) || error.isRetryable) throw error;
      skipToast(error);
      return undefined;
    });
  return {
    header,
    payable,
    lines: seen.lines && isOpen ? (await fetchInvoiceLines(orderHeaderId)).rows : undefined,
    paid: seen.plan !== undefined && (isOpen || isRegistration) ? await readPaid() : undefined,
  };
}

const saleFacts = ({ header, payable, lines }: Omit<SeenSale, 'plan'>): Facts => ({
  مشتری: header && customerTitle(header.fullName ?? '', header.detailCode),
  'خالص پرداختی': payable && withRial(payable.text),
  'تعداد ردیف': lines && lineFacts(lines),
  'قیمت ردیف': lines && lineFacts(lines, ({ price }) => formatMoney(price)),
});

/** Why it can't be registered any more as it is paid by now. */
const openReasonOf = ({ header, paid }: Standing, { body }: StateChange) =>
  paid && isWhereSeen(header, body) ? confirmBlockReason(paid.plan, paid.offset) : null;

/** Why the service keeps an invoice, where its seller can do something about it. */
async function paidReasonOf(orderHeaderId: string, { orderState, ownerNetworkGradeId }: OrderHeader) {
  const reason = PAID[orderState ?? ''];
  const plan =
    reason && (await createPaymentHeader(orderHeaderId, null, ownerNetworkGradeId).catch(skipToast));
  return plan && hasRemovablePayments(plan) ? reason : undefined;
}

const stateChange = {
  record: ({ body }: StateChange) => ['invoice', body.orderHeaderId],
  read: (change: StateChange) => readStanding(change),
  seen: ({ seen }: StateChange) => ({ ...saleFacts(seen), ...paidFacts(seen.plan) }),
  // Whoever takes a sale back gives up its payments.
  facts: (now: Standing, { seen }: StateChange) => ({
    ...saleFacts(now),
    ...(now.paid && lossIn(paidFacts(now.paid.plan), paidFacts(seen.plan))),
  }),
  moved: () => MOVED,
  /** Gives the order as its seller has agreed to it. */
  async send({ body }: StateChange, { header }: Standing) {
    await changeState(body);
    return header;
  },
  found: ({ header }: Standing) => header,
};

/** The steps of a sale, each agreed to as its seller saw it. */
export const stateWrites = {
  /** Confirms a service too. */
  issueProforma: step<StateChange, Standing, OrderHeader>({
    ...stateChange,
    kind: 'issue',
    // No reading tells for how long a proforma is valid: only after an earlier try is one taken for the seller's own.
    isDone: (now, { body }, lost) =>
      standsIn(now, ISSUED) && !!lost?.sent.every((sent) => sent.body.validTime === body.validTime),
    canStart: (now, { body }) => standsIn(now, [body.currentState ?? ORDER_STATE.draft]),
    moved: (now) => (standsIn(now, ISSUED) ? ISSUED_BY_OTHERS : MOVED),
  }),
  registerSale: step<StateChange, Standing, OrderHeader>({
    ...stateChange,
    kind: 'registration',
    read: (change) => readStanding(change, true),
    seen: ({ seen }) => ({ ...saleFacts(seen), ...planFacts(seen.plan) }),
    facts(now) {
      // What was open may have been deferred by the registration itself.
      const untold = standsIn(now, REGISTERED) ? { نسیه: undefined } : {};
      return { ...saleFacts(now), ...(now.paid && planFacts(now.paid.plan)), ...untold };
    },
    ...registration,
    canStart: (now, change) => registration.canStart(now, change) && !openReasonOf(now, change),
    moved(now, change) {
      const reason = openReasonOf(now, change);
      return reason ? PAYMENT_OPEN(reason) : MOVED;
    },
  }),
  returnToDraft: step<StateChange, Standing, OrderHeader>({
    ...stateChange,
    ...leadsTo([ORDER_STATE.draft]),
    kind: 'return',
  }),
  deleteInvoice: step<StateChange, Standing, OrderHeader>({
    ...stateChange,
    ...leadsTo([ORDER_STATE.canceled, ORDER_STATE.invoiceCanceled]),
    kind: 'deletion',
    send: (change, now) =>
      stateChange.send(change, now).catch(async (error) => {
        if (!(error instanceof ApiError) || isLost(error)) throw error;
        // Its own message waits until it is clear whether the seller reads a better one.
        holdFailure(error);
        const why = await paidReasonOf(change.body.orderHeaderId, now.header);
        if (!why) {
          releaseFailure(error);
          throw error;
        }
        skipToast(error);
        throw stopped(why);
      }),
  }),
};
