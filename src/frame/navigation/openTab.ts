import { useRoute } from 'expo-router';
import { useNavigationState } from 'expo-router/build/react-navigation/core/useNavigationState';

/**
 * Whether the tab of a screen is the open one. Unlike the focus it stays with the tab while a detail screen lies over
 * the tabs: so the way back from there is no new visit.
 */
export function useIsOpenTab(): boolean {
  const { key } = useRoute();
  return useNavigationState(({ routes, index }) => routes[index]?.key) === key;
}
