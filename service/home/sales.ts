/** What the dashboards say of sales: the same invoices as in the orders and on the cards of the customers. */
import { monthOf, weeksOf } from '../../src/design/calendar/month';
import { toServerDate } from '../../src/design/format/dates';
import { addDays, dateOfJalali, jalaliMonthLength, jalaliOf } from '../../src/design/format/jalali';
import type {
  DashboardBucket,
  ReceivableSummary,
  SaleShareRow,
  SalesFigures,
  TargetProgress,
} from '../../src/features/home/dashboards/records';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { Period } from '../../src/fixtures/home';
import { sum } from '../../src/fixtures/values';
import type { Business } from '../accounts';
import type { Books } from '../books';
import { earningsOf, isSold, soldOn } from '../books/accounts';
import { salespersonOf } from '../books/customers';
import { figuresOf } from '../books/figures';
import { type Order, sellerStateOf } from '../books/order';
import { standingOf } from '../books/payments';
import { listLabelOf } from '../orders/rows';
import { claimsOfSeller } from '../reports/receivables';

/**
 * One order in the figures that the dashboards add up. `saleOf` also makes these of drafts and
 * purchases, so having one does not prove that the order was sold.
 */
export type Sale = {
  order: Order;
  /**
   * A server date without a time, ready to be compared as text.
   */
  day: string;
  /** Without tax. */
  net: number;
  profit: number;
  qty: number;
  /**
   * The part left on credit; anything but zero moves the whole sale to the credit side in
   * `byPayment`.
   */
  deferred: number;
  /** The part of the net amount that was paid. */
  collected: number;
};

export const saleOf = (order: Order): Sale => {
  // Cost and tax are taken out here so that they do not spread into the sale. Cost survives only
  // in the profit: a net of 500 with a cost of 380 gives 120.
  const { cost, vat: _vat, ...earnings } = earningsOf(order);
  return {
    ...earnings,
    order,
    day: toServerDate(soldOn(order)),
    profit: earnings.net - cost,
    deferred: standingOf(order).deferred,
  };
};

/**
 * Both ends belong to the period. Dates compare as text, so a time has to be cut off first:
 * `2026-10-01` sorts before `2026-10-01T00:00:00`, and the first day would be lost.
 */
export const isIn = ({ fromDate, toDate }: Period, day: string) =>
  day >= fromDate.slice(0, 10) && day <= toDate.slice(0, 10);

/**
 * Without a salesperson, walk-in sales are included; with one, an order needs a customer who is
 * assigned to that name.
 */
export const salesOf = ({ orders }: Books, business: Business, salesperson?: string) =>
  orders
    .ofSeller(business)
    .filter(
      (order) =>
        isSold(order) && (!salesperson || (order.customer && salespersonOf(order.customer) === salesperson)),
    )
    .map(saleOf);

/**
 * A percentage to one decimal, 1 of 3 being 33.3. An empty whole gives 0 and not NaN.
 */
export const shareOf = (part: number, whole: number) => (whole ? Math.round((part * 1000) / whole) / 10 : 0);
const netOf = (sales: readonly Sale[]) => sum(sales, ({ net }) => net);
/**
 * Walk-in customers are told apart by contact name alone, as payers are among the receipts.
 */
const customerOf = ({ order }: Sale) => order.customer?.shopNetworkId ?? order.contact.fullName;

export function figuresOfSales(sales: readonly Sale[]) {
  const saleAmount = netOf(sales);
  const profitAmount = sum(sales, ({ profit }) => profit);
  // With no sales the average is divided by 1, so it does not become NaN. `satisfies` checks the
  // shape but keeps the two extra fields in the type for callers.
  return {
    saleAmount,
    returnAmount: 0,
    profitAmount,
    profitPercent: shareOf(profitAmount, saleAmount),
    saleQty: sum(sales, ({ qty }) => qty),
    invoiceCount: sales.length,
    customerCount: new Set(sales.map(customerOf)).size,
    avgInvoiceAmount: Math.round(saleAmount / Math.max(1, sales.length)),
    creditAmount: sum(sales, ({ deferred }) => deferred),
    collected: sum(sales, ({ collected }) => collected),
  } satisfies SalesFigures & { profitAmount: number; collected: number };
}

