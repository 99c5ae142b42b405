import { View } from 'react-native';
import { AppText } from '../AppText';
import { AmountValue } from '../format/AmountValue';
import { FigureText } from '../format/FigureText';
import { type TextVariant, useTheme } from '../theme';

type FigureProps = {
  value?: string;
  /** The full amount, which a tap on the figure reveals. */
  full?: string;
  unit?: string;
  variant: TextVariant;
  /** The test id of the amount; used only with `full`. */
  testID?: string;
};

/** A figure in fixed-width digits with its unit on the same baseline, or under it where room runs out. */
export function Figure({ value, full, unit, variant, testID }: FigureProps) {
  const theme = useTheme();
  return (
    <View
      style={{
        flexShrink: 1,
        maxWidth: '100%',
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'baseline',
        columnGap: theme.space[1],
      }}
    >
      {full ? (
        <AmountValue value={value ?? full} full={full} compact variant={variant} testID={testID} />
      ) : (
        <FigureText variant={variant}>{value ?? ''}</FigureText>
      )}
      {unit ? (
        <AppText variant="caption" tone="muted">
          {unit}
        </AppText>
      ) : null}
    </View>
  );
}
