/*
 * Shows how an item has sold: tiles for the year, a price trend and the latest sales. The card
 * loads the analytics by kind and id and passes them to an inner part once there is at least one
 * sale. Tile values, trend and rows come from helpers shared with the order items.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { type StatTile, StatTiles } from '@/design/figures/StatTiles';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import type { ItemSalesAnalytics } from '../../orders/items/salesHistory';
import { averageDiscountText, PriceTrend, priceTilesOf, SaleRow } from '../../orders/items/salesHistoryParts';
import { useItemSales } from '../queries';
import type { ProductKind } from '../records';

const TEXTS = {
  title: 'تاریخچه فروش',
  subtitle: 'فروش به همه مشتریان',
  failed: 'دریافت تاریخچه فروش با خطا مواجه شد.',
  empty: 'فروشی برای این مورد ثبت نشده است.',
  lastSales: 'آخرین فروش‌ها',
} as const;

export function SalesHistoryCard({ id, kind }: { id: string; kind: ProductKind }) {
  // Loading and failure stay inside the card, so a failed history leaves the rest of the screen
  // usable.
  const query = useItemSales(kind, id);
  // The list of latest sales alone decides on the empty text: with no rows in it, neither the
  // tiles nor the trend are drawn, whatever the yearly figures hold.
  return (
    <Card testID="card-sales" title={TEXTS.title} subtitle={TEXTS.subtitle}>
      <QueryView query={query} failed={TEXTS.failed} skeletons={[160]}>
        {(sales) =>
          sales.lastSales.length ? <Sales sales={sales} /> : <AppText tone="muted">{TEXTS.empty}</AppText>
        }
      </QueryView>
    </Card>
  );
}

/**
 * The two yearly tiles come first and the shared price tiles follow; the order of the array is the
 * order handed to the tiles component.
 */
const tilesOf = (sales: ItemSalesAnalytics): StatTile[] => [
  { key: 'qty', label: 'تعداد فروش امسال', value: formatMoney(sales.yearAssignmentQty), tone: 'info' },
  {
    key: 'discount',
    label: 'میانگین تخفیف امسال',
    value: averageDiscountText(sales.yearAvgDiscountPercentStr),
    tone: 'warning',
  },
  ...priceTilesOf(sales),
];

function Sales({ sales }: { sales: ItemSalesAnalytics }) {
  const { lastSales, priceTrend } = sales;
  // A trend needs two points to show a change, so with one point or none the chart is left out.
  // Row keys join the order id with the position, because one order may appear in several rows:
  // order 7 at places 0 and 1 gives "7-0" and "7-1". Each row is read out as one sentence of date,
  // buyer, quantity and price, without the parts that are missing.
  return (
    <>
      <StatTiles tiles={tilesOf(sales)} />
      {priceTrend.length > 1 && <PriceTrend testID="chart-price-trend" points={priceTrend} />}
      <View>
        <AppText variant="label">{TEXTS.lastSales}</AppText>
        {lastSales.map((sale, index) => (
          <View
            key={`${sale.orderHeaderId}-${index}`}
            accessible
            accessibilityLabel={[
              sale.insertDateStr,
              sale.buyerBusinessName,
              `${formatMoney(sale.assignmentQty)} عدد`,
              withRial(formatMoney(sale.price)),
            ]
              .filter(Boolean)
              .join('، ')}
          >
            {/* Who sold it is of interest in an invoice only. */}
            <SaleRow sale={{ ...sale, sellerUserName: null }} isFirst={index === 0} />
          </View>
        ))}
      </View>
    </>
  );
}
