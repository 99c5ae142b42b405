/*
 * Asks for the reason why a request should be revised and sends it with the row. The reason is
 * checked at each render, but its error shows only after a first try to submit. While the mutation
 * runs, the text and the cancel button are locked. Success passes the resulting basket to onDone;
 * failure leaves the sheet open with the reason still in it.
 */
import { useState } from 'react';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toast';
import { TextField } from '@/design/inputs/TextField';
import { useAnswerTo } from '@/design/inputs/useAnswerTo';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import type { BasketRow } from '../baskets/records';
import { REVISION_REASON_MAX, revisionEntityLabel, revisionReasonError, revisionWarning } from './actions';
import { useRequestRevision } from './queries';
import type { TrackingRow } from './records';
import { requestNumberOf } from './rows';

const TEXTS = {
  title: 'درخواست اصلاح',
  reason: 'دلیل اصلاح',
  failed: 'ثبت درخواست اصلاح انجام نشد؛ دوباره تلاش کنید.',
  confirm: 'تأیید درخواست اصلاح',
  cancel: 'انصراف',
  done: (entity: string, number: string) => `درخواست اصلاح ${entity} ${number} ثبت شد.`,
} as const;

type RevisionSheetProps = {
  row: TrackingRow;
  /**
   * Closing without a revision; success calls onDone alone, so the parent must remove the sheet
   * there as well.
   */
  onClose: () => void;
  /** Gets the draft basket that the request has become again, if it was found. */
  onDone: (basket: BasketRow | null) => void;
};

export function RevisionSheet({ row, onClose, onDone }: RevisionSheetProps) {
  const [reason, setReason] = useState('');
  // Keeps an untouched field free of errors. Once true it stays true, so from then on the error
  // follows the typing.
  const [tried, setTried] = useState(false);
  const revision = useRequestRevision();
  const number = requestNumberOf(row);
  const reasonError = revisionReasonError(reason);
  // Relates the mutation's error to the text now in the field. The footer shows this value, not
  // revision.error itself.
  const refusal = useAnswerTo(reason, revision.error);

  const submit = async () => {
    // Has to come before the check, or the first press with an invalid reason would give no sign.
    setTried(true);
    if (reasonError) return;
    // Declared outside the try, so that only the request is guarded: an exception from the toast
    // or from onDone isn't swallowed as if the revision had failed.
    let result: Awaited<ReturnType<typeof revision.mutateAsync>>;
    try {
      result = await revision.mutateAsync({ row, reason });
    } catch {
      // The sheet shows the mutation's error.
      return;
    }
    // Skipped when the result says that there was a message already, so the buyer isn't told
    // twice.
    if (!result.hadMessage) showToast(TEXTS.done(revisionEntityLabel(row.orderStateStr), number), 'success');
    // The basket may be null although the revision succeeded, so the parent has to handle both.
    onDone(result.basket);
  };

  return (
    <BottomSheet
      visible
      testID="sheet-tracking-revision"
      title={`${TEXTS.title} ${number}`}
      busy={revision.isPending}
      onClose={onClose}
      footer={
        <SheetActions
          secondary={{
            testID: 'btn-revision-cancel',
            title: TEXTS.cancel,
            disabled: revision.isPending,
            onPress: onClose,
          }}
          primary={{
            testID: 'btn-revision-confirm',
            title: TEXTS.confirm,
            loading: revision.isPending,
            onPress: submit,
          }}
        >
          {refusal && (
            <InlineMessage testID="revision-error" tone="danger" text={shownText(refusal, TEXTS.failed)} />
          )}
        </SheetActions>
      }
    >
      <AppText>{revisionWarning(row.orderStateStr)}</AppText>
      <TextField
        testID="input-revision-reason"
        label={TEXTS.reason}
        required
        multiline
        numberOfLines={3}
        maxLength={REVISION_REASON_MAX}
        editable={!revision.isPending}
        value={reason}
        onChangeText={setReason}
        error={(tried && reasonError) || undefined}
      />
    </BottomSheet>
  );
}
