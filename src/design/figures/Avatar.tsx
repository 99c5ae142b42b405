import { View } from 'react-native';
import { Image, type ImageSource } from '@/platform/images';
import { AppText } from '../AppText';
import { usePictureFailure } from '../images/pictureFailure';
import { useTheme } from '../theme';

type AvatarProps = { initials?: string; source?: ImageSource | null; size?: number; testID?: string };

/** A round picture of a person, or the initials where there is none. */
export function Avatar({ initials, source, size = 36, testID }: AvatarProps) {
  const theme = useTheme();
  const [hasFailed, noteFailure] = usePictureFailure(source);
  return (
    <View
      testID={testID}
      style={{
        width: size,
        height: size,
        alignItems: 'center',
        justifyContent: 'center',
        overflow: 'hidden',
        borderRadius: theme.radius.full,
        borderWidth: 1,
        borderColor: theme.color.borderSubtle,
        backgroundColor: theme.color.accentSubtle,
      }}
    >
      {source?.uri && !hasFailed ? (
        <Image
          key={source.uri}
          source={source}
          contentFit="cover"
          accessible={false}
          aria-hidden
          onError={noteFailure}
          style={{ width: '100%', height: '100%' }}
        />
      ) : (
        <AppText variant="label" numberOfLines={1} style={{ color: theme.color.accentDefault }}>
          {initials}
        </AppText>
      )}
    </View>
  );
}
