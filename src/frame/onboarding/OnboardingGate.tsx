import { useQueryClient } from '@tanstack/react-query';
import { usePathname, useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { setApiHandlers } from '@/core/http/services';
import { useSession } from '@/core/session/SessionProvider';
import { showToast } from '@/design/feedback/toast';
import { ONBOARDING_ROUTE } from '../navigation/menuRoutes';
import {
  isAtRoute,
  isLockedIntoOnboarding,
  isOnboardingAllowedRoute,
  onboardingKeys,
  PROFILE_ROUTE,
  useOnboarding,
} from './onboarding';

const SETTINGS_ROUTE = '/settings';

/**
 * Keeps a manager inside the setup until it is finished, and leads everybody there whom the service refuses
 * for want of it.
 */
export function OnboardingGate() {
  const router = useRouter();
  const path = usePathname();
  const client = useQueryClient();
  const { status, profile } = useSession();
  const { data } = useOnboarding(status === 'signedIn');
  const isAtOnboarding = isAtRoute(path, ONBOARDING_ROUTE);
  const isLocked = isLockedIntoOnboarding(data?.summary);
  const isAstray = isLocked && !isOnboardingAllowedRoute(path);
  const hasLed = useRef(false);

  const leadTo = useEffectEvent((route: string) => {
    // Replacing a screen above the tabs would put a second set of tabs in its place.
    if (router.canDismiss()) router.dismissAll();
    router.replace(route);
  });

  useEffect(() => {
    // The header's user button opens the settings. Someone who is held here finds the profile instead,
    // the one place left to sign out or change the account.
    if (isAstray) leadTo(isAtRoute(path, SETTINGS_ROUTE) ? PROFILE_ROUTE : ONBOARDING_ROUTE);
  }, [isAstray, path]);

  useEffect(() => {
    if (isAtOnboarding) hasLed.current = false;
  }, [isAtOnboarding]);

  const onRefused = useEffectEvent((message: string) => {
    client.invalidateQueries({ queryKey: onboardingKeys.root(profile?.shopId) });
    // Many requests are refused at once; one of them is enough to lead the user. A late one must not take a manager away
    // from a form of the setup, or from the profile.
    if (hasLed.current || isAtOnboarding || (isLocked && !isAstray)) return;
    hasLed.current = true;
    showToast(message, 'warning');
    leadTo(ONBOARDING_ROUTE);
  });

  useEffect(() => {
    setApiHandlers({ onOnboardingRequired: (message) => onRefused(message) });
    return () => setApiHandlers({ onOnboardingRequired() {} });
  }, []);

  return null;
}
