/*
 * Draws one period of the report as a collapsible card. A closed card shows the net amount; an
 * open one shows receivable, payable and net, then the two running balances under a divider. Row
 * labels come from the reply's columns through fieldLabelOf, except the payable label, which the
 * caller has already chosen. Every amount passes through Money as a Rial figure, and a single net
 * colour serves both the folded and the open view.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { Money } from '@/design/format/Money';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { useTheme } from '@/design/theme';
import type { ColumnMeta } from '@/frame/tables/columns';
import type { CashFlowBucket } from './records';
import { fieldLabelOf, netToneOf } from './rules';

const TEXTS = {
  past: 'انباشته سررسیدهای گذشته',
  beyond: 'سررسید دورتر از بازه انتخابی',
  // With the label «بدهی (تعهد)» and a count of 2 this gives «بدهی (تعهد) (۲ قلم)».
  counted: (label: string, count: number) => `${label} (${toPersianDigits(count)} قلم)`,
  rial: 'ریال',
} as const;

type CashFlowBucketCardProps = {
  row: CashFlowBucket;
  columns: readonly ColumnMeta[];
  /**
   * Chosen once for the whole report, so every card and the chart name payables alike.
   */
  payableLabel: string;
};

export function CashFlowBucketCard({ row, columns, payableLabel }: CashFlowBucketCardProps) {
  const { color } = useTheme();
  const testID = `cash-flow-bucket-${row.bucketKey}`;
  // The map must have an entry for each result of netToneOf: a net of 0 keeps the plain text
  // colour, -5 takes the danger colour and 5 the success colour.
  const netColor = {
    neutral: color.textPrimary,
    danger: color.statusDangerText,
    success: color.statusSuccessText,
  }[netToneOf(row.netAmount)];
  const labelOf = (field: string) => fieldLabelOf(columns, field);
  // The past is tested before the beyond, so a row with both flags gets the past subtitle. A row
  // with neither gets none. Only past rows start open.
  return (
    <CollapsibleCard
      testID={testID}
      title={row.bucketLabel}
      subtitle={row.isPast ? TEXTS.past : row.isBeyondWindow ? TEXTS.beyond : undefined}
      defaultExpanded={row.isPast}
      summary={
        <View style={styles.folded}>
          <Money
            kind="review"
            testID={`${testID}-net-folded`}
            amount={row.netAmount}
            unit={TEXTS.rial}
            variant="label"
            color={netColor}
          />
        </View>
      }
    >
      <AmountLine
        testID={`${testID}-receivable`}
        label={labelOf('receivableAmountStr')}
        count={row.receivableCount}
        amount={row.receivableAmount}
      />
      <AmountLine
        testID={`${testID}-payable`}
        label={payableLabel}
        count={row.payableCount}
        amount={row.payableAmount}
      />
      <AmountLine
        testID={`${testID}-net`}
        label={labelOf('netAmountStr')}
        amount={row.netAmount}
        boldColor={netColor}
      />
      <View style={[styles.divider, { backgroundColor: color.borderSubtle }]} />
      <AmountLine
        testID={`${testID}-cumulative`}
        label={labelOf('cumulativeWithPastStr')}
        amount={row.cumulativeWithPast}
      />
      <AmountLine
        testID={`${testID}-cumulative-future`}
        label={labelOf('cumulativeFutureOnlyStr')}
        amount={row.cumulativeFutureOnly}
      />
    </CollapsibleCard>
  );
}

type AmountLineProps = {
  label: string;
  /** How many items the amount comes from. */
  count?: number | null;
  amount: number;
  /** Makes the line bold, and gives the colour of its amount. */
  boldColor?: string;
  testID: string;
};

/**
 * One label with its amount. The divider and colours of the card stay outside, so the line depends
 * only on its props.
 */
function AmountLine({ label, count, amount, boldColor, testID }: AmountLineProps) {
  const { space } = useTheme();
  // The presence of a colour decides the weight too, for the label as well as the amount.
  const variant = boldColor ? 'label' : 'body';
  // The type test, unlike a truthiness test, still prints a count of 0; null and undefined leave
  // the bare label.
  return (
    <View style={[styles.line, { columnGap: space[3] }]}>
      <AppText variant={variant} tone="secondary" style={styles.label}>
        {typeof count === 'number' ? TEXTS.counted(label, count) : label}
      </AppText>
      <View style={styles.amount}>
        <Money
          kind="review"
          testID={testID}
          amount={amount}
          unit={TEXTS.rial}
          variant={variant}
          color={boldColor}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  // Leaves a month its whole name beside a long amount.
  folded: { maxWidth: 156 },
  divider: { height: 1 },
  // An amount that finds no room beside its label goes below it.
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  label: { flexShrink: 1 },
  amount: { marginStart: 'auto', maxWidth: '100%' },
});
