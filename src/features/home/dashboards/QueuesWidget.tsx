/*
 * Shows the waiting queues: three totals on top and one row for each queue below. `queueTotals`
 * derives the totals from the same list that the rows are drawn from, so they agree. Tones carry
 * the meaning throughout, fixed for the totals and chosen by status for the rows.
 */
import { StyleSheet, View } from 'react-native';
import { arrayOf } from '@/core/http/replies';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { type Tone, toneColors, useTheme } from '@/design/theme';
import { count, digits, percent } from './figures';
import { queueTotals } from './queueTotals';
import type { DashboardQueue, ExecutiveDashboardReply } from './records';

/**
 * An invisible character with right-to-left direction. Written as an escape because it couldn't be
 * seen in the source.
 */
const RIGHT_TO_LEFT_MARK = '\u200f';
/** Keeps a Latin term in front of the text that follows it. */
export const latinTerm = (term: string) => term + RIGHT_TO_LEFT_MARK;

/**
 * Shared by the total's label and the rows. The spoken label of a row spells the term without the
 * mark, as direction matters only to drawn text.
 */
const OVER_SLA = `خارج از ${latinTerm('SLA')}`;
/**
 * A status outside 1 to 3 has no entry, so a lookup may give undefined despite the type; the
 * reader has to supply a fallback.
 */
const STATUS_TONES: Readonly<Record<number, Tone>> = { 1: 'success', 2: 'warning', 3: 'danger' };

export function QueuesWidget({ data }: { data: ExecutiveDashboardReply }) {
  const { space } = useTheme();
  const queues = arrayOf<DashboardQueue>(data.queues);
  // `within` and `over` split the open items, while `attention` overlaps them. A queue of 7 open
  // with 28.6% over and status 3 gives 5, 2 and 7.
  const { within, over, attention } = queueTotals(queues);
  return (
    <Card
      testID="widget-queues"
      title="گلوگاه‌ها و صف‌های در انتظار"
      subtitle="موارد منتظر پردازش و وضعیت رعایت SLA"
      live
      isEmpty={queues.length === 0}
    >
      <View style={[styles.row, { gap: space[2] }]}>
        <Total label="مطلوب" number={within} tone="success" testID="queues-within" />
        <Total label={OVER_SLA} number={over} tone="neutral" testID="queues-over" />
        <Total label="نیاز به توجه" number={attention} tone="danger" testID="queues-attention" />
      </View>
      {queues.map((queue) => (
        <QueueRow key={queue.key} queue={queue} />
      ))}
    </Card>
  );
}

type TotalProps = { label: string; number: number; tone: Tone; testID: string };

/**
 * One of the three tiles, sharing the width equally through `flex: 1`. `accessible` makes the tile
 * a single element for a screen reader, so its label has to name both the caption and the number.
 */
function Total({ label, number, tone, testID }: TotalProps) {
  const theme = useTheme();
  const { fg, bg } = toneColors(theme, tone);
  return (
    <View
      testID={testID}
      accessible
      role="group"
      aria-label={`${label}، ${count(number)}`}
      style={[styles.total, { padding: theme.space[2], borderRadius: theme.radius.lg, backgroundColor: bg }]}
    >
      <AppText variant="caption" style={[styles.centered, { color: fg }]}>
        {label}
      </AppText>
      <FigureText variant="heading4" style={{ color: fg }}>
        {count(number)}
      </FigureText>
    </View>
  );
}

/**
 * Read aloud as one element too, hence the long label; a missing status title becomes an empty
 * string there, or the word "undefined" would be spoken.
 */
function QueueRow({ queue }: { queue: DashboardQueue }) {
  const theme = useTheme();
  const { space, radius } = theme;
  const { key, title, openCount, avgAgeDays, maxAgeDays, overSlaPercent, statusTitle } = queue;
  // A missing status is looked up as 0, which has no entry, and so ends up neutral just like an
  // unknown one. The same tone colours the number, the border and the badge.
  const tone = STATUS_TONES[queue.status ?? 0] ?? 'neutral';
  const { fg, border } = toneColors(theme, tone);
  return (
    <View
      testID={`queue-${key}`}
      accessible
      role="group"
      aria-label={`${title}، ${count(openCount)} باز، ${statusTitle ?? ''}، خارج از SLA ${percent(overSlaPercent)}`}
      style={[
        styles.row,
        styles.queue,
        { gap: space[2], padding: space[3], borderColor: border, borderRadius: radius.lg },
      ]}
    >
      <View style={styles.open}>
        <FigureText variant="heading4" style={{ color: fg }}>
          {count(openCount)}
        </FigureText>
        <AppText variant="caption" tone="muted">
          باز
        </AppText>
      </View>
      <View style={styles.fill}>
        <AppText variant="label">{title}</AppText>
        <AppText variant="caption" tone="muted">
          {`میانگین سن ${digits(avgAgeDays)} روز · بیشترین ${digits(maxAgeDays)} روز`}
        </AppText>
      </View>
      <View style={[styles.state, { gap: space[1] }]}>
        {!!statusTitle && <Badge label={statusTitle} tone={tone} />}
        <AppText variant="caption" tone="muted">
          {`${OVER_SLA}: ${percent(overSlaPercent, 0)}`}
        </AppText>
      </View>
    </View>
  );
}

/**
 * The minimum width of `open` lets the titles start at the same place in rows with one or two
 * digits. `space-between` pushes the numbers of the totals to the bottom, level with each other
 * even if a caption wraps.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  total: { flex: 1, alignItems: 'center', justifyContent: 'space-between' },
  centered: { textAlign: 'center' },
  queue: { alignItems: 'center', borderWidth: 1 },
  open: { minWidth: 32, alignItems: 'center' },
  fill: { flex: 1 },
  state: { alignItems: 'flex-start' },
});
