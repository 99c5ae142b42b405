import { View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { MdiIcon } from '@/design/MdiIcon';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { toneColors, useTheme } from '@/design/theme';
import { REGULAR_CREDIT_NOTE } from '../../buying/campaigns/rules';
import { Line } from '../../buying/tracking/Line';
import { useCampaignPaymentSummary } from '../campaigns/queries';
import type { OrderCampaign } from '../campaigns/records';
import { campaignCreditNote, usesCampaignCredit } from '../campaigns/texts';
import type { OrderHeader } from '../invoice/records';
import type { CreditCustomerRow, DirectInvoiceGate } from './records';
import { rialText } from './rules';

const campaignLine = (campaign: OrderCampaign) => `طرح فروش: ${campaign.campaignTitle || MISSING}`;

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

/** What the campaign of the order asks of its payment. */
export function CampaignPaymentNote({ campaign }: { campaign: OrderCampaign }) {
  const { color, radius, space } = useTheme();
  const { data: condition } = useCampaignPaymentSummary(campaign.salesCampaignId);
  return (
    <View
      testID="payment-campaign-note"
      accessibilityLabel="طرح فروش این سفارش"
      style={{
        gap: space[1],
        padding: space[3],
        borderRadius: radius.lg,
        backgroundColor: color.accentSubtle,
      }}
    >
      <AppText variant="label">{campaignLine(campaign)}</AppText>
      {!!condition && <AppText variant="caption">{condition}</AppText>}
      <AppText variant="caption">
        {usesCampaignCredit(campaign) ? campaignCreditNote(campaign) : REGULAR_CREDIT_NOTE}
      </AppText>
    </View>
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

const shownText = (text: string | null | undefined) => (text ? toPersianDigits(text) : MISSING);

export function CustomerCredit({ credit }: { credit: CreditCustomerRow }) {
  const { space } = useTheme();
  return (
    <CollapsibleCard
      testID="payment-credit"
      title="اعتبار مشتری"
      summary={
        <Badge
          tone={(credit.remainingActiveCredit ?? 0) > 0 ? 'success' : 'danger'}
          label={shownText(credit.remainingActiveCreditStr)}
        />
      }
    >
      <View style={{ gap: space[2] }}>
        {CREDIT_LINES.map(([label, field]) => (
          <Line
            key={field}
            label={label}
            value={shownText(credit[field])}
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
