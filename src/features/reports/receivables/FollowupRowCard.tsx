/*
 * Renders one row of the receivables report as a card with a name, an overdue badge, an age bar
 * and a grid of figures. The same row is also put into one spoken sentence, since the card is a
 * single accessible element. Small local helpers give amounts and plain texts the same labelled
 * cell.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AmountValue } from '@/design/format/AmountValue';
import { formatJalaliDate } from '@/design/format/dates';
import { amountViewOf, formatMoney } from '@/design/format/money';
import { RevealPlace } from '@/design/format/RevealPlace';
import { Badge } from '@/design/layout/Badge';
import { GradientFill } from '@/design/layout/GradientFill';
import { useTheme } from '@/design/theme';
import { AgingBar } from './AgingBar';
import type { FollowupRow } from './records';
import { agingSlicesOf, groupNameOf, isAggregateDimension } from './rules';

const TEXTS = {
  total: 'جمع مطالبات',
  overdue: 'سررسیدگذشته',
  items: 'تعداد مطالبات',
  delay: 'حداکثر تأخیر',
  oldest: 'قدیمی‌ترین سررسید',
  cheques: 'چک وصول‌نشده',
  penalty: 'جریمه دیرکرد',
  // Takes text that is already formatted, so digits are localised by the caller, not here.
  days: (days: string) => `${days} روز`,
  customers: (count: string) => `${count} مشتری`,
  overdueCount: (count: string) => `${count} سررسیدگذشته`,
  nothingOverdue: 'بدون سررسیدگذشته',
} as const;

type FollowupRowCardProps = { row: FollowupRow; testID?: string };

/** What one customer, or all customers of one group, still have to pay. */
export function FollowupRowCard({ row, testID }: FollowupRowCardProps) {
  const { color, radius, space } = useTheme();
  const { totalAmount, overdueAmount, overdueCount, maxOverdueDays } = row;
  const name = groupNameOf(row);
  // Either figure is enough and a missing one counts as zero: an amount of null with a count of 2
  // is still overdue. This one value steers the badge's tone and text as well as the tint of the
  // overdue amount, so they can't contradict each other.
  const isOverdue = (overdueAmount ?? 0) > 0 || (overdueCount ?? 0) > 0;
  // Becomes the accessibility label of the whole card, whose parts aren't focused one by one. It
  // repeats the seven figures of the grid, so a figure added there has to be added here too.
  const spoken = [
    name,
    `${TEXTS.total} ${formatMoney(totalAmount)} ریال`,
    `${TEXTS.overdue} ${formatMoney(overdueAmount)} ریال`,
    `${TEXTS.delay} ${TEXTS.days(formatMoney(maxOverdueDays))}`,
    `${TEXTS.items} ${formatMoney(row.itemCount)}`,
    `${TEXTS.oldest} ${formatJalaliDate(row.oldestDueDate)}`,
    `${TEXTS.cheques} ${formatMoney(row.openChequeAmount)} ریال`,
    `${TEXTS.penalty} ${formatMoney(row.penaltyAmount)} ریال`,
  ];
  // A value without an amount view leaves its cell with the label alone, which keeps the other
  // cells in place. The test id is built from the visible label, so rewording a label changes the
  // id. Comparing with TEXTS.total is what gives the total its larger type.
  const amount = (label: string, value: number | null | undefined, tint?: string) => {
    const view = amountViewOf(value);
    return (
      <Figure label={label}>
        {view && (
          <AmountValue
            {...view}
            testID={`${testID ?? 'followup'}-${label}`}
            variant={label === TEXTS.total ? 'heading4' : undefined}
            color={tint}
          />
        )}
      </Figure>
    );
  };
  // For counts, days and dates, which come ready formatted and need none of the amount handling.
  const text = (label: string, value: string) => (
    <Figure label={label}>
      <AppText variant="label">{value}</AppText>
    </Figure>
  );
  // The gradient comes first so that it lies behind the content, and the card's hidden overflow
  // clips it to the rounded corners. The number of customers appears only when the row sums up a
  // group, as for a city; for a single customer it would say nothing.
  return (
    <View
      testID={testID}
      accessible
      accessibilityLabel={spoken.join('، ')}
      style={[
        styles.card,
        {
          gap: space[3],
          padding: space[4],
          borderRadius: radius.xl,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <GradientFill
        fromEnd
        stops={[
          { offset: 0, color: color.accentSubtle },
          { offset: 0.45, color: color.bgSurface },
          { offset: 1, color: color.bgSurface },
        ]}
      />
      <View style={[styles.top, { gap: space[2] }]}>
        <View style={styles.name}>
          <AppText variant="label" numberOfLines={2}>
            {name}
          </AppText>
          {isAggregateDimension(row.groupBy) && (
            <AppText variant="caption" tone="muted">
              {TEXTS.customers(formatMoney(row.partyCount))}
            </AppText>
          )}
        </View>
        <Badge
          tone={isOverdue ? 'danger' : 'success'}
          label={isOverdue ? TEXTS.overdueCount(formatMoney(overdueCount)) : TEXTS.nothingOverdue}
        />
      </View>
      <AgingBar slices={agingSlicesOf(row)} label={name} />
      <RevealPlace>
        <View style={[styles.figures, { rowGap: space[3] }]}>
          {amount(TEXTS.total, totalAmount)}
          {amount(TEXTS.overdue, overdueAmount, isOverdue ? color.statusDangerText : undefined)}
          {text(TEXTS.items, formatMoney(row.itemCount))}
          {text(TEXTS.delay, TEXTS.days(formatMoney(maxOverdueDays)))}
          {text(TEXTS.oldest, formatJalaliDate(row.oldestDueDate))}
          {amount(TEXTS.cheques, row.openChequeAmount)}
          {amount(TEXTS.penalty, row.penaltyAmount)}
        </View>
      </RevealPlace>
    </View>
  );
}

/**
 * Half the card wide, so the wrapping grid shows two to a line: seven figures take four lines, the
 * last half empty. Changing the width in the styles changes the number of columns.
 */
const Figure = ({ label, children }: { label: string; children: ReactNode }) => (
  <View style={styles.figure}>
    <AppText variant="caption" tone="muted">
      {label}
    </AppText>
    {children}
  </View>
);

/**
 * minWidth 0 lets a long name shrink and wrap instead of pushing the badge out of the row.
 */
const styles = StyleSheet.create({
  card: { borderWidth: 1, overflow: 'hidden' },
  top: { flexDirection: 'row', alignItems: 'flex-start' },
  name: { flex: 1, minWidth: 0 },
  figures: { flexDirection: 'row', flexWrap: 'wrap' },
  figure: { width: '50%', paddingEnd: 8 },
});
