/*
 * Puts a muted caption and any content at the two ends of one row, aligned on their text baseline.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { useTheme } from '@/design/theme';

export function LabelledValue({ label, children }: { label: string; children: ReactNode }) {
  const { space } = useTheme();
  return (
    <View style={[styles.row, { gap: space[3] }]}>
      <AppText variant="caption" tone="muted" style={styles.label}>
        {label}
      </AppText>
      {children}
    </View>
  );
}

/**
 * The label does not shrink beside wide content, but wraps at half of the row so the content keeps
 * its room.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  label: { flexShrink: 0, maxWidth: '50%' },
});
