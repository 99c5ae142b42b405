/*
 * Asks before a payment is deleted, naming it by its label in both the title and the question.
 */
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';

const DELETE = 'حذف';

type DeletePaymentSheetProps = {
  /** What is deleted. */
  label: string;
  onDelete: () => Promise<unknown>;
  onClose: () => void;
  testID: string;
};

export const DeletePaymentSheet = ({ label, onDelete, onClose, testID }: DeletePaymentSheetProps) => (
  <ConfirmSheet
    testID={testID}
    title={`${DELETE} ${label}`}
    message={`${label} حذف شود؟`}
    confirmLabel={DELETE}
    onConfirm={async () => {
      // The sheet closes only after the deletion went through; if it rejects, `onClose` is not
      // reached.
      await onDelete();
      onClose();
    }}
    onClose={onClose}
  />
);
