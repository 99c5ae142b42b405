import { act, screen, waitFor } from '@testing-library/react-native';
import { api } from '@/core/services';
import { sessionStore } from '@/core/session';
import { showInApp } from '@/testing/render';
import { answerClient } from '@/testing/server';
import { HomeTab } from './HomeTab';

jest.mock('expo-router', () => ({ Redirect: () => null, router: {}, useRouter: () => ({}) }));

it.each([
  [true, 'greets'],
  [false, 'hides from'],
])('waits for the state of the setup; when complete is %s it %s the manager', async (isComplete) => {
  sessionStore.set({ status: 'signedIn', tokens: { accessToken: 'a', refreshToken: 'r', expiresAt: 9e15 } });
  let reply = (_status: object) => {};
  const status = new Promise<object>((resolve) => {
    reply = resolve;
  });
  const menus = jest.fn(() => []);
  answerClient(api.sec, { check: () => ({ roleList: [] }) });
  answerClient(api.user, { menus });
  answerClient(api.buz, { onboarding: () => status });

  await showInApp(<HomeTab />);
  await waitFor(() => expect(menus).toHaveBeenCalled());
  expect(screen.queryByTestId('screen-home-welcome')).toBeNull();
  reply({ header: { canManage: true, isLegacy: false, isComplete }, list: [] });
  await act(async () => {
    await status;
  });
  if (isComplete) await waitFor(() => screen.getByTestId('screen-home-welcome'));
  else expect(screen.queryByTestId('screen-home-welcome')).toBeNull();
});
