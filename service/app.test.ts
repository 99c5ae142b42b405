/*
 * Follows people through the service from signing in to reading back a file they sent. Most tests
 * call start, which builds a service with the control paths open and takes a token with each
 * request, so one test can act for several people. The control paths give the captcha's answer,
 * end tokens, set rules and show the log. A code therefore takes three steps in order: fetch a
 * captcha, read its answer from the control state, then ask for the code.
 */
import { BUYER, PASSWORD, shopIdOf } from './accounts';
import { createService } from './app';
import { seededOrderId } from './books/seed';
import { createTestClient } from './testClient';

/** Asks with whichever token it is given. */
function start(service = createService({ control: true })) {
  // The default service is created anew at each call of start, so tokens, codes and rules of one
  // test do not reach the next.
  const { withToken } = createTestClient(service);
  return (method: string, path: string, body?: object, token?: string) =>
    withToken(token)(method, path, body);
}

type Ask = ReturnType<typeof start>;
type SignedIn = { token: string; refreshToken: string; ownerTypeCode: string; haveToChangePassword: boolean };
type Profile = { shopId: string; ownerUserInfoId: string; isCurrent?: boolean };

const signIn = async (call: Ask, mobileNumber: string, password = PASSWORD): Promise<SignedIn> =>
  (await call('POST', 'sec/login', { mobileNumber, password })).data;

/**
 * Returns the code itself, which the reply carries as its data. changePassword settles what the
 * code is good for: signing in or setting a password.
 */
async function sendCode(call: Ask, mobileNumber: string, changePassword = false): Promise<string> {
  const { captchaId } = (await call('GET', 'sec/captcha')).data as { captchaId: string };
  // Must follow the captcha request, since the answer belongs to the captcha that was just made.
  const { captcha } = (await call('GET', '/control/state')).data as { captcha: { answer: string } };
  const body = { mobileNumber, captchaId, captchaAnswer: captcha.answer, changePassword };
  return (await call('POST', 'sec/sentOtp', body)).data;
}

// Gives Date.now back its real clock after the test that moves it.
afterEach(() => jest.restoreAllMocks());

test('a password signs in to the only business; wrong ones and missing tokens are refused', async () => {
  const call = start();
  expect(await call('POST', 'sec/login', { mobileNumber: '09120000001', password: 'x' })).toMatchObject({
    status: 401,
    success: false,
  });
  // The same number as above in Persian digits: the service has to treat both as one.
  const { token, ownerTypeCode } = await signIn(call, '۰۹۱۲۰۰۰۰۰۰۱');
  expect(ownerTypeCode).toBe('buyer');
  expect((await call('GET', 'user/menus')).status).toBe(401);
  expect((await call('GET', 'user/menus', undefined, token)).status).toBe(200);
  await call('POST', 'sec/logout', undefined, token);
  expect((await call('GET', 'user/menus', undefined, token)).status).toBe(401);
});

test('a code needs a right captcha, serves the choice of a business too, and expires', async () => {
  const call = start();
  const mobileNumber = '09120000004';
  const { captchaId } = (await call('GET', 'sec/captcha')).data as { captchaId: string };
  expect((await call('POST', 'sec/sentOtp', { mobileNumber, captchaId, captchaAnswer: '0' })).status).toBe(
    400,
  );

  const otp = await sendCode(call, mobileNumber);
  // A wrong code does not use up the right one, which is accepted on the next line.
  expect((await call('POST', 'sec/login', { mobileNumber, otp: '0000' })).status).toBe(401);
  // With two businesses the first login answers with the choice instead of a token, and the code
  // stays good for the second login.
  const profiles = (await call('POST', 'sec/login', { mobileNumber, otp })).data as Profile[];
  expect(profiles).toHaveLength(2);
  const chosen = { mobileNumber, otp, ...profiles[1] };
  expect((await call('POST', 'sec/login', chosen)).data).toMatchObject({ ownerTypeCode: 'buyer' });
  // That login spent the code, so the very same request now fails.
  expect((await call('POST', 'sec/login', chosen)).status).toBe(401);

  const late = await sendCode(call, mobileNumber);
  const now = Date.now();
  // The clock jumps 121 seconds past the sending of the code, by which time it must have expired.
  jest.spyOn(Date, 'now').mockReturnValue(now + 121_000);
  expect((await call('POST', 'sec/login', { mobileNumber, otp: late })).status).toBe(401);
});

