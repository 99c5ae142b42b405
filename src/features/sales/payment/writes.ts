import { toLatinDigits } from '@/core/text/digits';
import { defineWrite } from '@/core/writes/defineWrite';
import { change, creation, type Edit, removal, step } from '@/core/writes/kinds';
import { formatJalaliDate } from '@/design/format/dates';
import { formatMoneyInput } from '@/design/format/money';
import { type PaymentDetail, type PaymentPlan, paidAmountOf } from '../../orders/payments';
import {
  addCheque,
  addPos,
  addVoucher,
  createPaymentHeader,
  deleteAllPayments,
  deleteCheque,
  deletePos,
  deleteVoucher,
  fetchCustomerCreditOffset,
  type Nesieh,
  type PaymentImageUpload,
  type PosPayment,
  saveCashBox,
  saveNesieh,
  startGatewayPayment,
  uploadPaymentImage,
  type Voucher,
} from './api';
import type { chequeBody } from './cheque';
import type { BankAccountOption } from './records';
import {
  cashBoxBody,
  deferredOf,
  detailsOf,
  type GatewayStart,
  hasRemovablePayments,
  isPlanned,
  lossIn,
  type PaymentChannel,
  paymentRow,
  picturesOf,
  removableFacts,
  rialText,
  rowOf,
} from './rules';

/** The order that is paid, as its payment plan is asked for. */
export type PaidOrder = {
  orderHeaderId: string;
  shopGradeId?: string | null;
  channel: PaymentChannel;
};

type Plan = PaymentPlan | null;

const PAID_RECORDS = { buyer: 'proforma', faceToFace: 'invoice' } as const satisfies Record<
  PaymentChannel,
  string
>;

/** A part of the seller's sale, or of the buyer's proforma: neither moves on while such a write may still arrive. */
const paymentsOf = ({ orderHeaderId, channel }: PaidOrder, ...part: readonly unknown[]) => [
  PAID_RECORDS[channel],
  orderHeaderId,
  'payments',
  ...part,
];

const readPlan = ({ orderHeaderId, shopGradeId, channel }: PaidOrder): Promise<Plan> =>
  createPaymentHeader(orderHeaderId, null, shopGradeId, channel);

// Payments of which there may be several

type Addition<Body> = PaidOrder & {
  body: Body;
  /** The payments that the user sees: a colleague may have registered the same receipt. */
  seen: readonly PaymentDetail[];
};
type OnePayment = PaidOrder & { paymentId: string };
type SeenPayment = PaidOrder & { payment: PaymentDetail };

/** What the service doesn't tell of a payment says nothing against it. */
function agrees(held: string | number | null | undefined, typed: string | null | undefined): boolean {
  // A code that the service keeps as a number has lost the zeros at its beginning.
  const plain = (code: string | number) => toLatinDigits(String(code)).trim().replace(/^0+/, '');
  return held == null || held === '' || plain(held) === plain(typed ?? '');
}

const addition = <Input extends Addition<{ orderPaymentTermId: string; amount: string }>>(
  type: 'pos' | 'voucher' | 'cheque',
  send: (body: Input['body']) => Promise<void>,
  isOf: (payment: PaymentDetail, input: Input) => boolean,
) =>
  creation<Input, PaymentDetail, void>({
    record: (input) => paymentsOf(input, input.body.orderPaymentTermId, type),
    read: async (input) =>
      (rowOf(await readPlan(input), input.body.orderPaymentTermId)?.paymentDetailList ?? []).filter(
        ({ paymentType }) => paymentType === type,
      ),
    idOf: ({ paymentId }) => paymentId,
    isOf: (payment, input) =>
      paidAmountOf(payment.amount) === Number(input.body.amount) && isOf(payment, input),
    isKnown: ({ paymentId }, { seen }) => seen.some((payment) => payment.paymentId === paymentId),
    send: ({ body }) => send(body),
  });

