import { useState } from 'react';
import { useLastingFailure } from '@/core/lastingFailure';
import { useShopId } from '@/core/queries';
import { useRouteParams } from '@/core/routeParams';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { backOr } from '@/frame/navigation/menuRoutes';
import type { RequisitionHeader } from '../../requisitions/records';
import { textOf } from '../../requisitions/rules';
import { type CollectionAction, CollectionStateSheet } from '../CollectionStateSheet';
import { COLLECTION_ROUTE } from '../paths';
import { useCollectionChange, useCollectionRows } from '../queries';
import { RequisitionPicking } from './RequisitionPicking';
import { pickedKey, storeTicks } from './storedTicks';

const TEXTS = {
  title: 'اقلام درخواست',
  failed: 'دریافت درخواست با خطا مواجه شد.',
  missing: 'این درخواست دیگر در فهرست جمع‌آوری نیست.',
} as const;

const goBack = () => backOr(COLLECTION_ROUTE);

/** Where the goods of one requisition are gathered. */
export function CollectionDetailScreen() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const shop = useShopId();
  return <CollectionDetail key={`${shop} ${id}`} id={id} />;
}

function CollectionDetail({ id }: { id: string }) {
  const shop = useShopId();
  const { query, rows } = useCollectionRows();
  const change = useCollectionChange();
  const isStillInFront = useIsStillInFront();
  const [action, setAction] = useState<CollectionAction | null>(null);
  const [moved, setMoved] = useState<RequisitionHeader | null>(null);
  // It leaves the list before its sheet, and then this screen, has gone.
  const row = rows.find(({ requisitionHeaderId }) => requisitionHeaderId === id) ?? action?.row ?? moved;

  function leave() {
    void storeTicks(shop, pickedKey(id), []);
    if (!isStillInFront()) return;
    setMoved(row);
    goBack();
  }

  return (
    <>
      <ScreenHeader
        testID="collection-detail-header"
        title={row ? `${TEXTS.title} ${textOf(row.factorId)}` : TEXTS.title}
        subtitle={row?.detailOwnerBusinessName ?? undefined}
        belowAppHeader
        onBack={goBack}
      />
      {row ? (
        <RequisitionPicking row={row} onChange={(kind) => setAction({ kind, row })} />
      ) : (
        <Screen insetTop={false}>
          <NoRequisition query={query} />
        </Screen>
      )}
      <SheetHolder sheet={action}>
        {(open) => (
          <CollectionStateSheet
            action={open}
            change={change}
            onClose={() => setAction(null)}
            onDone={leave}
          />
        )}
      </SheetHolder>
    </>
  );
}

function NoRequisition({ query }: Pick<ReturnType<typeof useCollectionRows>, 'query'>) {
  const { failure, retry } = useLastingFailure(query);
  if (failure) return <ErrorState message={TEXTS.failed} retrying={query.isFetching} onRetry={retry} />;
  if (query.isFetching) return <Skeleton height={160} />;
  return <EmptyState testID="collection-detail-missing" title={TEXTS.missing} />;
}
