/*
 * Draws one proforma as a pressable card with the seller, number, date, item count and payable
 * amount. The seller's name, the amount and the note are worked out by the shared rules and not
 * read from the row here. A press is handed to the parent through onOpen, which decides what
 * opens.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { PressableCard } from '@/design/layout/PressableCard';
import { useTheme } from '@/design/theme';
import type { ConfirmedOrderRow } from '../records';
import { payableOf, sellerNameOf, sellerNoteOf } from './rules';

type ProformaCardProps = {
  row: ConfirmedOrderRow;
  /** The seller has sent it back. */
  returned: boolean;
  onOpen: () => void;
};

export function ProformaCard({ row, returned, onOpen }: ProformaCardProps) {
  const { color, space } = useTheme();
  // Without a poNo the number is an empty text, and not the word undefined, in the labels below.
  const number = toPersianDigits(row.poNo ?? '');
  const seller = sellerNameOf(row) ?? MISSING;
  // False on the tab under review, so a note left on the row is not shown there; on the returned
  // tab an empty or missing note also draws nothing.
  const note = returned && sellerNoteOf(row);
  return (
    <PressableCard
      testID={`proforma-${row.orderHeaderId}`}
      accessibilityRole="button"
      accessibilityLabel={`پیش فاکتور ${number} از ${seller}`}
      onPress={onOpen}
      style={{ gap: space[2] }}
    >
      <View style={[styles.line, { columnGap: space[2] }]}>
        <AppText variant="label" numberOfLines={1} style={styles.seller}>
          {seller}
        </AppText>
        <AppText variant="caption" tone="muted">
          {`شماره ${number}`}
        </AppText>
      </View>
      <View style={[styles.line, styles.figures, { columnGap: space[2] }]}>
        <AppText variant="caption" tone="muted">
          {`${formatJalaliDate(row.insertDate)} · ${toPersianDigits(row.itemCount ?? 0)} قلم`}
        </AppText>
        <FigureText variant="heading4" style={{ color: color.accentDefault }}>
          {withRial(formatMoney(payableOf(row)))}
        </FigureText>
      </View>
      {!!note && (
        <AppText variant="caption" tone="danger" numberOfLines={2}>
          {note}
        </AppText>
      )}
    </PressableCard>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  figures: { flexWrap: 'wrap' },
  seller: { flexShrink: 1 },
});
