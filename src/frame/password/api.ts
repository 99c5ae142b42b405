/*
 * Changes the password and, when an answer is lost, finds out by signing in whether the change
 * took effect. writePassword first settles an earlier unanswered try, then sends the new one. The
 * password of a lost try is noted in flow.unsettled, so every retry must pass the same flow
 * object.
 */
import { ApiError } from '@/core/http/envelope';
import { api } from '@/core/http/services';
import { normalizeMobile } from '@/core/text/digits';
import { isLost, skipToast } from '@/core/writes/failures';
import { setting } from '@/core/writes/kinds';
import { useWrite } from '@/core/writes/useWrite';
import { findLost, isSlow, stopped, type Write, WriteStopped } from '@/core/writes/write';
import { login } from '../signIn/api';
import type { PasswordFlow } from './passwordFlow';

export type ChangePasswordBody = { otp: number; newPassword: string; confirmPassword: string };

const TEXTS = {
  unknown:
    'پاسخی از سرور نرسید و هنوز معلوم نیست که رمز عبور تغییر کرد یا نه. با برقراری ارتباط دوباره بزنید.',
  late: 'پاسخ سرور طول کشید و شاید رمز عبور شما تغییر کرده باشد. کمی بعد دوباره بزنید تا معلوم شود.',
  changedBefore: 'تلاش پیشین شما رمز عبور را تغییر داده است. برای رمزی دیگر، کد تازه بگیرید.',
} as const;

async function changePassword(body: ChangePasswordBody): Promise<void> {
  await api.sec.post('changePassword', body);
}

/** Only a sign-in tells which password holds. The session that it may begin ends at once. */
async function holdsPassword({ mobile }: PasswordFlow, password: string): Promise<boolean> {
  try {
    const outcome = await login({ mobileNumber: normalizeMobile(mobile), password });
    if (outcome.kind === 'signedIn') {
      // The logout carries the token of the trial sign-in, so it ends that session and not the
      // user's own.
      const headers = { Authorization: `Bearer ${outcome.user.token}` };
      await api.sec
        .post('logout', undefined, { headers, skipAuth: true, silentError: true })
        .catch(skipToast);
    }
    return true;
  } catch (error) {
    skipToast(error);
    // Must come before the ApiError check, since a lost answer can be an ApiError too and would
    // then pass for a wrong password.
    if (isLost(error)) throw new WriteStopped(TEXTS.unknown, 'network');
    if (error instanceof ApiError) return false;
    throw error;
  }
}

type PasswordChange = ChangePasswordBody & { flow: PasswordFlow };

const change = setting<PasswordChange, void>({
  // The flow is for local bookkeeping and is taken out of the request body.
  send: ({ flow: _, ...body }) => changePassword(body),
  isHeld: ({ flow, newPassword }) => holdsPassword(flow, newPassword),
  found: () => {},
});

/** Whether an earlier try, whose answer never came, has changed the password to what is asked for now. */
async function wasChanged({ flow, newPassword }: PasswordChange): Promise<boolean> {
  const earlier = flow.unsettled;
  if (earlier === undefined || !(await holdsPassword(flow, earlier))) return false;
  // If the earlier try set 'A' and 'B' is wanted now, the code is already spent, so the write
  // stops here.
  if (earlier !== newPassword) throw stopped(TEXTS.changedBefore);
  return true;
}

/** A code works once: after a lost answer its refusal says nothing about the password. */
export const writePassword: Write<PasswordChange, void> = async (input) => {
  const { flow, newPassword } = input;
  if (await wasChanged(input)) return;
  try {
    await change(input);
  } catch (error) {
    if (!(error instanceof ApiError)) throw error;
    if (!isLost(error)) {
      // The refusal may be due to an earlier try that used the code, so that is checked once more
      // before the note is cleared.
      return findLost(error, async () => {
        if (await wasChanged(input)) return { found: undefined };
        flow.unsettled = undefined;
        return undefined;
      });
    }
    // Noted before anything is thrown, so the next press begins by checking this password.
    flow.unsettled = newPassword;
    if (!isSlow(error)) throw error;
    skipToast(error);
    throw stopped(TEXTS.late, 'timeout');
  }
};

export const useChangePassword = () => useWrite(writePassword, { outdates: [] });
