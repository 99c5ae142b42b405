/*
 * Exercises the setup of a business at three levels: the pure helpers that read a status, the gate
 * that redirects, and the screen that works through the steps. Each rendered test first gives a
 * service its answers through answerClient, then renders with showInApp, and then checks the
 * router mocks, the toast or the request bodies. Handlers read variables of their test on each
 * call, so changing such a variable changes the next answer, as a change on the server would.
 * Every test starts with a signed-in session that has neither profile nor user.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { api } from '@/core/http/services';
import { accessKeys } from '@/core/session/access';
import { sessionStore } from '@/core/session/session';
import { currentToast } from '@/design/feedback/toastStore';
import { showInApp } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerClient } from '@/testing/server';
import { OnboardingGate } from './OnboardingGate';
import { OnboardingScreen } from './OnboardingScreen';
import {
  blockedByOf,
  canReopen,
  isLockedIntoOnboarding,
  isOnboardingAllowedRoute,
  isWaitingForManager,
  panelUrlOf,
  toOnboardingStatus,
} from './onboarding';

/**
 * The expiry lies 1e9 ms ahead, about eleven and a half days, so the session cannot run out during
 * a test.
 */
const tokens = { accessToken: 'a', refreshToken: 'r', expiresAt: Date.now() + 1e9 };
/**
 * isLegacy has to be given, because a header without it is read as exempt. openCount is left out
 * and is then counted from the list.
 */
const MANAGED = { isComplete: false, canManage: true, isLegacy: false };
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));

beforeEach(() => {
  sessionStore.set({ status: 'signedIn', tokens, profile: null, user: null });
});

test('a status is read whatever it lacks', () => {
  // Without a list there are 0 open steps, and 0 open steps count as complete.
  expect(toOnboardingStatus(null)).toEqual({
    summary: { openCount: 0, isComplete: true, canManage: false, isLegacy: true },
    steps: [],
  });
  // The null row has to be dropped before stepOf reads its fields. The rows come in the order 2, 1
  // to show the sorting, and the first title ends in a vowel mark that has to go.
  const { summary, steps } = toOnboardingStatus({
    list: [{ order: 2, title: 'انبارِ', isDataChecked: true }, null, { order: 1, state: 'Done' }],
  });
  // The row without a state counts as open and the other is done, which gives 1.
  expect(summary).toMatchObject({ openCount: 1, isComplete: false, isLegacy: true });
  expect(steps).toMatchObject([
    { order: 1, canConfirm: true, state: 'Done' },
    { order: 2, canConfirm: false, state: 'Open', title: 'انبار' },
  ]);
  // The setup is unfinished here, yet nobody is held: the missing header makes the business
  // exempt.
  expect([isLockedIntoOnboarding(summary), isWaitingForManager(summary)]).toEqual([false, false]);
});

test('only an earlier step that has to be done holds up the next ones', () => {
  const { steps } = toOnboardingStatus({
    list: [
      { order: 1, title: 'الف', canDefer: true },
      { order: 2, title: 'ب' },
      { order: 3, title: 'ج' },
    ],
  });
  // The first step may be deferred, so it does not hold up the second. The second may not, so the
  // third is held up and gets its title.
  expect(steps.map((step) => blockedByOf(steps, step))).toEqual([undefined, undefined, 'ب']);
});

test('the panel has an address only where one is configured', () => {
  const link = { menuPath: '/accounting/detail' };
  // Both trailing slashes are cut before the menu path, which brings its own leading slash, is
  // added.
  expect([panelUrlOf('', link), panelUrlOf('https://p.example//', link)]).toEqual([
    undefined,
    'https://p.example/accounting/detail',
  ]);
});

// A null target means that the path is allowed and the user stays. '/profiles' is listed to show
// that a route matches whole path segments: it begins with '/profile' but is a different route.
test.each([
  ['/', '/onboarding'],
  ['/orders/5', '/onboarding'],
  ['/profiles', '/onboarding'],
  // The header's user button leads here; the profile is where a held user can sign out.
  ['/settings', '/profile'],
  ['/profile', null],
  ['/settings-password', null],
  ['/bank-accounts', null],
  ['/onboarding', null],
])('a manager of an unfinished business who comes to %s is led to %s', async (path, target) => {
  await standAt({ path });
  expect(isOnboardingAllowedRoute(path)).toBe(target === null);
  answerClient(api.buz, { onboarding: () => ({ header: MANAGED }) });
  await showInApp(<OnboardingGate />);
  // Where no redirect is expected there is no event to wait for, so the answer gets 50 ms of real
  // time to arrive before the calls are compared.
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(router.replace.mock.calls).toEqual(target ? [[target]] : []);
});

