/*
 * Shows one order as a pressable card: number and state, the other party, date and invoice number,
 * net amount and a row of badges. The card reads everything from its row and hands the same row
 * back on press. `badgesOf` decides which badges apply, with the day count and the colours taken
 * from `orderState`.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { spokenLabel } from '@/design/figures/spoken';
import { formatJalaliDate } from '@/design/format/dates';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { type Tone, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { daysInStateView, originTone, stateTone } from '../orderState';
import { type OrderKind, type OrderStateRow, PARTY_LABEL } from '../records';
import { momentText, textOrMissing } from '../texts';

const TEXTS = {
  request: 'درخواست',
  rial: 'ریال',
  inState: (days: string) => `در این وضعیت: ${days}`,
  rejected: 'برگشتی',
} as const;

/**
 * `kind` affects just the spoken name of the other party; the row has the same shape for sales and
 * purchases.
 */
type OrderCardProps = { row: OrderStateRow; kind: OrderKind; onPress: (row: OrderStateRow) => void };

// Remembered, as a further page must not draw the rows before it again.
export const OrderCard = memo(function OrderCard({ row, kind, onPress }: OrderCardProps) {
  const { space } = useTheme();
  const { orderHeaderId, poNoStr, invoiceNoStr, orderState, orderStateStr, insertDate, netAmount } = row;
  // `sellerBusinessName` holds the other party for both kinds, so on a sale it is the customer.
  // `PARTY_LABEL` gives the matching word for the spoken label.
  const party = textOrMissing(row.sellerBusinessName);
  const badges = badgesOf(row);
  // The card is read out as one sentence instead of piece by piece. Without a number, `trim`
  // removes the space left after the word for request. The order and invoice numbers are set left
  // to right, so that codes such as "SO-1" keep their order within Persian text. `!!` turns an
  // empty string into false, since bare text must not stand directly in a `View`.
  return (
    <PressableCard
      testID={`order-${orderHeaderId}`}
      accessibilityRole="button"
      accessibilityLabel={spokenLabel(
        `${TEXTS.request} ${poNoStr ?? ''}`.trim(),
        orderStateStr,
        `${PARTY_LABEL[kind]} ${party}`,
        withRial(formatMoney(netAmount)),
        formatJalaliDate(insertDate),
      )}
      onPress={() => onPress(row)}
      style={{ gap: space[2] }}
    >
      <View style={[styles.spread, { gap: space[2] }]}>
        <AppText {...DIRECTION.ltr} variant="label">
          {textOrMissing(poNoStr)}
        </AppText>
        {!!orderStateStr && <Badge label={orderStateStr} tone={stateTone(orderState)} />}
      </View>
      <AppText numberOfLines={1}>{party}</AppText>
      <View style={[styles.spread, { gap: space[2] }]}>
        <View style={styles.start}>
          <AppText variant="caption" tone="muted">
            {momentText(insertDate)}
          </AppText>
          {!!invoiceNoStr && (
            <AppText {...DIRECTION.ltr} variant="caption" tone="muted">
              {invoiceNoStr}
            </AppText>
          )}
        </View>
        <View style={[styles.amount, { gap: space[1] }]}>
          <FigureText variant="heading4">{formatMoney(netAmount)}</FigureText>
          <AppText variant="caption" tone="muted">
            {TEXTS.rial}
          </AppText>
        </View>
      </View>
      {badges.length > 0 && (
        <View style={[styles.badges, { gap: space[2] }]}>
          {badges.map((badge) => (
            <Badge key={badge.label} {...badge} />
          ))}
        </View>
      )}
    </PressableCard>
  );
});

/**
 * Gives the badges in their order on the card: days in the state, rejected, origin. The label
 * serves as the React key, so the labels on one card must differ. A direct origin gets no badge,
 * nor does an origin without a description.
 */
function badgesOf(row: OrderStateRow): { label: string; tone: Tone }[] {
  const { isRejected, orderOriginType: origin, orderOriginTypeDesc: originLabel } = row;
  // Can be empty, in which case the card has no badge for the days; otherwise it brings both the
  // text and the tone.
  const days = daysInStateView(row);
  return [
    ...(days ? [{ label: TEXTS.inState(days.text), tone: days.tone }] : []),
    ...(isRejected ? [{ label: TEXTS.rejected, tone: 'danger' } as const] : []),
    ...(origin && origin !== 'Direct' && originLabel
      ? [{ label: originLabel, tone: originTone(origin) }]
      : []),
  ];
}

/**
 * `spread` and `badges` wrap, so long state names or large amounts move to a further line instead
 * of running off the card.
 */
const styles = StyleSheet.create({
  spread: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between' },
  start: { alignItems: 'flex-start' },
  amount: { flexShrink: 1, flexDirection: 'row', alignItems: 'baseline' },
  badges: { flexDirection: 'row', flexWrap: 'wrap' },
});
