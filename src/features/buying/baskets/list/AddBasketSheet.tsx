/*
 * Shows the sheet in which a buyer makes a basket, and saves it. The choices live in
 * `useBasketForm`; the sheet draws them, and `useSaveBasket` turns the same form into one of two
 * requests: a purchase with the campaign when `offer` is set, a plain basket otherwise. Its
 * problem texts and busy flag flow back into the footer and the inputs. A success closes the sheet
 * through `onClose`; a failure leaves it open with a message.
 */
import { useState } from 'react';
import { AppText } from '@/design/AppText';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast } from '@/design/feedback/toast';
import { showMistake } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { useAnswerTo } from '@/design/inputs/useAnswerTo';
import { SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { SaveFooter } from '@/design/sheets/SaveFooter';
import type { BuyingKind } from '../../../orders/kinds';
import { kindLabel } from '../../../orders/kinds';
import { messageOf } from '../../campaigns/openBasket';
import { useBuyWithCampaign } from '../../campaigns/queries';
import { useAddBasket } from '../queries';
import { BASKET_TITLE_MAX } from '../records';
import { useBasketForm } from './basketForm';
import { CampaignPickList } from './CampaignPickList';

const TEXTS = {
  title: 'افزودن سبد خرید',
  save: 'افزودن سبد خرید',
  store: 'فروشنده خود را انتخاب کنید',
  noStores: 'فروشنده‌ای برای خرید در دسترس نیست.',
  storeRequired: 'انتخاب فروشنده الزامی است.',
  basketTitle: 'عنوان سبد',
  titleExample: 'مثلا خرید ماهانه',
  campaignHasNoList: 'سبد طرح فروش لیست پیش‌فرض ندارد',
  list: 'انتخاب اقلام از لیست پیش‌فرض خرید',
  source: 'تأمین از منبع',
  sourceHint: 'بدون انتخاب، از موجودی انبار فروشنده تأمین می‌شود.',
  added: 'سبد خرید افزوده شد.',
  addedWithCampaign: 'سبد خرید با طرح فروش افزوده شد.',
  failed: 'سبد ساخته نشد؛ دوباره تلاش کنید.',
  campaignFailed: 'افزودن سبد با طرح انجام نشد.',
} as const;

/**
 * The keys do double duty: `choiceOf` builds `storeOptions`, `listOptions` and `sourceOptions`
 * from them, so a new key needs options of that name in the form.
 */
const CHOICES = {
  store: {
    searchPlaceholder: 'جستجوی فروشنده',
    listTitle: 'فروشنده‌ها',
    emptyText: 'فروشنده‌ای پیدا نشد.',
  },
  list: { searchPlaceholder: 'جستجوی لیست', listTitle: 'لیست‌های فروشنده', emptyText: 'لیستی پیدا نشد.' },
  source: { searchPlaceholder: 'جستجوی منبع', listTitle: 'منبع‌های تأمین', emptyText: 'منبعی پیدا نشد.' },
} as const;

export function AddBasketSheet({ kind, onClose }: { kind: BuyingKind; onClose: () => void }) {
  const form = useBasketForm(kind);
  const { store, offer } = form;
  const { missingStore, message, isBusy, save } = useSaveBasket(kind, form, onClose);
  // The list works with arrays, the form with one value or null: an empty selection is passed on
  // as null, which clears the choice. Changes are ignored while a save runs, so that the form
  // keeps showing what was sent.
  const choiceOf = (
    name: keyof typeof CHOICES,
    value: string | null,
    onChange: (value: string | null) => void,
  ) => (
    <SearchableChoiceList
      mode="single"
      testID={`basket-add-${name}`}
      options={form[`${name}Options`]}
      selected={value ? [value] : []}
      onChange={([next]) => !isBusy && onChange(next ?? null)}
      {...CHOICES[name]}
    />
  );

  // With an offer the title is the campaign's and locked, and the list section gives way to a
  // note; the source can be picked either way. If there are no stores to choose from, the missing
  // store is told in the footer alone.
  return (
    <BottomSheet
      visible
      testID="sheet-basket-add"
      title={`${TEXTS.title} ${kindLabel(kind)}`}
      onClose={onClose}
      busy={isBusy}
      footer={
        <SaveFooter
          testID="btn-basket-add-save"
          title={TEXTS.save}
          problem={missingStore ?? message}
          problemTestID="basket-add-error"
          busy={isBusy}
          onSave={save}
        />
      }
    >
      <FormSection title={TEXTS.store} required error={form.storeOptions.length ? missingStore : null}>
        {form.areStoresLoading ? (
          <Skeleton height={120} />
        ) : form.storeOptions.length ? (
          choiceOf('store', store, form.pickStore)
        ) : (
          <AppText tone="muted">{TEXTS.noStores}</AppText>
        )}
      </FormSection>
      {form.campaigns.length > 0 && (
        <CampaignPickList
          testID="select-basket-add-campaign"
          campaigns={form.campaigns}
          value={offer?.campaign.salesCampaignId ?? null}
          onChange={form.pickCampaign}
          disabled={isBusy}
        />
      )}
      <TextField
        testID="input-basket-add-title"
        label={TEXTS.basketTitle}
        placeholder={TEXTS.titleExample}
        maxLength={BASKET_TITLE_MAX}
        returnKeyType="done"
        editable={!offer && !isBusy}
        value={offer ? offer.campaign.title : form.title}
        onChangeText={form.setTitle}
      />
      {store && offer && (
        <AppText testID="basket-add-no-list" variant="caption" tone="muted">
          {TEXTS.campaignHasNoList}
        </AppText>
      )}
      {store && !offer && form.listOptions.length > 0 && (
        <FormSection title={TEXTS.list}>{choiceOf('list', form.list, form.setList)}</FormSection>
      )}
      {store && form.sourceOptions.length > 0 && (
        <FormSection title={TEXTS.source}>
          <AppText variant="caption" tone="muted">
            {TEXTS.sourceHint}
          </AppText>
          {choiceOf('source', form.source, form.setSource)}
        </FormSection>
      )}
    </BottomSheet>
  );
}

function useSaveBasket(kind: BuyingKind, form: ReturnType<typeof useBasketForm>, onSaved: () => void) {
  // Stays true after the first press, so a missing store is pointed out only once saving was
  // tried, and again whenever the store is cleared.
  const [attempted, setAttempted] = useState(false);
  const [refusal, setRefusal] = useState<string | null>(null);
  const addBasket = useAddBasket(kind);
  const buyWithCampaign = useBuyWithCampaign();
  const { store, offer, list, source, title } = form;
  // The refusal goes in together with the inputs it was an answer to; an input added to the
  // requests belongs in this list too.
  const message = useAnswerTo([store, offer?.campaign.salesCampaignId, list, source, title], refusal);

  const save = async () => {
    setAttempted(true);
    // Cleared before the store is checked, so that an old refusal doesn't outlast a new press.
    setRefusal(null);
    if (!store) return showMistake();
    try {
      if (offer) {
        // Neither the typed title nor a picked list is sent here; the title is that of the
        // campaign.
        await buyWithCampaign.mutateAsync({
          sellerOwnerId: offer.sellerOwnerId,
          ownerNetworkId: store,
          salesCampaignId: offer.campaign.salesCampaignId,
          campaignTitle: offer.campaign.title,
          requestedOwnerSourceId: source,
          forceNew: true,
        });
      } else {
        await addBasket.mutateAsync({
          kind,
          ownerNetworkId: store,
          defaultListHeaderId: list,
          requestedOwnerSourceId: source,
          title,
        });
      }
    } catch (error) {
      // `offer` is the one from the render in which save was pressed, so the fallback text fits
      // the request that failed.
      setRefusal(messageOf(error, offer ? TEXTS.campaignFailed : TEXTS.failed));
      return;
    }
    // Outside the `try`, so an error thrown while closing isn't reported as a basket that could
    // not be made, which would invite a second one.
    showToast(offer ? TEXTS.addedWithCampaign : TEXTS.added);
    onSaved();
  };

  // `missingStore` is worked out from the store at each render, so it vanishes as soon as one is
  // picked.
  return {
    missingStore: attempted && !store ? TEXTS.storeRequired : null,
    message: message ?? null,
    isBusy: addBasket.isPending || buyWithCampaign.isPending,
    save,
  };
}
