/*
 * Decides what the home screen shows once the user's dashboards are asked for: an error with a
 * retry, skeletons, the greeting or a dashboard. The reply and the stored choice together give the
 * kind to show, so both must be there first.
 */
import type { ReactNode } from 'react';
import { failureText } from '@/core/http/envelope';
import { useLastingFailure } from '@/core/lastingFailure';
import { useShopId } from '@/core/queries';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Screen } from '@/design/layout/Screen';
import { FAILED, HomeDashboards } from './HomeDashboards';
import { HomeSkeletonBlocks } from './HomeSkeleton';
import { HomeWelcome } from './HomeWelcome';
import { useHomeResolve } from './queries';
import { shownView, viewsOf } from './rules';
import { storedView } from './storedView';

/** The dashboard of the user's role, or a greeting where it has none. `header` stands above either. */
export function HomeScreen({ header }: { header?: ReactNode }) {
  const shop = useShopId();
  const resolve = useHomeResolve();
  const { failure, retry } = useLastingFailure(resolve);
  const stored = storedView.useChoice();
  const { data, isFetching } = resolve;

  // Comes before the check for data, so the error stays in view while another attempt runs.
  if (failure) {
    return (
      <Screen testID="screen-home" insetTop={false}>
        <ErrorState message={failureText(failure, FAILED)} retrying={isFetching} onRetry={retry} />
      </Screen>
    );
  }
  // Waiting for the stored choice keeps the default dashboard from being drawn and fetched just
  // before the chosen one replaces it.
  if (!data || !stored.loaded) {
    return (
      <Screen testID="screen-home" insetTop={false}>
        <HomeSkeletonBlocks />
      </Screen>
    );
  }
  const kind = shownView(data, stored.value);
  if (!kind) return <HomeWelcome header={header} />;
  // The key mounts everything anew for another shop, so the period picked in one isn't carried
  // over to the next.
  return <HomeDashboards key={shop} kind={kind} views={viewsOf(data)} header={header} />;
}
