/*
 * Asks the user to confirm one change of a setup step: confirming it, putting it off or opening it
 * again. The sheet checks the input, shows progress and keeps failures in view, while the caller
 * does the actual work in `onSubmit` and takes the sheet away on success.
 */
import { useState } from 'react';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { CheckRow } from '@/design/sheets/CheckRow';
import { SheetActions } from '@/design/sheets/SheetActions';
import { confirmLabelOf, type OnboardingStep, reopenLabelOf, type StepAction } from './onboarding';

const TEXTS = {
  later: 'این مرحله را بعداً انجام می‌دهم',
  tickFirst: 'برای موکول کردن این مرحله، گزینهٔ «این مرحله را بعداً انجام می‌دهم» را تیک بزنید.',
  // Takes the title just as `locks` does, since the body picks one of the two and calls it the
  // same way.
  question: (title: string) => `«${title}» تأیید شود؟`,
  locks: (title: string) =>
    `با باز شدن «${title}»، تا این مرحله دوباره انجام یا موکول نشود، بقیهٔ سیستم برای همهٔ کاربران کسب‌وکار بسته می‌ماند. ادامه می‌دهید؟`,
  defer: 'ثبت موکول',
  cancel: 'انصراف',
  failed: 'ثبت این مرحله انجام نشد؛ دوباره تلاش کنید.',
} as const;

function saveTitleOf(step: OnboardingStep, action: StepAction): string {
  if (action === 'defer') return TEXTS.defer;
  return action === 'reopen' ? reopenLabelOf(step) : confirmLabelOf(step);
}

type StepActionSheetProps = {
  step: OnboardingStep;
  action: StepAction;
  /** Carries the action out; whoever does it closes the sheet. */
  onSubmit: () => Promise<void>;
  onClose: () => void;
};

export function StepActionSheet({ step, action, onSubmit, onClose }: StepActionSheetProps) {
  const [isTicked, setTicked] = useState(false);
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);

  const submit = async () => {
    // Putting off needs the tick as a deliberate second act; the other two actions go straight on.
    // The hint stays until the next attempt, as ticking alone doesn't clear it.
    if (action === 'defer' && !isTicked) {
      setError(TEXTS.tickFirst);
      return;
    }
    setError(null);
    setBusy(true);
    try {
      await onSubmit();
    } catch (failure) {
      // The sheet must stay usable after a failure: the message appears below and the same button
      // tries again.
      setError(shownText(failure, TEXTS.failed));
    }
    // Reached after success and failure alike, since the error is caught above.
    setBusy(false);
  };

  return (
    <BottomSheet
      visible
      testID={`sheet-onboarding-${action}`}
      title={step.title}
      onClose={() => {
        // While saving, closing is ignored here just as the cancel button is disabled, so the
        // outcome can't get lost behind a closed sheet.
        if (!isBusy) onClose();
      }}
      footer={
        <SheetActions
          equal
          primary={{
            testID: `btn-onboarding-${action}-save`,
            title: saveTitleOf(step, action),
            loading: isBusy,
            onPress: submit,
          }}
          secondary={{
            testID: `btn-onboarding-${action}-cancel`,
            title: TEXTS.cancel,
            disabled: isBusy,
            onPress: onClose,
          }}
        />
      }
    >
      {action === 'defer' ? (
        <>
          {step.deferWarning && (
            <InlineMessage testID="onboarding-defer-warning" text={step.deferWarning} tone="warning" />
          )}
          <CheckRow
            testID="check-onboarding-defer"
            label={TEXTS.later}
            checked={isTicked}
            onChange={setTicked}
          />
        </>
      ) : (
        <AppText>{TEXTS[action === 'reopen' ? 'locks' : 'question'](step.title)}</AppText>
      )}
      {error && <InlineMessage testID="onboarding-action-error" text={error} tone="danger" />}
    </BottomSheet>
  );
}
