/*
 * Lists the bills that wait for a temporary receipt, one tile per combination of sender, city and
 * warehouse. `BillSummaries` runs the query and lets the list show its loading, failure and empty
 * states under a fixed heading. Each tile is built from `Fact` lines, which disappear when their
 * value is missing. The tiles cannot be pressed.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Badge } from '@/design/layout/Badge';
import { CardList } from '@/design/lists/CardList';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { Panel } from '../cards/Panel';
import { useBolSummary } from '../requisitions/queries';
import type { BolSummaryRow } from '../requisitions/records';

const TEXTS = {
  heading: 'بارنامه‌های در انتظار رسید موقت',
  sent: (count: number) => `${toPersianDigits(count)} بارنامه ارسالی`,
  failed: 'دریافت بارنامه‌های در انتظار با خطا مواجه شد.',
  none: 'بارنامه‌ای برای رسید موقت وجود ندارد.',
} as const;

/**
 * Two placeholders, each 96 high, stand in for the tiles during loading.
 */
const SKELETONS = [96, 96] as const;
/**
 * One shared array, so renders without data hand the list the same reference and not a new one
 * each time.
 */
const NO_ROWS: BolSummaryRow[] = [];

/**
 * The key is made of the three fields that set one tile apart from another, so it holds as long as
 * no two rows share all three. A missing field leaves an empty place: sender A and warehouse W
 * without a city give `A||W`.
 */
const keyOf = ({ sellerName, warehouseCity, warehouseName }: BolSummaryRow) =>
  [sellerName, warehouseCity, warehouseName].join('|');

/** What is on its way here, summed up by its senders. */
export function BillSummaries() {
  const { space } = useTheme();
  const query = useBolSummary();
  // After a failed refetch the earlier rows are dropped too, so the failure is not hidden behind
  // old numbers.
  const rows = query.isError ? NO_ROWS : (query.data ?? NO_ROWS);
  return (
    <View style={styles.list}>
      <CardList
        testID="receipt-summary"
        rows={rows}
        keyOf={keyOf}
        question=""
        query={query}
        ListHeaderComponent={
          <AppText variant="heading5" style={{ paddingBottom: space[3] }}>
            {TEXTS.heading}
          </AppText>
        }
        listState={{ failed: TEXTS.failed, skeletons: SKELETONS }}
        empty={<EmptyState testID="receipt-summary-empty" title={TEXTS.none} />}
        renderCard={(row) => <SummaryTile card={row} />}
      />
    </View>
  );
}

/**
 * A missing count is shown as 0, so the badge is there even when the sender's name is not.
 */
function SummaryTile({ card }: { card: BolSummaryRow }) {
  const { space } = useTheme();
  return (
    <Panel style={{ gap: space[2] }}>
      <View style={[styles.row, styles.apart, { gap: space[2] }]}>
        <Fact icon="account-outline" text={card.sellerName} />
        <Badge label={TEXTS.sent(card.requisitionCount ?? 0)} tone="info" />
      </View>
      <Fact icon="map-marker-outline" text={card.warehouseCity} />
      <Fact icon="warehouse" text={card.warehouseName} />
    </Panel>
  );
}

/**
 * The theme hook runs before the early return, because React needs the same hooks in the same
 * order on every render. An empty text counts as missing, so no icon is left standing alone.
 */
function Fact({ icon, text }: { icon: MdiName; text: string | null | undefined }) {
  const { color, space } = useTheme();
  if (!text) return null;
  return (
    <View style={[styles.row, styles.fact, { gap: space[2] }]}>
      <MdiIcon name={icon} size={16} color={color.textSecondary} />
      <AppText numberOfLines={1} style={styles.fact}>
        {text}
      </AppText>
    </View>
  );
}

/**
 * `fact` is used on both the line and its text: both have to shrink for a long sender name to be
 * cut off and leave room for the badge beside it.
 */
const styles = StyleSheet.create({
  list: { flex: 1, minHeight: 0 },
  row: { flexDirection: 'row', alignItems: 'center' },
  apart: { justifyContent: 'space-between' },
  fact: { flexShrink: 1 },
});
