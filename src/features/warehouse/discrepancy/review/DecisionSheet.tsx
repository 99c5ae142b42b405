/*
 * Asks for confirmation of a decision, with texts picked by its kind, and sends it. Only a
 * successful write tells the user, then the caller through `onDone`, and then closes the sheet.
 */
import { sayDone } from '@/design/feedback/sayDone';
import { ReasonSheet } from '@/design/sheets/ReasonSheet';
import { useDecide } from '../queries';
import type { DiscrepancyDecision } from '../records';
import { DECISION_TEXTS } from '../rules';

type DecisionSheetProps = {
  decision: DiscrepancyDecision;
  onDone?: (decision: DiscrepancyDecision) => void;
  onClose: () => void;
};

export function DecisionSheet({ decision, onDone, onClose }: DecisionSheetProps) {
  const write = useDecide();
  const { title, confirm, message, warning, done } = DECISION_TEXTS[decision.kind];

  async function send() {
    // A toast tells of a failure, and the sheet stays for another try.
    const result = await write.mutateAsync(decision).catch(() => null);
    // The failed write was turned into null above; returning here skips `onDone`, so the caller
    // does not mark anything as decided.
    if (!result) return;
    sayDone(result, done);
    onDone?.(decision);
    onClose();
  }

  return (
    <ReasonSheet
      testID="sheet-discrepancy-decision"
      title={title}
      message={message(decision)}
      warning={warning}
      confirmLabel={confirm}
      busy={write.isPending}
      onConfirm={() => void send()}
      onClose={onClose}
    />
  );
}
