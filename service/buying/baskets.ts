/** Baskets and their lines. */
import type { Next } from 'hono';
import type { GridFilter } from '../../src/core/http/gridRequest';
import { LINE_RANGE_FIELDS } from '../../src/features/buying/baskets/lineQuery';
import { BASKET_TITLE_MAX } from '../../src/features/buying/baskets/records';
import { minOrderQtyOf, orderQtyError } from '../../src/features/buying/quantity/orderUnits';
import { CAMPAIGN_ITEM_NO_DELETE, campaignItemIdsOf } from '../../src/features/orders/campaigns/rules';
import { orderCategoryFor } from '../../src/features/orders/kinds';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { ListRequest } from '../../src/fixtures/gridRequest';
import { businessOf } from '../access';
import { firstBusinessOf } from '../accounts';
import { booksOf } from '../books';
import type { CatalogItem, Store } from '../books/catalog';
import { isDraft, newLine } from '../books/order';
import { listPageOf } from '../listPages';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody, textOf } from '../requests';
import { checkDraft, draftOf, orderOf, setWarehouse } from './ownOrders';
import { basketHeaderOf, basketLinesOf, basketRowOf } from './rows';

/** The items of a seller's one default list. */
const listedItems = ({ items }: Store) => items.filter(({ kind }) => kind === 'goods').slice(0, 4);

/**
 * Throws the refusal itself, so a caller may store what comes back. Zero passes the first test,
 * which stops only fractions, negatives and values that aren't numbers; the order units then
 * decide, as when 5 is refused for an item sold in twelves.
 */
function checkQty(item: CatalogItem, qty: unknown): number {
  // A quantity sent as text, such as "5", is refused, not converted.
  if (typeof qty !== 'number' || !Number.isInteger(qty) || qty < 0) throw no('تعداد درست نیست.');
  const error = orderQtyError(qty, item);
  if (error) throw no(`${item.title}: ${error}`);
  return qty;
}

/**
 * A title of exactly BASKET_TITLE_MAX characters passes, and an empty one becomes null.
 */
function checkTitle(title: unknown): string | null {
  if (textOf(title).length > BASKET_TITLE_MAX) throw no('عنوان سبد بلند است.');
  return textOf(title) || null;
}

export function listBaskets(c: Asked, next: Next) {
  const { orderStateId, category } = c.req.query();
  // Only drafts are answered here; a query for another state, or for none, goes on to the next
  // handler.
  if (orderStateId !== ORDER_STATE.draft) return next();
  // Without a category, drafts of both goods and services stay in the list.
  const drafts = booksOf(c)
    .orders.ofBuyer(businessOf(c))
    .filter((order) => isDraft(order) && (!category || orderCategoryFor(order.kind) === category));
  return ok({ list: drafts.map(basketRowOf) });
}

export async function openBasket(c: Asked, next: Next) {
  const { ownerNetworkId, category, title, defaultListHeaderId, isFaceToFace } = await readBody(c);
  // A body without a seller, or one for a face-to-face order, is left to the next handler.
  if (!ownerNetworkId || isFaceToFace) return next();
  const { goods, orders } = booksOf(c);
  const store = goods.storesFor(businessOf(c)).find((one) => one.ownerNetworkId === ownerNetworkId);
  if (!store) throw no('این فروشنده در فهرست فروشگاه‌های شما نیست.');
  if (store.cannotOrderReason) throw no(store.cannotOrderReason);
  // The id only switches the list on: whatever its value, the first four goods of the store are
  // taken, and without it the basket opens empty.
  const listed = defaultListHeaderId ? listedItems(store) : [];
  orders.open(businessOf(c), store, {
    kind: category === orderCategoryFor('service') ? 'service' : 'goods',
    title: checkTitle(title),
    lines: listed.map((item) => newLine(item, minOrderQtyOf(item))),
  });
  return ok();
}

export async function editBasket(c: Asked, next: Next) {
  const { orderHeaderId, title, warehouseId } = await readBody(c);
  // An id that orderOf doesn't find goes on to the next handler; from here on, draftOf may refuse
  // the order.
  if (!orderOf(c, orderHeaderId)) return next();
  const order = draftOf(c, orderHeaderId);
  // Undefined means the title was not sent and stays as it is, while an empty text clears it.
  // Testing for truth instead would make clearing impossible.
  if (title !== undefined) {
    if (order.campaign) throw no('عنوان سبد طرح فروش تغییر نمی‌کند.');
    order.title = checkTitle(title);
  }
  if (warehouseId) setWarehouse(order, warehouseId);
  return ok();
}

export async function removeBaskets(c: Asked, next: Next) {
  const { orderHeaderIds = [] } = await readBody<{ orderHeaderIds: string[] }>(c);
  // One known order is enough to keep the request here; the ids that are not known then meet
  // draftOf.
  if (!orderHeaderIds.some((id) => orderOf(c, id))) return next();
  // The map runs draftOf over the whole list before the loop removes anything, so one sent order
  // among the ids leaves the drafts beside it in place.
  for (const order of orderHeaderIds.map((id) => draftOf(c, id))) booksOf(c).orders.remove(order);
  return ok();
}

// Lines

