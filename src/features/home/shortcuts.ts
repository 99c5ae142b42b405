/*
 * Chooses the shortcuts of the home screen by matching the catalogue's paths with the menus of the
 * user. Both sides are normalised first, then each entry takes its rank from the menus that open
 * it, and the list is sorted and cut to the maximum.
 */
import type { MenuItem } from '@/core/session/access';
import { type MenuEntry, menuPathsOf } from '@/frame/navigation/menuCatalogue';

export const MAX_HOME_SHORTCUTS = 12;

type UserMenu = MenuItem & { isFavorite?: boolean };

const normalizePath = (path: string) => path.replace(/\/+$/, '').toLowerCase();

/**
 * The slash keeps the match to whole segments: '/sales' covers '/sales/orders' but not
 * '/salesmen'.
 */
const liesUnder = (path: string, menuPath: string) => path === menuPath || path.startsWith(`${menuPath}/`);

/** The catalogue entries that the user's menus open: favourites first, then in the order of the menus. */
export function homeShortcutsOf(
  catalogue: readonly MenuEntry[],
  menus: readonly UserMenu[],
  max = MAX_HOME_SHORTCUTS,
): MenuEntry[] {
  // The root must go before normalising: it would become an empty path, under which every entry
  // lies.
  const userMenus = menus.flatMap(({ path, isFavorite }) =>
    path && path !== '/' ? [{ path: normalizePath(path), isFavorite: isFavorite === true }] : [],
  );
  return catalogue
    .flatMap((entry) => {
      const paths = menuPathsOf(entry).map(normalizePath);
      const opens = (menu: { path: string }) => paths.some((path) => liesUnder(path, menu.path));
      // The first menu that opens the entry gives its place; entries opened by none are dropped.
      const position = userMenus.findIndex(opens);
      if (position < 0) return [];
      // Looks through all menus again, since a favourite may stand behind the one that gave the
      // position.
      const isFavorite = userMenus.some((menu) => menu.isFavorite && opens(menu));
      return [{ entry, position, isFavorite }];
    })
    .sort((a, b) => Number(b.isFavorite) - Number(a.isFavorite) || a.position - b.position)
    .slice(0, max)
    .map(({ entry }) => entry);
}
