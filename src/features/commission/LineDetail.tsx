/*
 * Explains one commission line from top to bottom: plan, pool share, member sales, error, note,
 * metrics, calculation steps and adjustments, and for a locked line the sums. Apart from the sums,
 * each block is left out when the line has nothing for it. The component only formats: amounts
 * come from the line, while titles and units of metrics come from the lookup passed in. It relies
 * on lines having gone through normalizeLine, as it reads the length of the lists without a null
 * check.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { formatCode, formatMoney } from '@/design/format/money';
import { withoutDiacritics } from '@/design/format/texts';
import { Badge } from '@/design/layout/Badge';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { FullAmount } from './FullAmount';
import { formatMetric, formatStepResult, type MetricLookup } from './metrics';
import { type CommissionLine, type CommissionStep, MANAGER_ADJUSTMENT } from './records';
import { memberSalesText, poolShareText, stepExpression } from './rules';

const TEXTS = {
  metrics: 'سنجه‌ها',
  steps: 'مراحل محاسبه',
  adjustments: 'تعدیل‌ها',
  commission: 'پورسانت',
  adjustmentTotal: 'جمع تعدیل',
  payable: 'قابل پرداخت',
} as const;

/**
 * locked adds the closing sums. testID also serves as the stem of the payable amount's own id,
 * "<testID>-payable".
 */
type LineDetailProps = { line: CommissionLine; locked: boolean; metrics: MetricLookup; testID: string };

/** How the amount of a line came about. */
export function LineDetail({ line, locked, metrics, testID }: LineDetailProps) {
  const { color, space } = useTheme();
  const { commissionPlanTitle, commissionPlanVersion, error, note, steps, adjustments } = line;
  // Turns the map of metric code to value into pairs, which can be counted and drawn in order. An
  // absent map has become {} in normalizeLine; Object.entries would throw on null.
  const variables = Object.entries(line.variables);
  // Both texts may be empty. They are tested with !! below because React Native takes no bare
  // string inside a View, and an empty one would otherwise be left as a child.
  const poolShare = poolShareText(line);
  const memberSales = memberSalesText(line, false);
  // The loose comparison catches null and undefined but lets version 0 through. The leading space
  // belongs to the text, since it is joined straight to the plan title.
  const version = commissionPlanVersion == null ? '' : ` نسخه ${formatCode(commissionPlanVersion)}`;
  // A rule above a block, used for the whole detail and again for the sums. The outer View
  // overrides the gap with a wider one, so the order in its style array counts.
  const separated = {
    gap: space[2],
    paddingTop: space[3],
    borderTopWidth: 1,
    borderColor: color.borderSubtle,
  };
  // Steps have no id of their own and are keyed by position, while adjustments use their id. A
  // missing adjustmentTotal counts as 0 in both the figure and its tone, so it reads as zero and
  // is not coloured; -500 would be drawn in the danger tone.
  return (
    <View testID={testID} style={[separated, { gap: space[3] }]}>
      {!!commissionPlanTitle && (
        <AppText variant="caption" tone="muted">
          {`طرح ${commissionPlanTitle}${version}`}
        </AppText>
      )}
      {!!poolShare && (
        <AppText variant="caption" tone="secondary">
          {poolShare}
        </AppText>
      )}
      {!!memberSales && (
        <AppText variant="caption" tone="muted">
          {memberSales}
        </AppText>
      )}
      {!!error && (
        <AppText variant="caption" tone="danger" accessibilityRole="alert">
          {withoutDiacritics(error)}
        </AppText>
      )}
      {!!note && (
        <AppText variant="caption" tone="muted">
          {withoutDiacritics(note)}
        </AppText>
      )}
      {variables.length > 0 && (
        <View accessibilityLabel={TEXTS.metrics} style={[styles.metrics, { rowGap: space[3] }]}>
          {variables.map(([code, value]) => (
            <View key={code} style={[styles.metric, { paddingEnd: space[2] }]}>
              <AppText variant="caption" tone="muted" numberOfLines={2}>
                {metrics.titleOf(code)}
              </AppText>
              <FigureText>{formatMetric(code, value, metrics.unitOf(code))}</FigureText>
            </View>
          ))}
        </View>
      )}
      {steps.length > 0 && (
        <View accessibilityLabel={TEXTS.steps} style={{ gap: space[1] }}>
          <AppText variant="caption" tone="muted">
            {TEXTS.steps}
          </AppText>
          {steps.map((step, index) => (
            <AppText key={index} variant="caption" style={styles.digits}>
              {stepText(step, index)}
            </AppText>
          ))}
        </View>
      )}
      {adjustments.length > 0 && (
        <View accessibilityLabel={TEXTS.adjustments} style={{ gap: space[2] }}>
          {adjustments.map(({ commissionAdjustmentId, source, sourceTitle, reason, amount }) => (
            <View key={commissionAdjustmentId} style={[styles.adjustment, { gap: space[2] }]}>
              <Badge label={sourceTitle} tone={source === MANAGER_ADJUSTMENT ? 'info' : 'neutral'} />
              <AppText variant="caption" style={styles.reason}>
                {withoutDiacritics(reason ?? '')}
              </AppText>
              <SignedAmount amount={amount} />
            </View>
          ))}
        </View>
      )}
      {locked && (
        <View style={separated}>
          <FactRow label={TEXTS.commission} value={formatMoney(line.commission)} />
          <FactRow
            label={TEXTS.adjustmentTotal}
            value={formatMoney(line.adjustmentTotal ?? 0)}
            tone={(line.adjustmentTotal ?? 0) < 0 ? 'danger' : undefined}
          />
          <FactRow label={TEXTS.payable}>
            <FullAmount testID={`${testID}-payable`} amount={line.payable} />
          </FactRow>
        </View>
      )}
    </View>
  );
}

/** The isolate keeps a formula in Latin codes from turning the order of the whole line. */
const stepText = (step: CommissionStep, index: number) =>
  `${formatCode(index + 1)}. \u2068${stepExpression(step)}\u2069 ⇐ ${formatStepResult(step.result)}`;

/**
 * Only amounts below zero are coloured. For zero and above the style is false, which React Native
 * ignores.
 */
function SignedAmount({ amount }: { amount: number }) {
  const { color } = useTheme();
  return (
    <FigureText style={amount < 0 && { color: color.statusDangerText }}>{formatMoney(amount)}</FigureText>
  );
}

/**
 * Two metrics of 50% fill a row exactly. The space between them is therefore padding inside each
 * one: a column gap would push the pair past 100% and wrap the second onto its own row.
 */
const styles = StyleSheet.create({
  metrics: { flexDirection: 'row', flexWrap: 'wrap' },
  metric: { width: '50%' },
  digits: { fontVariant: ['tabular-nums'] },
  adjustment: { flexDirection: 'row', alignItems: 'center' },
  reason: { flex: 1 },
});
