import { usePathname, useRouter } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { useAccess } from '@/core/session/access';
import { showToast } from '@/design/feedback/toast';
import { takePasswordSetup } from '../signIn/passwordSetup';
import { PASSWORD_ROUTE } from './rules';

export const PASSWORD_SETUP_MESSAGE = 'لطفا برای کاربری خود رمز عبور قرار دهید';

/** Leads a user who has no password yet to the password screen, once after the sign-in. */
export function PasswordSetupGate() {
  const router = useRouter();
  const path = usePathname();
  const { ready, failed, isSeller } = useAccess();
  // The first screen sends buyers on. Led away any sooner, they would be sent on from the password screen.
  const hasLanded = path !== '/' || failed || (ready && isSeller);

  const lead = useEffectEvent(() => router.navigate(PASSWORD_ROUTE));
  useEffect(() => {
    if (!hasLanded || !takePasswordSetup()) return;
    showToast(PASSWORD_SETUP_MESSAGE, 'info');
    lead();
  }, [hasLanded]);

  return null;
}
