import { type NavigationState, useNavigationContainerRef, usePathname, useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';

type Tab = { name: string; params?: Readonly<Record<string, string>> };

const ORDERS: Tab = { name: 'orders' };
/** The lists of the details whose address does not begin with its own. */
const LISTS: ReadonlyMap<string, Tab> = new Map([
  ['receipts', ORDERS],
  ['documents', ORDERS],
  ['buyer-proforma-payment', { name: 'basket', params: { tab: 'tracking' } }],
]);

/** Tabs with a stack of their own, where the details stand too. */
const TABS_OF_DETAILS: readonly string[] = ['warehouse', 'personnel-management'];

/** The tab to which the way back from a detail screen leads; null for an address that is a tab itself. */
function listOfDetail(path: string): Tab | null {
  const [name = '', id] = path
    .replace(/[?#].*/, '')
    .split('/')
    .filter(Boolean);
  return id && !TABS_OF_DETAILS.includes(name) ? (LISTS.get(name) ?? { name }) : null;
}

const TABS = '(tabs)';

function tabsIn(state: NavigationState | undefined): NavigationState | undefined {
  for (const route of state?.routes ?? []) {
    const inner = route.state as NavigationState | undefined;
    const tabs = route.name === TABS ? inner : tabsIn(inner);
    if (tabs) return tabs;
  }
  return undefined;
}

/** For an app that was started by the address of a detail screen: under it lies its list, not the first tab. */
export function useListBelowAtStart(): void {
  const navigation = useNavigationContainerRef();
  const path = usePathname();
  // The tabs follow no call before they have been drawn.
  const [isDrawn, setIsDrawn] = useState(false);
  useEffect(() => setIsDrawn(true), []);

  const lay = useEffectEvent(() => {
    const tabs = tabsIn(navigation.getRootState());
    const list = listOfDetail(path);
    if (!list || !tabs?.routeNames.includes(list.name)) return;
    const { history: _, ...state } = tabs;
    // Going there would take the detail away.
    navigation.dispatchSync({
      type: 'RESET',
      target: tabs.key,
      payload: { ...state, index: 0, routes: [list] },
    });
  });
  useEffect(() => {
    if (isDrawn) lay();
  }, [isDrawn]);
}

/** Gives a function that opens what a notification names, wherever the user stands. */
export function useOpenFromOutside(): (route: string) => void {
  const router = useRouter();
  const navigation = useNavigationContainerRef();
  return (route) => {
    const list = listOfDetail(route);
    const hasList = !!list && !!tabsIn(navigation.getRootState())?.routeNames.includes(list.name);
    // From a screen above the tabs, the way to a tab would put a second set of tabs on top.
    if (router.canDismiss()) router.dismissAll();
    // A tap can start the app. A push would then put a second app over the one whose screens are still loading.
    if (hasList) router.navigate({ pathname: `/${list.name}`, params: list.params }, { withAnchor: true });
    router.navigate(route, { withAnchor: true });
  };
}
