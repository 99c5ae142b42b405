/*
 * Draws a pressable card for one business, with its logo, name, market and shop type. The title is
 * split once, and its parts serve the visible lines, the accessibility label and the letter that
 * stands in for a logo. The card holds no sign-in state: the parent says whether it is loading,
 * disabled or selected, and the press goes back up through a callback. The logo part keeps just
 * one thing itself, whether its picture failed to load.
 */
import { useState } from 'react';
import { ActivityIndicator, Image, Pressable, StyleSheet, View } from 'react-native';
import { appConfig } from '@/core/config';
import { AppText } from '@/design/AppText';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { LoginProfile } from './api';
import { splitProfileTitle } from './rules';

/**
 * Also halved for the corner radius, 22 of 44, which makes the frame a circle; change the size
 * here and it stays one.
 */
const LOGO_SIZE = 44;

type ProfileCardProps = {
  profile: LoginProfile;
  /**
   * Puts a spinner where the check mark would be, and keeps a disabled card at full opacity, so
   * the business being signed in to stands out from the dimmed others.
   */
  loading: boolean;
  disabled: boolean;
  selected?: boolean;
  onPress: () => void;
  testID?: string;
};

/** One business that the user can sign in to. */
export function ProfileCard({
  profile,
  loading,
  disabled,
  selected = false,
  onPress,
  testID = `profile-${profile.ownerUserInfoId}`,
}: ProfileCardProps) {
  const { color, component, space } = useTheme();
  // 'A - B - C' gives the name 'A' and the market 'B - C'. Without a separator the market is ''
  // and its line is left out.
  const { name, market } = splitProfileTitle(profile.title);
  const { shopTypeDesc } = profile;
  return (
    <Pressable
      testID={testID}
      onPress={onPress}
      disabled={disabled}
      accessibilityRole="button"
      accessibilityState={{ selected, disabled }}
      accessibilityLabel={[name, market, shopTypeDesc].filter(Boolean).join('، ')}
      style={({ pressed }) => {
        const isMarked = pressed || loading || selected;
        return [
          styles.card,
          {
            gap: space[3],
            padding: space[3],
            borderRadius: component.cardRadius,
            borderColor: isMarked ? color.accentDefault : color.borderSubtle,
            backgroundColor: isMarked ? color.accentSubtle : color.bgSurface,
          },
          disabled && !loading && styles.dimmed,
        ];
      }}
    >
      <ProfileLogo key={profile.logoUrl} path={profile.logoUrl} name={name} />
      <View style={styles.texts}>
        <AppText variant="heading5" numberOfLines={1}>
          {name}
        </AppText>
        {market !== '' && (
          <AppText variant="caption" numberOfLines={1}>
            {market}
          </AppText>
        )}
        {!!shopTypeDesc && (
          <AppText variant="caption" tone="muted">
            {shopTypeDesc}
          </AppText>
        )}
      </View>
      {loading ? (
        <ActivityIndicator color={color.accentDefault} />
      ) : (
        selected && <MdiIcon name="check-circle" size={24} color={color.accentDefault} />
      )}
    </Pressable>
  );
}

/**
 * Leading slashes of the path are stripped before it is joined to the public base, so '/logo/1' is
 * appended as 'logo/1'. Without a picture the first character of the name is shown; spreading the
 * string keeps a surrogate pair whole, and an empty name falls back to a question mark.
 */
function ProfileLogo({ path, name }: { path: string | null | undefined; name: string }) {
  const { color } = useTheme();
  // Never set back to false here. The parent uses the logo path as the key, so another path mounts
  // a fresh component that tries its picture again.
  const [failed, setFailed] = useState(false);
  return (
    <View style={[styles.logo, { borderColor: color.borderSubtle, backgroundColor: color.bgSurface }]}>
      {path && !failed ? (
        <Image
          source={{ uri: appConfig.services.public + path.replace(/^\/+/, '') }}
          resizeMode="contain"
          style={styles.picture}
          onError={() => setFailed(true)}
          aria-hidden
        />
      ) : (
        <AppText variant="heading4" tone="accent">
          {[...name][0] ?? '؟'}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  dimmed: { opacity: 0.6 },
  texts: { flex: 1, minWidth: 0 },
  logo: {
    width: LOGO_SIZE,
    height: LOGO_SIZE,
    borderRadius: LOGO_SIZE / 2,
    borderWidth: 1,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  picture: { width: '100%', height: '100%' },
});
