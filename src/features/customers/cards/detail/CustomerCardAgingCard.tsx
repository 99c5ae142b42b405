/*
 * Shows a counterparty's debt split by age, one tile for each bucket, with a line of item counts
 * as the subtitle. When `isAvailable` is false, the counts and the tiles both give way to a short
 * notice. The ledger note stands outside that choice, so it appears in either case unless it is
 * blank.
 */
import { AppText } from '@/design/AppText';
import { StatTiles } from '@/design/figures/StatTiles';
import { Card } from '@/design/layout/Card';
import type { CardAging } from './records';
import { amountIn, countOf, isBlank, moneyOf, textOf } from './rules';

const TEXTS = {
  title: 'بدهی‌های سررسیدشده / نشده',
  counts: ({ itemCount, overdueCount, maxOverdueDays }: CardAging) =>
    `${countOf(itemCount)} قلم باز · ${countOf(overdueCount)} قلم سررسیدگذشته · بیشترین تأخیر ${countOf(maxOverdueDays)} روز`,
  unavailable: 'منبع سن بدهی خوانده نشد.',
} as const;

/**
 * `key` names the amount that `amountIn` takes from the aging record, and the tiles follow this
 * order. The whole entry is spread into its tile, so a field added here reaches `StatTiles` too.
 */
const BUCKETS = [
  { key: 'notDue', label: 'جاری (سررسید نشده)', tone: 'info' },
  { key: 'bucket1To30', label: '۱ تا ۳۰ روز', tone: 'warning' },
  { key: 'bucket31To60', label: '۳۱ تا ۶۰ روز', tone: 'danger' },
  { key: 'bucket60Plus', label: 'بیش از ۶۰ روز', tone: 'danger' },
] as const;

/** The debt by its age. */
export function CustomerCardAgingCard({ aging }: { aging: CardAging }) {
  return (
    <Card
      testID="customer-card-aging"
      title={TEXTS.title}
      subtitle={aging.isAvailable ? TEXTS.counts(aging) : undefined}
    >
      {aging.isAvailable ? (
        <StatTiles
          testID="customer-card-aging-tiles"
          tiles={BUCKETS.map((bucket) => ({
            ...bucket,
            value: moneyOf(...amountIn(aging, bucket.key)),
            unit: 'ریال',
          }))}
        />
      ) : (
        <AppText variant="caption" tone="muted">
          {TEXTS.unavailable}
        </AppText>
      )}
      {!isBlank(aging.ledgerVsItemsNote) && (
        <AppText variant="caption" tone="muted">
          {textOf(aging.ledgerVsItemsNote)}
        </AppText>
      )}
    </Card>
  );
}
