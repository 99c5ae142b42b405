import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppButton, type AppButtonProps } from '../feedback/AppButton';
import { useTheme } from '../theme';

type SheetActionsProps = {
  /** What the sheet is there for. */
  primary: AppButtonProps;
  /** The way out. */
  secondary: AppButtonProps;
  /** Makes both buttons equally wide; otherwise `primary` is wider. */
  equal?: boolean;
  /** What came of a press. It stands by the buttons, where it is seen however long the sheet is. */
  children?: ReactNode;
};

/** The two buttons of a sheet, in one order everywhere: what it is there for comes first. */
export function SheetActions({ primary, secondary, equal = false, children }: SheetActionsProps) {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[3] }}>
      {children}
      <View style={[styles.buttons, { gap: space[2] }]}>
        <View style={{ flex: equal ? 1 : 2 }}>
          <AppButton fillsRow {...primary} />
        </View>
        <View style={{ flex: 1 }}>
          <AppButton fillsRow variant="secondary" {...secondary} />
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row' },
});
