/*
 * Shows a counterparty's credit in a collapsible card whose summary pairs the available credit
 * with the credit status. The amounts are drawn at once, while the status, the payment term and
 * the settlement terms are marked as pending until the details arrive.
 */
import { View } from 'react-native';
import { Skeleton } from '@/design/feedback/Skeleton';
import { Badge } from '@/design/layout/Badge';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { FactRow } from '@/design/text/FactRow';
import type { CardCredit } from './records';
import { countOf, creditStatusTone, rialIn, textOf } from './rules';
import { Summary } from './Summary';

type CustomerCardCreditCardProps = { credit: CardCredit; detailsPending: boolean };

export function CustomerCardCreditCard({ credit, detailsPending }: CustomerCardCreditCardProps) {
  // Zero months counts as no term, just like null: 3 gives the count followed by «ماهه», while 0
  // or null falls back to the description of the payment term.
  const { paymentTermMaxPeriodMonths: months } = credit;
  // Built once for both the summary and the status row, so the two can't come to differ.
  const status = (
    <Badge label={textOf(credit.creditStatusDesc)} tone={creditStatusTone(credit.creditStatus)} />
  );
  return (
    <CollapsibleCard
      testID="customer-card-credit"
      title="اطلاعات اعتباری"
      summary={
        <Summary value={rialIn(credit, 'availableCredit')}>
          {detailsPending ? <Skeleton height={14} width={56} /> : status}
        </Summary>
      }
    >
      <View>
        <FactRow label="سقف اعتبار" value={rialIn(credit, 'creditLimit')} />
        <FactRow label="اعتبار مصرف‌شده" value={rialIn(credit, 'usedCredit')} />
        <FactRow label="اعتبار قابل استفاده" value={rialIn(credit, 'availableCredit')} />
        <FactRow label="وضعیت اعتبار" pending={detailsPending}>
          {status}
        </FactRow>
        <FactRow
          label="مدت اعتبار / شرایط پرداخت"
          value={months ? `${countOf(months)} ماهه` : textOf(credit.paymentTermDesc)}
          pending={detailsPending}
        />
        <FactRow label="شرایط تسویه" value={textOf(credit.settlementTerms)} pending={detailsPending} />
      </View>
    </CollapsibleCard>
  );
}
