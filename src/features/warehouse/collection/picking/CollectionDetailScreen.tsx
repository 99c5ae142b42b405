/*
 * Shows the picking of the requisition that the route names. Its row is looked up in the
 * collection list: if there is one, it can be picked and its actions open a sheet; if not, a
 * message tells whether it was confirmed or is missing. Once a sheet reports that it is done, the
 * stored ticks are dropped and the screen is left.
 */
import { useState } from 'react';
import { useShopId } from '@/core/queries';
import { useRouteParams } from '@/core/routeParams';
import { formatCode } from '@/design/format/money';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { backOr } from '@/frame/navigation/menuRoutes';
import { MissingRequisition } from '../../requisitions/lines/MissingRequisition';
import { useLeavingRow } from '../../requisitions/useLeavingRow';
import { type CollectionAction, CollectionSheets } from '../CollectionSheets';
import { COLLECTION_ROUTE } from '../paths';
import { useCollectionRows, useShownRow, useWereConfirmed } from '../queries';
import { RequisitionPicking } from './RequisitionPicking';
import { forgetTicks, pickedKey } from './storedTicks';

const TEXTS = {
  title: 'اقلام درخواست',
  failed: 'دریافت درخواست با خطا مواجه شد.',
  confirmed: 'جمع‌آوری این درخواست تائید شده است.',
  missing: 'این درخواست دیگر در فهرست جمع‌آوری نیست.',
} as const;

const goBack = () => backOr(COLLECTION_ROUTE);

/** Where the goods of one requisition are gathered. */
export function CollectionDetailScreen() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const shop = useShopId();
  // The key mounts the detail anew when the shop or the id changes, so an open sheet isn't carried
  // over to another requisition.
  return <CollectionDetail key={`${shop} ${id}`} id={id} />;
}

function CollectionDetail({ id }: { id: string }) {
  const shop = useShopId();
  const { query, rows } = useCollectionRows();
  const shownRow = useShownRow();
  // Holds the row and the ticks as they were when the sheet was asked for; null means that none is
  // open.
  const [action, setAction] = useState<CollectionAction | null>(null);
  const listed = rows.find(({ requisitionHeaderId }) => requisitionHeaderId === id);
  const { row, leave } = useLeavingRow(listed, action?.row, goBack);

  // The condition is true only once the list has data and still gives no row, for that is when the
  // screen must tell a confirmed requisition from a missing one.
  const { wereConfirmed, isFetching } = useWereConfirmed(id ? [id] : [], !row && !!query.data);

  // The ticks are dropped under this shop and this requisition's key. That isn't awaited, so
  // leaving doesn't wait for it.
  function finish() {
    void forgetTicks(shop, pickedKey(id));
    leave();
  }

  return (
    <>
      <ScreenHeader
        testID="collection-detail-header"
        title={row ? `${TEXTS.title} ${formatCode(row.factorId)}` : TEXTS.title}
        subtitle={row?.detailOwnerBusinessName ?? undefined}
        belowAppHeader
        onBack={goBack}
      />
      {row ? (
        <RequisitionPicking
          row={row}
          onChange={(kind, picked) => setAction({ kind, row: shownRow(row), picked })}
        />
      ) : (
        <MissingRequisition
          testID="collection-detail-missing"
          // It may be in the list that is being read.
          query={{ ...query, isPending: query.isFetching || isFetching }}
          failed={TEXTS.failed}
          missing={wereConfirmed ? TEXTS.confirmed : TEXTS.missing}
        />
      )}
      <SheetHolder sheet={action}>
        {(open) => <CollectionSheets action={open} onClose={() => setAction(null)} onDone={finish} />}
      </SheetHolder>
    </>
  );
}
