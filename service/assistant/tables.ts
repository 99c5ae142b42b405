/** The tables that the assistant answers with, each from the books. */

import { MONTH_NAMES } from '../../src/design/calendar/month';
import { jalaliOf } from '../../src/design/format/jalali';
import type {
  ChartSpec,
  RecordLink,
  StructuredTableData,
} from '../../src/features/assistant/protocol/records';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { sum } from '../../src/fixtures/values';
import type { Business } from '../accounts';
import type { Books } from '../books';
import { isSold, soldOn } from '../books/accounts';
import { figuresOf } from '../books/figures';
import { onHandOf } from '../books/goods';
import { isDraft, type Order } from '../books/order';
import { figuresOfSales, type Sale, salesOf } from '../home/sales';
import { invoiceNoOf, jalaliDayOf, requestNoOf, sellerNameOf } from '../orders/rows';

/**
 * Caps `stockTable` alone; the other tables here show every row they are given or find, apart from
 * the twelve months of `salesTable`.
 */
const MOST_ROWS = 50;
const ALL_KINDS = ['line', 'area', 'bar', 'stacked_bar', 'pie', 'radar'];

type Column = StructuredTableData['columns'][number];
const column = (key: string, label: string, type = 'text'): Column => ({ key, label, type });

/** What a business sells or, when it only buys, what it has ordered. */
export function recentOrdersOf({ orders }: Books, business: Business): readonly Order[] {
  // A seller's list holds only what `isSold` accepts, so orders before the invoice and orders from
  // external sellers are left out. A buyer's list starts earlier, with everything past the draft.
  const own =
    business.ownerTypeCode === 'seller'
      ? orders.ofSeller(business).filter(isSold)
      : orders.ofBuyer(business).filter((order) => !isDraft(order));
  // Newest first. `filter` has already made a new array, so sorting in place leaves the order of
  // the books alone. An order without `invoicedAt` is placed by its `insertDate`, which is what
  // `soldOn` falls back to.
  return own.sort((a, b) => Number(soldOn(b)) - Number(soldOn(a)));
}

const isSeller = ({ ownerTypeCode }: Business) => ownerTypeCode === 'seller';
/**
 * A seller sees the invoice number and, where `invoiceNoOf` gives nothing, the request number. A
 * buyer gets the request number in every case.
 */
export const numberOf = (order: Order, business: Business) =>
  (isSeller(business) && invoiceNoOf(order)) || requestNoOf(order, 'purchase');
/**
 * The two sides read different figures of the same order: 'given' for a seller, 'ordered' for
 * anyone else. `itemsTable` has to make the same choice, or the lines wouldn't fit the amount in
 * the list of orders.
 */
const payableOf = (order: Order, business: Business) =>
  figuresOf(order, isSeller(business) ? 'given' : 'ordered').payable;

/**
 * Both sides link by the same `orderHeaderId`; only the entity and the page differ. `ordersTable`
 * and `collectingTable` attach the link under `_links.number`, which matches the key of the column
 * it belongs to.
 */
const linkOf = ({ orderHeaderId }: Order, business: Business): RecordLink => ({
  entity: isSeller(business) ? 'invoice' : 'order',
  page_path: isSeller(business) ? '/seller/final-seller-order-list' : '/buyer/final-order-list',
  reference_id: orderHeaderId,
});

/**
 * The total is summed from the orders handed in, with the same `payableOf` as the rows, so it
 * covers exactly what the table shows. A caller that passes a shorter list gets a smaller total.
 */
export const ordersTable = (orders: readonly Order[], business: Business): StructuredTableData => ({
  title: isSeller(business) ? 'فاکتورهای اخیر' : 'سفارش‌های خرید اخیر',
  tool: 'get_recent_orders',
  columns: [
    column('number', isSeller(business) ? 'شماره فاکتور' : 'شماره درخواست'),
    column('party', isSeller(business) ? 'مشتری' : 'فروشنده'),
    column('day', 'تاریخ'),
    column('amount', 'مبلغ', 'money'),
  ],
  rows: orders.map((order) => ({
    number: numberOf(order, business),
    party: isSeller(business) ? order.contact.fullName : sellerNameOf(order),
    day: jalaliDayOf(soldOn(order)),
    amount: payableOf(order, business),
    _links: { number: linkOf(order, business) },
  })),
  total: { amount: sum(orders, (order) => payableOf(order, business)) },
  total_label: 'جمع',
  truncated: false,
  chart: null,
});

export const itemsTable = (order: Order, business: Business): StructuredTableData => {
  // The total below is `net`, while `ordersTable` shows `payable`, so one order can stand with two
  // different amounts in the two tables.
  const { lines, net } = figuresOf(order, isSeller(business) ? 'given' : 'ordered');
  return {
    title: `اقلام ${numberOf(order, business)}`,
    tool: 'get_order_items',
    columns: [
      column('name', 'کالا'),
      column('partNumber', 'پارت‌نامبر'),
      column('qty', 'تعداد', 'number'),
      column('price', 'فی', 'money'),
      column('amount', 'مبلغ', 'money'),
    ],
    rows: lines.map(({ item, qty, price, netAmount }) => ({
      name: item.title,
      partNumber: item.partNumber,
      qty,
      price,
      amount: netAmount,
    })),
    total: { amount: net },
    total_label: 'جمع',
  };
};

/**
 * `x` and the key of each series must be keys of the rows in the same table, as 'month', 'sale'
 * and 'profit' are in `salesTable`. The series come as rest arguments, so one or several can be
 * given.
 */
