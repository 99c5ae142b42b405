import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { Skeleton } from '../feedback/Skeleton';
import { FigureText } from '../format/FigureText';
import { type TextVariant, type Tone, toneColors, useTheme } from '../theme';

type FactRowProps = {
  label: string;
  value?: string;
  /** The value is being loaded. */
  pending?: boolean;
  /** The colour of the value. */
  tone?: Tone;
  /** Of the value. */
  variant?: TextVariant;
  /** Stands after the value, or in its place. */
  children?: ReactNode;
  testID?: string;
};

/** A value with words may take several lines, so it is aligned to its start; other values stand at the end. */
const WORDS = /[آ-ی]/;

/** One fact with its name. A long amount goes to a line of its own rather than squeeze its label. */
export function FactRow({ label, value, pending = false, tone, variant, children, testID }: FactRowProps) {
  const theme = useTheme();
  return (
    <View testID={testID} style={[styles.row, { columnGap: theme.space[2] }]}>
      <AppText variant="caption" tone="secondary" style={styles.label}>
        {label}
      </AppText>
      {pending ? (
        <Skeleton height={14} width={72} />
      ) : (
        <View style={[styles.value, { gap: theme.space[2] }]}>
          {value !== undefined && (
            <FigureText
              variant={variant}
              side={WORDS.test(value) ? undefined : 'end'}
              style={tone && { color: toneColors(theme, tone).fg }}
            >
              {value}
            </FigureText>
          )}
          {children}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    minHeight: 28,
  },
  label: { flexGrow: 1, flexShrink: 1 },
  value: {
    flexShrink: 1,
    maxWidth: '100%',
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
  },
});
