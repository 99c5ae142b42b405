/*
 * Answers a seller's questions about their own commission: open plans beside those that closed
 * last month, the share in this month's pool, and a statement for a chosen period. The amounts
 * come from `createCommissions`; the handlers pick the person and the months, add up and shape the
 * reply. The person is taken from the session, not from the body, so a request can't name somebody
 * else. A guard registered ahead of the handlers turns away whoever is no seller or still a
 * trainee.
 */
import { monthOf } from '../../src/design/calendar/month';
import { jalaliInputOf, parseServerDate } from '../../src/design/format/dates';
import { formatMoney } from '../../src/design/format/money';
import { APPROVED_RESULT, LINE_KIND } from '../../src/features/commission/records';
import { commissionFixtures, POOL_COLUMNS } from '../../src/fixtures/commission';
import { sum } from '../../src/fixtures/values';
import { personNameOf } from '../accounts';
import type { Area } from '../context';
import { ok, refusal } from '../replies';
import { readBody, requireSession } from '../requests';
import { createCommissions, firstDayOf, lastDayOf, numberOf, thisMonth, totalOf, tradeIn } from './plans';

export const commissionArea: Area = ({ area, use, serveFixtures }) => {
  const commissions = use(createCommissions);
  serveFixtures(commissionFixtures);
  const sal = area('sal');

  sal.use('commission/my/*', async (c, next) => {
    const { ownerTypeCode, isTrainee } = requireSession(c).business;
    if (ownerTypeCode !== 'seller' || isTrainee) {
      throw refusal(400, 'شما فروشنده فعال این کسب و کار نیستید.');
    }
    await next();
  });
  sal.post('commission/my', (c) => {
    const { account, business } = requireSession(c);
    const salespersonName = personNameOf(account);
    const lines = commissions.openOf(business, salespersonName);
    // No plan stands in both lists: the open ones close this month or later, these closed with the
    // month before.
    const locked = commissions.lastResultsOf(business, salespersonName);
    const lockedTotal = totalOf(locked, 'payable');
    return ok({
      salespersonOwnerUserInfoId: business.ownerUserInfoId,
      live: {
        salespersonOwnerUserInfoId: business.ownerUserInfoId,
        salespersonName,
        planCount: lines.length,
        ...tradeIn(lines),
        commission: sum(lines, ({ commission }) => commission ?? 0),
        errorCount: 0,
        lines,
      },
      locked,
      lockedTotal,
      lockedTotalStr: formatMoney(lockedTotal),
    });
  });
  sal.post('commission/my/pooled', (c) => {
    const { account, business } = requireSession(c);
    const { commission, pool, sharePercent, netSales, collected } = commissions.poolOf(
      business,
      personNameOf(account),
    );
    const month = thisMonth();
    const line = {
      customerPurchasePlanId: null,
      customerName: 'همهٔ فروشندگان',
      planName: 'استخر ماهانه',
      fromDateStr: jalaliInputOf(firstDayOf(month)),
      toDateStr: jalaliInputOf(lastDayOf(month)),
      kind: LINE_KIND.pool,
      kindTitle: 'استخر ماهانه',
      commission,
      variables: {
        SharePercent: sharePercent,
        PoolAmount: pool,
        MemberNetSales: netSales,
        MemberCollected: collected,
      },
    };
    // Rounding can leave no pool: 99 collected from all customers gives 0.495, so 0, and an empty
    // list. With 200,000,000 collected, 50,000,000 of it through this seller, the pool is
    // 1,000,000 and the commission 250,000.
    return ok({ meta: POOL_COLUMNS, list: pool ? [line] : [] });
  });
  // Of a month, or of any period that the home screen shows: the plans that closed in it.
  sal.post('commission/my/statement', async (c) => {
    const { account, business } = requireSession(c);
    const { fromDate, toDate } = await readBody<{ fromDate: string; toDate: string }>(c);
    const [start, end] = [parseServerDate(fromDate), parseServerDate(toDate)];
    if (!start || !end || start > end) throw refusal(400);
    const salespersonName = personNameOf(account);
    const lines = [];
    // Month numbers run on without a gap from one year to the next, so a period may cross the end
    // of a year.
    for (let month = numberOf(monthOf(start)); month <= numberOf(monthOf(end)); month++) {
      // A plan closes on the last day of its month, so only the end of the period needs a check:
      // from the 15th of month 1 to the 10th of month 3 gives months 1 and 2. The current month
      // and later ones add nothing, since `resultsOf` returns an empty list for them.
      if (lastDayOf(month) <= end) lines.push(...commissions.resultsOf(business, salespersonName, month));
    }
    return ok({
      salespersonName,
      fromDateStr: jalaliInputOf(start),
      toDateStr: jalaliInputOf(end),
      lines,
      totalCommission: totalOf(lines, 'commission'),
      totalAdjustments: totalOf(lines, 'adjustmentTotal'),
      totalPayable: totalOf(lines, 'payable'),
      unapprovedCount: lines.filter(({ resultState }) => resultState !== APPROVED_RESULT).length,
    });
  });
};
