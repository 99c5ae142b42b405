import type { ColumnMeta } from '@/frame/tables/columns';

/** A sale request came from a customer, a purchase request went to a supplier. */
export type OrderKind = 'sale' | 'purchase';

/** What the other party is to the business. */
export const PARTY_LABEL = { sale: 'مشتری', purchase: 'تامین‌کننده' } as const satisfies Record<
  OrderKind,
  string
>;

/** One request. Amounts are in Rial. */
export type OrderStateRow = {
  orderHeaderId: string;
  poNoStr?: string | null;
  /** Empty until the request is invoiced. */
  invoiceNoStr?: string | null;
  refNo?: string | null;
  /** The other party's own number for the request. */
  counterpartyRefNo?: string | null;
  /** The other party, whichever side it is on. */
  sellerBusinessName?: string | null;
  insertDate?: string | null;
  orderState?: string | null;
  orderStateStr?: string | null;
  /** Sent back. */
  isRejected?: boolean | null;
  isOpen?: boolean | null;
  daysInCurrentState?: number | null;
  daysInCurrentStateStr?: string | null;
  currentStateSinceStr?: string | null;
  /** "Direct", "Mirrored" or "Pull". */
  orderOriginType?: string | null;
  orderOriginTypeDesc?: string | null;
  /** The province. */
  prev?: string | null;
  city?: string | null;
  totalItems?: number | null;
  totalAssignmentQty?: number | null;
  sumGrossAmount?: number | null;
  sumDiscount?: number | null;
  netAmount?: number | null;
  netAssignmentAmount?: number | null;
  orderTypeDesc?: string | null;
  userName?: string | null;
  isInPersonDelivery?: boolean | null;
  /** The steps passed so far. */
  progressStr?: string | null;
};

/** Figures of the whole result, not of one page. */
export type OrderListSummary = {
  totalCount?: number | null;
  todayCount?: number | null;
  openCount?: number | null;
  /** Longer than `STUCK_DAYS` in their state. */
  stuckCount?: number | null;
  invoicedCount?: number | null;
  invoicedNetAmount?: number | null;
  sumNetAmount?: number | null;
};

/** A value that occurs in the result, and how often. */
export type FacetOption = { value: string; label: string; count?: number | null };

export type OrderListPage = {
  list: OrderStateRow[];
  totalRecords: number;
  summary: OrderListSummary | null;
  statusOptions: FacetOption[];
  /** Provinces; sales only. */
  prevOptions: FacetOption[];
};

export type StateHistoryEntry = {
  rowNumber?: number | null;
  stage?: string | null;
  fromState?: string | null;
  toState?: string | null;
  changeDateStr?: string | null;
  changeTimeStr?: string | null;
  changeUserName?: string | null;
  /** The document that the change belongs to. */
  referenceTitle?: string | null;
  reason?: string | null;
};

/** Its other fields are those that the columns name. */
export type OrderItem = {
  orderDetailId?: unknown;
  rowNumber?: unknown;
  itemName?: unknown;
  [field: string]: unknown;
};
export type ItemColumn = ColumnMeta & { field: string };
export type OrderItems = { list: OrderItem[]; meta: ItemColumn[] };

/** One salesperson's share of one item. */
export type AttributionCredit = {
  orderDetailId?: string | null;
  salespersonName?: string | null;
  sharePercentStr?: string | null;
  /** 1 to 5. */
  attributionSource?: number | null;
  attributionSourceTitle?: string | null;
};

/** Whom an invoiced sale is credited to. */
export type SalesAttribution = {
  /** The owner of the invoice. */
  salespersonName?: string | null;
  salesRegionTitle?: string | null;
  credits?: AttributionCredit[] | null;
};
export type AttributionReply = { attribution: SalesAttribution | null; meta: ColumnMeta[] };
