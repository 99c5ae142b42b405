import { useRoute } from 'expo-router';
import { useNavigationState } from 'expo-router/build/react-navigation/core/useNavigationState';

/**
 * Whether the tab of a screen is the open one. Unlike the focus it stays with the tab while a detail screen lies over
 * the tabs: so the way back from there is no new visit. Nor is it from `detail`, a tab that shows one of its records.
 */
export function useIsOpenTab(detail?: string): boolean {
  const { key } = useRoute();
  const open = useNavigationState(({ routes, index }) => routes[index]);
  return open?.key === key || (detail !== undefined && open?.name === detail);
}
