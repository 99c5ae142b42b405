/*
 * Shows the order stages as bars, by number or by amount, and supplies the count of open orders to
 * the executive dashboard. Both read the same pipeline, but the count takes only the open stages.
 */
import { useState } from 'react';
import { arrayOf } from '@/core/http/replies';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { Card } from '@/design/layout/Card';
import type { Tone } from '@/design/theme';
import type { DashboardBucket, ExecutiveDashboardReply } from './records';
import { StageBars, type StageMeasure, stagesOf } from './widgets/StageBars';

type Pipeline = ExecutiveDashboardReply['orderPipeline'];

/**
 * These keys define what "in progress" means, as `ordersInProgress` looks them up here. Adding a
 * stage gives it a bar and also raises the headline count.
 */
const OPEN_TONES = {
  draft: 'info',
  proforma: 'info',
  financialReview: 'warning',
  collecting: 'warning',
} as const satisfies Record<string, Tone>;
/**
 * The closed stages are added for the bars alone and stay out of the count.
 */
const TONES = { ...OPEN_TONES, invoice: 'success', canceled: 'danger' } as const;

const MEASURES = [
  { value: 'count', label: 'تعداد' },
  { value: 'amount', label: 'مبلغ (ریال)' },
] as const satisfies { value: StageMeasure; label: string }[];

/** The orders that are neither invoiced nor canceled. */
export const ordersInProgress = (pipeline: Pipeline) =>
  arrayOf<DashboardBucket>(pipeline).reduce(
    (sum, stage) => (Object.hasOwn(OPEN_TONES, stage.key) ? sum + (stage.count ?? 0) : sum),
    0,
  );

export function OrderPipelineWidget({ pipeline }: { pipeline: Pipeline }) {
  // The choice lives in this card and isn't saved; it starts with the number of orders.
  const [measure, setMeasure] = useState<StageMeasure>('count');
  const stages = stagesOf(pipeline, TONES);
  return (
    <Card
      testID="widget-order-pipeline"
      title="وضعیت سفارش‌ها"
      subtitle="وضعیت‌های باز اکنون؛ فاکتور و لغو در بازه"
      live
      isEmpty={stages.length === 0}
    >
      <ChipGroup
        testID="pipeline-mode"
        accessibilityLabel="نمایش بر اساس"
        options={MEASURES}
        value={measure}
        onChange={setMeasure}
      />
      <StageBars stages={stages} by={measure} />
    </Card>
  );
}
