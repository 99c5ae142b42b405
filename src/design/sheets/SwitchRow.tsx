/*
 * Lays out a switch after two stacked lines of text, its name and the wording of its state. The
 * row keeps no state of its own.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { ToggleSwitch } from '../inputs/ToggleSwitch';
import { useTheme } from '../theme';

type SwitchRowProps = {
  label: string;
  /** Names the state that the switch is in. */
  stateLabel: string;
  value: boolean;
  onValueChange: (value: boolean) => void;
  testID: string;
};

/**
 * What is left in `toggle` is `value`, `onValueChange` and `testID`, so the test id goes to the
 * switch and the row carries none.
 */
export function SwitchRow({ label, stateLabel, ...toggle }: SwitchRowProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.row, { gap: space[3] }]}>
      <View style={styles.texts}>
        <AppText variant="label">{label}</AppText>
        <AppText variant="caption" tone="muted">
          {stateLabel}
        </AppText>
      </View>
      <ToggleSwitch {...toggle} accessibilityLabel={label} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1, minWidth: 0 },
});
