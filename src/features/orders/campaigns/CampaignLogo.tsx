/*
 * Draws a square campaign logo with a fallback: a path gives the server's thumbnail, while a null,
 * missing or empty path gives a star on a tinted tile of the same size, so layouts do not shift.
 */
import { View } from 'react-native';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';

/**
 * Share of the tile's side taken by the star: a size of 40 gives an icon of 22.
 */
const STAR_SHARE = 0.55;

type CampaignLogoProps = { path?: string | null; size?: number };

/** The logo of a sales campaign, or a star for one without. */
export function CampaignLogo({ path, size = 40 }: CampaignLogoProps) {
  const { color, radius } = useTheme();
  if (path) return <ServerThumbnail path={path} size={size} radius="md" />;
  return (
    <View
      testID="campaign-logo-star"
      style={{
        width: size,
        height: size,
        flexShrink: 0,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: radius.md,
        backgroundColor: color.statusSuccessBg,
      }}
    >
      <MdiIcon name="star" size={Math.round(size * STAR_SHARE)} color={color.statusSuccessText} />
    </View>
  );
}
