import type { ColumnMeta, TableRow } from '@/frame/tables/columns';

export type TransferAccount = {
  bankName?: string | null;
  sheba?: string | null;
  accountNo?: string | null;
  cardNo?: string | null;
};

/** Money that a counterparty has paid. Fields that are not named here show through the columns of the reply. */
export type AccountingReceipt = TableRow & {
  receiptId?: string | null;
  receiptNoStr?: string | null;
  receiptDate?: string | null;
  receiptState?: string | null;
  receiptStateDesc?: string | null;
  creationTypeDesc?: string | null;
  receiptKindDesc?: string | null;
  /** The counterparty. */
  receiptDetailDesc?: string | null;
  insertUserName?: string | null;
  /** The cash part, in Rial. */
  cash?: number | null;
  receiptAccountId?: string | null;
  receiptCashDetailId?: string | null;
  receiptDesc?: string | null;
  orderHeaderId?: string | null;
  ownerGradeId?: string | null;
  /** The number of the order. */
  poNoStr?: string | null;
  regNumber?: string | number | null;
  documentId?: string | null;
  /** Names of banks, between commas. */
  voucherBanks?: string | null;
  voucherBankAccounts?: TransferAccount[] | null;
};

/** The row is null when there is no such receipt. */
export type ReceiptReply = { row: AccountingReceipt | null; meta: ColumnMeta[] };

export type ReceiptAttachment = { instrumentId?: string | null; imageNames?: string[] | null };

export type PaymentHistoryItem = {
  paymentId?: string | null;
  title?: string | null;
  /** As the server writes it. */
  amount?: string | null;
  amountPrice?: number | null;
  paymentDate?: string | null;
  showDate?: boolean | null;
  description?: string | null;
  imageNames?: string[] | null;
  /** Stands in for `imageNames`. */
  imageName?: string | null;
};

type PaymentHistoryGroup = { title?: string | null; list?: PaymentHistoryItem[] | null };

/** How the customer has chosen to pay the order of a receipt. */
export type OrderPaymentHistory = {
  description?: string | null;
  cash?: {
    title?: string | null;
    /** What was deferred. */
    nesieh?: PaymentHistoryItem | null;
    /** What was paid into a cash box. */
    cash?: PaymentHistoryItem | null;
    list?: PaymentHistoryItem[] | null;
  } | null;
  credit?: { title?: string | null; list?: PaymentHistoryGroup[] | null } | null;
};
