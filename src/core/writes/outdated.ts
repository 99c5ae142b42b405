import type { QueryKey } from '@tanstack/react-query';

/** The first word of each area's query keys. */
export const AREA = {
  baskets: 'basket',
  sales: 'sale',
  proformas: 'buyerProforma',
  orders: 'orders',
  products: 'products',
  dashboards: 'home',
  commission: 'myCommission',
  partners: 'partners',
  credits: 'credits',
  reports: 'reports',
  cheques: 'checks',
  receipts: 'receipts',
  accounts: 'accountReview',
  banks: 'bankDefinitions',
  requisitions: 'warehouseRequisition',
  transfers: 'warehouseTransfer',
  cardex: 'warehouseCardex',
  inventory: 'warehouseInventory',
  discrepancies: 'warehouseDiscrepancy',
} as const;

const BASKETS = [AREA.baskets] as const;
const SALES = [AREA.sales] as const;
/** The sales that are still being written. */
const OPEN_SALES = [AREA.sales, 'pending'] as const;
const PROFORMAS = [AREA.proformas] as const;
const ORDERS = [AREA.orders] as const;
const PRODUCTS = [AREA.products] as const;
const DASHBOARDS = [AREA.dashboards] as const;
const COMMISSION = [AREA.commission] as const;
const CUSTOMERS = [AREA.partners] as const;
const CREDITS = [AREA.credits] as const;
const REPORTS = [AREA.reports] as const;
const CHEQUES = [AREA.cheques] as const;
const RECEIPTS = [AREA.receipts] as const;
const ACCOUNTS = [AREA.accounts] as const;
const BANKS = [AREA.banks] as const;
const REQUISITIONS = [AREA.requisitions] as const;
const TRANSFERS = [AREA.transfers] as const;
const CARDEX = [AREA.cardex] as const;
const INVENTORY = [AREA.inventory] as const;
const DISCREPANCIES = [AREA.discrepancies] as const;

const SALE_SUMS = [
  OPEN_SALES,
  ORDERS,
  BASKETS,
  PROFORMAS,
  PRODUCTS,
  DASHBOARDS,
  COMMISSION,
  REPORTS,
  // Goods that are allocated to a sale are no longer free.
  INVENTORY,
] as const;

/**
 * The data that each kind of change makes stale, in other areas too. A write names its kind in `outdates`.
 * Screens that show such data read it again: at once if they are visible, else when the user comes back to them.
 */
export const OUTDATED_BY = {
  /** A sale or a request: made, changed, deleted, moved to another state. */
  order: [SALES, ORDERS, BASKETS, PROFORMAS, DASHBOARDS, COMMISSION, REPORTS],
  /** The lines and sums of a sale while it is written. The write names the keys of its own screens besides. */
  saleSum: SALE_SUMS,
  /** A sale that moved to another state: what its buyer owes changes with it. */
  saleState: [...SALE_SUMS, CREDITS, RECEIPTS, ACCOUNTS, CARDEX, REQUISITIONS],
  /** Money that was taken, given back or promised. */
  payment: [SALES, ORDERS, PROFORMAS, RECEIPTS, CHEQUES, CREDITS, REPORTS, ACCOUNTS, DASHBOARDS, COMMISSION],
  /** What a product costs, or who sees its price. */
  price: [PRODUCTS, SALES, BASKETS],
  /** Goods that came, went or were counted. */
  stock: [CARDEX, INVENTORY, DISCREPANCIES, PRODUCTS, SALES, BASKETS, DASHBOARDS],
  /** A requisition that was changed or moved to another stage. */
  requisition: [
    REQUISITIONS,
    TRANSFERS,
    CARDEX,
    INVENTORY,
    DISCREPANCIES,
    PRODUCTS,
    SALES,
    ORDERS,
    BASKETS,
    DASHBOARDS,
  ],
  /** Where an item lies in its warehouse. */
  location: [REQUISITIONS],
  /** A decision on a discrepancy: it corrects the stock, the order and the accounts. */
  discrepancy: [
    DISCREPANCIES,
    CARDEX,
    INVENTORY,
    PRODUCTS,
    SALES,
    ORDERS,
    CREDITS,
    REPORTS,
    ACCOUNTS,
    DASHBOARDS,
  ],
  /** Who buys and sells, and on what terms. */
  partner: [CUSTOMERS, CREDITS, SALES, REPORTS],
  credit: [CREDITS, SALES, REPORTS],
  cheque: [CHEQUES, RECEIPTS, CREDITS, REPORTS, ACCOUNTS, DASHBOARDS],
  /** Bank accounts and branches. */
  bank: [BANKS, CHEQUES, SALES, RECEIPTS],
} as const satisfies Record<string, readonly QueryKey[]>;
