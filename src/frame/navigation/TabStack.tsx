import { Stack, useNavigation, useRoute } from 'expo-router';
import { createContext, useEffect } from 'react';
import { openOnce } from './openOnce';
import { useIsOpenTab } from './openTab';

/** Whether the tab of the stack around a screen is the open one; null outside of such a stack. */
export const StackTabContext = createContext<boolean | null>(null);

/** A tab of several screens that draw headers of their own. What lies under a detail screen goes on with its visit. */
export const TabStack = () => (
  <StackTabContext value={useIsOpenTab()}>
    <Stack UNSTABLE_router={openOnce} screenOptions={{ headerShown: false }} />
  </StackTabContext>
);

/**
 * Stands in a screen of the menu: the way back from it leads out of its stack. Whatever an earlier visit has left there
 * would otherwise lie below it, and stay drawn.
 */
export function NothingBelow(): null {
  const navigation = useNavigation();
  const { key } = useRoute();
  useEffect(() => {
    const state = navigation.getState();
    const top = state?.routes.at(-1);
    if (!state || state.routes.length < 2 || top?.key !== key) return;
    navigation.dispatch({ type: 'RESET', target: state.key, payload: { ...state, index: 0, routes: [top] } });
  }, [navigation, key]);
  return null;
}
