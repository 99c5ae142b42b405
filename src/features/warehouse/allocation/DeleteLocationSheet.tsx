import { sayDone } from '@/design/feedback/sayDone';
import { formatCode } from '@/design/format/money';
import { ReasonSheet } from '@/design/sheets/ReasonSheet';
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
  async function remove() {
    // The reason of a failure is told by a toast, and the sheet stays for another try.
    const result = await deletion.mutateAsync(item).catch(() => null);
    if (!result) return;
    sayDone(result, TEXTS.done);
    onClose();
    onDone?.();
  }
  return (
    <ReasonSheet
      testID={testID}
      title={TEXTS.title}
      message={TEXTS.message(formatCode(item.partNumber))}
      confirmLabel={TEXTS.confirm}
      busy={deletion.isPending}
      onConfirm={() => void remove()}
      onClose={onClose}
    />
  );
}
