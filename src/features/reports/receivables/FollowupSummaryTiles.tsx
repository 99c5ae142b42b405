/*
 * Shows the totals of the receivables report as rows of tiles. A table of specs says which summary
 * field each tile reads and how; one render path then handles amounts and counts, and fills in a
 * placeholder while there is no summary.
 */
import { StyleSheet, View } from 'react-native';
import { rowsOf } from '@/design/figures/kpiRows';
import { SummaryTile } from '@/design/figures/SummaryTile';
import { amountViewOf, formatMoney, MISSING } from '@/design/format/money';
import { RevealPlace } from '@/design/format/RevealPlace';
import { useTheme } from '@/design/theme';
import type { FollowupSummary } from './records';
import { formatPenaltyRate } from './rules';

/**
 * The presence of unit decides how a tile is formatted: with it the field is a plain count,
 * without it an amount of money.
 */
type SummaryTileSpec = {
  key: string;
  label: string;
  icon: 'coins' | 'moneyCheckDollar' | 'arrowTrendUp' | 'cube' | 'calendarClock' | 'arrowDown';
  tone: 'accent' | 'info' | 'danger' | 'neutral' | 'warning';
  /**
   * Typed as a key of the summary, so a renamed field fails to compile here instead of leaving a
   * tile blank.
   */
  field: keyof FollowupSummary;
  /** Of a count; amounts bring their own. */
  unit?: string;
  /**
   * Called only once there is a summary, so it needn't handle null; the individual figures in it
   * may still be missing.
   */
  noteOf?: (summary: FollowupSummary) => string;
  /** Holds whatever the figures are. */
  note?: string;
};

/**
 * The array order is the display order. Keys must be unique: they identify the tiles to React, end
 * up in the test ids, and the first key of a row also identifies that row.
 */
const TILES: SummaryTileSpec[] = [
  {
    key: 'total',
    label: 'جمع مطالبات',
    icon: 'coins',
    tone: 'accent',
    field: 'totalAmount',
    note: 'بدون چک وصول‌نشده',
  },
  {
    key: 'cheques',
    label: 'چک‌های وصول‌نشده',
    icon: 'moneyCheckDollar',
    tone: 'info',
    field: 'openChequeAmount',
    noteOf: ({ openChequeCount }) => `${formatMoney(openChequeCount)} فقره`,
  },
  {
    key: 'overdue',
    label: 'سررسیدگذشته',
    icon: 'arrowTrendUp',
    tone: 'danger',
    field: 'overdueAmount',
    noteOf: ({ overdueCount }) => `${formatMoney(overdueCount)} قلم سررسیدگذشته`,
  },
  {
    key: 'items',
    label: 'تعداد مطالبات',
    icon: 'cube',
    tone: 'neutral',
    field: 'itemCount',
    unit: 'قلم',
    noteOf: ({ partyCount }) => `${formatMoney(partyCount)} طرف مقابل`,
  },
  {
    key: 'delay',
    label: 'حداکثر تأخیر',
    icon: 'calendarClock',
    tone: 'warning',
    field: 'maxOverdueDays',
    unit: 'روز',
  },
  {
    key: 'penalty',
    label: 'جریمه دیرکرد',
    icon: 'arrowDown',
    tone: 'warning',
    field: 'penaltyAmount',
    noteOf: ({ penaltyRate }) => `نرخ ماهانه ${formatPenaltyRate(penaltyRate)}`,
  },
];

type FollowupSummaryTilesProps = { summary: FollowupSummary | null; isWaiting: boolean };

/**
 * For a count, value carries the formatted figure and money is null. For an amount, money carries
 * the figure and value is just the text to fall back on. While loading, the items tile thus shows
 * '…' without a note, whereas the total keeps its fixed note, which needs no summary.
 */
export function FollowupSummaryTiles({ summary, isWaiting }: FollowupSummaryTilesProps) {
  const { space } = useTheme();
  // Tells a figure that is still on its way from one that isn't there, as after a failure.
  const unknown = isWaiting ? '…' : MISSING;
  return (
    <View testID="receivables-summary" style={{ gap: space[3] }}>
      {rowsOf({ items: TILES }).map((row) => (
        <RevealPlace key={row[0]?.key}>
          <View style={[styles.row, { gap: space[3] }]}>
            {row.map(({ key, label, icon, tone, field, unit, note, noteOf }) => (
              <SummaryTile
                key={key}
                testID={`receivables-summary-${key}`}
                label={label}
                icon={icon}
                tone={tone}
                value={unit && summary ? formatMoney(summary[field]) : unknown}
                unit={unit}
                money={unit ? null : amountViewOf(summary?.[field])}
                note={note ?? (summary ? noteOf?.(summary) : undefined)}
              />
            ))}
          </View>
        </RevealPlace>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row' } });
