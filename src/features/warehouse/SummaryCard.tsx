/*
 * Draws a panel with a title, badges, labelled rows and free content below them. Without collapse
 * the head is plain and the body is shown; with it the head becomes a button and the body appears
 * only while open. The open state belongs to the caller, so a press just calls onToggle and the
 * card changes when new props arrive. The badges are built once and placed either beside the title
 * or, in a folding card, at the top of the body.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon } from '@/design/MdiIcon';
import { type Tone, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { Panel } from './cards/Panel';

type SummaryBadge = { label: string; tone?: Tone };
/**
 * An ltr row has its value laid out from left to right, whatever the direction around it.
 */
type SummaryRow = { label: string; value: string | null | undefined; ltr?: boolean };

/** Whether a card shows more than its head. */
export type Fold = { open: boolean; onToggle: () => void };

/**
 * Badge and row labels serve as React keys, so they must be unique within one card.
 */
type SummaryCardProps = {
  title: string;
  badges?: readonly SummaryBadge[];
  /** Those without a value are left out. */
  rows?: readonly SummaryRow[];
  children?: ReactNode;
  /** Makes the card fold. */
  collapse?: Fold & { end?: string; accessibilityLabel: string };
  testID?: string;
};

/** What stands at the top of a warehouse document. */
export function SummaryCard({ title, badges = [], rows = [], children, collapse, testID }: SummaryCardProps) {
  const { color, space } = useTheme();
  // A card that cannot fold has no open flag and counts as open.
  const isOpen = collapse?.open ?? true;
  // Built before the branches because both layouts use them. In a folding card they are hidden
  // along with the body, so a closed head shows only the title and the end text.
  const labels = badges.map(({ label, tone }) => <Badge key={label} label={label} tone={tone} />);
  return (
    <Panel testID={testID} style={{ padding: space[4], paddingVertical: space[collapse ? 2 : 4] }}>
      {collapse ? (
        <Pressable
          testID={testID && `${testID}-toggle`}
          accessibilityRole="button"
          accessibilityLabel={collapse.accessibilityLabel}
          accessibilityState={{ expanded: isOpen }}
          hitSlop={8}
          onPress={collapse.onToggle}
          style={({ pressed }) => [styles.fold, { gap: space[2], opacity: pressed ? 0.6 : 1 }]}
        >
          <View style={[styles.wrap, styles.foldTexts, { columnGap: space[2] }]}>
            <AppText variant="heading5" numberOfLines={1} style={styles.foldText}>
              {title}
            </AppText>
            {!!collapse.end && (
              <AppText variant="caption" tone="muted" numberOfLines={1} style={styles.foldText}>
                {collapse.end}
              </AppText>
            )}
          </View>
          <MdiIcon name={isOpen ? 'chevron-up' : 'chevron-down'} size={20} color={color.textMuted} />
        </Pressable>
      ) : (
        <View style={[styles.wrap, { gap: space[2] }]}>
          <AppText variant="heading4" accessibilityRole="header">
            {title}
          </AppText>
          {labels}
        </View>
      )}
      {isOpen && (
        <>
          {collapse && labels.length > 0 && <View style={[styles.wrap, { gap: space[2] }]}>{labels}</View>}
          <SummaryRows rows={rows} />
          {children}
        </>
      )}
    </Panel>
  );
}

function SummaryRows({ rows }: { rows: readonly SummaryRow[] }) {
  const { color, space } = useTheme();
  // Null, undefined and an empty string are dropped, but the text "0" is kept, since only the
  // empty string is falsy.
  const shown = rows.filter(({ value }) => !!value);
  // Returning null avoids an empty View in the panel when no row has a value.
  if (!shown.length) return null;
  // The index counts the rows left after filtering. If the first of three rows has no value, the
  // second gets index 0 and is drawn without a line above it, and only the third has one.
  return (
    <View>
      {shown.map(({ label, value, ltr }, index) => (
        <View
          key={label}
          style={[
            styles.row,
            { gap: space[3], paddingVertical: space[2], borderTopColor: color.borderSubtle },
            index > 0 && styles.line,
          ]}
        >
          <AppText variant="caption" tone="muted" style={styles.label}>
            {label}
          </AppText>
          <AppText selectable side="end" {...(ltr && DIRECTION.ltr)} style={styles.value}>
            {value}
          </AppText>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  fold: { flexDirection: 'row', alignItems: 'center', minHeight: 32 },
  foldTexts: { flex: 1, justifyContent: 'space-between' },
  foldText: { maxWidth: '100%' },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  row: { flexDirection: 'row', justifyContent: 'space-between' },
  line: { borderTopWidth: 1 },
  label: { maxWidth: '45%' },
  value: { flexShrink: 1, fontVariant: ['tabular-nums'] },
});
