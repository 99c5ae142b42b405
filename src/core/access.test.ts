import { isAllowed, isPathInMenu, isSellerAccount, menuOfPath } from './access';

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
