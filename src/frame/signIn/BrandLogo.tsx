/*
 * Draws the brand logo at the height its caller gives, deriving the width from the picture's
 * aspect ratio.
 */
import { Image } from 'react-native';
import { brandLogo, LOGO_ASPECT_RATIO } from '../start/brandLogo';
import { fa } from '../start/texts';

export function BrandLogo({ height }: { height: number }) {
  return (
    <Image
      source={brandLogo}
      resizeMode="contain"
      accessible
      accessibilityLabel={fa.app.name}
      style={{ height, width: height * LOGO_ASPECT_RATIO }}
    />
  );
}
