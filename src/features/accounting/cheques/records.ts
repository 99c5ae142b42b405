/** Received cheques come in, those that the business issued go out. */
export type ChequeDirection = 'incoming' | 'outgoing';

export type Cheque = {
  chequeId: string;
  chequeSerial?: string | null;
  chequeSeries?: string | null;
  chequeSayadi?: string | null;
  /** The due day. */
  chequeDate?: string | null;
  chequeAmount?: number | null;
  /** Stands in for `chequeAmount`. */
  amount?: number | null;
  chequeAmountStr?: string | null;
  chequeState?: string | null;
  chequeStateDesc?: string | null;
  /** The counterparty. */
  detailName?: string | null;
  detailCode?: number | string | null;
  chequeDescription?: string | null;
  documentId?: string | null;
  documentNoStr?: string | null;
  receiptKind?: string | null;
  bankAccountBankName?: string | null;
  /** Stands in for `bankAccountBankName`. */
  bankAccountTitle?: string | null;
  bankAccountBranchName?: string | null;
  bankAccountBranchNo?: string | null;
  bankAccountNo?: string | null;
};

export type ChequeStateHistoryRow = {
  rowNumber: number;
  stage?: string | null;
  fromState?: string | null;
  toState?: string | null;
  changeDateStr?: string | null;
  changeTimeStr?: string | null;
  changeUserName?: string | null;
  /** What caused the change. */
  referenceTitle?: string | null;
  /** Its end may name a bank: see `splitBankReason`. */
  reason?: string | null;
};

export type ChequeListBody = {
  isReceipt: boolean;
  /** Every state when it is empty. */
  chequeState: string[];
  detailId: string | null;
  searchText?: string;
};

export type ChequeOperationBody = {
  chequeId: string;
  operation: number;
  bankDetailId: string | null;
  passedDate?: string;
  currentState?: string | null;
};

export type ChequeEditBody = {
  chequeId: string;
  chequeSerial: string;
  chequeSeries: string;
  chequeSayadi: string;
  chequeDateTime: string;
  amount: number | null;
  chequeDescription: string | null;
};

/** Texts as they stand in the fields. */
export type ChequeEditForm = {
  chequeSerial: string;
  chequeSeries: string;
  /** The plain text of a number. */
  amount: string;
  chequeDate: Date | null;
  chequeDescription: string;
};
