import { toLatinDigits } from '@/core/text/digits';
import { firstMistake } from '@/design/inputs/mistakes';
import { OTP_LENGTH } from '../signIn/rules';

export const PASSWORD_ROUTE = '/settings-password';

export type PasswordForm = { otp: string; newPassword: string; confirmPassword: string };

const CODE = new RegExp(`^[0-9]{${OTP_LENGTH}}$`);

const otpDigits = (otp: string) => toLatinDigits(otp.trim());

/** What is wrong with each field. The service judges the strength of the password. */
export const passwordErrors = ({
  otp,
  newPassword,
  confirmPassword,
}: PasswordForm): Partial<PasswordForm> => ({
  ...(!CODE.test(otpDigits(otp)) && { otp: `کد پیامکی ${OTP_LENGTH} رقمی را وارد کنید.` }),
  ...(newPassword === '' && { newPassword: 'رمز عبور جدید را وارد کنید.' }),
  ...(confirmPassword !== newPassword && { confirmPassword: 'تکرار رمز عبور با رمز جدید یکسان نیست.' }),
});

export const passwordProblem = (form: PasswordForm): string | null => firstMistake(passwordErrors(form));

/** The service reads the code of this call as a number. */
export const otpNumber = (otp: string) => Number(otpDigits(otp));
