import { failureText } from '@/core/envelope';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { BottomSheet } from '@/design/sheets/BottomSheet';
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
  cancel: 'انصراف',
  failed: 'انجام نشد؛ دوباره تلاش کنید.',
} as const;

type CreditConfirmSheetProps = { kind: 'delete' | 'end'; line: CreditLine; onClose: () => void };

export function CreditConfirmSheet({ kind, line, onClose }: CreditConfirmSheetProps) {
  const writes = { delete: useDeleteCredit(), end: useEndCredit() };
  const write = writes[kind];
  const { title, text, confirm } = TEXTS[kind];
  return (
    <BottomSheet
      visible
      testID="sheet-credit-confirm"
      title={title}
      onClose={onClose}
      busy={write.isPending}
      footer={
        <>
          <AppButton
            testID="btn-credit-confirm-cancel"
            variant="secondary"
            title={TEXTS.cancel}
            disabled={write.isPending}
            onPress={onClose}
          />
          <AppButton
            testID="btn-credit-confirm"
            variant="danger"
            title={confirm}
            loading={write.isPending}
            onPress={() => write.mutate(line, { onSuccess: onClose })}
          />
        </>
      }
    >
      <AppText>{kind === 'end' && line.receiptId ? TEXTS.endWithCheque : text}</AppText>
      {write.isError && <InlineMessage tone="danger" text={failureText(write.error, TEXTS.failed)} />}
    </BottomSheet>
  );
}
