import { memo } from 'react';
import Svg, { Path } from 'react-native-svg';
import { FA_ICONS, type FaIconName } from './faGlyphs';

export { FA_ICONS, type FaIconName } from './faGlyphs';

type FaIconProps = { name: FaIconName; size: number; color: string; testID?: string };

/** One glyph, centred in a square; never mirrored. Memoised: it stands in every row of long lists. */
export const FaIcon = memo(function FaIcon({ name, size, color, testID }: FaIconProps) {
  const { viewBox, paths } = FA_ICONS[name];
  return (
    <Svg
      width={size}
      height={size}
      viewBox={viewBox}
      preserveAspectRatio="xMidYMid meet"
      testID={testID}
      aria-hidden
    >
      {paths.map((path) => (
        <Path key={path} d={path} fill={color} fillRule="nonzero" />
      ))}
    </Svg>
  );
});
