import { shownText } from '@/core/writes/failures';
import type { AppButtonProps } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { BottomSheet, type BottomSheetProps } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';

const TEXTS = { cancel: 'انصراف', failed: 'ثبت نشد؛ دوباره تلاش کنید.' } as const;

type InvoiceFormSheetProps = Omit<BottomSheetProps, 'visible' | 'footer'> & {
  cancelTestID: string;
  submit: AppButtonProps;
  /** Why it wasn't done. It stays to be read, as the next press may agree to it. */
  error: Error | null;
};

/** A form over an invoice. While it is being sent it can neither be left nor sent again. */
export const InvoiceFormSheet = ({
  cancelTestID,
  submit,
  error,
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
        secondary={{ testID: cancelTestID, title: TEXTS.cancel, disabled: busy, onPress: onClose }}
        primary={{ ...submit, loading: busy, disabled: busy || submit.disabled }}
      >
        {error && (
          <InlineMessage
            testID={sheet.testID && `${sheet.testID}-error`}
            tone="danger"
            text={shownText(error, TEXTS.failed)}
          />
        )}
      </SheetActions>
    }
  />
);
