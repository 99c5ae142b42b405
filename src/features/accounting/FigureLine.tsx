import { StyleSheet, View } from 'react-native';
import { AppText, type AppTextTone } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { type TextVariant, useTheme } from '@/design/theme';

type FigureLineProps = {
  label: string;
  value: string;
  tone?: AppTextTone;
  labelVariant?: TextVariant;
  variant?: TextVariant;
  /** Of the value. */
  color?: string;
};

/** Words that fill more than one line are read from its start. */
const WORDS = /[آ-ی]/;

/** A name and its value; a long value goes to a line of its own. */
export function FigureLine({
  label,
  value,
  tone = 'secondary',
  labelVariant = 'body',
  variant = 'label',
  color,
}: FigureLineProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.line, { columnGap: space[3] }]}>
      <AppText variant={labelVariant} tone={tone} style={styles.label}>
        {label}
      </AppText>
      <FigureText variant={variant} style={[!WORDS.test(value) && styles.figure, !!color && { color }]}>
        {value}
      </FigureText>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', justifyContent: 'flex-end' },
  label: { flexGrow: 1, flexShrink: 1 },
  figure: { textAlign: 'end' },
});
