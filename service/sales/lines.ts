/** The lines of a sale, and what the warehouses give them. */
import type { Next } from 'hono';
import { isItemInCampaign, mandatoryItemIdsOf } from '../../src/features/orders/campaigns/rules';
import type { BulkAllocation, LineAssignment } from '../../src/features/sales/invoice/records';
import { requireRole } from '../access';
import { booksOf } from '../books';
import { priceOf } from '../books/figures';
import { givenQtyOf, type Line, newLine, type Order } from '../books/order';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody } from '../requests';
import { amountFrom, checkDraft, draftOf, lineOf, orderOf, storeOf, warehouseFrom } from './ownOrders';
import { saleLinesOf } from './rows';

/**
 * Gives back the quantity as a checked number, or throws. An item without mrq has a minimum of 1;
 * with mrq 6, a quantity of 5 is refused and 6 passes.
 */
function checkQty({ title, mrq }: Line['item'], qty: unknown): number {
  if (typeof qty !== 'number' || !Number.isInteger(qty) || qty < 1) throw no('تعداد درست نیست.');
  if (qty < (mrq ?? 1)) throw no(`حداقل تعداد سفارش «${title}» ${mrq} است.`);
  return qty;
}

/**
 * An order without a campaign has no campaign lines, so callers need no check of their own.
 */
const isCampaignLine = ({ campaign }: Order, { item }: Line) =>
  !!campaign && isItemInCampaign(campaign, item);

/**
 * A business without a store gets an empty list, not a refusal.
 */
export const listPrices = (c: Asked) =>
  ok({
    list: storeOf(c)?.items.map(({ itemId, price }) => ({ itemNumber: itemId, salePrice: price })) ?? [],
  });

export async function addLine(c: Asked, next: Next) {
  // An order that is not this seller's sale is passed on to the next handler. This must come
  // before draftOf, which would answer 404 instead.
  if (!orderOf(c, c.req.param('id'))) return next();
  const order = draftOf(c, c.req.param('id'));
  const { marketSourceBaseItemId, orderQty } = await readBody(c);
  const item = booksOf(c).goods.find(marketSourceBaseItemId);
  // The store's list is searched by identity, so the item must be the very object that goods
  // holds. The kind check keeps an order to items of one kind.
  if (!item || item.kind !== order.kind || !order.store.items.includes(item)) {
    throw no('این قلم در فهرست فروش شما نیست.');
  }
  // Only goods are held to the campaign's own items; an order of another kind skips this check.
  if (item.kind === 'goods' && order.campaign?.itemsRestricted && !isItemInCampaign(order.campaign, item)) {
    throw no('این طرح فقط کالاهای خود را می‌پذیرد.');
  }
  // Each call adds a line of its own, even for an item that the order already has.
  order.lines.push(newLine(item, checkQty(item, orderQty)));
  return ok({ list: saleLinesOf(order) });
}

/** One of quantity, price and discount. */
export async function changeLine(c: Asked, next: Next) {
  // Only one change is made per call: the quantity wins over the price, and the price over the
  // discount.
  const { orderDetailId, orderQty, price, discount } = await readBody(c);
  const found = lineOf(c, orderDetailId);
  if (!found) return next();
  const { order, line } = found;
  checkDraft(order);
  const inCampaign = isCampaignLine(order, line);
  if (orderQty !== undefined) {
    line.qty = checkQty(line.item, orderQty);
    // Read before the loop below allocates again, so it tells whether the line held stock when the
    // request came.
    const isAllocated = givenQtyOf(line) > 0;
    // What is no longer ordered goes back to its warehouse.
    for (const [id, part] of Object.entries(line.allocation)) booksOf(c).orders.allocate(line, id, part);
    // Only a campaign line that already had stock is marked; any other change of quantity clears
    // the mark.
    line.isStale = inCampaign && isAllocated;
    return ok();
  }
  if (inCampaign) throw no('قیمت و تخفیف کالای طرح از خود طرح می‌آید.');
  // A price has no upper limit, while a discount may not pass the given quantity times the price.
  // With 3 given at 1,000 the limit is 3,000; with nothing given only a discount of 0 passes.
  if (price !== undefined) line.unitPrice = amountFrom(price);
  else line.discount = amountFrom(discount, givenQtyOf(line) * priceOf(line));
  return ok();
}

export async function removeLine(c: Asked, next: Next) {
  const found = lineOf(c, (await readBody(c)).orderDetailId);
  if (!found) return next();
  const { order, line } = found;
  checkDraft(order);
  // A mandatory item can't leave while its campaign is on the order.
  if (mandatoryItemIdsOf(order.campaign).has(line.item.marketSourceBaseItemId)) {
    throw no('کالای اجباری طرح است؛ برای حذفش طرح را از سفارش بردارید.');
  }
  // Compares the line itself and not its item, so another line of the same item stays.
  order.lines = order.lines.filter((other) => other !== line);
  return ok();
}

// Allocation

const ALLOCATION_ROLE = 'ProductServiceAllocation';

export async function allocateLine(c: Asked) {
  requireRole(c, ALLOCATION_ROLE);
  const { orderDetailId, warehouseId, qty } = await readBody<LineAssignment>(c);
  const found = lineOf(c, orderDetailId);
  const warehouse = warehouseFrom(warehouseId);
  if (!found || !warehouse) throw refusal(404);
  // Zero is accepted here, unlike in checkQty, and the item's minimum does not apply to an
  // allocation.
  if (typeof qty !== 'number' || !Number.isInteger(qty) || qty < 0) throw no('تعداد درست نیست.');
  checkDraft(found.order);
  return ok(booksOf(c).orders.allocate(found.line, warehouse, qty));
}

/** Ranges of rows, each from one warehouse; all of them are checked first. */
export async function allocateRows(c: Asked) {
  requireRole(c, ALLOCATION_ROLE);
  const { orderHeaderId, assignmentRows = [] } = await readBody<BulkAllocation>(c);
  const order = draftOf(c, orderHeaderId);
  // Nothing is allocated in this loop, so one bad range refuses the whole request and leaves the
  // order as it was.
  for (const { fromRowNumber, toRowNumber, warehouseId } of assignmentRows) {
    const warehouse = warehouseFrom(warehouseId);
    // The range test is negated as a whole, so a missing row number fails it too.
    if (!warehouse || !(fromRowNumber >= 1 && toRowNumber >= fromRowNumber)) throw no('ردیف‌ها درست نیست.');
    if (toRowNumber > order.lines.length) throw no(`سفارش ${order.lines.length} ردیف دارد.`);
  }
  // The empty default only satisfies the type: the loop above has refused every range without a
  // warehouse.
  for (const { fromRowNumber, toRowNumber, warehouseId = '' } of assignmentRows) {
    // Row numbers start at 1 and include both ends: rows 2 to 4 become slice(1, 4), which takes
    // indexes 1, 2 and 3.
    for (const line of order.lines.slice(fromRowNumber - 1, toRowNumber)) {
      booksOf(c).orders.allocate(line, warehouseId, line.qty);
    }
  }
  return ok();
}
