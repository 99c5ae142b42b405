/*
 * Draws one pressable action row with an icon, a label and a chevron. It holds no state and leaves
 * everything that follows a press to `onPress`.
 */
import { Pressable, StyleSheet } from 'react-native';
import { AppText } from '../AppText';
import { MdiIcon, type MdiName } from '../MdiIcon';
import { toneColors, useTheme } from '../theme';

/**
 * `label` is both the visible text and the name read out by a screen reader.
 */
type ActionRowProps = {
  icon: MdiName;
  label: string;
  /** It takes something away. */
  danger?: boolean;
  onPress: () => void;
  testID?: string;
};

/** One of the things that a sheet offers to do. */
export function ActionRow({ icon, label, danger = false, onPress, testID }: ActionRowProps) {
  // Kept whole as well as taken apart, because `toneColors` needs the full theme.
  const theme = useTheme();
  const { color, controlHeight, radius, space } = theme;
  // Null for an ordinary row, so each `alarm?.` below falls back to the neutral colour. While the
  // row is pressed, the sunken background wins over the danger one.
  const alarm = danger ? toneColors(theme, 'danger') : null;
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        {
          gap: space[3],
          minHeight: controlHeight.lg,
          paddingHorizontal: space[3],
          borderRadius: radius.md,
          borderColor: alarm?.border ?? color.borderSubtle,
          backgroundColor: pressed ? color.bgSurfaceSunken : (alarm?.bg ?? color.bgSurface),
        },
      ]}
    >
      <MdiIcon name={icon} size={20} color={alarm?.fg ?? color.accentDefault} />
      <AppText variant="label" style={[styles.label, alarm && { color: alarm.fg }]}>
        {label}
      </AppText>
      <MdiIcon name="chevron-left" size={20} color={color.textMuted} />
    </Pressable>
  );
}

/**
 * The label takes the free width, which pushes the chevron to the end of the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  label: { flex: 1 },
});
