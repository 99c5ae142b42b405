/*
 * Tests the rules of access first as plain functions on a small menu list, then through
 * `useAccess` inside a real session provider. For the hook the session is set to signed in by hand
 * and the API methods are replaced by spies. Those cases are about failure: what was read before
 * keeps counting, and the user is told only when the repeated tries are used up.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { ApiError } from '../http/envelope';
import { api } from '../http/services';
import { reportFailure, setFailureTeller } from '../writes/failures';
import { accessKeys, isAllowed, isPathInMenu, isSellerAccount, menuOfPath, useAccess } from './access';
import { SessionProvider } from './SessionProvider';
import { sessionStore } from './session';

/**
 * The order and the contents matter: the closer menu comes before the wider one, the longest path
 * belongs to a shortcut, and the last entry has no path at all.
 */
const menus = [
  { path: '/seller/pricing', title: 'قیمت' },
  { path: '/seller', title: 'فروش' },
  { path: '/seller/pricing/items', icon: 'favIcon' },
  { title: 'بی‌نشانی' },
];

// Case and closing slashes do not count. '/seller-list' is refused although it begins with
// '/seller', because a slash has to follow the path of the menu.
it.each([
  ['/Seller/Pricing/', true],
  ['/seller/pricing/items', true],
  ['/seller-list', false],
  ['/buyer', false],
])('%s lies in the menus: %s', (path, expected) => {
  expect(isPathInMenu(path, menus)).toBe(expected);
});

it('finds the closest menu, leaving out shortcuts', () => {
  // Three menus cover this path. The longest, '/seller/pricing/items', is a shortcut and drops
  // out; of the others '/seller/pricing' with 15 characters beats '/seller' with 7.
  expect(menuOfPath('/seller/pricing/items/5', menus)?.title).toBe('قیمت');
  expect(menuOfPath('/stock', menus)).toBeUndefined();
});

it('allows by role or menu, and everything when nothing is asked', () => {
  expect(isAllowed({}, [], [])).toBe(true);
  // Roles are compared exactly, unlike paths: 'admin' does not fulfil 'Admin'.
  expect(isAllowed({ anyRole: ['Admin'] }, ['admin'], menus)).toBe(false);
  expect(isAllowed({ anyRole: ['Admin'], anyMenuPath: ['/seller'] }, [], menus)).toBe(true);
});

it('tells sellers from buyers by the account type first, then by the role', () => {
  expect(isSellerAccount('buyer', [])).toBe(false);
  // The buyer role has no say once an account type is given.
  expect(isSellerAccount('distributor', ['ShoppingCart'])).toBe(true);
  expect(isSellerAccount(null, ['ShoppingCart'])).toBe(false);
  expect(isSellerAccount(null, [])).toBe(true);
});

const frameOf =
  (cache: QueryClient) =>
  ({ children }: PropsWithChildren) => (
    <QueryClientProvider client={cache}>
      <SessionProvider>{children}</SessionProvider>
    </QueryClientProvider>
  );

it('keeps what is known of the rights when reading them again fails', async () => {
  // Enables both queries. It also keeps the provider from restoring a session, which it does only
  // while 'booting'.
  sessionStore.set({ status: 'signedIn' });
  jest.spyOn(api.sec, 'post').mockRejectedValue(new Error('offline'));
  const cache = new QueryClient({ defaultOptions: { queries: { retryDelay: 0 } } });
  // Data set like this counts as just read, so mounting the hook starts no request and the first
  // failure comes from the refetch below.
  cache.setQueryData(accessKeys.roles, ['Admin']);
  cache.setQueryData(accessKeys.menus, menus);
  const { result, unmount } = await renderHook(() => useAccess(), { wrapper: frameOf(cache) });
  await act(() => cache.refetchQueries({ queryKey: accessKeys.roles }));
  // The query is in error and still holds its old data; `can` goes by the data.
  expect(cache.getQueryState(accessKeys.roles)?.status).toBe('error');
  expect(result.current.can({ anyRole: ['Admin'] })).toBe(true);
  await unmount();
  cache.clear();
});

it('tells of a failing reading of the rights once, and not at all when it heals by itself', async () => {
  const tell = jest.fn();
  setFailureTeller(tell);
  // The first two tries fail and the third succeeds, which is just within the two retries of
  // `useAccess`.
  let failures = 2;
  const read = async () => {
    if (failures-- <= 0) return { data: { roleList: ['Admin'] } };
    const error = new ApiError('server', 'fault');
    reportFailure(error);
    throw error;
  };
  jest.spyOn(api.sec, 'post').mockImplementation(read as never);
  jest.spyOn(api.user, 'get').mockResolvedValue({ data: menus });
  const cache = new QueryClient({ defaultOptions: { queries: { retryDelay: 5 } } });
  const { result, unmount } = await renderHook(() => useAccess(), { wrapper: frameOf(cache) });
  await waitFor(() => expect(result.current.ready).toBe(true));
  expect(tell).not.toHaveBeenCalled();
  // More failures than the refetch has tries. Each try reports its error, yet only one message may
  // come of them.
  failures = 5;
  await act(() => cache.refetchQueries({ queryKey: accessKeys.roles }));
  await waitFor(() => expect(tell).toHaveBeenCalledTimes(1));
  await unmount();
  cache.clear();
});
