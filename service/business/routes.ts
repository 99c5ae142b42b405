import type { FiscalYear } from '../../src/core/fiscalYear';
import type { Area } from '../context';
import { ok } from '../replies';

/** The warehouses of every business. */
export const WAREHOUSES = [
  { warehouseId: 'dev-wh-1', warehouseName: 'انبار مرکزی', warehouseTypeDesc: 'اصلی' },
  { warehouseId: 'dev-wh-2', warehouseName: 'انبار فروشگاه', warehouseTypeDesc: 'فرعی' },
] as const;

export const FISCAL_YEAR: FiscalYear = {
  fiscalYearId: 'dev-fiscal-1405',
  fiscalYear: 1405,
  defaultFiscalYear: true,
  startFiscalDate: '2026-03-21T00:00:00',
  finishFiscalDate: '2027-03-20T00:00:00',
};

export const businessArea: Area = ({ area }) => {
  area('inv').get('warehouse', () => ok(WAREHOUSES));
  area('fin').get('FiscalYear', () => ok({ list: [FISCAL_YEAR] }));
};
