/** What the buyer is told of the requests that were sent. */
import type { Next } from 'hono';
import { toServerDate } from '../../src/design/format/dates';
import { businessOf } from '../access';
import { booksOf } from '../books';
import type { CatalogItem } from '../books/catalog';
import type { Order } from '../books/order';
import { ok } from '../replies';
import { type Asked, readBody } from '../requests';
import { listingsOf } from '../warehouse/stock';
import { requestsOf } from './ownOrders';
import { purchaseRowOf, trackingRowOf } from './rows';

/**
 * The filters of the request lists. An empty date leaves that end of the period open, and an empty
 * list of items keeps all requests.
 */
type RequestQuery = {
  requestKind: number;
  fromDate: string;
  toDate: string;
  marketSourceBaseItemIds: string[];
};

export async function listRequests(c: Asked) {
  const { marketSourceBaseItemIds } = await readBody<RequestQuery>(c);
  // Orders from a seller outside the platform are left out here, while listPurchases keeps them.
  const sent = requestsOf(c, marketSourceBaseItemIds).filter(({ externalSeller }) => !externalSeller);
  return ok({ list: sent.map(trackingRowOf) });
}

export async function listPurchases(c: Asked, next: Next) {
  const body = await readBody<RequestQuery & { agGridRequest: object }>(c);
  // Only kind 0 without a grid request is answered here; the other forms of the list belong to the
  // next route.
  if (body.requestKind !== 0 || body.agGridRequest) return next();
  const isIn = ({ sentDate, insertDate }: Order) => {
    // An order without a sending date is placed by its insert date. The days are compared as they
    // stand, so toServerDate has to give the same sortable form as the two bounds. Both ends are
    // included: equal bounds keep that one day.
    const day = toServerDate(sentDate ?? insertDate);
    return (!body.fromDate || day >= body.fromDate) && (!body.toDate || day <= body.toDate);
  };
  return ok({ list: requestsOf(c, body.marketSourceBaseItemIds).filter(isIn).map(purchaseRowOf) });
}

export function requestHeaderOf(order: Order) {
  const { orderHeaderId, state: orderState, kind, warehouseId } = order;
  // Taken from the tracking row, so that the header and the list agree on the type of an order.
  const { orderType } = trackingRowOf(order);
  return {
    orderHeaderId,
    orderState,
    orderType,
    warehouseId,
    needsMirrorWarehouse: kind === 'goods' && !warehouseId,
  };
}

/** What the seller's print needs; nothing when there is no invoice of theirs. */
export function sellerPrintOf(order: Order) {
  // Both values are needed. A direct order has no counterpart id and gives null even when it has
  // an invoice number.
  const { counterpartyOrderHeaderId, invoiceNoStr } = trackingRowOf(order);
  return invoiceNoStr && counterpartyOrderHeaderId
    ? { sellerOrderHeaderId: counterpartyOrderHeaderId, refNo: invoiceNoStr, sellerPrintWithVat: true }
    : null;
}

/** What was bought here, and what a seller has from its suppliers, by its place in the stock of the business. */
export function listPurchasedItems(c: Asked) {
  // The set compares item objects, so an item bought in several requests appears once as long as
  // the lines share the same object.
  const bought = new Set(requestsOf(c).flatMap(({ lines }) => lines.map(({ item }) => item)));
  const business = businessOf(c);
  const stocked =
    business.ownerTypeCode === 'seller'
      ? booksOf(c)
          .goods.offeredBy(business)
          .filter(({ kind }) => kind === 'goods')
      : [];
  // An item that is both bought and in the seller's stock is listed through the stock alone;
  // without this it would appear twice.
  const ownIds = new Set(stocked.map(({ itemId }) => itemId));
  const rowOf = ({ marketSourceBaseItemId, partNumber, title, producer }: CatalogItem) => ({
    marketSourceBaseItemId,
    partNumber,
    baseItemName: title,
    sourceName: producer,
  });
  // Bought items give one row each. A stocked item gives one row for each of its listings, so two
  // suppliers make two rows that differ in supplier and purchase id. A listing without a supplier
  // has no sellerName.
  return ok([
    ...[...bought].filter(({ itemId }) => !ownIds.has(itemId)).map(rowOf),
    ...stocked.flatMap((item) =>
      listingsOf(item).map(({ purchaseOwnerMarketSourceBaseItemId, supplier }) => ({
        ...rowOf(item),
        buyerOwnerMarketSourceBaseItemId: item.itemId,
        purchaseOwnerMarketSourceBaseItemId,
        sellerName: supplier?.nickName,
      })),
    ),
  ]);
}
