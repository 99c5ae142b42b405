/** What salespeople earn: a part of what their customers have paid, plan by plan. */
import { type JalaliMonth, monthOf } from '../../src/design/calendar/month';
import { jalaliInputOf } from '../../src/design/format/dates';
import { dateOfJalali, jalaliMonthLength } from '../../src/design/format/jalali';
import { formatMoney } from '../../src/design/format/money';
import { APPROVED_RESULT, type CommissionLineReply, LINE_KIND } from '../../src/features/commission/records';
import type { CommissionSummary } from '../../src/features/home/dashboards/records';
import { ADJUSTMENT } from '../../src/fixtures/commission';
import { sum } from '../../src/fixtures/values';
import { type Business, personNameOf } from '../accounts';
import { createBooks } from '../books';
import { earningsOf, isSold, soldOn } from '../books/accounts';
import { type Customer, salespersonOf } from '../books/customers';
import { partOf } from '../books/figures';
import type { ServiceContext } from '../context';

/** Each customer has one plan after the other; a third of them closes with every month. */
const PLAN_MONTHS = 3;
const SCHEME = { commissionPlanTitle: 'پلکانی فروشندگان', commissionPlanVersion: 2 } as const;
const TARGET = 80_000_000;
/** Of what was collected: below the target, and from it on. */
const RATES = { below: 0.02, reached: 0.03, supervisor: 0.005 } as const;
const POOL_RATE = 0.005;
/** What the sales manager takes off the largest result of a month, in percent. */
const ADJUSTED = 10;

/** Months counted from the beginning of the calendar. */
export const numberOf = ({ year, month }: JalaliMonth) => year * 12 + month - 1;
export const thisMonth = () => numberOf(monthOf(new Date()));
const monthAt = (number: number): JalaliMonth => ({
  year: Math.floor(number / 12),
  month: (number % 12) + 1,
});
export const firstDayOf = (number: number) => dateOfJalali({ ...monthAt(number), day: 1 });
export function lastDayOf(number: number) {
  const { year, month } = monthAt(number);
  return dateOfJalali({ year, month, day: jalaliMonthLength(year, month) });
}
const firstMonthOf = (lastMonth: number) => lastMonth - PLAN_MONTHS + 1;
const closesWith = ({ detailCode }: Customer, month: number) => (month + detailCode) % PLAN_MONTHS === 0;

export type Result = CommissionLineReply & Record<'commission' | 'adjustmentTotal' | 'payable', number>;
export const totalOf = (results: readonly Result[], field: 'commission' | 'adjustmentTotal' | 'payable') =>
  sum(results, (result) => result[field]);
/** What lines amount to. Sales count for the one who made them, not for the supervisor as well. */
export function tradeIn(lines: readonly CommissionLineReply[]) {
  const own = lines.filter(({ kind }) => kind === LINE_KIND.salesperson);
  return {
    netSales: sum(own, ({ variables }) => variables?.NetSales ?? 0),
    collected: sum(own, ({ variables }) => variables?.Collected ?? 0),
  };
}

type Trade = { netSales: number; collected: number };

/** What a plan that closes with a month has come to. */
function planLineOf(
  customer: Customer,
  lastMonth: number,
  { netSales, collected }: Trade,
  isSupervised: boolean,
): CommissionLineReply {
  const isReached = netSales >= TARGET;
  const rate = isSupervised ? RATES.supervisor : isReached ? RATES.reached : RATES.below;
  const commission = Math.round(collected * rate);
  const hasNextTier = !isSupervised && !isReached;
  return {
    ...SCHEME,
    customerPurchasePlanId: `plan-${customer.shopNetworkId}-${lastMonth}`,
    customerName: customer.shopName,
    planName: 'برنامه خرید سه‌ماهه',
    fromDateStr: jalaliInputOf(firstDayOf(firstMonthOf(lastMonth))),
    toDateStr: jalaliInputOf(lastDayOf(lastMonth)),
    kind: isSupervised ? LINE_KIND.supervisor : LINE_KIND.salesperson,
    kindTitle: isSupervised ? 'سرپرست فروش' : 'فروشنده',
    variables: {
      NetSales: netSales,
      Collected: collected,
      Achievement: netSales / TARGET,
      CommissionRate: rate,
    },
    steps: [
      {
        expression: 'Collected * CommissionRate',
        expressionFa: 'وصول‌شده × نرخ پورسانت',
        result: commission,
      },
    ],
    commission,
    error: null,
    nextTierAchievementStr: hasNextTier ? '۱۰۰٪' : null,
    amountToNextTierStr: hasNextTier ? formatMoney(TARGET - netSales) : null,
  };
}

