import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTheme } from '@/design/theme';

/** Holds the rows of a table that may be wider than its card. */
export function TableFrame({ width, children }: { width?: number; children: ReactNode }) {
  const { color, radius } = useTheme();
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.scroll}>
      <View style={[styles.frame, { width, borderColor: color.borderSubtle, borderRadius: radius.md }]}>
        {children}
      </View>
    </ScrollView>
  );
}

/** Of the rows and cells in a frame; the lines take their colour from the theme. */
export const rowStyles = StyleSheet.create({
  row: { flexDirection: 'row' },
  lineAbove: { borderTopWidth: 1 },
  lineBefore: { borderStartWidth: 1 },
  cell: { justifyContent: 'center' },
});

const styles = StyleSheet.create({
  scroll: { flexGrow: 0 },
  frame: { borderWidth: 1, overflow: 'hidden' },
});