async function readPayment(input: OnePayment): Promise<PaymentDetail | undefined> {
  const details = detailsOf(await readPlan(input));
  return details.find(({ paymentId }) => paymentId === input.paymentId);
}

const deletion = (send: (paymentId: string, orderHeaderId: string) => Promise<void>) =>
  removal<SeenPayment, PaymentDetail, void>({
    record: ({ payment, ...order }) => paymentsOf(order, 'payment', payment.paymentId),
    read: ({ payment, ...order }) => readPayment({ ...order, paymentId: payment.paymentId }),
    seen: ({ payment }) => ({ پرداخت: [paymentRow(payment)] }),
    facts: (payment) => ({ پرداخت: [paymentRow(payment)] }),
    send: ({ orderHeaderId }, { paymentId }) => send(paymentId, orderHeaderId),
  });

type AccountNumbers = Pick<BankAccountOption, 'sheba' | 'cardNo' | 'accountNo'>;
const numbersOf = ({ sheba, cardNo, accountNo }: AccountNumbers) =>
  [sheba, cardNo, accountNo].flatMap((number) => number?.replace(/\D/g, '') || []);

/** Whether a transfer names one of its accounts; whose it names, payer's or payee's, the service decides. */
function isBetween(transfer: AccountNumbers, accounts: readonly AccountNumbers[]): boolean {
  const named = numbersOf(transfer);
  const known = accounts.flatMap(numbersOf);
  return !named.length || !known.length || named.some((number) => known.includes(number));
}

type PictureUpload = OnePayment &
  Pick<PaymentImageUpload, 'slot' | 'image'> & {
    /** The picture that the user saw in its place. */
    seen: string | null | undefined;
  };

// What the cash share has once, and a credit period too

export type CashBox = { amount: string; cashBoxId: string | null };

/** Nothing paid is an empty text. */
export const cashText = (amount: number | string | null | undefined) => String(paidAmountOf(amount) || '');

export function cashBoxOf(plan: Plan): CashBox {
  const { amount, receiptCashDetailId } = plan?.cash?.cash ?? {};
  return { amount: cashText(amount), cashBoxId: receiptCashDetailId ?? null };
}
const cashBox = (order: PaidOrder) => paymentsOf(order, 'cashBox');

type Deferral = { dueDate: string | null | undefined; remain: number };
type Deferred = PaidOrder & Pick<Nesieh, 'orderPaymentTermId'>;

async function readDeferral(input: Deferred): Promise<(Deferral & { plan: Plan; isCash: boolean }) | null> {
  const plan = await readPlan(input);
  const isCash = !!plan?.cash?.list?.some(
    ({ orderPaymentId }) => orderPaymentId === input.orderPaymentTermId,
  );
  const share = isCash ? plan?.cash : rowOf(plan, input.orderPaymentTermId);
  return share ? { plan, isCash, dueDate: share.dueDate, remain: share.remain ?? 0 } : null;
}
/** What is open of a row follows from all payments on it. */
const deferral = (input: Deferred) => paymentsOf(input, input.orderPaymentTermId);
const deferralFacts = ({ dueDate, remain }: Deferral) => ({
  'مبلغ نسیه': rialText(Math.max(remain, 0)),
  'تاریخ بازپرداخت': formatJalaliDate(dueDate),
});
const isSameDay = (one: string | null | undefined, other: string | null | undefined) =>
  (one ?? '').slice(0, 10) === (other ?? '').slice(0, 10);

// The plan as a whole

const whole = (order: PaidOrder) => paymentsOf(order);

/** Whoever gives up the payments that they see doesn't give up those of a colleague. */
const agreedLoss = {
  seen: ({ seen }: { seen: Plan }) => removableFacts(seen),
  facts: (plan: Plan, { seen }: { seen: Plan }) => lossIn(removableFacts(plan), removableFacts(seen)),
};

type TermChoice = PaidOrder & {
  termId: string;
  /** The term that the order had. */
  seenTermId: string | null;
  seen: Plan;
};

