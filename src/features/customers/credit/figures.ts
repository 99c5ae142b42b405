/*
 * Describes the six credit figures as data: their titles and explanations, and in which order,
 * pair and color they are drawn. `help` ties the two together, as each figure names its entry in
 * `CREDIT_HELP`. The view only walks the pairs, so order and grouping are decided here.
 */
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import type { MdiName } from '@/design/MdiIcon';
import type { Tone } from '@/design/theme';

/** What each of a customer's figures is called, and what it means. */
export const CREDIT_HELP = {
  remaining: {
    title: 'مانده اعتبار فعال',
    text: 'مبلغی از اعتبارهای فعال مشتری که در حال حاضر برای ثبت سفارش یا خرید جدید قابل استفاده است.',
  },
  active: {
    title: 'اعتبار فعال',
    text: 'مجموع اعتبارهای معتبر مشتری که در بازه زمانی فعلی فعال هستند؛ شامل بخش استفاده‌شده و بخش باقی‌مانده، مطابق شرایط اعتبار.',
  },
  creditor: {
    title: 'مانده بستانکار',
    text: 'مبلغی که مشتری به نفع خود در حساب دارد و می‌تواند طبق ضوابط مالی برای تسویه بدهی یا خریدهای بعدی استفاده کند.',
  },
  used: {
    title: 'اعتبار مصرف‌شده',
    text: 'بخشی از اعتبار تخصیص‌یافته به مشتری که بابت خریدها یا تعهدات ثبت‌شده استفاده شده و هنوز آزاد نشده است.',
  },
  reserved: {
    title: 'اعتبار رزروشده',
    text: 'مبلغی از اعتبار مشتری که برای سفارش‌های در جریان کنار گذاشته شده و تا زمان تعیین تکلیف سفارش، قابل استفاده مجدد نیست.',
  },
  cheques: {
    title: 'چک‌های پاس نشده',
    text: 'مجموع مبلغ چک‌هایی که مشتری داده و بانک هنوز وصول نکرده است؛ تا پاس شدن آن‌ها این پول دریافت نشده است.',
  },
} as const;

/**
 * `help` also ends up in the test ids and React keys of the tiles, so a figure should appear only
 * once, and renaming a key changes what tests look for.
 */
export type CreditFigure = {
  help: keyof typeof CREDIT_HELP;
  icon: MdiName;
  /**
   * May give null or undefined when the server sent no amount; the value is passed on as it is,
   * not turned into 0.
   */
  amountOf: (customer: CreditCustomerRow) => number | null | undefined;
  /** The two that matter most have none, and are drawn larger. */
  tone?: Tone;
};

/** In pairs, as they stand side by side where there is room. */
export const FIGURE_PAIRS: readonly (readonly CreditFigure[])[] = [
  [
    { help: 'remaining', icon: 'wallet-outline', amountOf: (one) => one.remainingActiveCredit },
    { help: 'active', icon: 'credit-card-check-outline', amountOf: (one) => one.activeCredit },
  ],
  [
    { help: 'creditor', icon: 'cash-plus', tone: 'neutral', amountOf: (one) => one.creditorBalance },
    { help: 'used', icon: 'cart-check', tone: 'success', amountOf: (one) => one.usedCredit },
  ],
  [
    { help: 'reserved', icon: 'lock-clock', tone: 'info', amountOf: (one) => one.reservedCredit },
    { help: 'cheques', icon: 'checkbook', tone: 'warning', amountOf: (one) => one.debtWithUnclearedCheque },
  ],
];