/** The query of the app's filter and sort sheets as a grid request. */
function lineRequestOf(query: Record<string, string>): ListRequest {
  const filterModel: Record<string, GridFilter> = {};
  for (const field of ['partNumber', 'itemDesc', 'producer']) {
    if (query[field]) filterModel[field] = { filterType: 'text', type: 'contains', filter: query[field] };
  }
  for (const field of LINE_RANGE_FIELDS) {
    const [filter, filterTo] = [query[`${field}From`], query[`${field}To`] ?? Number.POSITIVE_INFINITY];
    // One bound is enough, as the absent one becomes 0 or infinity: priceTo=5000000 alone gives
    // the range from 0 to 5000000.
    if (filter || query[`${field}To`]) {
      filterModel[field] = { filterType: 'number', type: 'inRange', filter: filter ?? 0, filterTo };
    }
  }
  // The assignment fills a gap only, so a quantity filter already set above would win over hasQty.
  if (query.hasQty === 'true') filterModel.qty ??= { filterType: 'number', type: 'greaterThan', filter: 0 };
  const sort = query.sortDir === 'desc' ? 'desc' : 'asc';
  const sortModel = query.sortField ? [{ colId: query.sortField, sort } as const] : [];
  return { pageNumber: query.pageNumber, pageSize: query.pageSize, filterModel, sortModel };
}

export function listLines(c: Asked, next: Next) {
  const order = orderOf(c, c.req.param('id'));
  if (!order) return next();
  const query = c.req.query();
  const vehicleIds = query.vehicleIds?.split(',') ?? [];
  const { goods } = booksOf(c);
  // A line stays when its item belongs to at least one of the chosen vehicles. With vehicles
  // chosen, an item that the catalogue doesn't find drops out.
  const lines = basketLinesOf(order).filter(
    ({ msbiId }) => !vehicleIds.length || goods.find(msbiId)?.groupIds.some((id) => vehicleIds.includes(id)),
  );
  // The header is made from the whole order, not from the filtered lines, so its counts hold still
  // while the user searches.
  return ok({ ...listPageOf(lines, lineRequestOf(query)), header: basketHeaderOf(order) });
}

/**
 * The request names a line but not its basket, so the buyer's orders are searched in turn. Only
 * the order that holds the line goes through checkDraft; undefined tells the caller to pass the
 * request on.
 */
function lineOf(c: Asked, orderDetailId: unknown) {
  for (const order of booksOf(c).orders.ofBuyer(businessOf(c))) {
    const line = order.lines.find((one) => one.orderDetailId === orderDetailId);
    if (line) return { order: checkDraft(order), line };
  }
  return undefined;
}

export async function setLineQty(c: Asked, next: Next) {
  const { orderDetailId, orderQty } = await readBody(c);
  const found = lineOf(c, orderDetailId);
  if (!found) return next();
  // Replaces the quantity, unlike addItems, which adds to it. A line set to zero stays in the
  // basket.
  found.line.qty = checkQty(found.line.item, orderQty);
  return ok();
}

export async function removeLine(c: Asked, next: Next) {
  const found = lineOf(c, (await readBody(c)).orderDetailId);
  if (!found) return next();
  const { order, line } = found;
  // Items of the campaign must stay while the order carries it; the buyer can still change their
  // quantities.
  if (campaignItemIdsOf(order.campaign).has(line.item.marketSourceBaseItemId)) {
    throw no(CAMPAIGN_ITEM_NO_DELETE);
  }
  order.lines = order.lines.filter((other) => other !== line);
  return ok();
}

export async function addItems(c: Asked, next: Next) {
  type Items = { marketSourceBaseItemId: string; orderQty: unknown }[];
  const { stores = [] } = await readBody<{ stores: { orderHeaderId: string; items: Items }[] }>(c);
  if (!stores.some(({ orderHeaderId }) => orderOf(c, orderHeaderId))) return next();
  // Every item is checked before any is added.
  const additions = stores.flatMap(({ orderHeaderId, items }) => {
    const order = draftOf(c, orderHeaderId);
    return items.map(({ marketSourceBaseItemId: id, orderQty }) => {
      const item = booksOf(c).goods.find(id);
      // The comparison with the store's items is by identity, so the catalogue and the store must
      // share the same item objects. An item must also be of the order's kind.
      if (!item || item.kind !== order.kind || !order.store.items.includes(item)) {
        throw no('این کالا در فهرست این فروشنده نیست.');
      }
      return { order, item, qty: checkQty(item, orderQty) };
    });
  });
  // Adding an item again raises its line: 3 and then 2 give one line of 5. The search is repeated
  // for each addition, so duplicates within one request merge too.
  for (const { order, item, qty } of additions) {
    const line = order.lines.find((one) => one.item === item);
    if (line) line.qty += qty;
    else order.lines.push(newLine(item, qty));
  }
  return ok();
}

/** POST /control/baskets { mobileNumber, lines }: a basket of so many lines */
export async function openLongBasket(c: Asked) {
  const { mobileNumber, lines = 500 } = await readBody<{ mobileNumber: string; lines: number }>(c);
  const buyer = firstBusinessOf(c.get('service').state.accounts, mobileNumber);
  if (!buyer) throw refusal(404, 'No such account.');
  const { goods, orders } = booksOf(c);
  // Of stores of equal size the earlier one is kept. A buyer with no stores makes reduce throw, as
  // it has no starting value.
  const large = goods
    .storesFor(buyer)
    .reduce((most, one) => (one.items.length > most.items.length ? one : most));
  // The slice ends with the store's items, so the basket may be shorter than the number in its
  // title.
  const items = large.items.slice(0, lines);
  const { orderHeaderId } = orders.open(buyer, large, {
    title: `سبد ${lines} ردیفی`,
    lines: items.map((item) => newLine(item, minOrderQtyOf(item))),
  });
  return ok({ orderHeaderId });
}
