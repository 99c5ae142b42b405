import type { QueryKey } from '@tanstack/react-query';

/** With these words the query keys of the areas begin. */
const BASKETS = ['basket'] as const;
const SALES = ['sale'] as const;
/** The sales that are still being written. */
const OPEN_SALES = ['sale', 'pending'] as const;
const PROFORMAS = ['buyerProforma'] as const;
const ORDERS = ['orders'] as const;
const PRODUCTS = ['products'] as const;
const DASHBOARDS = ['home'] as const;
const COMMISSION = ['myCommission'] as const;
const CUSTOMERS = ['partners'] as const;
const CREDITS = ['credits'] as const;
const REPORTS = ['reports'] as const;
const CHEQUES = ['checks'] as const;
const RECEIPTS = ['receipts'] as const;
const ACCOUNTS = ['accountReview'] as const;
const BANKS = ['bankDefinitions'] as const;
const REQUISITIONS = ['warehouseRequisition'] as const;
const TRANSFERS = ['warehouseTransfer'] as const;
const CARDEX = ['warehouseCardex'] as const;
const INVENTORY = ['warehouseInventory'] as const;
const DISCREPANCIES = ['warehouseDiscrepancy'] as const;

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
