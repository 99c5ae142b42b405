/*
 * Shows one transfer and runs the writes that are confirmed on it: deleting it, finalizing it, or
 * deleting one of its items. The row found by id is merged with its items while it is a draft, and
 * the result feeds the header, the content and the sheet. The content opens a sheet through
 * `show`; the sheet hands its step and the items it saw back to `confirm`. That writes, tells the
 * outcome, closes the sheet and, after a delete or a finalize, moves on to a list. During such an
 * ending `settled` holds the row, so the screen stays filled when the row is no longer listed.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { useShopId } from '@/core/queries';
import { useRouteParams } from '@/core/routeParams';
import type { WriteResult } from '@/core/writes/writeTo';
import { EmptyState } from '@/design/feedback/EmptyState';
import { sayDone } from '@/design/feedback/sayDone';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { ListState } from '@/design/lists/ListState';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { backOr } from '@/frame/navigation/menuRoutes';
import { TRANSFERS_ROUTE, transfersRoute } from '../paths';
import {
  useDeleteTransfer,
  useDeleteTransferItem,
  useFinalizeTransfer,
  useTransferItems,
  useTransferRow,
} from '../queries';
import type { TransferItem } from '../records';
import { linesOfItem, transferTitleOf, withItems } from '../rules';
import { TransferContent } from './TransferContent';
import { type OpenDetailSheet, TransferDetailSheet, type TransferStep } from './TransferDetailSheet';

const TEXTS = {
  title: 'جزئیات حواله',
  failed: 'دریافت حواله انجام نشد.',
  missing: 'این حواله پیدا نشد یا به آن دسترسی ندارید.',
  itemDeleted: 'کالا از حواله حذف شد.',
} as const;

/** What ends the work on a draft, and the list that is shown then. */
const ENDINGS = {
  delete: { done: 'حواله حذف شد.', list: 'draft' },
  finalize: { done: 'حواله صادر شد.', list: 'final' },
} as const;

const SKELETONS = [200] as const;

const goBack = () => backOr(TRANSFERS_ROUTE);

/** One transfer: a draft is filled and settled here, a final one can be read. */
export function TransferDetailScreen() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const shop = useShopId();
  // Another shop or id gives another key and so a fresh mount: an open sheet or a settled row of
  // one transfer is not carried over to the next.
  return <TransferDetail key={`${shop} ${id}`} id={id} />;
}

function TransferDetail({ id }: { id: string }) {
  // `listed` gathers the rest of the result beside the query, so that row and status are later
  // held and released together and cannot drift apart.
  const { query, ...listed } = useTransferRow(id);
  // It leaves its list before its sheet, and then this screen, has gone.
  const [settled, setSettled] = useState<typeof listed | null>(null);
  const { row, status } = settled ?? listed;
  // The second argument turns false as soon as an ending begins, not only when there is no row.
  const items = useTransferItems(id, !!row && !settled);
  // Only a draft is merged with its items; a final row is taken as it came. Without a row this
  // stays empty, and the screen falls back to the loading, failed or missing state below.
  const transfer = row && status === 'draft' ? withItems(row, items.data) : row;
  const deletion = useDeleteTransfer();
  const finalization = useFinalizeTransfer();
  const itemDeletion = useDeleteTransferItem();
  const isStillInFront = useIsStillInFront();
  const [sheet, show] = useState<OpenDetailSheet | null>(null);
  const busy = deletion.isPending || finalization.isPending || itemDeletion.isPending;

  // The write has already begun when it is passed in. If it rejects, the await throws before
  // `sayDone` and `show(null)`, so nothing is reported as done, the sheet stays open and the error
  // goes on to `confirm`.
  async function settle(write: Promise<WriteResult>, done: string) {
    sayDone(await write, done);
    show(null);
  }

  async function confirm(step: TransferStep, seen: readonly TransferItem[] | undefined) {
    if (!transfer) return;
    if (step.name === 'deleteItem') {
      // An item may stand on more than one line, so the lines found for it among the seen items go
      // along with the write. The draft itself lives on, hence the early return: nothing is
      // settled and the screen is not left.
      const lines = linesOfItem(seen ?? [], step.item);
      const line = { transferBetweenWarehouseId: id, ...step.item, lines };
      await settle(itemDeletion.mutateAsync(line), TEXTS.itemDeleted);
      return;
    }
    const { done, list } = ENDINGS[step.name];
    const writes = { delete: deletion, finalize: finalization };
    // Must come before the write starts, because the row can drop out of its list while the write
    // is still awaited.
    setSettled(listed);
    try {
      await settle(writes[step.name].mutateAsync({ ...transfer, items: seen }), done);
    } catch (error) {
      // The transfer still exists after a failure, so the screen follows the list again, and the
      // error is passed on to the caller of `confirm`.
      setSettled(null);
      throw error;
    }
    // The user may have moved to another screen during the write; then no navigation pulls them
    // away, and only the held row is let go.
    if (isStillInFront()) router.dismissTo(transfersRoute(list));
    else setSettled(null);
  }

  return (
    <>
      <ScreenHeader
        testID={transfer && 'transfer-detail-header'}
        title={transfer ? transferTitleOf(transfer) : TEXTS.title}
        subtitle={
          transfer && `${transfer.senderWarehouseName ?? ''} ← ${transfer.receiverWarehouseName ?? ''}`
        }
        belowAppHeader
        onBack={goBack}
      />
      {transfer ? (
        <TransferContent
          transfer={transfer}
          status={status}
          items={items}
          onRefresh={() => Promise.all([query.refetch(), items.refetch()])}
          busy={busy}
          show={show}
        />
      ) : (
        <Screen insetTop={false}>
          <ListState
            query={{ ...query, isPending: query.isRefetching, isFetching: query.isRefetching }}
            failed={TEXTS.failed}
            skeletons={SKELETONS}
            empty={<EmptyState testID="transfer-detail-missing" title={TEXTS.missing} />}
          />
        </Screen>
      )}
      {transfer && (
        <SheetHolder sheet={sheet}>
          {(open) => (
            <TransferDetailSheet
              sheet={open}
              transfer={transfer}
              items={items.data}
              onConfirm={confirm}
              onClose={() => show(null)}
            />
          )}
        </SheetHolder>
      )}
    </>
  );
}