/** A closed plan. Of the latest the sales manager has approved every second one, and adjusted the first. */
function resultOf(line: CommissionLineReply, place: number, month: number): Result {
  const commission = line.commission ?? 0;
  const adjustments = place === 0 ? [{ ...ADJUSTMENT, amount: -partOf(commission, ADJUSTED) }] : [];
  const adjustmentTotal = sum(adjustments, ({ amount }) => amount);
  const isApproved = month < thisMonth() - 1 || place % 2 === 0;
  return {
    ...line,
    nextTierAchievementStr: null,
    amountToNextTierStr: null,
    commissionResultId: `result-of-${line.customerPurchasePlanId}-${line.kind}`,
    resultState: isApproved ? APPROVED_RESULT : 1,
    resultStateTitle: isApproved ? 'تأییدشده' : 'در انتظار تأیید',
    adjustments,
    commission,
    adjustmentTotal,
    payable: commission + adjustmentTotal,
  };
}

export function createCommissions({ use, state }: ServiceContext) {
  const { orders } = use(createBooks);

  /** What was sold to some customers in these months, without tax, and what they have paid of it. */
  function tradeOf(customers: readonly Customer[], firstMonth: number, lastMonth: number): Trade {
    const [start, end] = [firstDayOf(firstMonth), firstDayOf(lastMonth + 1)];
    const sold = customers
      .flatMap(orders.ofCustomer)
      .filter((order) => isSold(order) && soldOn(order) >= start && soldOn(order) < end)
      .map(earningsOf);
    return { netSales: sum(sold, ({ net }) => net), collected: sum(sold, ({ collected }) => collected) };
  }

  const isTrainee = ({ shopId }: Business, salesperson: string) =>
    state.accounts.some(
      (person) =>
        personNameOf(person) === salesperson &&
        person.businesses.some((own) => own.shopId === shopId && own.isTrainee),
    );

  /** Trainees earn nothing: a part of their sales goes to those who guide them. */
  function linesOf(
    business: Business,
    salesperson: string,
    lastMonthOf: (customer: Customer) => number | null,
  ) {
    const customers = orders.customersOf(business);
    if (isTrainee(business, salesperson) || !customers.some((one) => salespersonOf(one) === salesperson)) {
      return [];
    }
    return customers
      .flatMap((customer) => {
        const isSupervised = salespersonOf(customer) !== salesperson;
        const lastMonth = lastMonthOf(customer);
        if (lastMonth === null || (isSupervised && !isTrainee(business, salespersonOf(customer)))) return [];
        const trade = tradeOf([customer], firstMonthOf(lastMonth), lastMonth);
        return trade.netSales ? planLineOf(customer, lastMonth, trade, isSupervised) : [];
      })
      .sort((a, b) => (b.commission ?? 0) - (a.commission ?? 0));
  }

  const made = {
    /** The open plans up to now. */
    openOf: (business: Business, salesperson: string) =>
      linesOf(business, salesperson, (customer) => {
        let month = thisMonth();
        while (!closesWith(customer, month)) month += 1;
        return month;
      }),

    /** The plans that closed with a month. */
    resultsOf(business: Business, salesperson: string, month: number): Result[] {
      if (month >= thisMonth()) return [];
      const lines = linesOf(business, salesperson, (customer) =>
        closesWith(customer, month) ? month : null,
      );
      return lines.map((line, place) => resultOf(line, place, month));
    },
    lastResultsOf: (business: Business, salesperson: string) =>
      made.resultsOf(business, salesperson, thisMonth() - 1),

    /** The part that somebody has in the pool of this month. */
    poolOf(business: Business, salesperson: string) {
      const month = thisMonth();
      const customers = orders.customersOf(business);
      const own = tradeOf(
        customers.filter((customer) => salespersonOf(customer) === salesperson),
        month,
        month,
      );
      const { collected } = tradeOf(customers, month, month);
      const share = collected ? own.collected / collected : 0;
      const pool = Math.round(collected * POOL_RATE);
      return {
        ...own,
        pool,
        sharePercent: Math.round(share * 1000) / 10,
        commission: Math.round(pool * share),
      };
    },

    /** The same in short, for one or several salespeople: the latest plans to close, and what is open now. */
    summaryOf(business: Business, salespeople: readonly string[]): CommissionSummary {
      const results = salespeople.flatMap((name) => made.lastResultsOf(business, name));
      const open = salespeople.flatMap((name) => made.openOf(business, name));
      const isApproved = ({ resultState }: Result) => resultState === APPROVED_RESULT;
      return {
        approvedAmount: totalOf(results.filter(isApproved), 'payable'),
        pendingAmount: totalOf(
          results.filter((result) => !isApproved(result)),
          'payable',
        ),
        ...tradeIn(results),
        planCount: results.length,
        forecastAmount: sum(open, ({ commission }) => commission ?? 0),
        forecastPeriodStr: 'برنامه‌های باز',
      };
    },
  };
  return made;
}

export type Commissions = ReturnType<typeof createCommissions>;
