/*
 * Draws the bar above the tab screens from two sources: the session, which is there at once, and
 * the fetched profile, which refines it when it arrives. Name, business line, initials and picture
 * are all worked out from the two together, so the bar has something to show before the profile is
 * loaded. The names lead to the settings and the avatar to the notifications. The unread number is
 * handed in by the parent and appears both on the badge and in the spoken label.
 */
import { router } from 'expo-router';
import { Image, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useServerImage } from '@/core/http/serverImages';
import { useSession } from '@/core/session/SessionProvider';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { Avatar } from '@/design/figures/Avatar';
import { CountBadge } from '@/design/layout/CountBadge';
import { StepsAside } from '@/design/layout/StepsAside';
import { useTheme } from '@/design/theme';
import { businessLine, displayName, initials, useProfile } from '../account/profile';
import { brandLogo, LOGO_ASPECT_RATIO } from '../start/brandLogo';
import { fa } from '../start/texts';

/**
 * The width follows from this and the logo's aspect ratio.
 */
const LOGO_HEIGHT = 40;
/**
 * Widens the touch area of the avatar by this much on each side, as far as its badge sticks out.
 */
const AVATAR_REACH = 6;

/**
 * The badge is a mere figure, so the label puts the number into words; at 0 it is the plain title.
 */
const unreadLabelOf = (unread: number) =>
  unread > 0 ? `${fa.tabs.notifications}، ${toPersianDigits(unread)} پیام خوانده‌نشده` : fa.tabs.notifications;

/** The bar above every tab screen: the brand, who is signed in for which business, and the inbox. */
export function AppHeader({ unread = 0 }: { unread?: number }) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  // The session's profile describes the business, so it is renamed here to keep it apart from the
  // person's profile below.
  const { user, profile: business } = useSession();
  const { data: profile } = useProfile();
  // With || an empty text counts as no picture too, and the session's picture is used.
  const avatar = useServerImage(profile?.profileImage || user?.profileImage);
  // Later spreads win, so the fetched profile overrides the session, even with an empty or null
  // field. The mobile number is therefore chosen again afterwards: '' in the profile leaves the
  // number of the session in place.
  const person = {
    ...user,
    ...profile,
    mobileNumber: profile?.mobileNumber || user?.mobileNumber,
  };
  const name = displayName(person);
  // A business name of nothing but spaces is trimmed to '' and gives way to the line made from the
  // session's title. If that is empty as well, the second text is left out.
  const line = profile?.ownerBusinessName?.trim() || businessLine(business?.title, name);

  return (
    <View testID="app-header" style={{ paddingTop: insets.top, backgroundColor: theme.color.bgSurface }}>
      <StepsAside
        style={[
          styles.header,
          {
            gap: theme.space[3],
            paddingVertical: theme.space[2],
            paddingHorizontal: theme.space[4],
            borderColor: theme.color.borderSubtle,
          },
        ]}
      >
        {brandLogo && (
          <Image
            testID="app-header-logo"
            source={brandLogo}
            resizeMode="contain"
            accessibilityLabel={fa.app.name}
            style={styles.logo}
          />
        )}
        <View style={[styles.account, { gap: theme.space[3] }]}>
          <Pressable
            testID="btn-header-user"
            accessibilityRole="button"
            accessibilityLabel={[name, line].filter(Boolean).join('، ')}
            accessibilityHint={fa.header.userHint}
            onPress={() => router.navigate('/settings')}
            style={({ pressed }) => [styles.names, pressed && styles.pressed]}
          >
            <AppText variant="label" numberOfLines={1}>
              {name}
            </AppText>
            {!!line && (
              <AppText variant="caption" tone="muted" numberOfLines={1}>
                {line}
              </AppText>
            )}
          </Pressable>
          <Pressable
            testID="btn-header-notifications"
            accessibilityRole="button"
            accessibilityLabel={unreadLabelOf(unread)}
            hitSlop={AVATAR_REACH}
            onPress={() => router.navigate('/notifications')}
            style={({ pressed }) => pressed && styles.pressed}
          >
            <Avatar testID="app-header-avatar" initials={initials(person)} source={avatar} />
            <View style={styles.badge}>
              <CountBadge testID="app-header-unread" count={unread} />
            </View>
          </Pressable>
        </View>
      </StepsAside>
    </View>
  );
}

/**
 * The account side and the names in it may shrink, so a long name is cut to one line instead of
 * pushing the avatar out. The badge is placed by "end", which follows the writing direction.
 */
const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  logo: { width: LOGO_HEIGHT * LOGO_ASPECT_RATIO, height: LOGO_HEIGHT },
  account: { flexShrink: 1, flexDirection: 'row', alignItems: 'center' },
  names: { flexShrink: 1, alignItems: 'flex-end' },
  pressed: { opacity: 0.7 },
  badge: { position: 'absolute', top: -6, end: -6 },
});
