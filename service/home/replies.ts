import { toPersianDigits } from '../../src/core/digits';
import { MONTH_NAMES, monthOf, moveMonth } from '../../src/design/calendar/month';
import {
  formatJalaliDate,
  jalaliInputOf,
  parseServerDate,
  toServerDate,
} from '../../src/design/format/dates';
import { addDays, dateOfJalali, jalaliMonthLength } from '../../src/design/format/jalali';
import { DEPOSITED_TO_BANK_STATE, RECEIVED_STATE } from '../../src/features/accounting/cheques/rules';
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
import { type Account, type Business, personNameOf } from '../accounts';
import type { Books } from '../books';
import { isSold } from '../books/accounts';
import { saleGroupOf, salespersonOf } from '../books/customers';
import { amountOf, receiptFiguresOf, receiptsOf, topDebtorsOf } from './money';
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
  sharesBy,
} from './sales';
import { type WarehouseWork, warehouseReply } from './warehouse';

const DAY_MS = 86_400_000;

type Asked = {
  request: HomeDashboardRequest;
  account: Account;
  business: Business;
  books: Books;
  cheques: Cheques;
  warehouseWork: WarehouseWork;
};

/** The story of the fixtures, told as of today. */
function datesOf({ fromDate, toDate }: Period): StoryDates {
  const today = new Date();
  const [from, to] = [parseServerDate(fromDate) ?? today, parseServerDate(toDate) ?? today];
  const length = Math.round((to.getTime() - from.getTime()) / DAY_MS) + 1;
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

const changeOf = (now: number, before: number) =>
  before ? Math.round(((now - before) * 1000) / before) / 10 : 0;
const TOP = 5;

/** The sales of the books in the frame of the story, which adds the targets and commissions. */
function salesReply<Reply extends ReturnType<typeof salesBase>>(
  { request, books, business }: Asked,
  story: Reply,
  all: readonly Sale[],
) {
  const length = Date.parse(request.toDate) - Date.parse(request.fromDate) + DAY_MS;
  const before = (day: string) => new Date(Date.parse(day) - length).toISOString().slice(0, 10);
  const own = all.filter(({ day }) => isIn(request, day));
  const earlier = { fromDate: before(request.fromDate), toDate: before(request.toDate) };
  const current = figuresOfSales(own);
  const previous = figuresOfSales(all.filter(({ day }) => isIn(earlier, day)));
  const collected = receiptsOf(books, business).filter(({ day }) => isIn(request, day));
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
    target: progressOf(story.target, all),
    regionTarget: progressOf(story.regionTarget, all),
    receivable: {
      ...receivableOf(books, business),
      collectedAmount: amountOf(collected),
      collectedCount: collected.length,
    },
  };
}

function executive(asked: Asked) {
  const { request, books, business } = asked;
  const all = salesOf(books, business);
  const story = executiveReply(request, datesOf(request));
  const own = all.filter(({ day }) => isIn(request, day));
  const bought = books.orders.ofBuyer(business).filter(isSold).map(saleOf);
  const purchases = bought.filter(({ day }) => isIn(request, day));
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
  const { request, books, business } = asked;
  const story = saleManagerReply(request, datesOf(request));
  const all = salesOf(books, business);
  const own = all.filter(({ day }) => isIn(request, day));
  const sellerOf = ({ order }: Sale) => {
    const name = order.customer ? salespersonOf(order.customer) : 'بدون فروشنده';
    return [name, name] as const;
  };
  const groupOf = ({ order }: Sale) => {
    const name = order.customer ? saleGroupOf(order.customer) : 'بدون گروه';
    return [name, name] as const;
  };
  return {
    ...salesReply(asked, story, all),
    sellers: sharesBy(own, sellerOf).map(({ key, label, ...figures }) => ({
      ...figures,
      ownerUserInfoId: key,
      name: label,
      commission: story.sellers.find(({ name }) => name === label)?.commission ?? 0,
      collected: figures.saleAmount - figures.creditAmount,
    })),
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
  const { sellers, regions: _regions, ...reply } = managerReply(asked);
  const own = sellers.find(({ name }) => name === personNameOf(asked.account));
  return {
    ...reply,
    team: sellers.map((member) => ({ ...member, isSupervisor: member === own })),
    mySales: { saleAmount: own?.saleAmount ?? 0 },
    activeCustomerCount: reply.kpi.current.customerCount,
  };
}

function sellerReply(asked: Asked) {
  const { request, books, business, account } = asked;
  const all = salesOf(books, business, personNameOf(account));
  const story = salesBase(request, datesOf(request));
  const { regionTarget: _region, ...reply } = salesReply(asked, story, all);
  return {
    ...reply,
    target: progressOf(story.myTarget, all),
    brandMix: brandSharesOf(all.filter(({ day }) => isIn(request, day))),
  };
}

const OPEN_CHEQUE_STATES = [RECEIVED_STATE, DEPOSITED_TO_BANK_STATE];

function accountant({ request, books, business, cheques }: Asked) {
  const story = accountantReply(request, datesOf(request));
  const receipts = receiptsOf(books, business);
  const open = cheques
    .of(business)
    .filter(({ isReceipt, cheque }) => isReceipt && OPEN_CHEQUE_STATES.includes(cheque.chequeState ?? ''))
    .map(({ cheque }) => cheque)
    .sort((a, b) => (a.chequeDate ?? '').localeCompare(b.chequeDate ?? ''));
  const chequeAmount = (some: typeof open) => sum(some, (cheque) => Number(cheque.chequeAmount ?? 0));
  const today = toServerDate(new Date());
  const dueToday = open.filter(({ chequeDate }) => chequeDate?.startsWith(today));
  const days = salesBase(request, datesOf(request)).series;
  return {
    ...story,
    ...receiptFiguresOf(receipts, request),
    ...topDebtorsOf(books, business),
    series: story.series.map((point, place) => ({
      ...point,
      values: {
        ...point.values,
        receipt: amountOf(receipts.filter(({ day }) => day === days[place]?.fromDate)),
      },
    })),
    receivable: receivableOf(books, business),
    chequesInProgressCount: open.length,
    chequesInProgressAmount: chequeAmount(open),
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
  return {
    ...warehouseReply({ ...asked.warehouseWork, own: new Set([first]) }, datesOf(asked.request)),
    isSupervisor: false,
    isLocked: true,
  };
}
const warehouses = ({ warehouseWork, request }: Asked) => warehouseReply(warehouseWork, datesOf(request));

export const REPLIES: Readonly<Record<HomeDashboardKind, (asked: Asked) => object>> = {
  1: executive,
  2: managerReply,
  3: supervisorReply,
  4: sellerReply,
  5: accountant,
  6: (asked) => ({ ...warehouses(asked), isSupervisor: false }),
  7: warehouses,
  8: warehouses,
  9: ownWarehouseReply,
};
