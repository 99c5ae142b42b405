/*
 * Draws one received bill as a card that can be pressed and, in selection mode, marked. The top
 * line holds the reference, the receiving warehouse and the order date; below a border come the
 * bill number and the origin, and then the carrier if there is one. `selection` goes both to the
 * card and to its leading icon, so the two show the same state. The card keeps no state and leaves
 * the meaning of a press to its owner.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatCode } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { CardLead, CardMoment, type CardSelection, SelectableCard } from '../cards/cardParts';
import type { RequisitionHeader } from '../requisitions/records';
import { isInitialStock } from '../requisitions/rules';
import { billTextOf, originOf, receivingWarehouseOf } from './rules';

const TEXTS = {
  title: (reference: string) => `مرجع ${reference}`,
  initialStock: 'موجودی اولیه',
  bill: 'شماره بارنامه',
  origin: 'مبدا',
  // Read out for the card as a whole, so it is kept to the two numbers that tell one bill from
  // another and omits warehouse, origin and carrier.
  spoken: (bill: string, reference: string) => `بارنامه ${bill}، مرجع ${reference}`,
} as const;

type ReceiptCardProps = {
  row: RequisitionHeader;
  /**
   * Optional, so the card can also be shown where a press leads nowhere.
   */
  onPress?: () => void;
  /**
   * Left undefined outside selection mode; `PermanentReceiptTab` passes it only while several are
   * being chosen.
   */
  selection?: CardSelection;
  testID: string;
};

/** Goods that were received for the time being, and wait to be counted. */
export function ReceiptCard({ row, onPress, selection, testID }: ReceiptCardProps) {
  const { color, space } = useTheme();
  // Formatted once and used twice, in the spoken label and on the card, so what is heard matches
  // what is seen. The bill comes from `billTextOf`, as in `BillDocument`, which keeps both places
  // in step.
  const bill = formatCode(billTextOf(row));
  const reference = formatCode(row.referenceId);
  // The bill number is laid out left to right even though the text around it is Persian, so its
  // parts keep their order. The carrier line is guarded with `!!` because React Native fails on a
  // bare empty string outside a text element, which is what `&&` alone would yield for an empty
  // name. The badge appears for initial stock only.
  return (
    <SelectableCard
      testID={testID}
      accessibilityLabel={TEXTS.spoken(bill, reference)}
      selection={selection}
      onPress={onPress}
    >
      <View style={[styles.row, { gap: space[3] }]}>
        <CardLead icon="package-variant-closed-check" size={40} selection={selection} />
        <View style={[styles.fill, { gap: space[1] }]}>
          <View style={[styles.wrap, { gap: space[2] }]}>
            <AppText variant="heading5">{TEXTS.title(reference)}</AppText>
            {isInitialStock(row) && <Badge label={TEXTS.initialStock} tone="info" />}
          </View>
          <AppText numberOfLines={1}>{formatCode(receivingWarehouseOf(row))}</AppText>
        </View>
        <CardMoment at={row.orderDate} />
      </View>

      <View
        style={[
          styles.row,
          styles.facts,
          { gap: space[3], paddingTop: space[3], borderColor: color.borderSubtle },
        ]}
      >
        <View style={styles.fill}>
          <AppText variant="caption" tone="muted">
            {TEXTS.bill}
          </AppText>
          <AppText {...DIRECTION.ltr} variant="label" side="start" style={styles.figure}>
            {bill}
          </AppText>
        </View>
        <View style={styles.fill}>
          <AppText variant="caption" tone="muted">
            {TEXTS.origin}
          </AppText>
          <AppText variant="label" numberOfLines={1}>
            {formatCode(originOf(row))}
          </AppText>
        </View>
      </View>

      {!!row.transporterCompanyName && (
        <View style={[styles.row, styles.centred, { gap: space[2] }]}>
          <MdiIcon name="truck-outline" size={16} color={color.textSecondary} />
          <AppText variant="caption" style={styles.fill}>
            {row.transporterCompanyName}
          </AppText>
        </View>
      )}
    </SelectableCard>
  );
}

/**
 * `minWidth: 0` in `fill` lets a column become narrower than its text, so a long warehouse or
 * origin is cut off and does not push its neighbour aside. `wrap` lets the badge move to a second
 * line when the reference is long.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  centred: { alignItems: 'center' },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
  facts: { borderTopWidth: 1 },
  // Written left to right, but at the start of its line like all the rest.
  figure: { alignSelf: 'flex-start' },
});
