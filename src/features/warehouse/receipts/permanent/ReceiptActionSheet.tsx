/*
 * Asks for confirmation before a counted receipt is registered, sent back or called off, and then
 * sends the write. The kind of the action picks the sheet, while the round, the seen lines and the
 * search text go along with each of the three writes. Success runs through finish, which tells it,
 * closes the sheet and reports to the screen. A failed registration or return is swallowed in
 * settle, so its sheet stays open.
 */
import { useState } from 'react';
import type { WriteResult } from '@/core/writes/writeTo';
import { sayDone } from '@/design/feedback/sayDone';
import { formatCode } from '@/design/format/money';
import { isolated } from '@/design/format/texts';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { ReasonSheet } from '@/design/sheets/ReasonSheet';
import {
  permanentConfirmText,
  RETURN_DESCRIPTION_MAX,
  returnConfirmText,
  transportValuesFromRow,
} from '../../requisitions/documents';
import { useSeenRound } from '../../requisitions/queries';
import type { RequisitionHeader } from '../../requisitions/records';
import { hasBillNumber, isInitialStock } from '../../requisitions/rules';
import { TransportSheet } from '../../shipping/TransportSheet';
import { useCancelReceipt, useRegisterReceipt, useReturnReceipt, useSeenLines } from '../queries';
import { billTextOf } from '../rules';

/** What can become of goods that were counted. */
export type ReceiptAction = {
  kind: 'receive' | 'return' | 'cancel';
  /**
   * The row as it stood when the button was pressed. It supplies the texts and the starting values
   * of the sheets.
   */
  row: RequisitionHeader;
  /** What the list that it stands in was searched for. */
  search: string;
};

const TEXTS = {
  receive: 'رسید دائم',
  warning: 'قبل از رسید دائم توجه فرمایید که شمارش کالا را بدرستی انجام داده باشید.',
  billRequired: 'شماره بارنامه الزامی است.',
  received: 'رسید دائم ثبت شد.',
  return: 'برگشت از رسید دائم',
  reason: 'توضیحات برگشت',
  reasonRequired: 'توضیحات برگشت الزامی است.',
  returned: 'برگشت از رسید دائم ثبت شد.',
  cancel: 'لغو رسید',
  cancelConfirm: (bill: string) => `شماره بارنامه ${isolated(bill)} لغو شود؟`,
  canceled: 'رسید لغو شد.',
} as const;

type ReceiptActionSheetProps = {
  action: ReceiptAction;
  onClose: () => void;
  /** The receipt no longer waits to be counted. */
  onDone: () => void;
};

/**
 * All hooks run before the switch, whatever the kind is, because React needs the same hooks in the
 * same order on each render.
 */
export function ReceiptActionSheet({
  action: { kind, row, search },
  onClose,
  onDone,
}: ReceiptActionSheetProps) {
  const round = useSeenRound(row);
  // Narrowed to the receiving warehouse, since readings of the same receipt for another warehouse
  // may hold other lines. The result is a function that useState below runs once, when the sheet
  // opens.
  const seenLines = useSeenLines(row.requisitionHeaderId, row.toWarehouseId ?? null);
  // The question is about what was counted when it was asked; what somebody else counts later is told.
  const [lines] = useState(seenLines);
  const registration = useRegisterReceipt();
  const returning = useReturnReceipt();
  const cancellation = useCancelReceipt();

  // Shared by the three kinds. The action is cleared before onDone is called, which lets the
  // screen leave.
  function finish(result: WriteResult, done: string) {
    sayDone(result, done);
    onClose();
    onDone();
  }

  // Takes a write that has already started. A rejection becomes null, and then neither onClose nor
  // onDone is called.
  async function settle(written: Promise<WriteResult>, done: string) {
    // The reason of a failure is told by a toast, and the sheet stays for another try.
    const result = await written.catch(() => null);
    if (result) finish(result, done);
  }

  switch (kind) {
    case 'receive': {
      // Initial stock has no shipping to fill in, so this hides those fields and also changes the
      // message.
      const isOfInitialStock = isInitialStock(row);
      // A number that the row already has is locked. With '0' there is none: the field stays open,
      // and submitting it empty shows the required message.
      const hasBill = hasBillNumber(row.billOfLanding);
      return (
        <TransportSheet
          testID="sheet-permanent-receipt"
          title={TEXTS.receive}
          warning={TEXTS.warning}
          message={permanentConfirmText(row, isOfInitialStock)}
          initial={transportValuesFromRow(row)}
          showShipping={!isOfInitialStock}
          billRequired
          billLocked={hasBill}
          billRequiredMessage={TEXTS.billRequired}
          confirmLabel={TEXTS.receive}
          busy={registration.isPending}
          onSubmit={(values) =>
            void settle(registration.mutateAsync({ row, round, search, lines, values }), TEXTS.received)
          }
          onClose={onClose}
        />
      );
    }
    // Here the reason is compulsory, unlike the optional description of a temporary receipt.
    case 'return':
      return (
        <ReasonSheet
          testID="sheet-permanent-return"
          title={TEXTS.return}
          message={returnConfirmText(row, TEXTS.receive)}
          confirmLabel={TEXTS.return}
          description={{
            label: TEXTS.reason,
            max: RETURN_DESCRIPTION_MAX,
            required: true,
            requiredError: TEXTS.reasonRequired,
          }}
          busy={returning.isPending}
          onConfirm={(description) =>
            void settle(returning.mutateAsync({ row, round, search, lines, description }), TEXTS.returned)
          }
          onClose={onClose}
        />
      );
    // This write does not pass through settle: finish waits for its result, and a rejection goes
    // on to ConfirmSheet through the promise of onConfirm.
    case 'cancel':
      return (
        <ConfirmSheet
          testID="sheet-permanent-cancel"
          title={TEXTS.cancel}
          message={TEXTS.cancelConfirm(formatCode(billTextOf(row)))}
          confirmLabel={TEXTS.cancel}
          onConfirm={async () =>
            finish(await cancellation.mutateAsync({ row, round, search, lines }), TEXTS.canceled)
          }
          onClose={onClose}
        />
      );
  }
}
