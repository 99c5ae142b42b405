/*
 * Shows where a basket stands with its sales campaign or its voucher, as a strip that opens a
 * bottom sheet when pressed. BasketCampaignCard reads the campaign and decides whether the
 * requested variant has anything to draw. CampaignState then owns the open flag, the typed code
 * and two requests, one that sets or clears the voucher and one that previews the discount.
 * Progress is worked out once per render, so strip and sheet speak from the same figures. The
 * voucher parts of the sheet report back through callbacks and leave the requests to
 * CampaignState.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import {
  AppButton,
  AppText,
  Badge,
  BottomSheet,
  InlineMessage,
  Marquee,
  SelectField,
  showToast,
  TextField,
  useTheme,
} from '@/design';
import { formatMoney, formatMoneyCompact } from '@/design/format/money';
import { MdiIcon } from '@/design/MdiIcon';
import {
  useBasketCampaign,
  useBuyerPreview,
  useBuyerVouchers,
  useRedeemVoucher,
  useSellerOfNetwork,
} from '../campaigns/queries';
import type { BasketCampaign, CampaignPreview } from '../campaigns/records';
import {
  averageDiscountPercentOf,
  averageDiscountText,
  basketCreditNote,
  CAMPAIGN_ITEM_NO_DELETE,
  type CampaignProgressView,
  ESTIMATE_LABEL,
  type ProgressBarView,
  progressView,
} from '../campaigns/rules';
import { withoutRial } from '../rules';
import { failureText } from './failureText';

const TEXTS = {
  title: 'طرح این سبد',
  details: 'جزئیات طرح',
  noDelete: 'راهنمای حذف کالای طرح',
  voucher: 'بن خرید: ',
  voucherRegistered: 'بن ثبت شده',
  estimate: ' · تخمینی',
  basis: 'مبنا: ',
  preview: 'پیش‌نمایش تخفیف',
  nothingToPreview: 'سبد کالایی برای پیش‌نمایش ندارد.',
  removeVoucher: 'برداشتن بن خرید',
  vouchers: 'بن‌های شما',
  chooseVoucher: 'انتخاب بن',
  code: 'کد بن',
  redeem: 'ثبت بن',
  failed: 'عملیات طرح فروش انجام نشد.',
} as const;

type BasketCampaignCardProps = {
  orderHeaderId: string;
  storeId: string;
  /** The row shows a basket of a campaign, the card one that has a voucher alone. */
  variant?: 'card' | 'row';
};

/** How far the basket has come towards the minimum of its campaign, in one line. */
export function minimumLabel(campaign: BasketCampaign, view: CampaignProgressView | null): string | null {
  // A campaign without progress leaves these undefined; the amounts that are printed then fall
  // back to 0 through the helper below.
  const { minAmount, remainingAmount, minQty, remainingQty, eligibleAmount } = campaign.progress ?? {};
  const tail = view?.isEstimate ? TEXTS.estimate : '';
  const amount = (value: number | null | undefined) => formatMoney(value ?? 0);
  // The unmet amount comes before the unmet quantity, so a basket short of both mentions the money
  // alone. With a minimum of 5,000,000 and 1,200,000 remaining, the line gives the minimum in
  // compact form and the remainder in full.
  if (view?.main && !view.main.reached) {
    return `حداقل خرید: ${formatMoneyCompact(minAmount ?? 0)} ریال (${amount(remainingAmount)} ریال تا تکمیل شدن حداقل خرید)${tail}`;
  }
  // Reached only when the amount is met or the campaign sets none.
  if (view?.quantity && !view.quantity.reached) {
    return `حداقل تعداد: ${amount(minQty)} عدد (${amount(remainingQty)} عدد تا تکمیل شدن حداقل تعداد)${tail}`;
  }
  // At this point a bar that exists has been reached, so one test for either is enough. The group
  // bars are not consulted here; they appear in the sheet.
  if (view?.main || view?.quantity) {
    return `حداقل خرید تکمیل شد. (ارزش خالص سبد: ${amount(eligibleAmount)} ریال)${tail}`;
  }
  // Without bars there is nothing to measure. A voucher that has a campaign title is confirmed as
  // registered. One without a title gives null, since the headline already shows its code.
  return campaign.voucherCode && campaign.campaignTitle ? TEXTS.voucherRegistered + tail : null;
}

