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
  sal.post('commission/my/statement', async (c) => {
    const end = parseServerDate((await readBody<{ toDate: string }>(c)).toDate);
    if (!end) throw refusal(400);
    const month = numberOf(monthOf(end));
    return ok(statementReply(periodOf(month, 1), resultsOf(month)));
  });
};
