/*
 * Draws small figures as tinted tiles that wrap into pairs. Each tile takes its colours from its
 * tone and is read out as one group made of its label, value, unit and note. The texts come ready
 * to show, and a tap reveals nothing here, since `full` isn't handed on to `Figure`.
 */
import { View } from 'react-native';
import { AppText } from '../AppText';
import { GradientFill } from '../layout/GradientFill';
import { type Tone, toneColors, useTheme } from '../theme';
import { Figure } from './Figure';
import { spokenLabel } from './spoken';

export type StatTile = {
  key: string;
  label?: string;
  value?: string;
  unit?: string;
  note?: string;
  /**
   * `neutral` when left out.
   */
  tone?: Tone;
  /** False draws a flat tile in the colour of its tone. */
  gradient?: boolean;
  /** Not drawn. It lets callers spread a formatted amount into a tile. */
  full?: string;
};

/** Small toned figures, two in a row. */
export function StatTiles({ tiles, testID }: { tiles: readonly StatTile[]; testID?: string }) {
  const theme = useTheme();
  // Two tiles of 47% leave 6% for the gap: in a width of 300 that is 141 each and 18 between. A
  // third can't fit, and `flexGrow` stretches an odd last tile over the whole line.
  return (
    <View testID={testID} style={{ flexDirection: 'row', flexWrap: 'wrap', gap: theme.space[3] }}>
      {tiles.map(({ key, label, value, unit, note, tone = 'neutral', gradient = true }) => {
        // A flat tile keeps its border, made transparent, so that it is laid out like one with a
        // gradient.
        const { fg, bg, border } = toneColors(theme, tone);
        return (
          <View
            key={key}
            accessible
            role="group"
            aria-label={spokenLabel(label, value, unit, note)}
            style={{
              flexBasis: '47%',
              flexGrow: 1,
              rowGap: theme.space[1],
              padding: theme.space[3],
              overflow: 'hidden',
              borderWidth: 1,
              borderColor: gradient ? border : 'transparent',
              borderRadius: theme.radius.lg,
              backgroundColor: gradient ? theme.color.bgSurface : bg,
            }}
          >
            {gradient ? <GradientFill from={bg} to={theme.color.bgSurface} /> : null}
            <AppText variant="label" numberOfLines={2} style={{ color: fg }}>
              {label}
            </AppText>
            <Figure value={value} unit={unit} variant="heading4" />
            {note ? (
              <AppText variant="caption" tone="muted">
                {note}
              </AppText>
            ) : null}
          </View>
        );
      })}
    </View>
  );
}
