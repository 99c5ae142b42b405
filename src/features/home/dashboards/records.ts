import type { ServerDate } from '@/design/format/dates';

/** The service may leave out any field of a dashboard; the formatters write a missing figure as such. */
type Sent<Fields> = { [Name in keyof Fields]?: Fields[Name] | null };

/** The sales of one period. Amounts are without tax and less returns. */
export type SalesFigures = Sent<{
  saleAmount: number;
  returnAmount: number;
  profitPercent: number;
  saleQty: number;
  invoiceCount: number;
  customerCount: number;
  avgInvoiceAmount: number;
  creditAmount: number;
}>;

export type SalesKpi = Sent<{
  current: SalesFigures;
  /** Without it nothing is compared. */
  previous: SalesFigures;
  saleAmountChangePercent: number;
  invoiceCountChangePercent: number;
  saleQtyChangePercent: number;
  profitPercentChangePoints: number;
}>;

export type TrendPoint = { periodLabel: string } & Sent<{ saleAmount: number; profitAmount: number }>;

/** One point of several series: a number for each, by its id. */
export type DatedValues<Series extends string = string> = {
  dateStr: string;
  values?: { [Id in Series]?: number | null } | null;
};

/** A part of the sales: a customer, a kind of sale, a province, a brand. */
export type SaleShareRow = { key?: string | null; label: string } & Sent<{
  rank: number;
  saleAmount: number;
  sharePercent: number;
  invoiceCount: number;
}>;

/** A part of a whole by state or kind. */
export type DashboardBucket = { key: string; title: string } & Sent<{
  count: number;
  amount: number;
  sharePercent: number;
}>;

export type TargetProgress = { planName: string } & Sent<{
  scopeTitle: string;
  /** The user's part of the target of the region. */
  sharePercent: number;
  fromDateStr: string;
  toDateStr: string;
  targetAmount: number;
  achievedAmount: number;
  remainingAmount: number;
  achievementPercent: number;
  /** The sales from which on a commission is paid. */
  minAmount: number;
  minReached: boolean;
  minRemainingAmount: number;
  minPercentOfTarget: number;
  /** At the end of the month, if sales go on like this. */
  projectedAmount: number;
  projectedMinReached: boolean;
  requiredDailyForMin: number;
  workingDaysLeft: number;
  workingDaysTotal: number;
}>;

/** The forecast amounts are no part of the approved and pending ones. */
export type CommissionSummary = Sent<{
  approvedAmount: number;
  pendingAmount: number;
  netSales: number;
  collected: number;
  planCount: number;
  forecastPending: boolean;
  forecastAmount: number;
  forecastPeriodStr: string;
  forecastConditionalAmount: number;
  forecastProjectedAmount: number;
  forecastProjectedMinReached: boolean;
}>;

/** As of now, except what was collected, which belongs to the period. The counts are those of the parties. */
export type ReceivableSummary = Sent<{
  totalAmount: number;
  partyCount: number;
  overdueAmount: number;
  overdueCount: number;
  dueTodayAmount: number;
  dueTodayCount: number;
  collectedAmount: number;
  collectedCount: number;
}>;

export type TeamMember = { ownerUserInfoId: string } & Sent<{
  ownerNetworkId: string;
  name: string;
  isSupervisor: boolean;
  saleAmount: number;
  profitAmount: number;
  invoiceCount: number;
  customerCount: number;
  sharePercent: number;
  commission: number;
  collected: number;
  forecastCommission: number;
}>;

export type SalesRegion = { name: string } & Sent<{
  /** Sales outside any region have none. */
  saleGroupId: string;
  saleAmount: number;
  sharePercent: number;
  targetAmount: number;
  achievementPercent: number;
  minAmount: number;
  minReached: boolean;
}>;

export type SalesDashboardReply = Sent<{
  kpi: SalesKpi;
  series: readonly TrendPoint[];
  target: TargetProgress;
  regionTarget: TargetProgress;
  myTarget: TargetProgress;
  commission: CommissionSummary;
  receivable: ReceivableSummary;
  saleTypeMix: readonly SaleShareRow[];
  topCustomers: readonly SaleShareRow[];
  /** Of the manager's reply. */
  sellers: readonly TeamMember[];
  regions: readonly SalesRegion[];
  /** Of the supervisor's reply. */
  team: readonly TeamMember[];
  mySales: SalesFigures;
  activeCustomerCount: number;
  /** Of the seller's reply. */
  brandMix: readonly SaleShareRow[];
}>;

