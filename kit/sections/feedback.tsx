/*
 * Shows buttons, messages, hints, placeholders and the empty and error states next to each other.
 * The buttons by variant are live and raise a toast, which the host mounted at the top of the
 * section is there to draw; the loading, disabled and retry examples have handlers that do
 * nothing.
 */
import { AppText } from '@/design/AppText';
import { AppButton, type AppButtonVariant } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { InfoHint } from '@/design/feedback/InfoHint';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast, ToastHost } from '@/design/feedback/toast';
import { MdiIcon } from '@/design/MdiIcon';
import { TONE_CYCLE } from '@/design/theme';

/**
 * Each variant makes one button. The secondary one also puts its icon after the title, and the
 * danger one raises a danger toast where the other two raise a success.
 */
const VARIANTS: AppButtonVariant[] = ['primary', 'secondary', 'danger'];

export function FeedbackSection() {
  // The neutral tone is added to the cycle by hand, and the message text is long enough to wrap,
  // so that the row's height and alignment can be seen. The error state appears twice, at rest and
  // while retrying.
  return (
    <>
      <ToastHost />
      {VARIANTS.map((variant) => (
        <AppButton
          key={variant}
          testID={`kit-button-${variant}`}
          title="نمایش پیام"
          variant={variant}
          icon={(color) => <MdiIcon name="refresh" size={18} color={color} />}
          iconAfter={variant === 'secondary'}
          onPress={() => showToast('سفارش ثبت شد.', variant === 'danger' ? 'danger' : 'success')}
        />
      ))}
      <AppButton title="در حال ثبت" loading onPress={() => {}} />
      <AppButton title="غیرفعال" disabled onPress={() => {}} />
      {[...TONE_CYCLE, 'neutral' as const].map((tone) => (
        <InlineMessage
          key={tone}
          tone={tone}
          text={`پیام با رنگ ${tone} که می‌تواند در چند سطر نوشته شود و جای خالی ردیف را پر کند.`}
        />
      ))}
      <AppText variant="label">سقف اعتبار</AppText>
      <InfoHint testID="kit-hint" title="سقف اعتبار" text="بیشترین مبلغی که مشتری می‌تواند بدهکار باشد." />
      <Skeleton height={48} />
      <Skeleton height={24} width="60%" />
      <ErrorState message="ارتباط با سرور برقرار نشد." onRetry={() => {}} />
      <ErrorState message="ارتباط با سرور برقرار نشد." onRetry={() => {}} retrying />
      <EmptyState title="سفارشی پیدا نشد" description="فیلترها را تغییر دهید." />
    </>
  );
}
