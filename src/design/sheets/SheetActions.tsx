import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppButton, type AppButtonProps } from '../feedback/AppButton';
import { useTheme } from '../theme';

type SheetActionsProps = {
  /** The way out. */
  secondary: AppButtonProps;
  /** What the sheet is there for. */
  primary: AppButtonProps;
  /** Neither way weighs more than the other. */
  equal?: boolean;
  primaryFirst?: boolean;
  /** What came of a press. It stands by the buttons, where it is seen however long the sheet is. */
  children?: ReactNode;
};

export function SheetActions({
  secondary,
  primary,
  equal = false,
  primaryFirst = false,
  children,
}: SheetActionsProps) {
  const { space } = useTheme();
  // In the order in which they are seen, for those who hear them.
  const cells = [
    <View key="secondary" style={{ flex: 1 }}>
      <AppButton fillsRow variant="secondary" {...secondary} />
    </View>,
    <View key="primary" style={{ flex: equal ? 1 : 2 }}>
      <AppButton fillsRow {...primary} />
    </View>,
  ];
  return (
    <View style={{ gap: space[3] }}>
      {children}
      <View style={[styles.buttons, { gap: space[2] }]}>{primaryFirst ? cells.reverse() : cells}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row' },
});
