/** How an order is paid. Only the payments are kept: what is due and open follows from the order's figures. */
import { randomUUID } from 'node:crypto';
import { formatJalaliDate, toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import { formatRial } from '../../src/design/format/money';
import type {
  OrderPayment,
  PaymentDetail,
  PaymentPlan,
  PaymentShare,
} from '../../src/features/orders/payments';
import type { LegacyPaymentRow } from '../../src/features/sales/proforma/records';
import { BANKS } from '../../src/fixtures/bankDefinitions';
import { sum } from '../../src/fixtures/values';
import { idOf } from '../accounts';
import { figuresOf, partOf } from './figures';
import type { Order } from './order';

/** A part is due at once, the rest in monthly periods. */
const term = (number: number, description: string, cashPercent: number, periods: number) => ({
  paymentTermId: idOf(8, number),
  description,
  cashPercent,
  periods,
});
export const CASH_TERM = term(1, 'نقدی', 100, 0);
export const PAYMENT_TERMS = [
  CASH_TERM,
  term(2, '۳۰٪ نقد، دو چک ماهانه', 30, 2),
  term(3, 'سه چک ماهانه', 0, 3),
] as const;
type PaymentTerm = (typeof PAYMENT_TERMS)[number];

export const DAYS_OF_PERIOD = 30;
export const NESIEH_MAX_DAYS = 5;

/** The n-th bank account of a business. */
export const bankAccountIdOf = (shopId: string, n: number) => idOf(9, Number(shopId.slice(-12)) * 1000 + n);
export const MAIN_ACCOUNT = 21;

export type PaidDetail = PaymentDetail & {
  amount: number;
  /** The seller's account that a transfer went to. */
  accountId?: string;
  /** Where a cheque has gone; without it the seller holds it. */
  chequeOutcome?: 'atBank' | 'collected' | 'endorsed' | 'returned' | null;
};
type Row = {
  orderPaymentId: string;
  /** 0 is due at once. */
  period: number;
  /** Set once what is open was deferred. */
  dueDate: string | null;
  details: PaidDetail[];
};
export type Payments = {
  term: PaymentTerm;
  rows: Row[];
  cashBox: { amount: number; receiptCashDetailId: string } | null;
};

export function newPayments(chosen: PaymentTerm): Payments {
  const periods = Array.from({ length: chosen.periods }, (_, index) => index + 1);
  return {
    term: chosen,
    rows: (chosen.cashPercent ? [0, ...periods] : periods).map((period) => ({
      orderPaymentId: randomUUID(),
      period,
      dueDate: null,
      details: [],
    })),
    cashBox: null,
  };
}

/** What came over the gateway stays when the payments of an order are removed. */
export function onlyOnline(payments: Payments | null): Payments | null {
  const rows = payments?.rows.map((row) => ({
    ...row,
    dueDate: null,
    details: row.details.filter(({ paymentType }) => paymentType === 'online'),
  }));
  return payments && rows?.some(({ details }) => details.length)
    ? { ...payments, rows, cashBox: null }
    : null;
}

export const detailsOf = ({ payments }: Order): PaidDetail[] =>
  payments?.rows.flatMap(({ details }) => details) ?? [];

export const hasPayments = ({ payments }: Order) =>
  !!payments &&
  (!!payments.cashBox || payments.rows.some(({ details, dueDate }) => details.length || dueDate));

export const payableOf = (order: Order) => figuresOf(order, 'given').payable;

type DueRow = Row & { amount: number; paid: number; remain: number };

/** The rows with what is due and open on each. */
export function dueRowsOf(order: Order): DueRow[] {
  if (!order.payments) return [];
  const { term: chosen, rows, cashBox } = order.payments;
  const payable = payableOf(order);
  const atOnce = partOf(payable, chosen.cashPercent);
  const share = Math.floor((payable - atOnce) / Math.max(1, chosen.periods));
  return rows.map((row) => {
    const isLast = row.period === chosen.periods;
    const later = isLast ? payable - atOnce - share * (chosen.periods - 1) : share;
    const amount = row.period ? later : atOnce;
    const paid = sum(row.details, (detail) => detail.amount) + (row.period ? 0 : (cashBox?.amount ?? 0));
    return { ...row, amount, paid, remain: amount - paid };
  });
}

/** Where the payment of an order stands; the parts always make up what is payable. */
export function standingOf(order: Order) {
  const rows = dueRowsOf(order);
  const payable = payableOf(order);
  const paid = sum(rows, (row) => row.paid);
  const cashRemain = rows.find(({ period }) => !period)?.remain ?? (rows.length ? 0 : payable);
  const credit = order.appliedCredit ?? Math.max(0, Math.min(order.customer?.creditBalance ?? 0, cashRemain));
  const deferred = sum(rows, ({ period, dueDate, remain }) => (dueDate ? remain - (period ? 0 : credit) : 0));
  return { payable, paid, cashRemain, credit, deferred, open: payable - paid - credit - deferred };
}

/** What still stands against the payment as a whole. */
export function openReasonOf(order: Order): string | null {
  if (!order.payments) return 'ابتدا روش پرداخت را انتخاب کنید.';
  const { open } = standingOf(order);
  if (!open) return null;
  const amount = formatRial(Math.abs(open), { mode: 'full' }).text;
  return open > 0
    ? `${amount} از مبلغ سفارش پرداخت نشده است.`
    : `${amount} بیش از مبلغ سفارش پرداخت شده است.`;
}

/** Online payments have no receipt to photograph. */
export const missingPictureOf = (order: Order): string | null =>
  detailsOf(order).some(({ paymentType, imageName }) => paymentType !== 'online' && !imageName)
    ? 'تصویر همهٔ پرداخت‌ها را پیوست کنید.'
    : null;

const shareOf = (rows: OrderPayment[], more: Partial<PaymentShare> = {}): PaymentShare | null =>
  rows.length
    ? {
        amount: sum(rows, ({ amount }) => amount ?? 0),
        remain: sum(rows, ({ remain }) => remain ?? 0),
        dueDate: null,
        ...more,
        list: rows,
      }
    : null;

export function planOf(order: Order): PaymentPlan {
  const { credit } = standingOf(order);
  const rows = dueRowsOf(order).map(({ orderPaymentId, period, dueDate, details, amount, remain }) => {
    const due = addDays(order.insertDate, period * DAYS_OF_PERIOD);
    return {
      orderPaymentId,
      period,
      dueDate,
      amount,
      // What was deferred is less by what the seller owes.
      remain: dueDate && !period ? remain - credit : remain,
      paymentDate: formatJalaliDate(due),
      paymentDateMiladi: `${toServerDate(due)}T00:00:00`,
      paymentDetailList: details,
    };
  });
  const atOnce = rows.filter(({ period }) => !period);
  return {
    paymentTermId: order.payments?.term.paymentTermId ?? null,
    payableNesieh: !!order.customer,
    nesiehMaxDays: NESIEH_MAX_DAYS,
    commission: 1,
    cash: shareOf(atOnce, {
      dueDate: atOnce[0]?.dueDate,
      cash: order.payments?.cashBox ?? { amount: null, receiptCashDetailId: null },
    }),
    credit: shareOf(rows.filter(({ period }) => period)),
  };
}

/** The payments in the newer form; the older one knows only transfers and pictures. */
export function paymentsFrom(older: readonly LegacyPaymentRow[]): Payments {
  const payments = newPayments(CASH_TERM);
  payments.rows[0]?.details.push(
    ...older.map(({ orderPaymentId, title, amount, trackingNumber, imageName }) => ({
      paymentId: orderPaymentId,
      amount: Number(String(amount ?? 0).replaceAll(',', '')),
      imageName,
      ...(title?.startsWith('چک')
        ? { paymentType: 'cheque', chequeSerial: trackingNumber }
        : { paymentType: 'voucher', voucherDesc: trackingNumber }),
    })),
  );
  return payments;
}

/** Pays all that is open by bank transfer, less what the seller owes. */
export function payByTransfer(order: Order): void {
  order.payments ??= newPayments(CASH_TERM);
  const { credit } = standingOf(order);
  const remains = new Map(
    dueRowsOf(order).map(({ orderPaymentId, period, remain }) => [
      orderPaymentId,
      remain - (period ? 0 : credit),
    ]),
  );
  for (const row of order.payments.rows) {
    const amount = remains.get(row.orderPaymentId) ?? 0;
    if (row.dueDate || amount <= 0) continue;
    row.details.push({
      paymentId: randomUUID(),
      amount,
      paymentType: 'voucher',
      voucherDesc: '774411',
      imageName: 'payments/transfer.jpg',
      accountId: bankAccountIdOf(order.store.sellerShopId ?? '', MAIN_ACCOUNT),
    });
  }
}

/** Pays the first part of an order in every way that there is: into the cash box, by card, cheque and transfer. */
export function payInEveryWay(order: Order, receiptCashDetailId: string): void {
  const row = order.payments?.rows[0];
  const transfer = row?.details[0];
  if (!order.payments || !row || !transfer) return;
  const part = partOf(transfer.amount, 20);
  order.payments.cashBox = { amount: part, receiptCashDetailId };
  transfer.amount -= part * 3;
  row.details.push(
    {
      paymentId: randomUUID(),
      amount: part,
      paymentType: 'pos',
      trackingNumber: '552201',
      imageName: 'payments/slip.jpg',
    },
    {
      paymentId: randomUUID(),
      amount: part,
      paymentType: 'cheque',
      chequeSeries: 'الف/۱۲',
      chequeSerial: `44${order.number}`,
      chequeSayadi: `123456789012${order.number}`,
      chequeDateTime: `${toServerDate(addDays(order.insertDate, DAYS_OF_PERIOD))}T00:00:00`,
      bankNameId: BANKS[0]?.bankNameId,
      branchName: 'مرکزی',
      branchCode: '101',
      imageNames: ['payments/cheque-front.jpg', 'payments/cheque-back.jpg'],
    },
  );
}
