/*
 * Asks for confirmation before one basket is deleted. Confirming runs the delete mutation with the
 * basket's id, and its pending state locks both buttons and marks the sheet busy. The sheet closes
 * only on success; after a failure it stays open with the message, so the same button can try
 * again.
 */
import { failureText } from '@/core/envelope';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { MISSING } from '@/design/format/money';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useDeleteBasket } from './queries';
import type { BasketRow } from './records';

const TEXTS = {
  title: 'حذف سبد',
  cancel: 'انصراف',
  confirm: 'حذف',
  failed: 'سبد حذف نشد؛ دوباره تلاش کنید.',
  question: (basket: string) => `آیا از حذف سبد «${basket}» اطمینان دارید؟`,
} as const;

export function DeleteBasketSheet({ basket, onClose }: { basket: BasketRow; onClose: () => void }) {
  const remove = useDeleteBasket();
  // Names the basket by title and store, skipping a part that is null or only spaces, so no
  // separator is left hanging. Title ' A ' with no store gives 'A'; with neither, the empty label
  // falls back to MISSING in the question.
  const label = [basket.title, basket.storeName]
    .map((text) => text?.trim())
    .filter(Boolean)
    .join(' · ');
  return (
    <BottomSheet
      visible
      testID="sheet-basket-delete"
      title={TEXTS.title}
      onClose={onClose}
      busy={remove.isPending}
      footer={
        <>
          <AppButton
            testID="btn-basket-delete-cancel"
            variant="secondary"
            title={TEXTS.cancel}
            disabled={remove.isPending}
            onPress={onClose}
          />
          <AppButton
            testID="btn-basket-delete-confirm"
            variant="danger"
            title={TEXTS.confirm}
            loading={remove.isPending}
            onPress={() => remove.mutate(basket.orderHeaderId, { onSuccess: onClose })}
          />
        </>
      }
    >
      <AppText>{TEXTS.question(label || MISSING)}</AppText>
      {remove.isError && <InlineMessage tone="danger" text={failureText(remove.error, TEXTS.failed)} />}
    </BottomSheet>
  );
}
