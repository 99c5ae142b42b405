/** The figures that the assistant greets with. Some take long, and come in a second request. */

import { toPersianDigits } from '../../src/core/text/digits';
import { formatJalaliDate, toServerDate } from '../../src/design/format/dates';
import { addDays, addJalaliMonths, dateOfJalali, jalaliOf } from '../../src/design/format/jalali';
import type {
  DashboardFigure,
  DashboardSection,
  WelcomeDashboard,
} from '../../src/features/assistant/protocol/records';
import { ASSISTANT_GREETING } from '../../src/fixtures/assistant';
import { sum } from '../../src/fixtures/values';
import type { Business } from '../accounts';
import type { Books } from '../books';
import { figuresOf } from '../books/figures';
import { onHandOf } from '../books/goods';
import { isDraft } from '../books/order';
import { figuresOfSales, isIn, receivableOf, salesOf } from '../home/sales';

/**
 * The app gets keys and labels in this order and sends a key back as the period it wants.
 */
const PERIODS = [
  { key: 'month', label: 'این ماه', months: 1 },
  { key: 'quarter', label: 'سه ماه', months: 3 },
  { key: 'year', label: 'یک سال', months: 12 },
] as const;
/**
 * Taken by position, so it must be changed along with the list. It also serves when the period is
 * missing or unknown.
 */
const LONGEST = PERIODS[2];
/**
 * An item with 19 on hand counts as low, one with 20 does not.
 */
const LOW_STOCK = 20;

type Span = { fromDate: string; toDate: string };
/**
 * What a section may draw on. The spans are worked out once per answer, so its sections speak of
 * the same days.
 */
type Work = { books: Books; business: Business; span: Span; before: Span };
/**
 * A slow section is left out of quick answers, and a compared one names the earlier range beside
 * its cards. The figures are a function, so a section that is left out costs nothing.
 */
type Section = {
  key: string;
  title: string;
  isSlow?: boolean;
  isCompared?: boolean;
  figuresOf: (work: Work) => DashboardFigure[];
};

const spanOf = (from: Date, to: Date): Span => ({ fromDate: toServerDate(from), toDate: toServerDate(to) });
const rangeText = ({ fromDate, toDate }: Span) =>
  `${formatJalaliDate(fromDate)} تا ${formatJalaliDate(toDate)}`;

/**
 * Counts the current month as one of the months. For three months in the fifth month, start is the
 * first day of the third; before runs from the first day of the twelfth month of the last year to
 * the day ahead of start, so no day is in both.
 */
function spansOf(months: number) {
  const today = new Date();
  const month = jalaliOf(today);
  // Where today has no Jalali date, the span shrinks to today alone.
  const start = month ? addJalaliMonths(dateOfJalali({ ...month, day: 1 }), 1 - months) : today;
  return {
    span: spanOf(start, today),
    before: spanOf(addJalaliMonths(start, -months), addDays(start, -1)),
  };
}

function change(now: number, before: number): Pick<DashboardFigure, 'sub' | 'tone'> {
  // Nothing can be a percentage of zero, so the card then shows its value without a comparison.
  if (!before) return {};
  // From 100 to 80 gives -20, shown as 20 with the word for less and the tone down. No change
  // counts as up.
  const percent = Math.round(((now - before) * 100) / before);
  return {
    sub: `${toPersianDigits(Math.abs(percent))}٪ ${percent < 0 ? 'کمتر' : 'بیشتر'} از دورهٔ قبل`,
    tone: percent < 0 ? 'down' : 'up',
  };
}

