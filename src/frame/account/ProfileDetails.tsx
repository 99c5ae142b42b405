/*
 * Shows the signed-in person as an identity card with picture, name and number, followed by a card
 * of labelled details. The profile query drives everything: QueryView takes the failure text and
 * two skeletons, and a result without a profile gives an empty state in place of both cards. The
 * account type comes from a hook of its own and is merged into the rows by profileRows. Whatever
 * the caller passes in is placed between the two cards, so it appears only once a profile is
 * there.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useServerImage } from '@/core/http/serverImages';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Avatar } from '@/design/figures/Avatar';
import { MISSING } from '@/design/format/money';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import {
  initials,
  type ProfileRow,
  profileDisplayName,
  profileRows,
  type UserProfile,
  useCurrentAccountType,
  useProfile,
} from './profile';

const TEXTS = {
  user: 'پروفایل کاربری',
  details: 'مشخصات کاربری',
  failed: 'دریافت مشخصات کاربری انجام نشد.',
  none: 'مشخصات کاربری پیدا نشد',
  notGiven: 'ثبت نشده',
} as const;

const AVATAR_SIZE = 72;

/** Who is signed in; `afterIdentity` stands between the person and the details. */
export function ProfileDetails({ afterIdentity }: { afterIdentity?: ReactNode }) {
  const accountType = useCurrentAccountType();
  return (
    <QueryView query={useProfile()} failed={TEXTS.failed} skeletons={[120, 200]}>
      {(profile) =>
        profile ? (
          <>
            <IdentityCard profile={profile} />
            {afterIdentity}
            <DetailsCard rows={profileRows(profile, accountType)} />
          </>
        ) : (
          <EmptyState title={TEXTS.none} />
        )
      }
    </QueryView>
  );
}

/**
 * Each line has space[3] of padding above and below, so the negative bottom margin takes back the
 * padding under the last one and the card does not end in a double gap. Labels serve as React keys
 * and so must differ within one profile.
 */
function DetailsCard({ rows }: { rows: readonly ProfileRow[] }) {
  const { space } = useTheme();
  return (
    <Card testID="card-profile-info" title={TEXTS.details}>
      <View style={{ marginBottom: -space[3] }}>
        {rows.map((row, index) => (
          <DetailLine key={row.label} row={row} isFirst={index === 0} />
        ))}
      </View>
    </Card>
  );
}

/**
 * An empty display name falls back to the general title. The double negation turns an empty number
 * into false, because a bare empty string outside a text element is an error in React Native.
 */
function IdentityCard({ profile }: { profile: UserProfile }) {
  const { space } = useTheme();
  const picture = useServerImage(profile.profileImage);
  return (
    <Card testID="card-profile-identity">
      <View style={[styles.identity, { gap: space[4] }]}>
        <Avatar testID="profile-avatar" size={AVATAR_SIZE} initials={initials(profile)} source={picture} />
        <View style={[styles.value, { gap: space[1] }]}>
          <AppText variant="heading3" numberOfLines={2}>
            {profileDisplayName(profile) || TEXTS.user}
          </AppText>
          {!!profile.mobileNumber && (
            <AppText {...DIRECTION.ltr} variant="label" tone="muted">
              {profile.mobileNumber}
            </AppText>
          )}
        </View>
      </View>
    </Card>
  );
}

/**
 * The line is a single accessible element, so a screen reader gets label and value as one
 * sentence, with words instead of the visual placeholder when the value is null. Only values
 * marked ltr have their digits converted here; others are shown as they come.
 */
function DetailLine({ row: { label, value, ltr }, isFirst }: { row: ProfileRow; isFirst: boolean }) {
  const { color, space } = useTheme();
  return (
    <View
      accessible
      accessibilityLabel={`${label}: ${value ?? TEXTS.notGiven}`}
      style={[
        styles.line,
        { paddingVertical: space[3], borderColor: color.borderSubtle },
        !isFirst && styles.ruled,
      ]}
    >
      <AppText variant="label" tone="muted" style={styles.label}>
        {`${label}:`}
      </AppText>
      <View style={styles.value}>
        {value && ltr ? (
          <AppText {...DIRECTION.ltr} variant="label">
            {toPersianDigits(value)}
          </AppText>
        ) : (
          <AppText variant="label">{value || MISSING}</AppText>
        )}
      </View>
    </View>
  );
}

/**
 * The fixed label width makes the values of all lines start at the same edge.
 */
const styles = StyleSheet.create({
  identity: { flexDirection: 'row', alignItems: 'center' },
  line: { flexDirection: 'row' },
  ruled: { borderTopWidth: StyleSheet.hairlineWidth },
  label: { width: 156 },
  // Texts as wide as they are: those that run left to right then begin at the right edge too.
  value: { flex: 1, minWidth: 0, alignItems: 'flex-start' },
});
