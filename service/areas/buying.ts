/*
 * Answers the buyer's requests about baskets, sent orders, payment notices and campaigns. A
 * handler finds the order among those of the session's business, has the `Buyer` object make any
 * change, and replies with a record built here from the amounts that `figuresOf` works out. The
 * handlers ignore what the changing methods return, so such a method can refuse only by throwing.
 * The record builders read state without altering it, and they share `figuresOf` and `isAssigned`
 * so that lists, totals and reports agree on an amount.
 */
import type { Context } from 'hono';
import { formatJalaliDate, toServerDate } from '../../src/design/format/dates';
import { formatMoney } from '../../src/design/format/money';
import type { SalesCampaign } from '../../src/features/buying/campaigns/records';
import type { BasketLine, BasketRow } from '../../src/features/buying/records';
import { LINE_RANGE_FIELDS, orderCategoryFor } from '../../src/features/buying/rules';
import { NOTICE_FINALIZE_ROLE } from '../../src/features/buying/tracking/actions';
import type { TrackingRow } from '../../src/features/buying/tracking/rows';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { OrderStateChangeBody } from '../../src/features/sales/orderStateChange';
import { ok, readBody, refuse, requireSession, type ServiceContext, type ServiceEnv } from '../context';
import { rolesOf } from '../state/accounts';
import type { Buyer, NewOrder } from '../state/buying';
import { itemById, pageOf, STORES, searchFormOf, storeOf } from '../state/buyingCatalog';
import {
  basketCampaignOf,
  type Campaign,
  figuresOf,
  isAssigned,
  type Order,
  previewOf,
  priceText,
  stateLabel,
  unitDiscountOf,
} from '../state/buyingFigures';
import { buyingCatalogRoutes } from './buyingCatalog';

const SHIP_CITIES = ['تهران', 'اصفهان', 'تبریز'];
/**
 * Each `field` names a key of the rows made in `trackedItemsOf`, so renaming a key there empties
 * its column. `action` has no value in the rows.
 */
const ITEM_COLUMNS = [
  { field: 'rowNumber', headerName: 'ردیف' },
  { field: 'partNumber', headerName: 'کد فنی' },
  { field: 'itemDesc', headerName: 'شرح' },
  { field: 'producer', headerName: 'برند' },
  { field: 'qty', headerName: 'تعداد درخواست' },
  { field: 'assignmentQty', headerName: 'تعداد تخصیص' },
  { field: 'price', headerName: 'قیمت واحد' },
  { field: 'discount', headerName: 'تخفیف' },
  { field: 'netAmount', headerName: 'ارزش خالص' },
  { field: 'action', headerName: '' },
];

const rial = (amount: number) => `${formatMoney(amount)} ریال`;
/**
 * Western digits grouped by commas, as in 1,234,567, and no currency word, unlike `rial`.
 */
const latin = (amount: number) => amount.toLocaleString('en-US');
/**
 * A value that is missing or not a string becomes an empty string, so callers can treat it like
 * blank input.
 */
const text = (value: unknown) => (typeof value === 'string' ? value.trim() : '');
/**
 * Whatever is not the service category counts as goods, a missing category included.
 */
const kindOfCategory = (category: unknown) =>
  category === orderCategoryFor('service') ? 'service' : 'goods';
/** A moment as the service writes it: local, without a zone. */
const momentOf = (date: Date) => `${toServerDate(date)}T${date.toTimeString().slice(0, 8)}`;
/**
 * The name typed in for an outside seller wins over the store's. An order with neither gives null.
 */
const sellerName = (order: Order) =>
  order.externalSeller ?? storeOf.get(order.storeId)?.masterOwnerBusinessName ?? null;

// The records that the app is sent

