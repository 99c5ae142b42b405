import type { AppButtonProps } from '@/design/feedback/AppButton';
import { BottomSheet, type BottomSheetProps } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';

const CANCEL = 'انصراف';

type InvoiceFormSheetProps = Omit<BottomSheetProps, 'visible' | 'footer'> & {
  cancelTestID: string;
  submit: AppButtonProps;
};

/** A form over an invoice. While it is being sent it can neither be left nor sent again. */
export const InvoiceFormSheet = ({
  cancelTestID,
  submit,
  busy = false,
  onClose,
  ...sheet
}: InvoiceFormSheetProps) => (
  <BottomSheet
    {...sheet}
    visible
    busy={busy}
    onClose={onClose}
    footer={
      <SheetActions
        secondary={{ testID: cancelTestID, title: CANCEL, disabled: busy, onPress: onClose }}
        primary={{ ...submit, loading: busy, disabled: busy || submit.disabled }}
      />
    }
  />
);
