/*
 * Exercises the account helpers, above all the switch from one business to another. A small
 * component exposes the switch function of the hook, the server client is given canned replies,
 * and the session, cached queries and a stored conversation are compared before and after. The
 * rule under test is all or nothing: a successful switch leaves no data of the old business, and a
 * failed one changes nothing. The remaining tests check names, the marking of the current business
 * and the detail rows with plain inputs.
 */
import type { QueryClient } from '@tanstack/react-query';
import { act } from '@testing-library/react-native';
import { api } from '@/core/http/services';
import { accessKeys } from '@/core/session/access';
import { type SessionState, sessionStore } from '@/core/session/session';
import { keyValueStore } from '@/platform/keyValueStore';
import { secureStore } from '@/platform/secureStore';
import { showInApp } from '@/testing/render';
import { navigation } from '@/testing/router';
import { answerClient } from '@/testing/server';
import {
  businessLine,
  currentAccountType,
  displayName,
  initials,
  profileRows,
  type ShopProfile,
  switchableProfiles,
  switchQuestion,
  useSwitchAccount,
} from './profile';

/**
 * Nested as the router holds it: the root contains '__root', whose inner state has the key 'app'.
 * That inner key is the target the reset is expected to name.
 */
const APP_STATE = {
  key: 'root',
  index: 0,
  routes: [
    { key: 'r', name: '__root', state: { key: 'app', index: 0, routes: [{ key: 'a', name: '(app)' }] } },
  ],
};

const OLD = {
  shopId: 's1',
  ownerUserInfoId: 'o1',
  title: 'الف - بازار',
  logoUrl: null,
  ownerTypeCode: 'seller',
};
/**
 * Has neither logo nor owner type. After the switch the session must therefore show a null logo,
 * not one left over, and take 'buyer' from the reply.
 */
const NEW: ShopProfile = { shopId: 's2', ownerUserInfoId: 'o2', title: 'ب - بازار' };
const SESSION: SessionState = {
  status: 'signedIn',
  tokens: { accessToken: 'old', refreshToken: 'old-refresh', expiresAt: Date.now() + 1e9 },
  profile: OLD,
  user: { userId: 'u', firstName: 'علی', lastName: 'نوری', mobileNumber: '09120000004', profileImage: null },
};
/**
 * Carries the same user as the session, so only tokens, roles and owner type differ between the
 * two businesses.
 */
const REPLY = {
  token: 'new',
  refreshToken: 'new-refresh',
  expiresInMinutes: 60,
  ownerTypeCode: 'buyer',
  roleList: ['ShoppingCart'],
  menuList: [{ path: '/buyer' }],
  ...SESSION.user,
};
const CONVERSATION = 'tejor.pref.assistant.session.v1';

let switchTo: (profile: ShopProfile) => Promise<boolean>;

/**
 * Hooks run only inside a component, so this one renders nothing and passes the function out for
 * the tests to call.
 */
function Switcher() {
  switchTo = useSwitchAccount().switchTo;
  return null;
}

