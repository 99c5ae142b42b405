import { useMutation } from '@tanstack/react-query';
import { shownText } from '@/core/writes/failures';
import { AppText } from '../AppText';
import type { AppButtonProps } from '../feedback/AppButton';
import { InlineMessage } from '../feedback/InlineMessage';
import { BottomSheet } from './BottomSheet';
import { SheetActions } from './SheetActions';

const TEXTS = { cancel: 'انصراف', failed: 'انجام نشد؛ دوباره تلاش کنید.' } as const;

type ConfirmSheetProps = {
  title: string;
  message: string;
  confirmLabel: string;
  /** The text for an error that isn't an `ApiError`. */
  failed?: string;
  variant?: AppButtonProps['variant'];
  /** Does it, and closes the sheet in the end. Until then the sheet can neither be left nor confirmed again. */
  onConfirm: () => unknown;
  onClose: () => void;
  testID?: string;
  confirmTestID?: string;
  cancelTestID?: string;
};

/** Asks before a step such as a deletion or the sign-out, and shows why it failed. */
export function ConfirmSheet({
  title,
  message,
  confirmLabel,
  failed = TEXTS.failed,
  variant = 'danger',
  onConfirm,
  onClose,
  testID,
  confirmTestID = testID && `${testID}-confirm`,
  cancelTestID = testID && `${testID}-cancel`,
}: ConfirmSheetProps) {
  const confirmed = useMutation({ mutationFn: async () => onConfirm() });
  const busy = confirmed.isPending || confirmed.isSuccess;
  return (
    <BottomSheet
      visible
      testID={testID}
      title={title}
      busy={busy}
      onClose={onClose}
      footer={
        <SheetActions
          equal
          secondary={{ testID: cancelTestID, title: TEXTS.cancel, disabled: busy, onPress: onClose }}
          primary={{
            testID: confirmTestID,
            variant,
            title: confirmLabel,
            loading: busy,
            onPress: () => confirmed.mutate(),
          }}
        />
      }
    >
      <AppText>{message}</AppText>
      {confirmed.isError && (
        <InlineMessage
          testID={testID && `${testID}-error`}
          tone="danger"
          text={shownText(confirmed.error, failed)}
        />
      )}
    </BottomSheet>
  );
}
