import { View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { formatCode, MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { MdiIcon } from '@/design/MdiIcon';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { toneColors, useTheme } from '@/design/theme';
import { buyerCampaignCreditNote, REGULAR_CREDIT_NOTE } from '../../buying/campaigns/rules';
import { Line } from '../../buying/tracking/Line';
import { useCampaignPaymentSummary } from '../campaigns/queries';
import type { OrderCampaign } from '../campaigns/records';
import type { OrderHeader } from '../invoice/records';
import { CampaignNote, campaignLine } from './CampaignNote';
import type { CreditCustomerRow, DirectInvoiceGate } from './records';
import { rialText } from './rules';

type PaymentCustomerProps = { header: OrderHeader; campaign: OrderCampaign | null };

export function PaymentCustomer({ header, campaign }: PaymentCustomerProps) {
  const { fullName, detailCode, tel, address } = header;
  const facts = [detailCode && `کد تفصیلی: ${detailCode}`, tel && `تلفن: ${tel}`].filter(Boolean);
  return (
    <Card>
      <AppText variant="heading5">{fullName || MISSING}</AppText>
      {facts.length > 0 && <AppText variant="caption">{toPersianDigits(facts.join(' · '))}</AppText>}
      {campaign && <AppText variant="caption">{campaignLine(campaign)}</AppText>}
      {!!address && (
        <AppText variant="caption" tone="muted">
          {address}
        </AppText>
      )}
    </Card>
  );
}

export function CampaignPaymentNote({ campaign }: { campaign: OrderCampaign }) {
  const { data: condition } = useCampaignPaymentSummary(campaign.salesCampaignId);
  return (
    <CampaignNote
      testID="payment-campaign-note"
      campaign={campaign}
      condition={condition}
      credit={buyerCampaignCreditNote(campaign) ?? REGULAR_CREDIT_NOTE}
    />
  );
}

const CREDIT_LINES = [
  ['اعتبار فعال', 'activeCreditStr'],
  ['مانده بستانکار', 'creditorBalanceStr'],
  ['اعتبار مصرف‌شده', 'usedCreditStr'],
  ['چک‌های پاس نشده', 'debtWithUnclearedChequeStr'],
  ['اعتبار رزروشده', 'reservedCreditStr'],
  ['مانده اعتبار فعال', 'remainingActiveCreditStr'],
] as const;

export function CustomerCredit({ credit }: { credit: CreditCustomerRow }) {
  const { space } = useTheme();
  return (
    <CollapsibleCard
      testID="payment-credit"
      title="اعتبار مشتری"
      summary={
        <Badge
          tone={(credit.remainingActiveCredit ?? 0) > 0 ? 'success' : 'danger'}
          label={formatCode(credit.remainingActiveCreditStr)}
        />
      }
    >
      <View style={{ gap: space[2] }}>
        {CREDIT_LINES.map(([label, field]) => (
          <Line
            key={field}
            label={label}
            value={formatCode(credit[field])}
            strong={field === 'remainingActiveCreditStr'}
          />
        ))}
      </View>
    </CollapsibleCard>
  );
}

const COMPLETE = 'پرداخت کامل است.';

/** Whether what was paid equals the invoice. */
export function ReceiptBalanceBar({ status }: { status: DirectInvoiceGate }) {
  const theme = useTheme();
  const { fg, bg, border } = toneColors(theme, status.allowed ? 'success' : 'danger');
  const lines = [
    { label: 'مبلغ فاکتور', amount: status.invoiceAmount },
    { label: 'پرداخت ثبت شده', amount: status.paid },
    { label: 'نسیه', amount: status.nesiyeh },
    { label: 'مانده', amount: status.remain, color: fg },
  ];
  return (
    <View
      testID="payment-receipt-balance"
      accessibilityRole="summary"
      accessibilityLabel="برابری پرداخت با مبلغ فاکتور"
      style={{
        gap: theme.space[1],
        padding: theme.space[3],
        borderWidth: 1,
        borderRadius: theme.radius.lg,
        borderColor: border,
        backgroundColor: bg,
      }}
    >
      {lines.map(({ label, amount, color }) => (
        <Line
          key={label}
          label={label}
          value={
            <AppText variant="label" style={[{ flexShrink: 1, textAlign: 'end' }, color ? { color } : null]}>
              {rialText(amount)}
            </AppText>
          }
        />
      ))}
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: theme.space[2] }}>
        <MdiIcon
          name={status.allowed ? 'check-circle-outline' : 'alert-circle-outline'}
          size={18}
          color={fg}
        />
        <AppText variant="caption" style={{ flex: 1, color: fg }}>
          {status.message || COMPLETE}
        </AppText>
      </View>
    </View>
  );
}
