import { AppState } from 'react-native';
import { useObservable } from '@/core/observable';
import { screenCover } from '@/core/session/screenCover';
import { deviceAuth } from '@/platform/deviceAuth';
import { createStoredChoice } from '../start/storedChoice';

export const LOCK_AVAILABLE: boolean = true;
export const LOCK_AFTER_MS = 300_000;

/** "unknown" when the phone does not answer. */
export type LockSupport = 'biometric' | 'deviceCredential' | 'none' | 'unknown';
export type UnlockResult = { success: true } | { success: false; error: string };

const TEXTS = {
  cancel: 'انصراف',
  lockout: 'تلاش‌های ناموفق زیاد بود؛ کمی بعد دوباره امتحان کنید یا از رمز گوشی استفاده کنید.',
  notEnrolled: 'روی این گوشی قفل صفحه یا اثر انگشت تعریف نشده است.',
  failed: 'قفل باز نشد؛ دوباره امتحان کنید.',
} as const;

const SUPPORT_OF_LEVEL = {
  none: 'none',
  secret: 'deviceCredential',
  biometricWeak: 'biometric',
  biometricStrong: 'biometric',
} as const;

export async function lockSupport(): Promise<LockSupport> {
  try {
    return SUPPORT_OF_LEVEL[await deviceAuth.enrolledLevel()];
  } catch {
    return 'unknown';
  }
}

function whenInFront(): Promise<void> {
  if (AppState.currentState !== 'background') return Promise.resolve();
  return new Promise((resolve) => {
    const subscription = AppState.addEventListener('change', (state) => {
      if (state !== 'active') return;
      subscription.remove();
      resolve();
    });
  });
}

/** Waits until the app is in front: Android shows no question before, and never answers it. */
export async function authenticate(promptMessage: string): Promise<UnlockResult> {
  await whenInFront();
  try {
    return await deviceAuth.authenticate({ promptMessage, cancelLabel: TEXTS.cancel });
  } catch {
    return { success: false, error: 'unknown' };
  }
}

export function unlockFailureText(code: string | null | undefined): string | null {
  switch (code) {
    case null:
    case undefined:
    case 'user_cancel':
    case 'system_cancel':
    case 'app_cancel':
      return null;
    case 'lockout':
      return TEXTS.lockout;
    case 'not_enrolled':
    case 'passcode_not_set':
    case 'not_available':
      return TEXTS.notEnrolled;
    default:
      return TEXTS.failed;
  }
}

type ResumeState = {
  enabled: boolean;
  signedIn: boolean;
  backgroundedAt: number | null;
  now: number;
  /** How long the phone itself was awake meanwhile, whatever its clock says. */
  awakeMs?: number;
};

/** The clock can be set back, and the other count stands still while the phone sleeps: the longer one counts. */
export function shouldLockOnResume({ enabled, signedIn, backgroundedAt, now, awakeMs = 0 }: ResumeState) {
  if (!enabled || !signedIn || backgroundedAt === null) return false;
  return now < backgroundedAt || Math.max(now - backgroundedAt, awakeMs) >= LOCK_AFTER_MS;
}

const choice = createStoredChoice<boolean>({
  key: 'appLock',
  parse: (text) => text === 'on',
  format: (on) => (on ? 'on' : null),
});

export function useAppLock(): { enabled: boolean; loaded: boolean } {
  const { value, loaded } = choice.useChoice();
  return LOCK_AVAILABLE ? { enabled: value, loaded } : { enabled: false, loaded: true };
}

export const setAppLockEnabled = (enabled: boolean) => choice.choose(enabled && LOCK_AVAILABLE);

export function setLockShown(shown: boolean): void {
  if (shown !== screenCover.get()) screenCover.set(shown);
}

/** Whether the lock, or the cover in whose place it may yet come, hides the app. */
export const useLockShown = () => useObservable(screenCover);
