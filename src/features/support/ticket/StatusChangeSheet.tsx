/*
 * Lets the user pick a new status for a ticket and add a note, which some statuses require. The
 * chosen status decides whether the note is needed, and from both one current mistake is derived.
 * Confirm passes the choice to the start function of useSheetAction only when there is no mistake;
 * that hook also supplies the busy and problem states for the footer.
 */
import { useState } from 'react';
import { View } from 'react-native';
import type { WriteResult } from '@/core/writes/writeTo';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { TextField } from '@/design/inputs/TextField';
import { QueryView } from '@/design/lists/QueryView';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { SaveFooter } from '@/design/sheets/SaveFooter';
import { useTheme } from '@/design/theme';
import { useSupportConstants } from '../queries';
import { REASON_MAX, statusNeedsNote, ticketNoLabel } from '../rules';
import { titlesOf } from '../states';
import { useSheetAction } from './useSheetAction';

const TEXTS = {
  title: (ticketNo: string) => `تغییر وضعیت — ${ticketNo}`,
  status: 'وضعیت تازه',
  reason: 'علت (برای پشتیبانی)',
  note: 'توضیح برای پشتیبانی (اختیاری)',
  noStatus: 'وضعیت تازه را انتخاب کنید.',
  noReason: 'برای «رد» علت را بنویسید.',
  save: 'ثبت وضعیت',
  failed: 'تغییر وضعیت انجام نشد؛ دوباره تلاش کنید.',
  statusesFailed: 'دریافت وضعیت‌ها انجام نشد.',
} as const;

type StatusChangeSheetProps = {
  /**
   * May be absent; ticketNoLabel turns it into the text for the title.
   */
  ticketNo: string | null | undefined;
  /** The statuses to choose from. */
  targets: readonly string[];
  onConfirm: (change: { statusId: string; note: string }) => Promise<WriteResult>;
  onClose: () => void;
};

export function StatusChangeSheet({ ticketNo, targets, onConfirm, onClose }: StatusChangeSheetProps) {
  const { space } = useTheme();
  const [statusId, setStatusId] = useState<string | null>(null);
  const [note, setNote] = useState('');
  // Keeps the warnings hidden until the first confirm. It is never reset, so from then on they
  // follow the input.
  const [isTried, setIsTried] = useState(false);
  const statuses = useSupportConstants('status');
  const title = TEXTS.title(ticketNoLabel(ticketNo));
  const { start, busy, problem } = useSheetAction({ title, act: onConfirm, onClose, failed: TEXTS.failed });
  // Also evaluated while no status is chosen, with null. It changes the note's label and required
  // mark as soon as another chip is picked.
  const needsNote = statusNeedsNote(statusId);

  // A missing status comes first, so only one problem is named at a time. With a status that needs
  // a note, a note of three spaces still counts as missing; with one that does not, an empty note
  // passes.
  const missing = !statusId ? TEXTS.noStatus : needsNote && !note.trim() ? TEXTS.noReason : null;
  // Shown in the footer in words. The note field is marked only once a status is chosen, because
  // before that the mistake concerns the chips and not the note.
  const mistake = isTried ? missing : null;

  function confirm() {
    setIsTried(true);
    // Tests missing rather than mistake, since mistake still has the value of the render before
    // setIsTried and would be null on the first press. The statusId test also narrows its type to
    // a string.
    if (statusId && !missing) start({ statusId, note });
  }

  return (
    <BottomSheet
      visible
      testID="sheet-support-status"
      title={title}
      onClose={onClose}
      footer={
        <View style={{ gap: space[3] }}>
          {mistake && <InlineMessage testID="support-status-problem" tone="warning" text={mistake} />}
          <SaveFooter
            testID="btn-support-status-confirm"
            title={TEXTS.save}
            problem={problem}
            problemTestID="support-status-error"
            busy={busy}
            onSave={confirm}
          />
        </View>
      }
    >
      <FormSection title={TEXTS.status} required>
        <QueryView query={statuses} failed={TEXTS.statusesFailed} skeletons={[40]}>
          {(rows) => {
            // The titles come from the loaded constants, so the chips can only be drawn inside
            // QueryView's child function.
            const titles = titlesOf(rows);
            return (
              <ChipGroup
                testID="support-status-targets"
                accessibilityLabel={TEXTS.status}
                options={targets.flatMap((value) => {
                  const label = titles.get(value);
                  // The empty array makes flatMap drop a target without a title: with two targets
                  // and a title for only one, a single chip appears.
                  return label ? { value, label } : [];
                })}
                value={statusId}
                onChange={(next) => !busy && setStatusId(next)}
              />
            );
          }}
        </QueryView>
      </FormSection>
      <TextField
        testID="input-support-status-note"
        label={needsNote ? TEXTS.reason : TEXTS.note}
        required={needsNote}
        error={(statusId && mistake) || undefined}
        hideErrorText
        value={note}
        onChangeText={setNote}
        maxLength={REASON_MAX}
        multiline
        numberOfLines={3}
        editable={!busy}
      />
    </BottomSheet>
  );
}
