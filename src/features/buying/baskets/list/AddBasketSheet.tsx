import { useState } from 'react';
import { AppText } from '@/design/AppText';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast } from '@/design/feedback/toast';
import { MISSING } from '@/design/format/money';
import { TextField } from '@/design/inputs/TextField';
import { SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import type { SelectOption } from '@/design/pickers/SelectField';
import { onlyOr } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { SaveFooter } from '@/design/sheets/SaveFooter';
import type { BuyingKind } from '@/features/orders/kinds';
import { kindLabel } from '@/features/orders/kinds';
import { messageOf } from '../../campaigns/openBasket';
import { useBuyWithCampaign, useMyCampaigns } from '../../campaigns/queries';
import { useAddBasket, useDefaultLists, useOwnerSources, useStores } from '../queries';
import { BASKET_TITLE_MAX } from '../records';
import { CampaignPickList } from './CampaignPickList';

const TEXTS = {
  title: 'افزودن سبد خرید',
  save: 'افزودن سبد خرید',
  store: 'فروشنده خود را انتخاب کنید',
  noStores: 'فروشنده‌ای برای خرید در دسترس نیست.',
  storeSearch: 'جستجوی فروشنده',
  stores: 'فروشنده‌ها',
  storeNotFound: 'فروشنده‌ای پیدا نشد.',
  storeRequired: 'انتخاب فروشنده الزامی است.',
  basketTitle: 'عنوان سبد',
  titleExample: 'مثلا خرید ماهانه',
  campaignHasNoList: 'سبد طرح فروش لیست پیش‌فرض ندارد',
  list: 'انتخاب اقلام از لیست پیش‌فرض خرید',
  listSearch: 'جستجوی لیست',
  lists: 'لیست‌های فروشنده',
  listNotFound: 'لیستی پیدا نشد.',
  source: 'تأمین از منبع',
  sourceHint: 'بدون انتخاب، از موجودی انبار فروشنده تأمین می‌شود.',
  sourceSearch: 'جستجوی منبع',
  sources: 'منبع‌های تأمین',
  sourceNotFound: 'منبعی پیدا نشد.',
  added: 'سبد خرید افزوده شد.',
  addedWithCampaign: 'سبد خرید با طرح فروش افزوده شد.',
  failed: 'سبد ساخته نشد؛ دوباره تلاش کنید.',
  campaignFailed: 'افزودن سبد با طرح انجام نشد.',
} as const;

const labelOf = (name: string | null | undefined) => name?.trim() || MISSING;
const listOf = (chosen: string | null | undefined) => (chosen ? [chosen] : []);

export function AddBasketSheet({ kind, onClose }: { kind: BuyingKind; onClose: () => void }) {
  const [pickedStore, setPickedStore] = useState<string | null>(null);
  const [pickedCampaign, setPickedCampaign] = useState<string | null>(null);
  const [list, setList] = useState<string | null>(null);
  const [source, setSource] = useState<string | null>(null);
  const [typedTitle, setTypedTitle] = useState('');
  const [message, setMessage] = useState('');

  const isGoods = kind === 'goods';
  const stores = useStores(true);
  const myCampaigns = useMyCampaigns(isGoods);
  const addBasket = useAddBasket(kind);
  const buyWithCampaign = useBuyWithCampaign();
  const isBusy = addBasket.isPending || buyWithCampaign.isPending;

  const offered = isGoods
    ? (myCampaigns.data ?? []).flatMap(({ sellerOwnerId, campaigns }) =>
        campaigns.map((campaign) => ({ sellerOwnerId, campaign })),
      )
    : [];
  const offerOf = (id: string | null) => offered.find(({ campaign }) => campaign.salesCampaignId === id);
  const chosen = offerOf(pickedCampaign);
  const storeOptions = (stores.data ?? [])
    .filter(({ masterOwnerId }) => !chosen || masterOwnerId === chosen.sellerOwnerId)
    .map(
      ({ ownerNetworkId, masterOwnerBusinessName }): SelectOption => ({
        value: ownerNetworkId,
        label: labelOf(masterOwnerBusinessName),
      }),
    );
  const store = onlyOr(pickedStore, storeOptions);
  const sellerOf = (id: string | null) =>
    stores.data?.find(({ ownerNetworkId }) => ownerNetworkId === id)?.masterOwnerId;
  const seller = sellerOf(store);
  const campaignOptions = offered
    .filter(({ sellerOwnerId }) => !store || sellerOwnerId === seller)
    .map(({ campaign }) => campaign);

  const lists = useDefaultLists(store).data ?? [];
  const sources = useOwnerSources(store).data ?? [];

  const pickStore = ([next]: string[]) => {
    if (!next) return;
    setPickedStore(next);
    setList(null);
    setSource(null);
    if (chosen && sellerOf(next) !== chosen.sellerOwnerId) setPickedCampaign(null);
  };

  const pickCampaign = (id: string | null) => {
    setPickedCampaign(id);
    const offer = offerOf(id);
    if (!offer) return;
    setList(null);
    if (seller === offer.sellerOwnerId) return;
    const first = stores.data?.find(({ masterOwnerId }) => masterOwnerId === offer.sellerOwnerId);
    setPickedStore(first?.ownerNetworkId ?? null);
    setSource(null);
  };

  const save = async () => {
    if (!store) {
      setMessage(TEXTS.storeRequired);
      return;
    }
    setMessage('');
    try {
      if (chosen) {
        await buyWithCampaign.mutateAsync({
          sellerOwnerId: chosen.sellerOwnerId,
          ownerNetworkId: store,
          salesCampaignId: chosen.campaign.salesCampaignId,
          campaignTitle: chosen.campaign.title,
          requestedOwnerSourceId: source,
          forceNew: true,
        });
      } else {
        await addBasket.mutateAsync({
          kind,
          ownerNetworkId: store,
          defaultListHeaderId: list,
          requestedOwnerSourceId: source,
          title: typedTitle,
        });
      }
    } catch (error) {
      setMessage(messageOf(error, chosen ? TEXTS.campaignFailed : TEXTS.failed));
      return;
    }
    showToast(chosen ? TEXTS.addedWithCampaign : TEXTS.added);
    onClose();
  };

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
          problem={message || null}
          problemTestID="basket-add-error"
          busy={isBusy}
          onSave={save}
        />
      }
    >
      <FormSection title={TEXTS.store}>
        {stores.isLoading ? (
          <Skeleton height={120} />
        ) : storeOptions.length ? (
          <SearchableChoiceList
            mode="single"
            testID="basket-add-store"
            options={storeOptions}
            selected={listOf(store)}
            onChange={pickStore}
            searchPlaceholder={TEXTS.storeSearch}
            listTitle={TEXTS.stores}
            emptyText={TEXTS.storeNotFound}
          />
        ) : (
          <AppText tone="muted">{TEXTS.noStores}</AppText>
        )}
      </FormSection>
      {campaignOptions.length > 0 && (
        <CampaignPickList
          testID="select-basket-add-campaign"
          campaigns={campaignOptions}
          value={chosen ? pickedCampaign : null}
          onChange={pickCampaign}
          disabled={isBusy}
        />
      )}
      <TextField
        testID="input-basket-add-title"
        label={TEXTS.basketTitle}
        placeholder={TEXTS.titleExample}
        maxLength={BASKET_TITLE_MAX}
        returnKeyType="done"
        editable={!chosen}
        value={chosen ? chosen.campaign.title : typedTitle}
        onChangeText={setTypedTitle}
      />
      {store && chosen && (
        <AppText testID="basket-add-no-list" variant="caption" tone="muted">
          {TEXTS.campaignHasNoList}
        </AppText>
      )}
      {store && !chosen && lists.length > 0 && (
        <FormSection title={TEXTS.list}>
          <SearchableChoiceList
            mode="single"
            testID="basket-add-list"
            options={lists.map(({ id, listName }) => ({ value: id, label: labelOf(listName) }))}
            selected={listOf(list)}
            onChange={([next]) => setList(next ?? null)}
            searchPlaceholder={TEXTS.listSearch}
            listTitle={TEXTS.lists}
            emptyText={TEXTS.listNotFound}
          />
        </FormSection>
      )}
      {store && sources.length > 0 && (
        <FormSection title={TEXTS.source}>
          <AppText variant="caption" tone="muted">
            {TEXTS.sourceHint}
          </AppText>
          <SearchableChoiceList
            mode="single"
            testID="basket-add-source"
            options={sources.map(({ ownerSourceId, ownerSourceName }) => ({
              value: ownerSourceId,
              label: labelOf(ownerSourceName),
            }))}
            selected={listOf(source)}
            onChange={([next]) => setSource(next ?? null)}
            searchPlaceholder={TEXTS.sourceSearch}
            listTitle={TEXTS.sources}
            emptyText={TEXTS.sourceNotFound}
          />
        </FormSection>
      )}
    </BottomSheet>
  );
}
