import { useMutation } from '@tanstack/react-query';
import { ApiError } from '@/core/http/envelope';
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { MenuItem } from '@/core/session/access';
import { quietNetwork, shownText } from '@/core/writes/failures';

export type LoginMethod = 'password' | 'otp';

/** The mobile number is normalised; the password goes out as typed. */
export type LoginForm = { mobileNumber: string } & ({ password: string } | { otp: string });

/** One business that the mobile number belongs to. */
export type LoginProfile = {
  shopId: string;
  ownerUserInfoId: string;
  /** The business name, " - " and the market name. */
  title: string;
  logoUrl?: string | null;
  shopTypeDesc?: string | null;
};

export type LoginReply = {
  token: string;
  refreshToken: string;
  expiresInMinutes?: number | null;
  userId: string;
  firstName: string;
  lastName: string;
  mobileNumber: string;
  profileImage?: string | null;
  ownerTypeCode?: string | null;
  ownerTypeDesc?: string | null;
  haveToChangePassword?: boolean | null;
  roleList?: string[] | null;
  menuList?: MenuItem[] | null;
};

export type LoginOutcome =
  { kind: 'signedIn'; user: LoginReply } | { kind: 'chooseProfile'; profiles: LoginProfile[] };

export type SessionCheck = { shopId: string; ownerUserInfoId: string; roleList?: string[] };

export type CaptchaReply = { captchaId: string; imageDataUri: string };

type SendOtpBody = {
  mobileNumber: string;
  captchaId: string;
  captchaAnswer: string;
  changePassword?: boolean;
};

/** The service answers a sign-in with the session, or with the businesses to choose from. */
export function interpretLogin(data: unknown): LoginOutcome {
  if (Array.isArray(data)) return { kind: 'chooseProfile', profiles: arrayOf(data) };
  const reply = data as LoginReply | null | undefined;
  return reply?.token ? { kind: 'signedIn', user: reply } : { kind: 'chooseProfile', profiles: [] };
}

export async function fetchCaptcha(): Promise<CaptchaReply> {
  const { data } = await api.sec.get<CaptchaReply>('captcha', { skipAuth: true });
  return data;
}

/** Outside production the reply may be the code itself. */
export async function sendOtp({ changePassword = false, ...body }: SendOtpBody): Promise<unknown> {
  const { data } = await api.sec.post<unknown>('sentOtp', { ...body, changePassword }, { skipAuth: true });
  return data;
}

export async function login(form: LoginForm, profile?: LoginProfile | null): Promise<LoginOutcome> {
  const body = {
    otp: 'otp' in form ? form.otp : undefined,
    mobileNumber: form.mobileNumber,
    shopId: profile?.shopId,
    password: 'password' in form ? form.password : undefined,
    ownerUserInfoId: profile?.ownerUserInfoId,
  };
  const { data } = await api.sec.post<unknown>('login', body, { skipAuth: true });
  return interpretLogin(data);
}

/** The sign-in waits for it. */
const CHECK_TIMEOUT_MS = 5_000;

export async function checkSession(accessToken: string): Promise<SessionCheck> {
  const { data } = await api.sec.post<SessionCheck>('check', undefined, {
    // There is no session yet whose token could be renewed.
    skipAuth: true,
    silentError: true,
    timeout: CHECK_TIMEOUT_MS,
    headers: { Authorization: `Bearer ${accessToken}` },
  });
  return data;
}

export const useCaptcha = () => useMutation({ mutationFn: fetchCaptcha });
export const useSendOtp = () => useMutation({ mutationFn: sendOtp });

/** Why no code was sent, for the screen that shows it. Without a network the next captcha fails too. */
export function sendFailureText(failure: unknown, fallback: string): string {
  if (failure instanceof ApiError && failure.kind === 'network') quietNetwork();
  return shownText(failure, fallback);
}
