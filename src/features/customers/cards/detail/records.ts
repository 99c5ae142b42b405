type Text = string | null;
/** A number, or its digits. */
type Count = number | string | null;

/** Amounts come as the server's text and, mostly, as a whole number of Rial beside it, which may be negative. */
export type Amounts<Name extends string> = { [Field in Name]?: Text } & {
  [Field in `${Name}Val`]?: number | null;
};

/** The side of a balance. */
export const BALANCE_TYPE = { none: 0, debtor: 1, creditor: 2 } as const;
export const CREDIT_STATUS = { valid: 1, expired: 2, inactive: 3 } as const;

/** A balance with its side, and what the server calls that. */
export type Balance = Amounts<'balance'> & { balanceType?: number | null; balanceTypeDesc?: Text };

export type CardHeader = {
  businessName?: Text;
  detailName?: Text;
  detailCodeStr?: Text;
  detailCode?: Count;
  nationalId?: Text;
  nationalCode?: Text;
  city?: Text;
  /** When the figures were taken. */
  printDateStr?: Text;
};

export type CardFinancial = Balance &
  Amounts<'purchaseTotal' | 'availableCredit' | 'creditLimit' | 'overdueAmount'> & { invoiceCount?: Count };

export type CardCredit = Amounts<'creditLimit' | 'usedCredit' | 'availableCredit'> & {
  creditStatus?: number | null;
  creditStatusDesc?: Text;
  /** 0 when there is none. */
  paymentTermMaxPeriodMonths?: number | null;
  paymentTermDesc?: Text;
  settlementTerms?: Text;
};

export type CardPerformance = Amounts<
  'purchaseTotal' | 'purchaseAvg' | 'maxOrderAmount' | 'returnTotal' | 'discountTotal'
> & { lastPurchaseDateStr?: Text; purchaseCount?: Count; returnCount?: Count };

export type CardAging = Amounts<'notDue' | 'bucket1To30' | 'bucket31To60' | 'bucket60Plus'> & {
  /** False when the server had nothing to read the ages from. */
  isAvailable?: boolean;
  itemCount?: Count;
  overdueCount?: Count;
  maxOverdueDays?: Count;
  ledgerVsItemsNote?: Text;
};

export type OpenItem = Amounts<'remainAmount' | 'returnAmount'> & {
  sourceId?: Text;
  kindDesc?: Text;
  chequeStateDesc?: Text;
  description?: Text;
  dueDateStr?: Text;
  overdueDaysStr?: Text;
  overdueDays?: number | null;
};

export type OpenInvoice = Amounts<'totalAmount' | 'paidAmount' | 'remainAmount'> & {
  /** Neither this nor a number for a cheque that belongs to no invoice. */
  orderHeaderId?: Text;
  invoiceNoStr?: Text;
  invoiceDateStr?: Text;
  dueDateStr?: Text;
  overdueDaysStr?: Text;
  maxOverdueDays?: number | null;
  items?: readonly OpenItem[] | null;
};

export type CustomerCardLedgerRow = Balance &
  Amounts<'debit' | 'credit'> & {
    rowNumber?: Count;
    regDateStr?: Text;
    documentTypeDesc?: Text;
    documentNoStr?: Text;
    description?: Text;
    accountCodeStr?: Text;
    accountName?: Text;
  };

/** All roles of a counterparty together, in a statement. */
export const ALL_ROLES = 0;
export const CUSTOMER_ROLE = 1;
export const SUPPLIER_ROLE = 2;

export type CardStatement = Amounts<'openingBalance' | 'closingBalance' | 'sumDebit' | 'sumCredit'> & {
  role?: number | null;
  roleDesc?: Text;
  fromDateStr?: Text;
  toDateStr?: Text;
  openingBalanceTypeDesc?: Text;
  closingBalanceType?: number | null;
  closingBalanceTypeDesc?: Text;
  rows?: readonly CustomerCardLedgerRow[] | null;
  note?: Text;
};

type InFlightOrder = Amounts<'amount'> & {
  orderHeaderId: string;
  poNoStr?: Text;
  stateDesc?: Text;
  insertDateStr?: Text;
};

export type CounterpartyOverall = Balance &
  Amounts<
    'yearDebitTurnover' | 'yearCreditTurnover' | 'unclearedCheques' | 'inFlightDebt' | 'totalWithInFlight'
  > & {
    summary?: Text;
    unclearedChequeCount?: number | null;
    excludedNote?: Text;
    /** Requests in progress, whose debt is not booked yet. */
    inFlightOrderCount?: number | null;
    inFlightOrders?: readonly InFlightOrder[] | null;
    totalWithInFlightType?: number | null;
    totalWithInFlightTypeDesc?: Text;
  };

export type RoleAccount = {
  accountCodeStr?: Text;
  accountName?: Text;
  debit?: Text;
  credit?: Text;
  balance?: Text;
  balanceTypeDesc?: Text;
  isUnclearedCheque?: boolean;
};

export type CounterpartyRole = Balance & {
  role: number;
  roleDesc?: Text;
  /** Active for this counterparty. */
  isVisible?: boolean;
  isLinked?: boolean;
  /** Only an explicit false says that there is none. */
  hasActivity?: boolean | null;
  transactionCount?: Count;
  yearCreditTurnover?: Text;
  yearDebitTurnover?: Text;
  lastTransactionDateStr?: Text;
  accounts?: readonly RoleAccount[] | null;
  /** What the business owes the counterparty and should have paid. */
  purchases?: (Amounts<'overdue'> & { maxOverdueDays?: number | null }) | null;
};

export type Counterparty = { overall: CounterpartyOverall; roles: readonly CounterpartyRole[] };

type CardBasis = { header: CardHeader; financial: CardFinancial; credit: CardCredit };

export type CustomerCardSummary = Partial<CardBasis> & { counterparty?: Counterparty | null };

export type CustomerCardDetails = Partial<CardBasis> & {
  performance?: CardPerformance | null;
  aging?: CardAging | null;
  openInvoices?: readonly OpenInvoice[] | null;
  statement?: CardStatement | null;
};

export type CustomerCard = CardBasis &
  Pick<CustomerCardSummary, 'counterparty'> &
  Omit<CustomerCardDetails, keyof CardBasis>;
