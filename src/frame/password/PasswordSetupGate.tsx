import { usePathname, useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { showToast } from '@/design/feedback/toast';
import { takePasswordSetup } from '../signIn/passwordSetup';
import { PASSWORD_ROUTE } from './rules';

export const PASSWORD_SETUP_MESSAGE = 'لطفا برای کاربری خود رمز عبور قرار دهید';

/** The landing screen may send the user on at the same moment, so the way counts as taken a little later. */
const ARRIVAL_MS = 1000;
/** Where the password screen itself leads, back or done. */
const EXIT_ROUTE = '/settings';

/** Leads a user who has no password yet to the password screen, once after the sign-in. */
export function PasswordSetupGate() {
  const router = useRouter();
  const path = usePathname();
  const isLeading = useRef(false);
  const lastPath = useRef<string | null>(null);

  useEffect(() => {
    if (!takePasswordSetup()) return;
    isLeading.current = true;
    showToast(PASSWORD_SETUP_MESSAGE, 'info');
  }, []);

  const lead = useEffectEvent(() => router.navigate(PASSWORD_ROUTE));
  useEffect(() => {
    if (lastPath.current === PASSWORD_ROUTE && path === EXIT_ROUTE) isLeading.current = false;
    lastPath.current = path;
    if (!isLeading.current) return;
    if (path !== PASSWORD_ROUTE) {
      lead();
      return;
    }
    const arrival = setTimeout(() => {
      isLeading.current = false;
    }, ARRIVAL_MS);
    return () => clearTimeout(arrival);
  }, [path]);

  return null;
}
