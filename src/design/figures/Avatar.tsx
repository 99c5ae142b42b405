import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { networkReturn } from '@/core/networkReturn';
import { Image, type ImageSource } from '@/platform/images';
import { AppText } from '../AppText';
import { useTheme } from '../theme';

type AvatarProps = { initials?: string; source?: ImageSource | null; size?: number; testID?: string };

/** A round picture of a person, or the initials where there is none. */
export function Avatar({ initials, source, size = 36, testID }: AvatarProps) {
  const theme = useTheme();
  const [failed, setFailed] = useState<string | null>(null);
  // The headers are part of it: a picture that failed with an expired token is asked for again with the next token.
  const request = source?.uri && JSON.stringify([source.uri, source.headers]);
  useEffect(() => {
    if (!failed) return;
    return networkReturn.subscribe(() => setFailed(null));
  }, [failed]);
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
      {source && request && request !== failed ? (
        <Image
          key={source.uri}
          source={source}
          contentFit="cover"
          accessible={false}
          aria-hidden
          onError={() => setFailed(request)}
          style={{ width: '100%', height: '100%' }}
        />
      ) : (
        <AppText
          variant="label"
          numberOfLines={1}
          // The name stands beside them.
          importantForAccessibility="no"
          style={{ color: theme.color.accentDefault }}
        >
          {initials}
        </AppText>
      )}
    </View>
  );
}
