/*
 * Asks the user to confirm, then deletes the address of one stored item. On confirming, the write
 * runs first, its result is announced, and only after that do onClose and the optional onDone run.
 */
import { useState } from 'react';
import { sayDone } from '@/design/feedback/sayDone';
import { formatCode } from '@/design/format/money';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import type { useDeleteAllocate } from './queries';
import type { StoredItem } from './records';

const TEXTS = {
  title: 'حذف آدرس کالا',
  message: (code: string) => `آیا از حذف آدرس‌دهی کالا با کد «${code}» اطمینان دارید؟`,
  confirm: 'حذف',
  done: 'آدرس کالا حذف شد.',
} as const;

type DeleteLocationSheetProps = {
  item: StoredItem;
  deletion: ReturnType<typeof useDeleteAllocate>;
  onClose: () => void;
  onDone?: () => void;
  testID: string;
};

export function DeleteLocationSheet({ item, deletion, onClose, onDone, testID }: DeleteLocationSheetProps) {
  // Holds the item as it was when the sheet was mounted, because useState ignores later values of
  // the prop. A list that is read again while the sheet is open doesn't change what goes to the
  // deletion; the message still follows the prop.
  const [seen] = useState(item);

  async function remove() {
    // If this rejects, nothing below runs: there is no done message and the sheet isn't closed
    // from here.
    const result = await deletion.mutateAsync(seen);
    sayDone(result, TEXTS.done);
    onClose();
    onDone?.();
  }
  return (
    <ConfirmSheet
      testID={testID}
      title={TEXTS.title}
      message={TEXTS.message(formatCode(item.partNumber))}
      confirmLabel={TEXTS.confirm}
      onConfirm={remove}
      onClose={onClose}
    />
  );
}