function basketRowOf(order: Order): BasketRow {
  // The basket total is gross minus discount, without tax: 72,600,000 − 1,500,000 = 71,100,000.
  const { gross, discount } = figuresOf(order);
  return {
    orderHeaderId: order.orderHeaderId,
    storeId: order.storeId,
    storeName: sellerName(order),
    title: order.title,
    isCampaignBasket: !!order.campaign,
    isRejected: order.isRejected,
    editStateBackDesc: order.editStateBackDesc,
    itemCount: order.lines.length,
    total: gross - discount,
    totalStr: rial(gross - discount),
    totalGrossAmt: gross,
    sumDiscount: discount,
    insertDate: momentOf(order.insertDate),
  };
}

/**
 * Takes each line's amounts from `figuresOf` and the rest from its catalog item. A price of 0 is
 * sent as null, so the app sees an unpriced item and not a free one; `priceText` supplies the
 * words to show.
 */
function basketLinesOf(order: Order): BasketLine[] {
  return figuresOf(order).lines.map(({ line, rowNumber, qty, price, amount, discount, netAmount }) => {
    const { item } = line;
    return {
      orderDetailId: line.orderDetailId,
      rowNumber,
      itemDesc: item.title,
      partNumber: item.partNumber,
      producer: item.producer,
      qty,
      price: price || null,
      priceStr: priceText(item, price),
      amount,
      amountStr: rial(amount),
      discount,
      netAmount,
      netAmountStr: rial(netAmount),
      msbiId: item.marketSourceBaseItemId,
      baseItemId: item.baseItemId,
      itemNumber: item.itemId,
      mrq: item.mrq,
      batchSize: item.batchSize,
      cartonQty: item.cartonQty,
      campaignUnitDiscount: unitDiscountOf(order.campaign, item, price),
      redFlag: !!item.isSalePolicy,
      hasDisplayColor: !!item.isSalePolicy,
      vehicles: item.vehicles,
    };
  });
}
/** Keeps and orders lines by the query of the app's filter and sort sheets. */
function filterLines(lines: BasketLine[], query: Record<string, string | undefined>): BasketLine[] {
  // An absent or empty filter lets each line through. Both sides are brought to the same search
  // form first, so spelling variants that `searchFormOf` evens out still match.
  const holds = (part: string | undefined, own: string | null | undefined) =>
    !part || searchFormOf(own ?? '').includes(searchFormOf(part));
  // Splitting an empty string gives one empty part; dropping it means that an empty parameter
  // filters nothing.
  const vehicleIds = query.vehicleIds?.split(',').filter(Boolean);
  const kept = lines.filter(
    (line) =>
      holds(query.partNumber, line.partNumber) &&
      holds(query.itemDesc, line.itemDesc) &&
      holds(query.producer, line.producer) &&
      (query.hasQty !== 'true' || !!line.qty) &&
      (!vehicleIds?.length ||
        itemById.get(line.msbiId ?? '')?.vehicles.some(({ id }) => vehicleIds.includes(id))) &&
      LINE_RANGE_FIELDS.every((field) => {
        // A missing value counts as 0: an unpriced line passes `priceTo=5000000` but fails
        // `priceFrom=1`.
        const value = line[field] ?? 0;
        const [from, to] = [query[`${field}From`], query[`${field}To`]];
        // Both bounds are inclusive. They arrive as text, so a bound of `0` is not empty and does
        // apply. A bound that is no number becomes NaN, and then no line passes.
        return (!from || value >= Number(from)) && (!to || value <= Number(to));
      }),
  );
  // Only the range fields can be sorted by, as they are numeric. Another name, or none, leaves the
  // lines in basket order.
  const sortField = LINE_RANGE_FIELDS.find((field) => field === query.sortField);
  if (!sortField) return kept;
  const direction = query.sortDir === 'desc' ? -1 : 1;
  // Sorting in place is harmless to the caller because `filter` has made a new array. Lines with
  // equal values keep their basket order.
  return kept.sort((a, b) => direction * ((a[sortField] ?? 0) - (b[sortField] ?? 0)));
}

/**
 * The buyer has to act on a proforma, and on a payment notice until it is confirmed. The counter
 * and the flag in each row both use this test, so they cannot disagree about an order.
 */