test('many refusals for want of the setup lead there once for each stay elsewhere', async () => {
  // With canManage false, isLockedIntoOnboarding is false as well, so the redirects counted first
  // come from the refusals and not from the status.
  let canManage = false;
  answerClient(api.buz, { onboarding: () => ({ header: { ...MANAGED, canManage } }) });
  // Replacing the adapter makes every request of this client fail with status 428, in the shape of
  // an axios error, without a network.
  api.sal.defaults.adapter = async (config) => {
    const data = { title: 'OnboardingRequiredException', detail: 'اول راه‌اندازی' };
    const response = { config, status: 428, statusText: '', headers: {}, data };
    throw Object.assign(new Error(), { isAxiosError: true, config, response });
  };
  // The three requests fail together. allSettled takes in their rejections, which would otherwise
  // fail the test here.
  const refuse = () => act(() => Promise.allSettled(['a', 'b', 'c'].map((path) => api.sal.get(path))));
  await showInApp(<OnboardingGate />);
  await refuse();
  expect(currentToast()).toMatchObject({ text: 'اول راه‌اندازی', tone: 'warning' });
  expect(router.replace.mock.calls).toEqual([['/onboarding']]);
  await standAt({ path: '/onboarding' });
  await refuse();
  // The count stays at 1, because the user already stands on the setup screen.
  expect(router.replace).toHaveBeenCalledTimes(1);
  await standAt({ path: '/orders' });
  await refuse();
  // Leaving for '/orders' begins a new stay elsewhere, so the next three refusals add one
  // redirect, not three.
  expect(router.replace).toHaveBeenCalledTimes(2);

  // A manager is where the setup needs them.
  canManage = true;
  await standAt({ path: '/onboarding' });
  await refuse();
  await standAt({ path: '/bank-accounts' });
  await refuse();
  // '/bank-accounts' is a route that a manager may use during the setup, so refusals there add
  // nothing to the 2.
  expect(router.replace).toHaveBeenCalledTimes(2);
});

test('a manager works through the steps', async () => {
  // Having no state, this step is open, and with an account kind it counts as a tree step. It
  // cannot be deferred, so it also holds up the second one.
  const tree = { code: 'chart-of-accounts', order: 1, title: 'درخت', defaultAccountBusinessKind: 'Trading' };
  const branches = { code: 'bank-branches', order: 2, title: 'شعب', canDefer: true, canConfirm: true };
  // The explicit canConfirm outweighs isDataChecked, which alone would make the step impossible to
  // confirm.
  let list: object[] = [tree, { ...branches, isDataChecked: true, deferWarning: 'هشدار' }];
  const status = () => ({ header: MANAGED, list });
  const sent = answerClient(api.buz, {
    onboarding: status,
    'onboarding/bank-branches': () => {
      // The tree step has no canDefer key at all, so the test for the key picks out the branches
      // step.
      list = list.map((step) => ('canDefer' in step ? { ...step, state: 'Deferred' } : step));
      return status();
    },
  });
  const trees = answerClient(api.fin, {
    'account/default': () => {
      // Comparing by identity works because the list still holds the very object declared above.
      list = list.map((step) => (step === tree ? { ...step, state: 'Done', canConfirm: false } : step));
    },
  });
  answerClient(api.user, { menus: () => [{ path: '/accounting/bank-branch' }] });
  answerClient(api.sec, { check: () => ({ roleList: [] }) });

  const { queryClient: client } = await showInApp(<OnboardingScreen />);
  await waitFor(() => screen.getByTestId('btn-onboarding-tree-chart-of-accounts'));
  // The button is disabled by the open tree step before it, and becomes enabled once that step is
  // done.
  expect(screen.getByTestId('btn-onboarding-confirm-bank-branches')).toBeDisabled();
  expect(screen.getByText('ابتدا مرحله «درخت» را کامل کنید.')).toBeTruthy();
  await press('btn-onboarding-tree-chart-of-accounts');
  await waitFor(() => expect(screen.getByTestId('btn-onboarding-confirm-bank-branches')).toBeEnabled());
  expect(trees['account/default']).toEqual([{ accountBusinessKind: 'Trading' }]);
  await waitFor(() => expect(currentToast()?.text).toBe('درخت‌واره حساب‌ها ساخته شد.'));
  // The tree step is done but came back with canConfirm false, and canReopen refuses such a step.
  expect(screen.queryByTestId('btn-onboarding-reopen-chart-of-accounts')).toBeNull();

  // The menus arrive through a query of their own, so the test waits for them before it presses a
  // link that is bound to a menu path.
  await waitFor(() => expect(client.getQueryData(accessKeys.menus)).toBeTruthy());
  await press('btn-onboarding-link-bank-branches-/accounting/bank-branch');
  expect(router.push).toHaveBeenCalledWith({
    pathname: '/bank-branches',
    params: { from: 'onboarding' },
  });

  await press('btn-onboarding-defer-bank-branches');
  expect(screen.getByTestId('onboarding-defer-warning')).toBeTruthy();
  await press('btn-onboarding-defer-save');
  // Saving without ticking the check shows an error and sends no request, as the next line
  // confirms.
  expect(screen.getByTestId('onboarding-action-error')).toBeTruthy();
  expect(sent['onboarding/bank-branches']).toBeUndefined();
  await press('check-onboarding-defer');
  await press('btn-onboarding-defer-save');
  // This is the reopening label of a deferred step, so its appearance shows that the new state has
  // arrived.
  await waitFor(() => screen.getByText('انجام این مرحله'));
  expect(sent['onboarding/bank-branches']).toEqual([{ action: 'defer' }]);
  expect(screen.queryByTestId('btn-onboarding-link-bank-branches-/accounting/bank-branch')).toBeNull();
});

