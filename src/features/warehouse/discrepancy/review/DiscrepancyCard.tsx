/*
 * Draws one pending discrepancy as a card with its label, status, line counts and date. The card
 * holds no state: a press on its body or on its menu button goes straight to the callbacks of the
 * list.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Badge } from '@/design/layout/Badge';
import { useTheme } from '@/design/theme';
import { MoreButton } from '../../cards/MoreButton';
import type { Discrepancy } from '../records';
import { discrepancyLabel, formatQty, momentText } from '../rules';

/**
 * The label is spoken as part of the button names, so that a screen reader can tell the buttons of
 * one card from those of the next.
 */
const TEXTS = {
  open: (label: string) => `جزئیات مغایرت ${label}`,
  more: (label: string) => `عملیات مغایرت ${label}`,
  lines: 'تعداد ردیف',
  pending: 'در انتظار تصمیم',
  insertedAt: (moment: string) => `تاریخ ثبت: ${moment}`,
} as const;

type DiscrepancyCardProps = {
  discrepancy: Discrepancy;
  onPress: () => void;
  onMore: () => void;
  /**
   * Also the stem for the ids of the two buttons, `-open` and `-more`.
   */
  testID: string;
};

/**
 * The menu button stands beside the pressable body and not inside it, so a press on it does not
 * open the details as well.
 */
export function DiscrepancyCard({ discrepancy, onPress, onMore, testID }: DiscrepancyCardProps) {
  const { color, component, space } = useTheme();
  const { discrepancyStatusDesc, detailCount, pendingDetailCount } = discrepancy;
  const label = discrepancyLabel(discrepancy);
  // Without a moment to show, the whole date row is left out rather than drawn with an empty
  // value.
  const moment = momentText(discrepancy.insertDate);
  return (
    <View
      testID={testID}
      style={[
        styles.card,
        {
          borderRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <Pressable
        testID={`${testID}-open`}
        accessibilityRole="button"
        accessibilityLabel={TEXTS.open(label)}
        onPress={onPress}
        style={({ pressed }) => [
          styles.body,
          { gap: space[2], padding: space[3], opacity: pressed ? 0.6 : 1 },
        ]}
      >
        <AppText variant="heading5" numberOfLines={1}>
          {label}
        </AppText>
        {!!discrepancyStatusDesc && <Badge label={discrepancyStatusDesc} tone="warning" />}
        <View style={[styles.facts, { columnGap: space[4] }]}>
          <Fact label={TEXTS.lines} value={formatQty(detailCount)} />
          <Fact
            label={TEXTS.pending}
            value={formatQty(pendingDetailCount)}
            color={pendingDetailCount ? color.statusWarningText : undefined}
          />
        </View>
        {moment && (
          <AppText variant="caption" tone="muted">
            {TEXTS.insertedAt(moment)}
          </AppText>
        )}
      </Pressable>
      <View style={{ padding: space[2] }}>
        <MoreButton testID={`${testID}-more`} label={TEXTS.more(label)} onPress={onMore} />
      </View>
    </View>
  );
}

/**
 * Without a `color` the value keeps that of its text variant; the card passes one only while lines
 * are pending, so a count of 0 or null stays plain.
 */
type FactProps = { label: string; value: string; color?: string };

/**
 * The value is nested in the label's text, so both wrap as one run while the value has its own
 * weight and colour.
 */
const Fact = ({ label, value, color }: FactProps) => (
  <AppText variant="caption" tone="muted">
    {`${label}: `}
    <AppText variant="label" style={color ? { color } : undefined}>
      {value}
    </AppText>
  </AppText>
);

/**
 * `flex: 1` with `minWidth: 0` lets the body shrink beside the menu button, so that a long label
 * is cut to its one line instead of pushing the button out.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'flex-start', borderWidth: 1 },
  body: { flex: 1, minWidth: 0 },
  facts: { flexDirection: 'row', flexWrap: 'wrap' },
});
