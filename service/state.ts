/*
 * Builds the in-memory state of one running service. createState makes fresh maps on each call, so
 * two states share no sessions or codes. A sign-in puts an access token and a refresh token on one
 * Session object, and that object's identity is what later finds all its tokens. Captchas are kept
 * by id and sent codes by mobile number. Expiry is judged when an entry is read; no timer removes
 * old entries.
 */
import { randomBytes, randomInt } from 'node:crypto';
import type { AppVersionReply } from '../src/fixtures/appUpdate';
import { type Account, type Business, createAccounts } from './accounts';

const DEFAULT_LIFETIME_SECONDS = 1440 * 60;
const CODE_LIFETIME_MS = 120_000;
const CAPTCHA_LIFETIME_MS = 300_000;

/** What a bearer token stands for. Every sign-in and account switch starts a session of its own. */
export type Session = { account: Account; business: Business };

export type Device = { deviceId: string; pushToken: string; [field: string]: unknown };
type Code = { code: string; forPassword: boolean; expiresAt: number };

const newToken = () => randomBytes(24).toString('base64url');
/**
 * The upper bound of randomInt is exclusive, so this gives 1000 to 9999 and the text has no
 * leading zero.
 */
const fourDigits = () => String(randomInt(1000, 10_000));

function createSessions() {
  const accessTokens = new Map<string, { session: Session; expiresAt: number }>();
  const refreshTokens = new Map<string, Session>();
  let lifetimeSeconds = DEFAULT_LIFETIME_SECONDS;

  // Expiry is fixed here, so a later setLifetime changes only tokens issued after it. A lifetime
  // of 90 seconds is reported as 1.5 minutes.
  function issue(session: Session) {
    const token = newToken();
    const refreshToken = newToken();
    accessTokens.set(token, { session, expiresAt: Date.now() + lifetimeSeconds * 1000 });
    refreshTokens.set(refreshToken, session);
    return { token, refreshToken, expiresInMinutes: lifetimeSeconds / 60 };
  }

  return {
    start: (account: Account, business: Business) => issue({ account, business }),
    sessionOf(token: string) {
      const access = accessTokens.get(token);
      return access && access.expiresAt > Date.now() ? access.session : undefined;
    },
    /** A refresh token serves once. Access tokens given before live on until they expire. */
    refresh(refreshToken: string) {
      const session = refreshTokens.get(refreshToken);
      refreshTokens.delete(refreshToken);
      // The new pair carries the same Session object, so end still finds tokens from before and
      // after a refresh.
      return session && issue(session);
    },
    end(session: Session) {
      // Compares by reference: an equal account and business in another session keeps its tokens.
      for (const [token, access] of accessTokens) if (access.session === session) accessTokens.delete(token);
      for (const [token, owner] of refreshTokens) if (owner === session) refreshTokens.delete(token);
    },
    // Refresh tokens stay, so a client can still get a new pair.
    expireAccessTokens: () => accessTokens.clear(),
    revokeRefreshTokens: () => refreshTokens.clear(),
    setLifetime(seconds: number) {
      lifetimeSeconds = seconds;
    },
  };
}

function createCodes() {
  const captchas = new Map<string, { answer: string; expiresAt: number }>();
  const codes = new Map<string, Code>();
  let lastCaptcha: { captchaId: string; answer: string } | null = null;

  return {
    newCaptcha() {
      lastCaptcha = { captchaId: newToken(), answer: fourDigits() };
      const { captchaId, answer } = lastCaptcha;
      captchas.set(captchaId, { answer, expiresAt: Date.now() + CAPTCHA_LIFETIME_MS });
      return lastCaptcha;
    },
    /** Right or wrong, a captcha takes one answer. */
    takeCaptcha(captchaId: string, answer: string) {
      const captcha = captchas.get(captchaId);
      // Goes before the check, so a wrong answer uses the captcha up too.
      captchas.delete(captchaId);
      return !!captcha && captcha.expiresAt > Date.now() && captcha.answer === answer;
    },
    send(mobileNumber: string, forPassword: boolean) {
      const code = fourDigits();
      // One entry a number: a new code replaces the earlier one, even if that was sent for the
      // other purpose.
      codes.set(mobileNumber, { code, forPassword, expiresAt: Date.now() + CODE_LIFETIME_MS });
      return code;
    },
    /** The code stays valid until it is forgotten: choosing a business sends it a second time. */
    isRight(mobileNumber: string, code: string, forPassword: boolean) {
      const sent = codes.get(mobileNumber);
      return !!sent && sent.expiresAt > Date.now() && sent.forPassword === forPassword && sent.code === code;
    },
    forget: (mobileNumber: string) => codes.delete(mobileNumber),
    lastCaptcha: () => lastCaptcha,
    // Lists codes that have expired as well, until they are forgotten or replaced.
    sentCodes: () => Object.fromEntries([...codes].map(([mobile, { code }]) => [mobile, code])),
  };
}

/** Everything that one running service remembers. */
export function createState() {
  return {
    accounts: createAccounts(),
    sessions: createSessions(),
    codes: createCodes(),
    devices: new Map<string, Device & { userId: string }>(),
    registrations: [] as Record<string, unknown>[],
    /** Laid over the published version policy; without it the installed version is the newest. */
    versionPolicy: undefined as Partial<AppVersionReply> | undefined,
  };
}

export type State = ReturnType<typeof createState>;
