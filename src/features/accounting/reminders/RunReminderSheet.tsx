/*
 * Starts a reminder run, as a preview or for real, and shows how it ended. The checkbox chooses
 * the mode, `submit` sends it through the mutation, and the answer becomes a message kept in
 * state. A failure is shown from the mutation's own error instead, so it can stand beside the
 * result of an earlier run. While a run is pending the mode and the close button are locked.
 */
import { useState } from 'react';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { CheckRow } from '@/design/sheets/CheckRow';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useReceivableSmsSetting, useRunReminders } from './queries';
import { type RunResultMessage, runResultMessageOf, SMS_DISABLED_TEXT } from './rules';

const TEXTS = {
  title: 'اجرای یادآور سررسید',
  daily: 'سامانه هر روز ساعت ۸ صبح خودکار اجرا می‌کند. اینجا می‌توانید زودتر اجرا کنید.',
  once: 'هر قلم بدهی در هر پله شدت فقط یک بار یادآوری می‌شود، پس اجرای دوباره یادآور تکراری نمی‌سازد.',
  dryRun: 'فقط پیش‌نمایش (چیزی فرستاده نمی‌شود)',
  close: 'بستن',
  cancel: 'انصراف',
  preview: 'پیش‌نمایش',
  previewLabel: 'پیش‌نمایش یادآور سررسید',
  run: 'اجرا',
  runLabel: 'اجرای واقعی یادآور سررسید',
  failed: 'اجرای یادآور انجام نشد؛ دوباره تلاش کنید.',
} as const;

export function RunReminderSheet({ onClose }: { onClose: () => void }) {
  // Starts as a preview, so a real run takes a deliberate untick first.
  const [isDryRun, setIsDryRun] = useState(true);
  // A run that fails leaves the last result standing.
  const [result, setResult] = useState<RunResultMessage | null>(null);
  const sms = useReceivableSmsSetting();
  const run = useRunReminders();

  // Uses the `isDryRun` of the render in which the button was pressed, for both the request and
  // the wording of the result, so a preview is never reported as a real run.
  async function submit() {
    try {
      setResult(runResultMessageOf(await run.mutateAsync(isDryRun), isDryRun));
    } catch {
      // Stands in the sheet.
    }
  }

  // The second button reads as cancel until there is a result and as close from then on, because
  // by then a run may have been carried out and there is nothing left to cancel.
  return (
    <BottomSheet
      visible
      testID="sheet-run-reminders"
      title={TEXTS.title}
      onClose={onClose}
      busy={run.isPending}
      footer={
        <SheetActions
          secondary={{
            testID: 'btn-run-reminders-close',
            title: result ? TEXTS.close : TEXTS.cancel,
            disabled: run.isPending,
            onPress: onClose,
          }}
          primary={{
            testID: 'btn-run-reminders-submit',
            title: isDryRun ? TEXTS.preview : TEXTS.run,
            accessibilityLabel: isDryRun ? TEXTS.previewLabel : TEXTS.runLabel,
            loading: run.isPending,
            // `submit` catches a failed run itself, so dropping its promise leaves no unhandled
            // rejection.
            onPress: () => void submit(),
          }}
        >
          {run.isError && (
            <InlineMessage
              testID="run-reminders-error"
              tone="danger"
              text={shownText(run.error, TEXTS.failed)}
            />
          )}
        </SheetActions>
      }
    >
      <AppText>{TEXTS.daily}</AppText>
      <AppText variant="caption" tone="muted">
        {TEXTS.once}
      </AppText>
      {sms.isKnown && !sms.isEnabled && (
        <InlineMessage testID="run-reminders-sms-off" tone="warning" text={SMS_DISABLED_TEXT} />
      )}
      <CheckRow
        testID="check-run-reminders-dry"
        label={TEXTS.dryRun}
        checked={isDryRun}
        onChange={(checked) => {
          // A switch during a run would change the button's label while the request under way
          // still has the old mode.
          if (!run.isPending) setIsDryRun(checked);
        }}
      />
      {result && (
        <InlineMessage testID={`run-result-${result.outcome}`} tone={result.tone} text={result.text} />
      )}
    </BottomSheet>
  );
}
