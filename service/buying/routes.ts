import type { Context } from 'hono';
import type { GridFilter } from '../../src/core/http/gridRequest';
import { toServerDate } from '../../src/design/format/dates';
import { LINE_RANGE_FIELDS } from '../../src/features/buying/baskets/lineQuery';
import { BASKET_TITLE_MAX } from '../../src/features/buying/baskets/records';
import { minOrderQtyOf, orderQtyError } from '../../src/features/buying/quantity/orderUnits';
import {
  NOTICE_FINALIZE_ROLE,
  REVISION_PAYMENT_LOCK_REASON,
  REVISION_REASON_MAX,
} from '../../src/features/buying/tracking/actions';
import { CAMPAIGN_ITEM_NO_DELETE, campaignItemIdsOf } from '../../src/features/orders/campaigns/rules';
import { orderCategoryFor } from '../../src/features/orders/kinds';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { OrderStateChangeBody } from '../../src/features/orders/orderStateChange';
import { basketFixtures, STORE } from '../../src/fixtures/buying';
import type { ListRequest } from '../../src/fixtures/gridRequest';
import { businessOf } from '../access';
import { type Business, rolesOf } from '../accounts';
import { createBooks } from '../books';
import type { CatalogItem, Store } from '../books/catalog';
import { applyCampaign, isDraft, newLine, type Order, SALES_CAMPAIGN } from '../books/order';
import { hasPayments, missingPictureOf, openReasonOf, planOf } from '../books/payments';
import { isWarehouse } from '../books/warehouses';
import type { Area } from '../context';
import { listPageOf } from '../listPages';
import { perBusiness } from '../perBusiness';
import { no, ok, refusal } from '../replies';
import { readBody, type ServiceEnv, textOf } from '../requests';
import { listingsOf } from '../warehouse/stock';
import { catalogRoutes } from './catalog';
import {
  basketCampaignOf,
  basketHeaderOf,
  basketLinesOf,
  basketRowOf,
  needsBuyer,
  previewOf,
  purchaseRowOf,
  totalsOf,
  trackedItemsOf,
  trackingRowOf,
} from './rows';

/** The fixtures that need no order. */
const READ_ONLY = /^salesCampaign\/buyer\/(mine|available|voucher\/all|items|report)$/;
const VOUCHER = { code: 'AUTUMN-10', amount: 2_000_000 };

/** The items of a seller's one default list. */
const listedItems = ({ items }: Store) => items.filter(({ kind }) => kind === 'goods').slice(0, 4);

function checkQty(item: CatalogItem, qty: unknown): number {
  if (typeof qty !== 'number' || !Number.isInteger(qty) || qty < 0) throw no('تعداد درست نیست.');
  const error = orderQtyError(qty, item);
  if (error) throw no(`${item.title}: ${error}`);
  return qty;
}

function checkDraft(order: Order): Order {
  if (isDraft(order)) return order;
  throw no('این سبد برای فروشنده فرستاده شده است و دیگر تغییر نمی‌کند.');
}

function checkTitle(title: unknown): string | null {
  if (textOf(title).length > BASKET_TITLE_MAX) throw no('عنوان سبد بلند است.');
  return textOf(title) || null;
}

function setWarehouse(order: Order, warehouseId: unknown): void {
  if (!isWarehouse(warehouseId)) throw no('این انبار در فهرست انبارهای شما نیست.');
  order.warehouseId = warehouseId;
}

/** The query of the app's filter and sort sheets as a grid request. */
function lineRequestOf(query: Record<string, string>): ListRequest {
  const filterModel: Record<string, GridFilter> = {};
  for (const field of ['partNumber', 'itemDesc', 'producer']) {
    if (query[field]) filterModel[field] = { filterType: 'text', type: 'contains', filter: query[field] };
  }
  for (const field of LINE_RANGE_FIELDS) {
    const [filter, filterTo] = [query[`${field}From`], query[`${field}To`] ?? Number.POSITIVE_INFINITY];
    if (filter || query[`${field}To`]) {
      filterModel[field] = { filterType: 'number', type: 'inRange', filter: filter ?? 0, filterTo };
    }
  }
  if (query.hasQty === 'true') filterModel.qty ??= { filterType: 'number', type: 'greaterThan', filter: 0 };
  const sort = query.sortDir === 'desc' ? 'desc' : 'asc';
  const sortModel = query.sortField ? [{ colId: query.sortField, sort } as const] : [];
  return { pageNumber: query.pageNumber, pageSize: query.pageSize, filterModel, sortModel };
}

