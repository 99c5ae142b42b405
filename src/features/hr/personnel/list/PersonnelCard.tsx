/*
 * Draws one employee as a pressable card: the name with the job status, then the facts that the
 * record holds. It keeps no state and leaves to the caller what a press does.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { Employee } from '../records';
import { fullNameOf } from '../values';

const NAMELESS = 'بدون نام';
/**
 * The order here is the order on the card. An empty or missing value leaves no line: `!!` turns it
 * into false, which React skips, whereas a bare empty text would be a stray child of the View.
 */
const FACTS = [
  ['personnelNumber', 'شماره پرسنلی'],
  ['nationalCode', 'کدملی'],
  ['phoneNumber', 'موبایل'],
] as const;

export function PersonnelCard({ row, onPress }: { row: Employee; onPress: () => void }) {
  const { color, space } = useTheme();
  // `||` and not `??`, so that an empty name falls back too.
  const name = fullNameOf(row) || NAMELESS;
  return (
    <PressableCard
      testID={`card-personnel-${row.employeeId}`}
      accessibilityRole="button"
      accessibilityLabel={name}
      onPress={onPress}
      style={[styles.row, { gap: space[2] }]}
    >
      <View style={[styles.texts, { gap: space[1] }]}>
        <View style={[styles.row, { gap: space[2] }]}>
          <AppText variant="label" style={styles.name}>
            {name}
          </AppText>
          {!!row.jobStatusDesc && <Badge label={row.jobStatusDesc} />}
        </View>
        {FACTS.map(
          ([field, label]) =>
            !!row[field] && (
              <AppText key={field} variant="caption" tone="muted">
                {`${label}: ${toPersianDigits(row[field])}`}
              </AppText>
            ),
        )}
      </View>
      <MdiIcon name="chevron-left" size={20} color={color.textMuted} />
    </PressableCard>
  );
}

/**
 * minWidth and flexShrink let a long name give way, so that it does not push the badge and the
 * chevron out of the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1, minWidth: 0 },
  name: { flexShrink: 1 },
});
