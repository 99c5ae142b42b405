/*
 * Shows one dashboard of the home screen, with chips for switching the dashboard, the period and,
 * where there are any, the warehouse. The chosen period feeds the main query and the side queries
 * that some kinds need, and their data meets in the renderer picked by `kind`. The choice of
 * dashboard isn't held here: it goes to `storedView`, and the new `kind` comes back as a prop. If
 * the service refuses the dashboard, the stored choice is dropped and the list of dashboards is
 * read again.
 */
import { useQueryClient } from '@tanstack/react-query';
import { type ReactNode, useLayoutEffect, useState } from 'react';
import { ApiError } from '@/core/http/envelope';
import { useShopId } from '@/core/queries';
import { useSession } from '@/core/session/SessionProvider';
import { parseServerDate } from '@/design/format/dates';
import { DEFAULT_PRESET, PERIOD_PRESETS, periodOf } from '@/design/format/periods';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { Screen } from '@/design/layout/Screen';
import { QueryView } from '@/design/lists/QueryView';
import { DASHBOARDS } from './dashboards/byKind';
import { HomeUpdatedAtContext } from './dashboards/SectionHeader';
import { HomeSkeletonBlocks, SKELETON_HEIGHTS } from './HomeSkeleton';
import { homeKeys } from './keys';
import { HomeDashboardKind, kindLabel } from './kinds';
import { useHomeDashboard, useHomeResolve, useMyPayable } from './queries';
import { dashboardRequest, isNotAllowedMessage } from './rules';
import { storedView } from './storedView';
import { useToday } from './today';
import { useMainDashboard } from './useMainDashboard';

const { Executive, SaleSupervisor, Seller } = HomeDashboardKind;
const PERIODS = PERIOD_PRESETS.map(({ preset, title }) => ({ value: preset, label: title }));
/**
 * Shared with HomeScreen, which passes it along when the list of dashboards can't be read.
 */
export const FAILED = 'دریافت داشبورد با خطا مواجه شد.';

type HomeDashboardsProps = {
  /**
   * Picked by the parent from the stored choice, so pressing a chip changes it only by way of the
   * store.
   */
  kind: HomeDashboardKind;
  /** The dashboards between which the user may switch. */
  views: readonly HomeDashboardKind[];
  header?: ReactNode;
};

export function HomeDashboards({ kind, views, header }: HomeDashboardsProps) {
  const { user } = useSession();
  // Survives a change of dashboard, as the component stays mounted then; the parent's key resets
  // it when the shop changes.
  const [preset, setPreset] = useState(DEFAULT_PRESET);
  // A date that can't be parsed gives null, which is passed on as undefined, that is, as no day at
  // all.
  const day = parseServerDate(useToday()) ?? undefined;
  const period = periodOf(preset, day);
  const today = periodOf('today', day);

  const resolve = useHomeResolve();
  const main = useMainDashboard(kind, period);
  const isSupervisor = kind === SaleSupervisor;
  // The executive dashboard shows today's figures beside those of the period, so it needs a second
  // request whose dates don't follow the chips.
  const ofToday = useHomeDashboard(Executive, dashboardRequest(Executive, today), kind === Executive);
  // A supervisor who may also open the seller's dashboard gets those figures as well. Without it
  // among `views` the request isn't made.
  const asSeller = useHomeDashboard(
    Seller,
    dashboardRequest(Seller, period),
    isSupervisor && views.includes(Seller),
  );
  const payable = useMyPayable(period, isSupervisor);
  // True while the main query holds a refusal. As long as the list is then being read, skeletons
  // hide the error; if the same dashboard is still refused afterwards, QueryView shows the
  // failure.
  const isNotAllowed = useRecovery(main.query.error);

  const refresh = () => {
    // `refetch` runs a query even when it is disabled, so without this filter pulling to refresh
    // would send requests that don't belong to this kind of dashboard.
    const shown = [resolve, main.query, ofToday, asSeller, payable].filter(({ isEnabled }) => isEnabled);
    for (const { refetch } of shown) refetch();
  };

  return (
    <Screen
      testID="screen-home"
      insetTop={false}
      onRefresh={refresh}
      refreshing={main.query.isRefetching || ofToday.isRefetching}
    >
      {header}
      {views.length > 1 && (
        <ChipGroup
          testID="home-views"
          accessibilityLabel="داشبوردها"
          options={views.map((view) => ({ value: view, label: kindLabel(view) }))}
          value={kind}
          onChange={storedView.choose}
        />
      )}
      <ChipGroup
        testID="home-period"
        accessibilityLabel="بازه زمانی"
        options={PERIODS}
        value={preset}
        onChange={setPreset}
      />
      {main.warehouses.length > 0 && (
        <ChipGroup
          testID="home-warehouse"
          accessibilityLabel="انبار"
          options={main.warehouses}
          value={main.warehouse}
          onChange={main.chooseWarehouse}
        />
      )}
      {isNotAllowed && resolve.isFetching ? (
        <HomeSkeletonBlocks />
      ) : (
        <QueryView query={main.query} failed={FAILED} skeletons={SKELETON_HEIGHTS}>
          {(data) => (
            <HomeUpdatedAtContext value={main.query.dataUpdatedAt || null}>
              {DASHBOARDS[kind]({
                data,
                today: ofToday.data,
                asSeller: asSeller.data,
                myCommission: payable.data,
                currentUserId: user?.userId,
              })}
            </HomeUpdatedAtContext>
          )}
        </QueryView>
      )}
    </Screen>
  );
}

/**
 * The user's role may have lost a dashboard since the service listed them: the stored choice is forgotten then, and
 * the list is read anew. Tells whether that is so.
 */
function useRecovery(error: unknown): boolean {
  const client = useQueryClient();
  const shop = useShopId();
  // The refusal is told apart by its message; other failures leave the stored choice alone.
  const isNotAllowed = error instanceof ApiError && isNotAllowedMessage(error.message);
  // Before anything is drawn, so that the refusal doesn't flash up.
  useLayoutEffect(() => {
    // The effect depends on the flag and not on the error object, so drawing the same refusal
    // again doesn't read the list again and again.
    if (!isNotAllowed) return;
    // Forgotten before the list is read, so that the fresh reply isn't overruled by the choice
    // that was just refused.
    storedView.choose(null);
    client.invalidateQueries({ queryKey: homeKeys.resolve(shop) });
  }, [isNotAllowed, client, shop]);
  return isNotAllowed;
}
