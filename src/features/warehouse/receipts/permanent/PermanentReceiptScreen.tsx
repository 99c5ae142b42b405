/*
 * Shows one receipt that waits for its permanent registration, with its document or a notice that
 * it is missing. usePermanentRow finds the row by the id of the route, and a press in the document
 * stores an action that opens the matching sheet. When the write succeeds, the sheet calls leave.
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
  // A change of shop or id remounts the screen, so an open action and the search remembered by
  // usePermanentRow are not carried over to another receipt.
  return <PermanentReceipt key={`${shop} ${id}`} id={id} />;
}

function PermanentReceipt({ id }: { id: string }) {
  const { row: waiting, query, search } = usePermanentRow(id);
  // Holds the row and search text as they were at the press, so a list read again meanwhile does
  // not alter the open question.
  const [action, setAction] = useState<ReceiptAction | null>(null);
  // Takes the waiting row and the row of the open action. The row it gives back chooses between
  // the document and the missing notice.
  const { row, leave } = useLeavingRow(waiting, action?.row, goBack);

  return (
    <>
      <ScreenHeader
        testID={row ? 'permanent-detail-header' : undefined}
        title={row ? TEXTS.reference(formatCode(row.referenceId)) : TEXTS.title}
        subtitle={row?.warehouseName ?? undefined}
        belowAppHeader
        onBack={goBack}
      />
      {row ? (
        <ReceiptDocument row={row} onAction={(kind) => setAction({ kind, row, search })} />
      ) : (
        <MissingRequisition
          testID="permanent-detail-missing"
          // It may be in the list that is being read.
          query={{ ...query, isPending: query.isFetching || query.isPending }}
          failed={TEXTS.failed}
          missing={TEXTS.missing}
        />
      )}
      <SheetHolder sheet={action}>
        {(open) => <ReceiptActionSheet action={open} onClose={() => setAction(null)} onDone={leave} />}
      </SheetHolder>
    </>
  );
}
