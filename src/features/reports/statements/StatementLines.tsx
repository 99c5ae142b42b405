/*
 * Draws the lines of a financial statement as separate list rows that join into one card. The
 * heading brings the top of the frame, each row its sides and the last row the bottom, so the
 * heading must stand directly above the rows and only the final row may be marked as last. A row
 * holds either a gap or a block with the label, the amount of the first column and the amounts of
 * the other columns below it.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Money } from '@/design/format/Money';
import { MdiIcon } from '@/design/MdiIcon';
import { type TextVariant, useTheme } from '@/design/theme';
import type { FlatColumn } from '@/frame/tables/columns';
import type { StatementLine } from './records';
import { isAlertLine, isFormulaLine, isSectionLine, isSpacerLine, lineKeyOf, numericValueOf } from './rules';

const TEXTS = { title: 'ریز صورت', unit: 'مبالغ به ریال', needsReview: 'نیازمند بررسی' } as const;

/** The lines are rows of a list that look like one card: each brings its piece of the card's frame. */
function useCardPiece() {
  const { color, component, space } = useTheme();
  const radius = component.cardRadius;
  // The sides belong to every part, while top and bottom are laid over them and add the closing
  // border, corners and padding. Start and end instead of left and right let the frame mirror in a
  // right-to-left layout.
  return {
    piece: {
      paddingHorizontal: space[4],
      borderStartWidth: 1,
      borderEndWidth: 1,
      borderColor: color.borderSubtle,
      backgroundColor: color.bgSurface,
    },
    top: {
      paddingTop: space[4],
      paddingBottom: space[3],
      borderTopWidth: 1,
      borderTopStartRadius: radius,
      borderTopEndRadius: radius,
    },
    bottom: {
      paddingBottom: space[4],
      borderBottomWidth: 1,
      borderBottomStartRadius: radius,
      borderBottomEndRadius: radius,
    },
  };
}

export function LinesHeading() {
  const { piece, top } = useCardPiece();
  return (
    <View testID="financial-statements-lines" style={[piece, top]}>
      <AppText variant="heading5" accessibilityRole="header">
        {TEXTS.title}
      </AppText>
      <AppText variant="caption" tone="muted">
        {TEXTS.unit}
      </AppText>
    </View>
  );
}

type StatementLineRowProps = LineBlockProps & { isLast: boolean };

/**
 * A row can't tell its own place, so the list has to say which one is last. A spacer is wrapped in
 * the same piece, which keeps the sides of the card unbroken through the gap and lets a spacer
 * close the card too.
 */
export function StatementLineRow({ line, columns, isLast }: StatementLineRowProps) {
  const { space } = useTheme();
  const { piece, bottom } = useCardPiece();
  return (
    <View style={[piece, isLast && bottom]}>
      {isSpacerLine(line) ? (
        <View style={{ height: space[3] }} />
      ) : (
        <LineBlock line={line} columns={columns} />
      )}
    </View>
  );
}

type LineBlockProps = { line: StatementLine; columns: readonly FlatColumn[] };

/** A line with its main amount; what it is compared with stands below. */
function LineBlock({ line, columns: [mainColumn, ...otherColumns] }: LineBlockProps) {
  const { color, space } = useTheme();
  // Also names the test IDs, such as financial-statements-line-1-REV for the block and
  // 1-REV-amount for its main amount.
  const key = lineKeyOf(line);
  // A line can be both. The alert's background stands later in the style array and so wins over
  // the section's, while the border of a formula line is added to either.
  const [isAlert, isSection] = [isAlertLine(line), isSectionLine(line)];
  // Without columns there is no main one, and the line shows its label alone. Null means no
  // amount, whereas 0 is an amount and is shown.
  const amount = mainColumn ? numericValueOf(line, mainColumn.field) : null;
  // Each level of indent adds space[3] to a base of space[2], so an indent of 2 starts at space[2]
  // + 2 × space[3]. A missing or negative indent counts as 0.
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
            <View accessible accessibilityLabel={TEXTS.needsReview} style={styles.mark}>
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
        // A column with no value for this line is left out together with its header, rather than
        // leaving a header with nothing beside it.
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
 * Only amounts below 0 get the danger colour; for the others undefined leaves the choice to Money.
 */
function LineAmount(props: LineAmountProps) {
  const { color } = useTheme();
  return (
    <View style={styles.amount}>
      <Money kind="review" {...props} color={props.amount < 0 ? color.statusDangerText : undefined} />
    </View>
  );
}

/**
 * The minimum widths make the wrapping work: when less than 120 is left for a label, or 100 for a
 * caption, the amount drops to the next line, and its automatic start margin keeps it at the end
 * edge there.
 */
const styles = StyleSheet.create({
  block: { borderBottomWidth: 1 },
  // A long amount takes a line of its own.
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start' },
  label: { flex: 1, minWidth: 120, flexDirection: 'row' },
  labelText: { flex: 1 },
  mark: { marginTop: 4 },
  caption: { flex: 1, minWidth: 100 },
  amount: { maxWidth: '100%', marginStart: 'auto', alignItems: 'flex-end' },
});
