/*
 * Asks before a deletion and runs it as a mutation, which supplies the busy state and the failure
 * text.
 */
import { useMutation } from '@tanstack/react-query';
import { failureText } from '@/core/envelope';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';

const TEXTS = { remove: 'حذف', failed: 'حذف انجام نشد؛ دوباره تلاش کنید.' } as const;

type ConfirmDeleteSheetProps = {
  title: string;
  message: string;
  /** Deletes, and closes the sheet in the end. */
  onConfirm: () => Promise<unknown>;
  onClose: () => void;
  testID: string;
};

export function ConfirmDeleteSheet({ onConfirm, ...sheet }: ConfirmDeleteSheetProps) {
  // Stays busy after success as well as while pending: onConfirm closes the sheet itself, and
  // until it is gone a second press must not delete again.
  const removal = useMutation({ mutationFn: onConfirm });
  return (
    <ConfirmSheet
      {...sheet}
      visible
      confirmLabel={TEXTS.remove}
      busy={removal.isPending || removal.isSuccess}
      problem={removal.isError ? failureText(removal.error, TEXTS.failed) : null}
      onConfirm={() => removal.mutate()}
    />
  );
}
