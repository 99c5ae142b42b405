/*
 * Shows the sales history of one item in a bottom sheet. The outer component is the frame;
 * `ItemHistory` names the item and the customer at once and runs the query, and `Sales` draws the
 * result as tiles, a price trend and the last sales. Until the target has a `partId`, a
 * placeholder stands where the result will be.
 */
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { type StatTile, StatTiles } from '@/design/figures/StatTiles';
import { formatMoney } from '@/design/format/money';
import { QueryView } from '@/design/lists/QueryView';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import type { ItemSalesAnalytics } from '../../../orders/items/salesHistory';
import {
  averageDiscountText,
  PriceTrend,
  priceTilesOf,
  SaleRow,
} from '../../../orders/items/salesHistoryParts';
import { useSaleKind } from '../../kinds';
import { useItemSalesHistory } from '../queries';
import type { ItemHistoryTarget } from '../records';

const TEXTS = {
  title: 'تاریخچه فروش',
  failed: 'دریافت تاریخچه فروش انجام نشد.',
  unknownCity: 'شهر مشتری نامشخص است',
  lastSales: 'آخرین فروش‌ها',
  none: 'فروشی برای این مورد ثبت نشده است.',
} as const;

/**
 * Shared by the wait for a `partId` and the wait for the query, so the sheet keeps its height when
 * one passes into the other.
 */
const LOADING_HEIGHT = 200;

type ItemHistorySheetProps = {
  /**
   * Its `partId` may still be missing when the sheet opens; the number and name are shown
   * meanwhile.
   */
  target: ItemHistoryTarget;
  /** The invoice's customer; missing for a walk-in one. */
  ownerNetworkId?: string | null;
  customerName?: string | null;
  onClose: () => void;
};

/** How an item has sold: to this customer, in the customer's city and this year. */
export function ItemHistorySheet({ target, onClose, ...customer }: ItemHistorySheetProps) {
  // `visible` is fixed, so the sheet is open for as long as it is mounted, and `onClose` has to
  // make the caller take it away. The rest, the customer's id and name, passes through to the
  // content.
  return (
    <BottomSheet visible testID="sheet-item-history" title={TEXTS.title} onClose={onClose}>
      <ItemHistory target={target} {...customer} />
    </BottomSheet>
  );
}

type ItemHistoryProps = Omit<ItemHistorySheetProps, 'onClose'>;

function ItemHistory({ target, ownerNetworkId = null, customerName }: ItemHistoryProps) {
  const { service, category } = useSaleKind();
  const { space } = useTheme();
  const { partId, partNumber, productName } = target;
  // The category is sent for services alone and is null for goods. The hook stands above the check
  // of `partId` because hooks can't be called conditionally.
  const history = useItemSalesHistory({ partId, ownerNetworkId, category: service ? category : null });
  return (
    <>
      <View style={{ gap: space[1] }}>
        <AppText variant="label">{toPersianDigits(partNumber ?? '')}</AppText>
        <AppText>{productName}</AppText>
        {!!customerName && (
          <AppText variant="caption" tone="muted">
            {`مشتری: ${customerName}`}
          </AppText>
        )}
      </View>
      {partId ? (
        <QueryView
          query={history}
          failed={TEXTS.failed}
          skeletons={[LOADING_HEIGHT]}
          testID="item-history-error"
        >
          {(sales) => <Sales sales={sales} />}
        </QueryView>
      ) : (
        <Skeleton height={LOADING_HEIGHT} />
      )}
    </>
  );
}

/**
 * The order here is the order on screen: three quantities, three average discounts in the same
 * sequence of customer, city and year, then the price tiles. An empty city name is replaced as
 * well as a missing one.
 */
const tilesOf = (sales: ItemSalesAnalytics): StatTile[] => [
  {
    key: 'customer',
    label: 'تعداد فروش به این مشتری',
    value: formatMoney(sales.customerAssignmentQty),
    tone: 'info',
  },
  {
    key: 'city',
    label: `تعداد فروش در ${sales.customerCity || TEXTS.unknownCity}`,
    value: formatMoney(sales.cityAssignmentQty),
    tone: 'info',
  },
  { key: 'year', label: 'تعداد فروش امسال', value: formatMoney(sales.yearAssignmentQty), tone: 'info' },
  {
    key: 'customerDiscount',
    label: 'میانگین تخفیف این مشتری',
    value: averageDiscountText(sales.customerAvgDiscountPercentStr),
    tone: 'warning',
  },
  {
    key: 'cityDiscount',
    label: 'میانگین تخفیف شهر',
    value: averageDiscountText(sales.cityAvgDiscountPercentStr),
    tone: 'warning',
  },
  {
    key: 'yearDiscount',
    label: 'میانگین تخفیف امسال',
    value: averageDiscountText(sales.yearAvgDiscountPercentStr),
    tone: 'warning',
  },
  ...priceTilesOf(sales),
];

function Sales({ sales }: { sales: ItemSalesAnalytics }) {
  const { lastSales, priceTrend } = sales;
  // A trend needs two points to have a direction, so a single price draws no chart. The index is
  // part of each key because one order may hold the item twice: two sales of order 7 become `7-0`
  // and `7-1`, where the id alone would clash.
  return (
    <>
      <StatTiles tiles={tilesOf(sales)} />
      {priceTrend.length > 1 && <PriceTrend testID="chart-item-price-trend" points={priceTrend} />}
      {lastSales.length ? (
        <View>
          <AppText variant="label">{TEXTS.lastSales}</AppText>
          {lastSales.map((sale, index) => (
            <SaleRow key={`${sale.orderHeaderId}-${index}`} sale={sale} isFirst={index === 0} />
          ))}
        </View>
      ) : (
        <EmptyState testID="item-history-empty" title={TEXTS.none} />
      )}
    </>
  );
}
