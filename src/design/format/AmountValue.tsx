import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { InlineMessage } from '../feedback/InlineMessage';
import { type TextVariant, useTheme } from '../theme';
import { useAmountDisplayMode } from './amountDisplay';
import type { AmountKind } from './money';

const EXPANDED_FOR = 4000;

export type AmountValueProps = {
  value: string;
  unit?: string;
  /** The full text of the amount, with its unit when it has one. */
  full: string;
  /** `value` is a shortened form of `full`. */
  compact?: boolean;
  kind?: AmountKind;
  testID?: string;
  variant?: TextVariant;
  color?: string;
};

/** A figure; a shortened one reveals its full amount for a while after a tap. */
export function AmountValue({
  value,
  unit,
  full,
  compact = false,
  kind = 'display',
  testID,
  variant = 'label',
  color,
}: AmountValueProps) {
  const theme = useTheme();
  const mode = useAmountDisplayMode();
  const [expanded, setExpanded] = useState(false);
  const showsFull = kind === 'review' || (compact && mode === 'exact');

  useEffect(() => {
    if (!expanded) return;
    const timer = setTimeout(() => setExpanded(false), EXPANDED_FOR);
    return () => clearTimeout(timer);
  }, [expanded]);

  const figure = (
    <View style={[styles.figure, { gap: theme.space[1] }]}>
      <AppText variant={variant} style={[styles.digits, !!color && { color }]}>
        {showsFull ? full : value}
      </AppText>
      {!!unit && !showsFull && (
        <AppText variant="caption" tone="muted">
          {unit}
        </AppText>
      )}
    </View>
  );
  if (!compact || showsFull) return figure;
  return (
    <View style={{ gap: theme.space[1] }}>
      <Pressable
        testID={testID}
        onPress={() => setExpanded(!expanded)}
        hitSlop={6}
        accessibilityRole="button"
        accessibilityLabel={`${unit ? `${value} ${unit}` : value}، برای دیدن مبلغ کامل ضربه بزنید`}
        accessibilityState={{ expanded }}
        style={styles.button}
      >
        {figure}
      </Pressable>
      {expanded && <InlineMessage text={`مبلغ کامل: ${full}`} testID={testID && `${testID}-full`} />}
    </View>
  );
}

const styles = StyleSheet.create({
  figure: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline' },
  digits: { fontVariant: ['tabular-nums'] },
  button: { alignSelf: 'flex-start' },
});
