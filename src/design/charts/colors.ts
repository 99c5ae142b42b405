/*
 * Derives the colours and measures of a chart from the theme and picks a colour for each series.
 * `chartPresentation` builds the palette, `chartSeriesFill` honours a colour set on the series,
 * and `chartSeriesColor` is the fallback that goes by id.
 */
import { fonts, type Theme, type Tone } from '../theme';
import type { ChartSeries } from './types';

export type ChartPresentation = {
  text: string;
  muted: string;
  border: string;
  background: string;
  font: string;
  size: number;
  space: number;
  duration: number;
  tones: Record<Tone, string>;
  colors: readonly string[];
};

export function chartPresentation({ color, fontSize, space, duration }: Theme): ChartPresentation {
  const tones = {
    accent: color.accentDefault,
    success: color.statusSuccessText,
    warning: color.statusWarningText,
    danger: color.statusDangerText,
    info: color.statusInfoText,
    neutral: color.textMuted,
  };
  // `neutral` can be asked for as a tone but isn't in the palette, so no series gets it by
  // position.
  return {
    text: color.textPrimary,
    muted: color.textMuted,
    border: color.borderDefault,
    background: color.bgSurface,
    font: fonts.regular,
    size: fontSize.xs,
    space: space[4],
    duration: duration.normal,
    tones,
    colors: [tones.accent, tones.success, tones.warning, tones.danger, tones.info],
  };
}

/** The colour goes by the position of the id in `ids`; an id that isn't there always gets the same colour. */
export function chartSeriesColor(
  id: string,
  palette: readonly string[],
  ids: readonly string[] = [],
): string {
  const position = ids.indexOf(id);
  // `>>> 0` keeps the hash a non-negative 32-bit number, so the remainder is a valid index. The id
  // "a" gives 97, and 97 % 5 picks the third of five colours.
  const hash = () =>
    Array.from(id).reduce((h, letter) => (Math.imul(h, 31) + letter.codePointAt(0)!) >>> 0, 0);
  return palette[(position < 0 ? hash() : position) % palette.length] ?? '';
}

export function chartSeriesFill(
  { id, appearance }: ChartSeries,
  seriesIds: readonly string[],
  { tones, colors }: ChartPresentation,
): string {
  const color = appearance?.color;
  if (color && 'tone' in color) return tones[color.tone];
  // Slots wrap round: slot 7 of 5 colours is slot 2. Negative or fractional slots fall through to
  // the colour by id.
  if (color && 'slot' in color && Number.isInteger(color.slot) && color.slot >= 0) {
    return colors[color.slot % colors.length]!;
  }
  if (color && 'value' in color && color.value.trim() !== '') return color.value;
  return chartSeriesColor(id, colors, seriesIds);
}
