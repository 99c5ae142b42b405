import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useSession } from '@/core/SessionProvider';
import { api } from '@/core/services';
import { sessionStore } from '@/core/session';
import { currentToast } from '@/design/feedback/toastStore';
import { showInApp } from '@/testing/render';
import { answerClient } from '@/testing/server';
import { notePasswordSetup } from '../signIn/passwordSetup';
import { PasswordScreen } from './PasswordScreen';
import { PASSWORD_SETUP_MESSAGE, PasswordSetupGate } from './PasswordSetupGate';
import { setPasswordFlow } from './passwordFlow';
import { passwordProblem } from './rules';

const mockRouter = { navigate: jest.fn() };
let mockPath = '/';
jest.mock('expo-router', () => ({
  useRouter: () => mockRouter,
  usePathname: () => mockPath,
  useIsFocused: () => true,
}));
jest.mock('../account/profile', () => ({ useProfile: () => ({ data: undefined }) }));

const MOBILE = '09120000001';
const tokens = { accessToken: 'a', refreshToken: 'r', expiresAt: Date.now() + 1e9 };
const user = { userId: 'u', firstName: '', lastName: '', mobileNumber: MOBILE, profileImage: null };
const type = (testID: string, text: string) => fireEvent.changeText(screen.getByTestId(testID), text);
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));

beforeEach(() => {
  jest.clearAllMocks();
  setPasswordFlow(null);
  sessionStore.set({ status: 'signedIn', tokens, profile: null, user });
});

/** Drawn anew with every change of the session, which is how the tests change the path. */
function Tabs() {
  useSession();
  return <PasswordSetupGate />;
}

test.each([
  [{ otp: '123', newPassword: '', confirmPassword: '' }, /کد پیامکی/],
  [{ otp: '12a4', newPassword: 'x', confirmPassword: 'x' }, /کد پیامکی/],
  [{ otp: '1234', newPassword: '', confirmPassword: '' }, /رمز عبور جدید را/],
  [{ otp: '1234', newPassword: 'x', confirmPassword: 'x ' }, /یکسان نیست/],
])('%j is refused', (form, problem) => expect(passwordProblem(form)).toMatch(problem));

test('a sign-in that asked for a password leads to its screen, past a landing that leads elsewhere', async () => {
  jest.useFakeTimers();
  const goTo = (path: string) =>
    act(() => {
      mockPath = path;
      sessionStore.set({ user: { ...user } });
    });
  notePasswordSetup(true);
  await showInApp(<Tabs />);
  expect(currentToast()).toMatchObject({ text: PASSWORD_SETUP_MESSAGE, tone: 'info' });
  await goTo('/settings-password');
  await goTo('/seller-catalog');
  expect(mockRouter.navigate.mock.calls).toEqual([['/settings-password'], ['/settings-password']]);

  await goTo('/settings-password');
  await act(() => jest.advanceTimersByTime(1000));
  await goTo('/settings');
  await showInApp(<PasswordSetupGate />);
  expect(mockRouter.navigate).toHaveBeenCalledTimes(2);
  jest.useRealTimers();
});

test('the password is changed with the code that was sent', async () => {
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

  await press('btn-password-dev-otp');
  await type('input-password-new', ' n1 ');
  await type('input-password-repeat', ' n1 ');
  await press('btn-password-submit');
  await waitFor(() => screen.getByText('کد تایید صحیح نیست'));
  await type('input-password-otp', '۴۸۲۲');
  isWrong = false;
  await press('btn-password-submit');
  await waitFor(() => expect(mockRouter.navigate).toHaveBeenCalledWith('/settings'));
  const passwords = { newPassword: ' n1 ', confirmPassword: ' n1 ' };
  expect(sent.changePassword).toEqual([
    { ...passwords, otp: 4821 },
    { ...passwords, otp: 4822 },
  ]);
  expect(screen.getByTestId('card-password-send')).toBeTruthy();
});

test('a code that was sent is found again with the time that is left, by its own number only', async () => {
  answerClient(api.sec, { captcha: () => ({ captchaId: 'c1', imageDataUri: 'data:,' }) });
  setPasswordFlow({ mobile: MOBILE, sentAt: Date.now() - 30_000, devOtp: null });
  await showInApp(<PasswordScreen />);
  expect(screen.getByText(/۰۱:(۳۰|۲۹)/)).toBeTruthy();
  await act(() => sessionStore.set({ user: { ...user, mobileNumber: '09120000002' } }));
  expect(screen.getByTestId('card-password-send')).toBeTruthy();
});
