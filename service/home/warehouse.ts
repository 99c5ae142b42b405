/** What the dashboards say of the warehouses, from their documents and the stock. */
import { toServerDate } from '../../src/design/format/dates';
import type {
  DashboardBucket,
  LowStockRow,
  PriorityOrder,
  StaffActivity,
} from '../../src/features/home/dashboards/records';
import type { HomeDashboardRequest } from '../../src/features/home/records';
import { warehouseManagerReply } from '../../src/fixtures/home';
import { sum } from '../../src/fixtures/values';
import type { Business } from '../accounts';
import type { Books } from '../books';
import { payableOf } from '../books/payments';
import { WAREHOUSES, warehouseNameOf } from '../books/warehouses';
import { requestNoOf } from '../orders/rows';
import type { Activity, Requisition, Stage } from '../warehouse/requisition';
import { isIn } from './sales';

/** Less than this is little; the smaller warehouses keep less. */
const LEAST = { [WAREHOUSES[0].warehouseId]: 25, [WAREHOUSES[1].warehouseId]: 5 } as const;
/**
 * Caps both the priority orders and the low stock rows of the reply. The counts beside them are
 * taken before the cut, so 12 scarce rows are counted as 12 while five are listed.
 */
const SHOWN = 5;
const HOUR_MS = 3_600_000;
const TARGET_MINUTES = 20;

/**
 * Ties each kind of activity to its title in the mix and to the field that counts it in a staff
 * row. The series uses the kind itself as its key.
 */
const ACTIVITIES = [
  { kind: 'collecting', title: 'جمع‌آوری', field: 'collectingCount' },
  { kind: 'sent', title: 'ارسال', field: 'sentCount' },
  { kind: 'dispatched', title: 'تحویل', field: 'dispatchedCount' },
  { kind: 'receipt', title: 'رسید', field: 'receiptCount' },
] as const;
/**
 * The key goes out to the dashboard, while the stage is what requisitions are filtered by; the two
 * differ, as with 'systemCreated' and 'waiting'.
 */
const OPEN_STATES: readonly { key: string; title: string; stage: Stage }[] = [
  { key: 'systemCreated', title: 'حوالهٔ سیستمی', stage: 'waiting' },
  { key: 'collecting', title: 'در حالِ جمع‌آوری', stage: 'collection' },
  { key: 'sent', title: 'ارسال‌شده، تحویل‌نشده', stage: 'shipping' },
];

/**
 * The share is count out of whole in percent, so 3 of 12 gives 25. A whole of zero, or one left
 * out, gives 0 instead of a division by zero.
 */
const bucket = (key: string, title: string, count: number, whole = 0): DashboardBucket => ({
  key,
  title,
  count,
  amount: 0,
  sharePercent: whole ? (count / whole) * 100 : 0,
});

export type WarehouseWork = {
  request: HomeDashboardRequest;
  business: Business;
  books: Books;
  requisitions: readonly Requisition[];
  /** Those that the user works in, and whether they lead one. */
  own: ReadonlySet<string>;
  isSupervisor: boolean;
};

/**
 * An activity with the insert date of its requisition, from which the minutes of collection are
 * measured.
 */
type Done = Activity & { since: Date };

/**
 * Gives a row for each pair of item and warehouse, so one item can appear twice. The limit itself
 * is not little: with 25 as the least, 25 on hand gives no row and 24 does.
 */
function lowStockOf({ books, business }: WarehouseWork, shown: ReadonlySet<string>): LowStockRow[] {
  return books.goods.offeredBy(business).flatMap((item) =>
    item.kind !== 'goods'
      ? []
      : Object.entries(LEAST).flatMap(([warehouseId, minQty]) => {
          // An item with no shelf in the warehouse is undefined here and gives no row, whereas 0
          // on hand does and is titled as run out.
          const onHandQty = item.shelves[warehouseId]?.onHand;
          if (onHandQty === undefined || onHandQty >= minQty || !shown.has(warehouseId)) return [];
          return {
            warehouseId,
            warehouseName: warehouseNameOf(warehouseId),
            partNumber: item.partNumber ?? '',
            itemName: item.title,
            onHandQty,
            minQty,
            statusTitle: onHandQty ? 'موجودی کم' : 'تمام‌شده',
          };
        }),
  );
}

/**
 * Only people with an activity in the given list appear, the busiest first. The total counts all
 * their activities in that list, whatever the kind.
 */
function staffOf(done: readonly Done[]): StaffActivity[] {
  // Keyed by user id, so a person with many activities gets one row; if the names differ, the last
  // one stands.
  const people = new Map(done.map(({ by }) => [by.userId, by.name]));
  return [...people]
    .map(([userId, name]) => {
      const own = done.filter(({ by }) => by.userId === userId);
      const counts = ACTIVITIES.map(({ kind, field }) => [
        field,
        own.filter((one) => one.kind === kind).length,
      ]);
      return { userId, name, ...Object.fromEntries(counts), total: own.length };
    })
    .sort((a, b) => b.total - a.total);
}

