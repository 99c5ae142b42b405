/*
 * Draws a row of chips that scrolls sideways and is announced as a radio group. The owner holds
 * the choice: `value` decides which chip is marked, and a tap only reports the chip's value
 * through `onChange`. `useChosenInView` is given the same value and returns props for both the row
 * and its chips, so the two sets belong together.
 */
import { Pressable, ScrollView, StyleSheet } from 'react-native';
import { AppText } from '../AppText';
import { CountBadge, spokenCount } from '../layout/CountBadge';
import { MdiIcon, type MdiName } from '../MdiIcon';
import { useTheme } from '../theme';
import { useChosenInView } from './useChosenInView';

export type ChipOption<Value extends string | number = string | number> = {
  /**
   * Must be unique within the group: it marks the choice and is part of the React key.
   */
  value: Value;
  label: string;
  icon?: MdiName;
  /**
   * Left out, there is no badge; 0 is not the same as left out and is still handed to
   * `CountBadge`.
   */
  count?: number;
};

type ChipTint = { background: string; border: string; text: string };

type ChipGroupProps<Value extends string | number> = {
  options: readonly ChipOption<Value>[];
  /**
   * With null, undefined or a value that no option has, no chip is marked.
   */
  value: Value | null | undefined;
  /**
   * Called for a tap on the marked chip too, with the same value; a tap never clears the choice.
   */
  onChange: (value: Value) => void;
  accessibilityLabel?: string;
  testID?: string;
  /**
   * Replaces the three default colours together; `text` colours the icon as well.
   */
  selectedTint?: ChipTint;
};

export function ChipGroup<Value extends string | number>({
  options,
  value,
  onChange,
  accessibilityLabel,
  testID,
  selectedTint,
}: ChipGroupProps<Value>) {
  const { color, controlHeight, controlPaddingInline, radius, space } = useTheme();
  // Both sets are spread before the other props, so a prop written out below wins over one of the
  // same name.
  const { rowProps, itemProps } = useChosenInView<Value | null | undefined>(value);
  const tint = selectedTint ?? {
    background: color.primary100,
    border: color.primary300,
    text: color.primary700,
  };
  // With `handled`, a tap on a chip counts even while the keyboard is open, instead of only
  // closing it.
  return (
    <ScrollView
      {...rowProps}
      horizontal
      showsHorizontalScrollIndicator={false}
      accessibilityRole="radiogroup"
      accessibilityLabel={accessibilityLabel}
      testID={testID}
      keyboardShouldPersistTaps="handled"
      style={styles.group}
      contentContainerStyle={[styles.chips, { gap: space[2] }]}
    >
      {options.map((option) => {
        // Strict comparison: 1 and '1' are different choices, which is why the key below contains
        // the type. A marked chip keeps its tint while pressed; only the others darken to the
        // sunken colour.
        const selected = option.value === value;
        return (
          <Pressable
            key={`${typeof option.value}-${option.value}`}
            {...itemProps(option.value)}
            accessibilityRole="radio"
            accessibilityState={{ checked: selected }}
            accessibilityLabel={option.label}
            accessibilityValue={spokenCount(option.count)}
            testID={testID && `${testID}-${option.value}`}
            onPress={() => onChange(option.value)}
            style={({ pressed }) => [
              styles.chip,
              {
                gap: space[2],
                minHeight: controlHeight.md,
                paddingHorizontal: controlPaddingInline.md,
                borderRadius: radius.full,
                borderColor: selected ? tint.border : color.borderDefault,
                backgroundColor: selected
                  ? tint.background
                  : pressed
                    ? color.bgSurfaceSunken
                    : color.bgSurface,
              },
            ]}
          >
            {option.icon && (
              <MdiIcon name={option.icon} size={18} color={selected ? tint.text : color.textSecondary} />
            )}
            <AppText
              variant="label"
              tone="secondary"
              numberOfLines={1}
              style={selected && { color: tint.text }}
            >
              {option.label}
            </AppText>
            {option.count !== undefined && (
              <CountBadge count={option.count} testID={testID && `${testID}-count-${option.value}`} />
            )}
          </Pressable>
        );
      })}
    </ScrollView>
  );
}

/**
 * A `ScrollView` grows and shrinks by default; the zeros keep the row at the height of its chips.
 * Every chip has a border of the same width, so marking one changes colours but moves nothing.
 */
const styles = StyleSheet.create({
  group: { flexGrow: 0, flexShrink: 0 },
  chips: { alignItems: 'center' },
  chip: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
});
