/*
 * Shows how a basket stands with its sales campaign or voucher, as a slim row or as a card.
 * `BasketCampaignCard` loads the campaign, decides whether its variant applies, and works out the
 * text, tint and spoken label once for both looks. `minimumLabel` turns the progress into a single
 * line. In both looks a transparent press layer lies over the scrolling text and opens the
 * details.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { showToast } from '@/design/feedback/toast';
import { formatMoney, formatMoneyCompact } from '@/design/format/money';
import { MdiIcon } from '@/design/MdiIcon';
import { Marquee } from '@/design/text/Marquee';
import { useTheme } from '@/design/theme';
import type { BasketCampaign } from '../../../orders/campaigns/records';
import {
  CAMPAIGN_ITEM_NO_DELETE,
  type CampaignProgressView,
  progressView,
} from '../../../orders/campaigns/rules';
import { useBasketCampaign, useSellerOfNetwork } from '../../campaigns/queries';

const TEXTS = {
  title: 'طرح این سبد',
  voucher: 'بن خرید: ',
  details: 'جزئیات طرح',
  noDelete: 'راهنمای حذف کالای طرح',
  voucherRegistered: 'بن ثبت شده',
  estimate: ' · تخمینی',
} as const;

type BasketCampaignCardProps = {
  orderHeaderId: string;
  /**
   * Serves to look up the seller; while none is found, the component renders nothing.
   */
  storeId: string;
  /** The row shows a basket of a campaign, the card one that has a voucher alone. */
  variant?: 'card' | 'row';
  onOpen: () => void;
};

/** How far the basket has come towards the minimum of its campaign, in one line. */
export function minimumLabel(campaign: BasketCampaign, view: CampaignProgressView | null): string | null {
  // A campaign without progress leaves all of these undefined; `amount` then formats them as 0
  // instead of failing.
  const { minAmount, remainingAmount, minQty, remainingQty, eligibleAmount } = campaign.progress ?? {};
  const tail = view?.isEstimate ? TEXTS.estimate : '';
  const amount = (value: number | null | undefined) => formatMoney(value ?? 0);
  // The cases run in order and the first match wins: an unreached amount is reported before an
  // unreached quantity. With a minimum of 1,000 and 400 remaining, the line names both numbers,
  // even if the quantity is short as well.
  if (view?.main && !view.main.reached) {
    return `حداقل خرید: ${formatMoneyCompact(minAmount ?? 0)} ریال (${amount(remainingAmount)} ریال تا تکمیل شدن حداقل خرید)${tail}`;
  }
  if (view?.quantity && !view.quantity.reached) {
    return `حداقل تعداد: ${amount(minQty)} عدد (${amount(remainingQty)} عدد تا تکمیل شدن حداقل تعداد)${tail}`;
  }
  // Reached only when no minimum is still open and at least one exists, so the completed text
  // cannot appear too early.
  if (view?.main || view?.quantity) {
    return `حداقل خرید تکمیل شد. (ارزش خالص سبد: ${amount(eligibleAmount)} ریال)${tail}`;
  }
  // No minimum to report. A voucher is mentioned only beside a campaign title, because without one
  // the headline already shows the code; otherwise null lets each look decide what to do.
  return campaign.voucherCode && campaign.campaignTitle ? TEXTS.voucherRegistered + tail : null;
}

/** Where the basket stands with its sales campaign and its purchase voucher. */
export function BasketCampaignCard({
  orderHeaderId,
  storeId,
  variant = 'card',
  onOpen,
}: BasketCampaignCardProps) {
  const { color } = useTheme();
  const seller = useSellerOfNetwork(storeId);
  const campaign = useBasketCampaign(orderHeaderId).data;
  const hasCampaign = !!campaign?.salesCampaignId;
  // Stands below the hooks, which must run on every render. A basket with neither campaign nor
  // voucher shows nothing.
  if (!seller || !campaign || !(hasCampaign || campaign.voucherCode)) return null;
  // A basket with a campaign appears only as a row, one with just a voucher only as a card. A
  // screen can therefore place both variants without showing the same basket twice.
  if (hasCampaign !== (variant === 'row')) return null;

  const view = progressView(campaign.progress);
  const label = minimumLabel(campaign, view);
  const headline = campaign.campaignTitle
    ? `★ ${campaign.campaignTitle}`
    : TEXTS.voucher + (campaign.voucherCode ?? '');
  // Any reason listed in the progress turns the tint to warning; without progress, or without
  // reasons, it stays at success. The spoken label contains the headline, which the row itself
  // does not display.
  const strip = {
    label,
    tint: view?.reasons.length ? color.statusWarningText : color.statusSuccessText,
    pressLabel: `${TEXTS.title}: ${headline}${label ? `، ${label}` : ''}. جزئیات`,
    onPress: onOpen,
  };
  return variant === 'row' ? (
    <CampaignRow {...strip} />
  ) : (
    <VoucherCard {...strip} title={campaign.campaignTitle || headline} />
  );
}

