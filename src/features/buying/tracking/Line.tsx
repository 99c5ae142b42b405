/*
 * Lays out one label and its value on a shared baseline, the label at the start and the value at
 * the end.
 */
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { useTheme } from '@/design/theme';

/**
 * An element as value is drawn as it is, so strong affects strings only.
 */
type LineProps = { label: string; value: string | ReactElement; strong?: boolean };

/** A figure or a fact of a request, with its name. */
export function Line({ label, value, strong = false }: LineProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.line, { gap: space[3] }]}>
      <AppText variant="caption" tone="muted" style={styles.label}>
        {label}
      </AppText>
      {typeof value === 'string' ? (
        <AppText variant={strong ? 'label' : 'body'} style={styles.value}>
          {value}
        </AppText>
      ) : (
        value
      )}
    </View>
  );
}

/**
 * The label never shrinks but stops at half the width; a long value gives way and wraps instead.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  label: { flexShrink: 0, maxWidth: '50%' },
  value: { flexShrink: 1, textAlign: 'end', fontVariant: ['tabular-nums'] },
});
