/*
 * Draws the warehouse dashboard: KPI tiles first, then cards for trend, activity mix, priority
 * orders, requisitions, low stock, today's pace and staff. WarehouseDashboard stops early for a
 * user without a warehouse; otherwise it hands the reply to small widgets that each read their own
 * part and judge their own emptiness. The staff card depends on staffView together with the
 * reply's isSupervisor. No state is kept here, so the picture follows from the props and the
 * formatting hook.
 */
import { arrayOf } from '@/core/http/replies';
import { BarList } from '@/design/figures/BarList';
import { KpiGrid, type KpiItem } from '@/design/figures/KpiGrid';
import { RankedList } from '@/design/figures/RankedList';
import { StatTiles } from '@/design/figures/StatTiles';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import type { Tone } from '@/design/theme';
import { AfterFigures } from './AfterFigures';
import { count, digits } from './figures';
import type {
  DashboardBucket,
  LowStockRow,
  PriorityOrder,
  StaffActivity,
  WarehouseDashboardReply,
  WarehouseToday,
} from './records';
import { SectionHeader } from './SectionHeader';
import { MyPerformanceWidget, StaffWidget } from './StaffWidgets';
import { DatedChart } from './widgets/DatedChart';
import { MixCard } from './widgets/MixCard';
import { StageBars, stagesOf } from './widgets/StageBars';

type Reply = { data: WarehouseDashboardReply };

/**
 * The limit itself is not late, as the comparison is strict. The card's subtitle is built from the
 * same constant, so the text follows a change.
 */
const LATE_AFTER_HOURS = 24;

/**
 * Series handed to the trend chart, each with the id and the name to show. The const assertion
 * keeps the ids as literal types instead of plain strings.
 */
const OPERATIONS = [
  { id: 'collecting', name: 'جمع‌آوری' },
  { id: 'sent', name: 'ارسال' },
  { id: 'dispatched', name: 'تحویل' },
  { id: 'receipt', name: 'رسید' },
] as const;

/**
 * The requisition states that have a tone for their bar. A state not named here, such as "held" in
 * the tests, gets no bar but is still counted in the open requisitions tile.
 */
const REQUISITION_TONES = {
  systemCreated: 'info',
  collecting: 'info',
  sent: 'info',
} as const satisfies Record<string, Tone>;

/**
 * A bucket without a count adds nothing: counts 3, null, 2 give 5. The starting value of 0 also
 * makes an empty list sum to 0, where reduce without it would throw.
 */
const countsOf = (buckets: readonly DashboardBucket[]) =>
  buckets.reduce((sum, bucket) => sum + (bucket.count ?? 0), 0);

/**
 * Builds the tiles in display order. The open requisitions are the one figure computed here,
 * summed over the states of the reply whether or not they have a bar; the others are formatted
 * from ready fields. Sent goods and receipts carry today's count as a note beside the figure of
 * the range.
 */
const figuresOf = (data: WarehouseDashboardReply): KpiItem[] => [
  {
    key: 'awaiting',
    label: 'در انتظار جمع‌آوری',
    icon: 'timer-sand',
    value: count(data.awaitingCollectionCount),
    unit: 'سفارش',
    tone: 'warning',
    hero: true,
    live: true,
  },
  {
    key: 'openReq',
    label: 'حواله‌های باز',
    icon: 'clipboard-list-outline',
    value: count(countsOf(arrayOf(data.requisitionStates))),
    live: true,
  },
  {
    key: 'collected',
    label: 'جمع‌آوری‌شده',
    icon: 'package-variant-closed',
    value: count(data.collectedInRange),
  },
  {
    key: 'sent',
    label: 'ارسال‌شده',
    icon: 'truck-delivery-outline',
    value: count(data.sentInRange),
    note: `امروز ${count(data.sentToday)}`,
  },
  {
    key: 'dispatched',
    label: 'تحویل‌شده',
    icon: 'truck-check-outline',
    value: count(data.dispatchedInRange),
    tone: 'success',
  },
  {
    key: 'receipts',
    label: 'رسیدهای بازه',
    icon: 'tray-arrow-down',
    value: count(data.receiptsInRange),
    note: `امروز ${count(data.receiptsToday)}`,
  },
  {
    key: 'lowStock',
    label: 'موجودی کم',
    icon: 'alert-outline',
    value: count(data.lowStockCount),
    unit: 'کالا',
    tone: 'warning',
    live: true,
  },
  {
    key: 'outOfStock',
    label: 'تمام‌شده',
    icon: 'cube-off-outline',
    value: count(data.outOfStockCount),
    unit: 'کالا',
    tone: 'danger',
    live: true,
  },
];