const needsBuyer = (order: Order) =>
  order.state === ORDER_STATE.proformaReceived ||
  (order.state === ORDER_STATE.financialReview && !order.isNoticeConfirmed);

type SentTrackingRow = TrackingRow & Record<string, unknown>;

function trackingRowOf(order: Order): SentTrackingRow {
  // Requested quantities give the gross total, while the net and the credit come from the assigned
  // ones. Before anything is assigned `assigned` is null, and spreading null adds nothing, so
  // those fields are absent from the row and not null.
  const ordered = figuresOf(order);
  const assigned = isAssigned(order) ? figuresOf(order, 'assigned') : null;
  const balance = storeOf.get(order.storeId)?.creditBalance ?? 0;
  // Credit is offered only on a proforma and never above what is payable. A balance of 12,265,000
  // against 31,350,000 is used whole and leaves 19,085,000; a balance of 40,000,000 would be cut
  // to 31,350,000. With an offset of 0 both credit fields are left out.
  const offset =
    assigned && order.state === ORDER_STATE.proformaReceived ? Math.min(balance, assigned.payable) : 0;
  // An invoice number exists only in these two states. The print context further down relies on it
  // being null in the others.
  const isInvoiced = order.state === ORDER_STATE.invoice || order.state === ORDER_STATE.goodsReceived;
  return {
    orderHeaderId: order.orderHeaderId,
    poNo: order.number,
    poNoStr: `PO-140500${order.number}`,
    title: order.title,
    sellerBusinessName: sellerName(order),
    insertDate: momentOf(order.insertDate),
    sentDate: order.sentDate && momentOf(order.sentDate),
    orderState: order.state,
    orderStateStr: stateLabel(order.state),
    orderOriginType: order.externalSeller ? 'Manual' : 'Basket',
    orderOriginTypeDesc: order.externalSeller ? 'ثبت دستی' : 'سبد خرید',
    salesCampaignId: order.campaign?.salesCampaignId ?? null,
    salesCampaignTitle: order.campaign?.title ?? null,
    invoiceNoStr: isInvoiced ? `INV-${order.number}` : null,
    isRejected: order.isRejected,
    editStateBackDesc: order.editStateBackDesc,
    orderType: order.externalSeller ? 2 : 0,
    counterpartyOrderHeaderId: order.externalSeller ? null : `so-${order.orderHeaderId}`,
    ownerNetworkId: order.storeId,
    ownerGradeId: 'dev-grade-1',
    noticeReceiptId: order.noticeReceiptId,
    needsBuyerAction: needsBuyer(order),
    itemCount: order.lines.length,
    totalAmount: ordered.gross,
    totalAmountStr: formatMoney(ordered.gross),
    ...(assigned && {
      totalAssignmentAmt: assigned.gross,
      totalAssignmentAmtStr: formatMoney(assigned.gross),
      netAmount: assigned.payable,
    }),
    ...(assigned &&
      offset && { creditOffsetAmount: offset, payableAfterCreditOffset: assigned.payable - offset }),
    sellerPrintWithVat: true,
  };
}

/** The purchase list knows a request by other names, and nothing of what the buyer has to do. */
function purchaseRowOf(order: Order): SentTrackingRow {
  // Two fields are taken out to be renamed, the other three to be dropped. The rest passes
  // through, so a field added to `trackingRowOf` reaches the purchase list too unless it is named
  // here.
  const { itemCount, totalAmount, totalAmountStr, needsBuyerAction, noticeReceiptId, ...row } =
    trackingRowOf(order);
  return { ...row, totalItems: itemCount, sumGrossAmount: totalAmount };
}

