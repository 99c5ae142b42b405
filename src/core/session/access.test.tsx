import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { api } from '../http/services';
import { accessKeys, isAllowed, isPathInMenu, isSellerAccount, menuOfPath, useAccess } from './access';
import { SessionProvider } from './SessionProvider';
import { sessionStore } from './session';

const menus = [
  { path: '/seller/pricing', title: 'قیمت' },
  { path: '/seller', title: 'فروش' },
  { path: '/seller/pricing/items', icon: 'favIcon' },
  { title: 'بی‌نشانی' },
];

it.each([
  ['/Seller/Pricing/', true],
  ['/seller/pricing/items', true],
  ['/seller-list', false],
  ['/buyer', false],
])('%s lies in the menus: %s', (path, expected) => {
  expect(isPathInMenu(path, menus)).toBe(expected);
});

it('finds the closest menu, leaving out shortcuts', () => {
  expect(menuOfPath('/seller/pricing/items/5', menus)?.title).toBe('قیمت');
  expect(menuOfPath('/stock', menus)).toBeUndefined();
});

it('allows by role or menu, and everything when nothing is asked', () => {
  expect(isAllowed({}, [], [])).toBe(true);
  expect(isAllowed({ anyRole: ['Admin'] }, ['admin'], menus)).toBe(false);
  expect(isAllowed({ anyRole: ['Admin'], anyMenuPath: ['/seller'] }, [], menus)).toBe(true);
});

it('tells sellers from buyers by the account type first, then by the role', () => {
  expect(isSellerAccount('buyer', [])).toBe(false);
  expect(isSellerAccount('distributor', ['ShoppingCart'])).toBe(true);
  expect(isSellerAccount(null, ['ShoppingCart'])).toBe(false);
  expect(isSellerAccount(null, [])).toBe(true);
});

it('keeps what is known of the rights when reading them again fails', async () => {
  sessionStore.set({ status: 'signedIn' });
  jest.spyOn(api.sec, 'post').mockRejectedValue(new Error('offline'));
  const cache = new QueryClient({ defaultOptions: { queries: { retryDelay: 0 } } });
  cache.setQueryData(accessKeys.roles, ['Admin']);
  cache.setQueryData(accessKeys.menus, menus);
  const wrapper = ({ children }: PropsWithChildren) => (
    <QueryClientProvider client={cache}>
      <SessionProvider>{children}</SessionProvider>
    </QueryClientProvider>
  );
  const { result, unmount } = await renderHook(() => useAccess(), { wrapper });
  await act(() => cache.refetchQueries({ queryKey: accessKeys.roles }));
  expect(cache.getQueryState(accessKeys.roles)?.status).toBe('error');
  expect(result.current.can({ anyRole: ['Admin'] })).toBe(true);
  await unmount();
  cache.clear();
});
