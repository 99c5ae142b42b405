/*
 * Draws a radio button and its label as one pressable row. It knows nothing of the other rows: the
 * list decides which one is `selected` and must clear the former choice itself.
 */
import { Pressable, StyleSheet } from 'react-native';
import { AppText } from '../AppText';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';

/**
 * `onPress` gets no value, so the list binds each row's choice in its own callback. It is called
 * for a row that is already selected too.
 */
type RadioRowProps = { label: string; selected: boolean; onPress: () => void; testID?: string };

/** One choice of a single-choice list. */
export function RadioRow({ label, selected, onPress, testID }: RadioRowProps) {
  const { color, controlHeight, radius, space } = useTheme();
  return (
    <Pressable
      accessibilityRole="radio"
      accessibilityState={{ checked: selected }}
      accessibilityLabel={label}
      testID={testID}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        {
          gap: space[2],
          minHeight: controlHeight.lg,
          paddingHorizontal: space[2],
          borderRadius: radius.md,
          backgroundColor: pressed ? color.bgSurfaceSunken : undefined,
        },
      ]}
    >
      <MdiIcon
        name={selected ? 'radiobox-marked' : 'radiobox-blank'}
        size={22}
        color={selected ? color.accentDefault : color.textMuted}
      />
      <AppText tone={selected ? 'accent' : 'primary'} style={styles.label}>
        {label}
      </AppText>
    </Pressable>
  );
}

/**
 * `flex: 1` gives the label the width left beside the icon, which keeps a long one within the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  label: { flex: 1 },
});
