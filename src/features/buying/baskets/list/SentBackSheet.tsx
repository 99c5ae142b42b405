/*
 * Shows the reason stored on the basket row in a sheet that only needs to be dismissed.
 */
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import type { BasketRow } from '../records';

const TEXTS = {
  title: 'دلیل بازگشت',
  none: 'دلیلی توسط فروشنده برای رد شدن سبد خرید در نظر گرفته نشده است.',
  ok: 'متوجه شدم',
} as const;

/** Why the seller sent a request back. */
export function SentBackSheet({ basket, onClose }: { basket: BasketRow; onClose: () => void }) {
  // `||` is needed after the trim: a reason of nothing but spaces becomes an empty string, which
  // `??` would let through as a blank sheet.
  return (
    <BottomSheet
      visible
      testID="sheet-basket-reason"
      title={TEXTS.title}
      onClose={onClose}
      footer={<AppButton testID="btn-basket-reason-ok" title={TEXTS.ok} onPress={onClose} />}
    >
      <AppText>{basket.editStateBackDesc?.trim() || TEXTS.none}</AppText>
    </BottomSheet>
  );
}
