/*
 * Asks for confirmation, deletes the basket through a mutation, and closes once that has
 * succeeded.
 */
import { MISSING } from '@/design/format/money';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import type { BuyingKind } from '../../../orders/kinds';
import { useDeleteBasket } from '../queries';
import type { BasketRow } from '../records';

const TEXTS = {
  title: 'حذف سبد',
  confirm: 'حذف',
  failed: 'سبد حذف نشد؛ دوباره تلاش کنید.',
  question: (basket: string) => `آیا از حذف سبد «${basket}» اطمینان دارید؟`,
} as const;

type DeleteBasketSheetProps = { basket: BasketRow; kind: BuyingKind; onClose: () => void };

export function DeleteBasketSheet({ basket, kind, onClose }: DeleteBasketSheetProps) {
  const { mutateAsync: remove } = useDeleteBasket();
  // Blank parts drop out before joining, so no stray separator is left: " A " and "B" give "A ·
  // B", a missing title gives just "B". With neither, the question falls back to `MISSING`.
  const label = [basket.title, basket.storeName]
    .map((text) => text?.trim())
    .filter(Boolean)
    .join(' · ');
  return (
    <ConfirmSheet
      testID="sheet-basket-delete"
      confirmTestID="btn-basket-delete-confirm"
      cancelTestID="btn-basket-delete-cancel"
      title={TEXTS.title}
      message={TEXTS.question(label || MISSING)}
      confirmLabel={TEXTS.confirm}
      failed={TEXTS.failed}
      onConfirm={async () => {
        // Must be awaited: a failed deletion then rejects here and the closing line is not
        // reached.
        await remove({ kind, orderHeaderId: basket.orderHeaderId, seen: basket });
        onClose();
      }}
      onClose={onClose}
    />
  );
}
