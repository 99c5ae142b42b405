import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { useTheme } from '@/design/theme';
import type { PickingState } from './usePicking';

type PickActionsProps = {
  picking: PickingState;
  accept: ReactNode;
  /** Stand side by side under it. */
  children: ReactNode;
  testID: string;
};

/** What can be done with all that was gathered, and what is still missing for it. */
export function PickActions({ picking, accept, children, testID }: PickActionsProps) {
  const { space } = useTheme();
  return (
    <View testID={testID} style={{ gap: space[2], paddingBottom: space[3] }}>
      {picking.remaining > 0 && (
        <AppText variant="caption" tone="muted" style={styles.note}>
          {`برای تائید، همهٔ اقلام را تیک بزنید (${toPersianDigits(picking.remaining)} قلم مانده).`}
        </AppText>
      )}
      {accept}
      <View style={[styles.row, { gap: space[2] }]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  note: { textAlign: 'center' },
  row: { flexDirection: 'row' },
});
