import { type JalaliMonth, monthOf } from '../../src/design/calendar/month';
import { jalaliInputOf, parseServerDate } from '../../src/design/format/dates';
import { dateOfJalali, jalaliMonthLength } from '../../src/design/format/jalali';
import {
  commissionFixtures,
  LOCKED_LINE,
  myCommissionReply,
  pooledCommissionReply,
  statementReply,
} from '../../src/fixtures/commission';
import type { Area } from '../context';
import { ok, refusal } from '../replies';
import { readBody, requireSession } from '../requests';

const PLAN_MONTHS = 3;
const PENDING = { resultState: 1, resultStateTitle: 'در انتظار تأیید' } as const;

/** Months counted from the beginning of the calendar. */
const numberOf = ({ year, month }: JalaliMonth) => year * 12 + month - 1;
const thisMonth = () => numberOf(monthOf(new Date()));

const lastDayOf = (number: number) => {
  const [year, month] = [Math.floor(number / 12), (number % 12) + 1];
  return dateOfJalali({ year, month, day: jalaliMonthLength(year, month) });
};

function periodOf(firstMonth: number, months: number) {
  const dayIn = (number: number, dayOf: (month: JalaliMonth) => number) => {
    const month = { year: Math.floor(number / 12), month: (number % 12) + 1 };
    return jalaliInputOf(dateOfJalali({ ...month, day: dayOf(month) }));
  };
  return {
    fromDateStr: dayIn(firstMonth, () => 1),
    toDateStr: dayIn(firstMonth + months - 1, ({ year, month }) => jalaliMonthLength(year, month)),
  };
}

/** One plan closes with every month. The sales manager hasn't approved the latest result yet. */
function resultsOf(month: number) {
  if (month >= thisMonth()) return [];
  const state = month === thisMonth() - 1 ? PENDING : {};
  return [{ ...LOCKED_LINE, ...periodOf(month - PLAN_MONTHS + 1, PLAN_MONTHS), ...state }];
}

export const commissionArea: Area = ({ area, serveFixtures }) => {
  serveFixtures(commissionFixtures);
  const sal = area('sal');

  sal.use('commission/my/*', async (c, next) => {
    const { ownerTypeCode, isTrainee } = requireSession(c).business;
    if (ownerTypeCode !== 'seller' || isTrainee) {
      throw refusal(400, 'شما فروشنده فعال این کسب و کار نیستید.');
    }
    await next();
  });
  sal.post('commission/my', () => {
    const month = thisMonth();
    return ok(myCommissionReply(periodOf(month, PLAN_MONTHS), resultsOf(month - 1)));
  });
  sal.post('commission/my/pooled', () => ok(pooledCommissionReply(periodOf(thisMonth(), PLAN_MONTHS))));
  // Of a month, or of any period that the home screen shows: the plans that closed in it.
  sal.post('commission/my/statement', async (c) => {
    const { fromDate, toDate } = await readBody<{ fromDate: string; toDate: string }>(c);
    const [start, end] = [parseServerDate(fromDate), parseServerDate(toDate)];
    if (!start || !end || start > end) throw refusal(400);
    const results = [];
    for (let month = numberOf(monthOf(start)); month <= numberOf(monthOf(end)); month++) {
      if (lastDayOf(month) <= end) results.push(...resultsOf(month));
    }
    return ok(statementReply({ fromDateStr: jalaliInputOf(start), toDateStr: jalaliInputOf(end) }, results));
  });
};
