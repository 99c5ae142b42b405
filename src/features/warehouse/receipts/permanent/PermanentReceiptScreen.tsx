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
import { useChangeRequisitionState, useDeleteReceipt } from '../../requisitions/queries';
import type { RequisitionHeader } from '../../requisitions/records';
import { textOf } from '../../requisitions/rules';
import { RECEIPTS_ROUTE } from '../paths';
import { usePermanentRow } from '../queries';
import { type ReceiptAction, ReceiptActionSheet } from './ReceiptActionSheet';
import { ReceiptDocument } from './ReceiptDocument';

const TEXTS = {
  title: 'رسید دائم',
  reference: (number: string) => `شماره مرجع: ${number}`,
  failed: 'دریافت بارنامه با خطا مواجه شد.',
  missing: 'این بارنامه دیگر در انتظار رسید دائم نیست.',
} as const;

const goBack = () => backOr(RECEIPTS_ROUTE);

/** Where arrived goods are counted, and received for good. */
export function PermanentReceiptScreen() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const shop = useShopId();
  return <PermanentReceipt key={`${shop} ${id}`} id={id} />;
}

function PermanentReceipt({ id }: { id: string }) {
  const { row: waiting, query, fetchStage } = usePermanentRow(id);
  // Of the screen: after a lost answer they must outlive the sheet to know of the first try.
  const change = useChangeRequisitionState(fetchStage);
  const deletion = useDeleteReceipt(fetchStage);
  const isStillInFront = useIsStillInFront();
  const [action, setAction] = useState<ReceiptAction | null>(null);
  const [settled, setSettled] = useState<RequisitionHeader | null>(null);
  // It leaves the list before its sheet, and then this screen, has gone.
  const row = waiting ?? action?.row ?? settled;

  return (
    <>
      <ScreenHeader
        testID={row ? 'permanent-detail-header' : undefined}
        title={row ? TEXTS.reference(textOf(row.referenceId)) : TEXTS.title}
        subtitle={row?.warehouseName ?? undefined}
        belowAppHeader
        onBack={goBack}
      />
      {row ? (
        <ReceiptDocument row={row} onAction={(kind) => setAction({ kind, row })} />
      ) : (
        <Screen insetTop={false}>
          <NoReceipt query={query} />
        </Screen>
      )}
      <SheetHolder sheet={action}>
        {(open) => (
          <ReceiptActionSheet
            action={open}
            change={change}
            deletion={deletion}
            onClose={() => setAction(null)}
            onDone={() => {
              if (!isStillInFront()) return;
              setSettled(open.row);
              goBack();
            }}
          />
        )}
      </SheetHolder>
    </>
  );
}

function NoReceipt({ query }: Pick<ReturnType<typeof usePermanentRow>, 'query'>) {
  const { failure, retry } = useLastingFailure(query);
  if (failure) return <ErrorState message={TEXTS.failed} retrying={query.isFetching} onRetry={retry} />;
  if (query.isFetching || query.isPending) return <Skeleton height={160} />;
  return <EmptyState testID="permanent-detail-missing" title={TEXTS.missing} />;
}