/** The sales by something that they have in common, the largest first. */
export function sharesBy(
  sales: readonly Sale[],
  of: (sale: Sale) => readonly [key: string, label: string],
): (SaleShareRow & ReturnType<typeof figuresOfSales> & { key: string })[] {
  // Groups keep the order in which their keys first appear, which also settles ties, because the
  // sort is stable.
  const groups = new Map<string, { label: string; sales: Sale[] }>();
  for (const sale of sales) {
    const [key, label] = of(sale);
    // The label of a group is that of its first sale; later sales with the same key do not change
    // it.
    const group = groups.get(key) ?? { label, sales: [] };
    group.sales.push(sale);
    groups.set(key, group);
  }
  const total = netOf(sales);
  // Ranks are given after sorting, and shares are of the total over all groups: 600, 300 and 100
  // become 60, 30 and 10 percent. Callers that keep the first few rows thus still show shares of
  // the whole.
  return [...groups]
    .map(([key, { label, sales: own }]) => ({ key, label, ...figuresOfSales(own) }))
    .sort((a, b) => b.saleAmount - a.saleAmount)
    .map((row, index) => ({ ...row, rank: index + 1, sharePercent: shareOf(row.saleAmount, total) }));
}

export const byCustomer = (sale: Sale) => [customerOf(sale), sale.order.contact.fullName] as const;
export const byProvince = ({ order }: Sale) => {
  const province = order.customer?.province ?? 'نامشخص';
  return [province, province] as const;
};
/**
 * A sale is not split: of 1000 with 200 deferred, the full 1000 counts as credit.
 */
export const byPayment = ({ deferred }: Sale) =>
  deferred ? (['credit', 'اعتباری'] as const) : (['cash', 'نقدی'] as const);

/** By brand, each line for itself. */
export function brandSharesOf(sales: readonly Sale[]): SaleShareRow[] {
  const amounts = new Map<string, number>();
  for (const { order } of sales) {
    // One order can hold several brands, so the lines are added up instead of the orders. Lines
    // without a producer go under services.
    for (const { item, netAmount } of figuresOf(order, 'given').lines) {
      const brand = item.producer ?? 'خدمات';
      amounts.set(brand, (amounts.get(brand) ?? 0) + netAmount);
    }
  }
  // Shares are of the sum of these lines, so they fit together even where it differs from the
  // orders' net amounts.
  const total = sum([...amounts.values()], (amount) => amount);
  return [...amounts]
    .sort(([, a], [, b]) => b - a)
    .map(([label, saleAmount]) => ({
      key: label,
      label,
      saleAmount,
      sharePercent: shareOf(saleAmount, total),
    }));
}

/** A target asks for a tenth more than was sold in a month before. */
const GROWTH = 1.1;
const MONTHS_BEFORE = 3;
/**
 * Targets are whole multiples of this, and at least one.
 */
const ROUND = 10_000_000;
/**
 * The part of a target that counts as its minimum.
 */
const LEAST_SHARE = 0.75;

/** The working days of this month, and how many of them are still to come. */
function workingDays(today: Date) {
  // The weeks may have empty places, which are dropped together with the holidays.
  const days = weeksOf(monthOf(today))
    .flat()
    .flatMap((day) => (day && !day.isHoliday ? day.date : []));
  // A day is still to come when its date lies after the present moment.
  return { workingDaysLeft: days.filter((day) => day > today).length, workingDaysTotal: days.length };
}

/** A target of this month against what was sold in it up to now. */
export function progressOf(
  plan: Pick<TargetProgress, 'planName' | 'fromDateStr' | 'toDateStr' | 'scopeTitle'>,
  sales: readonly Sale[],
) {
  const today = new Date();
  const month = monthOf(today);
  const firstDay = dateOfJalali({ ...month, day: 1 });
  const start = toServerDate(firstDay);
  // Three months are taken as 90 days before the first of this Jalali month, so `sales` must reach
  // back that far or the target comes out too low.
  const earlier = toServerDate(addDays(firstDay, -MONTHS_BEFORE * 30));
  const before = netOf(sales.filter(({ day }) => day >= earlier && day < start)) / MONTHS_BEFORE;
  // With 240,000,000 sold in those 90 days, a month is 80,000,000, a tenth more is 88,000,000, and
  // rounding gives a target of 90,000,000 with a minimum of 67,500,000. With no earlier sales the
  // target is 10,000,000, so the divisions by it hold.
  const targetAmount = Math.max(1, Math.round((before * GROWTH) / ROUND)) * ROUND;
  const minAmount = targetAmount * LEAST_SHARE;
  const achieved = netOf(sales.filter(({ day }) => day >= start));
  // The part of the month gone by, today included, so it is never 0. On day 10 of 30, an achieved
  // 30,000,000 is projected to 90,000,000.
  const passed = (jalaliOf(today)?.day ?? 1) / jalaliMonthLength(month.year, month.month);
  const projected = Math.round(achieved / passed);
  // Zero once the minimum is reached, which also turns `requiredDailyForMin` into null. In the
  // example 37,500,000 remain, or 2,500,000 a day over 15 working days. With no working day left,
  // the full rest is asked for in one.
  const minRemaining = Math.max(0, minAmount - achieved);
  const working = workingDays(today);
  return {
    ...plan,
    ...working,
    targetAmount,
    achievedAmount: achieved,
    remainingAmount: Math.max(0, targetAmount - achieved),
    achievementPercent: shareOf(achieved, targetAmount),
    projectedAmount: projected,
    minAmount,
    minPercentOfTarget: LEAST_SHARE * 100,
    minReached: !minRemaining,
    minRemainingAmount: minRemaining,
    projectedMinReached: projected >= minAmount,
    requiredDailyForMin: minRemaining ? Math.ceil(minRemaining / Math.max(1, working.workingDaysLeft)) : null,
  } satisfies TargetProgress;
}

