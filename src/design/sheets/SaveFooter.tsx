import { View } from 'react-native';
import { AppButton, type AppButtonVariant } from '../feedback/AppButton';
import { InlineMessage } from '../feedback/InlineMessage';
import { useTheme } from '../theme';

type SaveFooterProps = {
  title?: string;
  variant?: AppButtonVariant;
  problem: string | null;
  problemTestID: string;
  busy: boolean;
  onSave: () => void;
  testID: string;
};

/** The save button of a long form. What is wrong with the form stands above it, where it is seen from every field. */
export function SaveFooter({
  title = 'ذخیره',
  variant,
  problem,
  problemTestID,
  busy,
  onSave,
  testID,
}: SaveFooterProps) {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[3] }}>
      {problem && <InlineMessage testID={problemTestID} tone="danger" text={problem} />}
      <AppButton testID={testID} title={title} variant={variant} loading={busy} onPress={onSave} />
    </View>
  );
}
