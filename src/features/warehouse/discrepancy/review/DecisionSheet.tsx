import { sayDone } from '@/design/feedback/sayDone';
import { ReasonSheet } from '../../sheets/ReasonSheet';
import type { useDecide } from '../queries';
import type { DiscrepancyDecision } from '../records';
import { DECISION_TEXTS } from '../rules';

type DecisionSheetProps = {
  decision: DiscrepancyDecision;
  /** Of the screen: after a lost answer it must outlive the sheet to know of the first try. */
  write: ReturnType<typeof useDecide>;
  onDone?: (decision: DiscrepancyDecision) => void;
  onClose: () => void;
};

export function DecisionSheet({ decision, write, onDone, onClose }: DecisionSheetProps) {
  const { title, confirm, message, warning, done } = DECISION_TEXTS[decision.kind];

  async function send() {
    // A toast tells of a failure, and the sheet stays for another try.
    const result = await write.mutateAsync(decision).catch(() => null);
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