test('tokens expire, a refresh token serves once, and revoked ones are refused', async () => {
  const call = start();
  const first = await signIn(call, '09120000002');
  // Ends the access tokens alone: the refresh token of the same login still works below.
  await call('POST', '/control/tokens', { expireAccess: true });
  expect((await call('GET', 'user/profile', undefined, first.token)).status).toBe(401);

  const refresh = ({ refreshToken }: SignedIn) => call('POST', 'sec/refreshToken', { refreshToken });
  const second = (await refresh(first)).data as SignedIn;
  expect((await call('GET', 'user/profile', undefined, second.token)).status).toBe(200);
  // The first refresh has used this token up; only the one that came with the second login data
  // can go on.
  expect((await refresh(first)).status).toBe(401);
  // Two effects in one request: refresh tokens already given out are revoked, and access tokens
  // issued from now on have no lifetime. That is why the fresh login below gets a token that is
  // refused at once.
  await call('POST', '/control/tokens', { revokeRefresh: true, lifetimeSeconds: 0 });
  expect((await refresh(second)).status).toBe(401);
  const { token } = await signIn(call, '09120000002');
  expect((await call('GET', 'user/profile', undefined, token)).status).toBe(401);
});

test('a switch moves to the other business and to no one else’s', async () => {
  const call = start();
  const mobileNumber = '09120000004';
  const [seller] = (await call('POST', 'sec/login', { mobileNumber, password: PASSWORD })).data as Profile[];
  // The chosen profile goes along with the password, because this person has two businesses and
  // would otherwise get the choice again.
  const login = { mobileNumber, password: PASSWORD, ...seller };
  const { token } = (await call('POST', 'sec/login', login)).data as SignedIn;
  const profiles = (await call('GET', 'sec/profiles', undefined, token)).data as Profile[];
  expect(profiles.map(({ isCurrent }) => isCurrent)).toEqual([true, false]);

  const switched = (await call('POST', 'sec/switchContext', profiles[1], token)).data as SignedIn;
  expect((await call('POST', 'sec/check', undefined, switched.token)).data).toMatchObject({
    shopId: profiles[1]?.shopId,
    roleList: ['ShoppingCart'],
  });
  const other = await signIn(call, '09120000001');
  // The profile is a real one but belongs to another person, hence 403 and not 401.
  expect((await call('POST', 'sec/switchContext', profiles[1], other.token)).status).toBe(403);
});

test('a password set with a code of its own replaces the old one', async () => {
  const call = start();
  const mobileNumber = '09120000005';
  const { token, haveToChangePassword } = await signIn(call, mobileNumber);
  expect(haveToChangePassword).toBe(true);
  // Asks for a new code each time. One sent for signing in is refused with 400, and one sent for
  // the password is accepted. It is passed as a number, so the service has to take that as well as
  // text.
  const change = async (forPassword: boolean) => {
    const otp = Number(await sendCode(call, mobileNumber, forPassword));
    return call('POST', 'sec/changePassword', { otp, newPassword: 'new', confirmPassword: 'new' }, token);
  };
  expect((await change(false)).status).toBe(400);
  expect((await change(true)).status).toBe(200);
  expect((await signIn(call, mobileNumber, 'new')).haveToChangePassword).toBe(false);
});

