/** The dashboards that the service knows, by their numbers there. */
export const HomeDashboardKind = {
  Executive: 1,
  SaleManager: 2,
  SaleSupervisor: 3,
  Seller: 4,
  Accountant: 5,
  Warehouse: 6,
  WarehouseManager: 7,
  WarehouseSupervisor: 8,
  WarehouseKeeper: 9,
} as const;
export type HomeDashboardKind = (typeof HomeDashboardKind)[keyof typeof HomeDashboardKind];

export const KIND_TITLES: Readonly<Record<HomeDashboardKind, string>> = {
  1: 'داشبورد مدیریت',
  2: 'داشبورد مدیر فروش',
  3: 'داشبورد سرپرست فروش',
  4: 'داشبورد عملکرد فروشنده',
  5: 'داشبورد حسابداری',
  6: 'داشبورد انبار',
  7: 'داشبورد مدیر انبار',
  8: 'داشبورد سرپرست انبار',
  9: 'داشبورد انباردار',
};

/** The last part of the address of each dashboard. */
export const KIND_PATHS: Readonly<Record<HomeDashboardKind, string>> = {
  1: 'executive',
  2: 'saleManager',
  3: 'saleSupervisor',
  4: 'seller',
  5: 'accountant',
  6: 'warehouse',
  7: 'warehouseManager',
  8: 'warehouseSupervisor',
  9: 'warehouseKeeper',
};

/** Their figures are compared with those of the period before. */
export const SALES_KINDS: readonly HomeDashboardKind[] = [1, 2, 3, 4];
/** Their figures are those of one or all warehouses of the user. */
export const WAREHOUSE_KINDS: readonly HomeDashboardKind[] = [6, 7, 8, 9];

export const hasComparison = (kind: HomeDashboardKind) => SALES_KINDS.includes(kind);
export const isWarehouseKind = (kind: HomeDashboardKind) => WAREHOUSE_KINDS.includes(kind);
export const isKind = (kind: unknown): kind is HomeDashboardKind =>
  Object.values(HomeDashboardKind).some((known) => known === kind);

/** The title as it stands among others of its sort. */
export const kindLabel = (kind: HomeDashboardKind) => KIND_TITLES[kind].replace('داشبورد ', '');
