import { type JalaliMonth, monthOf, moveMonth } from '../../src/design/calendar/month';
import { jalaliInputOf, parseServerDate } from '../../src/design/format/dates';
import { dateOfJalali, jalaliMonthLength } from '../../src/design/format/jalali';
import {
  commissionFixtures,
  myCommissionReply,
  pooledCommissionReply,
  statementReply,
} from '../../src/fixtures/commission';
import type { Area } from '../context';
import { ok, refusal } from '../replies';
import { readBody, requireSession } from '../requests';

const PLAN_MONTHS = 3;
const PENDING = { resultState: 1, resultStateTitle: 'در انتظار تأیید' } as const;

const firstDay = ({ year, month }: JalaliMonth) => jalaliInputOf(dateOfJalali({ year, month, day: 1 }));
const lastDay = ({ year, month }: JalaliMonth) =>
  jalaliInputOf(dateOfJalali({ year, month, day: jalaliMonthLength(year, month) }));

function movedBy(months: number, start: JalaliMonth): JalaliMonth {
  let month = start;
  for (let step = 0; step < Math.abs(months); step += 1) month = moveMonth(month, months < 0 ? -1 : 1);
  return month;
}

const planFrom = (month: JalaliMonth) => ({
  fromDateStr: firstDay(month),
  toDateStr: lastDay(movedBy(PLAN_MONTHS - 1, month)),
});

/** A plan closes at the end of every month. The sales manager hasn't approved the latest result yet. */
function resultOf(month: JalaliMonth) {
  const isLatest = lastDay(month) === lastDay(moveMonth(monthOf(new Date()), -1));
  return { ...planFrom(movedBy(1 - PLAN_MONTHS, month)), ...(isLatest ? PENDING : {}) };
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
    const month = monthOf(new Date());
    return ok(myCommissionReply(planFrom(month), resultOf(moveMonth(month, -1))));
  });
  sal.post('commission/my/pooled', () => ok(pooledCommissionReply(planFrom(monthOf(new Date())))));
  sal.post('commission/my/statement', async (c) => {
    const end = parseServerDate((await readBody<{ toDate: string }>(c)).toDate);
    if (!end) throw refusal(400);
    const month = monthOf(end);
    const period = { fromDateStr: firstDay(month), toDateStr: lastDay(month) };
    if (end >= new Date()) {
      return ok({
        ...statementReply(period),
        lines: [],
        totalCommission: 0,
        totalAdjustments: 0,
        totalPayable: 0,
      });
    }
    const result = resultOf(month);
    return ok({ ...statementReply(period, result), unapprovedCount: 'resultState' in result ? 1 : 0 });
  });
};