test('an unfinished business is refused with 428 until its steps are done, and keeps them to itself', async () => {
  const call = start();
  const { token } = await signIn(call, '09120000003');
  const put = (step: string, action: string) => call('PUT', `buz/onboarding/${step}`, { action }, token);
  // No such path exists, yet the answer is 428: the check for the setup comes before the search
  // for a route. The 404 at the end of the test shows that the check has let the request through.
  expect(await call('GET', 'sal/anything', undefined, token)).toMatchObject({
    status: 428,
    data: { title: 'OnboardingRequiredException' },
  });
  await call('POST', 'fin/account/default', {}, token);
  await put('bank-branches', 'confirm');
  // A deferred step is no longer open, so the setup counts as complete with two of them put off.
  expect((await put('bank-accounts', 'defer')).data).toMatchObject({
    header: { isComplete: true, openCount: 0, deferredCount: 2 },
  });
  expect((await call('GET', 'sal/anything', undefined, token)).status).toBe(404);
});

test('messages stay seen, for their own business only', async () => {
  const call = start();
  const [buyer, seller] = [await signIn(call, '09120000001'), await signIn(call, '09120000002')];
  await call('PUT', 'user/message/seen/dev-2', undefined, buyer.token);
  const unseen = async ({ token }: SignedIn) =>
    ((await call('GET', 'user/message/list', undefined, token)).data as { isSeen: boolean }[]).filter(
      ({ isSeen }) => !isSeen,
    ).length;
  // Both begin with three unseen messages. The buyer has read one, and the seller's count must not
  // change.
  expect([await unseen(buyer), await unseen(seller)]).toEqual([2, 3]);
});

test('a rule befalls the given number of matching requests, and the log shows them', async () => {
  const call = start();
  const { token } = await signIn(call, '09120000001');
  // The method is given in small letters and still has to match GET. The rule is used up after two
  // requests, so the third gets its ordinary answer.
  await call('POST', '/control/rules', { path: '/erp/api/user/*', method: 'get', status: 503, times: 2 });
  const statuses = [];
  for (let i = 0; i < 3; i++) statuses.push((await call('GET', 'user/menus', undefined, token)).status);
  expect(statuses).toEqual([503, 503, 200]);
  const { log } = (await call('GET', '/control/state')).data as { log: { path: string; status: number }[] };
  expect(log.filter(({ path }) => path === '/erp/api/user/menus').map(({ status }) => status)).toEqual(
    statuses,
  );
  expect(JSON.stringify(log)).not.toContain(token);

  // A reset also forgets the sessions, so a token that worked a moment ago is refused.
  await call('POST', '/control/reset');
  expect((await call('GET', 'user/menus', undefined, token)).status).toBe(401);
  // A service created without control has no such paths at all.
  expect((await createService().request('/control/state')).status).toBe(404);
});

test('a file that was sent is read again under its server path', async () => {
  const { service, tokenOf, withToken } = createTestClient();
  const token = await tokenOf(BUYER);
  const call = withToken(token);
  // The id is computed from the shop and the order's number, so the test can name a seeded order
  // without listing any. The shop must be the buyer's own.
  const orderHeaderId = seededOrderId({ shopId: shopIdOf(1) }, 10);
  const payments = await call<[{ orderPaymentId: string }]>('GET', `orderPayment/${orderHeaderId}`);
  const form = new FormData();
  form.append('orderHeaderId', orderHeaderId);
  form.append('id', payments.data[0].orderPaymentId);
  form.append('file', new File(['picture'], 'slip.png', { type: 'image/png' }));
  const path = (await call<string>('POST', 'orderPayment/upload', form)).data;
  // Asks the service directly, since the reply is the file itself and its type and content are
  // read from the raw response.
  const picture = await service.request(`/erp/image/${path}`, {
    headers: { authorization: `Bearer ${token}` },
  });
  expect([picture.headers.get('content-type'), await picture.text()]).toEqual(['image/png', 'picture']);
});
