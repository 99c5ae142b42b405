/*
 * Shows the sales campaign of an order in a bordered panel: title, voucher, discounts, a warning
 * when it is not active today, a credit note and the progress towards its conditions. The panel
 * derives its texts from the order's state through the campaign rules and leaves out parts that
 * have nothing to say. Progress then lays out the prepared view, with ProgressBar pairing a text
 * with its track. No state is kept and nothing is changed here.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon } from '@/design/MdiIcon';
import { fonts, useTheme } from '@/design/theme';
import { ProgressTrack } from '../../orders/campaigns/ProgressTrack';
import {
  buyerCampaignCreditNote,
  type CampaignProgressView,
  ESTIMATE_LABEL,
  type ProgressBarView,
  progressView,
} from '../../orders/campaigns/rules';
import type { OrderCampaign } from './records';
import { campaignDiscountLines, NOT_ACTIVE_TODAY } from './texts';

const TEXTS = {
  panel: 'طرح فروش و بن خرید',
  progress: 'پیشرفت حداقل خرید طرح',
  // The caller passes a placeholder for an empty title, so this line is always drawn, unlike the
  // voucher line.
  campaign: (title: string) => `طرح فروش: ${title}`,
  voucher: (code: string) => `بن خرید: ${code}`,
  basis: (basis: string) => `مبنا: ${basis}`,
} as const;

/** What the sales campaign of an order gives, and what it still asks for. */
export function OrderCampaignPanel({ state }: { state: OrderCampaign }) {
  const { color, radius, space } = useTheme();
  // An absent campaignActiveToday is falsy and therefore brings up the warning, the same as false.
  const { campaignTitle, voucherCode, voucherAmountStr, campaignActiveToday, progress } = state;
  // Can be empty, as for a progress without content; the whole progress section is then left out.
  const view = progressView(progress);
  const creditNote = buyerCampaignCreditNote(state);
  // Carries its own leading space and brackets, so it can be appended as it is: '2,000' becomes '
  // (۲,۰۰۰ ریال)'. Without an amount it is empty and the voucher line ends after the code. It
  // shows only together with a voucher code.
  const voucherAmount = voucherAmountStr ? ` (${toPersianDigits(withRial(voucherAmountStr))})` : '';
  return (
    <View
      testID="sale-campaign"
      role="group"
      aria-label={TEXTS.panel}
      style={{
        gap: space[2],
        padding: space[3],
        borderWidth: 1,
        borderRadius: radius.lg,
        borderColor: color.statusSuccessBorder,
        backgroundColor: color.bgSurface,
      }}
    >
      <View style={[styles.row, { gap: space[2] }]}>
        <MdiIcon name="tag-multiple-outline" size={20} color={color.statusSuccessText} />
        <AppText variant="label" style={[styles.title, { color: color.statusSuccessText }]}>
          {TEXTS.campaign(campaignTitle || MISSING)}
        </AppText>
      </View>
      {!!voucherCode && <AppText variant="caption">{TEXTS.voucher(voucherCode) + voucherAmount}</AppText>}
      {campaignDiscountLines(state).map((line) => (
        <AppText key={line} variant="caption">
          {toPersianDigits(line)}
        </AppText>
      ))}
      {!campaignActiveToday && (
        <AppText variant="caption" role="alert" style={{ color: color.statusWarningText }}>
          {NOT_ACTIVE_TODAY}
        </AppText>
      )}
      {creditNote && (
        <AppText variant="caption" tone="muted">
          {creditNote}
        </AppText>
      )}
      {view && <Progress view={view} />}
    </View>
  );
}

/**
 * Takes a view that is already worded and computed. The top row exists only if there is a basis or
 * an estimate badge, so that no empty row adds a gap.
 */
function Progress({ view }: { view: CampaignProgressView }) {
  const { color, space } = useTheme();
  // Main and quantity are optional and turn bold once reached; group bars stay in normal weight.
  // Groups are keyed by index and text because two may read the same, while reasons are keyed by
  // text alone and so need to be distinct.
  const { basis, isEstimate, main, quantity, groups, reasons } = view;
  return (
    <View role="group" aria-label={TEXTS.progress} style={{ gap: space[2] }}>
      {(basis || isEstimate) && (
        <View style={[styles.row, styles.wrap, { gap: space[2] }]}>
          {basis && (
            <AppText variant="caption" tone="muted">
              {TEXTS.basis(basis)}
            </AppText>
          )}
          {isEstimate && <Badge testID="sale-campaign-estimate" tone="warning" label={ESTIMATE_LABEL} />}
        </View>
      )}
      {main && <ProgressBar bar={main} isBold={main.reached} />}
      {quantity && <ProgressBar bar={quantity} isBold={quantity.reached} />}
      {groups.map((group, index) => (
        <ProgressBar key={`${index} ${group.text}`} bar={group} />
      ))}
      {reasons.map((reason) => (
        <AppText key={reason} variant="caption" style={{ color: color.statusWarningText }}>
          {reason}
        </AppText>
      ))}
    </View>
  );
}

/**
 * Bold is set through the font family, not a weight. When isBold is false the style is false,
 * which React Native ignores.
 */
function ProgressBar({ bar, isBold = false }: { bar: ProgressBarView; isBold?: boolean }) {
  const { color, space } = useTheme();
  return (
    <View style={{ gap: space[1] }}>
      <AppText variant="caption" style={isBold && { fontFamily: fonts.bold }}>
        {bar.text}
      </AppText>
      <ProgressTrack bar={bar} background={color.bgCanvas} />
    </View>
  );
}

/**
 * wrap is kept apart from row because only the line with basis and badge may break; the heading
 * stays on one row and its title takes the remaining width.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  wrap: { flexWrap: 'wrap' },
  title: { flex: 1 },
});
