/*
 * Shows the reason of one line, for reading if it is decided and for editing if not. The open form
 * keeps the reason and text as local state, checks them, and writes them only if something was
 * changed. All three of its buttons take this same path; approve and reject then hand the line
 * over to the caller, which asks for the confirmation. No decision is sent from here.
 */
import { useState } from 'react';
import { toPersianDigits } from '@/core/text/digits';
import { useEdit } from '@/core/writes/useEdit';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { sayDone } from '@/design/feedback/sayDone';
import { showMistake } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { SelectField } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { isKind } from '../../requisitions/rules';
import { useSetDetailReason } from '../queries';
import type { ActionedLine, DecisionKind, DiscrepancyLine } from '../records';
import {
  DESCRIPTION_MAX_LENGTH,
  lineTitle,
  OTHER_REASON,
  REASON_OPTIONS,
  type ReasonErrors,
  reasonBody,
  reasonErrors,
  reasonOf,
} from '../rules';

const TEXTS = {
  view: 'مشاهده مغایرت',
  review: 'بررسی مغایرت',
  reason: 'دلیل مغایرت',
  choose: 'انتخاب دلیل',
  description: 'توضیحات',
  // Takes the current length; the limit is the one the text field enforces.
  length: (length: number) =>
    `${toPersianDigits(length)} از ${toPersianDigits(DESCRIPTION_MAX_LENGTH)} نویسه`,
  save: 'ثبت دلیل',
  saved: 'دلیل مغایرت ثبت شد.',
  approve: 'تایید مغایرت',
  reject: 'رد مغایرت',
  close: 'بستن',
} as const;

type ReviewSheetProps = {
  /**
   * Names the discrepancy in the write, and the detail that is outdated by it.
   */
  masterId: string;
  /**
   * May change while the sheet is open, as the caller passes the newest reading.
   */
  line: ActionedLine;
  /** With the reason that the line has by then. */
  onDecide: (line: DiscrepancyLine, kind: DecisionKind) => void;
  onClose: () => void;
};

/** The reason of a line, and the way to a decision about it. A decided line can only be read. */
export function ReviewSheet(props: ReviewSheetProps) {
  // Two components rather than one with conditions, because only the open form needs the hooks for
  // writing. When the line becomes decided meanwhile, the form gives way to the read-only view.
  return props.line.isActioned ? <DecidedLine {...props} /> : <OpenLine {...props} />;
}

/**
 * The field takes undefined and not null for a missing label. The open form uses it only while the
 * chosen reason is still that of the line, as it would name the old reason after a change.
 */
const reasonLabelOf = ({ reasonDesc }: DiscrepancyLine) => reasonDesc ?? undefined;

/**
 * Draws nothing when the line has no title, so no empty row is left.
 */
function LineTitle({ line }: { line: DiscrepancyLine }) {
  const title = lineTitle(line);
  return (
    !!title && (
      <AppText variant="label" tone="secondary">
        {title}
      </AppText>
    )
  );
}

/**
 * Uses the same fields as the form, but locked, so the change handler has nothing to do.
 */
function DecidedLine({ line, onClose }: ReviewSheetProps) {
  return (
    <BottomSheet
      visible
      testID="sheet-discrepancy-review"
      title={TEXTS.view}
      onClose={onClose}
      footer={
        <AppButton testID="btn-review-close" variant="secondary" title={TEXTS.close} onPress={onClose} />
      }
    >
      <LineTitle line={line} />
      <SelectField
        testID="select-review-reason"
        label={TEXTS.reason}
        placeholder={TEXTS.choose}
        options={REASON_OPTIONS}
        value={line.reason}
        valueLabel={reasonLabelOf(line)}
        disabled
        onChange={() => {}}
      />
      <TextField
        testID="input-review-description"
        label={TEXTS.description}
        multiline
        editable={false}
        value={line.reasonDescription ?? ''}
      />
    </BottomSheet>
  );
}

function OpenLine({ masterId, line, onDecide, onClose }: ReviewSheetProps) {
  const write = useSetDetailReason(masterId);
  // Taken from the line at mounting only, so a refetch behind the sheet does not overwrite what
  // the user is typing.
  const [reason, setReason] = useState(line.reason ?? '');
  const [text, setText] = useState(line.reasonDescription ?? '');
  // Sets the line's saved reason against what the form holds now; `typed` stays without keys when
  // there is nothing to write.
  const edit = useEdit(reasonOf(line), reasonBody(reason, text));
  const [errors, setErrors] = useState<ReasonErrors>({});
  const busy = write.isPending;

  /** Saves what was changed, and goes on to the decision. */
  async function save(decision?: DecisionKind) {
    // Checked for a decision too, so a line cannot go on to approval with a reason that does not
    // pass.
    const found = reasonErrors(reason, text);
    setErrors(found);
    if (found.reason || found.description) return showMistake();
    if (Object.keys(edit.typed).length) {
      // The whole edit is sent along with the ids of the discrepancy and the line.
      const change = { masterId, detailId: line.discrepancyDetailId, ...edit };
      // A toast tells of a failure.
      const result = await write.mutateAsync(change).catch(() => null);
      // The sheet stays open with the typed text, and a decision is not started on an unsaved
      // reason.
      if (!result) return;
      // With a decision the confirmation follows at once, so the message is kept for a plain save.
      if (!decision) sayDone(result, TEXTS.saved);
    }
    // `line` still has the values from before the write, so the form's own are laid over it.
    // Approving an unchanged line skips the write and comes straight here.
    if (decision) onDecide({ ...line, reason, reasonDescription: text }, decision);
    else onClose();
  }

  return (
    <BottomSheet
      visible
      testID="sheet-discrepancy-review"
      title={TEXTS.review}
      busy={busy}
      onClose={onClose}
      footer={
        <>
          <AppButton
            testID="btn-review-approve"
            title={TEXTS.approve}
            disabled={busy}
            onPress={() => void save('approveDetail')}
          />
          <AppButton
            testID="btn-review-reject"
            variant="secondary"
            title={TEXTS.reject}
            disabled={busy}
            onPress={() => void save('rejectDetail')}
          />
        </>
      }
    >
      <LineTitle line={line} />
      <SelectField
        testID="select-review-reason"
        label={TEXTS.reason}
        required
        placeholder={TEXTS.choose}
        options={REASON_OPTIONS}
        value={reason}
        valueLabel={reason === line.reason ? reasonLabelOf(line) : undefined}
        disabled={busy}
        error={errors.reason}
        onChange={(chosen) => {
          setReason(chosen ?? '');
          // Clears both errors, since the chosen reason also decides whether a description is
          // required.
          setErrors({});
        }}
      />
      <TextField
        testID="input-review-description"
        label={TEXTS.description}
        required={isKind(reason, OTHER_REASON)}
        multiline
        editable={!busy}
        maxLength={DESCRIPTION_MAX_LENGTH}
        value={text}
        error={errors.description}
        onChangeText={(typed) => {
          setText(typed);
          // Typing answers only the error of the description; one about the reason stays until a
          // reason is chosen or the form is checked again.
          setErrors(({ reason: ofReason }) => ({ reason: ofReason }));
        }}
      />
      <AppText variant="caption" tone="muted">
        {TEXTS.length(text.length)}
      </AppText>
      <AppButton
        testID="btn-review-save"
        variant="secondary"
        title={TEXTS.save}
        loading={busy}
        disabled={busy}
        onPress={() => void save()}
      />
    </BottomSheet>
  );
}
