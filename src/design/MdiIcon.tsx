import Svg, { Path } from 'react-native-svg';
import { MDI_GLYPHS } from './mdiGlyphs.generated';

/**
 * The Material Design glyphs that the app draws. `npm run icons` collects them from the source: it finds
 * a name that stands in quotes on a line with the word "icon", or on the line below such a line.
 */
export type MdiName = keyof typeof MDI_GLYPHS;

type MdiIconProps = { name: MdiName; size?: number; color: string; testID?: string };

/** Long text beside an icon must not squeeze it. */
const STYLE = { flexShrink: 0 };

export function MdiIcon({ name, size = 24, color, testID }: MdiIconProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" testID={testID} style={STYLE} aria-hidden>
      <Path d={MDI_GLYPHS[name]} fill={color} />
    </Svg>
  );
}
