import { failureText } from '@/core/envelope';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { BottomSheet } from '@/design/sheets/BottomSheet';

const TEXTS = {
  cancel: 'انصراف',
  confirm: 'حذف',
  failed: 'حذف انجام نشد؛ دوباره تلاش کنید.',
} as const;

type DeletePartnerSheetProps = {
  partner: 'buyer' | 'vendor';
  title: string;
  question: string;
  removal: { isPending: boolean; isError: boolean; error: unknown };
  onConfirm: () => void;
  onClose: () => void;
};

export function DeletePartnerSheet({
  partner,
  title,
  question,
  removal,
  onConfirm,
  onClose,
}: DeletePartnerSheetProps) {
  return (
    <BottomSheet
      visible
      testID={`sheet-${partner}-delete`}
      title={title}
      onClose={onClose}
      busy={removal.isPending}
      footer={
        <>
          <AppButton
            testID={`btn-${partner}-delete-cancel`}
            variant="secondary"
            title={TEXTS.cancel}
            disabled={removal.isPending}
            onPress={onClose}
          />
          <AppButton
            testID={`btn-${partner}-delete-confirm`}
            variant="danger"
            title={TEXTS.confirm}
            loading={removal.isPending}
            onPress={onConfirm}
          />
        </>
      }
    >
      <AppText>{question}</AppText>
      {removal.isError && <InlineMessage tone="danger" text={failureText(removal.error, TEXTS.failed)} />}
    </BottomSheet>
  );
}
