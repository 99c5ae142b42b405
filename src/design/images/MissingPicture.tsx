/*
 * Draws a placeholder in theme colours on a grid of 56 units, which the view box scales to `size`:
 * at 112 the lines of 1.5 become 3 thick.
 */
import { View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { useTheme } from '../theme';

/** The drawing that stands for a product without a picture: a closed parcel. */
export function MissingPicture({ size, label }: { size: number; label: string }) {
  const { color } = useTheme();
  // Later shapes cover earlier ones, so the filled body comes first, then the lid, then the lines.
  // The label sits on the view and the drawing is hidden from screen readers.
  return (
    <View role="img" aria-label={label}>
      <Svg width={size} height={size} viewBox="0 0 56 56" aria-hidden>
        <Rect width={56} height={56} fill={color.bgSurfaceSunken} />
        <Path d="M28 13 43 20.5V36L28 43.5 13 36V20.5Z" fill={color.borderDefault} />
        <Path d="M28 13 43 20.5 28 28 13 20.5Z" fill={color.borderSubtle} />
        <Path
          d="M13 20.5 28 28 43 20.5M28 28V43.5M20.5 16.75 35.5 24.25V29.5"
          fill="none"
          stroke={color.textMuted}
          strokeOpacity={0.55}
          strokeWidth={1.5}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
        <Path
          d="M28 13 43 20.5V36L28 43.5 13 36V20.5Z"
          fill="none"
          stroke={color.textMuted}
          strokeOpacity={0.55}
          strokeWidth={1.5}
          strokeLinejoin="round"
        />
      </Svg>
    </View>
  );
}
