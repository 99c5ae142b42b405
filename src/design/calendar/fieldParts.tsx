/*
 * Supplies the two pieces a date field is built from: the pressable box that shows the date, and
 * the footer with its confirm and clear buttons. Neither keeps state; the field that uses them
 * holds the value, opens the sheet and decides when a pick may be confirmed.
 */
import { Pressable, StyleSheet } from 'react-native';
import { AppText } from '../AppText';
import { jalaliInputOf } from '../format/dates';
import { SheetActions } from '../sheets/SheetActions';
import { useTheme } from '../theme';

type DateBoxProps = {
  /**
   * Null shows the placeholder in the muted tone.
   */
  value: Date | null;
  placeholder: string;
  /** Drawn above the date, inside the box. */
  caption?: string;
  /**
   * With a `caption` this must include the date itself, because the box then sets no separate
   * accessibility value.
   */
  accessibilityLabel: string;
  /**
   * Changes only the border colour; the box can still be pressed.
   */
  invalid: boolean;
  disabled?: boolean;
  onPress: () => void;
  testID: string;
};

/** The box of a date field: it shows the date and opens the sheet. */
export function DateBox({
  value,
  placeholder,
  caption,
  accessibilityLabel,
  invalid,
  disabled = false,
  onPress,
  testID,
}: DateBoxProps) {
  // The height is a minimum, so a caption above the date can make the box grow instead of being
  // cut off.
  const { color, component, controlHeight, controlPaddingInline, space } = useTheme();
  const text = value ? jalaliInputOf(value) : placeholder;
  return (
    <Pressable
      testID={testID}
      onPress={onPress}
      disabled={disabled}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ disabled }}
      // With a caption, the label names the date too.
      accessibilityValue={caption ? undefined : { text }}
      style={({ pressed }) => [
        styles.box,
        {
          minHeight: controlHeight.lg,
          paddingHorizontal: controlPaddingInline.md,
          paddingVertical: caption ? space[1] : 0,
          borderRadius: component.fieldRadius,
          borderColor: invalid ? color.statusDangerText : component.fieldBorder,
          // As `SelectField` does it.
          backgroundColor: disabled ? color.bgCanvas : pressed ? color.accentSubtle : component.fieldBg,
          opacity: disabled ? 0.7 : 1,
        },
      ]}
    >
      {!!caption && (
        <AppText variant="caption" tone="muted" numberOfLines={1}>
          {caption}
        </AppText>
      )}
      <AppText tone={value ? 'primary' : 'muted'} numberOfLines={1} style={styles.date}>
        {text}
      </AppText>
    </Pressable>
  );
}

/**
 * `canConfirm` governs the confirm button alone; clearing stays possible when nothing has been
 * picked.
 */
type DateActionsProps = { testID: string; canConfirm: boolean; onClear: () => void; onConfirm: () => void };

/** The footer of a date sheet. */
export const DateActions = ({ testID, canConfirm, onClear, onConfirm }: DateActionsProps) => (
  <SheetActions
    primary={{ testID: `${testID}-confirm`, title: 'تأیید', disabled: !canConfirm, onPress: onConfirm }}
    secondary={{ testID: `${testID}-clear`, title: 'پاک کردن', onPress: onClear }}
  />
);

/**
 * Digits of equal width keep the date from shifting as its value changes.
 */
const styles = StyleSheet.create({
  box: { borderWidth: 1, justifyContent: 'center' },
  date: { fontVariant: ['tabular-nums'] },
});
