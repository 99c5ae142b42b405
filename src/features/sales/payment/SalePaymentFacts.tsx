/*
 * Draws the facts that surround the payment of a sale: who pays, what the campaign grants, how the
 * customer's credit stands and whether the payment matches the invoice. The parts share no state
 * and can be placed independently of each other. They draw what their props hold, except that the
 * campaign note also queries a payment summary by the campaign's id. Colours follow from the
 * figures or from the gate's verdict, not from a choice of the caller.
 */
import { View } from 'react-native';
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatCode, MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { MdiIcon } from '@/design/MdiIcon';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { FactRow } from '@/design/text/FactRow';
import { type Tone, toneColors, useTheme } from '@/design/theme';
import { buyerCampaignCreditNote, REGULAR_CREDIT_NOTE } from '../../orders/campaigns/rules';
import { useCampaignPaymentSummary } from '../campaigns/queries';
import type { OrderCampaign } from '../campaigns/records';
import type { OrderHeader } from '../invoice/records';
import { CampaignNote, campaignLine } from './CampaignNote';
import type { DirectInvoiceGate } from './records';
import { rialText } from './rules';

type PaymentCustomerProps = { header: OrderHeader; campaign: OrderCampaign | null };

export function PaymentCustomer({ header, campaign }: PaymentCustomerProps) {
  const { fullName, detailCode, tel, address } = header;
  // Empty values drop out before the join, so a customer without a phone gets the code alone and
  // no stray separator. With neither of them the list is empty and the line is left out.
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
  // `condition` is undefined until the query has an answer; the note is drawn meanwhile. The
  // credit text falls back to the regular one when the campaign has none of its own for the buyer.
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

/**
 * Label and field of the rows, in the order in which they are shown. `as const` keeps the field
 * names as literal types, so that indexing the credit row with them is checked by the compiler.
 */
const CREDIT_LINES = [
  ['اعتبار فعال', 'activeCreditStr'],
  ['مانده بستانکار', 'creditorBalanceStr'],
  ['اعتبار مصرف‌شده', 'usedCreditStr'],
  ['چک‌های پاس نشده', 'debtWithUnclearedChequeStr'],
  ['اعتبار رزروشده', 'reservedCreditStr'],
  ['مانده اعتبار فعال', 'remainingActiveCreditStr'],
] as const;

/**
 * The badge takes its colour from the numeric `remainingActiveCredit` but its text from the
 * ready-made string. A missing number counts as 0, and 0 or less is shown as danger. The same
 * remaining credit is set in larger type among the rows.
 */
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
          <FactRow
            key={field}
            label={label}
            value={formatCode(credit[field])}
            variant={field === 'remainingActiveCreditStr' ? 'heading5' : undefined}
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
  const tone: Tone = status.allowed ? 'success' : 'danger';
  const { fg, bg, border } = toneColors(theme, tone);
  // The remaining amount alone carries a tone. The map below spreads whatever is left after label
  // and amount into the row, so the other three rows keep the row's default look.
  const lines = [
    { label: 'مبلغ فاکتور', amount: status.invoiceAmount },
    { label: 'پرداخت ثبت شده', amount: status.paid },
    { label: 'نسیه', amount: status.nesiyeh },
    { label: 'مانده', amount: status.remain, tone },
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
      {lines.map(({ label, amount, ...value }) => (
        <FactRow key={label} label={label} value={rialText(amount)} {...value} />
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