const SALES: Section = {
  key: 'sales',
  title: 'فروش',
  isCompared: true,
  figuresOf({ books, business, span, before }) {
    // Fetched once and split by day into the two spans, so both come from the same list of sales.
    const all = salesOf(books, business);
    const now = figuresOfSales(all.filter(({ day }) => isIn(span, day)));
    const earlier = figuresOfSales(all.filter(({ day }) => isIn(before, day)));
    return [
      {
        label: 'فروش خالص',
        value: now.saleAmount,
        type: 'money',
        ...change(now.saleAmount, earlier.saleAmount),
      },
      {
        label: 'سود',
        value: now.profitAmount,
        type: 'money',
        ...change(now.profitAmount, earlier.profitAmount),
      },
      { label: 'حاشیهٔ سود', value: now.profitPercent, type: 'percent' },
      { label: 'تعداد فاکتور', value: now.invoiceCount, type: 'number' },
    ];
  },
};
const RECEIVABLES: Section = {
  key: 'receivables',
  title: 'مطالبات',
  isSlow: true,
  figuresOf({ books, business }) {
    // Takes no span: these are the balances as they stand, the same whichever period is chosen.
    const { totalAmount, overdueAmount, partyCount } = receivableOf(books, business);
    return [
      { label: 'ماندهٔ مطالبات', value: totalAmount, type: 'money' },
      { label: 'سررسیدگذشته', value: overdueAmount, type: 'money', tone: 'down', sub: 'نیاز به پیگیری' },
      { label: 'تعداد بدهکاران', value: partyCount, type: 'number' },
    ];
  },
};
const STOCK: Section = {
  key: 'stock',
  title: 'انبار',
  figuresOf({ books: { goods }, business }) {
    // Other kinds are left out because a stock count and its value are wanted for goods alone.
    const items = goods.offeredBy(business).filter(({ kind }) => kind === 'goods');
    return [
      {
        label: 'کالاهای کم‌موجود',
        value: items.filter((item) => onHandOf(item) < LOW_STOCK).length,
        type: 'number',
      },
      { label: 'ارزش موجودی', value: sum(items, (item) => onHandOf(item) * item.cost), type: 'money' },
    ];
  },
};
const PURCHASES: Section = {
  key: 'purchases',
  title: 'خرید',
  isCompared: true,
  figuresOf({ books: { orders }, business, span, before }) {
    // A draft is still a basket, so it is neither money spent nor a request.
    const sent = orders.ofBuyer(business).filter((order) => !isDraft(order));
    // The insert date is brought to the form the span is written in before the two are compared.
    const within = (own: Span) => sent.filter(({ insertDate }) => isIn(own, toServerDate(insertDate)));
    const amountOf = (some: typeof sent) => sum(some, (order) => figuresOf(order).payable);
    const now = amountOf(within(span));
    return [
      { label: 'مبلغ خرید', value: now, type: 'money', ...change(now, amountOf(within(before))) },
      { label: 'تعداد درخواست', value: within(span).length, type: 'number' },
    ];
  },
};
const CREDIT: Section = {
  key: 'credit',
  title: 'اعتبار',
  isSlow: true,
  figuresOf({ books: { orders, credits }, business }) {
    // One standing for each customer record the business has, which the cards then add up.
    const standings = orders.asCustomer(business).map((customer) => credits.standingOf(customer));
    return [
      {
        label: 'اعتبار باقی‌مانده',
        value: sum(standings, ({ remaining }) => Math.max(0, remaining)),
        type: 'money',
      },
      { label: 'استفاده‌شده', value: sum(standings, ({ used }) => used), type: 'money' },
    ];
  },
};

function sectionsOf({ ownerTypeCode, isWarehouseman }: Business): readonly Section[] {
  // Comes before the owner type, so a warehouseman sees stock and no money from sales, even in a
  // seller's business.
  if (isWarehouseman) return [STOCK];
  return ownerTypeCode === 'seller' ? [SALES, RECEIVABLES, STOCK] : [PURCHASES, CREDIT];
}

type Wish = {
  period?: string;
  /** Leaves out the figures that take long. */
  quick?: boolean;
  /**
   * The key of the one section wanted; missing or empty means all of them.
   */
  section?: string;
};

/**
 * Must choose sections by the same rule as dashboardOf, or a request would wait for figures it
 * doesn't get. Asking for sales alone is not slow, while asking a seller's dashboard for
 * everything is, because of the receivables.
 */
export const hasSlowFigures = (business: Business, { quick, section }: Wish) =>
  !quick && sectionsOf(business).some(({ key, isSlow }) => isSlow && (!section || key === section));

export function dashboardOf(
  books: Books,
  business: Business,
  { period, quick, section }: Wish,
): WelcomeDashboard {
  const chosen = PERIODS.find(({ key }) => key === period) ?? LONGEST;
  const spans = spansOf(chosen.months);
  // A key that this business doesn't have leaves an empty list, not an error.
  const sections = sectionsOf(business).filter(({ key }) => !section || key === section);
  return {
    greeting: ASSISTANT_GREETING,
    periods: PERIODS.map(({ key, label }) => ({ key, label })),
    period: chosen.key,
    range: rangeText(spans.span),
    sections: sections.map(({ key, title, isSlow, isCompared, figuresOf: cardsOf }): DashboardSection => {
      // Returns before cardsOf is called, so the figures aren't worked out. The app sees the
      // status and asks again without quick.
      if (isSlow && quick) return { key, title, status: 'slow' };
      return {
        key,
        title,
        status: 'ready',
        compare_range: isCompared ? `در برابر ${rangeText(spans.before)}` : null,
        cards: cardsOf({ books, business, ...spans }),
      };
    }),
  };
}
