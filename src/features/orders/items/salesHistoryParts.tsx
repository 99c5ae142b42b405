/*
 * Draws the parts of an item's sales history: a discount text, tiles for the lowest and highest
 * price, a chart of the average price and a row for a single sale. The parts hold no state and
 * fetch nothing; they take the shapes of `salesHistory` and turn absent values into a placeholder,
 * a gap or nothing.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { LineChart } from '@/design/charts/LineChart';
import type { StatTile } from '@/design/figures/StatTiles';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { useTheme } from '@/design/theme';
import type { ItemSale, ItemSalesAnalytics, PricePoint } from './salesHistory';

const TEXTS = {
  trend: 'روند میانگین قیمت فروش',
  averagePrice: 'میانگین قیمت',
} as const;

/**
 * Null and the empty string both give `MISSING`. The check is on a string, so "0" counts as a
 * value and is shown as a zero percent.
 */
export const averageDiscountText = (percent: string | null) =>
  percent ? `${toPersianDigits(percent)}٪` : MISSING;

/** Between which prices the item was sold of late. */
export const priceTilesOf = ({ minPrice, maxPrice }: ItemSalesAnalytics): StatTile[] => [
  { key: 'min', label: 'کمترین قیمت (۱۰ فروش اخیر)', value: formatMoney(minPrice), unit: 'ریال' },
  { key: 'max', label: 'بیشترین قیمت (۱۰ فروش اخیر)', value: formatMoney(maxPrice), unit: 'ریال' },
];

type PriceTrendProps = { points: readonly PricePoint[]; testID: string };

export function PriceTrend({ points, testID }: PriceTrendProps) {
  const { space } = useTheme();
  const { display } = useMoneyFormat();
  // A point without a price stays in the list as null. Dropping it would leave fewer values than
  // labels and shift the later prices to wrong dates.
  const values = points.map(({ weightedAvgPrice }) => weightedAvgPrice ?? null);
  return (
    <View style={{ gap: space[2] }}>
      <AppText variant="label">{TEXTS.trend}</AppText>
      <LineChart
        testID={testID}
        height={180}
        labels={points.map(({ dateStr }) => toPersianDigits(dateStr ?? ''))}
        series={[{ id: 'price', name: TEXTS.averagePrice, values }]}
        formatValue={display}
      />
    </View>
  );
}

/**
 * The hairline above a row parts it from the row before, so the first row has none.
 */
export function SaleRow({ sale, isFirst }: { sale: ItemSale; isFirst: boolean }) {
  const { color, space } = useTheme();
  const { insertDateStr, saleType, invoiceNo, sellerUserName, discountPercent, discountPercentStr } = sale;
  // Absent facts are filtered out before joining, so no separator is left dangling: with just a
  // date and a seller the caption is "date · seller". An invoice number of 0 is falsy and is left
  // out too.
  const facts = [
    insertDateStr && toPersianDigits(insertDateStr),
    saleType,
    invoiceNo && `فاکتور ${toPersianDigits(invoiceNo)}`,
    sellerUserName,
  ].filter(Boolean);
  const qty = `${formatMoney(sale.assignmentQty)} عدد`;
  // The discount joins the quantity when `discountPercent` is neither null nor 0. Its text form is
  // then preferred, and the number is used if that text is null or empty.
  return (
    <View
      style={[
        styles.sale,
        {
          gap: space[3],
          paddingVertical: space[3],
          borderColor: color.borderSubtle,
          borderTopWidth: isFirst ? 0 : StyleSheet.hairlineWidth,
        },
      ]}
    >
      <View style={styles.buyer}>
        <AppText variant="label" numberOfLines={1}>
          {sale.buyerFullName || sale.buyerBusinessName || MISSING}
        </AppText>
        <AppText variant="caption" tone="muted" numberOfLines={2}>
          {facts.join(' · ')}
        </AppText>
      </View>
      <View style={styles.figures}>
        <AppText variant="label">{withRial(formatMoney(sale.price))}</AppText>
        <AppText variant="caption" tone="muted">
          {discountPercent
            ? `${qty} · تخفیف ${toPersianDigits(discountPercentStr || discountPercent)}٪`
            : qty}
        </AppText>
      </View>
    </View>
  );
}

/**
 * `minWidth: 0` lets the buyer's column shrink so that a long name is cut to its line, while the
 * figures keep their width up to 60% of the row.
 */
const styles = StyleSheet.create({
  sale: { flexDirection: 'row', alignItems: 'center' },
  buyer: { flex: 1, minWidth: 0 },
  figures: { flexShrink: 0, maxWidth: '60%', alignItems: 'flex-end' },
});
