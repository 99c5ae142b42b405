import type { ServerDate } from '@/design/format/dates';

/** A part of a customer's credit. */
export type CreditLine = {
  creditId: string;
  ownerNetworkId: string;
  creditType?: string | null;
  creditTypeDesc?: string | null;
  amount?: number | string | null;
  /** The first ten characters are the day. */
  fromDate?: string | null;
  toDate?: string | null;
  creditDesc?: string | null;
  isActive?: boolean | null;
  /** The guarantee cheque behind the credit. */
  receiptId?: string | null;
  receiptNo?: number | string | null;
  receiptState?: string | null;
};

export type CreditForm = {
  creditType: string | null;
  /** The plain text of a number. */
  amount: string;
  /** Empty until it is chosen. */
  fromDate: ServerDate | '';
  toDate: ServerDate | '';
  creditDesc: string;
  isActive: boolean;
};

export type AddCreditBody = Omit<CreditForm, 'creditType'> & { ownerNetworkId: string; creditType: string };
export type UpdateCreditBody = AddCreditBody & { creditId: string };
