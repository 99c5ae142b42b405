/*
 * Builds the keys under which sales and proforma data are cached. Each key is an array that runs
 * from the general to the particular, so a shorter key is the prefix of all that belongs under it
 * and can stand for the whole group. Sales and proformas start from different areas, so a prefix
 * of one never covers the other. Renaming or reordering a segment changes which entries such a
 * prefix reaches.
 */
import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { ItemSalesRequest } from '../orders/items/salesHistory';
import type { SaleKind } from './kinds';

const ALL = [AREA.sales] as const;
/**
 * Both a key that callers use and the prefix of the invoice's parts below, which keeps the two
 * from drifting apart.
 */
const invoice = (orderHeaderId: string) => [...ALL, 'invoice', orderHeaderId] as const;
/**
 * The same order has a branch of its own for its buyer: `invoice('o')` is no prefix of
 * `buyerProforma('o')`, so each has to be refreshed for itself.
 */
const buyerProforma = (orderHeaderId: string) => [...ALL, 'buyerProforma', orderHeaderId] as const;

/** Only the pending lists hold the business: the cache is emptied whenever the account changes. */
export const saleKeys = {
  allPending: [...ALL, 'pending'] as const,
  // Without arguments this gives `[AREA.sales, 'pending', null, 'goods', null]`. `allPending` is
  // the prefix of every variant. The campaign ids count in their order, so the same ids in another
  // order make another entry.
  pending: (shop: ShopId = null, kind: SaleKind = 'goods', campaignIds: readonly string[] | null = null) =>
    [...ALL, 'pending', shop, kind, campaignIds] as const,

  // A new sale
  buyers: (legalType: number, searchText: string) => [...ALL, 'buyers', legalType, searchText] as const,
  pullSources: (ownerNetworkId: string) => [...ALL, 'pullSources', ownerNetworkId] as const,

  // One invoice; whatever refreshes it refreshes all of these
  invoice,
  // `header('o')` is `[AREA.sales, 'invoice', 'o', 'header']`, which starts with `invoice('o')`. A
  // part built without that helper would be missed when the invoice is refreshed.
  header: (orderHeaderId: string) => [...invoice(orderHeaderId), 'header'] as const,
  summary: (orderHeaderId: string) => [...invoice(orderHeaderId), 'summary'] as const,
  lines: (orderHeaderId: string) => [...invoice(orderHeaderId), 'lines'] as const,
  totals: (orderHeaderId: string) => [...invoice(orderHeaderId), 'totals'] as const,
  directInvoiceGate: (orderHeaderId: string) => [...invoice(orderHeaderId), 'directInvoiceGate'] as const,
  campaign: (orderHeaderId: string) => [...invoice(orderHeaderId), 'campaign'] as const,
  receiptLock: (orderHeaderId: string) => [...invoice(orderHeaderId), 'receiptLock'] as const,
  /** The plan as the seller saw it last; it isn't read by itself. */
  seenPlan: (orderHeaderId: string) => [...invoice(orderHeaderId), 'seenPlan'] as const,

  activeCampaigns: (ownerNetworkId: string) => [...ALL, 'activeCampaigns', ownerNetworkId] as const,
  sellerCampaigns: [...ALL, 'sellerCampaigns'] as const,
  // Belongs to the campaign and not to an order, so invoices with the same campaign share one
  // entry, and refreshing an invoice leaves it alone.
  campaignDetail: (salesCampaignId: string) => [...ALL, 'campaignDetail', salesCampaignId] as const,

  allLineWarehouses: [...ALL, 'lineWarehouses'] as const,
  // Lies outside the invoice's branch and holds only the line's id; `allLineWarehouses` is the
  // prefix that reaches the entries of all lines.
  lineWarehouses: (orderDetailId: string) => [...ALL, 'lineWarehouses', orderDetailId] as const,
  // The kind comes before the query in the key, though after it in the arguments, so that the
  // searches of one kind share a prefix.
  itemSearch: (query: string, kind: SaleKind) => [...ALL, 'itemSearch', kind, query] as const,
  catalog: [...ALL, 'catalog'] as const,
  purchaseSources: [...ALL, 'purchaseSources'] as const,
  // Takes an order's id but isn't under `invoice`, so refreshing that order doesn't touch it.
  customerHistory: (orderHeaderId: string) => [...ALL, 'customerHistory', orderHeaderId] as const,
  buyerLists: [...ALL, 'buyerLists'] as const,
  // The request may be absent, so that a key can be built before there is anything to ask for.
  itemHistory: (request: ItemSalesRequest | null | undefined) => [...ALL, 'itemHistory', request] as const,

  // Payment
  credit: (ownerNetworkId: string) => [...ALL, 'credit', ownerNetworkId] as const,
  posList: [...ALL, 'posList'] as const,
  bankAccounts: [...ALL, 'bankAccounts'] as const,
  // Starts with `bankAccounts`, so that key as a prefix covers these too; `payee` keeps them apart
  // from the plain list.
  payeeBankAccounts: (ownerNetworkId: string) => [...ALL, 'bankAccounts', 'payee', ownerNetworkId] as const,
  maxCreditDays: (ownerNetworkId: string) => [...ALL, 'maxCreditDays', ownerNetworkId] as const,
  remainCredit: (ownerNetworkId: string) => [...ALL, 'remainCredit', ownerNetworkId] as const,
  gateways: [...ALL, 'gateways'] as const,

  // The buyer's end of a proforma
  buyerProforma,
  buyerProformaOrder: (orderHeaderId: string) => [...buyerProforma(orderHeaderId), 'order'] as const,
  creditOffset: (orderHeaderId: string) => [...buyerProforma(orderHeaderId), 'creditOffset'] as const,
  buyerCampaign: (orderHeaderId: string) => [...buyerProforma(orderHeaderId), 'campaign'] as const,
  // Keyed by campaign alone, unlike `buyerCampaign`, so it stays outside the branch of any one
  // proforma.
  buyerCampaignSummary: (salesCampaignId: string) =>
    [...ALL, 'buyerCampaignSummary', salesCampaignId] as const,
};

/** The buyer's proformas under review, or those that a seller sent back; the bottom bar counts the former. */
const PROFORMA_KEY = [AREA.proformas, 'list'] as const;

export const proformaKeys = {
  // The two lists are separate entries, and `PROFORMA_KEY` is the prefix of both.
  list: (isRejected: boolean) => [...PROFORMA_KEY, isRejected] as const,
  tree: (orderHeaderId: string, shopGradeId: string) =>
    [AREA.proformas, 'paymentTree', orderHeaderId, shopGradeId] as const,
  // Shares no more than the area with the lists and the tree, so only `AREA.proformas` as a prefix
  // covers them together.
  legacy: (orderHeaderId: string) => [AREA.proformas, 'legacyPayments', orderHeaderId] as const,
  items: (orderHeaderId: string) => [AREA.proformas, 'items', orderHeaderId] as const,
};
