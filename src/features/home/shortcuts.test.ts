/*
 * Checks the home shortcuts against the real menu catalogue: blank and root menus open nothing,
 * case and a closing slash don't matter, and the favourite comes first though it is listed last.
 */
import { MENU_CATALOGUE } from '@/frame/navigation/menuCatalogue';
import { homeShortcutsOf } from './shortcuts';

it('puts favourites first, then follows the order of the menus', () => {
  const shortcuts = homeShortcutsOf(MENU_CATALOGUE, [
    { path: '/' },
    { path: null },
    { path: '/Accounting/' },
    { path: '/seller/my-commission', isFavorite: true },
  ]);
  expect(shortcuts).toHaveLength(12);
  expect(shortcuts.slice(0, 2).map(({ key }) => key)).toEqual(['myCommission', 'accountReview']);
  expect(shortcuts.every(({ key, group }) => key === 'myCommission' || group === 'finance')).toBe(true);
});
