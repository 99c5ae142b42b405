import { AppText } from '../AppText';
import { AppButton } from '../feedback/AppButton';
import { BottomSheet } from './BottomSheet';

const CANCEL = 'انصراف';

type ConfirmSheetProps = {
  visible: boolean;
  title: string;
  message: string;
  confirmLabel: string;
  /** What was confirmed is running: the sheet can neither be left nor confirmed again. */
  busy?: boolean;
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
    </BottomSheet>
  );
}