/**
 * The fixture reply is spread first and the figures counted here overwrite it, so a field not
 * named below keeps its fixture value.
 */
export function warehouseReply(work: WarehouseWork, dates: Parameters<typeof warehouseManagerReply>[1]) {
  const { request, requisitions, own } = work;
  const story = warehouseManagerReply(request, dates);
  // A request without warehouseIds means all of the user's own warehouses, but an empty list means
  // none. Ids the user doesn't work in have no effect.
  const shown = new Set([...own].filter((id) => request.warehouseIds?.includes(id) ?? true));
  const leaving = requisitions.filter(({ from }) => shown.has(from ?? ''));
  // A receipt belongs to the warehouse the goods go to, any other activity to the one they leave.
  // For a transfer from A to B, someone who sees only B gets the receipt but not the collecting.
  const done = requisitions.flatMap(({ activities, from, to, insertDate }) =>
    activities
      .filter(({ kind }) => shown.has((kind === 'receipt' ? to : from) ?? ''))
      .map((activity): Done => ({ ...activity, since: insertDate })),
  );
  const today = toServerDate(new Date());
  const inRange = done.filter(({ at }) => isIn(request, toServerDate(at)));
  // Taken from all that was done and not from inRange, so today's figures don't depend on the
  // range asked for.
  const now = done.filter(({ at }) => toServerDate(at) === today);
  const count = (some: readonly Done[], kind: Activity['kind']) =>
    some.filter((one) => one.kind === kind).length;
  const inStage = (stage: Stage) => leaving.filter((one) => one.stage === stage);
  // These are in the stage 'collection', not the one called 'waiting'. The awaiting count, the
  // priority orders and the remaining tasks all rest on them.
  const waiting = inStage('collection');
  // Once the transport has a bill, the requisition no longer counts as left to send, though its
  // stage is still shipping.
  const toSend = inStage('shipping').filter(({ transport }) => !transport.bill).length;
  const lowStock = lowStockOf(work, shown);
  const collected = now.filter(({ kind }) => kind === 'collecting');
  // Adds up the minutes from insert to collecting: 30 and 10 make 40, hence an average of 20. With
  // nothing collected today the average is null, as dividing by zero would give NaN.
  const minutes = sum(collected, ({ at, since }) => (Number(at) - Number(since)) / 60_000);
  return {
    ...story,
    isSupervisor: work.isSupervisor,
    warehouses: WAREHOUSES.filter(({ warehouseId }) => own.has(warehouseId)).map(
      ({ warehouseId, warehouseName }) => bucket(warehouseId, warehouseName, 0),
    ),
    awaitingCollectionCount: waiting.length,
    requisitionStates: OPEN_STATES.map(({ key, title, stage }) => bucket(key, title, inStage(stage).length)),
    collectedInRange: count(inRange, 'collecting'),
    sentInRange: count(inRange, 'sent'),
    dispatchedInRange: count(inRange, 'dispatched'),
    receiptsInRange: count(inRange, 'receipt'),
    sentToday: count(now, 'sent'),
    receiptsToday: count(now, 'receipt'),
    series: story.series.map((point) => {
      // Matched by text, so the points' dates must be written as toServerDate writes them.
      const ofDay = done.filter(({ at }) => toServerDate(at) === point.date);
      return {
        ...point,
        values: Object.fromEntries(ACTIVITIES.map(({ kind }) => [kind, count(ofDay, kind)])),
      };
    }),
    activityMix: ACTIVITIES.map(({ kind, title }) => bucket(kind, title, count(inRange, kind))),
    priorityOrders: waiting
      .flatMap(({ order, from, insertDate }): PriorityOrder[] =>
        order
          ? [
              {
                orderHeaderId: order.orderHeaderId,
                orderNo: requestNoOf(order, 'sale'),
                customerName: order.contact.fullName,
                warehouseId: from ?? '',
                ageHours: Math.round((Date.now() - Number(insertDate)) / HOUR_MS),
                totalAmount: payableOf(order),
              },
            ]
          : [],
      )
      .sort((a, b) => (b.ageHours ?? 0) - (a.ageHours ?? 0))
      .slice(0, SHOWN),
    lowStockCount: lowStock.filter(({ onHandQty }) => onHandQty).length,
    outOfStockCount: lowStock.filter(({ onHandQty }) => !onHandQty).length,
    lowStock: lowStock.slice(0, SHOWN),
    staff: staffOf(inRange),
    today: {
      avgCollectionMinutes: collected.length ? Math.round(minutes / collected.length) : null,
      collectionSampleCount: collected.length,
      collectionTargetMinutes: TARGET_MINUTES,
      remainingTasks: [
        bucket('collect', 'جمع‌آوری مانده', waiting.length, waiting.length + toSend),
        bucket('send', 'ارسال مانده', toSend, waiting.length + toSend),
      ],
    },
  };
}
