import { AmountValue, type AmountValueProps } from './AmountValue';
import { formatMoney, formatMoneyCompact } from './money';

type MoneyProps = Pick<AmountValueProps, 'unit' | 'kind' | 'testID' | 'variant' | 'color'> & {
  amount: number | null | undefined;
};

export function Money({ amount, unit, ...rest }: MoneyProps) {
  const full = formatMoney(amount);
  return (
    <AmountValue
      {...rest}
      value={formatMoneyCompact(amount)}
      unit={unit}
      full={unit ? `${full} ${unit}` : full}
      compact
    />
  );
}
