import { useEffect, useId } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { type TextVariant, useTheme } from '../theme';
import { useAmountDisplayMode } from './amountDisplay';
import { FigureText } from './FigureText';
import type { AmountKind } from './money';
import { RevealPlace, useRevealPlace } from './RevealPlace';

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
export function AmountValue(props: AmountValueProps) {
  const theme = useTheme();
  const mode = useAmountDisplayMode();
  const place = useRevealPlace();
  const { value, unit, full, compact = false, kind = 'display' } = props;
  if (kind === 'review' || (compact && mode === 'exact'))
    return <AmountFigure {...props} value={full} unit="" />;
  if (!compact) return <AmountFigure {...props} value={value} unit={unit} />;
  const button = <RevealButton {...props} />;
  return (
    <View style={[styles.amount, { gap: theme.space[1] }]}>
      {place ? button : <RevealPlace>{button}</RevealPlace>}
    </View>
  );
}

function RevealButton(props: AmountValueProps) {
  const { value, unit, full, testID } = props;
  const amountId = useId();
  const place = useRevealPlace();
  const expanded = place?.revealed?.amountId === amountId;
  // A list uses its rows again for other records.
  const isOutdated = expanded && place?.revealed?.full !== full;
  useEffect(() => {
    if (isOutdated) place?.reveal(null);
  }, [isOutdated, place]);
  return (
    <Pressable
      testID={testID}
      onPress={() => place?.reveal(expanded ? null : { amountId, full, testID })}
      hitSlop={6}
      accessibilityRole="button"
      accessibilityLabel={`${unit ? `${value} ${unit}` : value}، برای دیدن مبلغ کامل ضربه بزنید`}
      accessibilityState={{ expanded }}
      style={styles.button}
    >
      <AmountFigure {...props} testID={undefined} />
    </Pressable>
  );
}

function AmountFigure({ value, unit, variant, color, testID }: AmountValueProps) {
  const theme = useTheme();
  return (
    <View testID={testID} style={[styles.figure, { rowGap: theme.space[1] }]}>
      <FigureText variant={variant} style={!!color && { color }}>
        {value}
      </FigureText>
      {!!unit && (
        <AppText variant="caption" tone="muted" style={{ marginStart: theme.space[1] }}>
          {unit}
        </AppText>
      )}
    </View>
  );
}

/**
 * A figure wraps, and is as wide as its number and unit. With a `columnGap`, or a `maxWidth` on more than one of these
 * styles, it would come out slightly too narrow at most pixel densities, and the unit would wrap without need.
 */
const styles = StyleSheet.create({
  amount: { flexShrink: 1, maxWidth: '100%' },
  figure: { flexShrink: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline' },
  button: { flexShrink: 1, alignSelf: 'flex-start' },
});
