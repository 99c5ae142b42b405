import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { useTheme } from '../theme';

type SegmentOption<Value extends string | number = string | number> = {
  value: Value;
  label: string;
  /** Draws the icon in the colour that it is given. */
  icon?: (color: string) => ReactNode;
};

type SegmentedControlProps<Value extends string | number> = {
  options: readonly SegmentOption<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  accessibilityLabel?: string;
  testID?: string;
};

export function SegmentedControl<Value extends string | number>({
  options,
  value,
  onChange,
  accessibilityLabel,
  testID,
}: SegmentedControlProps<Value>) {
  const { color, controlHeight, radius, space } = useTheme();
  return (
    <View
      accessibilityRole="tablist"
      accessibilityLabel={accessibilityLabel}
      testID={testID}
      style={[
        styles.row,
        {
          padding: space[1],
          gap: space[1],
          borderRadius: radius.lg,
          backgroundColor: color.bgSurfaceSunken,
        },
      ]}
    >
      {options.map((option) => {
        const selected = option.value === value;
        return (
          <Pressable
            key={option.value}
            accessibilityRole="tab"
            accessibilityState={{ selected }}
            accessibilityLabel={option.label}
            testID={testID && `${testID}-${option.value}`}
            onPress={() => onChange(option.value)}
            style={[
              styles.segment,
              {
                gap: space[1],
                minHeight: controlHeight.md,
                paddingHorizontal: space[2],
                borderRadius: radius.md,
                backgroundColor: selected ? color.accentSubtle : 'transparent',
              },
            ]}
          >
            {option.icon?.(selected ? color.accentDefault : color.textMuted)}
            <AppText variant="label" tone={selected ? 'accent' : 'muted'} style={styles.label}>
              {option.label}
            </AppText>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  segment: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  label: { flexShrink: 1, textAlign: 'center' },
});
