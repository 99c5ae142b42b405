import { useRouter } from 'expo-router';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { formatJalaliDateTime } from '@/design/format/dates';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { MdiIcon } from '@/design/MdiIcon';
import { FactRow } from '@/design/text/FactRow';
import type { Tone } from '@/design/theme';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import {
  buyerPaymentStepLabel,
  canRequestRevision,
  isRevisionCandidate,
  NOTICE_STEP,
  payableLinesOf,
  REVISION_PAYMENT_LOCK_REASON,
  trackingPaymentRoute,
} from './actions';
import type { TrackingRow } from './records';
import {
  ACTION_NEEDED_LABEL,
  NO_CAMPAIGN_LABEL,
  needsTrackingAction,
  requestNumberOf,
  TRACKING_SOURCE_LABEL,
} from './rows';

const TEXTS = {
  request: 'درخواست',
  sent: 'تاریخ ارسال',
  rows: 'تعداد ردیف',
  total: 'ارزش درخواست',
  assigned: 'ارزش تخصیص',
  revision: 'درخواست اصلاح',
} as const;

type TrackingCardProps = {
  row: TrackingRow;
  showSource: boolean;
  onOpen: () => void;
  onRevise: () => void;
  onNotice: () => void;
};

export function TrackingCard({ row, showSource, onOpen, onRevise, onNotice }: TrackingCardProps) {
  const router = useRouter();
  const { color, component, space } = useTheme();
  const { orderHeaderId: id } = row;
  const number = requestNumberOf(row);
  const title = row.title?.trim();
  const seller = row.sellerBusinessName || MISSING;
  const payStep = buyerPaymentStepLabel(row);
  const canRevise = canRequestRevision(row);
  return (
    <Card testID={`tracking-${id}`}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${TEXTS.request} ${number}، ${row.sellerBusinessName ?? ''}`}
        onPress={onOpen}
        style={{ gap: space[2] }}
      >
        <View style={[styles.head, { gap: space[2] }]}>
          <MdiIcon name="truck-delivery-outline" size={22} color={color.accentDefault} />
          <View style={styles.titles}>
            <AppText variant="label" numberOfLines={2}>
              {title || seller}
            </AppText>
            {!!title && (
              <AppText variant="caption" tone="muted">
                {seller}
              </AppText>
            )}
          </View>
          <AppText {...DIRECTION.ltr} variant="caption" tone="secondary" style={styles.number}>
            {number}
          </AppText>
        </View>
        <View style={[styles.badges, { gap: space[2] }]}>
          {badgesOf(row, showSource).map(({ label, tone, testID }) => (
            <View key={testID ?? label} style={[styles.badge, { borderRadius: component.badgeRadius }]}>
              <Badge label={label} tone={tone} testID={testID} />
            </View>
          ))}
        </View>
        <View style={{ gap: space[1] }}>
          {figuresOf(row).map(({ label, value, strong }) => (
            <FactRow key={label} label={label} value={value} variant={strong ? 'heading3' : undefined} />
          ))}
        </View>
      </Pressable>
      {payStep && (
        <AppButton
          testID={`tracking-pay-${id}`}
          title={payStep}
          accessibilityLabel={`${payStep} ${TEXTS.request} ${number}`}
          onPress={payStep === NOTICE_STEP ? onNotice : () => router.push(trackingPaymentRoute(row))}
        />
      )}
      {isRevisionCandidate(row) && (
        <View style={{ gap: space[1] }}>
          <AppButton
            testID={`tracking-revision-${id}`}
            variant="secondary"
            title={TEXTS.revision}
            accessibilityLabel={`${TEXTS.revision} ${number}`}
            disabled={!canRevise}
            onPress={onRevise}
          />
          {!canRevise && (
            <AppText variant="caption" tone="muted">
              {REVISION_PAYMENT_LOCK_REASON}
            </AppText>
          )}
        </View>
      )}
    </Card>
  );
}

function badgesOf(row: TrackingRow, showSource: boolean): { label: string; tone: Tone; testID?: string }[] {
  const { orderHeaderId, orderStateStr: state, isRejected, trackingSource: source } = row;
  const campaign = row.salesCampaignTitle?.trim();
  return [
    ...(state ? [{ label: state, tone: isRejected ? 'warning' : 'info' } as const] : []),
    ...(showSource && source
      ? [{ label: TRACKING_SOURCE_LABEL[source], tone: source === 'tejor' ? 'accent' : 'neutral' } as const]
      : []),
    ...(needsTrackingAction(row)
      ? [{ label: ACTION_NEEDED_LABEL, tone: 'danger', testID: `tracking-action-${orderHeaderId}` } as const]
      : []),
    campaign ? { label: campaign, tone: 'success' } : { label: NO_CAMPAIGN_LABEL, tone: 'neutral' },
  ];
}

const amountText = (text: string | null | undefined, amount: number | null | undefined) =>
  toPersianDigits(withRial(text?.trim() || formatMoney(amount ?? 0)));

function figuresOf(row: TrackingRow): { label: string; value: string; strong?: boolean }[] {
  const { totalAssignmentAmt: assigned, totalAssignmentAmtStr: assignedText } = row;
  const { date, time } = formatJalaliDateTime(row.sentDate || row.insertDate);
  const isAssigned = (assigned ?? 0) > 0 || /[1-9۱-۹]/.test(assignedText ?? '');
  const payable = payableLinesOf(row);
  return [
    { label: TEXTS.sent, value: time ? `${date} ${time}` : date },
    { label: TEXTS.rows, value: toPersianDigits(row.itemCount ?? 0) },
    { label: TEXTS.total, value: amountText(row.totalAmountStr, row.totalAmount), strong: !isAssigned },
    ...(isAssigned
      ? [{ label: TEXTS.assigned, value: amountText(assignedText, assigned), strong: !payable.length }]
      : []),
    ...payable.map(({ label, amount }, place) => ({
      label,
      value: withRial(formatMoney(amount)),
      strong: place === payable.length - 1,
    })),
  ];
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-start' },
  titles: { flex: 1, minWidth: 0 },
  number: { writingDirection: 'ltr' },
  badges: { flexDirection: 'row', flexWrap: 'wrap' },
  // The name of a campaign can be longer than the card is wide.
  badge: { maxWidth: '100%', overflow: 'hidden' },
});
