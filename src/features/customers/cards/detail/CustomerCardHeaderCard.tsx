/*
 * Draws the top card of the account: the code and name over a gradient with the city as a badge,
 * and below them the national id and the date of the last update. The parent has already chosen
 * the name, so it is shown as it comes; the rest is read from `header`, where fields may be blank.
 * Only the national id waits for the details.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Skeleton } from '@/design/feedback/Skeleton';
import { Badge } from '@/design/layout/Badge';
import { GradientFill } from '@/design/layout/GradientFill';
import { useTheme } from '@/design/theme';
import type { CardHeader } from './records';
import { isBlank, textOf } from './rules';

const TEXTS = { nationalId: 'شناسه ملی', updatedAt: 'آخرین به‌روزرسانی' } as const;

type CustomerCardHeaderCardProps = { name: string; header: CardHeader; detailsPending: boolean };

export function CustomerCardHeaderCard({ name, header, detailsPending }: CustomerCardHeaderCardProps) {
  const { color, component, space } = useTheme();
  // `detailCodeStr` is preferred, and only null or undefined passes on to `detailCode`. A blank
  // code leaves the name alone in the heading, without a stray dash before it.
  const code = header.detailCodeStr ?? header.detailCode;
  // An id that is already known is shown even while the details are pending; the skeleton stands
  // in only for a blank one.
  const nationalId = header.nationalId ?? header.nationalCode;
  return (
    <View
      testID="customer-card-header"
      style={[
        styles.card,
        {
          gap: space[3],
          padding: space[4],
          borderRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <GradientFill from={color.accentSubtle} to={color.bgSurface} />
      <View style={[styles.line, { gap: space[2] }]}>
        <AppText
          testID="customer-card-title"
          variant="heading4"
          accessibilityRole="header"
          numberOfLines={2}
          style={styles.part}
        >
          {isBlank(code) ? name : `${textOf(code)} - ${name}`}
        </AppText>
        {!isBlank(header.city) && <Badge testID="customer-card-city" label={textOf(header.city)} />}
      </View>
      <View style={[styles.line, { gap: space[3] }]}>
        <Fact
          label={TEXTS.nationalId}
          value={textOf(nationalId)}
          pending={detailsPending && isBlank(nationalId)}
        />
        <Fact label={TEXTS.updatedAt} value={textOf(header.printDateStr)} />
      </View>
    </View>
  );
}

type FactProps = { label: string; value: string; pending?: boolean };

function Fact({ label, value, pending = false }: FactProps) {
  return (
    <View style={styles.part}>
      <AppText variant="caption" tone="muted">
        {label}
      </AppText>
      {pending ? (
        <Skeleton height={14} width={72} />
      ) : (
        <AppText variant="label" numberOfLines={1}>
          {value}
        </AppText>
      )}
    </View>
  );
}

/**
 * `overflow: 'hidden'` clips the gradient to the rounded corners. `minWidth: 0` lets a part shrink
 * below the width of its text, so a long name is cut at its line limit and doesn't push its
 * neighbour out of the row.
 */
const styles = StyleSheet.create({
  card: { borderWidth: 1, overflow: 'hidden' },
  line: { flexDirection: 'row', alignItems: 'flex-start' },
  part: { flex: 1, minWidth: 0 },
});
