/*
 * Checks the navigation frame from the inside out: first the plain functions behind the bottom
 * bar, the menu search and the way back, then the rendered menu screen against a fake server.
 * Router calls are read from a mock, whose answers and call counts build up within a test, so the
 * order of the steps matters there. The last test runs storage, session and menus together.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { api } from '@/core/http/services';
import { sessionStore } from '@/core/session/session';
import { keyValueStore } from '@/platform/keyValueStore';
import { showInApp } from '@/testing/render';
import { router } from '@/testing/router';
import { answerClient } from '@/testing/server';
import {
  BAR_OPTIONS,
  chooseSlot,
  isItemSelected,
  isOptionAvailable,
  parseStoredSlots,
  placeInSlot,
  resolveSlots,
} from './bottomBar';
import { MoreScreen } from './MoreScreen';
import { matchesMenu } from './menuCatalogue';
import { menuBackOf } from './menuRoutes';

const OPENED = 'tejor.pref.more.openedGroups';
const ids = BAR_OPTIONS.map(({ id }) => id);

describe('the bottom bar', () => {
  it('completes the stored choice from the defaults and the catalogue', () => {
    const noAssistant = ids.filter((id) => id !== 'assistant');
    // Each row holds the stored choice, the options available, whether the account sells, and the
    // expected slots. In the third row the second `orders` and the unavailable `stock` drop out,
    // `home` and `products` fill up from the defaults, and `cashFlow` comes last because `basket`
    // isn't available.
    const cases: [string[] | null, string[], boolean, string[]][] = [
      [null, noAssistant, true, ['home', 'products', 'orders', 'basket']],
      [
        null,
        ['basket', 'sellerCatalog', 'buyerProforma'],
        false,
        ['sellerCatalog', 'basket', 'buyerProforma'],
      ],
      [
        ['orders', 'orders', 'stock'],
        ['home', 'products', 'orders', 'cashFlow'],
        true,
        ['orders', 'home', 'products', 'cashFlow'],
      ],
    ];
    for (const [stored, available, isSeller, slots] of cases) {
      expect(resolveSlots(stored, available, isSeller)).toEqual(slots);
    }
  });

  it('swaps an option that already stands in the bar', () => {
    const bar = ['home', 'products', 'orders', 'basket'];
    // `orders` goes from slot 2 to slot 0 and `home` takes the place it left, so nothing stands
    // twice. `stock` wasn't in the bar and just replaces `products`.
    expect(placeInSlot(bar, 0, 'orders')).toEqual(['orders', 'products', 'home', 'basket']);
    expect(placeInSlot(bar, 1, 'stock')).toEqual(['home', 'stock', 'orders', 'basket']);
  });

  it('keeps what was chosen in another business', () => {
    const chosen = ['stock', 'home', 'cardex', 'basket'];
    const here = ids.filter((id) => id !== 'stock' && id !== 'cardex');
    const bar = resolveSlots(chosen, here, true);
    // The bar of this business shows others in place of `stock` and `cardex`. Changing slot 3 must
    // not write those substitutes into the choice: with all options available, both are back
    // beside `debts`.
    const next = chooseSlot(chosen, bar, 3, 'debts');
    expect(resolveSlots(next, here, true)).toEqual([...bar.slice(0, 3), 'debts']);
    expect(resolveSlots(next, ids, true)).toEqual(['stock', 'home', 'cardex', 'debts']);
  });

  it('takes anything but a list of texts for no choice', () => {
    // A single entry that isn't a text voids the whole list, while a list that is too long is cut
    // to four.
    for (const text of [null, '', '{', '{"a":1}', '["home",3]']) expect(parseStoredSlots(text)).toBeNull();
    expect(parseStoredSlots('["a","b","c","d","e"]')).toEqual(['a', 'b', 'c', 'd']);
  });

  it('offers only what the account may open, and marks the open screen', () => {
    const offered = (isSeller: boolean, allowed: boolean, hasAssistant = false) =>
      BAR_OPTIONS.filter((option) =>
        isOptionAvailable(option, { isSeller, can: () => allowed, hasAssistant }),
      ).map(({ id }) => id);
    expect(offered(true, false)).toEqual(['home', 'products']);
    expect(offered(true, false, true)).toEqual(['home', 'products', 'assistant']);
    expect(offered(true, true)).not.toContain('buyerProforma');
    expect(offered(false, true)).toEqual(expect.not.arrayContaining(['products', 'sale', 'serviceSale']));
    // Every path begins with '/', and `transfers-in-progress` begins with `transfer`, so comparing
    // beginnings alone would mark the wrong items.
    expect(isItemSelected('/', '/orders')).toBe(false);
    expect(isItemSelected('/warehouse/transfer', '/warehouse/transfer/new')).toBe(true);
    expect(isItemSelected('/warehouse/transfer', '/warehouse/transfers-in-progress')).toBe(false);
  });
});

it('finds menus whatever keyboard the query was typed on', () => {
  const accounts = 'مرور حساب\u200cها';
  // The title joins its parts with a zero-width non-joiner, the query with a space; both have to
  // count as the same.
  expect(matchesMenu(accounts, 'finance', ' حساب ها ')).toBe(true);
  expect(matchesMenu('یادآور', 'finance', '\u064aادآور')).toBe(true);
  expect(matchesMenu(accounts, 'finance', 'حسابداری')).toBe(true);
  expect(matchesMenu(accounts, 'finance', 'ها حساب')).toBe(false);
});

it('leads back to whoever opened the screen', () => {
  // `canGoBack` isn't true yet, so `caller` falls back to the menu screen; once it is, the same
  // call goes back.
  menuBackOf('caller')();
  expect(router.dismissTo).toHaveBeenLastCalledWith('/more');
  router.canGoBack.mockReturnValue(true);
  menuBackOf('caller')();
  expect(router.back).toHaveBeenCalledTimes(1);
  menuBackOf('onboarding')();
  expect(router.back).toHaveBeenCalledTimes(2);
});

it('shows the menus of the user, remembers the open group and searches all of them', async () => {
  // `finance` is stored as open too, but the menus answered below hold nothing of it, so its
  // header must stay away.
  await keyValueStore.set(OPENED, '["finance","warehouse"]');
  sessionStore.set({
    status: 'signedIn',
    tokens: { accessToken: 'a', refreshToken: 'r', expiresAt: 9e15 },
  });
  answerClient(api.sec, { check: () => ({ roleList: [] }) });
  answerClient(api.user, { menus: () => [{ path: '/warehouse' }, { path: '/buyer/basket' }] });
  await showInApp(<MoreScreen />);

  await waitFor(() => screen.getByTestId('more-group-warehouse'));
  expect(screen.queryByTestId('more-group-header-finance')).toBeNull();
  await fireEvent.press(screen.getByTestId('more-group-header-purchase'));
  expect(screen.queryByTestId('more-group-warehouse')).toBeNull();
  await fireEvent.press(screen.getByTestId('more-item-basket'));
  expect(router.push).toHaveBeenCalledWith({ pathname: '/basket', params: { from: 'more' } });
  expect(await keyValueStore.get(OPENED)).toBe('["purchase"]');

  // `purchase` is the open group by now, so this also shows that the search reaches into closed
  // ones.
  await fireEvent.changeText(screen.getByTestId('input-more-search'), 'انبار');
  expect(screen.getByTestId('more-group-warehouse')).toBeTruthy();
  expect(screen.queryByTestId('more-group-purchase')).toBeNull();
  expect(screen.queryByTestId('more-group-sign-out')).toBeNull();
  await fireEvent.changeText(screen.getByTestId('input-more-search'), 'ققق');
  expect(screen.getByTestId('more-search-empty')).toBeTruthy();
  // Lets updates still under way finish inside `act` before the test ends.
  await act(async () => {});
});