/** Where the basket stands with its sales campaign and its purchase voucher. */
export function BasketCampaignCard({ orderHeaderId, storeId, variant = 'card' }: BasketCampaignCardProps) {
  // Both hooks run before the early returns, because React needs the same hooks in the same order
  // on every render.
  const seller = useSellerOfNetwork(storeId);
  const campaign = useBasketCampaign(orderHeaderId).data;
  // An empty id counts as no campaign, just like null.
  const hasCampaign = !!campaign?.salesCampaignId;
  // Draws nothing until the seller and the campaign are both known, nor for a basket that has
  // neither campaign nor voucher.
  if (!seller || !campaign || !(hasCampaign || campaign.voucherCode)) return null;
  // The variants exclude each other: a basket with a campaign passes only as 'row', one with just
  // a voucher only as 'card'. A screen can thus mount both in different places and get one strip
  // at most.
  if (hasCampaign !== (variant === 'row')) return null;
  return (
    <CampaignState seller={seller} orderHeaderId={orderHeaderId} campaign={campaign} variant={variant} />
  );
}

type CampaignStateProps = {
  seller: string;
  orderHeaderId: string;
  campaign: BasketCampaign;
  variant: 'card' | 'row';
};

/**
 * Draws the strip and, while open, the sheet, and passes the outcome of the requests down to both
 * voucher parts. It is mounted only with a seller and a campaign at hand, so neither needs a null
 * check here.
 */
function CampaignState({ seller, orderHeaderId, campaign, variant }: CampaignStateProps) {
  const { color } = useTheme();
  const [isOpen, setIsOpen] = useState(false);
  // Here and not in the sheet, so that they outlive it.
  const [code, setCode] = useState('');
  // Registering and removing go through this one mutation, with null standing for removal. Its
  // pending flag therefore locks whichever voucher control is showing.
  const redeem = useRedeemVoucher(orderHeaderId);
  const preview = useBuyerPreview();

  const view = progressView(campaign.progress);
  const label = minimumLabel(campaign, view);
  // Falls back to the voucher code when the campaign has no title.
  const headline = campaign.campaignTitle
    ? `★ ${campaign.campaignTitle}`
    : TEXTS.voucher + (campaign.voucherCode ?? '');
  // Props common to both variants. The strip's visible text is hidden from screen readers, so
  // pressLabel has to carry the headline and the progress line itself. A single open reason is
  // enough to turn the tint from success to warning; a missing view counts as having none.
  const strip = {
    label,
    tint: view?.reasons.length ? color.statusWarningText : color.statusSuccessText,
    pressLabel: `${TEXTS.title}: ${headline}${label ? `، ${label}` : ''}. جزئیات`,
    onPress: () => setIsOpen(true),
  };

  // The sheet is mounted only while open. It offers either removal of the registered voucher or
  // entry of a new one, never both. A typed code is cleared only after it was accepted, so a
  // refused one stays in the field for correction. An empty campaign id goes to the preview as
  // null. If both requests have failed, the voucher's error is the one shown.
  return (
    <>
      {variant === 'row' ? (
        <CampaignRow {...strip} />
      ) : (
        <VoucherCard {...strip} title={campaign.campaignTitle || headline} />
      )}
      {isOpen && (
        <BottomSheet
          visible
          testID="sheet-basket-campaign"
          title={TEXTS.title}
          onClose={() => setIsOpen(false)}
        >
          <CampaignProgressDetails campaign={campaign} view={view} />
          <View style={styles.actions}>
            <AppButton
              testID="btn-basket-campaign-preview"
              variant="secondary"
              title={TEXTS.preview}
              loading={preview.isPending}
              onPress={() =>
                preview.mutate({
                  sellerOwnerId: seller,
                  orderHeaderId,
                  salesCampaignId: campaign.salesCampaignId || null,
                })
              }
            />
            {!!campaign.voucherCode && (
              <RegisteredVoucher
                code={campaign.voucherCode}
                isBusy={redeem.isPending}
                onRemove={() => redeem.mutate(null)}
              />
            )}
          </View>
          {!campaign.voucherCode && (
            <VoucherEntry
              seller={seller}
              code={code}
              onCode={setCode}
              isBusy={redeem.isPending}
              onRedeem={(chosen) => redeem.mutate(chosen)}
              onRedeemTyped={() => redeem.mutate(code, { onSuccess: () => setCode('') })}
            />
          )}
          {view?.reasons.map((reason) => (
            <AppText key={reason} variant="caption" style={{ color: color.statusWarningText }}>
              {reason}
            </AppText>
          ))}
          {preview.isSuccess && <PreviewResult preview={preview.data} />}
          {(redeem.isError || preview.isError) && (
            <InlineMessage tone="danger" text={failureText(redeem.error ?? preview.error, TEXTS.failed)} />
          )}
        </BottomSheet>
      )}
    </>
  );
}