export type DashboardQueue = { key: string; title: string } & Sent<{
  openCount: number;
  avgAgeDays: number;
  maxAgeDays: number;
  /** The part that has waited longer than it should. */
  overSlaPercent: number;
  /** 1 is within target, 2 needs attention, 3 is critical. */
  status: number;
  statusTitle: string;
}>;

export type ExecutiveDashboardReply = Sent<{
  kpi: SalesKpi;
  saleVsPurchase: readonly DatedValues<'sale' | 'purchase'>[];
  purchaseAmount: number;
  purchaseCount: number;
  orderPipeline: readonly DashboardBucket[];
  receivable: ReceivableSummary;
  commission: CommissionSummary;
  provinceMix: readonly SaleShareRow[];
  saleTypeMix: readonly SaleShareRow[];
  queues: readonly DashboardQueue[];
  topCustomers: readonly SaleShareRow[];
}>;

export type TopDebtor = { groupKey: string; name: string } & Sent<{
  totalAmount: number;
  overdueAmount: number;
  itemCount: number;
  maxOverdueDays: number;
  oldestDueDate: ServerDate;
}>;

export type UpcomingCheque = { chequeId: string } & Sent<{
  chequeSerial: string;
  counterparty: string;
  amount: number;
  dueDateStr: string;
  stateTitle: string;
}>;

/** Balances, debtors and cheques are as of now, receipts, payments and documents those of the period. */
export type AccountantDashboardReply = Sent<{
  cashAndBankBalance: number;
  cashBalance: number;
  bankBalance: number;
  todayReceiptAmount: number;
  todayPaymentAmount: number;
  receiptAmount: number;
  receiptCount: number;
  paymentAmount: number;
  paymentCount: number;
  debtorCount: number;
  chequesInProgressCount: number;
  chequesInProgressAmount: number;
  returnedChequeCount: number;
  returnedChequeAmount: number;
  chequesDueTodayCount: number;
  chequesDueTodayAmount: number;
  documentCount: number;
  series: readonly DatedValues<'receipt' | 'payment'>[];
  documentStates: readonly DashboardBucket[];
  receiptMethodMix: readonly DashboardBucket[];
  paymentMethodMix: readonly DashboardBucket[];
  topDebtors: readonly TopDebtor[];
  receivable: ReceivableSummary;
  upcomingCheques: readonly UpcomingCheque[];
}>;

export type PriorityOrder = { orderHeaderId: string } & Sent<{
  orderNo: string;
  customerName: string;
  warehouseId: string;
  /** How long it has been waiting. */
  ageHours: number;
  totalAmount: number;
}>;

export type LowStockRow = { warehouseId: string } & Sent<{
  warehouseName: string;
  partNumber: string;
  itemName: string;
  onHandQty: number;
  minQty: number;
  statusTitle: string;
}>;

/** How many operations of each kind a person did in the period. */
export type StaffActivity = { userId: string } & Sent<{
  name: string;
  collectingCount: number;
  sentCount: number;
  dispatchedCount: number;
  receiptCount: number;
  total: number;
}>;

export type WarehouseToday = Sent<{
  avgCollectionMinutes: number;
  /** How many requisitions the average covers. */
  collectionSampleCount: number;
  remainingTasks: readonly DashboardBucket[];
}>;

export type WarehouseDashboardReply = Sent<{
  /** Those of the user, with their ids as keys. */
  warehouses: readonly DashboardBucket[];
  isLocked: boolean;
  isSupervisor: boolean;
  awaitingCollectionCount: number;
  requisitionStates: readonly DashboardBucket[];
  collectedInRange: number;
  sentInRange: number;
  sentToday: number;
  dispatchedInRange: number;
  receiptsInRange: number;
  receiptsToday: number;
  lowStockCount: number;
  outOfStockCount: number;
  series: readonly DatedValues<'collecting' | 'sent' | 'dispatched' | 'receipt'>[];
  activityMix: readonly DashboardBucket[];
  priorityOrders: readonly PriorityOrder[];
  lowStock: readonly LowStockRow[];
  staff: readonly StaffActivity[];
  today: WarehouseToday;
}>;
