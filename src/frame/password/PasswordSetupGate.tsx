import { useRouter } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { showToast } from '@/design/feedback/toast';
import { takePasswordSetup } from '../signIn/passwordSetup';
import { PASSWORD_ROUTE } from './rules';

export const PASSWORD_SETUP_MESSAGE = 'لطفا برای کاربری خود رمز عبور قرار دهید';

/** Leads a user who has no password yet to the password screen, once after the sign-in. */
export function PasswordSetupGate() {
  const router = useRouter();
  const leadToPassword = useEffectEvent(() => {
    if (!takePasswordSetup()) return;
    showToast(PASSWORD_SETUP_MESSAGE, 'info');
    router.navigate(PASSWORD_ROUTE);
  });
  useEffect(() => leadToPassword(), []);
  return null;
}
