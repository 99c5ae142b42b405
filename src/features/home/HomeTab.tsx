import { usePathname, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { isSellerAccount, useAccess } from '@/core/access';
import { useSession } from '@/core/SessionProvider';
import { Screen } from '@/design/layout/Screen';
import { AccessWait } from '@/frame/navigation/AccessWait';
import { isLockedIntoOnboarding, useOnboarding } from '@/frame/onboarding/onboarding';
import { HomeBrandStrip } from './HomeBrandStrip';
import { HomeScreen } from './HomeScreen';
import { useHomeResolve } from './queries';

/** Where a sign-in lands. Buyers begin among the goods of their suppliers. */
export function HomeTab() {
  const access = useAccess();
  const { data: setup } = useOnboarding(true);
  const { ownerTypeCode } = useSession().profile ?? {};
  // Asked along with the rights, not after them: this is where everybody waits in the morning.
  useHomeResolve(!!ownerTypeCode && isSellerAccount(ownerTypeCode, []));
  // A manager whose business is not set up yet is being led away from here.
  if (isLockedIntoOnboarding(setup?.summary)) return null;
  if (!access.ready) {
    return (
      <Screen testID="screen-home-loading" insetTop={false}>
        <AccessWait access={access} />
      </Screen>
    );
  }
  return access.isSeller ? <HomeScreen header={<HomeBrandStrip />} /> : <ToCatalog />;
}

/** Goes by the path: the router's own redirect waits for a focus that the first screen of a sign-in is not told of. */
function ToCatalog() {
  const router = useRouter();
  const path = usePathname();
  useEffect(() => {
    if (path === '/') router.replace('/seller-catalog');
  }, [path, router]);
  return null;
}
