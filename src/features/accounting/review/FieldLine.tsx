/*
 * Draws a label and a value on one line, with the gap taken from the theme.
 */
import { StyleSheet, View } from 'react-native';
import { AppText, type AppTextTone } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { type TextVariant, useTheme } from '@/design/theme';

type FieldLineProps = {
  label: string;
  value: string;
  /**
   * Colours the label alone; variant and color below act on the value.
   */
  tone?: AppTextTone;
  variant?: TextVariant;
  /**
   * Left out or empty, it leaves the value in its usual colour.
   */
  color?: string;
};

/** A fact on a card: its name at the start, its value at the end. */
export function FieldLine({ label, value, tone = 'muted', variant = 'body', color }: FieldLineProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.line, { gap: space[3] }]}>
      <AppText variant="caption" tone={tone} style={styles.label}>
        {label}
      </AppText>
      <FigureText variant={variant} style={[styles.value, !!color && { color }]}>
        {value}
      </FigureText>
    </View>
  );
}

/**
 * The label doesn't shrink but is held to 45% of the line, so a long name wraps and leaves room
 * for the value.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  label: { flexShrink: 0, maxWidth: '45%' },
  value: { textAlign: 'end' },
});