function totalsOf(order: Order) {
  // Once the seller has assigned quantities, the totals follow those; until then they follow what
  // was asked for. Discount and voucher texts are null at zero, whereas the tax text is always
  // written.
  const figures = figuresOf(order, isAssigned(order) ? 'assigned' : 'ordered');
  return {
    orderHeaderId: order.orderHeaderId,
    orderStateId: order.state,
    orderStateDesc: stateLabel(order.state),
    poNo: order.number,
    ownerNetworkId: order.storeId,
    ownerGradeId: 'dev-grade-1',
    sellerBusinessName: sellerName(order),
    insertDate: momentOf(order.insertDate),
    itemCountStr: String(order.lines.length),
    assignmentQtyStr: latin(figures.totalQty),
    assignmentAmount: figures.gross,
    assignmentAmountStr: latin(figures.gross),
    totalDiscount: figures.discount,
    totalDiscountStr: figures.discount ? latin(figures.discount) : null,
    leakage: figures.voucherDiscount,
    leakageStr: figures.voucherDiscount ? latin(figures.voucherDiscount) : null,
    vatStr: latin(figures.vat),
    totalNetAssignmentPayableAmtStr: latin(figures.payable),
  };
}

/**
 * Gives the lines of one request together with a summary of the cities they ship from. `qty` stays
 * the requested quantity even when the amounts are worked out from the assigned one.
 */
function trackedItemsOf(order: Order) {
  const isSent = isAssigned(order);
  const list = figuresOf(order, isSent ? 'assigned' : 'ordered').lines.map((figures) => {
    const { line, rowNumber, price, discount, netAmount } = figures;
    // The city follows from the row number, so it is the same on each call: row 4 gives 4 % 3 = 1,
    // the second city. A line with nothing assigned has no city and counts as unassigned in the
    // header.
    const city = line.assignedQty ? SHIP_CITIES[rowNumber % SHIP_CITIES.length] : undefined;
    return {
      rowNumber,
      partNumber: line.item.partNumber,
      itemDesc: line.item.title,
      producer: line.item.producer,
      qty: line.qty,
      assignmentQty: line.assignedQty ?? 0,
      price,
      discount,
      netAmount,
      shipCities: city ? [{ city, qty: line.assignedQty }] : [],
    };
  });
  // Counts lines per city, not pieces: if rows 1 and 4 are both assigned, the second city gets 2
  // however many pieces they hold.
  const counts = new Map<string, number>();
  for (const { city } of list.flatMap(({ shipCities }) => shipCities)) {
    counts.set(city, (counts.get(city) ?? 0) + 1);
  }
  return {
    list,
    meta: ITEM_COLUMNS,
    header: {
      cities: [...counts].map(([city, itemCount]) => ({ city, itemCount })),
      unassignedCount: list.filter(({ shipCities }) => !shipCities.length).length,
    },
  };
}

/** What the buyer sees of a campaign. */
function campaignOf({
  sellerOwnerId,
  percent,
  minAmount,
  minQty,
  groups,
  ...shown
}: Campaign): SalesCampaign {
  // Sends what is left after the named fields are taken out. A field newly added to `Campaign`
  // goes to the buyer unless it is listed above.
  return shown;
}

/**
 * Baskets, catalogs, campaigns and the buyer's orders. Several paths serve the seller's orders as well: a request
 * about an order that is not the buyer's goes on to the next route.
 */