type WarehouseDashboardProps = Reply & {
  /** Whose work it tells of: the user's own, or that of those the user leads. */
  staffView: 'self' | 'team';
  /**
   * Needed for the "self" view, where it picks the user's row from the staff. The key is required
   * though its value may be undefined, so a caller cannot forget it silently.
   */
  currentUserId: string | undefined;
};

/** The way of the goods through the warehouses of the user. */
export function WarehouseDashboard({ data, staffView, currentUserId }: WarehouseDashboardProps) {
  // An empty list of warehouses ends the drawing before the header and tiles, whatever other
  // figures the reply holds. The return may stand here because this component calls no hook; one
  // added later has to go above it.
  if (arrayOf(data.warehouses).length === 0) {
    return <Card testID="warehouse-none" isEmpty emptyMessage="انباری به شما اختصاص داده نشده است" />;
  }
  // Serves both staff cards: the "self" view searches it for one row, the team view lists it
  // whole.
  const staff = arrayOf<StaffActivity>(data.staff);
  // In the "self" view the card is drawn even when no row matches, and then shows its empty
  // message; isSupervisor plays no part. In the "team" view a reply without isSupervisor gets no
  // staff card at all. The pace card is likewise left out when the reply has no record of today.
  return (
    <>
      <SectionHeader title="خلاصه عملیات انبار" />
      <KpiGrid testID="warehouse-kpis" items={figuresOf(data)} />
      <AfterFigures>
        <Card
          testID="widget-warehouse-trend"
          title="روند عملیات انبار"
          isEmpty={arrayOf(data.series).length === 0}
        >
          <DatedChart points={data.series} series={OPERATIONS} formatValue={count} />
        </Card>
        <ActivityMixWidget data={data} />
        <PriorityOrdersWidget data={data} />
        <RequisitionsWidget data={data} />
        <LowStockWidget data={data} />
        {data.today && <PaceWidget today={data.today} />}
        {staffView === 'self' ? (
          <MyPerformanceWidget own={staff.find(({ userId }) => userId === currentUserId)} />
        ) : (
          data.isSupervisor && <StaffWidget staff={staff} />
        )}
      </AfterFigures>
    </>
  );
}

/**
 * A missing count becomes 0 because a slice needs a number; the activity stays among the slices.
 */
function ActivityMixWidget({ data }: Reply) {
  return (
    <MixCard
      testID="widget-activity-mix"
      title="ترکیب فعالیت‌ها"
      slices={arrayOf<DashboardBucket>(data.activityMix).map((activity) => ({
        key: activity.key,
        label: activity.title,
        value: activity.count ?? 0,
      }))}
      formatValue={count}
      unit="عملیات"
    />
  );
}

/**
 * Lists the waiting orders in the order received. The subtitle promises the oldest first, and
 * since nothing is sorted here, the reply has to come in that order.
 */
