/*
 * Shows the amount columns of a receipt as rows in a tinted box. The columns come from the
 * server's list, and amountColumns picks those that count as amounts, so the box follows the
 * reply. The first row stands out with the label variant, the others use body.
 */
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { withRial } from '@/design/format/texts';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { amountText, type FlatColumn } from '@/frame/tables/columns';
import type { AccountingReceipt } from './records';
import { amountColumns } from './rules';

type AmountsCardProps = { row: AccountingReceipt; columns: readonly FlatColumn[] };

export function AmountsCard({ row, columns }: AmountsCardProps) {
  const { color, radius, space } = useTheme();
  const amounts = amountColumns(columns);
  // An early null keeps a tinted, padded box without rows off the card.
  if (!amounts.length) return null;
  return (
    <View
      style={{
        gap: space[2],
        padding: space[3],
        borderRadius: radius.md,
        backgroundColor: color.accentSubtle,
      }}
    >
      {amounts.map(({ field, header }, index) => (
        <FactRow
          key={field}
          label={header}
          value={toPersianDigits(withRial(amountText(row, field)))}
          variant={index ? 'body' : 'label'}
        />
      ))}
    </View>
  );
}