const chart = (type: string, x: string, ...series: ChartSpec['series']): ChartSpec => ({
  type,
  types: ALL_KINDS,
  x,
  series,
});

/**
 * Turns the Jalali month into one number that sorts across years: month 12 of 1403 gives 1403 * 12
 * + 12 = 16848, and month 1 of 1404 gives 16849.
 */
const monthOfSale = ({ order }: Sale) => {
  // A day that can't be converted falls to year 0, month 1. That gives key 1, ahead of all real
  // months, and keeps `month - 1` a valid index into the names.
  const { year, month } = jalaliOf(soldOn(order)) ?? { year: 0, month: 1 };
  return { key: year * 12 + month, label: `${MONTH_NAMES[month - 1]} ${year}` };
};

/**
 * Groups the sales by month, then lets `figuresOfSales` work out each group as a whole, so the
 * margin belongs to the month and isn't an average of single margins.
 */
export function salesTable(books: Books, business: Business): StructuredTableData {
  const months = new Map<number, { label: string; sales: Sale[] }>();
  for (const sale of salesOf(books, business)) {
    const { key, label } = monthOfSale(sale);
    // The first sale of a month opens its group; later ones find it and are pushed onto the same
    // array.
    const month = months.get(key) ?? { label, sales: [] };
    month.sales.push(sale);
    months.set(key, month);
  }
  // Sorting must come before the cut: in ascending order `slice(-12)` keeps the latest twelve.
  // These are months that have sales, since a month without any gets no row, so they may span more
  // than a year. The total adds up these rows only and leaves out the margin, because percentages
  // don't add.
  const rows = [...months]
    .sort(([a], [b]) => a - b)
    .slice(-12)
    .map(([, { label, sales }]) => {
      const { saleAmount, profitAmount, profitPercent } = figuresOfSales(sales);
      return { month: label, sale: saleAmount, profit: profitAmount, margin: profitPercent };
    });
  return {
    title: 'فروش به تفکیک ماه',
    tool: 'get_sales_performance',
    columns: [
      column('month', 'ماه'),
      column('sale', 'فروش خالص', 'money'),
      column('profit', 'سود', 'money'),
      column('margin', 'حاشیهٔ سود', 'percent'),
    ],
    rows,
    total: { sale: sum(rows, ({ sale }) => sale), profit: sum(rows, ({ profit }) => profit) },
    total_label: 'جمع',
    default_view: 'chart',
    chart: chart('bar', 'month', { key: 'sale', label: 'فروش' }, { key: 'profit', label: 'سود' }),
  };
}

/** What runs out first stands first. */
export function stockTable({ goods }: Books, business: Business): StructuredTableData {
  // Services have no place in a stock list and are dropped first. The quantity is worked out once
  // for each item and kept beside it, so that sorting and showing use the same number.
  const items = goods
    .offeredBy(business)
    .filter(({ kind }) => kind === 'goods')
    .map((item) => ({ item, onHand: onHandOf(item) }))
    .sort((a, b) => a.onHand - b.onHand);
  // `truncated` compares the full list with the cap, not the rows after the cut: 50 items are
  // complete, 51 show 50 rows and count as truncated. Because the list is sorted first, the cut
  // drops the items with the most stock.
  return {
    title: 'کالاهای کم‌موجود انبار',
    tool: 'get_warehouse_stock',
    columns: [
      column('name', 'کالا'),
      column('partNumber', 'پارت‌نامبر'),
      column('onHand', 'موجودی', 'number'),
    ],
    rows: items.slice(0, MOST_ROWS).map(({ item, onHand }) => ({
      name: item.title,
      partNumber: item.partNumber,
      onHand,
    })),
    truncated: items.length > MOST_ROWS,
    note: 'موجودی همهٔ انبارها با هم.',
  };
}

/** Orders whose goods still have to be collected. */
export function collectingTable({ orders }: Books, business: Business): StructuredTableData {
  // Matches this one state exactly, so an order leaves the table as soon as it moves on. The
  // column `lines` counts the lines of an order, not the pieces in them.
  const waiting = orders
    .ofSeller(business)
    .filter(({ state }) => state === ORDER_STATE.collectingByCounterparty);
  return {
    title: 'حواله‌هایی که باید آماده شوند',
    tool: 'get_pending_requisitions',
    columns: [column('number', 'شماره سفارش'), column('party', 'مشتری'), column('lines', 'قلم', 'number')],
    rows: waiting.map((order) => ({
      number: requestNoOf(order, 'sale'),
      party: order.contact.fullName,
      lines: order.lines.length,
      _links: { number: linkOf(order, business) },
    })),
  };
}

/** How a business stands with each of those whom it buys from. */
export function creditTable({ orders, credits }: Books, business: Business): StructuredTableData {
  // Here the business is the customer: `asCustomer` gives its record with each store, and
  // `standingOf` the credit on that record. The pie is drawn from the active credit alone, not
  // from what is used or left.
  return {
    title: 'اعتبار نزد فروشنده‌ها',
    tool: 'get_my_credit_status',
    columns: [
      column('seller', 'فروشنده'),
      column('active', 'اعتبار فعال', 'money'),
      column('used', 'استفاده‌شده', 'money'),
      column('remaining', 'باقی‌مانده', 'money'),
    ],
    rows: orders.asCustomer(business).map((customer) => {
      const { active, used, remaining } = credits.standingOf(customer);
      return { seller: customer.store.masterOwnerBusinessName, active, used, remaining };
    }),
    chart: chart('pie', 'seller', { key: 'active', label: 'اعتبار فعال' }),
  };
}
