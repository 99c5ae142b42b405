/*
 * Draws a checkbox and its label as one pressable row. The row holds no state: it shows `checked`
 * and passes the opposite to `onChange`, so the tick moves only once the owner hands down the new
 * value.
 */
import { Pressable, StyleSheet } from 'react-native';
import { AppText } from '../AppText';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';

type CheckRowProps = {
  label: string;
  checked: boolean;
  /**
   * Gets the value to set: a press while `checked` is true calls it with false.
   */
  onChange: (checked: boolean) => void;
  testID?: string;
};

export function CheckRow({ label, checked, onChange, testID }: CheckRowProps) {
  const { color, controlHeight, space } = useTheme();
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityState={{ checked }}
      accessibilityLabel={label}
      testID={testID}
      onPress={() => onChange(!checked)}
      style={[styles.row, { gap: space[2], minHeight: controlHeight.md }]}
    >
      <MdiIcon
        name={checked ? 'checkbox-marked' : 'checkbox-blank-outline'}
        size={22}
        color={checked ? color.accentDefault : color.textMuted}
      />
      <AppText style={styles.label}>{label}</AppText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  label: { flex: 1 },
});
