import { useState } from 'react';
import { View } from 'react-native';
import { useServerImage } from '@/core/http/serverImages';
import { Image } from '@/platform/images';
import { type Theme, useTheme } from '../theme';
import { MissingPicture } from './MissingPicture';

const LABELS = { picture: 'تصویر کالا', missing: 'بدون تصویر' } as const;

type ServerThumbnailProps = { path?: string | null; size?: number; radius?: keyof Theme['radius'] };

/** A picture of the image server in a small square; a drawing stands in for a missing one. */
export function ServerThumbnail({ path, size = 56, radius = 'lg' }: ServerThumbnailProps) {
  const theme = useTheme();
  const source = useServerImage(path);
  const [failedPath, setFailedPath] = useState<string | null>(null);
  const shown = path && path !== failedPath ? source : undefined;
  return (
    <View
      testID="server-thumbnail"
      style={{
        width: size,
        height: size,
        flexShrink: 0,
        alignItems: 'center',
        justifyContent: 'center',
        overflow: 'hidden',
        borderRadius: theme.radius[radius],
        backgroundColor: theme.color.bgSurfaceSunken,
      }}
    >
      {path && shown ? (
        // A view of its own for each path: a late failure of the former picture must not hit this one.
        <Image
          key={path}
          source={shown}
          contentFit="contain"
          accessibilityLabel={LABELS.picture}
          onError={() => setFailedPath(path)}
          style={{ width: '100%', height: '100%' }}
        />
      ) : (
        <MissingPicture size={size} label={LABELS.missing} />
      )}
    </View>
  );
}
