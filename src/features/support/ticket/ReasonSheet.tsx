/*
 * Asks for a reason before an action runs, and keeps the sheet open if the action fails. Confirm
 * checks the text first and starts the mutation only when nothing is wrong; the mutation then
 * drives the busy state and the footer's error.
 */
import { useMutation } from '@tanstack/react-query';
import { useState } from 'react';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { TextField } from '@/design/inputs/TextField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SaveFooter } from '@/design/sheets/SaveFooter';
import { REASON_MAX } from '../rules';

const FAILED = 'انجام نشد؛ دوباره تلاش کنید.';

type ReasonSheetProps = {
  title: string;
  message: string;
  label: string;
  confirmTitle: string;
  /** What is wrong with the reason. */
  check: (reason: string) => string | null;
  /** Does it, and closes the sheet in the end. */
  onConfirm: (reason: string) => Promise<unknown>;
  onClose: () => void;
  testID: string;
};

/** Asks why before something is done. */
export function ReasonSheet({
  title,
  message,
  label,
  confirmTitle,
  check,
  onConfirm,
  onClose,
  testID,
}: ReasonSheetProps) {
  const [reason, setReason] = useState('');
  // Set only when confirm is pressed, so the message stays as it was while the user types and is
  // judged again at the next press.
  const [problem, setProblem] = useState<string | null>(null);
  // onConfirm must reject to signal failure: whatever it resolves with counts as success and is
  // not looked at.
  const confirmed = useMutation({ mutationFn: () => onConfirm(reason.trim()) });
  // Success counts as busy too, so the sheet stays locked between the end of the action and its
  // closing and the action cannot be confirmed twice. After an error both flags are false and the
  // user may try again.
  const busy = confirmed.isPending || confirmed.isSuccess;
  return (
    <BottomSheet
      visible
      testID={testID}
      title={title}
      busy={busy}
      onClose={onClose}
      footer={
        <SaveFooter
          testID={`${testID}-confirm`}
          title={confirmTitle}
          problem={confirmed.isError ? shownText(confirmed.error, FAILED) : null}
          problemTestID={`${testID}-error`}
          busy={busy}
          onSave={() => {
            // The check sees the text as typed, while onConfirm gets it trimmed.
            const found = check(reason);
            setProblem(found);
            if (!found) confirmed.mutate();
          }}
        />
      }
    >
      <AppText>{message}</AppText>
      <TextField
        testID={`${testID}-reason`}
        label={label}
        value={reason}
        onChangeText={setReason}
        maxLength={REASON_MAX}
        multiline
        numberOfLines={3}
        editable={!busy}
        error={problem ?? undefined}
      />
    </BottomSheet>
  );
}
