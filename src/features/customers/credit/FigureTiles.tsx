/*
 * Draws the figures of one credit customer as tiles, going through the pairs of `FIGURE_PAIRS` in
 * order. A figure with a tone becomes a small tile in the colors of that tone, and one without
 * becomes a big tile on a gradient. Both kinds share the same head and read their amount through
 * the figure's own `amountOf`, so a new figure is added in the list of pairs and not here.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import { AppText } from '@/design/AppText';
import { InfoHint } from '@/design/feedback/InfoHint';
import { Money } from '@/design/format/Money';
import { GradientFill } from '@/design/layout/GradientFill';
import { MdiIcon } from '@/design/MdiIcon';
import { type Tone, toneColors, useTheme } from '@/design/theme';
import { CREDIT_HELP, type CreditFigure, FIGURE_PAIRS } from './figures';

export const RIAL = 'ریال';
/**
 * The width counts from this value up: at 640 a pair stands side by side, at 639 its tiles are
 * stacked. The window is measured, not the list, and the tiles follow when it is resized.
 */
const WIDE_WINDOW = 640;

/** All figures of a customer, each with its explanation. */
export function FigureTiles({ customer }: { customer: CreditCustomerRow }) {
  const { space } = useTheme();
  const isWide = useWindowDimensions().width >= WIDE_WINDOW;
  return FIGURE_PAIRS.map((pair, index) => (
    <View key={index} style={[isWide && styles.pair, { gap: space[3] }]}>
      {pair.map((figure) => (
        <View key={figure.help} style={isWide && styles.half}>
          {figure.tone ? (
            <SmallTile figure={figure} tone={figure.tone} customer={customer} />
          ) : (
            <BigTile figure={figure} customer={customer} />
          )}
        </View>
      ))}
    </View>
  ));
}

type TileProps = { figure: CreditFigure; customer: CreditCustomerRow };

/**
 * The gradient comes before the head and the amount because later siblings are painted over
 * earlier ones. The tile's hidden overflow keeps it inside the rounded corners.
 */
function BigTile({ figure, customer }: TileProps) {
  const { color, radius, space } = useTheme();
  return (
    <View
      testID={`credit-figure-${figure.help}`}
      style={[styles.tile, { gap: space[2], padding: space[4], borderRadius: radius.xl }]}
    >
      <GradientFill from={color.primary100} to={color.primary200} />
      <TileHead figure={figure} color={color.accentDefault} />
      <Money
        amount={figure.amountOf(customer)}
        unit={RIAL}
        variant="heading2"
        color={color.accentDefault}
        testID={`credit-amount-${figure.help}`}
      />
    </View>
  );
}

/**
 * The tone is a prop of its own because it is optional on the figure; the caller has already
 * checked that there is one, so `toneColors` gets a definite value.
 */
function SmallTile({ figure, tone, customer }: TileProps & { tone: Tone }) {
  const theme = useTheme();
  const { space, radius } = theme;
  const { fg, bg, border } = toneColors(theme, tone);
  return (
    <View
      testID={`credit-figure-${figure.help}`}
      style={[
        styles.tile,
        styles.bordered,
        {
          gap: space[1],
          padding: space[3],
          borderRadius: radius.lg,
          borderColor: border,
          backgroundColor: bg,
        },
      ]}
    >
      <TileHead figure={figure} color={fg} />
      <Money
        amount={figure.amountOf(customer)}
        unit={RIAL}
        variant="heading4"
        color={fg}
        testID={`credit-amount-${figure.help}`}
      />
    </View>
  );
}

function TileHead({ figure: { help, icon }, color }: { figure: CreditFigure; color: string }) {
  const { space } = useTheme();
  const { title, text } = CREDIT_HELP[help];
  return (
    <View style={[styles.head, { gap: space[2] }]}>
      <MdiIcon name={icon} size={20} color={color} />
      <AppText variant="label" tone="secondary" style={styles.title}>
        {title}
      </AppText>
      <InfoHint testID={`hint-credit-${help}`} title={title} text={text} />
    </View>
  );
}

/**
 * `minWidth: 0` lets both halves keep equal widths on the web, where a long amount would otherwise
 * push its half wider. The title may shrink, so the hint button beside it stays in view.
 */
const styles = StyleSheet.create({
  pair: { flexDirection: 'row' },
  half: { flex: 1, minWidth: 0 },
  tile: { flexGrow: 1, overflow: 'hidden' },
  bordered: { borderWidth: 1 },
  head: { flexDirection: 'row', alignItems: 'center' },
  title: { flexShrink: 1 },
});
