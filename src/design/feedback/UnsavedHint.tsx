import { AppText } from '../AppText';

/** Stands beside a field that has no save button, while what was typed isn't stored yet. */
export const UnsavedHint = ({ visible }: { visible: boolean }) =>
  visible ? (
    <AppText variant="caption" tone="danger" accessibilityLiveRegion="polite">
      هنوز ثبت نشده
    </AppText>
  ) : null;
