/*
 * Asks the user to confirm an action on a ticket, with an optional reason field whose text is
 * checked on each render. Pressing confirm either points out the mistake or passes the trimmed
 * text to the start function of useSheetAction, which is given onConfirm and onClose and supplies
 * the busy and problem states shown in the footer.
 */
import { useState } from 'react';
import type { WriteResult } from '@/core/writes/writeTo';
import { AppText } from '@/design/AppText';
import type { AppButtonVariant } from '@/design/feedback/AppButton';
import { showMistake } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SaveFooter } from '@/design/sheets/SaveFooter';
import { REASON_MAX } from '../rules';
import { useSheetAction } from './useSheetAction';

const FAILED = 'انجام نشد؛ دوباره تلاش کنید.';

type ActionSheetProps = {
  title: string;
  message: string;
  confirmTitle: string;
  variant?: AppButtonVariant;
  /** Where the user has to say why: the name of the field, and what is wrong with a reason. */
  reason?: { label: string; check: (reason: string) => string | null };
  /**
   * Receives the trimmed reason, or an empty string when the sheet was opened without a reason
   * field.
   */
  onConfirm: (reason: string) => Promise<WriteResult>;
  onClose: () => void;
  testID: string;
};

/** Asks before something is done with a ticket. */
export function ActionSheet({
  title,
  message,
  confirmTitle,
  variant,
  reason,
  onConfirm,
  onClose,
  testID,
}: ActionSheetProps) {
  const [typed, setTyped] = useState('');
  // Holds back the field's error until the first press of confirm, so an untouched field is not
  // marked wrong. After that the error follows the typing.
  const [isTried, setIsTried] = useState(false);
  // Undefined without a reason prop and null for a good reason; both let the confirm go ahead.
  const mistake = reason?.check(typed);
  const { start, busy, problem } = useSheetAction({ title, act: onConfirm, onClose, failed: FAILED });
  return (
    <BottomSheet
      visible
      testID={testID}
      title={title}
      onClose={onClose}
      footer={
        <SaveFooter
          testID={`${testID}-confirm`}
          title={confirmTitle}
          variant={variant}
          problem={problem}
          problemTestID={`${testID}-error`}
          busy={busy}
          onSave={() => {
            setIsTried(true);
            if (mistake) showMistake();
            else start(typed.trim());
          }}
        />
      }
    >
      <AppText>{message}</AppText>
      {reason && (
        <TextField
          testID={`${testID}-reason`}
          label={reason.label}
          required={reason.check('') !== null}
          value={typed}
          onChangeText={setTyped}
          maxLength={REASON_MAX}
          multiline
          numberOfLines={3}
          editable={!busy}
          error={(isTried && mistake) || undefined}
        />
      )}
    </BottomSheet>
  );
}
