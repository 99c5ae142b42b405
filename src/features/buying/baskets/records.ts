import type { BuyingKind } from '../../orders/kinds';
import type { ItemPack } from '../quantity/orderUnits';

export const BASKET_TITLE_MAX = 150;
/** A draft purchase order to one seller store. */
export type BasketRow = {
  orderHeaderId: string;
  /** The seller store: its `ownerNetworkId`. */
  storeId: string;
  storeName?: string | null;
  title?: string | null;
  isCampaignBasket?: boolean | null;
  /** The request was sent back to the buyer and is a draft again. */
  isRejected?: boolean | null;
  editStateBackDesc?: string | null;
  itemCount?: number | null;
  total?: number | null;
  totalStr?: string | null;
  totalGrossAmt?: number | null;
  sumDiscount?: number | null;
  insertDate?: string | null;
};

export type BasketHeader = {
  basketNumber?: number | null;
  itemCount?: number | null;
  /** Sum of the ordered quantities. */
  totalItems?: number | null;
  totalAmount?: number | null;
  totalAmountStr?: string | null;
  totalDiscount?: number | null;
  /** Lines whose quantity is 0; the server drops them when the basket is sent. */
  zeroQtyCount?: number | null;
  warehouseId?: string | null;
  isPullProcurementFinalized?: boolean | null;
};

export type BasketLine = ItemPack & {
  orderDetailId: string;
  rowNumber?: number | null;
  itemDesc?: string | null;
  partNumber?: string | null;
  producer?: string | null;
  qty?: number | null;
  price?: number | null;
  priceStr?: string | null;
  amount?: number | null;
  amountStr?: string | null;
  discount?: number | null;
  netAmount?: number | null;
  netAmountStr?: string | null;
  /** The seller's item, a `marketSourceBaseItemId`. */
  msbiId?: string | null;
  baseItemId?: string | null;
  /** The seller's own listing of the item, an `ownerMarketSourceBaseItemId`. */
  itemNumber?: string | null;
  campaignUnitDiscount?: number | null;
  redFlag?: boolean | null;
  hasDisplayColor?: boolean | null;
  /** Read with `vehiclesFrom`. */
  vehicles?: unknown;
  /** Not from the service: another line of its item was read before it. See `furtherLines.ts`. */
  isFurther?: boolean;
};

export type BasketLinesPage = { header: BasketHeader; lines: BasketLine[]; totalRecords: number };

export type SellerStore = {
  /** The store; a basket's `storeId`. */
  ownerNetworkId: string;
  /** The seller business; a campaign's `sellerOwnerId`. */
  masterOwnerId?: string | null;
  masterOwnerBusinessName?: string | null;
};

export type DefaultListHeader = { id: string; listName?: string | null };

export type OwnerSource = { ownerSourceId: string; ownerSourceName?: string | null };

export type NewBasket = {
  kind: BuyingKind;
  ownerNetworkId: string;
  defaultListHeaderId?: string | null;
  requestedOwnerSourceId?: string | null;
  title?: string | null;
};
