/*
 * Drives the password change from the reminder after sign-in to the success toast, with the
 * server, the router and the session replaced by test helpers. Most tests mount PasswordScreen,
 * type into its fields by test id and then check what was sent, which card is shown and where the
 * router went. The sent code lives in a module variable behind getPasswordFlow and
 * setPasswordFlow, so a test can start at the code step by setting a flow before it renders. The
 * signed-in user's mobile number ties that flow to the screen.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { api } from '@/core/http/services';
import { sessionStore } from '@/core/session/session';
import { currentToast } from '@/design/feedback/toastStore';
import { showInApp } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerClient, answerRequests } from '@/testing/server';
import { notePasswordSetup } from '../signIn/passwordSetup';
import { PasswordScreen } from './PasswordScreen';
import { PASSWORD_SETUP_MESSAGE, PasswordSetupGate } from './PasswordSetupGate';
import { getPasswordFlow, setPasswordFlow } from './passwordFlow';
import { passwordProblem } from './rules';

// Without profile data, the number on the screen has to come from the user in the session store.
// Jest hoists this call above the imports, so the mock is in place when they load.
jest.mock('../account/profile', () => ({ useProfile: () => ({ data: undefined }) }));

const MOBILE = '09120000001';
/**
 * 1e9 milliseconds are about eleven and a half days, so the token does not expire during a run.
 */
const tokens = { accessToken: 'a', refreshToken: 'r', expiresAt: Date.now() + 1e9 };
const user = { userId: 'u', firstName: '', lastName: '', mobileNumber: MOBILE, profileImage: null };
const type = (testID: string, text: string) => fireEvent.changeText(screen.getByTestId(testID), text);
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));

beforeEach(() => {
  // The flow outlives a mounted screen, and so it would also leak from one test into the next.
  setPasswordFlow(null);
  sessionStore.set({ status: 'signedIn', tokens, profile: null, user });
});

// Two empty passwords are equal, so the third form gets the missing-password message and not the
// mismatch. The fourth shows that passwords are compared untrimmed: 'x' and 'x ' differ.
test.each([
  [{ otp: '123', newPassword: '', confirmPassword: '' }, /کد پیامکی/],
  [{ otp: '12a4', newPassword: 'x', confirmPassword: 'x' }, /کد پیامکی/],
  [{ otp: '1234', newPassword: '', confirmPassword: '' }, /رمز عبور جدید را/],
  [{ otp: '1234', newPassword: 'x', confirmPassword: 'x ' }, /یکسان نیست/],
])('%j is refused', (form, problem) => expect(passwordProblem(form)).toMatch(problem));

test('a sign-in that asked for a password leads to its screen, once and after the landing', async () => {
  answerClient(api.sec, { check: () => ({ roleList: ['ShoppingCart'] }) });
  answerClient(api.user, { menus: () => [] });
  notePasswordSetup(true);
  await showInApp(<PasswordSetupGate />);
  // Nothing may happen on mounting alone; the redirect waits until the user stands on a landing
  // page.
  expect(router.navigate).not.toHaveBeenCalled();
  await standAt({ path: '/seller-catalog' });
  expect(currentToast()).toMatchObject({ text: PASSWORD_SETUP_MESSAGE, tone: 'info' });
  await standAt({ path: '/settings-password' });
  await standAt({ path: '/more' });
  // Mounting the gate a second time shows that the reminder was used up. A note that stayed set
  // would add a second navigation to the list below.
  await showInApp(<PasswordSetupGate />);
  expect(router.navigate.mock.calls).toEqual([['/settings-password']]);
});

test('a change that succeeds late leaves the user where he went', async () => {
  // The executor puts the promise's resolve function here once the request is made, so the test
  // decides when the answer arrives.
  let finish = () => {};
  answerClient(api.sec, { changePassword: () => new Promise<void>((resolve) => (finish = resolve)) });
  setPasswordFlow({ mobile: MOBILE, sentAt: Date.now(), devOtp: null });
  await showInApp(<PasswordScreen />);
  await type('input-password-otp', '4821');
  await type('input-password-new', 'n');
  await type('input-password-repeat', 'n');
  await press('btn-password-submit');
  // The screen loses focus while the request is still open, as when the user moves on before the
  // answer.
  await standAt({ isFocused: false });
  await act(async () => finish());
  await waitFor(() => expect(currentToast()?.text).toBe('رمز عبور شما با موفقیت تغییر کرد.'));
  expect(router.navigate).not.toHaveBeenCalled();
  // The used code is forgotten even though the screen did not navigate.
  expect(getPasswordFlow(MOBILE)).toBeNull();
});

