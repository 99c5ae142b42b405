import { toLatinDigits } from '@/core/text/digits';
import { OTP_LENGTH } from '../signIn/rules';

export const PASSWORD_ROUTE = '/settings-password';

export type PasswordForm = { otp: string; newPassword: string; confirmPassword: string };

const CODE = new RegExp(`^[0-9]{${OTP_LENGTH}}$`);

const otpDigits = (otp: string) => toLatinDigits(otp.trim());

/** The first thing wrong with the form, or null. The service judges the strength of the password. */
export function passwordProblem({ otp, newPassword, confirmPassword }: PasswordForm): string | null {
  if (!CODE.test(otpDigits(otp))) return `کد پیامکی ${OTP_LENGTH} رقمی را وارد کنید.`;
  if (newPassword === '') return 'رمز عبور جدید را وارد کنید.';
  if (confirmPassword !== newPassword) return 'تکرار رمز عبور با رمز جدید یکسان نیست.';
  return null;
}

/** The service reads the code of this call as a number. */
export const otpNumber = (otp: string) => Number(otpDigits(otp));
