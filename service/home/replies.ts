/*
 * Builds the reply of each home dashboard from the books, cheques, ledger and commissions. A
 * fixture reply, the story, gives the shape and whatever is not worked out here; computed figures
 * are spread over it, so the order of the spreads decides which value goes out. `REPLIES` picks
 * the builder by kind. The sales dashboards share `salesReply`, and the supervisor's is cut from
 * the manager's; the accountant's draws on the money figures, and the warehouse ones pass their
 * work on to `warehouseReply`.
 */
import { toPersianDigits } from '../../src/core/text/digits';
import { MONTH_NAMES, monthOf, moveMonth } from '../../src/design/calendar/month';
import {
  formatJalaliDate,
  jalaliInputOf,
  parseServerDate,
  toServerDate,
} from '../../src/design/format/dates';
import { addDays, dateOfJalali, jalaliMonthLength } from '../../src/design/format/jalali';
import {
  DEPOSITED_TO_BANK_STATE,
  GUARANTEE_RECEIPT_KIND,
  RECEIVED_STATE,
} from '../../src/features/accounting/cheques/rules';
import type { TargetProgress } from '../../src/features/home/dashboards/records';
import type { HomeDashboardKind } from '../../src/features/home/kinds';
import type { HomeDashboardRequest } from '../../src/features/home/records';
import {
  accountantReply,
  executiveReply,
  type Period,
  type StoryDates,
  saleManagerReply,
  salesBase,
} from '../../src/fixtures/home';
import { sum } from '../../src/fixtures/values';
import type { Cheques } from '../accounting/cheques';
import type { Ledger } from '../accounting/ledger';
import { type Account, type Business, personNameOf } from '../accounts';
import type { Books } from '../books';
import { isSold } from '../books/accounts';
import { saleGroupOf, salespersonOf } from '../books/customers';
import type { Commissions } from '../commission/plans';
import { amountOf, documentFiguresOf, receiptFiguresOf, receiptsOf, topDebtorsOf } from './money';
import {
  brandSharesOf,
  byCustomer,
  byPayment,
  byProvince,
  figuresOfSales,
  isIn,
  pipelineOf,
  progressOf,
  receivableOf,
  type Sale,
  saleOf,
  salesOf,
  shareOf,
  sharesBy,
} from './sales';
import { type WarehouseWork, warehouseReply } from './warehouse';

const DAY_MS = 86_400_000;

/**
 * What a builder may draw on for one request. The dates in `request` must be present, since the
 * builders parse and slice them without a check.
 */
type Asked = {
  request: HomeDashboardRequest;
  account: Account;
  business: Business;
  books: Books;
  cheques: Cheques;
  ledger: Ledger;
  commissions: Commissions;
  warehouseWork: WarehouseWork;
};

