/*
 * Decides which sheet lies over the list of requests and moves from one to the next. The hook
 * holds the single open sheet and the id of the request whose warehouse is being checked; the
 * component takes that state and draws the sheet that matches its name. Opening a sheet replaces
 * the one before it, and null closes it. Printing may pass through the warehouse sheet before it
 * reaches a print sheet.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { OrderPrintSheet } from '@/frame/printing/OrderPrintSheet';
import { basketRoute } from '../baskets/rules';
import { mayNeedMirrorWarehouse } from './actions';
import { MirrorWarehouseSheet } from './MirrorWarehouseSheet';
import { PaymentNoticeSheet } from './PaymentNoticeSheet';
import { useCheckMirrorWarehouse } from './queries';
import { RevisionSheet } from './RevisionSheet';
import type { TrackingRow } from './records';
import { TrackingDetailSheet } from './TrackingDetailSheet';
import { TrackingPrintSheet } from './TrackingPrintSheet';

const SAVE = 'ثبت';
const SAVE_AND_PRINT = 'ثبت و چاپ';

type PrintKind = 'proforma' | 'purchase' | 'sale';

/**
 * The name decides which other fields exist. Each variant carries its row, so an open sheet keeps
 * the object it was opened with even if the list is read again.
 */
type OpenSheet =
  | { name: 'detail' | 'revision' | 'notice'; row: TrackingRow }
  | { name: 'print'; row: TrackingRow; kind: PrintKind }
  /** `thenPrint` is what the user was about to print. */
  | { name: 'warehouse'; row: TrackingRow; thenPrint?: PrintKind };

/** The sheet that is open over the list of requests. */
export function useTrackingSheet() {
  const [sheet, show] = useState<OpenSheet | null>(null);
  // Serves both as the lock in print and as the busy mark of the detail sheet.
  const [checkingId, setCheckingId] = useState<string | null>(null);
  const checkWarehouse = useCheckMirrorWarehouse();

  /** Without a receiving warehouse a purchase prints empty: the sheet asks for the warehouse first. */
  const print = async (row: TrackingRow, kind: PrintKind) => {
    // A sale skips the check, and so does a request whose orderType is set and not 0. A proforma
    // goes through it just like a purchase.
    if (kind === 'sale' || !mayNeedMirrorWarehouse(row)) {
      show({ name: 'print', row, kind });
      return;
    }
    // One check at a time: a tap during the wait is dropped, not queued, even when it concerns
    // another request.
    if (checkingId !== null) return;
    setCheckingId(row.orderHeaderId);
    try {
      const isMissing = await checkWarehouse(row.orderHeaderId);
      const next: OpenSheet = isMissing
        ? { name: 'warehouse', row, thenPrint: kind }
        : { name: 'print', row, kind };
      // By now the user may have closed the request.
      show((open) => (open?.name === 'detail' && open.row === row ? next : open));
    } catch {
      // The sheet of the request stays, and the user can try again.
    }
    // Reached after success and after failure, because the catch swallows the error. If the id
    // stayed set, the guard above would block later checks.
    setCheckingId(null);
  };

  return { sheet, show, print, checkingId };
}

/**
 * Built from the hook's return type, so a caller can spread the hook's result straight into the
 * component.
 */
type TrackingSheetProps = ReturnType<typeof useTrackingSheet> & {
  /** The request has changed since the list was read. */
  onUnavailable: () => void;
};

export function TrackingSheet({ sheet, ...rest }: TrackingSheetProps) {
  return <SheetHolder sheet={sheet}>{(open) => <Sheet sheet={open} {...rest} />}</SheetHolder>;
}

type SheetProps = Omit<TrackingSheetProps, 'sheet'> & { sheet: OpenSheet };

function Sheet({ sheet, show, print, checkingId, onUnavailable }: SheetProps) {
  const router = useRouter();
  const { row } = sheet;
  const close = () => show(null);

  switch (sheet.name) {
    case 'detail':
      return (
        <TrackingDetailSheet
          row={row}
          checking={checkingId === row.orderHeaderId}
          onClose={close}
          onPrint={(kind) => print(row, kind)}
          onWarehouse={() => show({ name: 'warehouse', row })}
        />
      );
    case 'revision':
      return (
        <RevisionSheet
          row={row}
          onClose={close}
          onDone={(basket) => {
            // Closing comes first, so the sheet does not stay open over the basket screen. Without
            // a basket no navigation follows.
            close();
            if (basket) router.push(basketRoute(basket, 'goods'));
          }}
        />
      );
    case 'notice':
      return <PaymentNoticeSheet row={row} onClose={close} />;
    case 'warehouse': {
      // When a print led here, finishing goes straight on to that print without a second check.
      // Opened from the detail sheet, thenPrint is absent and finishing only closes.
      const { thenPrint } = sheet;
      return (
        <MirrorWarehouseSheet
          orderHeaderId={row.orderHeaderId}
          poNo={row.poNoStr || row.poNo}
          confirmLabel={thenPrint ? SAVE_AND_PRINT : SAVE}
          onClose={close}
          onDone={() => show(thenPrint ? { name: 'print', row, kind: thenPrint } : null)}
        />
      );
    }
    case 'print':
      return sheet.kind === 'proforma' ? (
        <OrderPrintSheet
          orderHeaderId={row.orderHeaderId}
          document="proforma"
          number={row.poNoStr || row.poNo}
          primaryWithVat={row.sellerPrintWithVat ?? undefined}
          onClose={close}
        />
      ) : (
        <TrackingPrintSheet row={row} kind={sheet.kind} onClose={close} onUnavailable={onUnavailable} />
      );
  }
}