describe('switching to another business', () => {
  let queryClient: QueryClient;

  // The session is set before rendering, so the hook starts signed in. The roles and an order of
  // shop s1 are put in the cache as traces that a switch has to remove or replace.
  async function start() {
    navigation.getRootState.mockReturnValue(APP_STATE);
    sessionStore.set(SESSION);
    await keyValueStore.set(CONVERSATION, 'talk');
    ({ queryClient } = await showInApp(<Switcher />));
    queryClient.setQueryData(accessKeys.roles, ['Old']);
    queryClient.setQueryData(['orders', 's1'], ['old order']);
  }
  const run = async () => {
    let done: boolean | undefined;
    await act(async () => {
      done = await switchTo(NEW);
    });
    return done;
  };
  // One snapshot of everything a switch touches, taken the same way before and after so that the
  // two can be compared whole.
  const held = async () => ({
    session: sessionStore.get(),
    roles: queryClient.getQueryData(accessKeys.roles),
    orders: queryClient.getQueryData(['orders', 's1']),
    conversation: await keyValueStore.get(CONVERSATION),
  });

  it('leaves nothing of the old business by the time the new session is seen', async () => {
    await start();
    const sent = answerClient(api.sec, { switchContext: () => REPLY });
    expect(await run()).toBe(true);
    expect(sent.switchContext).toEqual([
      expect.objectContaining({ shopId: 's2', ownerUserInfoId: 'o2', deviceName: 'tejorix-android' }),
    ]);
    // The session is checked loosely because its expiry depends on the clock; the rest must match
    // exactly. Roles are replaced by those of the reply, while orders and conversation are gone.
    const { session, ...rest } = await held();
    expect(session).toMatchObject({
      status: 'signedIn',
      tokens: { accessToken: 'new', refreshToken: 'new-refresh' },
      profile: { shopId: 's2', title: NEW.title, ownerTypeCode: 'buyer', logoUrl: null },
    });
    expect(rest).toEqual({ roles: ['ShoppingCart'], orders: undefined, conversation: null });
    // The open screens are replaced by a fresh start of the app.
    expect(navigation.dispatchSync).toHaveBeenCalledWith(
      expect.objectContaining({
        type: 'RESET',
        target: 'app',
        payload: expect.objectContaining({ routes: [{ name: '(app)' }] }),
      }),
    );
  });

  // The two failures fall at different points: an empty token makes the reply unusable, whereas
  // the second case has a good reply and fails at the write. In both, the snapshot must be equal
  // to the earlier one and no navigation reset may be sent.
  it.each([
    ['the reply has no token', { ...REPLY, token: '' }, false],
    ['the new session cannot be stored', REPLY, true],
  ])('keeps all of the old business when %s', async (_case, reply, failsToStore) => {
    await start();
    const before = await held();
    answerClient(api.sec, { switchContext: () => reply });
    // Only the next write is rejected; later ones work as usual.
    if (failsToStore) jest.mocked(secureStore.set).mockRejectedValueOnce(new Error('full'));
    expect(await run()).toBe(false);
    expect(await held()).toEqual(before);
    expect(navigation.dispatchSync).not.toHaveBeenCalled();
  });

  // The sign-out happens inside the server's answer, so the request starts signed in and its reply
  // arrives signed out. A valid reply must then be discarded.
  it('does not sign in again who signed out meanwhile', async () => {
    await start();
    answerClient(api.sec, {
      switchContext: () => {
        sessionStore.set({ status: 'signedOut', tokens: null, profile: null, user: null });
        return REPLY;
      },
    });
    expect(await run()).toBe(false);
    expect(sessionStore.get().status).toBe('signedOut');
  });
});

// Covers the fallbacks in order: blank names are skipped, then the number is used in Persian
// digits, then a general word. 'A  B - M' beside 'A B' gives 'M', since runs of spaces count as
// one when names are compared.
it('names people and businesses', () => {
  const cases: [string, string][] = [
    [displayName({ firstName: ' علی ', lastName: 'نوری' }), 'علی نوری'],
    [displayName({ firstName: ' ', mobileNumber: '0912' }), '۰۹۱۲'],
    [displayName(null), 'کاربر'],
    [initials({ firstName: 'علی', lastName: 'نوری' }), 'ع ن'],
    [initials({ lastName: 'نوری' }), 'ن'],
    [initials({}), '؟'],
    [businessLine('A - B', 'A'), 'B'],
    [businessLine('A - B', 'X'), 'A'],
    [businessLine('A', 'A'), ''],
    [businessLine('A  B - M', 'A B'), 'M'],
    [businessLine(null, 'A'), ''],
    [switchQuestion({ ...NEW, shopTypeDesc: 'مدیر' }), 'با حساب «ب - بازار» (مدیر) ادامه می‌دهید؟'],
  ];
  for (const [actual, expected] of cases) expect(actual).toBe(expected);
});

it('finds the present business among those of the person', () => {
  const rows = [{ ...OLD, shopTypeDesc: ' مدیر ' }, NEW];
  // Reduces each result to its current flags, which shows both how many rows are left and which
  // one is marked.
  const marks = (reply: unknown, active = OLD) =>
    switchableProfiles(reply, active).map(({ isCurrent }) => isCurrent);
  expect(marks(rows)).toEqual([true, false]);
  // The first row matches the active business, yet the mark sent with the second row wins.
  expect(marks([rows[0], { ...NEW, isCurrent: true }])).toEqual([false, true]);
  // A null row and one with an empty owner id do not count, which leaves one business and so an
  // empty list. A reply that is not an array gives the same.
  expect(marks([rows[0], null, { ...NEW, ownerUserInfoId: '' }])).toEqual([]);
  expect(marks({ list: rows })).toEqual([]);
  expect(currentAccountType(rows, OLD)).toBe('مدیر');
  // With a single row its type is used even though the shop id differs; with two rows and no
  // match, as in the next line, the answer is null.
  expect(currentAccountType([rows[0]], { ...OLD, shopId: 'other' })).toBe('مدیر');
  expect(currentAccountType(rows, { ...OLD, shopId: 'other' })).toBeNull();
});

// The mobile number row is expected although the profile has no number, so a missing value does
// not remove its line.
it('describes a company by its own number', () => {
  const labels = profileRows({ firstName: 'الف', nationalId: '14' }, 'مدیر').map(({ label }) => label);
  expect(labels).toEqual(['نام شرکت', 'پست سازمانی', 'شناسه ملی', 'شماره موبایل']);
});
