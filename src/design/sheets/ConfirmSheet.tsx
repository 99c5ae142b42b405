import { AppText } from '../AppText';
import { AppButton } from '../feedback/AppButton';
import { InlineMessage } from '../feedback/InlineMessage';
import { BottomSheet } from './BottomSheet';

const CANCEL = 'انصراف';

type ConfirmSheetProps = {
  visible: boolean;
  title: string;
  message: string;
  confirmLabel: string;
  /** What was confirmed is running: the sheet can neither be left nor confirmed again. */
  busy?: boolean;
  /** Why it failed. */
  problem?: string | null;
  onConfirm: () => void;
  onClose: () => void;
  testID?: string;
};

/** Asks before something that cannot be taken back. */
export function ConfirmSheet({
  visible,
  title,
  message,
  confirmLabel,
  busy = false,
  problem,
  onConfirm,
  onClose,
  testID,
}: ConfirmSheetProps) {
  return (
    <BottomSheet
      visible={visible}
      testID={testID}
      title={title}
      busy={busy}
      onClose={onClose}
      footer={
        <>
          <AppButton
            testID={testID && `${testID}-confirm`}
            variant="danger"
            title={confirmLabel}
            loading={busy}
            disabled={busy}
            onPress={onConfirm}
          />
          <AppButton
            testID={testID && `${testID}-cancel`}
            variant="secondary"
            title={CANCEL}
            disabled={busy}
            onPress={onClose}
          />
        </>
      }
    >
      <AppText>{message}</AppText>
      {!!problem && <InlineMessage testID={testID && `${testID}-error`} tone="danger" text={problem} />}
    </BottomSheet>
  );
}
