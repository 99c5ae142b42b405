import type { PropsWithChildren } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { Badge } from '@/design/layout/Badge';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { useTheme } from '@/design/theme';
import type { BasketCampaign } from '../../buying/campaigns/records';
import { buyerCampaignCreditNote, REGULAR_CREDIT_NOTE } from '../../buying/campaigns/rules';
import { Line } from '../../buying/tracking/Line';
import { paymentSummaryLine } from '../campaigns/texts';
import { useBuyerCampaignPaymentSummary } from '../payment/queries';
import type { RemainCredit } from '../payment/records';
import type { ConfirmedOrderRow } from '../records';

type FactBoxProps = PropsWithChildren<{ testID: string; accessibilityLabel?: string; accent?: boolean }>;

function FactBox({ accent = false, ...box }: FactBoxProps) {
  const { color, radius, space } = useTheme();
  return (
    <View
      {...box}
      style={{
        gap: space[1],
        padding: space[3],
        borderRadius: radius.lg,
        backgroundColor: accent ? color.accentSubtle : color.bgSurface,
      }}
    />
  );
}

type PaymentSummaryProps = { sellerName: string | null; row: ConfirmedOrderRow | null | undefined };

export function PaymentSummary({ sellerName, row }: PaymentSummaryProps) {
  const payable = row?.totalNetAssignmentPayableAmtStr;
  const lines = [
    sellerName && `فروشنده: ${sellerName}`,
    row?.refNo && `شماره فاکتور مرجع: ${toPersianDigits(row.refNo)}`,
    row?.insertDate && `تاریخ درخواست: ${formatJalaliDate(row.insertDate)}`,
    payable && `خالص پرداختی: ${withRial(toPersianDigits(payable))}`,
  ].filter(Boolean);
  if (!lines.length) return null;
  return (
    <FactBox testID="buyer-payment-summary">
      {lines.map((line) => (
        <AppText key={line}>{line}</AppText>
      ))}
    </FactBox>
  );
}

/** What the campaign of the order asks of its payment. */
export function PaymentCampaign({ campaign }: { campaign: BasketCampaign }) {
  const { data: condition } = useBuyerCampaignPaymentSummary(campaign.salesCampaignId);
  return (
    <FactBox accent testID="buyer-payment-campaign" accessibilityLabel="طرح فروش این سفارش">
      <AppText variant="label">{`طرح فروش: ${campaign.campaignTitle || MISSING}`}</AppText>
      {!!condition && <AppText variant="caption">{paymentSummaryLine(condition)}</AppText>}
      <AppText variant="caption">{buyerCampaignCreditNote(campaign) ?? REGULAR_CREDIT_NOTE}</AppText>
    </FactBox>
  );
}

const shownText = (text: string | null | undefined) => (text ? toPersianDigits(text) : MISSING);

type PaymentCreditProps = { sellerName: string | null; credit: RemainCredit };

/** How the buyer stands with the seller. */
export function PaymentCredit({ sellerName, credit }: PaymentCreditProps) {
  const { space } = useTheme();
  const { overdueReceivableAmount: overdue } = credit;
  const overdueText = overdue == null ? MISSING : shownText(credit.overdueReceivableAmountStr || '0');
  return (
    <CollapsibleCard
      testID="buyer-payment-credit"
      title={`وضعیت مالی شما نزد ${sellerName ?? 'فروشنده'}`}
      summary={
        <Badge
          tone={(credit.remCreditAmount ?? 0) > 0 ? 'success' : 'danger'}
          label={shownText(credit.remCreditAmountStr)}
        />
      }
    >
      <View style={{ gap: space[2] }}>
        <Line label="سقف اعتبار" value={shownText(credit.creditAmountStr)} />
        <Line label="اعتبار مصرف‌شده" value={shownText(credit.remCreditStr)} />
        <Line label="اعتبار رزروشده" value={shownText(credit.blockedAmountStr)} />
        <Line label="مانده اعتبار" value={shownText(credit.remCreditAmountStr)} />
        <Line label="مانده بستانکار" value={shownText(credit.remDebitStr)} />
        <Line
          label="بدهی معوق"
          value={
            (overdue ?? 0) > 0 ? (
              <AppText tone="danger" style={{ fontVariant: ['tabular-nums'] }}>
                {overdueText}
              </AppText>
            ) : (
              overdueText
            )
          }
        />
        {(credit.campaignCreditInUse ?? 0) > 0 && (
          <Line label="اعتبار طرح فروش" value={shownText(credit.campaignCreditInUseStr)} />
        )}
      </View>
    </CollapsibleCard>
  );
}
