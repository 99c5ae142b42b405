import { toPersianDigits } from '@/core/text/digits';

/** How far a photo of a receipt has got. */
export type ReceiptStage =
  | { step: 'preparing' }
  /** With the part that has gone out, from 0 to 1. */
  | { step: 'sending'; sent: number }
  | { step: 'reading' };

export function receiptStageText(stage: ReceiptStage): string {
  switch (stage.step) {
    case 'preparing':
      return 'عکس گرفته شد؛ در حال آماده‌سازی روی گوشی…';
    case 'sending': {
      const percent = Math.min(100, Math.max(0, Math.round(stage.sent * 100)));
      return `در حال ارسال عکس به سرور… ${toPersianDigits(percent)}٪`;
    }
    case 'reading':
      return 'عکس به سرور رسید؛ در حال خواندن رسید…';
  }
}
