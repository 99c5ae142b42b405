/*
 * Works out what the signed-in user may see and do. Two queries read the roles and the menus, and
 * the plain functions decide from these lists whether a rule is met, which menu a path belongs to
 * and whether the account sells. `useAccess` joins them for the screens. It grants nothing until
 * both lists have been read once, and from then on a failed reading leaves the last known lists in
 * force.
 */
import { useQuery } from '@tanstack/react-query';
import { arrayOf } from '../http/replies';
import { api } from '../http/services';
import { triesAgain } from '../queries';
import { useSession } from './SessionProvider';

/**
 * One match in either list is enough. A rule with both lists empty or left out asks for nothing.
 */
export type AccessRule = { anyRole?: readonly string[]; anyMenuPath?: readonly string[] };

export type MenuItem = {
  menuId?: string;
  title?: string;
  path?: string | null;
  icon?: string | null;
  isFavorite?: boolean;
};

export type AccessState = {
  ready: boolean;
  /** The roles or the menus could not be read; `retry` asks for them again. */
  failed: boolean;
  /** Why they could not be read; null while they are read again. */
  failure: Error | null;
  retry: () => void;
  retrying: boolean;
  menus: MenuItem[];
  /**
   * Without an account type this is true until the roles are read, since an empty list lacks the
   * buyer role. Wait for `ready` before relying on it.
   */
  isSeller: boolean;
  /**
   * False for every rule until `ready`, even for one that asks for nothing.
   */
  can: (rule: AccessRule) => boolean;
};

/**
 * The keys name no user. The sign-out has to clear the query cache, as `SessionProvider` does, or
 * the next user would be given these lists.
 */
export const accessKeys = { roles: ['access', 'roles'], menus: ['access', 'menus'] } as const;

/**
 * Ten minutes, during which mounting another user of the hook starts no new request.
 */
const FRESH_MS = 600_000;
const RETRIES = 2;
const BUYER_ACCOUNT = 'buyer';
const BUYER_ROLE = 'ShoppingCart';
/** Menus with this icon are shortcuts to others. */
const FAVOURITE_ICON = 'favIcon';
/**
 * Constants rather than new arrays, so that the lists keep their identity between renders while
 * there is no data.
 */
const NO_ROLES: string[] = [];
const NO_MENUS: MenuItem[] = [];

/**
 * '/Seller/Pricing/' becomes '/seller/pricing', and '/' becomes the empty text.
 */
const normalizePath = (path: string) => path.replace(/\/+$/, '').toLowerCase();

function matches(path: string, menuPath: string): boolean {
  const [own, covering] = [normalizePath(path), normalizePath(menuPath)];
  // The added slash makes '/seller' cover '/seller/5' but not '/seller-list'. A menu with the path
  // '/' covers every path that starts with a slash.
  return own === covering || own.startsWith(`${covering}/`);
}

export function isPathInMenu(path: string, menus: readonly MenuItem[]): boolean {
  // Shortcuts count here, unlike in `menuOfPath`: they do not name a place, but they still show
  // that the user may go there.
  return menus.some((menu) => !!menu.path && matches(path, menu.path));
}

export function menuOfPath(path: string, menus: readonly MenuItem[]): MenuItem | undefined {
  let best: MenuItem | undefined;
  // Below zero, so that a menu with the path '/', whose normalized length is 0, can still be
  // found.
  let bestLength = -1;
  for (const menu of menus) {
    if (!menu.path || menu.icon === FAVOURITE_ICON || !matches(path, menu.path)) continue;
    const { length } = normalizePath(menu.path);
    // Of two menus with equally long paths the earlier one stays.
    if (length > bestLength) [best, bestLength] = [menu, length];
  }
  return best;
}

export function isAllowed(
  { anyRole = [], anyMenuPath = [] }: AccessRule,
  roles: readonly string[],
  menus: readonly MenuItem[],
): boolean {
  if (!anyRole.length && !anyMenuPath.length) return true;
  return (
    anyRole.some((role) => roles.includes(role)) || anyMenuPath.some((path) => isPathInMenu(path, menus))
  );
}

async function fetchRoles(signal?: AbortSignal): Promise<string[]> {
  const { data } = await api.sec.post<{ roleList?: string[] } | null>('check', undefined, {
    background: true,
    signal,
  });
  return arrayOf(data?.roleList);
}

async function fetchMenus(signal?: AbortSignal): Promise<MenuItem[]> {
  const { data } = await api.user.get<MenuItem[] | { data?: unknown } | null>('menus', {
    background: true,
    signal,
  });
  // The list comes either bare or inside a `data` field.
  return arrayOf(Array.isArray(data) ? data : data?.data);
}

export function isSellerAccount(ownerTypeCode: string | null | undefined, roles: readonly string[]): boolean {
  // A known account type decides alone; the role is only looked at without one.
  return ownerTypeCode ? ownerTypeCode !== BUYER_ACCOUNT : !roles.includes(BUYER_ROLE);
}

export function useAccess(): AccessState {
  const { status, profile } = useSession();
  const shared = {
    enabled: status === 'signedIn',
    staleTime: FRESH_MS,
    retry: triesAgain(RETRIES, () => true),
  };
  const roles = useQuery({
    ...shared,
    queryKey: accessKeys.roles,
    queryFn: ({ signal }) => fetchRoles(signal),
  });
  const menus = useQuery({
    ...shared,
    queryKey: accessKeys.menus,
    queryFn: ({ signal }) => fetchMenus(signal),
  });

  const roleList = roles.data ?? NO_ROLES;
  const menuList = menus.data ?? NO_MENUS;
  // A list that was read once stays valid when a later reading of it fails.
  const ready = !!roles.data && !!menus.data;
  // Only lists that were never obtained. `failed`, `failure` and `retry` all go by these, so a
  // failed renewal of a known list does not show.
  const missing = [roles, menus].filter((list) => !list.data);
  return {
    ready,
    // Not by `isError`, which is false again while the list is read once more.
    failed: missing.some(({ errorUpdateCount }) => errorUpdateCount > 0),
    failure: missing.find(({ error }) => error)?.error ?? null,
    retry() {
      // A request that is already running is joined instead of being cancelled and started again.
      for (const list of missing) list.refetch({ cancelRefetch: false });
    },
    retrying: missing.some(({ isFetching }) => isFetching),
    menus: menuList,
    isSeller: isSellerAccount(profile?.ownerTypeCode, roleList),
    can: (rule) => ready && isAllowed(rule, roleList, menuList),
  };
}
