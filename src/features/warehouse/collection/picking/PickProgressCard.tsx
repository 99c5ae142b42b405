import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { Panel } from '../../cards/Panel';
import type { Fold } from '../../SummaryCard';
import type { PickProgress } from './rules';

const TITLE = 'پیشرفت جمع‌آوری';
const ofTotal = (done: number, total: number, unit: string) =>
  `${toPersianDigits(done)} از ${toPersianDigits(total)} ${unit}`;

type PickProgressCardProps = Fold & { progress: PickProgress; testID: string };

export function PickProgressCard({ progress, open, onToggle, testID }: PickProgressCardProps) {
  const { color, space } = useTheme();
  const { itemsDone, itemsTotal, unitsDone, unitsTotal, percent } = progress;
  const units = ofTotal(unitsDone, unitsTotal, 'عدد');
  return (
    <Panel testID={testID} style={{ gap: space[2], paddingVertical: space[2] }}>
      <Pressable
        testID={`${testID}-toggle`}
        accessibilityRole="button"
        accessibilityState={{ expanded: open }}
        accessibilityLabel={`${open ? 'بستن' : 'باز کردن'} ${TITLE}، ${units}`}
        hitSlop={6}
        onPress={onToggle}
        style={({ pressed }) => [styles.row, { gap: space[3], opacity: pressed ? 0.6 : 1 }]}
      >
        {open ? (
          <AppText variant="heading5" style={styles.fill}>
            {TITLE}
          </AppText>
        ) : (
          <>
            <View style={[styles.units, { gap: space[1] }]}>
              <AppText testID={`${testID}-done`} variant="label" tone="accent">
                {toPersianDigits(unitsDone)}
              </AppText>
              <AppText testID={`${testID}-total`} variant="label" tone="muted">
                {`از ${toPersianDigits(unitsTotal)} عدد`}
              </AppText>
            </View>
            <ProgressBar percent={percent} />
          </>
        )}
        <MdiIcon name={open ? 'chevron-up' : 'chevron-down'} size={20} color={color.textMuted} />
      </Pressable>
      {open && (
        <>
          <View style={[styles.row, { gap: space[3] }]}>
            <AppText accessibilityLiveRegion="polite" style={styles.fill}>
              {ofTotal(itemsDone, itemsTotal, 'قلم')}
            </AppText>
            <AppText style={styles.fill}>{units}</AppText>
          </View>
          <View style={[styles.row, { gap: space[3] }]}>
            <ProgressBar percent={percent} />
            <AppText variant="label">{`${toPersianDigits(percent)}٪`}</AppText>
          </View>
        </>
      )}
    </Panel>
  );
}

function ProgressBar({ percent }: { percent: number }) {
  const { color, radius } = useTheme();
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={TITLE}
      accessibilityValue={{ min: 0, max: 100, now: percent }}
      style={[styles.bar, { borderRadius: radius.full, backgroundColor: color.bgSurfaceSunken }]}
    >
      <View
        style={{
          width: `${percent}%`,
          height: '100%',
          borderRadius: radius.full,
          backgroundColor: color.accentDefault,
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 32 },
  units: { flexDirection: 'row', flexShrink: 1 },
  fill: { flex: 1 },
  bar: { flex: 1, height: 8, overflow: 'hidden' },
});
