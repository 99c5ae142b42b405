/*
 * Lays out one line with a record's number at one end and, when there is a state, its badge at the
 * other.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { type Tone, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';

type RecordHeadingProps = {
  /**
   * Null, undefined, an empty string and 0 are all falsy, so each shows `MISSING` instead of a
   * number.
   */
  number: string | number | null | undefined;
  /**
   * Without a state there is no badge, and `tone` has no effect.
   */
  state: string | null | undefined;
  /** Of the state. */
  tone?: Tone;
};

/** The number and the state of a receipt or a document. */
export function RecordHeading({ number, state, tone }: RecordHeadingProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.line, { gap: space[3] }]}>
      <AppText variant="heading4" {...DIRECTION.ltr} style={styles.number}>
        {toPersianDigits(number || MISSING)}
      </AppText>
      {!!state && <Badge label={state} tone={tone} />}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  number: { flexShrink: 1 },
});
