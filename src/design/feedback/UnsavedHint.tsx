import { AppText } from '../AppText';

/** Beside a field that is written by itself, while what it shows isn't stored yet. */
export const UnsavedHint = ({ visible }: { visible: boolean }) =>
  visible ? (
    <AppText variant="caption" tone="danger" accessibilityLiveRegion="polite">
      هنوز ثبت نشده
    </AppText>
  ) : null;
