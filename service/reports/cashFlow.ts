/** What falls due to a business and from it, month by month: the same items as in the other reports. */
import { type JalaliMonth, monthOf } from '../../src/design/calendar/month';
import { jalaliInputOf } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import { CASH_FLOW_MENU_PATH } from '../../src/features/reports/cashFlow/rules';
import { cashFlowReply, type DueAmounts, monthCountOf } from '../../src/fixtures/cashFlow';
import { businessOf, menuGuard } from '../access';
import { createBooks } from '../books';
import type { Area } from '../context';
import { ok } from '../replies';
import { readBody } from '../requests';
import { sellerDebts, supplierDebts } from './debts';
import { claimsOfSeller } from './receivables';

/**
 * Numbers the months consecutively across the turn of a year, so that two of them can be
 * subtracted. With months counted from 1, month 12 of 1403 gives 16848 and month 1 of 1404 gives
 * 16849, one apart.
 */
const placeOf = ({ year, month }: JalaliMonth) => year * 12 + month;

const noneDue = (): DueAmounts => ({
  receivableAmount: 0,
  payableAmount: 0,
  receivableCount: 0,
  payableCount: 0,
});

export const cashFlowArea: Area = ({ area, use }) => {
  const { orders } = use(createBooks);
  area('fin').post('report/cashflow', menuGuard(CASH_FLOW_MENU_PATH), async (c) => {
    const today = new Date();
    const firstMonth = monthOf(today);
    const [past, beyond] = [noneDue(), noneDue()];
    // The function runs once per slot, so each month gets its own totals; one shared object would
    // add every amount to all months.
    const months = Array.from({ length: monthCountOf((await readBody(c)).months) }, noneDue);
    // Whatever is overdue goes to the past, even when its day lies in the current month. With 6
    // months the indexes run from 0 to 5, so a difference of 6 finds nothing and falls to beyond.
    const bucketFor = (dueIn: number) => {
      if (dueIn < 0) return past;
      return months[placeOf(monthOf(addDays(today, dueIn))) - placeOf(firstMonth)] ?? beyond;
    };

    const business = businessOf(c);
    for (const { amount, dueIn } of claimsOfSeller(orders, business)) {
      const due = bucketFor(dueIn);
      due.receivableAmount += amount;
      due.receivableCount += 1;
    }
    // A debt without a deadline counts as due today and lands in the first month. One without an
    // amount adds 0 but is still counted.
    for (const { amount, paymentDeadline } of [...supplierDebts(), ...sellerDebts(orders, business)]) {
      const due = bucketFor(paymentDeadline ?? 0);
      due.payableAmount += amount ?? 0;
      due.payableCount += 1;
    }
    return ok(cashFlowReply({ asOfDateStr: jalaliInputOf(today), firstMonth, past, months, beyond }));
  });
};