/**
 * The stages appear in the reply in this order.
 */
const PIPELINE = [
  ['draft', ORDER_STATE.draft],
  ['proforma', ORDER_STATE.proforma],
  ['collecting', ORDER_STATE.collectingByCounterparty],
  ['invoice', ORDER_STATE.invoice],
  ['canceled', ORDER_STATE.canceled],
] as const;
const HOURS_OF_DAY = 24;
const DAY_MS = HOURS_OF_DAY * 60 * 60 * 1000;
/**
 * The days an open order may wait before it counts as late.
 */
const MOST_DAYS = 2;

/** The orders of a period by state, and how long the open ones have been waiting. */
export function pipelineOf({ orders }: Books, business: Business, period: Period) {
  const own = orders.ofSeller(business);
  const stages = PIPELINE.map(([key, state]) => {
    const staged = own.filter((order) => sellerStateOf(order) === state);
    const isOpen = state !== ORDER_STATE.invoice && state !== ORDER_STATE.canceled;
    // Open orders count however old they are, since they are still waiting. Invoiced and canceled
    // ones would pile up without end, so they are held to the period.
    const counted = isOpen ? staged : staged.filter((order) => isIn(period, toServerDate(soldOn(order))));
    return { key, title: listLabelOf(state), isOpen, counted, amount: netOf(counted.map(saleOf)) };
  });
  return {
    orderPipeline: stages.map(
      ({ key, title, counted, amount }): DashboardBucket => ({
        key,
        title,
        count: counted.length,
        amount,
        sharePercent: 0,
      }),
    ),
    queues: stages
      .filter(({ isOpen }) => isOpen)
      .map(({ key, title, counted }) => {
        // Ages are in days with fractions, measured up to now and not to the end of the period.
        const ages = counted.map(({ insertDate }) => (Date.now() - Number(insertDate)) / DAY_MS);
        const late = shareOf(ages.filter((age) => age > MOST_DAYS).length, ages.length);
        // The worst status needs more than a quarter late: 1 of 4 is 25 percent and gives 2, while
        // 2 of 4 gives 3. None late gives 1.
        const status = late > 25 ? 3 : late ? 2 : 1;
        // An empty queue reports 0 for both ages: the divisor is at least 1, and the 0 in
        // `Math.max` keeps it from returning minus infinity.
        return {
          key,
          title,
          openCount: counted.length,
          avgAgeDays: Math.round((sum(ages, (age) => age) * 10) / Math.max(1, ages.length)) / 10,
          maxAgeDays: Math.round(Math.max(0, ...ages)),
          overSlaPercent: late,
          slaDays: MOST_DAYS,
          status,
          statusTitle: { 1: 'مطلوب', 2: 'نیاز به توجه', 3: 'بحرانی' }[status],
        };
      }),
  };
}

/** What customers owe, as the follow-up of receivables lists it. */
export function receivableOf({ orders }: Books, business: Business): ReceivableSummary {
  const claims = claimsOfSeller(orders, business);
  // Counts debtors and not claims, so someone with three claims is one party.
  const parties = (some: typeof claims) => new Set(some.map(({ debtor }) => debtor.detailCode)).size;
  const amountOf = (some: typeof claims) => sum(some, ({ amount }) => amount);
  // `dueIn` is negative once a claim is late and 0 on its due day; later claims show only in the
  // totals. A debtor with a late claim and one due today counts in both groups.
  const late = claims.filter(({ dueIn }) => dueIn < 0);
  const today = claims.filter(({ dueIn }) => dueIn === 0);
  return {
    totalAmount: amountOf(claims),
    partyCount: parties(claims),
    overdueAmount: amountOf(late),
    overdueCount: parties(late),
    dueTodayAmount: amountOf(today),
    dueTodayCount: parties(today),
  };
}
