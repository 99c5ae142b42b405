import { toPersianDigits } from '../../src/core/digits';
import { MONTH_NAMES, monthOf, moveMonth } from '../../src/design/calendar/month';
import {
  formatJalaliDate,
  jalaliInputOf,
  parseServerDate,
  toServerDate,
} from '../../src/design/format/dates';
import { addDays, dateOfJalali, jalaliMonthLength } from '../../src/design/format/jalali';
import type { DashboardBucket } from '../../src/features/home/dashboards/records';
import type { HomeDashboardKind } from '../../src/features/home/kinds';
import type { HomeDashboardRequest } from '../../src/features/home/records';
import { BRANDS } from '../../src/fixtures/buying';
import {
  accountantReply,
  executiveReply,
  type Period,
  type StoryDates,
  saleManagerReply,
  salesBase,
  warehouseManagerReply,
} from '../../src/fixtures/home';
import type { Account } from '../accounts';

type Asked = { request: HomeDashboardRequest; account: Account };

/** The story of the fixtures, told as of today. */
function datesOf({ fromDate, toDate }: Period): StoryDates {
  const today = new Date();
  const [from, to] = [parseServerDate(fromDate) ?? today, parseServerDate(toDate) ?? today];
  const length = Math.round((to.getTime() - from.getTime()) / 86_400_000) + 1;
  const month = monthOf(today);
  const next = moveMonth(month, 1);
  const dayOfMonth = (day: number) => jalaliInputOf(dateOfJalali({ ...month, day }));
  const inDays = (days: number) => jalaliInputOf(addDays(today, days));
  const before = (days: number) => `${toServerDate(addDays(today, -days))}T00:00:00`;
  return {
    fromDateStr: jalaliInputOf(from),
    toDateStr: jalaliInputOf(to),
    previousFromDateStr: jalaliInputOf(addDays(from, -length)),
    previousToDateStr: jalaliInputOf(addDays(from, -1)),
    plan: {
      planName: `هدف فروش ${MONTH_NAMES[month.month - 1]} ${toPersianDigits(month.year)}`,
      fromDateStr: dayOfMonth(1),
      toDateStr: dayOfMonth(jalaliMonthLength(month.year, month.month)),
    },
    forecastPeriodStr: jalaliInputOf(dateOfJalali({ ...next, day: 1 })).slice(0, 7),
    chequesDue: [inDays(2), inDays(3)],
    debtsSince: [before(74), before(12)],
    dayLabel: (_place, day) => formatJalaliDate(day).slice(5),
  };
}

function supervisorReply({ request }: Asked) {
  const { sellers, regions: _regions, ...reply } = saleManagerReply(request, datesOf(request));
  const team = sellers.map((member, place) => ({ ...member, isSupervisor: place === 0 }));
  return { ...reply, team, mySales: { saleAmount: team[0]?.saleAmount }, activeCustomerCount: 96 };
}

const SELLER_SHARE = 0.4;

function sellerReply({ request }: Asked) {
  const { regionTarget: _region, myTarget, ...reply } = salesBase(request, datesOf(request));
  const ofSeller = (amount: number) => Math.round(amount * SELLER_SHARE);
  const { current, previous } = reply.kpi;
  return {
    ...reply,
    kpi: {
      ...reply.kpi,
      current: { ...current, saleAmount: ofSeller(current.saleAmount) },
      previous: { ...previous, saleAmount: ofSeller(previous.saleAmount) },
    },
    series: reply.series.map((point) => ({ ...point, saleAmount: ofSeller(point.saleAmount) })),
    saleTypeMix: reply.saleTypeMix.map((row) => ({ ...row, saleAmount: ofSeller(row.saleAmount) })),
    target: myTarget,
    brandMix: BRANDS.map(({ tag, title }, place) => ({
      key: tag,
      label: title,
      saleAmount: (820 - 170 * place) * 1_000_000,
      sharePercent: 42.5 - 9 * place,
    })),
  };
}

const withShares = (buckets: readonly DashboardBucket[]) => {
  const total = buckets.reduce((sum, { count }) => sum + (count ?? 0), 0);
  return buckets.map((bucket) => ({ ...bucket, sharePercent: ((bucket.count ?? 0) / total) * 100 }));
};

/** The figures of some warehouses; each has half of the work. */
function warehouseReply({ request }: Asked, ownWarehouses?: readonly string[]) {
  const reply = warehouseManagerReply(request, datesOf(request));
  const own = ownWarehouses ?? reply.warehouses.map(({ key }) => key);
  const shown = own.filter((id) => request.warehouseIds?.includes(id) ?? true);
  const part = (figure: number) => Math.round((figure * shown.length) / reply.warehouses.length);
  const isShown = ({ warehouseId }: { warehouseId: string }) => shown.includes(warehouseId);
  return {
    ...reply,
    warehouses: reply.warehouses.filter(({ key }) => own.includes(key)),
    awaitingCollectionCount: part(reply.awaitingCollectionCount),
    collectedInRange: part(reply.collectedInRange),
    sentInRange: part(reply.sentInRange),
    dispatchedInRange: part(reply.dispatchedInRange),
    receiptsInRange: part(reply.receiptsInRange),
    priorityOrders: reply.priorityOrders.filter(isShown),
    lowStock: reply.lowStock.filter(isShown),
    today: { ...reply.today, remainingTasks: withShares(reply.today.remainingTasks) },
  };
}

/** The same with the user among the staff. */
function ownWarehouseReply(asked: Asked, ownWarehouses?: readonly string[]) {
  const { userId, firstName, lastName } = asked.account;
  const reply = warehouseReply(asked, ownWarehouses);
  const [first, ...others] = reply.staff;
  return {
    ...reply,
    isSupervisor: false,
    staff: [{ ...first, userId, name: `${firstName} ${lastName}` }, ...others],
  };
}

export const REPLIES: Readonly<Record<HomeDashboardKind, (asked: Asked) => object>> = {
  1: ({ request }) => executiveReply(request, datesOf(request)),
  2: ({ request }) => saleManagerReply(request, datesOf(request)),
  3: supervisorReply,
  4: sellerReply,
  5: ({ request }) => accountantReply(request, datesOf(request)),
  6: (asked) => ownWarehouseReply(asked),
  7: (asked) => warehouseReply(asked),
  8: (asked) => warehouseReply(asked),
  9: (asked) => ({ ...ownWarehouseReply(asked, ['w1']), isLocked: true }),
};
