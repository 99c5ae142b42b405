/*
 * Stacks a figure and, where given, further content beneath it, both aligned to the end.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { FigureText } from '@/design/format/FigureText';
import { useTheme } from '@/design/theme';

type SummaryProps = { value: string; children?: ReactNode };

/** What a folded section says beside its title, which keeps its room. */
export function Summary({ value, children }: SummaryProps) {
  const { space } = useTheme();
  // Without children there is no inner View, so no gap is left under the figure.
  return (
    <View style={[styles.summary, { gap: space[1] }]}>
      <FigureText side="end">{value}</FigureText>
      {children && <View>{children}</View>}
    </View>
  );
}

const styles = StyleSheet.create({
  summary: { maxWidth: 156, alignItems: 'flex-end' },
});
