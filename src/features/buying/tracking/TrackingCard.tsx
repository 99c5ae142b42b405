/*
 * Presents one tracked request as a card: a pressable summary with title, number, badges and
 * figures, and below it the buttons for paying and for asking for a revision. What appears follows
 * from the row by way of helper functions; the card keeps no state. Opening, revising and the
 * payment notice are left to the parent through callbacks, while the other payment steps navigate
 * from here.
 */
import { useRouter } from 'expo-router';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { MISSING } from '@/design/format/money';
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
import { figuresOf } from './shownFacts';

const TEXTS = {
  request: 'درخواست',
  revision: 'درخواست اصلاح',
} as const;

type TrackingCardProps = {
  row: TrackingRow;
  /**
   * Adds a badge for the source of the row, provided that the row has one.
   */
  showSource: boolean;
  onOpen: () => void;
  onRevise: () => void;
  /**
   * Called by the payment button only when the step is NOTICE_STEP; other steps go to a payment
   * route.
   */
  onNotice: () => void;
};

export function TrackingCard({ row, showSource, onOpen, onRevise, onNotice }: TrackingCardProps) {
  const router = useRouter();
  const { color, component, space } = useTheme();
  const { orderHeaderId: id } = row;
  const number = requestNumberOf(row);
  // A title of blanks trims to an empty string and counts as missing. The seller then moves up
  // into the heading and the line below is dropped, so the name doesn't appear twice.
  const title = row.title?.trim();
  // An empty name also falls back to MISSING, which the ?? operator wouldn't do.
  const seller = row.sellerBusinessName || MISSING;
  // Serves both as the button's text and as the key to its action, since it is compared with
  // NOTICE_STEP below. A falsy value means no payment button.
  const payStep = buyerPaymentStepLabel(row);
  // Two checks work together: isRevisionCandidate decides whether the button appears at all, this
  // one whether it can be pressed. A candidate that fails here sees a disabled button with the
  // reason under it.
  const canRevise = canRequestRevision(row);
  // The buttons stand outside the Pressable, so that pressing one doesn't open the request and
  // screen readers reach each of them separately.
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
          <AppText {...DIRECTION.ltr} variant="caption" tone="secondary">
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

/**
 * Builds the badges in display order: state, source, needed action, campaign. The first three drop
 * out when they don't apply, but the campaign always gives one, so the list is never empty. A
 * rejected row from "tejor" with showSource, no needed action and no campaign gives a warning, an
 * accent and a neutral badge.
 */
function badgesOf(row: TrackingRow, showSource: boolean): { label: string; tone: Tone; testID?: string }[] {
  const { orderHeaderId, orderStateStr: state, isRejected, trackingSource: source } = row;
  // A title of blanks counts as no campaign.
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

/**
 * The titles take the room that the icon and number leave, and minWidth 0 lets a long title shrink
 * and wrap rather than push the number out.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-start' },
  titles: { flex: 1, minWidth: 0 },
  badges: { flexDirection: 'row', flexWrap: 'wrap' },
  // The name of a campaign can be longer than the card is wide.
  badge: { maxWidth: '100%', overflow: 'hidden' },
});
