import { AppText } from '../AppText';

/** What is wrong with a field, under it. */
export const FieldError = ({ text }: { text?: string | null }) =>
  text ? (
    <AppText variant="caption" tone="danger" accessibilityRole="alert">
      {text}
    </AppText>
  ) : null;
