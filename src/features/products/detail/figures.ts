/*
 * Turns one product record into the price and stock lines that InfoRows draws. Prices are labelled
 * amounts with a currency and perhaps a profit note; stock lines are bare quantities.
 */
import { formatMoney } from '@/design/format/money';
import type { PriceViewItem, PurchasePrice } from '../records';
import { ORDER_QUANTITIES, profitView, type TonedText } from '../rules';
import type { InfoRow } from './InfoRows';

const RIAL = 'ریال';

/**
 * Passes an empty result of profitView on, and the line then has no badge.
 */
function profitNote(price: PurchasePrice | null | undefined): TonedText | null {
  const profit = profitView(price);
  return profit && { label: `سود ${profit.text}`, tone: profit.tone };
}

export function priceRowsOf(item: PriceViewItem): InfoRow[] {
  const { salePrice, lastPrice, averagePrice, maxWarehouseAvgPrice: dearest } = item;
  const row = (
    key: string,
    label: string,
    amount: number | null | undefined,
    of?: PurchasePrice,
  ): InfoRow => ({
    key,
    label,
    value: formatMoney(amount),
    unit: RIAL,
    note: profitNote(of),
  });
  // The space before the bracket belongs to this suffix, so a label without a warehouse name has
  // no trailing blank.
  const warehouse = dearest?.warehouseName ? ` (${dearest.warehouseName})` : '';
  // The sale line is always there, even without an amount. The last purchase needs only its
  // record, whereas the average and the highest warehouse average need an amount: 0 is kept, null
  // or undefined drops the line.
  return [
    row('sale', 'قیمت فروش', salePrice),
    ...(lastPrice ? [row('last', 'آخرین قیمت خرید', lastPrice.prc, lastPrice)] : []),
    ...(averagePrice?.prc != null
      ? [row('average', 'میانگین قیمت خرید', averagePrice.prc, averagePrice)]
      : []),
    ...(dearest?.avgPrice != null
      ? [row('maxWarehouse', `بالاترین میانگین انبار${warehouse}`, dearest.avgPrice)]
      : []),
  ];
}

/**
 * These four lines appear whatever their value; the order quantities added after them are dropped
 * when 0 or missing. Each first entry is both the field read from the item and the key of its
 * line.
 */
const STOCK_ROWS = [
  ['stock', 'موجودی'],
  ['blockQty', 'تخصیص یافته'],
  ['inTransitQty', 'موجودی در راه'],
  ['totalWithInTransitQty', 'جمع موجودی و در راه'],
] as const;

/** Quantities that the item lacks are left out. */
export const stockRowsOf = (item: PriceViewItem): InfoRow[] =>
  [...STOCK_ROWS, ...ORDER_QUANTITIES.filter(([field]) => item[field])].map(([field, label]) => ({
    key: field,
    label,
    value: formatMoney(item[field]),
  }));