test('the password is changed with the code that was sent', async () => {
  // The mocked changePassword reads this on each call, so flipping it later turns the second
  // submit into a success.
  let isWrong = true;
  const sent = answerClient(api.sec, {
    captcha: () => ({ captchaId: 'c1', imageDataUri: 'data:,' }),
    sentOtp: () => '4821',
    changePassword: () => {
      if (isWrong) throw new Error('کد تایید صحیح نیست');
    },
  });
  await showInApp(<PasswordScreen />);
  expect(screen.getByText(/••••۰۰۰۱/)).toBeTruthy();
  await type('input-captcha', '1234');
  await waitFor(() => expect(screen.getByTestId('btn-password-send-code')).toBeEnabled());
  await press('btn-password-send-code');
  await waitFor(() => screen.getByTestId('card-password-change'));
  expect(sent.sentOtp).toEqual([
    { mobileNumber: MOBILE, captchaId: 'c1', captchaAnswer: '1234', changePassword: true },
  ]);

  // This fills in the code that the server returned, which is why the first request below carries
  // 4821 although no code was typed.
  await press('btn-password-dev-otp');
  // The blanks around the password must reach the server unchanged; only the code is trimmed.
  await type('input-password-new', ' n1 ');
  await type('input-password-repeat', ' n1 ');
  await press('btn-password-submit');
  await waitFor(() => screen.getByText('کد تایید صحیح نیست'));
  // Persian digits are turned into Latin ones and then into a number, so this arrives as 4822.
  await type('input-password-otp', '۴۸۲۲');
  isWrong = false;
  await press('btn-password-submit');
  await waitFor(() => expect(router.navigate).toHaveBeenCalledWith('/settings'));
  const passwords = { newPassword: ' n1 ', confirmPassword: ' n1 ' };
  expect(sent.changePassword).toEqual([
    { ...passwords, otp: 4821 },
    { ...passwords, otp: 4822 },
  ]);
  // Success clears the flow, which brings back the card that sends a code.
  expect(screen.getByTestId('card-password-send')).toBeTruthy();
});

test('a change that timed out may have happened: it is said, and found when its code is refused', async () => {
  const fail = (kind: ApiError['kind']) => {
    throw new ApiError(kind, 'نشد');
  };
  // Each request takes the next answer off its list. The second change is refused, yet success is
  // announced, because the last login with the new password is accepted.
  const logins = [() => fail('business'), () => fail('business'), () => []];
  const changes = [() => fail('timeout'), () => fail('business')];
  answerRequests({
    'GET captcha': () => ({ captchaId: 'c1', imageDataUri: 'data:,' }),
    'POST login': () => logins.shift()?.(),
    'POST changePassword': () => changes.shift()?.(),
  });
  setPasswordFlow({ mobile: MOBILE, sentAt: Date.now(), devOtp: null });
  await showInApp(<PasswordScreen />);
  await type('input-password-otp', '4821');
  await type('input-password-new', 'n');
  await type('input-password-repeat', 'n');
  await press('btn-password-submit');
  await waitFor(() => screen.getByText(/شاید رمز عبور شما تغییر کرده باشد/));
  await press('btn-password-submit');
  await waitFor(() => expect(currentToast()?.text).toBe('رمز عبور شما با موفقیت تغییر کرد.'));
  // Empty lists prove that all three login answers and both change answers were used.
  expect([logins, changes]).toEqual([[], []]);
});

test('a code that was sent is found again with the time that is left, by its own number only', async () => {
  answerClient(api.sec, { captcha: () => ({ captchaId: 'c1', imageDataUri: 'data:,' }) });
  // The code was sent 30 seconds ago and 01:30 is left, so the full wait is two minutes. The
  // pattern also accepts 01:29 in case a second passes while rendering.
  setPasswordFlow({ mobile: MOBILE, sentAt: Date.now() - 30_000, devOtp: null });
  await showInApp(<PasswordScreen />);
  expect(screen.getByText(/۰۱:(۳۰|۲۹)/)).toBeTruthy();
  // With another number in the session, getPasswordFlow finds no match and returns null, so the
  // screen falls back to sending a code.
  await act(() => sessionStore.set({ user: { ...user, mobileNumber: '09120000002' } }));
  expect(screen.getByTestId('card-password-send')).toBeTruthy();
});
