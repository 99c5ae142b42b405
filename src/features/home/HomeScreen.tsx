import type { ReactNode } from 'react';
import { ApiError, failureText } from '@/core/envelope';
import { useShopId } from '@/core/queries';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Screen } from '@/design/layout/Screen';
import { FAILED, HomeDashboards } from './HomeDashboards';
import { HomeSkeletonBlocks } from './HomeSkeleton';
import { HomeWelcome } from './HomeWelcome';
import { useHomeResolve } from './queries';
import { isDashboardMissingStatus, isNoDashboardMessage, pickView, viewsOf } from './rules';
import { storedView } from './storedView';

const hasNoDashboard = (error: unknown) =>
  error instanceof ApiError &&
  (isNoDashboardMessage(error.message) || isDashboardMissingStatus(error.status));

/** The dashboard of the user's role, or a greeting where it has none. `header` stands above either. */
export function HomeScreen({ header }: { header?: ReactNode }) {
  const shop = useShopId();
  const { data, error, isFetching, refetch } = useHomeResolve();
  const stored = storedView.useChoice();

  if (hasNoDashboard(error)) return <HomeWelcome header={header} />;
  if (error) {
    return (
      <Screen testID="screen-home" insetTop={false}>
        <ErrorState
          message={failureText(error, FAILED)}
          retrying={isFetching}
          onRetry={() => void refetch()}
        />
      </Screen>
    );
  }
  if (!data || !stored.loaded) {
    return (
      <Screen testID="screen-home" insetTop={false}>
        <HomeSkeletonBlocks />
      </Screen>
    );
  }
  const views = viewsOf(data);
  const kind = views.length > 0 ? pickView(stored.value, views, data.kind) : null;
  if (!kind) return <HomeWelcome header={header} />;
  return <HomeDashboards key={shop} kind={kind} views={views} header={header} />;
}