/**
 * Baskets, the catalog and the buyer's requests. Sellers are asked for their orders under the same paths: what is
 * no order of the buyer goes on to the next route.
 */
export const buyingArea: Area = (context) => {
  const { state, area, use, control, serveFixtures } = context;
  const { goods, orders, credits } = use(createBooks);
  const favoritesOf = perBusiness(() => new Set<string>());
  const sal = area('sal');
  const buz = area('buz');

  const orderOf = (c: Context<ServiceEnv>, id: unknown) => orders.findBought(id, businessOf(c));
  const draftOf = (c: Context<ServiceEnv>, id: unknown) => {
    const order = orderOf(c, id);
    if (!order) throw refusal(404);
    return checkDraft(order);
  };
  const lineOf = (c: Context<ServiceEnv>, orderDetailId: unknown) => {
    for (const order of orders.ofBuyer(businessOf(c))) {
      const line = order.lines.find((one) => one.orderDetailId === orderDetailId);
      if (line) return { order: checkDraft(order), line };
    }
    return undefined;
  };
  const requestsOf = (c: Context<ServiceEnv>, itemIds: readonly string[] = []) =>
    orders
      .ofBuyer(businessOf(c))
      .filter(
        (order) =>
          !isDraft(order) &&
          (!itemIds.length || order.lines.some(({ item }) => itemIds.includes(item.marketSourceBaseItemId))),
      );

  catalogRoutes(context);
  serveFixtures(() => basketFixtures(SALES_CAMPAIGN).filter(({ path }) => READ_ONLY.test(path)));

  // Baskets and their lines
  sal.get('order/orderHeaderSummery', (c, next) => {
    const { orderStateId, category } = c.req.query();
    if (orderStateId !== ORDER_STATE.draft) return next();
    const drafts = orders
      .ofBuyer(businessOf(c))
      .filter((order) => isDraft(order) && (!category || orderCategoryFor(order.kind) === category));
    return ok({ list: drafts.map(basketRowOf) });
  });
  sal.get('order/orderHeaderListSummery/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    if (!order) return next();
    const query = c.req.query();
    const vehicleIds = query.vehicleIds?.split(',') ?? [];
    const lines = basketLinesOf(order).filter(
      ({ msbiId }) =>
        !vehicleIds.length || goods.find(msbiId)?.groupIds.some((id) => vehicleIds.includes(id)),
    );
    return ok({ ...listPageOf(lines, lineRequestOf(query)), header: basketHeaderOf(order) });
  });
  sal.post('order', async (c, next) => {
    const { ownerNetworkId, category, title, defaultListHeaderId, isFaceToFace } = await readBody(c);
    if (!ownerNetworkId || isFaceToFace) return next();
    const store = goods.storesFor(businessOf(c)).find((one) => one.ownerNetworkId === ownerNetworkId);
    if (!store) throw no('این فروشنده در فهرست فروشگاه‌های شما نیست.');
    if (store.cannotOrderReason) throw no(store.cannotOrderReason);
    const kind = category === orderCategoryFor('service') ? 'service' : 'goods';
    const listed = defaultListHeaderId ? listedItems(store) : [];
    orders.open(businessOf(c), store, {
      kind,
      title: checkTitle(title),
      lines: listed.map((item) => newLine(item, minOrderQtyOf(item))),
    });
    return ok();
  });
  sal.put('order', async (c, next) => {
    const { orderHeaderId, title, warehouseId } = await readBody(c);
    if (!orderOf(c, orderHeaderId)) return next();
    const order = draftOf(c, orderHeaderId);
    if (title !== undefined) {
      if (order.campaign) throw no('عنوان سبد طرح فروش تغییر نمی‌کند.');
      order.title = checkTitle(title);
    }
    if (warehouseId) setWarehouse(order, warehouseId);
    return ok();
  });
  sal.delete('order', async (c, next) => {
    const { orderHeaderIds = [] } = await readBody<{ orderHeaderIds: string[] }>(c);
    if (!orderHeaderIds.some((id) => orderOf(c, id))) return next();
    for (const order of orderHeaderIds.map((id) => draftOf(c, id))) orders.remove(order);
    return ok();
  });
  sal.put('order/orderDetail', async (c, next) => {
    const { orderDetailId, orderQty } = await readBody(c);
    const found = lineOf(c, orderDetailId);
    if (!found) return next();
    found.line.qty = checkQty(found.line.item, orderQty);
    return ok();
  });
  sal.delete('order/orderDetail', async (c, next) => {
    const found = lineOf(c, (await readBody(c)).orderDetailId);
    if (!found) return next();
    const { order, line } = found;
    if (campaignItemIdsOf(order.campaign).has(line.item.marketSourceBaseItemId)) {
      throw no(CAMPAIGN_ITEM_NO_DELETE);
    }
    order.lines = order.lines.filter((other) => other !== line);
    return ok();
  });
  sal.post('order/selectedItems/add', async (c, next) => {
    type Items = { marketSourceBaseItemId: string; orderQty: unknown }[];
    const { stores = [] } = await readBody<{ stores: { orderHeaderId: string; items: Items }[] }>(c);
    if (!stores.some(({ orderHeaderId }) => orderOf(c, orderHeaderId))) return next();
    // Every item is checked before any is added.
    const additions = stores.flatMap(({ orderHeaderId, items }) => {
      const order = draftOf(c, orderHeaderId);
      return items.map(({ marketSourceBaseItemId: id, orderQty }) => {
        const item = goods.find(id);
        if (!item || item.kind !== order.kind || !order.store.items.includes(item)) {
          throw no('این کالا در فهرست این فروشنده نیست.');
        }
        return { order, item, qty: checkQty(item, orderQty) };
      });
    });
    for (const { order, item, qty } of additions) {
      const line = order.lines.find((one) => one.item === item);
      if (line) line.qty += qty;
      else order.lines.push(newLine(item, qty));
    }
    return ok();
  });

  // What the buyer does with an order
  function send(order: Order, buyer: Business): void {
    const lines = order.lines.filter(({ qty }) => qty > 0);
    if (!lines.length) throw no('سبد خالی است؛ تعداد حداقل یک کالا را مشخص کنید.');
    if (order.kind === 'goods' && !order.warehouseId) throw no('انتخاب انبار الزامی است.');
    order.lines = lines;
    orders.enterState(order, ORDER_STATE.purchaseRequest, buyer);
  }
  function revise(order: Order, buyer: Business, reason: string): void {
    if (order.noticeReceiptId || hasPayments(order)) throw no(REVISION_PAYMENT_LOCK_REASON);
    if (isDraft(order)) throw no('این درخواست دیگر اصلاح نمی‌شود.');
    if (!reason || reason.length > REVISION_REASON_MAX) throw no('دلیل اصلاح را وارد کنید.');
    orders.enterState(order, ORDER_STATE.draft, buyer, reason);
  }
  sal.put('order/orderStateChange', async (c, next) => {
    const body = await readBody<OrderStateChangeBody>(c);
    const order = orderOf(c, body.orderHeaderId);
    if (!order || body.doCancel) return next();
    const buyer = businessOf(c);
    if (body.currentState && body.currentState !== order.state) {
      throw no('وضعیت این درخواست تغییر کرده است؛ فهرست را تازه کنید.');
    }
    if (!body.stateForward) revise(order, buyer, textOf(body.editStateBackDesc));
    else if (isDraft(order)) send(order, buyer);
    else if (order.state === ORDER_STATE.proformaReceived) {
      const open = openReasonOf(order) ?? missingPictureOf(order) ?? credits.reasonAgainst(order);
      if (open) throw no(open);
      orders.enterState(order, ORDER_STATE.financialReview, buyer);
    } else throw no('این درخواست در انتظار شما نیست.');
    return ok();
  });
  sal.put('order/mirror/warehouse', async (c, next) => {
    const { orderHeaderId, warehouseId } = await readBody(c);
    const order = orderOf(c, orderHeaderId);
    if (!order) return next();
    setWarehouse(order, warehouseId);
    return ok();
  });
  area('fin').put('receipt/stateChange', async (c, next) => {
    const { receiptId, stateForward } = await readBody(c);
    const order = requestsOf(c).find(
      ({ noticeReceiptId }) => noticeReceiptId && noticeReceiptId === receiptId,
    );
    if (!order || !stateForward) return next();
    if (!rolesOf(businessOf(c)).includes(NOTICE_FINALIZE_ROLE)) {
      throw refusal(403, 'دسترسی تایید اعلامیه پرداخت را ندارید.');
    }
    if (order.isNoticeConfirmed) throw no('این اعلامیه پیش از این تایید شده است.');
    orders.enterState(order, ORDER_STATE.awaitingSellerFinancialApproval, businessOf(c));
    return ok();
  });

  // What a basket needs
  buz.get('ownerNetwork', (c, next) =>
    c.req.query('FromList') === '1'
      ? ok(
          goods
            .storesFor(businessOf(c))
            .map(({ ownerNetworkId, masterOwnerId, masterOwnerBusinessName }) => ({
              ownerNetworkId,
              masterOwnerId,
              masterOwnerBusinessName,
            })),
        )
      : next(),
  );
  buz.get('ownerSource/buyerSelectable', (c, next) =>
    goods.storeById(c.req.query('ownerNetworkId')) ? ok([]) : next(),
  );
  sal.get('defaultlistHeaders/list/:id', () =>
    ok({ list: [{ id: 'dev-list-1', listName: 'کالاهای پرمصرف' }] }),
  );
  sal.get('favoriteList', (c) =>
    ok([...favoritesOf(businessOf(c))].map((marketSourceBaseItemId) => ({ marketSourceBaseItemId }))),
  );
  sal.post('favoriteList/:id', (c) => {
    const id = c.req.param('id');
    if (!goods.find(id)) throw no('این کالا پیدا نشد.');
    favoritesOf(businessOf(c)).add(id);
    return ok();
  });
  sal.delete('favoriteList/:id', (c) => {
    favoritesOf(businessOf(c)).delete(c.req.param('id'));
    return ok();
  });

  // Sent requests
  type RequestQuery = {
    requestKind: number;
    fromDate: string;
    toDate: string;
    marketSourceBaseItemIds: string[];
  };
  sal.get('order/buyerActionCount', (c) => ok(requestsOf(c).filter(needsBuyer).length));
  sal.post('order/orderStateList', async (c) => {
    const { marketSourceBaseItemIds } = await readBody<RequestQuery>(c);
    const sent = requestsOf(c, marketSourceBaseItemIds).filter(({ externalSeller }) => !externalSeller);
    return ok({ list: sent.map(trackingRowOf) });
  });
  sal.post('order/orderStateSellerList', async (c, next) => {
    const body = await readBody<RequestQuery & { agGridRequest: object }>(c);
    if (body.requestKind !== 0 || body.agGridRequest) return next();
    const isIn = ({ sentDate, insertDate }: Order) => {
      const day = toServerDate(sentDate ?? insertDate);
      return (!body.fromDate || day >= body.fromDate) && (!body.toDate || day <= body.toDate);
    };
    return ok({ list: requestsOf(c, body.marketSourceBaseItemIds).filter(isIn).map(purchaseRowOf) });
  });
  sal.get('order/orderConfirmdListDetail/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    return order ? ok(trackedItemsOf(order)) : next();
  });
  sal.get('order/orderConfirmdList/:state', (c, next) => {
    const order = orderOf(c, c.req.query('orderHeaderId'));
    return order ? ok({ list: [totalsOf(order)] }) : next();
  });
  sal.get('order/stateHistory/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    return order ? ok({ list: order.history }) : next();
  });
  sal.get('order/orderHeaderId/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    if (!order) return next();
    const { orderHeaderId, state: orderState, kind, warehouseId } = order;
    const { orderType } = trackingRowOf(order);
    const needsMirrorWarehouse = kind === 'goods' && !warehouseId;
    return ok({ orderHeaderId, orderState, orderType, needsMirrorWarehouse });
  });
  sal.get('invoice/:id/seller-print-context', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    if (!order) return next();
    const { counterpartyOrderHeaderId, invoiceNoStr } = trackingRowOf(order);
    return ok(
      invoiceNoStr && counterpartyOrderHeaderId
        ? { sellerOrderHeaderId: counterpartyOrderHeaderId, refNo: invoiceNoStr, sellerPrintWithVat: true }
        : null,
    );
  });
  // What was bought here, and what a seller has from its suppliers, by its place in the stock of the business.
  sal.get('PurchaseOwnerMarketSourceBaseItem/owner', (c) => {
    const bought = new Set(requestsOf(c).flatMap(({ lines }) => lines.map(({ item }) => item)));
    const business = businessOf(c);
    const stocked =
      business.ownerTypeCode === 'seller'
        ? goods.offeredBy(business).filter(({ kind }) => kind === 'goods')
        : [];
    const ownIds = new Set(stocked.map(({ itemId }) => itemId));
    const rowOf = ({ marketSourceBaseItemId, partNumber, title, producer }: CatalogItem) => ({
      marketSourceBaseItemId,
      partNumber,
      baseItemName: title,
      sourceName: producer,
    });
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
  });
  area('root').post('orderPayment/v1/list', async (c, next) => {
    const order = orderOf(c, (await readBody(c)).orderHeaderId);
    return order ? ok(planOf(order)) : next();
  });

  // The campaign and the voucher of a basket
  sal.get('salesCampaign/buyer/order/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    return order ? ok(basketCampaignOf(order)) : next();
  });
  sal.post('salesCampaign/buyer/order', async (c) => {
    const { orderHeaderId, salesCampaignId } = await readBody(c);
    const order = draftOf(c, orderHeaderId);
    const isOffered =
      salesCampaignId === SALES_CAMPAIGN.salesCampaignId && order.store.masterOwnerId === STORE.masterOwnerId;
    if (salesCampaignId && !isOffered) throw no('این طرح فروش برای این فروشنده فعال نیست.');
    applyCampaign(order, salesCampaignId ? SALES_CAMPAIGN : null);
    return ok();
  });
  sal.post('salesCampaign/buyer/voucher/redeem', async (c) => {
    const { orderHeaderId, code } = await readBody(c);
    const order = draftOf(c, orderHeaderId);
    if (code && (code !== VOUCHER.code || order.store.masterOwnerId !== STORE.masterOwnerId)) {
      throw no('بن خریدی با این کد برای این فروشنده پیدا نشد.');
    }
    if (code && orders.ofBuyer(businessOf(c)).some((other) => other !== order && other.voucher)) {
      throw no('این بن خرید در سفارش دیگری ثبت شده است.');
    }
    order.voucher = code ? VOUCHER : null;
    return ok();
  });
  sal.post('salesCampaign/buyer/preview', async (c) => {
    type PreviewLine = { marketSourceBaseItemId: string; qty: number; unitPrice: number };
    const { lines = [], salesCampaignId } = await readBody<{
      lines: PreviewLine[];
      salesCampaignId: string;
    }>(c);
    const campaign = salesCampaignId ? SALES_CAMPAIGN : null;
    const entries = lines.map(({ marketSourceBaseItemId, qty, unitPrice }) => {
      const item = goods.find(marketSourceBaseItemId);
      if (!item) throw no('کالایی از این سبد در فهرست فروشنده نیست.');
      return { item, qty, price: item.price ?? unitPrice };
    });
    return ok(previewOf(entries, campaign));
  });

  // POST /control/baskets { mobileNumber, lines }: a basket of so many lines
  control.post('baskets', async (c) => {
    const { mobileNumber, lines = 500 } = await readBody<{ mobileNumber: string; lines: number }>(c);
    const buyer = state.accounts.find((account) => account.mobileNumber === mobileNumber)?.businesses[0];
    if (!buyer) throw refusal(404, 'No such account.');
    const large = goods
      .storesFor(buyer)
      .reduce((most, one) => (one.items.length > most.items.length ? one : most));
    const items = large.items.slice(0, lines);
    const { orderHeaderId } = orders.open(buyer, large, {
      title: `سبد ${lines} ردیفی`,
      lines: items.map((item) => newLine(item, minOrderQtyOf(item))),
    });
    return ok({ orderHeaderId });
  });
};
