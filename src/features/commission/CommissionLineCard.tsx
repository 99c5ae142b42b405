/*
 * Draws one commission line as a card: plan and period on one side, the result with its badges on
 * the other, then a hint about the next tier and the details of the calculation. Texts and amounts
 * are worked out by the rules module, and the card decides which parts appear. It keeps no state:
 * whether it is open comes from the parent, and a press on the toggle is merely reported back. The
 * test ID of the card is the prefix for those of its parts.
 */
import type { ComponentProps } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon } from '@/design/MdiIcon';
import { toneColors, useTheme } from '@/design/theme';
import { FullAmount } from './FullAmount';
import { LineDetail } from './LineDetail';
import type { MetricLookup } from './metrics';
import { APPROVED_RESULT, type CommissionLine } from './records';
import { isSupervisorLine, lineAmount, lineTitle, nextTierText, periodText } from './rules';

/**
 * The button shows the short text, while a screen reader gets the fuller label when the card is
 * closed.
 */
const TEXTS = {
  error: 'خطا',
  show: 'ریز محاسبه',
  showLabel: 'نمایش ریز محاسبه',
  hide: 'بستن ریز محاسبه',
} as const;

type CommissionLineCardProps = {
  line: CommissionLine;
  /** A stored result: its amount is what will be paid. */
  locked?: boolean;
  /**
   * Not used by the card itself; it is handed on to the details.
   */
  metrics: MetricLookup;
  /** Shows how the amount came about. */
  open: boolean;
  /** Without it the card can't be folded. */
  onToggle?: () => void;
  testID: string;
};

/**
 * An error takes the place of the amount and also colours the border, with a wider edge at the
 * start; that style comes last so that it overrides the normal border. The amount follows the
 * locked prop alone, whereas the details also count as locked when the line has a
 * commissionResultId. Leaving out onToggle removes the button but not the details: with open set
 * they stay visible.
 */
export function CommissionLineCard({
  line,
  locked = false,
  metrics,
  open,
  onToggle,
  testID,
}: CommissionLineCardProps) {
  const { color, component, space } = useTheme();
  // An empty result means that there is no hint to give, and the note is left out.
  const nextTier = nextTierText(line);
  return (
    <View
      testID={testID}
      style={[
        styles.card,
        {
          gap: space[3],
          padding: space[4],
          borderRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
        !!line.error && { borderColor: color.statusDangerBorder, borderStartWidth: 3 },
      ]}
    >
      <View style={[styles.top, { columnGap: space[3], rowGap: space[2] }]}>
        <View style={[styles.plan, { gap: space[1] }]}>
          <AppText variant="label" numberOfLines={2}>
            {lineTitle(line)}
          </AppText>
          <AppText variant="caption" tone="muted">
            {periodText(line.fromDateStr, line.toDateStr)}
          </AppText>
        </View>
        <View style={[styles.result, { gap: space[1] }]}>
          {line.error ? (
            <Mark testID={`${testID}-error`} label={TEXTS.error} tone="danger" />
          ) : (
            <FullAmount testID={`${testID}-amount`} amount={lineAmount(line, locked)} />
          )}
          {!!line.kindTitle && (
            <Mark label={line.kindTitle} tone={isSupervisorLine(line) ? 'info' : 'neutral'} />
          )}
          {!!line.resultStateTitle && (
            <Mark
              label={line.resultStateTitle}
              tone={line.resultState === APPROVED_RESULT ? 'success' : 'warning'}
            />
          )}
        </View>
      </View>
      {!!nextTier && <NextTierNote text={nextTier} testID={`${testID}-next-tier`} />}
      {onToggle && (
        <Pressable
          testID={`${testID}-toggle`}
          accessibilityRole="button"
          accessibilityLabel={open ? TEXTS.hide : TEXTS.showLabel}
          accessibilityState={{ expanded: open }}
          hitSlop={12}
          onPress={onToggle}
          style={[styles.toggle, { gap: space[1] }]}
        >
          <AppText variant="caption" tone="accent">
            {open ? TEXTS.hide : TEXTS.show}
          </AppText>
          <MdiIcon name={open ? 'chevron-up' : 'chevron-down'} size={18} color={color.textLink} />
        </Pressable>
      )}
      {open && (
        <LineDetail
          testID={`${testID}-detail`}
          line={line}
          locked={locked || !!line.commissionResultId}
          metrics={metrics}
        />
      )}
    </View>
  );
}

/** A badge keeps to the start of what it lies in; this one lies in a box of its own width. */
const Mark = (badge: ComponentProps<typeof Badge>) => (
  <View style={styles.mark}>
    <Badge {...badge} />
  </View>
);

/**
 * Icon and text share the foreground of the 'info' tone, so they keep their contrast with its
 * background.
 */
function NextTierNote({ text, testID }: { text: string; testID: string }) {
  const theme = useTheme();
  const { fg, bg } = toneColors(theme, 'info');
  return (
    <View
      testID={testID}
      style={[
        styles.note,
        {
          gap: theme.space[2],
          padding: theme.space[2],
          borderRadius: theme.radius.md,
          backgroundColor: bg,
        },
      ]}
    >
      <MdiIcon name="trending-up" size={18} color={fg} />
      <AppText variant="caption" style={[styles.noteText, { color: fg }]}>
        {text}
      </AppText>
    </View>
  );
}

/**
 * The plan grows but keeps at least 150, and the result is pushed to the end by its automatic
 * start margin. In a row 320 wide with a gap of 12, a result wider than 320 - 12 - 150 = 158
 * therefore wraps. The flex on the note's text makes it break beside the icon.
 */
const styles = StyleSheet.create({
  card: { borderWidth: 1 },
  // A long amount takes a line of its own.
  top: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start' },
  plan: { flex: 1, minWidth: 150 },
  result: { maxWidth: '100%', marginStart: 'auto', alignItems: 'flex-end' },
  mark: { maxWidth: '100%' },
  toggle: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start' },
  note: { flexDirection: 'row', alignItems: 'flex-start' },
  noteText: { flex: 1 },
});
