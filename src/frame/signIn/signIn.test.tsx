/*
 * Runs the login and code screens against a faked service and checks the requests sent, the stored
 * session and the navigation. Handlers passed to the fake decide each answer, and the recorded
 * bodies are compared afterwards. Several tests hold an answer back through a promise they resolve
 * themselves, which lets them look at the state in between or turn away before it arrives. The
 * route is set before a screen is rendered, since the code screen reads its mobile from there.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AxiosError } from 'axios';
import { api, setApiHandlers } from '@/core/http/services';
import { nextTask } from '@/core/nextTask';
import { accessKeys } from '@/core/session/access';
import { loadSession, SIGNED_OUT, sessionStore } from '@/core/session/session';
import { keyValueStore } from '@/platform/keyValueStore';
import { showInApp } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerClient, answerRequests } from '@/testing/server';
import { setDevOtp } from './devOtp';
import { LoginScreen } from './LoginScreen';
import { OtpScreen } from './OtpScreen';
import { takePasswordSetup } from './passwordSetup';
import { formatCountdown, mobileInput, splitProfileTitle } from './rules';

const MOBILE = '09120000004';
const USER = { userId: 'u1', firstName: 'سارا', lastName: 'امینی', mobileNumber: MOBILE };
/**
 * Has no menuList, ownerTypeCode or haveToChangePassword, so the defaults for absent fields are
 * exercised too.
 */
const REPLY = {
  ...USER,
  token: 'access',
  refreshToken: 'refresh',
  ownerTypeDesc: 'فروشنده',
  roleList: ['Sales'],
};
/**
 * The first title holds two separators and the second is empty, the two edge cases of splitting a
 * title.
 */
const PROFILES = [
  { shopId: 's1', ownerUserInfoId: 'o1', title: 'کوروش - بازار ابزار - تهران', logoUrl: '/logo/1' },
  { shopId: 's2', ownerUserInfoId: 'o2', title: '' },
];
const captcha = () => ({ captchaId: 'c1', imageDataUri: 'data:image/png;base64,AA==' });
/**
 * Both helpers return what fireEvent returns, so that a test can await the update.
 */
const type = (testID: string, text: string) => fireEvent.changeText(screen.getByTestId(testID), text);
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));

beforeEach(async () => {
  jest.clearAllMocks();
  // The session store and the test code live in modules, outside any component, so unmounting a
  // screen would not clear them between tests.
  sessionStore.set(SIGNED_OUT);
  setDevOtp(MOBILE, null);
  // Choosing the code method stores 'otp' under this key; the password tests need to start from
  // the other tab.
  await keyValueStore.set('tejor.pref.login.tab', 'password');
});

test('a business title is cut at its first separator, and a countdown keeps two digits', () => {
  // Only ' - ' with its spaces separates, so the hyphen in the second title stays part of the
  // name.
  expect(splitProfileTitle('الف - ب - پ')).toEqual({ name: 'الف', market: 'ب - پ' });
  expect(splitProfileTitle('الف-ب')).toEqual({ name: 'الف-ب', market: '' });
  // 125 seconds are 2 * 60 + 5, hence 02:05. `map` also passes the index, which formatCountdown
  // ignores.
  expect([0, 59, 125, 600].map(formatCountdown)).toEqual(['00:00', '00:59', '02:05', '10:00']);
});

// Covers a country code as +98 and as 0098, direction marks, Persian and Arabic digits, and a
// missing leading zero. The fifth row has 12 digits and is cut to 11; the last stays short,
// because cleaning the text does not judge whether it is complete.
test.each([
  ['+98 912 345 6789', '09123456789'],
  ['\u202a+98 (912) 345-6789\u202c', '09123456789'],
  ['۰۰۹۸۹۱۲۳۴۵۶۷۸۹', '09123456789'],
  ['٩١٢٣٤٥٦٧٨٩', '09123456789'],
  ['0912.345.67890', '09123456789'],
  ['091a2', '0912'],
])('the mobile field keeps "%s" as %s', (typed, kept) => expect(mobileInput(typed)).toBe(kept));

