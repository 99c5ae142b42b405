import { failureText } from '@/core/envelope';
import { AppButton, AppText, BottomSheet, InlineMessage } from '@/design';
import { MISSING } from '@/design/format/money';
import { useDeleteBasket } from '../queries';
import type { BasketRow } from '../records';

const TEXTS = {
  title: 'حذف سبد',
  cancel: 'انصراف',
  confirm: 'حذف',
  failed: 'سبد حذف نشد؛ دوباره تلاش کنید.',
  question: (basket: string) => `آیا از حذف سبد «${basket}» اطمینان دارید؟`,
} as const;

export function DeleteBasketSheet({ basket, onClose }: { basket: BasketRow; onClose: () => void }) {
  const remove = useDeleteBasket();
  const label = [basket.title, basket.storeName]
    .map((text) => text?.trim())
    .filter(Boolean)
    .join(' · ');
  const close = () => {
    if (!remove.isPending) onClose();
  };
  return (
    <BottomSheet
      visible
      testID="sheet-basket-delete"
      title={TEXTS.title}
      onClose={close}
      footer={
        <>
          <AppButton
            testID="btn-basket-delete-cancel"
            variant="secondary"
            title={TEXTS.cancel}
            onPress={close}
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
