import { shownText } from '@/core/writes/failures';
import type { AppButtonProps } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { useAnswerTo } from '@/design/inputs/useAnswerTo';
import { BottomSheet, type BottomSheetProps } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';

const TEXTS = { cancel: 'انصراف', failed: 'ثبت نشد؛ دوباره تلاش کنید.' } as const;

type InvoiceFormSheetProps = Omit<BottomSheetProps, 'visible' | 'footer'> & {
  cancelTestID: string;
  submit: AppButtonProps;
  /** What was typed and chosen. */
  form: object;
  /** Why it wasn't done. It stays to be read, as the next press may agree to it, until the form is changed. */
  error: Error | null;
};

/** A form over an invoice. While it is being sent it can neither be left nor sent again. */
export function InvoiceFormSheet({
  cancelTestID,
  submit,
  form,
  error,
  busy = false,
  onClose,
  ...sheet
}: InvoiceFormSheetProps) {
  const told = useAnswerTo(form, error);
  return (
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
          {told && (
            <InlineMessage
              testID={sheet.testID && `${sheet.testID}-error`}
              tone="danger"
              text={shownText(told, TEXTS.failed)}
            />
          )}
        </SheetActions>
      }
    />
  );
}
