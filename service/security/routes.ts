/*
 * Serves the sign-in side of the service: captcha, one-time codes, login, token renewal, profiles
 * and password change. A client fetches a captcha, trades its answer for a code, and logs in with
 * that code or with a password; an account with several businesses must also name one. The
 * handlers share the accounts, sessions and codes held in the service state, so a changed password
 * or a forgotten code counts from the next request on. Routes for a signed-in user take the
 * account or business from the session, not from the body.
 */
import { normalizeMobile, toLatinDigits } from '../../src/core/text/digits';
import { type Account, type Business, menusOf, ownerTypeOf, rolesOf } from '../accounts';
import type { Area } from '../context';
import { captchaPicture } from '../pictures';
import { ok, refuse } from '../replies';
import { readBody, requireSession } from '../requests';

/**
 * An otp that is present decides for login by code, and the password is then not looked at. shopId
 * and ownerUserInfoId name the business and may be left out on the first try.
 */
type LoginBody = {
  otp: string;
  mobileNumber: string;
  password: string;
  shopId: string;
  ownerUserInfoId: string;
};
type ProfileChoice = { shopId?: string; ownerUserInfoId?: string };

const WRONG_CODE = 'کد تایید صحیح نیست یا زمان آن گذشته است.';

/**
 * Both ids must match, so naming just one finds a business only if it lacks the other. The search
 * stays within the account's own businesses, and gives undefined when nothing fits.
 */
const businessOf = (account: Account, { shopId, ownerUserInfoId }: ProfileChoice) =>
  account.businesses.find(
    (business) => business.shopId === shopId && business.ownerUserInfoId === ownerUserInfoId,
  );

const profileRow = ({ shopId, ownerUserInfoId, title, logoUrl, shopTypeDesc }: Business) => ({
  shopId,
  ownerUserInfoId,
  title,
  logoUrl,
  shopTypeDesc,
});

export const securityArea: Area = ({ state, area }) => {
  const { accounts, sessions, codes } = state;
  const sec = area('sec');

  // Takes unknown because the body comes from the client; a missing number is turned into an empty
  // string before it is normalized.
  const accountOf = (mobile: unknown) => {
    const mobileNumber = normalizeMobile(String(mobile ?? ''));
    return accounts.find((account) => account.mobileNumber === mobileNumber);
  };

  // Building this reply also starts a session, so call it only once the business is settled.
  const loginReply = (account: Account, business: Business) => ({
    ...sessions.start(account, business),
    userId: account.userId,
    firstName: account.firstName,
    lastName: account.lastName,
    mobileNumber: account.mobileNumber,
    profileImage: account.profileImage,
    ownerTypeCode: business.ownerTypeCode,
    ownerTypeDesc: ownerTypeOf(business),
    haveToChangePassword: account.mustSetPassword,
    roleList: rolesOf(business),
    menuList: menusOf(business),
  });

  sec.get('captcha', () => {
    const { captchaId, answer } = codes.newCaptcha();
    return ok({ captchaId, imageDataUri: captchaPicture(answer) });
  });

  sec.post('sentOtp', async (c) => {
    const body = await readBody<{
      mobileNumber: string;
      captchaId: string;
      captchaAnswer: string;
      changePassword: boolean;
    }>(c);
    const answer = toLatinDigits(String(body.captchaAnswer ?? ''));
    // The captcha is checked before the account is looked up, so whether a number is registered is
    // told only after a right answer.
    if (!codes.takeCaptcha(String(body.captchaId), answer)) {
      return refuse(400, 'کد امنیتی وارد شده صحیح نمی‌باشد');
    }
    const account = accountOf(body.mobileNumber);
    if (!account) return refuse(400, 'کاربری با این شماره موبایل پیدا نشد.');
    // There is no SMS here: outside production the reply carries the code itself.
    return ok(codes.send(account.mobileNumber, body.changePassword === true));
  });

  sec.post('login', async (c) => {
    const body = await readBody<LoginBody>(c);
    const account = accountOf(body.mobileNumber);
    // An empty otp still counts as a login by code; only undefined and null lead to the password
    // check.
    const byCode = body.otp !== undefined && body.otp !== null;
    if (byCode) {
      // The last argument tells login codes from those for changing a password: false here, true
      // in changePassword.
      if (!account || !codes.isRight(account.mobileNumber, toLatinDigits(String(body.otp)), false)) {
        return refuse(401, WRONG_CODE);
      }
    } else if (!account || account.password !== body.password) {
      return refuse(401, 'شماره موبایل یا رمز عبور صحیح نیست.');
    }
    const [only, ...others] = account.businesses;
    // Three outcomes: a business to enter, null when several exist and none was named, and
    // undefined when the named one is not found or the account has none. With two businesses and
    // no ids, others.length is 1, so the client gets the list to choose from; with one, it is
    // entered directly.
    const business =
      body.shopId || body.ownerUserInfoId ? businessOf(account, body) : others.length ? null : only;
    if (business === null) return ok(account.businesses.map(profileRow));
    if (!business) return refuse(403);
    // The code is forgotten only now, so a client that was sent the list of businesses can log in
    // again with the same code and its choice.
    if (byCode) codes.forget(account.mobileNumber);
    return ok(loginReply(account, business));
  });

  sec.post('refreshToken', async (c) => {
    const { refreshToken } = await readBody<{ refreshToken: string }>(c);
    const tokens = sessions.refresh(String(refreshToken));
    return tokens ? ok(tokens) : refuse(401);
  });

  sec.post('logout', (c) => {
    sessions.end(requireSession(c));
    return ok();
  });

  sec.post('check', (c) => {
    const { business } = requireSession(c);
    // The null default keeps the key in the JSON reply, where an undefined value would be dropped.
    const { shopId, ownerUserInfoId, cartSellerOwnerId = null } = business;
    return ok({ shopId, ownerUserInfoId, cartSellerOwnerId, roleList: rolesOf(business) });
  });

  sec.get('profiles', (c) => {
    const { account, business } = requireSession(c);
    // Compares by identity, which relies on the session holding the very object that is in
    // account.businesses; a copy would leave no row marked as current.
    return ok(account.businesses.map((row) => ({ ...profileRow(row), isCurrent: row === business })));
  });

  sec.post('switchContext', async (c) => {
    const { account } = requireSession(c);
    const business = businessOf(account, await readBody<Required<ProfileChoice>>(c));
    return business ? ok(loginReply(account, business)) : refuse(403);
  });

  sec.post('changePassword', async (c) => {
    const { account } = requireSession(c);
    const { otp, newPassword, confirmPassword } = await readBody<{
      otp: number;
      newPassword: string;
      confirmPassword: string;
    }>(c);
    if (!codes.isRight(account.mobileNumber, String(otp), true)) return refuse(400, WRONG_CODE);
    // The new password is checked before the code is forgotten, so a mismatch can be corrected
    // with the same code.
    if (typeof newPassword !== 'string' || !newPassword || newPassword !== confirmPassword)
      return refuse(400);
    codes.forget(account.mobileNumber);
    account.password = newPassword;
    account.mustSetPassword = false;
    return ok();
  });
};
