/*
 * Puts the profile details and the sign-out row on a page that can be pulled to refresh. The
 * screen calls the profile hook only for refetch and its progress flag, while ProfileDetails calls
 * it again for the data.
 */
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { backOr } from '../navigation/menuRoutes';
import { ProfileDetails } from './ProfileDetails';
import { useProfile } from './profile';
import { SignOutRow } from './SignOutRow';

const TITLE = 'پروفایل کاربری';

export function ProfileScreen() {
  const { refetch, isRefetching } = useProfile();
  return (
    <>
      <ScreenHeader title={TITLE} belowAppHeader onBack={() => backOr('/')} />
      <Screen testID="screen-profile" insetTop={false} onRefresh={() => refetch()} refreshing={isRefetching}>
        <ProfileDetails />
        <SignOutRow testID="btn-profile-sign-out" />
      </Screen>
    </>
  );
}
