/*
 * Shows in a bottom sheet how far a basket has come in its sales campaign, previews the discount,
 * and redeems or removes a purchase voucher. The outer component holds the typed code and both
 * mutations, and the inner one is rendered only while the sheet is open and the seller is known.
 * Those mutations travel down as props, and their errors meet in a single footer message. A basket
 * with a voucher gets the row that removes it, and one without gets the entry form, so the two
 * never stand together.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { arrayOf } from '@/core/http/replies';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { withoutRial } from '@/design/format/texts';
import { TextField } from '@/design/inputs/TextField';
import { Badge } from '@/design/layout/Badge';
import { FieldArea } from '@/design/layout/typedField';
import { MdiIcon } from '@/design/MdiIcon';
import { SelectField } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { ProgressTrack } from '../../../orders/campaigns/ProgressTrack';
import type { BasketCampaign, CampaignPreview, PreviewedCampaign } from '../../../orders/campaigns/records';
import {
  averageDiscountPercentOf,
  averageDiscountText,
  buyerCampaignCreditNote,
  type CampaignProgressView,
  ESTIMATE_LABEL,
  type ProgressBarView,
  progressView,
} from '../../../orders/campaigns/rules';
import { voucherCodeOf } from '../../campaigns/api';
import {
  useBasketCampaign,
  useBuyerPreview,
  useBuyerVouchers,
  useRedeemVoucher,
  useSellerOfNetwork,
} from '../../campaigns/queries';

/**
 * The voucher and basis labels end in a space because the value is joined straight onto them.
 */
const TEXTS = {
  title: 'طرح این سبد',
  voucher: 'بن خرید: ',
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

type BasketCampaignSheetProps = {
  orderHeaderId: string;
  storeId: string;
  isOpen: boolean;
  onClose: () => void;
};

/** The progress of a basket's campaign, its discount ahead of time, and its purchase voucher. */
export function BasketCampaignSheet({ orderHeaderId, storeId, isOpen, onClose }: BasketCampaignSheetProps) {
  // The campaign requests need the owner behind the network id. Until it is found this is falsy,
  // and the sheet stays away even when isOpen is true.
  const seller = useSellerOfNetwork(storeId);
  // While the campaign is being read an empty record stands in for it, so there is no title, no
  // progress and no voucher, and the entry form is what shows.
  const campaign = useBasketCampaign(orderHeaderId).data ?? {};
  // Here, so that they outlive a closing.
  const [code, setCode] = useState('');
  // The order is bound here, so mutate takes just the code; null asks for the registered voucher
  // to be removed.
  const redeem = useRedeemVoucher(orderHeaderId);
  // Nothing in this component resets the preview, so closing the sheet does not by itself take
  // away its last result.
  const preview = useBuyerPreview();
  return (
    <SheetHolder sheet={isOpen && seller}>
      {(sellerOwnerId) => (
        <CampaignSheet
          seller={sellerOwnerId}
          orderHeaderId={orderHeaderId}
          campaign={campaign}
          code={code}
          onCode={(typed) => {
            // An error is the one state that is reset. A request under way keeps its state, since
            // the buttons and the field are locked by it.
            setCode(typed);
            // The reason was that of another code.
            if (redeem.isError) redeem.reset();
          }}
          redeem={redeem}
          preview={preview}
          onClose={onClose}
        />
      )}
    </SheetHolder>
  );
}

type CampaignSheetProps = {
  seller: string;
  orderHeaderId: string;
  campaign: BasketCampaign;
  /** The voucher code as it is typed. */
  code: string;
  /**
   * Also clears the error of the last redeem, so every change of the text has to go through it,
   * including the emptying after a success.
   */
  onCode: (code: string) => void;
  /**
   * Its variables hold the last value sent, a code or null for a removal, and the failure check
   * compares them with the stored voucher.
   */
  redeem: ReturnType<typeof useRedeemVoucher>;
  preview: ReturnType<typeof useBuyerPreview>;
  onClose: () => void;
};

function CampaignSheet({
  seller,
  orderHeaderId,
  campaign,
  code,
  onCode,
  redeem,
  preview,
  onClose,
}: CampaignSheetProps) {
  // Null when there is no progress to show, hence the optional chaining wherever it is read.
  const view = progressView(campaign.progress);
  const { color } = useTheme();
  // One whose answer was lost may have been stored all the same.
  const asked = redeem.variables && voucherCodeOf(redeem.variables);
  // An error counts only while the basket differs from what was asked. If the request for A fails
  // but the campaign, read again, carries A, both sides are A and no message appears; if it
  // carries no voucher, A differs from null and the message stays. A failed removal compares null
  // with the code still registered. The "|| null" on both sides makes undefined, null and an empty
  // code equal.
  const hasFailed = redeem.isError && (campaign.voucherCode || null) !== (asked || null);
  // When both requests have failed, the footer gives the reason of the redeem, and that of the
  // preview shows once the redeem error is gone. The typed code is emptied only on success, so a
  // refused one stays in the field to be corrected, and redeeming a listed voucher leaves the
  // typed text alone. Reasons are keyed by their own text, so they have to differ from each other.
  return (
    <BottomSheet
      visible
      testID="sheet-basket-campaign"
      title={TEXTS.title}
      onClose={onClose}
      footer={
        (hasFailed || preview.isError) && (
          <InlineMessage
            tone="danger"
            text={shownText(hasFailed ? redeem.error : preview.error, TEXTS.failed)}
          />
        )
      }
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
          onCode={onCode}
          isBusy={redeem.isPending}
          onRedeem={(chosen) => redeem.mutate(chosen)}
          onRedeemTyped={() => redeem.mutate(code, { onSuccess: () => onCode('') })}
        />
      )}
      {view?.reasons.map((reason) => (
        <AppText key={reason} variant="caption" style={{ color: color.statusWarningText }}>
          {reason}
        </AppText>
      ))}
      {preview.isSuccess && <PreviewResult preview={preview.data} />}
    </BottomSheet>
  );
}

