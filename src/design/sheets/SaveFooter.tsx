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

/** What is wrong with a long form stands by its button, where it is seen from every field. */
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
