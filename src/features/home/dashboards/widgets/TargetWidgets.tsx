/*
 * Shows how far sales have come towards a target, for one plan or for a region together with the
 * user's own part. Both cards draw each plan through the same body: the percentage, a bar, badges,
 * the working days left, the amounts and the period. The badges and tiles are worked out by plain
 * functions that leave out what the plan does not have. The wording for the projected minimum is
 * exported, so that other widgets can tell it in the same words.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { BarList } from '@/design/figures/BarList';
import { type StatTile, StatTiles } from '@/design/figures/StatTiles';
import { type MoneyFormat, useMoneyFormat } from '@/design/format/amountDisplay';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { type Tone, useTheme } from '@/design/theme';
import { count, digits, percent } from '../figures';
import type { TargetProgress } from '../records';

type Target = TargetProgress | null | undefined;

/**
 * Gives none, one or two badges. Their labels always differ, which lets the body use the label as
 * the key.
 */
function badgesOf({ minAmount, minReached, projectedMinReached }: TargetProgress) {
  const badges: { label: string; tone: Tone }[] = [];
  // A plan without a minimum gets no badge for it. With one, a missing answer to whether it was
  // reached reads as not reached.
  if (minAmount != null) {
    badges.push(
      minReached
        ? { label: 'به حداقل رسید', tone: 'success' }
        : { label: 'به حداقل نرسیده', tone: 'warning' },
    );
  }
  // Unlike above, a missing projection is left out, since null here means unknown and not a no.
  if (projectedMinReached != null) {
    badges.push({
      label: projectionNote(projectedMinReached),
      tone: projectedMinReached ? 'success' : 'warning',
    });
  }
  return badges;
}

/** What the present pace means for the minimum of a plan. */
export const projectionNote = (reaches: boolean) =>
  reaches ? 'با این روند به حداقل می‌رسد' : 'با این روند به حداقل نمی‌رسد';

function targetTiles(target: TargetProgress, money: MoneyFormat): StatTile[] {
  const { minAmount, minReached, minRemainingAmount } = target;
  // What is left to the minimum matters only while there is one and it has not been reached. Null
  // makes the filter below drop the tile.
  const missing = minAmount == null || minReached ? null : minRemainingAmount;
  const amounts: { key: string; label: string; tone: Tone; amount?: number | null; isOptional?: boolean }[] =
    [
      { key: 'target', label: 'مبلغ هدف', tone: 'info', amount: target.targetAmount },
      { key: 'remaining', label: 'مبلغ باقی‌مانده', tone: 'warning', amount: target.remainingAmount },
      { key: 'min', label: 'حداقل برای پورسانت', tone: 'accent', amount: minAmount, isOptional: true },
      { key: 'minRemaining', label: 'مانده تا حداقل', tone: 'warning', amount: missing, isOptional: true },
      {
        key: 'projected',
        label: 'پیش‌بینی فروش پایان ماه',
        tone: 'info',
        amount: target.projectedAmount,
        isOptional: true,
      },
      {
        key: 'daily',
        label: 'برای رسیدن به حداقل: روزانه',
        tone: 'accent',
        amount: target.requiredDailyForMin,
        isOptional: true,
      },
    ];
  // The target and the remaining amount always keep their tiles, even without a figure; the
  // optional ones go when theirs is null or undefined. Zero is a figure and stays.
  return amounts
    .filter(({ amount, isOptional }) => !isOptional || amount != null)
    .map(({ key, label, tone, amount }) => ({ key, label, tone, ...money.kpi(amount) }));
}

/**
 * Returns a fragment and no card of its own, so that two bodies can stand in one card.
 */
function TargetBody({ target }: { target: TargetProgress }) {
  const { color, space } = useTheme();
  const money = useMoneyFormat();
  const { achievementPercent, achievedAmount, minPercentOfTarget, workingDaysLeft, workingDaysTotal } =
    target;
  const badges = badgesOf(target);
  return (
    <>
      <View>
        <AppText variant="display" style={{ color: color.accentDefault }}>
          {percent(achievementPercent)}
        </AppText>
        <AppText variant="caption" tone="muted">
          تحقق هدف
        </AppText>
      </View>
      <BarList
        items={[
          {
            key: 'achieved',
            label: 'مبلغ تحقق یافته',
            valueText: money.display(achievedAmount),
            valueFull: count(achievedAmount),
            percent: achievementPercent ?? 0,
            tone: 'success',
          },
        ]}
      />
      {minPercentOfTarget != null && (
        <AppText variant="caption" tone="muted">
          {`خط حداقل: ${percent(minPercentOfTarget)} هدف`}
        </AppText>
      )}
      {badges.length > 0 && (
        <View style={[styles.badges, { gap: space[2] }]}>
          {badges.map((badge) => (
            <Badge key={badge.label} {...badge} />
          ))}
        </View>
      )}
      {workingDaysLeft != null && workingDaysTotal != null && (
        <AppText variant="caption" tone="muted">
          {`${count(workingDaysLeft)} روز کاری مانده از ${count(workingDaysTotal)}`}
        </AppText>
      )}
      <StatTiles tiles={targetTiles(target, money)} />
      <AppText variant="caption" tone="muted">
        {`${target.planName} — ${digits(target.fromDateStr)} تا ${digits(target.toDateStr)}`}
      </AppText>
    </>
  );
}

type TargetWidgetProps = { target: Target; title?: string; testID?: string };

/**
 * Without a target there is no card at all, not an empty one.
 */
export const TargetWidget = ({ target, title = 'پیشرفت هدف', testID = 'widget-target' }: TargetWidgetProps) =>
  target && (
    <Card testID={testID} title={title} subtitle={target.planName}>
      <TargetBody target={target} />
    </Card>
  );

type TargetWidgetsProps = { target: Target; regionTarget: Target; myTarget: Target; title?: string };

/** The target of the region, or else the general one, and beside it the user's own part. */
export function TargetWidgets({
  target,
  regionTarget,
  myTarget,
  title = 'پیشرفت هدف ماهانه',
}: TargetWidgetsProps) {
  // The general target is used only when no regional one came; the two are never shown together.
  const main = regionTarget ?? target;
  // The user's own part is shown only beside a main target, so alone it draws nothing.
  if (!main) return null;
  if (!myTarget) return <TargetWidget target={main} title={title} />;
  // A share of zero is still written; only a missing one is left out of the heading.
  const share = myTarget.sharePercent == null ? '' : ` · سهم من: ${percent(myTarget.sharePercent)}`;
  return (
    <Card testID="widget-target" title={title} subtitle="ناحیه و سهم من">
      <AppText variant="label">{main.scopeTitle ?? 'برنامهٔ ناحیه'}</AppText>
      <TargetBody target={main} />
      <AppText variant="label">{(myTarget.scopeTitle ?? 'برنامهٔ من') + share}</AppText>
      <TargetBody target={myTarget} />
    </Card>
  );
}

const styles = StyleSheet.create({ badges: { flexDirection: 'row', flexWrap: 'wrap' } });
