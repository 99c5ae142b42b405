import { type Href, router } from 'expo-router';
import type { MenuEntry } from './menuCatalogue';

export const MORE_ROUTE = '/more';
export const ONBOARDING_ROUTE = '/onboarding';

/** Values of the route parameter `from`, by which a screen knows where its back button leads. */
export const FROM_ONBOARDING = 'onboarding';
/** For a screen opened in passing by another, to define something that is missing there. */
export const FROM_CALLER = 'caller';

export const openMenuRoute = ({ route }: Pick<MenuEntry, 'route'>) => router.push(route);

// Detail screens stand above the tabs: `navigate` would put a second set of tabs on top of them.
export const backToMore = () => router.dismissTo(MORE_ROUTE);

/** Back to where the user came from; a screen that was opened by its address leads to the given one. */
export function backOr(route: Href) {
  if (router.canGoBack()) router.back();
  else router.replace(route);
}

function backToCaller() {
  if (router.canGoBack()) router.back();
  else backToMore();
}

export function menuBackOf(from: string | undefined): () => void {
  switch (from) {
    case FROM_ONBOARDING:
      // Above a second copy of it, its own way back would lead into the form again.
      return () => backOr(ONBOARDING_ROUTE);
    case FROM_CALLER:
      return backToCaller;
    default:
      return backToMore;
  }
}