export function buyingArea(context: ServiceContext): void {
  const { state, area } = context;
  const sal = area('sal');
  const buz = area('buz');
  // Orders are reached through the session's business, so an id belonging to another business
  // finds nothing here.
  const buyerOf = (c: Context<ServiceEnv>): Buyer => state.buying.buyerOf(requireSession(c).business);
  // A missing id becomes the text `undefined`, which matches no order, so the request goes on like
  // one for an unknown order.
  const orderOf = (c: Context<ServiceEnv>, id: unknown) => buyerOf(c).orders.get(String(id));

  buyingCatalogRoutes(context);

  // Baskets and their lines
  sal.get('order/orderHeaderSummery', (c, next) => {
    const { orderStateId, category } = c.req.query();
    // Only drafts are baskets; other states on this path are left to the routes that follow.
    if (orderStateId !== ORDER_STATE.draft) return next();
    return ok({ list: buyerOf(c).baskets(kindOfCategory(category)).map(basketRowOf) });
  });
  sal.get('order/orderHeaderListSummery/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    if (!order) return next();
    const query = c.req.query();
    const { gross, discount, totalQty } = figuresOf(order);
    // The filter touches the lines alone. The header is computed from the whole order, so its
    // counts and total stay put while the buyer searches.
    const lines = filterLines(basketLinesOf(order), query);
    const page = pageOf(lines, Number(query.pageNumber), Number(query.pageSize));
    return ok({
      ...page,
      header: {
        basketNumber: order.number,
        itemCount: order.lines.length,
        totalItems: totalQty,
        totalAmount: gross - discount,
        totalAmountStr: rial(gross - discount),
        totalDiscount: discount,
        zeroQtyCount: order.lines.filter(({ qty }) => !qty).length,
        warehouseId: order.warehouseId,
        isPullProcurementFinalized: false,
      },
    });
  });
  sal.post('order', async (c, next) => {
    const body = await readBody<NewOrder & { category: string }>(c);
    // A body that names no store does not open a basket, so it goes on to the next route of this
    // path.
    if (!body.ownerNetworkId) return next();
    buyerOf(c).create({
      ...body,
      ownerNetworkId: body.ownerNetworkId,
      kind: kindOfCategory(body.category),
      title: text(body.title),
    });
    return ok();
  });
  sal.put('order', async (c, next) => {
    const { orderHeaderId, title, warehouseId } = await readBody(c);
    const order = orderOf(c, orderHeaderId);
    if (!order) return next();
    // A missing title is kept apart from an empty one: passing it through `text` would turn a
    // change of warehouse alone into a request to clear the title.
    buyerOf(c).change(order, { title: title === undefined ? undefined : text(title), warehouseId });
    return ok();
  });
  sal.delete('order', async (c, next) => {
    const { orderHeaderIds = [] } = await readBody<{ orderHeaderIds: string[] }>(c);
    // One order of the buyer's is enough to take the request on. The complete list then goes to
    // `remove`, which has to deal with ids that cannot be deleted.
    if (!orderHeaderIds.some((id) => orderOf(c, id))) return next();
    buyerOf(c).remove(orderHeaderIds);
    return ok();
  });
  sal.put('order/orderDetail', async (c, next) => {
    const { orderDetailId, orderQty } = await readBody(c);
    // The line is found by its own id, as the body needs no order id. A line that is not the
    // buyer's goes on to the next route.
    const line = buyerOf(c).findLine(orderDetailId);
    if (!line) return next();
    buyerOf(c).setQty(line, orderQty);
    return ok();
  });
  sal.delete('order/orderDetail', async (c, next) => {
    const { orderDetailId } = await readBody(c);
    const line = buyerOf(c).findLine(orderDetailId);
    if (!line) return next();
    buyerOf(c).removeLine(line);
    return ok();
  });
  sal.post('order/selectedItems/add', async (c, next) => {
    type Items = { marketSourceBaseItemId: string; orderQty: unknown }[];
    const { stores = [] } = await readBody<{ stores: { orderHeaderId: string; items: Items }[] }>(c);
    // All the orders are looked up before anything is added, so one unknown id passes the whole
    // request on with the baskets untouched.
    const additions = stores.map(({ orderHeaderId, items }) => ({ order: orderOf(c, orderHeaderId), items }));
    if (!additions.length || additions.some(({ order }) => !order)) return next();
    for (const { order, items } of additions) if (order) buyerOf(c).add(order, items);
    return ok();
  });
  sal.put('order/orderStateChange', async (c, next) => {
    const body = await readBody<OrderStateChangeBody>(c);
    const order = orderOf(c, body.orderHeaderId);
    // A cancellation goes on to the next route even when the order is the buyer's.
    if (!order || body.doCancel) return next();
    if (body.stateForward) buyerOf(c).forward(order, body.currentState);
    else buyerOf(c).revise(order, text(body.editStateBackDesc));
    return ok();
  });

  // What a basket needs
  buz.get('ownerNetwork', (c, next) =>
    c.req.query('FromList') === '1'
      ? ok(
          STORES.map(({ ownerNetworkId, masterOwnerId, masterOwnerBusinessName }) => ({
            ownerNetworkId,
            masterOwnerId,
            masterOwnerBusinessName,
          })),
        )
      : next(),
  );
  // An unknown store, or none, gives an empty list and no error. The item lists below do the same.
  buz.get('ownerSource/buyerSelectable', (c) =>
    ok(storeOf.get(c.req.query('ownerNetworkId') ?? '')?.sources ?? []),
  );
  area('inv').get('warehouse', (c) => ok(buyerOf(c).warehouses));
  sal.get('defaultlistHeaders/list/:id', (c) =>
    ok({ list: (storeOf.get(c.req.param('id'))?.lists ?? []).map(({ id, listName }) => ({ id, listName })) }),
  );
  sal.get('favoriteList', (c) =>
    ok([...buyerOf(c).favorites].map((marketSourceBaseItemId) => ({ marketSourceBaseItemId }))),
  );
  sal.post('favoriteList/:id', (c) => {
    const id = c.req.param('id');
    // Only items of the catalog can become favorites. Removal needs no such check, since deleting
    // an absent id from a set does nothing.
    if (!itemById.has(id)) return refuse(400, 'این کالا پیدا نشد.');
    buyerOf(c).favorites.add(id);
    return ok();
  });
  sal.delete('favoriteList/:id', (c) => {
    buyerOf(c).favorites.delete(c.req.param('id'));
    return ok();
  });

  // Sent requests
  const requestsWith = (c: Context<ServiceEnv>, itemIds: readonly string[] | undefined) =>
    buyerOf(c)
      .requests()
      .filter(
        ({ lines }) =>
          !itemIds?.length || lines.some(({ item }) => itemIds.includes(item.marketSourceBaseItemId)),
      );
  sal.get('order/buyerActionCount', (c) => ok(buyerOf(c).requests().filter(needsBuyer).length));
  sal.post('order/orderStateList', async (c) => {
    const { marketSourceBaseItemIds } = await readBody<{ marketSourceBaseItemIds: string[] }>(c);
    // Orders from outside sellers are left out here; the purchase list below includes them.
    const sent = requestsWith(c, marketSourceBaseItemIds).filter(({ externalSeller }) => !externalSeller);
    return ok({ list: sent.map(trackingRowOf) });
  });
  sal.post('order/orderStateSellerList', async (c, next) => {
    const { requestKind, fromDate, toDate, marketSourceBaseItemIds } = await readBody<{
      requestKind: number;
      fromDate: string;
      toDate: string;
      marketSourceBaseItemIds: string[];
    }>(c);
    if (requestKind !== 0) return next();
    // Days are compared as text with both ends included, which needs a date format that sorts by
    // year, month and day. An order without a sent date is placed by the day it was entered, and
    // an empty bound leaves that side open.
    const isIn = ({ sentDate, insertDate }: Order) => {
      const day = toServerDate(sentDate ?? insertDate);
      return (!fromDate || day >= fromDate) && (!toDate || day <= toDate);
    };
    return ok({ list: requestsWith(c, marketSourceBaseItemIds).filter(isIn).map(purchaseRowOf) });
  });
  sal.get('order/orderConfirmdListDetail/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    return order ? ok(trackedItemsOf(order)) : next();
  });
  sal.get('order/orderConfirmdList/:state', (c, next) => {
    const order = orderOf(c, c.req.query('orderHeaderId'));
    // The reply is a list of one. The state in the path is not read; the order is chosen by the
    // query alone.
    return order ? ok({ list: [totalsOf(order)] }) : next();
  });
  sal.get('order/stateHistory/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    return order ? ok({ list: order.history }) : next();
  });
  sal.get('order/orderHeaderId/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    if (!order) return next();
    return ok({
      orderHeaderId: order.orderHeaderId,
      orderState: order.state,
      orderType: order.externalSeller ? 2 : 0,
      needsMirrorWarehouse: order.kind === 'goods' && !order.warehouseId,
    });
  });
  sal.put('order/mirror/warehouse', async (c, next) => {
    const { orderHeaderId, warehouseId } = await readBody(c);
    const order = orderOf(c, orderHeaderId);
    if (!order) return next();
    buyerOf(c).setWarehouse(order, warehouseId);
    return ok();
  });
  sal.get('invoice/:id/seller-print-context', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    if (!order) return next();
    // The row already holds both conditions: the invoice number is null before invoicing, and the
    // counterpart id is null for an outside seller. In either case the reply is null instead of a
    // context.
    const { counterpartyOrderHeaderId, invoiceNoStr } = trackingRowOf(order);
    return ok(
      invoiceNoStr && counterpartyOrderHeaderId
        ? { sellerOrderHeaderId: counterpartyOrderHeaderId, refNo: invoiceNoStr, sellerPrintWithVat: true }
        : null,
    );
  });
  sal.get('PurchaseOwnerMarketSourceBaseItem/owner', (c) => {
    // A set compares objects by identity, so an item bought several times appears once as long as
    // its lines hold the same item object.
    const items = new Set(
      buyerOf(c)
        .requests()
        .flatMap(({ lines }) => lines.map(({ item }) => item)),
    );
    return ok(
      [...items].map(({ marketSourceBaseItemId, partNumber, title, producer }) => ({
        marketSourceBaseItemId,
        partNumber,
        baseItemName: title,
        sourceName: producer,
      })),
    );
  });
  area('root').post('orderPayment/v1/list', async (c, next) => {
    const order = orderOf(c, (await readBody(c)).orderHeaderId);
    // An order without payments still gets both keys, each null.
    return order ? ok(order.payments ?? { cash: null, credit: null }) : next();
  });
  area('fin').put('receipt/stateChange', async (c, next) => {
    const { receiptId, stateForward } = await readBody(c);
    // The first half of the test matters: without it, an order that has no notice could match a
    // body that has no `receiptId`.
    const order = buyerOf(c)
      .requests()
      .find(({ noticeReceiptId }) => noticeReceiptId && noticeReceiptId === receiptId);
    if (!order || !stateForward) return next();
    // Checked only after the notice proves to be the buyer's, so other receipts go on to their own
    // route instead of being refused for this role.
    if (!rolesOf(requireSession(c).business).includes(NOTICE_FINALIZE_ROLE)) {
      return refuse(403, 'دسترسی تایید اعلامیه پرداخت را ندارید.');
    }
    buyerOf(c).confirmNotice(order);
    return ok();
  });

  campaignRoutes(context, buyerOf);
}