function PriorityOrdersWidget({ data }: Reply) {
  const money = useMoneyFormat();
  const orders = arrayOf<PriorityOrder>(data.priorityOrders);
  // Orders carry the id of their warehouse, not its title, so the titles are looked up by key. An
  // id that is not among the user's warehouses ends as the missing sign in the subtitle.
  const warehouses = new Map(arrayOf<DashboardBucket>(data.warehouses).map(({ key, title }) => [key, title]));
  return (
    <Card
      testID="widget-priority-orders"
      title="سفارش‌های اولویت‌دار"
      subtitle={`قدیمی‌ترین اول؛ بالای ${count(LATE_AFTER_HOURS)} ساعت قرمز`}
      live
      isEmpty={orders.length === 0}
    >
      <RankedList
        rows={orders.map(({ orderHeaderId, orderNo, customerName, warehouseId, ageHours, totalAmount }) => {
          // An order without an age counts as 0 hours and is not late. The comparison uses the
          // exact age, while the row shows a formatted one: 24.5 is late and reads as 25. The word
          // doubles as badge label and trailing text, so null removes both together.
          const late = (ageHours ?? 0) > LATE_AFTER_HOURS ? 'تأخیر' : null;
          return {
            key: orderHeaderId,
            title: `${digits(orderNo)} · ${customerName ?? MISSING}`,
            subtitle: `${warehouses.get(warehouseId ?? '') ?? MISSING} · ${money.display(totalAmount)} ریال`,
            value: `${count(ageHours)} ساعت`,
            trailing: late && <Badge label={late} tone="danger" />,
            trailingText: late,
          };
        })}
      />
    </Card>
  );
}

function RequisitionsWidget({ data }: Reply) {
  // The card counts as empty by the stages that stagesOf gives back, not by the raw states, so it
  // can differ from the tile, which sums the raw states.
  const stages = stagesOf(data.requisitionStates, REQUISITION_TONES);
  return (
    <Card testID="widget-requisitions" title="حواله‌های باز" live isEmpty={stages.length === 0}>
      <StageBars stages={stages} />
    </Card>
  );
}

function LowStockWidget({ data }: Reply) {
  const items = arrayOf<LowStockRow>(data.lowStock);
  // The position is part of the key since the part number and warehouse together may not be
  // unique. A badge needs a status title; its tone is danger when the stock is 0, negative or
  // unknown, and warning for anything above 0, so 3 left is a warning.
  return (
    <Card
      testID="widget-low-stock"
      title="هشدارهای موجودی"
      live
      isEmpty={items.length === 0}
      emptyMessage="حداقل موجودی برای کالاها تعریف نشده یا موجودی کافی است"
    >
      <RankedList
        rows={items.map((item, place) => ({
          // Parts of two makers may share a number.
          key: `${item.partNumber}-${item.warehouseId}-${place}`,
          title: item.itemName ?? MISSING,
          subtitle: `${digits(item.partNumber)} · ${item.warehouseName ?? MISSING} · حداقل ${count(item.minQty)}`,
          value: count(item.onHandQty),
          trailing: item.statusTitle && (
            <Badge label={item.statusTitle} tone={(item.onHandQty ?? 0) <= 0 ? 'danger' : 'warning'} />
          ),
          trailingText: item.statusTitle,
        }))}
      />
    </Card>
  );
}

/**
 * Shows the average collection time with the number of samples behind it, then a bar for each
 * remaining task. A task without a share gets a bar of 0 percent, but its count is still written
 * beside it.
 */
function PaceWidget({ today }: { today: WarehouseToday }) {
  return (
    <Card testID="widget-warehouse-today" title="عملکرد امروز" live>
      <StatTiles
        tiles={[
          {
            key: 'avg',
            label: 'میانگین زمان جمع‌آوری',
            value: count(today.avgCollectionMinutes),
            unit: 'دقیقه',
            note: `${count(today.collectionSampleCount)} حواله`,
            tone: 'info',
          },
        ]}
      />
      <BarList
        items={arrayOf<DashboardBucket>(today.remainingTasks).map((task) => ({
          key: task.key,
          label: task.title,
          valueText: count(task.count),
          percent: task.sharePercent ?? 0,
          tone: 'warning',
        }))}
      />
    </Card>
  );
}
