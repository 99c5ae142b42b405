/*
 * Draws an icon inside a circle, both coloured by one tone of the current theme, with the icon at
 * half the size of the circle.
 */
import { IconCircle } from '@/design/feedback/StateCard';
import { FaIcon, type FaIconName } from '@/design/figures/FaIcon';
import { type Tone, toneColors, useTheme } from '@/design/theme';

type ToneIconProps = { name: FaIconName; tone: Tone; size: number };

export function ToneIcon({ name, tone, size }: ToneIconProps) {
  const { fg, bg } = toneColors(useTheme(), tone);
  return (
    <IconCircle size={size} color={bg}>
      <FaIcon name={name} size={size / 2} color={fg} />
    </IconCircle>
  );
}
