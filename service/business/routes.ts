import type { FiscalYear } from '../../src/core/lookups/fiscalYears';
import { monthOf } from '../../src/design/calendar/month';
import { toServerDayStart } from '../../src/design/format/dates';
import { addDays, addJalaliMonths, dateOfJalali } from '../../src/design/format/jalali';
import { businessOf } from '../access';
import { WAREHOUSES } from '../books/warehouses';
import type { Area } from '../context';
import { ok } from '../replies';

/** Twelve Jalali months. */
function fiscalYearFrom(start: Date, defaultFiscalYear: boolean): FiscalYear {
  const { year } = monthOf(start);
  return {
    fiscalYearId: `dev-fiscal-${year}`,
    fiscalYear: year,
    defaultFiscalYear,
    startFiscalDate: toServerDayStart(start),
    finishFiscalDate: toServerDayStart(addDays(addJalaliMonths(start, 12), -1)),
  };
}

/** The books begin with so many months behind them, which lie in this year on whatever day the service starts. */
const MONTHS_BEHIND = 9;
const START = addJalaliMonths(dateOfJalali({ ...monthOf(new Date()), day: 1 }), -MONTHS_BEHIND);
export const FISCAL_YEAR = fiscalYearFrom(START, true);
/** The books of money begin after it, those of the warehouses in it. */
const LAST_YEAR = fiscalYearFrom(addJalaliMonths(START, -12), false);
export const FISCAL_YEARS = [FISCAL_YEAR, LAST_YEAR];

export const businessArea: Area = ({ area }) => {
  area('inv').get('warehouse', () => ok(WAREHOUSES));
  // A business that is being set up has not chosen its year.
  area('fin').get('FiscalYear', (c) =>
    ok({
      list: businessOf(c).needsSetup
        ? FISCAL_YEARS.map((year) => ({ ...year, defaultFiscalYear: false }))
        : FISCAL_YEARS,
    }),
  );
};