/**
 * What CampaignState hands to either variant; label is null when there is no progress to tell.
 */
type StripProps = { label: string | null; tint: string; pressLabel: string; onPress: () => void };

/**
 * The press layer fills only the inner view that holds the text. The info button stands beside
 * that view, so it keeps its own presses and shows a toast instead of opening the sheet. With no
 * label the row still invites a press with the general details text.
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
      <View style={styles.fill}>
        <View aria-hidden style={[styles.line, { gap: space[2] }]}>
          <MdiIcon name="cart-outline" size={18} color={tint} />
          <StripText testID="basket-campaign-min" text={label ?? TEXTS.details} color={tint} small />
          <MdiIcon name="chevron-left" size={18} color={tint} />
        </View>
        <PressLayer label={pressLabel} onPress={onPress} />
      </View>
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
 * The tint colours only the progress line, while title and frame keep the success colours. That
 * line is left out when label is null. The press layer comes last among the children so that it
 * lies on top of the card.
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
 * Feeds the marquee a single item, for which the testID doubles as the id; two strips of text in
 * one variant therefore need different testIDs.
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

type DetailsProps = { campaign: BasketCampaign; view: CampaignProgressView | null };

/**
 * Lists title, credit note and basis, then the bars from overall to group level. A null view
 * leaves only the title and the credit note. Group bars are keyed by their text, so React tells
 * them apart by that text alone.
 */
function CampaignProgressDetails({ campaign, view }: DetailsProps) {
  const { color } = useTheme();
  const creditNote = basketCreditNote(campaign);
  return (
    <>
      {!!campaign.campaignTitle && (
        <AppText variant="label" style={{ color: color.statusSuccessText }}>
          {`★ ${campaign.campaignTitle}`}
        </AppText>
      )}
      {creditNote && (
        <AppText testID="basket-campaign-credit" variant="caption" tone="muted">
          {creditNote}
        </AppText>
      )}
      {view?.basis && (
        <AppText testID="basket-campaign-basis" variant="caption" tone="muted">
          {TEXTS.basis + view.basis}
        </AppText>
      )}
      {view?.isEstimate && <Badge testID="basket-campaign-estimate" tone="warning" label={ESTIMATE_LABEL} />}
      {view?.main && <ProgressBar bar={view.main} />}
      {view?.quantity && <ProgressBar bar={view.quantity} />}
      {view?.groups.map((bar) => (
        <ProgressBar key={bar.text} bar={bar} isGroup />
      ))}
    </>
  );
}

/**
 * Draws one track inside another, the inner one as wide as the percentage: 76 fills 76% of the
 * outer. The value is used as it comes, so keeping it between 0 and 100 is up to whoever builds
 * the bar. The colour follows the reached flag and not the width.
 */
function ProgressBar({ bar, isGroup = false }: { bar: ProgressBarView; isGroup?: boolean }) {
  const { color, space } = useTheme();
  return (
    <View style={{ gap: space[1] }}>
      <AppText variant="caption" tone={isGroup ? 'secondary' : 'primary'}>
        {bar.text}
      </AppText>
      <View style={[styles.track, { backgroundColor: color.bgSurfaceSunken }]}>
        <View
          style={[
            styles.track,
            {
              width: `${bar.percent}%`,
              backgroundColor: bar.reached ? color.statusSuccessText : color.accentDefault,
            },
          ]}
        />
      </View>
    </View>
  );
}

type RegisteredVoucherProps = { code: string; isBusy: boolean; onRemove: () => void };

/**
 * While a voucher request runs, the button is disabled for presses and announced as disabled,
 * which keeps a second removal from being sent.
 */
