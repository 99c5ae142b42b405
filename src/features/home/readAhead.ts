import type { QueryClient } from '@tanstack/react-query';
import { isSellerAccount } from '@/core/session/access';
import type { ActiveProfile } from '@/core/session/session';
import { DEFAULT_PRESET, periodOf } from '@/design/format/periods';
import { fetchHomeDashboard } from './api';
import { homeDashboard, homeResolve } from './queries';
import { dashboardRequest, shownView } from './rules';
import { storedView } from './storedView';

/**
 * Asks for the first dashboard while the app around it is still being drawn: the screen then finds its figures there.
 * What fails here says nothing, as the screen asks again.
 */
export async function readHomeAhead(client: QueryClient, profile: ActiveProfile | null): Promise<void> {
  // Without a type the side is known only from the roles.
  if (!profile?.ownerTypeCode || !isSellerAccount(profile.ownerTypeCode, [])) return;
  const { shopId } = profile;
  const [resolve, stored] = await Promise.all([
    client.fetchQuery(homeResolve(shopId)).catch(() => null),
    storedView.current(),
  ]);
  const kind = resolve && shownView(resolve, stored);
  if (!kind) return;
  const request = dashboardRequest(kind, periodOf(DEFAULT_PRESET));
  await client.prefetchQuery({
    ...homeDashboard(shopId, kind, request),
    queryFn: ({ signal }) => fetchHomeDashboard(kind, request, signal, { silentError: true }),
  });
}
