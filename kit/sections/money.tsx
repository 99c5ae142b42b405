import { AppText } from '@/design/AppText';
import { AmountDisplayContext, useMoneyFormat } from '@/design/format/amountDisplay';
import { Money } from '@/design/format/Money';
import type { AmountDisplayMode } from '@/design/format/money';
import { Card } from '@/design/layout/Card';
import { useTheme } from '@/design/theme';

const AMOUNTS = [null, 950, 1_500_000, 123_456_789, -2_500_000_000, 1_250_000_000_000];

function Amounts() {
  const theme = useTheme();
  const { kpi } = useMoneyFormat();
  return AMOUNTS.map((amount) => {
    const { value, unit, full } = kpi(amount);
    return (
      <Card key={String(amount)}>
        <Money amount={amount} unit="ریال" testID={`money-${amount}`} />
        <Money amount={amount} unit="ریال" kind="review" color={theme.color.accentDefault} />
        <AppText variant="caption">{`${value} ${unit} (${full})`}</AppText>
      </Card>
    );
  });
}

export function MoneySection() {
  return (['compact', 'exact'] satisfies AmountDisplayMode[]).map((mode) => (
    <AmountDisplayContext key={mode} value={mode}>
      <AppText variant="heading5">{mode}</AppText>
      <Amounts />
    </AmountDisplayContext>
  ));
}
