import { unstable_useIsNavigating as useIsNavigating, usePathname, useRouter } from 'expo-router';
import { useLayoutEffect } from 'react';
import { isSellerAccount, useAccess } from '@/core/session/access';
import { useSession } from '@/core/session/SessionProvider';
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
  // Most accounts tell their side themselves, without their roles.
  const side = ownerTypeCode && (isSellerAccount(ownerTypeCode, []) ? 'seller' : 'buyer');
  // Asked along with the rights, not after them: this is where everybody waits in the morning.
  useHomeResolve(side === 'seller');
  // A manager whose business is not set up yet is being led away from here.
  if (isLockedIntoOnboarding(setup?.summary)) return null;
  if (side === 'buyer') return <ToCatalog />;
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
  const isNavigating = useIsNavigating();
  // Whoever tapped something already is on the way there, while the path still says otherwise. A layout effect, so that
  // no tap comes between the drawing and this.
  useLayoutEffect(() => {
    if (path === '/' && !isNavigating) router.replace('/seller-catalog');
  }, [path, isNavigating, router]);
  return null;
}