function RegisteredVoucher({ code, isBusy, onRemove }: RegisteredVoucherProps) {
  const { color, space } = useTheme();
  return (
    <View style={[styles.line, { gap: space[2] }]}>
      <AppText variant="label">{TEXTS.voucher + code}</AppText>
      <Pressable
        testID="btn-basket-voucher-remove"
        accessibilityRole="button"
        accessibilityLabel={TEXTS.removeVoucher}
        accessibilityState={{ disabled: isBusy }}
        disabled={isBusy}
        hitSlop={8}
        onPress={onRemove}
      >
        <MdiIcon name="close-circle-outline" size={22} color={color.textSecondary} />
      </Pressable>
    </View>
  );
}

/**
 * onRedeem receives the code chosen from the list. onRedeemTyped takes none, because the typed
 * code already lives with the parent.
 */
type VoucherEntryProps = {
  seller: string;
  code: string;
  onCode: (code: string) => void;
  isBusy: boolean;
  onRedeem: (code: string) => void;
  onRedeemTyped: () => void;
};

/**
 * Offers two ways to the same request: picking one of the buyer's vouchers, which sends it at
 * once, or typing a code and pressing the button. The select keeps a null value, as a choice is
 * acted on and not stored. A code of nothing but spaces leaves the button disabled.
 */
function VoucherEntry({ seller, code, onCode, isBusy, onRedeem, onRedeemTyped }: VoucherEntryProps) {
  const { space } = useTheme();
  // While the vouchers load, or if they can't be read, the list is empty and the select stays
  // hidden; typing a code still works.
  const vouchers = useBuyerVouchers(seller, true).data ?? [];
  return (
    <View style={{ gap: space[3] }}>
      {vouchers.length > 0 && (
        <SelectField
          testID="select-basket-voucher"
          label={TEXTS.vouchers}
          placeholder={TEXTS.chooseVoucher}
          value={null}
          options={vouchers.map(({ value, label, description }) => ({ value, label, detail: description }))}
          disabled={isBusy}
          onChange={(chosen) => chosen && onRedeem(chosen)}
        />
      )}
      <TextField
        testID="input-basket-voucher-code"
        label={TEXTS.code}
        ltr
        autoCapitalize="characters"
        autoCorrect={false}
        editable={!isBusy}
        value={code}
        onChangeText={onCode}
      />
      <AppButton
        testID="btn-basket-voucher-redeem"
        variant="secondary"
        title={TEXTS.redeem}
        loading={isBusy}
        disabled={isBusy || !code.trim()}
        onPress={onRedeemTyped}
      />
    </View>
  );
}

/**
 * Rendered only after a preview succeeded, so null here is an answer and not a pending state:
 * there was nothing to preview.
 */
function PreviewResult({ preview }: { preview: CampaignPreview | null }) {
  const { space } = useTheme();
  if (!preview) {
    return (
      <AppText testID="basket-campaign-preview" variant="caption" tone="muted">
        {TEXTS.nothingToPreview}
      </AppText>
    );
  }
  // The sentence below writes the currency unit itself, hence both sums are passed through
  // withoutRial first. The average follows the unit without a space and must bring its own
  // separator.
  const discount = withoutRial(preview.totalDiscountStr ?? '');
  const net = withoutRial(preview.totalNetStr ?? '');
  const average = averageDiscountText(averageDiscountPercentOf(preview));
  // Applied campaigns add nothing; a refused one adds a line for each of its reasons. One applied
  // campaign and one refused for two reasons give two lines, both led by the refused campaign's
  // title. Missing lists count as empty.
  const refusals = (preview.campaigns ?? []).flatMap(({ title, applied, reasons }) =>
    applied ? [] : (reasons ?? []).map((reason) => `${title ?? ''}: ${reason}`),
  );
  return (
    <View testID="basket-campaign-preview" style={{ gap: space[1] }}>
      <AppText variant="label">{`تخفیف طرح: ${discount} ریال${average} · خالص: ${net} ریال`}</AppText>
      {refusals.map((refusal) => (
        <AppText key={refusal} variant="caption" tone="muted">
          {refusal}
        </AppText>
      ))}
    </View>
  );
}

/**
 * In fill, a minimum width of 0 lets long text become narrower than its content, so icons beside
 * it keep their place. The radius of info is half its side, which makes it a circle.
 */
const styles = StyleSheet.create({
  box: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  line: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
  info: { width: 22, height: 22, borderRadius: 11, alignItems: 'center', justifyContent: 'center' },
  chevron: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center' },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
  },
  track: { height: 6, borderRadius: 3 },
});
