import type { QueryKey } from '@tanstack/react-query';

/** The word with which each area's query keys begin: the areas build their keys on them. */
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
  // What is allocated isn't free any more.
  INVENTORY,
] as const;

/**
 * What a change makes stale beyond the area that it was made in. A write names its kind of change, and every screen
 * that shows its result reads it again: at once when it is on screen, else when one comes back to it.
 */
export const OUTDATED_BY = {
  /** A sale or a request: made, changed, deleted, moved to another state. */
  order: [SALES, ORDERS, BASKETS, PROFORMAS, DASHBOARDS, COMMISSION, REPORTS],
  /**
   * What a sale holds and comes to, while it is written: at each change of a line. Whoever writes it names its own
   * screens besides.
   */
  saleSum: SALE_SUMS,
  /** A sale that moved on or back: what is owed for it moves too. */
  saleState: [...SALE_SUMS, CREDITS, RECEIPTS, ACCOUNTS, CARDEX, REQUISITIONS],
  /** Money that was taken, given back or promised. */
  payment: [SALES, ORDERS, PROFORMAS, RECEIPTS, CHEQUES, CREDITS, REPORTS, ACCOUNTS, DASHBOARDS, COMMISSION],
  /** What a product costs, or who sees its price. */
  price: [PRODUCTS, SALES, BASKETS],
  /** Goods that came, went or were counted: with them the cardex, the inventory and the discrepancies. */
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
  /** A discrepancy that was decided: its correction reaches the stock, the order and the accounts. */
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
