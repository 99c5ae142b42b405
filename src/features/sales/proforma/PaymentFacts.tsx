/*
 * Draws three blocks of facts about a payment for the buyer: the order being paid, the campaign it
 * falls under and the credit standing with the seller. They are independent of each other and take
 * their data as props, except that the campaign block also fetches its payment condition. Missing
 * values are dropped, replaced by a fallback or shown as a placeholder, depending on the block.
 */
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { formatCode, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { Badge } from '@/design/layout/Badge';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import type { BasketCampaign } from '../../orders/campaigns/records';
import { buyerCampaignCreditNote, REGULAR_CREDIT_NOTE } from '../../orders/campaigns/rules';
import { paymentSummaryLine } from '../campaigns/texts';
import { CampaignNote } from '../payment/CampaignNote';
import { useBuyerCampaignPaymentSummary } from '../payment/queries';
import type { RemainCredit } from '../payment/records';
import type { ConfirmedOrderRow } from '../records';

type PaymentSummaryProps = { sellerName: string | null; row: ConfirmedOrderRow | null | undefined };

export function PaymentSummary({ sellerName, row }: PaymentSummaryProps) {
  const { color, radius, space } = useTheme();
  const payable = row?.totalNetAssignmentPayableAmtStr;
  // Empty, null and undefined facts are filtered out: with a seller, no refNo and an insertDate,
  // two lines remain. The differing labels keep the lines distinct, which matters as each is its
  // own key.
  const lines = [
    sellerName && `فروشنده: ${sellerName}`,
    row?.refNo && `شماره فاکتور مرجع: ${toPersianDigits(row.refNo)}`,
    row?.insertDate && `تاریخ درخواست: ${formatJalaliDate(row.insertDate)}`,
  ].filter(Boolean);
  // Without this an empty coloured box would stand on the screen when neither a line nor an amount
  // is known.
  if (!lines.length && !payable) return null;
  return (
    <View
      testID="buyer-payment-summary"
      style={{
        gap: space[1],
        padding: space[3],
        borderRadius: radius.lg,
        backgroundColor: color.bgSurface,
      }}
    >
      {lines.map((line) => (
        <AppText key={line}>{line}</AppText>
      ))}
      {!!payable && (
        <AppText variant="heading4">{`خالص پرداختی: ${withRial(toPersianDigits(payable))}`}</AppText>
      )}
    </View>
  );
}

export function PaymentCampaign({ campaign }: { campaign: BasketCampaign }) {
  // data is undefined until the summary is read, so the note is drawn at first without a
  // condition. The credit text does not wait for it: it comes from the campaign, or is the regular
  // note if the campaign has none.
  const { data: condition } = useBuyerCampaignPaymentSummary(campaign.salesCampaignId);
  return (
    <CampaignNote
      testID="buyer-payment-campaign"
      campaign={campaign}
      condition={condition && paymentSummaryLine(condition)}
      credit={buyerCampaignCreditNote(campaign) ?? REGULAR_CREDIT_NOTE}
    />
  );
}

type PaymentCreditProps = { sellerName: string | null; credit: RemainCredit };

/** How the buyer stands with the seller. */
export function PaymentCredit({ sellerName, credit }: PaymentCreditProps) {
  const { space } = useTheme();
  // Null and zero differ here: an unknown debt shows the MISSING mark, while 0 shows a figure,
  // with '0' standing in if its text is empty. Just an amount above 0 gives the row the danger
  // tone.
  const { overdueReceivableAmount: overdue } = credit;
  return (
    <CollapsibleCard
      testID="buyer-payment-credit"
      title={`وضعیت مالی شما نزد ${sellerName ?? 'فروشنده'}`}
      summary={
        <Badge
          tone={(credit.remCreditAmount ?? 0) > 0 ? 'success' : 'danger'}
          label={formatCode(credit.remCreditAmountStr)}
        />
      }
    >
      <View style={{ gap: space[2] }}>
        <FactRow label="سقف اعتبار" value={formatCode(credit.creditAmountStr)} />
        <FactRow label="اعتبار مصرف‌شده" value={formatCode(credit.remCreditStr)} />
        <FactRow label="اعتبار رزروشده" value={formatCode(credit.blockedAmountStr)} />
        <FactRow label="مانده اعتبار" value={formatCode(credit.remCreditAmountStr)} />
        <FactRow label="مانده بستانکار" value={formatCode(credit.remDebitStr)} />
        <FactRow
          label="بدهی معوق"
          value={overdue == null ? MISSING : formatCode(credit.overdueReceivableAmountStr || '0')}
          tone={(overdue ?? 0) > 0 ? 'danger' : undefined}
        />
        {(credit.campaignCreditInUse ?? 0) > 0 && (
          <FactRow label="اعتبار طرح فروش" value={formatCode(credit.campaignCreditInUseStr)} />
        )}
      </View>
    </CollapsibleCard>
  );
}