describe('by password', () => {
  const fill = async () => {
    await waitFor(() => screen.getByTestId('input-password'));
    await type('input-mobile', '+98 912 000 0004');
    // The spaces around the password are deliberate: the request further down must still contain
    // them.
    await type('input-password', ' secret ');
  };

  test('a refused password shows the reason; then one of several businesses is chosen', async () => {
    // Flipped later, so the same handler first refuses and then accepts.
    let isWrong = true;
    const onRequestError = jest.fn();
    setApiHandlers({ onRequestError });
    const sent = answerClient(api.sec, {
      captcha,
      login: ({ shopId }) => {
        if (isWrong) throw new Error('رمز عبور صحیح نیست.');
        return shopId ? { ...REPLY, haveToChangePassword: true } : PROFILES;
      },
    });
    const { queryClient } = await showInApp(<LoginScreen />);
    await fill();
    await press('btn-login');
    await waitFor(() => screen.getByText('رمز عبور صحیح نیست.'));
    expect(sessionStore.get().status).toBe('signedOut');
    // Gives work that is still queued a chance to run; a late call of the general error handler
    // would otherwise be missed.
    await act(nextTask);
    expect(onRequestError).not.toHaveBeenCalled();

    isWrong = false;
    await press('btn-login');
    await waitFor(() => screen.getByLabelText('کوروش، بازار ابزار - تهران'));
    // The business with the empty title has no first letter, so its logo shows the question mark.
    expect(screen.getByText('؟')).toBeTruthy();
    await press('profile-o1');
    await waitFor(() => expect(sessionStore.get().status).toBe('signedIn'));

    const form = { mobileNumber: MOBILE, password: ' secret ' };
    // `slice(1)` drops the refused attempt. The first request left carries no business; the second
    // repeats the form with the ids of the chosen one. `toEqual` ignores keys that are undefined,
    // such as `otp` here.
    expect(sent.login?.slice(1)).toEqual([form, { ...form, shopId: 's1', ownerUserInfoId: 'o1' }]);
    // With a chosen business its ids are already known, so completeLogin skips the access check.
    expect(sent.check).toBeUndefined();
    // Title and logo come from the chosen business, not from the reply, whose ownerTypeDesc would
    // give another title.
    expect(await loadSession()).toMatchObject({
      tokens: { accessToken: 'access', refreshToken: 'refresh' },
      profile: { ...PROFILES[0], ownerTypeCode: null },
      user: USER,
    });
    expect(queryClient.getQueryData(accessKeys.roles)).toEqual(['Sales']);
    expect(queryClient.getQueryData(accessKeys.menus)).toEqual([]);
    // Taking the note resets it, so the second call gives false.
    expect([takePasswordSetup(), takePasswordSetup()]).toEqual([true, false]);
  });

  test('an empty list of businesses says so and leads back to the filled form', async () => {
    // Neither a list nor a reply with a token, which interpretLogin turns into a choice among no
    // businesses.
    answerClient(api.sec, { captcha, login: () => ({ userId: 'u1' }) });
    await showInApp(<LoginScreen />);
    await fill();
    await press('btn-login');
    await waitFor(() => screen.getByText('حسابی برای این شماره پیدا نشد.'));
    await press('btn-profile-back');
    expect(screen.getByTestId('input-password')).toHaveProp('value', ' secret ');
  });

  test.each([
    ['with its name', () => ({ shopId: 's9', ownerUserInfoId: 'o9' }), 's9'],
    ['without it when the check fails', () => Promise.reject(new Error('نشد')), ''],
  ])('lets nobody in before the check of the business has answered: %s', async (_name, check, shopId) => {
    // The promise runs its executor at once, so `finish` is already the real resolver when the
    // test calls it.
    let finish = () => {};
    const isDone = new Promise<void>((resolve) => {
      finish = resolve;
    });
    // The check stays open until `finish` is called, then answers or rejects as the row says. A
    // rejection is caught by completeLogin and leaves the shopId empty.
    const sent = answerClient(api.sec, { captcha, login: () => REPLY, check: () => isDone.then(check) });
    await showInApp(<LoginScreen />);
    await fill();
    await press('btn-login');
    // Once the check has been requested the login itself has been answered, so the next line looks
    // at exactly the gap between the two.
    await waitFor(() => expect(sent.check).toHaveLength(1));
    expect(sessionStore.get().status).toBe('signedOut');
    await act(async () => finish());
    await waitFor(() =>
      expect(sessionStore.get()).toMatchObject({ status: 'signedIn', profile: { shopId, title: 'فروشنده' } }),
    );
  });
});