/** The story of the fixtures, told as of today. */
function datesOf({ fromDate, toDate }: Period): StoryDates {
  const today = new Date();
  const [from, to] = [parseServerDate(fromDate) ?? today, parseServerDate(toDate) ?? today];
  // Counts both ends: 1 to 7 October is six days apart, so 7. The previous period then runs from
  // 24 to 30 September, ending the day before this one starts. Rounding takes up a difference that
  // is not a whole number of days.
  const length = Math.round((to.getTime() - from.getTime()) / DAY_MS) + 1;
  const month = monthOf(today);
  const next = moveMonth(month, 1);
  // The plan covers the current Jalali month, whatever period was asked for.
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

/**
 * The change in percent to one decimal: 125 after 120 gives 4.2. With nothing before there is no
 * ratio, and 0 is returned instead of dividing by zero.
 */
const changeOf = (now: number, before: number) =>
  before ? Math.round(((now - before) * 1000) / before) / 10 : 0;
const TOP = 5;

/**
 * Sales to walk-in customers have no salesperson and are gathered under one label, which then
 * appears among the sellers like a name.
 */
const sellerNameOf = ({ order }: Sale) => (order.customer ? salespersonOf(order.customer) : 'بدون فروشنده');

type Targets = Record<'target' | 'regionTarget' | 'myTarget', TargetProgress | null>;
/** The target of all who sell, and the part in it of one who does. */
function teamTargetsOf({ request, account }: Asked, all: readonly Sale[]): Targets {
  const { plan } = datesOf(request);
  // `all` must reach back beyond the request's period, because a target is derived from the months
  // before this one.
  const region = progressOf({ ...plan, scopeTitle: 'برنامهٔ ناحیه' }, all);
  // An account is tied to its sales by the person's name alone, so the name must read the same in
  // the accounts and on the customers.
  const own = all.filter((sale) => sellerNameOf(sale) === personNameOf(account));
  const mine = progressOf({ ...plan, scopeTitle: 'برنامهٔ من' }, own);
  const sharePercent = shareOf(mine.targetAmount, region.targetAmount);
  // The share says how much of the region's target is this person's. Someone without any sales
  // gets no target of their own, where `progressOf` would have returned its smallest one.
  return { target: region, regionTarget: region, myTarget: own.length ? { ...mine, sharePercent } : null };
}

/** The sales of the books in the frame of the story. */
function salesReply<Reply extends ReturnType<typeof salesBase>>(
  asked: Asked,
  story: Reply,
  all: readonly Sale[],
  targets = teamTargetsOf(asked, all),
  salespeople = [...new Set(asked.books.orders.customersOf(asked.business).map(salespersonOf))],
) {
  const { request, books, business, commissions } = asked;
  // In milliseconds, with the last day included.
  const length = Date.parse(request.toDate) - Date.parse(request.fromDate) + DAY_MS;
  // Moves a day back by the length of the period: for the single day of 5 March both ends become 4
  // March. A bare date is parsed as UTC and written as UTC, so the time zone cannot shift it.
  const before = (day: string) => new Date(Date.parse(day) - length).toISOString().slice(0, 10);
  // `all` stays uncut for the previous period, whose sales would be missing if callers passed just
  // those of the request.
  const own = all.filter(({ day }) => isIn(request, day));
  const earlier = { fromDate: before(request.fromDate), toDate: before(request.toDate) };
  const current = figuresOfSales(own);
  const previous = figuresOfSales(all.filter(({ day }) => isIn(earlier, day)));
  const collected = receiptsOf(books, business).filter(({ day }) => isIn(request, day));
  // The story comes first so that the figures replace its own. A point of the series takes the
  // sales whose day equals its `fromDate`, and `collectedCount` counts payers, not receipts: a
  // customer who paid three times is one.
  return {
    ...story,
    kpi: {
      ...story.kpi,
      current,
      previous,
      saleAmountChangePercent: changeOf(current.saleAmount, previous.saleAmount),
      profitAmountChangePercent: changeOf(current.profitAmount, previous.profitAmount),
      saleQtyChangePercent: changeOf(current.saleQty, previous.saleQty),
      invoiceCountChangePercent: changeOf(current.invoiceCount, previous.invoiceCount),
      profitPercentChangePoints: Math.round((current.profitPercent - previous.profitPercent) * 10) / 10,
    },
    series: story.series.map((point) => ({
      ...point,
      ...figuresOfSales(own.filter(({ day }) => day === point.fromDate)),
    })),
    topCustomers: sharesBy(own, byCustomer).slice(0, TOP),
    saleTypeMix: sharesBy(own, byPayment),
    ...targets,
    commission: commissions.summaryOf(business, salespeople),
    receivable: {
      ...receivableOf(books, business),
      collectedAmount: amountOf(collected),
      collectedCount: new Set(collected.map(({ payer }) => payer)).size,
    },
  };
}

function executive(asked: Asked) {
  const { request, books, business } = asked;
  const all = salesOf(books, business);
  const story = executiveReply(request, datesOf(request));
  const own = all.filter(({ day }) => isIn(request, day));
  // Purchases are the orders in which this business is the buyer, measured by the same `saleOf` as
  // its sales.
  const bought = books.orders.ofBuyer(business).filter(isSold).map(saleOf);
  const purchases = bought.filter(({ day }) => isIn(request, day));
  // The points of `saleVsPurchase` are given their day by place from `series`, so both lists must
  // run over the same days in the same order.
  const netOn = (sales: readonly Sale[], place: number) =>
    figuresOfSales(sales.filter(({ day }) => day === story.series[place]?.fromDate)).saleAmount;
  return {
    ...salesReply(asked, story, all),
    provinceMix: sharesBy(own, byProvince),
    purchaseAmount: figuresOfSales(purchases).saleAmount,
    purchaseCount: purchases.length,
    saleVsPurchase: story.saleVsPurchase.map((point, place) => ({
      ...point,
      values: { sale: netOn(own, place), purchase: netOn(purchases, place) },
    })),
    ...pipelineOf(books, business, request),
  };
}

function managerReply(asked: Asked) {
  const { request, books, business, commissions } = asked;
  const story = saleManagerReply(request, datesOf(request));
  const all = salesOf(books, business);
  const own = all.filter(({ day }) => isIn(request, day));
  // The name serves as both key and label, so two salespeople of one name would share a row.
  const sellerOf = (sale: Sale) => [sellerNameOf(sale), sellerNameOf(sale)] as const;
  const groupOf = ({ order }: Sale) => {
    const name = order.customer ? saleGroupOf(order.customer) : 'بدون گروه';
    return [name, name] as const;
  };
  return {
    ...salesReply(asked, story, all),
    sellers: sharesBy(own, sellerOf).map(({ key, label, ...figures }) => {
      // Commission is looked up by the label, which must therefore stay the salesperson's name.
      // Approved and pending amounts are added, a missing one as 0.
      const { approvedAmount, pendingAmount } = commissions.summaryOf(business, [label]);
      return {
        ...figures,
        ownerUserInfoId: key,
        name: label,
        commission: (approvedAmount ?? 0) + (pendingAmount ?? 0),
      };
    }),
    regions: sharesBy(own, groupOf).map(({ key, label, saleAmount, sharePercent }) => ({
      saleGroupId: key,
      name: label,
      saleAmount,
      sharePercent,
      targetAmount: null,
      achievementPercent: null,
    })),
  };
}

function supervisorReply(asked: Asked) {
  // `sellers` and `regions` are taken out so that the manager's lists do not go out with this
  // reply; the sellers return as `team`.
  const { sellers, regions: _regions, ...reply } = managerReply(asked);
  const own = sellers.find(({ name }) => name === personNameOf(asked.account));
  // The supervisor is marked by comparing the row objects themselves. Without sales of their own
  // in the period there is no such row: nobody is marked and `mySales` is 0.
  return {
    ...reply,
    team: sellers.map((member) => ({ ...member, isSupervisor: member === own })),
    mySales: { saleAmount: own?.saleAmount ?? 0 },
    activeCustomerCount: reply.kpi.current.customerCount,
  };
}

function sellerReply(asked: Asked) {
  const { request, books, business, account } = asked;
  const name = personNameOf(account);
  // Narrowed by name before anything is computed, so the figures, series and target are the
  // seller's own, and walk-in sales are left out.
  const all = salesOf(books, business, name);
  const dates = datesOf(request);
  const targets = { target: progressOf(dates.plan, all), regionTarget: null, myTarget: null };
  // Passing the targets and the name replaces the defaults, which would give the team's targets
  // and the commission of all the salespeople.
  const reply = salesReply(asked, salesBase(request, dates), all, targets, [name]);
  // Receipts are assigned through the customer's salesperson, so those of walk-in customers belong
  // to nobody here.
  const receipts = receiptsOf(books, business).filter(
    ({ day, customer }) => isIn(request, day) && customer && salespersonOf(customer) === name,
  );
  return {
    ...reply,
    // Of the period, as the seller is told; trainees have no plans.
    commission: { ...reply.commission, collected: amountOf(receipts) },
    brandMix: brandSharesOf(all.filter(({ day }) => isIn(request, day))),
  };
}

/**
 * A cheque in one of these states still counts as in progress.
 */
const OPEN_CHEQUE_STATES = [RECEIVED_STATE, DEPOSITED_TO_BANK_STATE];

function accountant({ request, books, business, cheques, ledger }: Asked) {
  const story = accountantReply(request, datesOf(request));
  const receipts = receiptsOf(books, business);
  const { payments, figures } = documentFiguresOf(ledger.documentsOf(business), request);
  // Cheques taken as a guarantee are not expected money and stay out of each figure below.
  const received = cheques
    .of(business)
    .filter(({ isReceipt, cheque }) => isReceipt && cheque.receiptKind !== GUARANTEE_RECEIPT_KIND);
  // The outcome is read from the sale's payment, so a cheque without a sale cannot count as
  // returned.
  const returned = received.flatMap(({ sale, cheque }) =>
    sale?.payment.chequeOutcome === 'returned' ? cheque : [],
  );
  // Sorted by due date as text, cheques without a date first. The mapping has made a new array, so
  // sorting leaves the order of the cheques' own list alone.
  const open = received
    .map(({ cheque }) => cheque)
    .filter(({ chequeState }) => OPEN_CHEQUE_STATES.includes(chequeState ?? ''))
    .sort((a, b) => (a.chequeDate ?? '').localeCompare(b.chequeDate ?? ''));
  const chequeAmount = (some: typeof open) => sum(some, (cheque) => Number(cheque.chequeAmount ?? 0));
  const today = toServerDate(new Date());
  // The date may carry a time, so its beginning is compared. The later `>= today` copes with that
  // too: `2026-10-01T00:00:00` sorts after `2026-10-01`. Cheques without a date count as in
  // progress but are neither due today nor upcoming.
  const dueToday = open.filter(({ chequeDate }) => chequeDate?.startsWith(today));
  // The days for the chart are taken from the sales series by place, so both series must cover the
  // same days in the same order.
  const days = salesBase(request, datesOf(request)).series;
  // Later spreads win over the story. `open` is sorted already, so the first five from today on
  // are the next to fall due.
  return {
    ...story,
    ...figures,
    ...receiptFiguresOf(receipts, request),
    ...topDebtorsOf(books, business),
    series: story.series.map((point, place) => ({
      ...point,
      values: {
        receipt: amountOf(receipts.filter(({ day }) => day === days[place]?.fromDate)),
        payment: amountOf(payments.filter(({ day }) => day === days[place]?.fromDate)),
      },
    })),
    receivable: receivableOf(books, business),
    chequesInProgressCount: open.length,
    chequesInProgressAmount: chequeAmount(open),
    returnedChequeCount: returned.length,
    returnedChequeAmount: chequeAmount(returned),
    chequesDueTodayCount: dueToday.length,
    chequesDueTodayAmount: chequeAmount(dueToday),
    upcomingCheques: open
      .filter(({ chequeDate }) => (chequeDate ?? '') >= today)
      .slice(0, TOP)
      .map(({ chequeId, chequeSerial, detailName, chequeAmount: amount, chequeDate, chequeStateDesc }) => ({
        chequeId,
        chequeSerial,
        counterparty: detailName,
        amount,
        dueDateStr: formatJalaliDate(chequeDate ?? today),
        stateTitle: chequeStateDesc,
      })),
  };
}

/** One who works in a single warehouse has no choice. */
function ownWarehouseReply(asked: Asked) {
  const [first = ''] = asked.warehouseWork.own;
  // The set is narrowed in a copy of the work. The two flags come after the spread, so they hold
  // whatever `warehouseReply` says.
  return {
    ...warehouseReply({ ...asked.warehouseWork, own: new Set([first]) }, datesOf(asked.request)),
    isSupervisor: false,
    isLocked: true,
  };
}
const warehouses = ({ warehouseWork, request }: Asked) => warehouseReply(warehouseWork, datesOf(request));

/**
 * Keyed by the values of `HomeDashboardKind`; the type requires an entry for each, so a new kind
 * does not compile until it has a builder.
 */
export const REPLIES: Readonly<Record<HomeDashboardKind, (asked: Asked) => object>> = {
  1: executive,
  2: managerReply,
  3: supervisorReply,
  4: sellerReply,
  5: accountant,
  // This kind is told that it is no supervisor even if the membership says otherwise; the next two
  // pass on what `warehouseReply` returns.
  6: (asked) => ({ ...warehouses(asked), isSupervisor: false }),
  7: warehouses,
  8: warehouses,
  9: ownWarehouseReply,
};
