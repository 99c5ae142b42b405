/*
 * Draws the top of the order list: summary tiles, status chips and a caption with the count, the
 * net value and a way to clear the filters. It keeps no state; the chosen status and the callbacks
 * come from the screen. `facetLabel` is also used by the filter sheet, so options with counts read
 * alike in both places.
 */
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { type StatTile, StatTiles } from '@/design/figures/StatTiles';
import { type MoneyFormat, useMoneyFormat } from '@/design/format/amountDisplay';
import { formatMoney } from '@/design/format/money';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { ListCaption } from '@/design/lists/ListCaption';
import { useTheme } from '@/design/theme';
import { STUCK_DAYS } from '../orderState';
import type { FacetOption, OrderListSummary } from '../records';
import { joined } from '../texts';

const TEXTS = {
  today: (count: string) => `امروز ${count}`,
  stuck: `بیش از ${toPersianDigits(STUCK_DAYS)} روز در وضعیت فعلی`,
  rial: (amount: string) => `${amount} ریال`,
  status: 'وضعیت',
  allStatuses: 'همه وضعیت‌ها',
  count: (count: string) => `${count} درخواست`,
  value: (amount: string) => `ارزش خالص ${amount} ریال`,
} as const;

/**
 * Chips carry string values, so this one means "no status" and is turned back into null in
 * `onChange`. It must differ from the value of every real status.
 */
const ALL = '__all';

/** A facet as it is offered, with the number of its requests. */
export const facetLabel = ({ label, count }: FacetOption) => `${label} (${formatMoney(count)})`;

/**
 * Counts go through `formatMoney` for digits and grouping, while the invoiced amount goes through
 * `display`, the user's money format from `useMoneyFormat`.
 */
const tilesOf = (summary: OrderListSummary, display: MoneyFormat['display']): StatTile[] => [
  {
    key: 'total',
    label: 'درخواست‌ها',
    value: formatMoney(summary.totalCount),
    note: TEXTS.today(formatMoney(summary.todayCount)),
    tone: 'info',
  },
  { key: 'open', label: 'در جریان', value: formatMoney(summary.openCount), tone: 'accent' },
  {
    key: 'stuck',
    label: 'معطل‌مانده',
    value: formatMoney(summary.stuckCount),
    note: TEXTS.stuck,
    tone: 'warning',
  },
  {
    key: 'invoiced',
    label: 'فاکتور شده',
    value: formatMoney(summary.invoicedCount),
    note: TEXTS.rial(display(summary.invoicedNetAmount)),
    tone: 'success',
  },
];

type ListHeaderProps = {
  /**
   * Null leaves out the tiles and the net value in the caption; the count is still shown.
   */
  summary: OrderListSummary | null;
  total: number;
  statusOptions: readonly FacetOption[];
  status: string | null;
  onStatus: (status: string | null) => void;
  /**
   * Decides whether the caption offers clearing. The chosen status has its own chip and isn't part
   * of this count.
   */
  filterCount: number;
  onClearFilters: () => void;
};

/** What the whole result amounts to; it scrolls away with the requests. */
export function ListHeader({
  summary,
  total,
  statusOptions,
  status,
  onStatus,
  filterCount,
  onClearFilters,
}: ListHeaderProps) {
  const { space } = useTheme();
  const { display } = useMoneyFormat();
  // A chosen status that no request has any more must still be seen, and be taken back.
  const isGone = !!status && !statusOptions.some(({ value }) => value === status);
  // The status is added at the end with a count of 0 and its own value as label. With options A
  // and B and the chosen status C, the chips are all, A, B and "C (0)". This also keeps the row of
  // chips on screen when the reply brings no options.
  const statuses = isGone ? [...statusOptions, { value: status, label: status, count: 0 }] : statusOptions;
  // The tiles need a summary and the chips need at least one status, so an empty result can shrink
  // the header to its caption. `onClear` is undefined at a count of 0, which leaves the caption
  // without its clear button.
  return (
    <View style={{ gap: space[3], paddingBottom: space[3] }}>
      {summary && <StatTiles testID="orders-summary" tiles={tilesOf(summary, display)} />}
      {statuses.length > 0 && (
        <ChipGroup
          testID="orders-status"
          accessibilityLabel={TEXTS.status}
          options={[
            { value: ALL, label: TEXTS.allStatuses },
            ...statuses.map((option) => ({ value: option.value, label: facetLabel(option) })),
          ]}
          value={status ?? ALL}
          onChange={(value) => onStatus(value === ALL ? null : value)}
        />
      )}
      <ListCaption
        text={joined(TEXTS.count(formatMoney(total)), summary && TEXTS.value(display(summary.sumNetAmount)))}
        clearTestID="btn-orders-clear-filters"
        onClear={filterCount > 0 ? onClearFilters : undefined}
      />
    </View>
  );
}
