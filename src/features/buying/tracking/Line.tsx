import { StyleSheet, View } from 'react-native';
import { AppText, useTheme } from '@/design';

type LineProps = { label: string; value: string; strong?: boolean };

/** A figure or a fact of a request, with its name. */
export function Line({ label, value, strong = false }: LineProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.line, { gap: space[3] }]}>
      <AppText variant="caption" tone="muted" style={styles.label}>
        {label}
      </AppText>
      <AppText variant={strong ? 'label' : 'body'} style={styles.value}>
        {value}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  label: { flexShrink: 0, maxWidth: '50%' },
  value: { flexShrink: 1, textAlign: 'end', fontVariant: ['tabular-nums'] },
});
