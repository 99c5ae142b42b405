import type { FiscalYear } from '../../src/core/lookups/fiscalYears';
import { businessOf } from '../access';
import { WAREHOUSES } from '../books/warehouses';
import type { Area } from '../context';
import { ok } from '../replies';

export const FISCAL_YEAR: FiscalYear = {
  fiscalYearId: 'dev-fiscal-1405',
  fiscalYear: 1405,
  defaultFiscalYear: true,
  startFiscalDate: '2026-03-21T00:00:00',
  finishFiscalDate: '2027-03-20T00:00:00',
};
/** The books of money begin after it, those of the warehouses in it. */
const LAST_YEAR: FiscalYear = {
  fiscalYearId: 'dev-fiscal-1404',
  fiscalYear: 1404,
  defaultFiscalYear: false,
  startFiscalDate: '2025-03-21T00:00:00',
  finishFiscalDate: '2026-03-20T00:00:00',
};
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
