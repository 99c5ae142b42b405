/*
 * Asks for confirmation and then sends the collection of one transfer, together with the round
 * that `useSeenRound` gives for its row; success is told, closes the sheet and informs the caller.
 */
import { sayDone } from '@/design/feedback/sayDone';
import { formatCode } from '@/design/format/money';
import { ReasonSheet } from '@/design/sheets/ReasonSheet';
import { useSeenRound } from '../../requisitions/queries';
import type { RequisitionHeader } from '../../requisitions/records';
import { useCollectTransferInProgress } from '../queries';

/**
 * Exported because the button that opens this sheet carries the same word.
 */
export const COLLECT = 'جمع‌آوری';

const TEXTS = {
  message: (number: string) =>
    `درخواست ${number} از «انتقال‌های در جریان» به مرحله جمع‌آوری می‌رود و از این فهرست خارج می‌شود.`,
  done: (number: string) => `درخواست ${number} به جمع‌آوری رفت.`,
} as const;

type CollectSheetProps = {
  row: RequisitionHeader;
  onClose: () => void;
  /**
   * Called after a successful collection only, whereas `onClose` also serves a sheet that is
   * dismissed.
   */
  onDone?: () => void;
};

/** Asks before the sending warehouse takes up a transfer. */
export function CollectSheet({ row, onClose, onDone }: CollectSheetProps) {
  const collection = useCollectTransferInProgress();
  const round = useSeenRound(row);
  const number = formatCode(row.factorId);

  async function collect() {
    // The reason of a failure is told by a toast, and the sheet stays for another try.
    const result = await collection.mutateAsync({ row, round }).catch(() => null);
    if (!result) return;
    sayDone(result, TEXTS.done(number));
    // The sheet is closed before `onDone` runs, as the caller may leave the screen there. In the
    // detail screen this clears `collecting` first and then calls `leave`.
    onClose();
    onDone?.();
  }

  return (
    <ReasonSheet
      testID="sheet-in-progress-collect"
      title={`${COLLECT} ${number}`}
      message={TEXTS.message(number)}
      confirmLabel={COLLECT}
      busy={collection.isPending}
      onConfirm={() => void collect()}
      onClose={onClose}
    />
  );
}
