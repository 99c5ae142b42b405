/*
 * Turns the comma-separated ids of the route into one shared picking round, or says why there is
 * none. The ids are matched against the collection rows, and GroupPicking is drawn only while
 * there are members and they all give the same collectionGroupKey; otherwise NoGroup picks the
 * message. The member list and the problems live here, above both branches, so they outlast a
 * switch from one to the other. After a confirmation, leave drops the stored ticks and then either
 * goes back or lets the members follow the rows again.
 */
import { useState } from 'react';
import { useLastingFailure } from '@/core/lastingFailure';
import { useShopId } from '@/core/queries';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { backOr } from '@/frame/navigation/menuRoutes';
import { collectionGroupKey, sharedBatchId } from '../../requisitions/groups';
import type { RequisitionHeader } from '../../requisitions/records';
import { COLLECTION_ROUTE } from '../paths';
import { forgetTicks, groupPickedKey } from '../picking/storedTicks';
import { useCollectionRows, useWereConfirmed } from '../queries';
import { GroupPicking } from './GroupPicking';
import { GroupProblems } from './GroupProblems';
import { membersOf, NO_PROBLEMS } from './rules';

/**
 * The merged text is appended straight to the batch text, so the batch text carries its own comma
 * and space. Three members without a shared batch give only the merged part, with the digit ۳.
 */
const TEXTS = {
  title: 'فرم جمع‌آوری تجمیعی',
  batch: 'دستهٔ ثبت‌شده، ',
  merged: (count: number) => `تجمیعی از ${toPersianDigits(count)} درخواست`,
  failed: 'دریافت فهرست با خطا مواجه شد.',
  gone: 'هیچ‌کدام از درخواست‌های این گروه دیگر در فهرست جمع‌آوری نیستند.',
  confirmed: 'جمع‌آوری همهٔ درخواست‌های این گروه تائید شده است.',
  mixed: 'این درخواست‌ها هم‌مبدا و هم‌مقصد نیستند؛ فرم تجمیعی ساخته نمی‌شود.',
} as const;

const goBack = () => backOr(COLLECTION_ROUTE);

/** Gathers the goods of several requisitions in one round. */
export function CollectionGroupScreen() {
  const { ids = '' } = useRouteParams<{ ids: string }>();
  const shop = useShopId();
  // The key remounts the group when the shop or the ids change, so held members and problems of
  // one group can't show up in another. Blank ids are dropped, as flatMap flattens an empty array
  // to nothing: "12, 7,," becomes ["12", "7"], and a missing parameter gives an empty list.
  return <CollectionGroup key={`${shop} ${ids}`} ids={ids.split(',').flatMap((id) => id.trim() || [])} />;
}

function CollectionGroup({ ids }: { ids: readonly string[] }) {
  const shop = useShopId();
  const { query, rows } = useCollectionRows();
  const isStillInFront = useIsStillInFront();
  // While this is set, it takes the place of the members found in the rows, so a change in the
  // rows doesn't alter the group being worked on. Null means that the rows decide.
  const [held, hold] = useState<readonly RequisitionHeader[] | null>(null);
  // Kept here rather than in GroupPicking, because the other branch shows the same problems once
  // GroupPicking is gone.
  const [problems, setProblems] = useState(NO_PROBLEMS);
  const members = held ?? membersOf(rows, ids);
  const storageKey = groupPickedKey(ids);

  // Runs once the group is confirmed. The ticks are forgotten without waiting for the result.
  // Going back is right only if this screen is still in front, since otherwise it would close
  // whatever the user has opened meanwhile; in that case the held members are released instead.
  function leave() {
    void forgetTicks(shop, storageKey);
    if (isStillInFront()) goBack();
    else hold(null);
  }

  return (
    <>
      <ScreenHeader
        testID="group-header"
        title={TEXTS.title}
        subtitle={
          members.length
            ? (sharedBatchId(members) ? TEXTS.batch : '') + TEXTS.merged(members.length)
            : undefined
        }
        belowAppHeader
        onBack={goBack}
      />
      {members.length > 0 && new Set(members.map(collectionGroupKey)).size === 1 ? (
        <GroupPicking
          members={members}
          storageKey={storageKey}
          hold={hold}
          onConfirmed={leave}
          problems={problems}
          setProblems={setProblems}
        />
      ) : (
        <Screen testID="screen-collection-group" insetTop={false}>
          <GroupProblems problems={problems} members={members} />
          <NoGroup ids={ids} query={query} isMixed={members.length > 0} />
        </Screen>
      )}
    </>
  );
}

type NoGroupProps = Pick<ReturnType<typeof useCollectionRows>, 'query'> & {
  ids: readonly string[];
  /**
   * True if members were found but their group keys differ, false if none of the ids gave a
   * member.
   */
  isMixed: boolean;
};

/**
 * The order of the checks matters: mixed members are reported first, whatever the state of the
 * query, and a failure counts only while there is no list at all.
 */
function NoGroup({ ids, query, isMixed }: NoGroupProps) {
  const { failure, retry } = useLastingFailure(query, undefined, false);
  // The flag is true only when the list has data and no member was found in it, which is the one
  // case where the answer is used.
  const { wereConfirmed, isFetching } = useWereConfirmed(ids, !isMixed && !!query.data);
  if (isMixed) return <EmptyState testID="group-mixed" title={TEXTS.mixed} />;
  if (failure && !query.data) {
    return <ErrorState message={TEXTS.failed} retrying={query.isFetching} onRetry={retry} />;
  }
  // Waits for both requests, so that the text for vanished requisitions doesn't flash up before it
  // is known whether they were confirmed.
  if (query.isFetching || isFetching) return <Skeleton height={176} />;
  return <EmptyState testID="group-empty" title={wereConfirmed ? TEXTS.confirmed : TEXTS.gone} />;
}
