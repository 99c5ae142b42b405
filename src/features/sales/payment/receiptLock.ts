import { createContext } from 'react';
import { CONFIRMED_RECEIPT_STATE } from '../../orders/payments';
import type { OrderReceipt } from './records';

/** What the receipts of an order still allow in its payment plan. */
export type ReceiptLock = {
  mainConfirmed: boolean;
  hasOpenDifference: boolean;
  /** Further payments may be registered. */
  canAdd: boolean;
  canDelete: boolean;
};

export const UNLOCKED: ReceiptLock = {
  mainConfirmed: false,
  hasOpenDifference: false,
  canAdd: true,
  canDelete: true,
};

export const RECEIPT_LOCK_NOTICE = 'رسید این سفارش تایید شده است؛ ابزارهای پرداخت آن فقط قابل مشاهده‌اند.';
export const DIFFERENCE_NOTICE = 'پرداخت تکمیلی روی رسید مابه‌التفاوت ثبت می‌شود.';

/** A receipt for the difference between what was paid and what is owed says so, in one of several spellings. */
const DIFFERENCE = /مابه.?التفاوت/su;

const isConfirmed = ({ receiptState }: OrderReceipt) => receiptState === CONFIRMED_RECEIPT_STATE;
const isDifference = ({ receiptDesc }: OrderReceipt) => DIFFERENCE.test(receiptDesc ?? '');

export function orderReceiptLockOf(receipts: readonly OrderReceipt[]): ReceiptLock {
  const own = receipts.filter(({ isSystemCreated }) => isSystemCreated === true);
  if (!own.some((receipt) => !isDifference(receipt) && isConfirmed(receipt))) return UNLOCKED;
  const hasOpenDifference = own.some((receipt) => isDifference(receipt) && !isConfirmed(receipt));
  return { mainConfirmed: true, hasOpenDifference, canAdd: hasOpenDifference, canDelete: false };
}

export function receiptLockNotice({ mainConfirmed, hasOpenDifference }: ReceiptLock): string | null {
  if (!mainConfirmed) return null;
  return hasOpenDifference ? `${RECEIPT_LOCK_NOTICE} ${DIFFERENCE_NOTICE}` : RECEIPT_LOCK_NOTICE;
}

/** Carries the lock from the payment screen to its sections. */
export const ReceiptLockContext = createContext(UNLOCKED);
