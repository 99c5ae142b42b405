/*
 * Puts the number of a receipt and a badge with its state at the two ends of one line. The number
 * is set left to right, whatever the direction of the app, and an empty one becomes the MISSING
 * mark. Without a state there is no badge.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { type Tone, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import type { AccountingReceipt } from './records';

/** The number and the state of a receipt. */
export function ReceiptHeading({ row, tone }: { row: AccountingReceipt; tone?: Tone }) {
  const { space } = useTheme();
  return (
    <View style={[styles.line, { gap: space[3] }]}>
      <AppText variant="heading4" {...DIRECTION.ltr} style={styles.number}>
        {toPersianDigits(row.receiptNoStr || MISSING)}
      </AppText>
      {!!row.receiptStateDesc && <Badge label={row.receiptStateDesc} tone={tone} />}
    </View>
  );
}

/**
 * Text doesn't shrink in a row by default; flexShrink lets a long number give way, so the badge
 * keeps its room.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  number: { flexShrink: 1 },
});
