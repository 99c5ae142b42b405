import { Redirect } from 'expo-router';
import { useAccess } from '@/core/access';
import { isLockedIntoOnboarding, useOnboarding } from '@/frame/onboarding/onboarding';
import { HomeWelcome } from './HomeWelcome';

/** Where a sign-in lands. Buyers begin among the goods of their suppliers. */
export function HomeTab() {
  const { ready, isSeller } = useAccess();
  const { data: setup, isLoading } = useOnboarding(true);
  // A manager whose business is not set up yet is led away from here, and must not see the screen first.
  if (!ready || isLoading || isLockedIntoOnboarding(setup?.summary)) return null;
  return isSeller ? <HomeWelcome /> : <Redirect href="/seller-catalog" />;
}