describe('by a code', () => {
  test('a lack of network is told once, not by the next captcha as well', async () => {
    const onRequestError = jest.fn();
    setApiHandlers({ onRequestError });
    let isConnected = true;
    answerRequests({
      'GET captcha': () => (isConnected ? captcha() : Promise.reject(new AxiosError())),
      'POST sentOtp': () => Promise.reject(new AxiosError()),
    });
    await showInApp(<LoginScreen />);
    await press('login-method-otp');
    await waitFor(() => screen.getByLabelText('تصویر کد امنیتی'));
    // Cut off after the first captcha has arrived, so that sending the code fails and so does a
    // captcha asked for afterwards.
    isConnected = false;
    await type('input-mobile', MOBILE);
    await type('input-captcha', '1234');
    await press('btn-send-otp');
    await waitFor(() => screen.getByTestId('otp-error'));
    // Leaves time for failures that come after the visible one; the last expectation could pass
    // too early without it.
    await act(() => new Promise((resolve) => setTimeout(resolve, 20)));
    expect(screen.queryByLabelText('تصویر کد امنیتی')).toBeNull();
    expect(onRequestError).not.toHaveBeenCalled();
  });

  test('a wrong captcha is replaced; a right one leads to the code screen', async () => {
    let id = 0;
    const sent = answerClient(api.sec, {
      // Counts the captchas: c1 is refused, c2 accepted, and c3 is fetched after the success.
      captcha: () => ({ ...captcha(), captchaId: `c${++id}` }),
      sentOtp: ({ captchaId }) => {
        if (captchaId === 'c1') throw new Error('کد امنیتی صحیح نیست');
        return 4821;
      },
    });
    await showInApp(<LoginScreen />);
    await press('login-method-otp');
    expect(await keyValueStore.get('tejor.pref.login.tab')).toBe('otp');
    await waitFor(() => screen.getByLabelText('تصویر کد امنیتی'));
    // Five Persian digits, of which the field keeps four in Latin form: the first recorded request
    // carries '1234'.
    await type('input-captcha', '۱۲۳۴۵');
    await press('btn-send-otp');
    expect(screen.getByText('شماره موبایل را وارد کنید')).toBeTruthy();
    // The missing mobile is caught on the screen, so no request goes out and c1 is not yet spent.
    expect(sent.sentOtp).toBeUndefined();

    await type('input-mobile', MOBILE);
    await press('btn-send-otp');
    await waitFor(() => screen.getByText('کد امنیتی صحیح نیست'));
    expect(screen.getByTestId('input-captcha')).toHaveProp('value', '');
    await waitFor(() => screen.getByLabelText('تصویر کد امنیتی'));

    await type('input-captcha', '1234');
    await press('btn-send-otp');
    await waitFor(() => expect(router.push).toHaveBeenCalled());
    expect(router.push).toHaveBeenCalledWith({ pathname: '/otp', params: { mobile: MOBILE } });
    // The captcha is used up: the way back needs another.
    expect(screen.getByTestId('input-captcha')).toHaveProp('value', '');
    await waitFor(() => expect(sent.captcha).toHaveLength(3));
    const body = { mobileNumber: MOBILE, captchaAnswer: '1234', changePassword: false };
    expect(sent.sentOtp).toEqual([
      { ...body, captchaId: 'c1' },
      { ...body, captchaId: 'c2' },
    ]);
  });

  test.each([
    ['the number was changed', () => type('input-mobile', '09120000009')],
    ['another method was chosen', () => press('login-method-password')],
    ['another screen was opened', () => standAt({ isFocused: false })],
  ])('a code that comes after %s leads nowhere', async (_case, turnAway) => {
    // Replaced once the handler runs. The test therefore waits for the recorded request before it
    // turns away and calls `finish`.
    let finish = () => {};
    const sent = answerClient(api.sec, {
      captcha,
      sentOtp: () => new Promise<void>((resolve) => (finish = resolve)),
    });
    await showInApp(<LoginScreen />);
    await press('login-method-otp');
    await waitFor(() => screen.getByLabelText('تصویر کد امنیتی'));
    await type('input-mobile', MOBILE);
    await type('input-captcha', '1234');
    await press('btn-send-otp');
    await waitFor(() => expect(sent.sentOtp).toHaveLength(1));
    await turnAway();
    await act(async () => finish());
    expect(router.push).not.toHaveBeenCalled();
  });

  test('whoever went back from the code screen is not signed in any more', async () => {
    await standAt({ params: { mobile: MOBILE } });
    let finish = (_reply: object) => {};
    answerClient(api.sec, { login: () => new Promise((resolve) => (finish = resolve)) });
    const { unmount } = await showInApp(<OtpScreen />);
    // The fourth digit starts the sign-in by itself; no button is pressed.
    await type('input-otp', '4822');
    // Unmounted while the login is unanswered. The flow asks whether its screen is still in front
    // once the reply is there, and then leaves the session alone.
    await act(unmount);
    await act(async () => finish(REPLY));
    expect(sessionStore.get().status).toBe('signedOut');
  });

  test('an address that names two mobiles leads to the form', async () => {
    await standAt({ params: { mobile: ['1', '2'] } });
    await showInApp(<OtpScreen />);
    expect(router.replace).toHaveBeenCalledWith('/login');
  });

  test('the code signs in once when it is complete, and again for the chosen business', async () => {
    await standAt({ params: { mobile: MOBILE } });
    setDevOtp(MOBILE, '4821');
    const sent = answerClient(api.sec, { login: ({ shopId }) => (shopId ? REPLY : PROFILES) });
    await showInApp(<OtpScreen />);
    await press('btn-login-otp');
    // The title and the error for a missing code have the same wording, so the text is found twice
    // after an empty submit.
    expect(screen.getAllByText('کد تایید را وارد کنید')).toHaveLength(2);
    await press('btn-dev-otp');
    expect(screen.getByTestId('input-otp')).toHaveProp('value', '4821');
    // Using the offered code just fills the field; it does not submit.
    expect(sent.login).toBeUndefined();

    // Three digits send nothing. The Persian entry after it completes the code and reaches the
    // service as '4822'.
    await type('input-otp', '482');
    await type('input-otp', '۴۸۲۲');
    await waitFor(() => screen.getByTestId('profile-o2'));
    await press('profile-o2');
    await waitFor(() => expect(sessionStore.get().status).toBe('signedIn'));
    const form = { otp: '4822', mobileNumber: MOBILE };
    // Exactly two requests: the completed code, then the same code with the chosen business.
    expect(sent.login).toEqual([form, { ...form, shopId: 's2', ownerUserInfoId: 'o2' }]);
  });

  test('the countdown and the test code keep to the clock while the app sleeps', async () => {
    // Needed before the code is stored and the screen mounted, as both take their starting time
    // from Date.now.
    jest.useFakeTimers();
    await standAt({ params: { mobile: MOBILE } });
    setDevOtp(MOBILE, '4821');
    await showInApp(<OtpScreen />);
    // Moves the clock without running the timers, as when an app is suspended, then lets 500 ms of
    // timers pass. Each call therefore adds its argument plus 500 ms.
    const sleep = (ms: number) =>
      act(() => {
        jest.setSystemTime(Date.now() + ms);
        jest.advanceTimersByTime(500);
      });
    // 54 500 + 500 is 55 seconds, which leaves 65 of 120: 01:05.
    await sleep(54_500);
    expect(screen.getByText('۰۱:۰۵')).toBeTruthy();
    // Now at 120 000 ms in all. The lifetime includes its last millisecond, so the code is still
    // offered; the next sleep brings 121 000 and it is gone.
    await sleep(64_500);
    expect(screen.queryByTestId('btn-dev-otp')).toBeTruthy();
    await sleep(500);
    expect(screen.queryByTestId('btn-dev-otp')).toBeNull();
    // Present because the countdown has reached 0; before that the timer stands in its place.
    await press('btn-otp-back');
    expect(router.dismissTo).toHaveBeenCalledWith('/login');
    jest.useRealTimers();
  });

  test('without a valid number there is no code screen', async () => {
    await standAt({ params: { mobile: '0912' } });
    await showInApp(<OtpScreen />);
    expect(router.replace).toHaveBeenCalledWith('/login');
  });
});
