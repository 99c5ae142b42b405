/*
 * Prepares buckets as toned stages and draws them as bars, by their number or by their amount. The
 * caller's map of tones decides which buckets are kept and in what order.
 */
import { arrayOf } from '@/core/http/replies';
import { BarList } from '@/design/figures/BarList';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import type { Tone } from '@/design/theme';
import { count, shareOf } from '../figures';
import type { DashboardBucket } from '../records';

type Stage = DashboardBucket & { tone: Tone };
export type StageMeasure = 'count' | 'amount';

/** The buckets of the known keys, in the order of these. The service may send further ones. */
export function stagesOf(
  buckets: readonly DashboardBucket[] | null | undefined,
  tones: Readonly<Record<string, Tone>>,
): Stage[] {
  // Of several buckets with one key the first is taken, and a key without a bucket leaves no gap.
  // Keys that look like whole numbers come first and ascending, however the map is written.
  const sent = arrayOf<DashboardBucket>(buckets);
  return Object.entries(tones).flatMap(([key, tone]) => {
    const bucket = sent.find((one) => one.key === key);
    return bucket ? [{ ...bucket, tone }] : [];
  });
}

/** The stages measured against the largest of them. */
export function StageBars({ stages, by = 'count' }: { stages: readonly Stage[]; by?: StageMeasure }) {
  const money = useMoneyFormat();
  // Counts of 8 and 2 give bars of 100 and 25 percent. The 1 keeps the scale above zero when there
  // are no stages or all are zero.
  const scale = Math.max(1, ...stages.map((stage) => stage[by] ?? 0));
  return (
    <BarList
      items={stages.map((stage) => ({
        key: stage.key,
        label: stage.title,
        tone: stage.tone,
        percent: shareOf(stage[by], scale),
        ...(by === 'amount'
          ? { valueText: money.display(stage.amount), valueFull: count(stage.amount) }
          : { valueText: count(stage.count) }),
      }))}
    />
  );
}
