/*
 * Draws one pending sale as a pressable card: state, campaign and customer on one side, number,
 * date and marks on the other, then three figures and a box of details. `PendingInvoiceCard` turns
 * the optional fields of the row into text first, so that the layout below works with strings;
 * `CardFigure` lays out one figure, and `Details` picks the fields that hold text. Nothing is
 * fetched or kept here: the row comes in from the caller, and a press goes back out through
 * `onPress`.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatJalaliDateTime } from '@/design/format/dates';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney, MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { ConfirmedOrderRow } from '../records';

/**
 * `state` is the same on each card: the badge does not read the state fields of the row.
 */
const TEXTS = {
  state: 'پیش فاکتور',
  rejected: 'رد شده',
  returned: 'برگشتی',
  pieces: 'تعداد اقلام',
  amount: 'مبلغ (ریال)',
} as const;

/**
 * Pairs of label and field, in the order in which they are drawn. `as const` keeps the field names
 * literal, so `row[field]` is known to be text and `Details` can trim it. A numeric field such as
 * `itemCount` would pass the check here but not compile there.
 */
const DETAILS = [
  ['استان', 'prev'],
  ['شهر', 'warehouseCity'],
  ['نوع فروش', 'saleTypeDesc'],
  ['کاربر ایجادکننده', 'insertUserBusinessName'],
] as const satisfies [string, keyof ConfirmedOrderRow][];

/**
 * `noun` names the kind of sale; it goes into the spoken label and into the label of the line
 * count.
 */
type PendingInvoiceCardProps = { row: ConfirmedOrderRow; noun: string; onPress: () => void };

export function PendingInvoiceCard({ row, noun, onPress }: PendingInvoiceCardProps) {
  const { color, space } = useTheme();
  // A missing number leaves an empty text, while 5201 becomes ۵۲۰۱, on the card as in its spoken
  // label.
  const number = toPersianDigits(row.poNo ?? '');
  // `||` and not `??`: an empty name is replaced as well as a missing one.
  const customer = row.ownerBusinessName || MISSING;
  // A title of blanks trims to an empty text, which draws no badge.
  const campaign = row.salesCampaignTitle?.trim();
  const { date, time } = formatJalaliDateTime(row.insertDate);
  // Flags that are false, null or missing drop out. A sale with both flags gets two marks, the
  // rejection first; the two texts differ, so each can be its own key.
  const marks = [row.isRejected && TEXTS.rejected, row.hasReturn && TEXTS.returned].filter((mark) => !!mark);
  return (
    <PressableCard
      testID={`sale-${row.orderHeaderId}`}
      accessibilityRole="button"
      accessibilityLabel={`فروش ${noun} ${number} برای ${customer}`}
      onPress={onPress}
      style={{ gap: space[3] }}
    >
      <View style={[styles.row, { gap: space[3] }]}>
        <View style={[styles.customer, { gap: space[1] }]}>
          <Badge label={TEXTS.state} />
          {!!campaign && (
            <View accessible accessibilityLabel={`طرح فروش ${campaign}`}>
              <Badge tone="success" label={campaign} />
            </View>
          )}
          <AppText variant="label" numberOfLines={1}>
            {customer}
          </AppText>
        </View>
        <View style={[styles.order, { gap: space[1] }]}>
          <AppText variant="label">{number}</AppText>
          <AppText variant="caption" tone="muted">
            {[date, time].filter(Boolean).join('  ')}
          </AppText>
          {marks.map((mark) => (
            <AppText key={mark} variant="caption" tone="danger">
              {mark}
            </AppText>
          ))}
        </View>
      </View>
      <View style={{ height: 1, backgroundColor: color.borderSubtle }} />
      <View style={[styles.row, styles.figures, { gap: space[2] }]}>
        <CardFigure
          icon="format-list-bulleted"
          label={`تعداد ردیف ${noun}`}
          value={toPersianDigits(row.itemCount ?? 0)}
        />
        <CardFigure
          icon="package-variant-closed"
          label={TEXTS.pieces}
          value={toPersianDigits(row.totalItems ?? 0)}
        />
        <CardFigure
          icon="cash-multiple"
          label={TEXTS.amount}
          value={formatMoney(row.totalNetAssignmentPayableAmt ?? 0)}
          strong
        />
      </View>
      <Details row={row} />
    </PressableCard>
  );
}

type CardFigureProps = { icon: MdiName; label: string; value: string; strong?: boolean };

/**
 * The strong figure takes 1.5 shares of the width against 1 for each of the others: of 350 points
 * left after the gaps, the amount gets 150 and the two counts 100 each.
 */
function CardFigure({ icon, label, value, strong = false }: CardFigureProps) {
  const { color, space } = useTheme();
  return (
    <View style={[strong ? styles.amount : styles.figure, { gap: space[1] }]}>
      <View style={[styles.label, { gap: space[1] }]}>
        <MdiIcon name={icon} size={14} color={color.textMuted} />
        <AppText variant="caption" tone="muted" style={styles.text}>
          {label}
        </AppText>
      </View>
      <FigureText
        variant={strong ? 'heading4' : 'label'}
        style={strong ? { color: color.accentDefault } : undefined}
      >
        {value}
      </FigureText>
    </View>
  );
}

/**
 * Two details stand in a line, so three of them fill one line and half of the next.
 */
function Details({ row }: { row: ConfirmedOrderRow }) {
  const { color, radius, space } = useTheme();
  // Trimming only decides whether a field is shown; the text itself is drawn with its blanks.
  const details = DETAILS.filter(([, field]) => row[field]?.trim());
  // Without this a sale with no details would still show an empty, padded box.
  if (!details.length) return null;
  return (
    <View
      style={[
        styles.details,
        {
          rowGap: space[2],
          padding: space[3],
          borderRadius: radius.md,
          backgroundColor: color.bgSurfaceSunken,
        },
      ]}
    >
      {details.map(([label, field]) => (
        <View key={field} style={[styles.detail, { paddingEnd: space[2] }]}>
          <AppText variant="caption" tone="muted">
            {label}
          </AppText>
          <AppText variant="caption">{toPersianDigits(row[field] ?? '')}</AppText>
        </View>
      ))}
    </View>
  );
}

/**
 * Details are exactly half as wide as their box, so the space between them is padding within each
 * one. A column gap would make two halves wider than the box and wrap them into a single column.
 * `minWidth: 0` lets the flexible parts shrink below the width of their text.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  // A label of two lines keeps the figures in one row.
  figures: { alignItems: 'flex-end' },
  customer: { flex: 1, minWidth: 0 },
  order: { alignItems: 'flex-end' },
  figure: { flex: 1, minWidth: 0 },
  amount: { flex: 1.5, minWidth: 0 },
  label: { flexDirection: 'row', alignItems: 'center' },
  text: { flexShrink: 1 },
  details: { flexDirection: 'row', flexWrap: 'wrap' },
  detail: { width: '50%' },
});
