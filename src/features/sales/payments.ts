/** One registered payment: a card reader slip, a transfer, a cheque or an online payment. */
export type PaymentDetail = {
  paymentId: string;
  paymentType?: string | null;
  amount?: number | string | null;
  /** Server path of the picture. */
  imageName?: string | null;
  /** Pictures of a cheque, its front first. */
  imageNames?: (string | null)[] | null;
  trackingNumber?: string | number | null;
  voucherDesc?: string | number | null;
  chequeSayadi?: string | number | null;
  chequeDateTime?: string | null;
};

/** A row of a share: all of the cash share, or one period of the credit share. */
export type OrderPayment = {
  orderPaymentId: string;
  /** The due day of the period, as the server writes it. */
  paymentDate?: string | null;
  paymentDetailList?: PaymentDetail[] | null;
};

export type PaymentShare = {
  amount?: number | string | null;
  /** Set once the open amount was deferred. */
  dueDate?: string | null;
  list?: OrderPayment[] | null;
};

/** How an order is paid. */
export type PaymentPlan = {
  cash?: PaymentShare | null;
  credit?: PaymentShare | null;
};
