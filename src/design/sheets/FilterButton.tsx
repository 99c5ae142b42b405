/*
 * Draws the pill that opens a list's filters and tells how many are active. The look follows from
 * `count` alone, apart from the background, which a press tints too; the pill keeps no state, so
 * the owner must pass a new `count` after filters change.
 */
import { Pressable, StyleSheet } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '../AppText';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';

type FilterButtonProps = {
  /** How many filters are active. */
  count?: number;
  onPress: () => void;
  testID?: string;
};

export function FilterButton({ count = 0, onPress, testID }: FilterButtonProps) {
  const { color, controlHeight, controlPaddingInline, radius, space } = useTheme();
  // Left out or 0, `count` gives the plain look and the bare word. With 3, the text ends in «(۳)»,
  // the border, icon and text take the accent colour, and the spoken label names the number as
  // well.
  const active = count !== 0;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={active ? `فیلترها، ${count} فیلتر فعال` : 'فیلترها'}
      testID={testID}
      onPress={onPress}
      style={({ pressed }) => [
        styles.pill,
        {
          gap: space[1],
          minHeight: controlHeight.md,
          paddingHorizontal: controlPaddingInline.md,
          borderRadius: radius.full,
          borderColor: active ? color.accentDefault : color.borderDefault,
          backgroundColor: active || pressed ? color.accentSubtle : color.bgSurface,
        },
      ]}
    >
      <MdiIcon name="filter-variant" size={18} color={active ? color.accentDefault : color.textSecondary} />
      <AppText variant="label" tone={active ? 'accent' : 'secondary'} numberOfLines={1}>
        {active ? `فیلتر (${toPersianDigits(count)})` : 'فیلتر'}
      </AppText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pill: { flexDirection: 'row', alignItems: 'center', flexShrink: 0, borderWidth: 1 },
});