export const paymentWrites = {
  addPos: addition<Addition<PosPayment>>(
    'pos',
    addPos,
    ({ trackingNumber, posPaymentDetailId }, { body }) =>
      agrees(trackingNumber, body.trackingNumber) && agrees(posPaymentDetailId, body.detailId),
  ),
  addVoucher: addition<Addition<Voucher> & { accounts: readonly AccountNumbers[] }>(
    'voucher',
    addVoucher,
    (payment, { body, accounts }) =>
      agrees(payment.voucherDesc, body.voucherDesc) && isBetween(payment, accounts),
  ),
  addCheque: addition<Addition<ReturnType<typeof chequeBody>>>(
    'cheque',
    addCheque,
    (cheque, { body }) =>
      (
        ['chequeSayadi', 'chequeSeries', 'chequeSerial', 'bankNameId', 'branchCode', 'branchName'] as const
      ).every((field) => agrees(cheque[field], body[field])) &&
      (!cheque.chequeDateTime ||
        !body.chequeDateTime ||
        isSameDay(cheque.chequeDateTime, body.chequeDateTime)),
  ),
  deletePos: deletion(deletePos),
  deleteVoucher: deletion(deleteVoucher),
  deleteCheque: deletion(deleteCheque),

  /** The service names pictures itself: after a lost answer, the one that has come into the place is taken for it. */
  attachPicture: defineWrite<PictureUpload, string | null | undefined, void>({
    record: (input) => paymentsOf(input, 'payment', input.paymentId, 'picture', input.slot ?? 0),
    async read(input) {
      const payment = await readPayment(input);
      return payment && (picturesOf(payment)[Math.max((input.slot ?? 0) - 1, 0)] || null);
    },
    judge(now, input, { lost, told }) {
      if (now === undefined) return { refuse: 'این پرداخت در این فاصله حذف شده است؛ تصویری پیوست نشد.' };
      const hasArrived = lost && now !== lost.before && lost.sent.at(-1)?.image === input.image;
      if (hasArrived) return { found: undefined };
      if (now !== (input.seen || null) && now !== told) {
        return { ask: 'در این فاصله تصویر دیگری پیوست شده است. اگر می‌خواهید جایگزین شود، دوباره بزنید.' };
      }
      return { send: async () => void (await uploadPaymentImage(input)) };
    },
  }),

  saveCashBox: change<PaidOrder & Edit<CashBox>, CashBox, PaymentPlan, void>({
    record: cashBox,
    read: readPlan,
    valuesOf: cashBoxOf,
    names: { amount: 'مبلغ نقدی', cashBoxId: 'صندوق' },
    textOf: (name, { amount }) => (name === 'amount' ? formatMoneyInput(amount) : 'صندوق دیگری'),
    send: ({ amount, cashBoxId }, { orderHeaderId }) =>
      saveCashBox(amount ? cashBoxBody(orderHeaderId, amount, cashBoxId) : cashBoxBody(orderHeaderId, 0)),
  }),
  deleteCashBox: removal<PaidOrder & { seen: CashBox }, CashBox, void>({
    record: cashBox,
    hasNoId: true,
    async read(input) {
      const held = cashBoxOf(await readPlan(input));
      return held.amount ? held : null;
    },
    seen: ({ seen }) => ({ 'مبلغ نقدی': rialText(seen.amount) }),
    facts: ({ amount }) => ({ 'مبلغ نقدی': rialText(amount) }),
    send: ({ orderHeaderId }) => saveCashBox(cashBoxBody(orderHeaderId, 0)),
  }),

  /** Defers what is open of the cash share, or settles a credit period without a cheque. */
  defer: step<Deferred & { dueDate: string; dueAmount: number }, Deferral | null, void>({
    record: deferral,
    async read(input) {
      const now = await readDeferral(input);
      if (!now) return null;
      const { plan, isCash, dueDate, remain } = now;
      // What the customer has in credit goes off, which the plan itself doesn't tell.
      const hasOffset = isCash && !dueDate && remain !== input.dueAmount;
      const offset = hasOffset ? await fetchCustomerCreditOffset(input.orderHeaderId) : null;
      return { dueDate, remain: offset ? deferredOf(plan?.cash, offset) : remain };
    },
    isDone: (now, { dueDate }) => !!now?.dueDate && isSameDay(now.dueDate, dueDate),
    canStart: (now) => !!now && !now.dueDate,
    seen: ({ dueAmount }) => ({ 'مبلغ باقی‌مانده': rialText(dueAmount) }),
    // Once it is deferred, the plan may tell another rest.
    facts: (now) => ({ 'مبلغ باقی‌مانده': now?.dueDate ? undefined : rialText(now?.remain) }),
    send: ({ orderHeaderId, orderPaymentTermId, dueDate, channel }, now) =>
      saveNesieh({ orderHeaderId, orderPaymentTermId, dueDate, dueAmount: now?.remain ?? 0 }, channel),
  }),
  /** `seen` is what was deferred: once that is paid it may go by itself, and stays where something is open again. */
  takeBackDeferral: step<Deferred & { seen: Deferral }, Deferral | null, void>({
    kind: 'takeBackDeferral',
    record: deferral,
    read: readDeferral,
    isDone: (now) => !now?.dueDate,
    canStart: (now, { seen }) => !!now?.dueDate && (now.remain ?? 0) > 0 === seen.remain > 0,
    seen: ({ seen }) => deferralFacts(seen),
    facts: (now) => (now?.dueDate ? deferralFacts(now) : {}),
    send: ({ orderHeaderId, orderPaymentTermId, channel }) =>
      saveNesieh({ orderHeaderId, orderPaymentTermId, dueDate: null, dueAmount: null }, channel),
  }),

  /**
   * Gives the address of a payment page. Nothing is paid before the buyer has been there, so only a payment that they
   * don't know of yet stands in its way.
   */
  payOnline: step<
    PaidOrder & { start: GatewayStart; known: readonly PaymentDetail[] },
    PaymentDetail[],
    string
  >({
    record: (input) => paymentsOf(input, input.start.orderPaymentId, 'gateway'),
    read: async (input) =>
      (rowOf(await readPlan(input), input.start.orderPaymentId)?.paymentDetailList ?? []).filter(
        ({ paymentType }) => paymentType === 'online',
      ),
    isDone: () => false,
    canStart: () => true,
    // No money moves before the buyer pays there.
    isIdempotent: true,
    seen: ({ known }) => ({ پرداخت: known.map(paymentRow) }),
    facts: (now) => ({ پرداخت: now.map(paymentRow) }),
    send: ({ start }) => startGatewayPayment(start),
  }),

  /** Builds the plan of the order anew. */
  chooseTerm: step<TermChoice, Plan, Plan>({
    record: whole,
    read: readPlan,
    isDone: (plan, { termId }) => plan?.paymentTermId === termId,
    // Choosing the term that it has, whoever chose it, builds the plan anew too.
    canStart: (plan, { termId, seenTermId }) =>
      !plan?.paymentTermId || plan.paymentTermId === seenTermId || plan.paymentTermId === termId,
    // Perhaps long ago: the plan may never have been read here.
    moved: () => 'برای این سفارش روش پرداخت دیگری انتخاب شده است. آن را ببینید.',
    ...agreedLoss,
    send: ({ orderHeaderId, termId, shopGradeId, channel }) =>
      createPaymentHeader(orderHeaderId, termId, shopGradeId, channel),
    found: (plan) => plan,
  }),
  removeAll: step<PaidOrder & { seen: Plan }, Plan, void>({
    kind: 'removeAll',
    record: whole,
    read: readPlan,
    // A plan without payments is removed for its term.
    isDone: (plan, { seen }) =>
      !hasRemovablePayments(plan) && (hasRemovablePayments(seen) || !isPlanned(plan)),
    canStart: isPlanned,
    ...agreedLoss,
    send: ({ orderHeaderId, channel }) => deleteAllPayments(orderHeaderId, channel),
  }),
};
