/*
 * Asks the user to confirm before a credit line is deleted or ended, then runs the write. `kind`
 * picks both the texts and the mutation, so the two cannot drift apart.
 */
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { useDeleteCredit, useEndCredit } from './queries';
import type { CreditLine } from './records';

const TEXTS = {
  delete: {
    title: 'حذف اعتبار',
    text: 'این اعتبار حذف می‌شود و قابل بازگشت نیست.',
    confirm: 'حذف',
  },
  end: {
    title: 'پایان اعتبار',
    text: 'اعتبار غیرفعال می‌شود و «تا تاریخ» آن امروز می‌شود.',
    confirm: 'پایان اعتبار',
  },
  endWithCheque: 'اعتبار غیرفعال می‌شود، «تا تاریخ» امروز می‌شود و چک تضمین به مشتری عودت داده می‌شود.',
} as const;

type CreditConfirmSheetProps = { kind: 'delete' | 'end'; line: CreditLine; onClose: () => void };

export function CreditConfirmSheet({ kind, line, onClose }: CreditConfirmSheetProps) {
  // Both hooks run on every render, since the order of hooks must not depend on `kind`; only the
  // chosen one is fired.
  const writes = { delete: useDeleteCredit(), end: useEndCredit() };
  const { title, text, confirm } = TEXTS[kind];
  return (
    <ConfirmSheet
      testID="sheet-credit-confirm"
      confirmTestID="btn-credit-confirm"
      cancelTestID="btn-credit-confirm-cancel"
      title={title}
      message={kind === 'end' && line.receiptId ? TEXTS.endWithCheque : text}
      confirmLabel={confirm}
      onConfirm={async () => {
        // The sheet closes after the write succeeds. On a rejection `onClose` is skipped and the
        // error passes to `ConfirmSheet`.
        await writes[kind].mutateAsync(line);
        onClose();
      }}
      onClose={onClose}
    />
  );
}
