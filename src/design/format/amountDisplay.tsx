import { createContext, use } from 'react';
import { type AmountDisplayMode, formatAmount, formatMoney, type KpiFigure, moneyKpi } from './money';

export type MoneyFormat = {
  display: (n: number | null | undefined) => string;
  review: (n: number | null | undefined) => string;
  kpi: (n: number | null | undefined) => KpiFigure & { full: string };
};

export const AmountDisplayContext = createContext<AmountDisplayMode>('compact');

export function useAmountDisplayMode(): AmountDisplayMode {
  return use(AmountDisplayContext);
}

const formatOf = (mode: AmountDisplayMode): MoneyFormat => ({
  display: (n) => formatAmount(n, 'display', mode),
  review: (n) => formatAmount(n, 'review', mode),
  kpi: (n) => {
    const full = formatMoney(n);
    return mode === 'exact' ? { value: full, unit: 'ریال', full } : { ...moneyKpi(n), full };
  },
});

// Built once for each mode, so rows that receive the functions are not drawn again for nothing.
const FORMATS: Record<AmountDisplayMode, MoneyFormat> = {
  compact: formatOf('compact'),
  exact: formatOf('exact'),
};

/** The money formatters, bound to the amount display mode of the app. */
export function useMoneyFormat(): MoneyFormat {
  return FORMATS[useAmountDisplayMode()];
}
