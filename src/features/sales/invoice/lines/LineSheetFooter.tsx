import { Children, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { shownText } from '@/core/writes/failures';
import { WriteStopped } from '@/core/writes/write';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { useTheme } from '@/design/theme';

type LineSheetFooterProps = {
  error: Error | null;
  testID: string;
  /** The buttons, side by side. */
  children: ReactNode;
};

/**
 * The buttons of a sheet over a line. Why it was stopped stays to be read above them, as the next press may agree to it;
 * what the service refuses, the service client tells.
 */
export function LineSheetFooter({ error, testID, children }: LineSheetFooterProps) {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[3] }}>
      {error instanceof WriteStopped && (
        <InlineMessage testID={`${testID}-question`} tone="danger" text={shownText(error, '')} />
      )}
      <View style={[styles.buttons, { gap: space[2] }]}>
        {Children.map(children, (button) => button && <View style={styles.button}>{button}</View>)}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row' },
  button: { flex: 1, minWidth: 0 },
});