/**
 * The parent works out the view once and passes it on, because it needs the reasons in it as well.
 */
type DetailsProps = { campaign: BasketCampaign; view: CampaignProgressView | null };

/**
 * Each part depends on its own value, so a campaign with a title but no progress shows the title
 * without any bar. Group bars are keyed by their text, so two groups of one campaign must not read
 * the same.
 */
function CampaignProgressDetails({ campaign, view }: DetailsProps) {
  const { color } = useTheme();
  const creditNote = buyerCampaignCreditNote(campaign);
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
 * A group bar differs from the main ones by the tone of its caption alone; the track is drawn the
 * same way.
 */
function ProgressBar({ bar, isGroup = false }: { bar: ProgressBarView; isGroup?: boolean }) {
  const { color, space } = useTheme();
  return (
    <View style={{ gap: space[1] }}>
      <AppText variant="caption" tone={isGroup ? 'secondary' : 'primary'}>
        {bar.text}
      </AppText>
      <ProgressTrack bar={bar} background={color.bgSurfaceSunken} />
    </View>
  );
}

type RegisteredVoucherProps = { code: string; isBusy: boolean; onRemove: () => void };

/**
 * The button is a bare icon, so its accessibility label is what names it to a screen reader. The
 * 22 unit icon with a hitSlop of 8 on each side takes touches over 38 units.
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

type VoucherEntryProps = {
  seller: string;
  code: string;
  onCode: (code: string) => void;
  isBusy: boolean;
  /**
   * Receives the value of a voucher picked from the list.
   */
  onRedeem: (code: string) => void;
  /**
   * Takes no argument, because the parent holds the typed text and has to empty it after a
   * success.
   */
  onRedeemTyped: () => void;
};

/**
 * The select works as a command and not as a stored choice: its value stays null, and picking a
 * voucher sends it at once, while an empty choice is ignored. The button for the typed code needs
 * more than blanks, since the text is trimmed for that check.
 */
function VoucherEntry({ seller, code, onCode, isBusy, onRedeem, onRedeemTyped }: VoucherEntryProps) {
  const { space } = useTheme();
  // A list still loading or failed counts as empty, so the select is left out and typing a code
  // remains possible.
  const vouchers = useBuyerVouchers(seller).data ?? [];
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
      <FieldArea style={{ gap: space[3] }}>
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
      </FieldArea>
    </View>
  );
}

/**
 * A successful preview may still be null, which is told as a basket without goods to preview and
 * not as an error.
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
  // The sentence below writes the currency after each amount itself, so a unit left in these texts
  // would appear twice.
  const discount = withoutRial(preview.totalDiscountStr ?? '');
  const net = withoutRial(preview.totalNetStr ?? '');
  // It is joined directly to the currency word, so any separator before it has to come with the
  // text.
  const average = averageDiscountText(averageDiscountPercentOf(preview));
  // Gives one line for each reason of each campaign that was not applied: title X with reasons a
  // and b becomes "X: a" and "X: b". An applied campaign adds nothing, even if it carries reasons.
  // The finished line is also the key of its row.
  const refusals = arrayOf<PreviewedCampaign>(preview.campaigns).flatMap(({ title, applied, reasons }) =>
    applied ? [] : arrayOf<string>(reasons).map((reason) => `${title ?? ''}: ${reason}`),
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

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center' },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
  },
});
