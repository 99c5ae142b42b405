/*
 * Draws the options of the bottom bar, with the "more" option behind them, and marks the one that
 * belongs to the current path. An option with an entry in counts is wrapped in that component,
 * which hands its number back to the bar for drawing; the others are drawn with 0. The bar also
 * reports its own height, so that its parent can make room for it.
 */
import { router, usePathname } from 'expo-router';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppText } from '@/design/AppText';
import { CountBadge, spokenCount } from '@/design/layout/CountBadge';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { fonts, useTheme } from '@/design/theme';
import { isItemSelected, MORE_ITEM, useBottomBar } from './bottomBar';

/**
 * A component and not a hook, because the options can change between renders: each counter is
 * mounted and unmounted with its option, and hooks inside it keep their order.
 */
export type Count = (props: { children: (count: number) => ReactNode }) => ReactNode;

/** Count what waits behind an option of the bar, by its id. Each is there only while its option stands in the bar. */
export type BarCounts = Readonly<Record<string, Count>>;

type BottomBarProps = {
  counts: BarCounts;
  /** Told how high the bar stands above the phone's own. */
  onHeight: (height: number) => void;
};

/**
 * The height is reported without the bottom inset, which is part of the bar's padding: laid out 98
 * high over an inset of 34, it reports 64. It is told again whenever the layout changes.
 */
export function BottomBar({ counts, onHeight }: BottomBarProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const path = usePathname();
  const { slots } = useBottomBar();
  return (
    <View
      testID="app-bottom-bar"
      accessibilityRole="tablist"
      onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height - insets.bottom)}
      style={[
        styles.bar,
        {
          paddingBottom: insets.bottom,
          borderColor: theme.color.borderSubtle,
          backgroundColor: theme.color.bgSurface,
        },
      ]}
    >
      {[...slots, MORE_ITEM].map((item) => {
        // Undefined for an option that has nothing to count.
        const Counted = counts[item.id];
        const draw = (count: number) => (
          <BarItem key={item.id} item={item} selected={isItemSelected(item.path, path)} count={count} />
        );
        // The key has to stand on the outermost element, so both the counter and the bare item
        // carry it.
        return Counted ? <Counted key={item.id}>{draw}</Counted> : draw(0);
      })}
    </View>
  );
}

type BarItemProps = {
  item: { id: string; title: string; icon: MdiName; path: string };
  selected: boolean;
  count: number;
};

/**
 * The number is spoken as the value of the tab, apart from its title, which stays the same label
 * whatever waits there.
 */
function BarItem({ item: { id, title, icon, path }, selected, count }: BarItemProps) {
  const theme = useTheme();
  // Shared by icon and title, so the two change together.
  const color = selected ? theme.component.tabSelectedAccent : theme.color.textMuted;
  return (
    <Pressable
      testID={`tab-${id}`}
      accessibilityRole="tab"
      accessibilityLabel={title}
      accessibilityState={{ selected }}
      accessibilityValue={spokenCount(count)}
      onPress={() => router.navigate(path)}
      style={styles.item}
    >
      <View
        style={[
          styles.pill,
          { borderRadius: theme.radius.full },
          selected && { backgroundColor: theme.color.accentSubtle },
        ]}
      >
        <MdiIcon name={icon} size={24} color={color} />
        <View style={styles.badge}>
          <CountBadge testID={`tab-${id}-badge`} count={count} />
        </View>
      </View>
      <AppText
        numberOfLines={1}
        maxFontSizeMultiplier={1.1}
        style={{ fontFamily: fonts.medium, fontSize: theme.fontSize.xs, lineHeight: 18, color }}
      >
        {title}
      </AppText>
    </Pressable>
  );
}

/**
 * The options share the width evenly. The badge hangs over the corner of the pill without taking
 * up room, so a number coming or going moves nothing.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', minHeight: 64, borderTopWidth: 1 },
  item: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingVertical: 6,
    paddingHorizontal: 2,
    gap: 2,
  },
  pill: { width: 56, height: 30, alignItems: 'center', justifyContent: 'center' },
  badge: { position: 'absolute', top: -6, end: -12 },
});
