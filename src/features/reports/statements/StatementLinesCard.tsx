/*
 * Draws a financial statement as a single card. The columns of the result are first narrowed to
 * the amount columns; then the lines are walked in their given order, a spacer becoming a bare gap
 * and any other line a LineBlock. A block sets the first column's amount beside the label and
 * stacks the remaining columns beneath it, with LineAmount drawing the figures. The lines are
 * rendered together, without a virtualized list, and what a line counts as is decided by the
 * predicates in rules.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Money } from '@/design/format/Money';
import { Card } from '@/design/layout/Card';
import { MdiIcon } from '@/design/MdiIcon';
import { type TextVariant, useTheme } from '@/design/theme';
import type { FlatColumn } from '@/frame/tables/columns';
import type { FinancialStatement, StatementLine } from './records';
import {
  amountColumnsOf,
  isAlertLine,
  isFormulaLine,
  isSectionLine,
  isSpacerLine,
  lineKeyOf,
  numericValueOf,
} from './rules';

const NEEDS_REVIEW = 'نیازمند بررسی';

type StatementLinesCardProps = { result: FinancialStatement; title: string; subtitle: string };

/**
 * The columns are worked out once here and handed to the blocks, so the lines agree on which
 * column is the main one.
 */
export function StatementLinesCard({ result, title, subtitle }: StatementLinesCardProps) {
  const { space } = useTheme();
  const columns = amountColumnsOf(result.columns);
  return (
    <Card testID="financial-statements-lines" title={title} subtitle={subtitle}>
      <View>
        {result.lines.map((line) =>
          isSpacerLine(line) ? (
            <View key={lineKeyOf(line)} style={{ height: space[3] }} />
          ) : (
            <LineBlock key={lineKeyOf(line)} line={line} columns={columns} />
          ),
        )}
      </View>
    </Card>
  );
}

type LineBlockProps = { line: StatementLine; columns: readonly FlatColumn[] };

/** A line with its main amount; what it is compared with stands below. */
function LineBlock({ line, columns: [mainColumn, ...otherColumns] }: LineBlockProps) {
  const { color, space } = useTheme();
  // Row number and code together, so a repeated code still gives distinct keys and test ids as
  // long as the row numbers differ.
  const key = lineKeyOf(line);
  // A line can be both. The alert background comes later in the style array, so it wins over the
  // section background. Being a section makes the label heavier but not the amount, which follows
  // isBold alone.
  const [isAlert, isSection] = [isAlertLine(line), isSectionLine(line)];
  // Without amount columns mainColumn is undefined and no amount is drawn. Zero is a real amount
  // and is shown, hence the later check against null and not for truthiness.
  const amount = mainColumn ? numericValueOf(line, mainColumn.field) : null;
  // An indent of 2 starts at space[2] + 2 × space[3]; a negative or absent indent starts at
  // space[2], like indent 0.
  return (
    <View
      testID={`financial-statements-line-${key}`}
      style={[
        styles.block,
        {
          gap: space[1],
          paddingVertical: space[2],
          paddingStart: space[2] + space[3] * Math.max(0, line.indent ?? 0),
          paddingEnd: space[2],
          borderColor: color.borderSubtle,
        },
        isSection && { backgroundColor: color.bgSurfaceSunken },
        isAlert && { backgroundColor: color.statusDangerBg },
        isFormulaLine(line) && { borderTopWidth: 2, borderTopColor: color.borderStrong },
      ]}
    >
      <View style={[styles.row, { columnGap: space[3] }]}>
        <View style={[styles.label, { gap: space[1] }]}>
          {isAlert && (
            <View accessible accessibilityLabel={NEEDS_REVIEW} style={styles.mark}>
              <MdiIcon name="alert-outline" size={16} color={color.statusDangerText} />
            </View>
          )}
          <AppText
            variant={line.isBold || isSection ? 'label' : 'body'}
            tone={isAlert ? 'danger' : 'primary'}
            style={styles.labelText}
          >
            {line.label}
          </AppText>
        </View>
        {amount !== null && (
          <LineAmount testID={`${key}-amount`} amount={amount} variant={line.isBold ? 'label' : 'body'} />
        )}
      </View>
      {otherColumns.map(({ field, header }) => {
        // A column in which this line has no number is left out together with its caption, so no
        // caption stands without a figure.
        const value = numericValueOf(line, field);
        return (
          value !== null && (
            <View key={field} style={[styles.row, { columnGap: space[3] }]}>
              <AppText variant="caption" tone="muted" style={styles.caption}>
                {header}
              </AppText>
              <LineAmount testID={`${key}-${field}`} amount={value} variant="caption" />
            </View>
          )
        );
      })}
    </View>
  );
}

type LineAmountProps = { amount: number; variant: TextVariant; testID: string };

/**
 * The colour is set after the spread and only for amounts below zero; zero and positive amounts
 * pass undefined.
 */
function LineAmount(props: LineAmountProps) {
  const { color } = useTheme();
  return (
    <View style={styles.amount}>
      <Money kind="review" {...props} color={props.amount < 0 ? color.statusDangerText : undefined} />
    </View>
  );
}

const styles = StyleSheet.create({
  block: { borderBottomWidth: 1 },
  // A long amount takes a line of its own.
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start' },
  label: { flexGrow: 1, flexShrink: 1, flexBasis: 120, flexDirection: 'row' },
  labelText: { flex: 1 },
  mark: { marginTop: 4 },
  caption: { flexGrow: 1, flexShrink: 1, flexBasis: 100 },
  amount: { maxWidth: '100%', marginStart: 'auto', alignItems: 'flex-end' },
});
