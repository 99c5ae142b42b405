export const CONFIRMED_RECEIPT_STATE = '955bae8f-2935-4e22-a0b6-4fee40e9f5f1';

/** One registered payment: a card reader slip, a transfer, a cheque or an online payment. */
export type PaymentDetail = {
  paymentId: string;
  /** "pos", "voucher", "cheque" or "online". */
  paymentType?: string | null;
  amount?: number | string | null;
  /** Server path of the picture. */
  imageName?: string | null;
  /** Pictures of a cheque, its front first. */
  imageNames?: (string | null)[] | null;
  /** As the server shows it: the due day of a cheque, the moment of an online payment. */
  paymentDate?: string | null;

  // Card reader
  trackingNumber?: string | number | null;
  /** The terminal. */
  posPaymentDetailId?: string | null;

  // Transfer
  /** Its tracking number. */
  voucherDesc?: string | number | null;
  sheba?: string | null;
  cardNo?: string | null;
  accountNo?: string | null;

  // Cheque
  chequeSeries?: string | null;
  chequeSerial?: string | null;
  chequeSayadi?: string | number | null;
  chequeDateTime?: string | null;
  bankNameId?: string | null;
  branchCode?: string | null;
  branchName?: string | null;

  // Online
  /** The reference number of the gateway. */
  refId?: string | number | null;
};

/** A row of a share: all of the cash share, or one period of the credit share. */
export type OrderPayment = {
  orderPaymentId: string;
  amount?: number | null;
  remain?: number | null;
  /** The place of a credit period among the others. */
  period?: number | null;
  /** Set once a credit period was settled without a cheque. */
  dueDate?: string | null;
  /** The due day of the period, as the server writes it. */
  paymentDate?: string | null;
  /** The same day in the Gregorian calendar. */
  paymentDateMiladi?: string | null;
  paymentDetailList?: PaymentDetail[] | null;
};

export type PaymentShare = {
  amount?: number | string | null;
  remain?: number | null;
  /** Set once the open amount was deferred. */
  dueDate?: string | null;
  /** Of the cash share: what was paid into a cash box. */
  cash?: { amount?: number | string | null; receiptCashDetailId?: string | null } | null;
  list?: OrderPayment[] | null;
};

/** How an order is paid, under one payment term. */
export type PaymentPlan = {
  paymentTermId?: string | null;
  /** The seller may defer open amounts. */
  payableNesieh?: boolean | null;
  nesiehMaxDays?: number | null;
  /** The buyer may pay online when it is above 0. */
  commission?: number | null;
  cash?: PaymentShare | null;
  credit?: PaymentShare | null;
};

/** An amount as a number; one that is no number counts as 0. */
export function paidAmountOf(amount: number | string | null | undefined): number {
  const number = Number(amount ?? 0);
  return Number.isFinite(number) ? number : 0;
}

export const hasImage = ({ imageName, imageNames }: PaymentDetail): boolean =>
  !!imageName || !!imageNames?.some(Boolean);
