import type { SelectOption } from '@/design/pickers/SelectField';
import type { PaymentPlan } from '../../orders/payments';

/** The server's check that the registered payments of a face-to-face invoice equal its amount. */
export type DirectInvoiceGate = {
  /** The check concerns this order. */
  applies: boolean;
  /** They are equal. */
  allowed?: boolean | null;
  invoiceAmount?: number | null;
  paid?: number | null;
  nesiyeh?: number | null;
  remain?: number | null;
  message?: string | null;
};

/** What the customer has in credit with the seller, set off against this order. */
export type CustomerCreditOffset = {
  appliedCredit: number;
  netPayable: number;
  /** When the rest falls due, which is deferred on confirmation. */
  nesiyehDueDate?: string | null;
};

export type PaidStanding = { plan: PaymentPlan | null; offset: CustomerCreditOffset | null };

export type MaxCreditDays = { maxCreditDays: number; sourceTitle?: string | null };

/** How the buyer stands with the seller. */
export type RemainCredit = {
  creditAmountStr?: string | null;
  remCreditStr?: string | null;
  blockedAmountStr?: string | null;
  remCreditAmount?: number | null;
  remCreditAmountStr?: string | null;
  remDebitStr?: string | null;
  overdueReceivableAmount?: number | null;
  overdueReceivableAmountStr?: string | null;
  campaignCreditInUse?: number | null;
  campaignCreditInUseStr?: string | null;
};

export type BankAccountOption = SelectOption & {
  sheba?: string | null;
  cardNo?: string | null;
  accountNo?: string | null;
};

/** What of a receipt the payment plan of its order depends on. */
export type OrderReceipt = {
  /** The server made it for the order. */
  isSystemCreated?: boolean | null;
  receiptDesc?: string | null;
  receiptState?: string | null;
};
