/*
 * Asks for confirmation before a buyer or vendor is deleted; the caller supplies the texts and the
 * delete itself.
 */
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';

type DeletePartnerSheetProps = {
  partner: 'buyer' | 'vendor';
  title: string;
  question: string;
  remove: () => Promise<unknown>;
  onClose: () => void;
};

export const DeletePartnerSheet = ({
  partner,
  title,
  question,
  remove,
  onClose,
}: DeletePartnerSheetProps) => (
  <ConfirmSheet
    testID={`sheet-${partner}-delete`}
    confirmTestID={`btn-${partner}-delete-confirm`}
    cancelTestID={`btn-${partner}-delete-cancel`}
    title={title}
    message={question}
    confirmLabel="حذف"
    failed="حذف انجام نشد؛ دوباره تلاش کنید."
    onConfirm={async () => {
      // The order matters: if the delete rejects, onClose is not reached and the rejection passes
      // to ConfirmSheet, which was given the failure text.
      await remove();
      onClose();
    }}
    onClose={onClose}
  />
);