/**
 * Adds the campaign routes. They use the caller's `buyerOf`, so orders and vouchers come from the
 * same business as in the routes above, while the campaigns themselves are shared by the whole
 * service.
 */
function campaignRoutes({ state, area }: ServiceContext, buyerOf: (c: Context<ServiceEnv>) => Buyer): void {
  const sal = area('sal');
  const ofSeller = (sellerOwnerId: unknown) =>
    state.buying.campaigns.filter((campaign) => campaign.sellerOwnerId === sellerOwnerId);
  const findCampaign = (id: unknown) =>
    state.buying.campaigns.find(({ salesCampaignId }) => salesCampaignId === id);

  // Starts from the stores so that each campaign comes with its seller's name. A seller without
  // campaigns has a length of 0 and is dropped.
  sal.get('salesCampaign/buyer/mine', () =>
    ok(
      STORES.map(({ masterOwnerId, masterOwnerBusinessName }) => ({
        sellerOwnerId: masterOwnerId,
        sellerName: masterOwnerBusinessName,
        campaigns: ofSeller(masterOwnerId).map(campaignOf),
      })).filter(({ campaigns }) => campaigns.length),
    ),
  );
  sal.post('salesCampaign/buyer/available', async (c) =>
    ok(ofSeller((await readBody(c)).sellerOwnerId).map(campaignOf)),
  );
  sal.get('salesCampaign/buyer/order/:id', (c, next) => {
    const order = buyerOf(c).orders.get(c.req.param('id'));
    return order ? ok(basketCampaignOf(order)) : next();
  });
  sal.post('salesCampaign/buyer/order', async (c) => {
    const { orderHeaderId, salesCampaignId } = await readBody(c);
    const order = buyerOf(c).orders.get(String(orderHeaderId));
    // Here an unknown order is answered with 404 at once, whereas the read above passes it on.
    if (!order) return refuse(404);
    buyerOf(c).tie(order, salesCampaignId);
    return ok();
  });
  sal.post('salesCampaign/buyer/voucher/all', async (c) => {
    const { sellerOwnerId, onlyUsable } = await readBody(c);
    return ok(
      buyerOf(c)
        .vouchersOf(sellerOwnerId, !!onlyUsable)
        .map(({ code, amount, campaignTitle }) => ({ code, amountStr: formatMoney(amount), campaignTitle })),
    );
  });
  sal.post('salesCampaign/buyer/voucher/redeem', async (c) => {
    const { orderHeaderId, code } = await readBody(c);
    const order = buyerOf(c).orders.get(String(orderHeaderId));
    if (!order) return refuse(404);
    buyerOf(c).redeem(order, code);
    return ok();
  });
  sal.post('salesCampaign/buyer/preview', async (c) => {
    const body = await readBody<{ lines: Parameters<typeof previewOf>[0]; salesCampaignId: string }>(c);
    const campaign = findCampaign(body.salesCampaignId);
    // No campaign id is allowed and previews the lines without a chosen campaign. Only an id that
    // is given but not found is refused.
    if (body.salesCampaignId && !campaign) return refuse(400, 'این طرح فروش پیدا نشد.');
    return ok(previewOf(body.lines ?? [], campaign ?? null));
  });
  sal.post('salesCampaign/buyer/items', async (c) => {
    // An unknown campaign gives an empty list, with the columns still present.
    const campaign = findCampaign((await readBody(c)).salesCampaignId);
    return ok({
      list: (campaign?.itemConditions ?? []).map(({ refTitle, isMandatory }, index) => ({
        rowNumber: index + 1,
        itemDesc: refTitle,
        isMandatory: !!isMandatory,
      })),
      meta: [
        { field: 'itemDesc', headerName: 'کالا' },
        { field: 'isMandatory', headerName: 'اجباری' },
      ],
    });
  });
  sal.post('salesCampaign/buyer/report', (c) => {
    const bought = buyerOf(c)
      .requests()
      .flatMap((order) => {
        // An empty array adds nothing to a `flatMap`, which filters out orders without a campaign
        // in the same pass.
        if (!order.campaign) return [];
        // The amounts follow the assigned quantities once there are some, as in `totalsOf`.
        // `amount` is the gross, before the campaign discount shown beside it.
        const { gross, campaignDiscount } = figuresOf(order, isAssigned(order) ? 'assigned' : 'ordered');
        return {
          campaignTitle: order.campaign.title,
          sellerName: sellerName(order),
          sentDateStr: formatJalaliDate(order.sentDate),
          amount: gross,
          campaignDiscount,
        };
      });
    return ok({
      list: bought,
      meta: [
        { field: 'campaignTitle', headerName: 'طرح فروش' },
        { field: 'sellerName', headerName: 'فروشنده' },
        { field: 'sentDateStr', headerName: 'تاریخ سفارش' },
        { field: 'amount', headerName: 'مبلغ خرید' },
        { field: 'campaignDiscount', headerName: 'تخفیف طرح' },
      ],
    });
  });
}
