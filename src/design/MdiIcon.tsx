import Svg, { Path } from 'react-native-svg';
import { MDI_GLYPHS } from './mdiGlyphs.generated';
import type { LATER_GLYPHS } from './mdiLaterGlyphs.generated';

/**
 * The Material Design glyphs that the app draws. `npm run icons` collects them from the source:
 * a name counts when it stands in quotes on a line that speaks of an icon, or on the line below one.
 */
export type MdiName = keyof typeof MDI_GLYPHS | keyof typeof LATER_GLYPHS;

const glyphs: Partial<Record<MdiName, string>> = { ...MDI_GLYPHS };

/** The first script holds only what is seen before signing in: see `laterGlyphs.ts`. */
export const addGlyphs = (more: typeof LATER_GLYPHS) => void Object.assign(glyphs, more);

type MdiIconProps = { name: MdiName; size?: number; color: string; testID?: string };

/** Long text beside an icon must not squeeze it. */
const STYLE = { flexShrink: 0 };

export function MdiIcon({ name, size = 24, color, testID }: MdiIconProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" testID={testID} style={STYLE} aria-hidden>
      <Path d={glyphs[name]} fill={color} />
    </Svg>
  );
}
