import { useWindowDimensions, View } from 'react-native';
import { AppText } from '../AppText';
import { AmountValue } from '../format/AmountValue';
import { GradientFill } from '../layout/GradientFill';
import { type Tone, toneColors, useTheme } from '../theme';
import { FaIcon, type FaIconName } from './FaIcon';
import { Figure } from './Figure';
import { spokenLabel } from './spoken';

/** At a larger font scale, a tile of half the screen has no room for its icon: a long word beside it would break. */
const LARGE_TEXT = 1.3;

type SummaryTileProps = {
  label: string;
  icon: FaIconName;
  tone?: Tone;
  value?: string;
  unit?: string;
  /** An amount that can be revealed; it takes the place of `value` and `unit`. */
  money?: { value: string; unit?: string; full: string; compact?: boolean } | null;
  note?: string;
  /** For a tile that stands alone across a column. */
  wide?: boolean;
  /** Where the tint sits. */
  corner?: 'start' | 'end';
  testID?: string;
};

export function SummaryTile({
  label,
  icon,
  tone = 'neutral',
  value,
  unit,
  money,
  note,
  wide = false,
  corner = 'start',
  testID,
}: SummaryTileProps) {
  const theme = useTheme();
  const { fg, bg, border } = toneColors(theme, tone);
  const surface = theme.color.bgSurface;
  const { fontScale } = useWindowDimensions();
  return (
    <View
      testID={testID}
      accessible
      role="group"
      aria-label={spokenLabel(label, money ? money.value : value, money ? money.unit : unit, note)}
      style={[
        {
          rowGap: theme.space[2],
          padding: theme.space[3],
          overflow: 'hidden',
          borderWidth: 1,
          borderColor: border,
          borderRadius: theme.radius.xl,
          backgroundColor: surface,
        },
        !wide && { flex: 1 },
      ]}
    >
      <GradientFill
        fromEnd={corner === 'end'}
        stops={[
          { offset: 0, color: bg },
          { offset: 0.45, color: surface },
          { offset: 1, color: surface },
        ]}
      />
      <View style={{ flexDirection: 'row', alignItems: 'center', columnGap: theme.space[1] }}>
        <AppText variant="label" numberOfLines={2} style={{ flex: 1, color: fg }}>
          {label}
        </AppText>
        {(wide || fontScale <= LARGE_TEXT) && (
          <View
            style={{
              width: 36,
              height: 36,
              alignItems: 'center',
              justifyContent: 'center',
              borderWidth: 1,
              borderColor: border,
              borderRadius: theme.radius.full,
              backgroundColor: surface,
            }}
          >
            <FaIcon name={icon} size={18} color={fg} />
          </View>
        )}
      </View>
      {money ? (
        <AmountValue {...money} variant="heading4" testID={testID && `${testID}-amount`} />
      ) : (
        <Figure value={value} unit={unit} variant="heading4" />
      )}
      {note ? (
        <AppText variant="caption" tone="secondary">
          {note}
        </AppText>
      ) : null}
    </View>
  );
}