type StripProps = { label: string | null; tint: string; pressLabel: string; onPress: () => void };

/**
 * The order of the children matters: the press layer covers the text, and the info button comes
 * after it so that it stays on top and gets its own presses. The text is hidden from screen
 * readers because the press layer speaks for it. Without a label the row offers the details
 * instead.
 */
function CampaignRow({ label, tint, pressLabel, onPress }: StripProps) {
  const { color, radius, space } = useTheme();
  return (
    <View
      testID="basket-campaign-row"
      style={[
        styles.box,
        {
          gap: space[2],
          paddingHorizontal: space[3],
          paddingVertical: space[2],
          borderRadius: radius.lg,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <View aria-hidden style={[styles.line, styles.fill, { gap: space[2] }]}>
        <MdiIcon name="cart-outline" size={18} color={tint} />
        <StripText testID="basket-campaign-min" text={label ?? TEXTS.details} color={tint} small />
        <MdiIcon name="chevron-left" size={18} color={tint} />
      </View>
      <PressLayer label={pressLabel} onPress={onPress} />
      <Pressable
        testID="btn-basket-campaign-info"
        accessibilityRole="button"
        accessibilityLabel={TEXTS.noDelete}
        hitSlop={8}
        onPress={() => showToast(CAMPAIGN_ITEM_NO_DELETE, 'info')}
        style={[styles.info, { backgroundColor: color.bgSurfaceSunken }]}
      >
        <MdiIcon name="information-outline" size={16} color={color.textSecondary} />
      </Pressable>
    </View>
  );
}

/**
 * Has no button of its own, so the press layer comes last and covers the whole card. The second
 * line, with its cart icon, is left out when there is no label.
 */
function VoucherCard({ title, label, tint, pressLabel, onPress }: StripProps & { title: string }) {
  const { color, radius, space } = useTheme();
  return (
    <View
      style={{
        padding: space[3],
        borderWidth: 1,
        borderRadius: radius.lg,
        borderColor: color.statusSuccessBorder,
        backgroundColor: color.statusSuccessBg,
      }}
    >
      <View aria-hidden style={[styles.line, { gap: space[2] }]}>
        <MdiIcon name="medal-outline" size={24} color={color.statusSuccessText} />
        <View style={styles.fill}>
          <StripText testID="basket-campaign-title" text={title} color={color.statusSuccessText} />
          {label && (
            <View style={[styles.line, { gap: space[1] }]}>
              <MdiIcon name="cart-outline" size={14} color={tint} />
              <StripText testID="basket-campaign-min" text={label} color={tint} small />
            </View>
          )}
        </View>
        <View style={[styles.chevron, { borderRadius: radius.md, backgroundColor: color.bgSurface }]}>
          <MdiIcon name="chevron-left" size={20} color={color.statusSuccessText} />
        </View>
      </View>
      <PressLayer label={pressLabel} onPress={onPress} />
    </View>
  );
}

type StripTextProps = { text: string; color: string; small?: boolean; testID: string };

/**
 * Passes the text to the marquee as its single item. The wrapper takes the remaining width of the
 * row, so a long text cannot push the icons out.
 */
const StripText = ({ text, color, small, testID }: StripTextProps) => (
  <View style={styles.fill}>
    <Marquee
      plain
      testID={testID}
      items={[{ id: testID, label: text }]}
      textVariant={small ? 'caption' : 'label'}
      color={color}
    />
  </View>
);

/** Over the moving text, which would take the presses for itself. */
const PressLayer = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Pressable
    testID="basket-campaign-card"
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={StyleSheet.absoluteFill}
  />
);

/**
 * `minWidth: 0` lets the text area shrink below the width of its content. The info button is a
 * circle, its radius of 11 being half of 22; `hitSlop` enlarges the area that takes a press.
 */
const styles = StyleSheet.create({
  box: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  line: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
  info: { width: 22, height: 22, borderRadius: 11, alignItems: 'center', justifyContent: 'center' },
  chevron: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center' },
});