test('a status that cannot be read can be asked for again', async () => {
  let isBroken = true;
  answerClient(api.buz, {
    onboarding: () => {
      if (isBroken) throw new Error('no');
      return { header: { ...MANAGED, canManage: false } };
    },
  });
  await showInApp(<OnboardingScreen />);
  await waitFor(() => screen.getByTestId('onboarding-error'));
  isBroken = false;
  await press('btn-retry');
  await waitFor(() => screen.getByTestId('onboarding-waiting'));
});

test('a finished setup leads home, not back into its last form', async () => {
  // Going back is made possible on purpose, so that the test shows the screen choosing dismissTo
  // all the same.
  router.canGoBack.mockReturnValue(true);
  answerClient(api.buz, { onboarding: () => ({ header: { ...MANAGED, isComplete: true } }) });
  await showInApp(<OnboardingScreen />);
  await waitFor(() => screen.getByTestId('btn-onboarding-done'));
  await press('btn-onboarding-done');
  expect(router.dismissTo).toHaveBeenCalledWith('/');
  expect(router.back).not.toHaveBeenCalled();
});

test('reopening a step of a finished setup is asked about first, and offered to managers alone', async () => {
  // The handler below changes header and step in place, so later reads of the status return the
  // reopened step too.
  const header = { isComplete: true, canManage: true, isLegacy: false };
  const step = { code: 'bank-branches', order: 1, title: 'شعب', canConfirm: true, state: 'Done' };
  const sent = answerClient(api.buz, {
    onboarding: () => ({ header, list: [step] }),
    'onboarding/bank-branches': () => {
      header.isComplete = false;
      step.state = 'Open';
      return { header, list: [step] };
    },
  });
  await showInApp(<OnboardingScreen />);
  await waitFor(() => screen.getByTestId('btn-onboarding-reopen-bank-branches'));
  await press('btn-onboarding-reopen-bank-branches');
  // The first press just raises the question; the request leaves with the save button.
  expect(sent['onboarding/bank-branches']).toBeUndefined();
  await press('btn-onboarding-reopen-save');
  await waitFor(() => screen.getByTestId('btn-onboarding-confirm-bank-branches'));
  expect(sent['onboarding/bank-branches']).toEqual([{ action: 'reopen' }]);

  const { summary, steps } = toOnboardingStatus({
    header: { isComplete: true, isLegacy: false },
    list: [{ ...step, state: 'Done' }],
  });
  // This header lacks canManage, which is read as false, so even a done step that could be
  // confirmed is not offered for reopening.
  expect(steps.map((one) => canReopen(summary, one))).toEqual([false]);
});
