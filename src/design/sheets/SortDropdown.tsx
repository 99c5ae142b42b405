/*
 * Draws a pill that names the current ordering of a list and opens a sheet of radio rows to choose
 * another. The chosen value belongs to the owner: it comes in as `value` and a choice goes out
 * through `onChange`, so the label changes only once the owner passes the new value back. The only
 * state kept here is whether the sheet is open, so opening it does not redraw the screen around
 * it.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';
import { BottomSheet } from './BottomSheet';
import { RadioRow } from './RadioRow';

/** One ordering of a list: field and direction together. */
type SortOption<Value extends string = string> = { value: Value; label: string };

type SortDropdownProps<Value extends string> = {
  options: readonly SortOption<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  testID?: string;
  title?: string;
};

export function SortDropdown<Value extends string>({
  options,
  value,
  onChange,
  testID,
  title = 'مرتب‌سازی',
}: SortDropdownProps<Value>) {
  const { color, controlHeight, controlPaddingInline, radius, space } = useTheme();
  const [open, setOpen] = useState(false);
  // A value that matches no option shows the first option's label, though no row is then marked as
  // selected. An empty list leaves this undefined, hence the optional access on the next line.
  const shown = options.find((option) => option.value === value) ?? options[0];
  const label = shown?.label ?? '';
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${title}: ${label}`}
        accessibilityState={{ expanded: open }}
        testID={testID}
        onPress={() => setOpen(true)}
        style={({ pressed }) => [
          styles.pill,
          {
            gap: space[1],
            minHeight: controlHeight.md,
            paddingHorizontal: controlPaddingInline.md,
            borderRadius: radius.full,
            borderColor: color.borderDefault,
            backgroundColor: pressed ? color.bgSurfaceSunken : undefined,
          },
        ]}
      >
        <MdiIcon name="sort" size={18} color={color.textSecondary} />
        <AppText variant="label" tone="secondary" numberOfLines={1} style={styles.label}>
          {label}
        </AppText>
        <MdiIcon name="chevron-down" size={18} color={color.textSecondary} />
      </Pressable>
      <BottomSheet
        visible={open}
        title={title}
        onClose={() => setOpen(false)}
        testID={testID && `${testID}-sheet`}
      >
        <View accessibilityRole="radiogroup" accessibilityLabel={title} style={{ marginTop: -space[2] }}>
          {options.map((option) => (
            <RadioRow
              key={option.value}
              label={option.label}
              selected={option.value === value}
              testID={testID && `${testID}-${option.value}`}
              onPress={() => {
                setOpen(false);
                // Compared with `value` itself, not with the option shown: a press on the selected
                // row only closes the sheet, while under an unknown value a press on the first row
                // is still reported.
                if (option.value !== value) onChange(option.value);
              }}
            />
          ))}
        </View>
      </BottomSheet>
    </>
  );
}

const styles = StyleSheet.create({
  pill: { flexDirection: 'row', alignItems: 'center', flexShrink: 1, minWidth: 0, borderWidth: 1 },
  label: { flexShrink: 1 },
});
