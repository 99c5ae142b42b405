/*
 * Puts together the gallery of one store: a fixed search field, and below it a list whose header
 * carries campaigns, brands, tools and the notice about ordering. Typed text goes through its own
 * prop, while the filter, the results and the brand choice come from the search object. The item
 * actions are made once and shared by the list, which gets their context, and the sheets at the
 * end, which show their outcome. Without a store only a hint to pick a seller is drawn.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { useSettledSearch } from '@/core/debounced';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { KeyboardAwareView } from '@/design/layout/KeyboardAwareView';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { kindLabel } from '../../../orders/kinds';
import { useAvailableCampaigns, useSellerOfNetwork } from '../../campaigns/queries';
import { NoOrdersNotice } from '../NoOrdersNotice';
import type { ShownStore } from '../storePicker';
import { BrandStrip } from './BrandStrip';
import { CampaignStrip } from './CampaignStrip';
import { GalleryList } from './GalleryList';
import { GalleryTools, SearchFilterSheet } from './GalleryTools';
import { brandKeyOf } from './galleryFilter';
import { type CatalogBasket, GalleryItemSheets, useGalleryItems } from './galleryItems';
import type { GallerySearch } from './gallerySearch';

const TEXTS = {
  pickFirst: 'ابتدا یک فروشنده را انتخاب کنید',
  pickHint: 'کالاها و خدمات فروشنده‌ای که از او خرید می‌کنید اینجا نمایش داده می‌شوند.',
  searchGoods: 'جستجوی کالا بر اساس نام، کد یا برند',
  searchServices: 'جستجوی خدمت بر اساس نام یا کد',
} as const;

type StoreGalleryProps = {
  store: ShownStore;
  /** As it is typed. Apart from the search, so that a key press draws no items again. */
  text: ReturnType<typeof useSettledSearch>;
  search: GallerySearch;
  /**
   * With a basket the filter sheet offers no change between goods and services.
   */
  basket: CatalogBasket | undefined;
};

/** The items of the store, with all that narrows them down. */
export function StoreGallery({ store, text, search, basket }: StoreGalleryProps) {
  const { space } = useTheme();
  // Kept here because the button that opens the sheet sits in the list header, while the sheet
  // itself is drawn outside the list.
  const [isFilterOpen, setIsFilterOpen] = useState(false);
  const { kind, offer, brands, gallery } = search;
  const isGoods = kind === 'goods';
  const sellerOwnerId = useSellerOfNetwork(store.id);
  // Campaigns belong to goods, so for services null goes in place of the seller. Until data
  // arrives the list counts as empty and no strip is drawn.
  const campaigns = useAvailableCampaigns(isGoods ? sellerOwnerId : null).data ?? [];
  // While no offer is known the items count as orderable, so the add buttons are not blocked by a
  // missing answer.
  const items = useGalleryItems({
    storeId: store.id,
    canOrder: offer?.canOrder ?? true,
    kind,
    uses: search.uses,
    basket,
  });

  // Has to stay below the hooks above, as React needs the same hooks in the same order on each
  // render, with or without a store.
  if (!store.id) {
    return (
      <View style={{ padding: space[4] }}>
        <EmptyState
          testID="catalog-pick-seller"
          // The icon of the seller button.
          icon="storefront-outline"
          title={TEXTS.pickFirst}
          description={TEXTS.pickHint}
        />
      </View>
    );
  }
  // The strip shows logos alone; a link may name any brand.
  const stripBrands = brands.filter(({ logoPath }) => logoPath);
  // The key on the list mounts it anew for another store, so no scroll position or other state
  // carries over. The search field looks busy during a fetch but not while a further page loads,
  // since scrolling down is no new search. Pressing the chosen brand again reports null, which
  // matches no key, so chooseBrand then gets undefined.
  return (
    <>
      <KeyboardAwareView style={styles.fill}>
        <View style={{ padding: space[4], paddingTop: space[3], paddingBottom: space[3] }}>
          <SearchField
            testID="input-catalog-search"
            value={text.input}
            onChangeText={text.type}
            placeholder={isGoods ? TEXTS.searchGoods : TEXTS.searchServices}
            accessibilityLabel={`جستجوی ${kindLabel(kind)}`}
            busy={gallery.isFetching && !gallery.isFetchingNextPage}
          />
        </View>
        <GalleryList
          key={store.id}
          gallery={gallery}
          question={search.question}
          context={items.context}
          header={
            <View style={{ gap: space[3], paddingBottom: space[3] }}>
              {isGoods && sellerOwnerId && (
                <CampaignStrip
                  sellerOwnerId={sellerOwnerId}
                  ownerNetworkId={store.id}
                  campaigns={campaigns}
                />
              )}
              {stripBrands.length > 0 && (
                <BrandStrip
                  choices={stripBrands}
                  value={brandKeyOf(search.filter, stripBrands)}
                  onChange={(chosen) => search.chooseBrand(brands.find(({ key }) => key === chosen))}
                />
              )}
              <GalleryTools search={search} onFilter={() => setIsFilterOpen(true)} />
              <NoOrdersNotice testID="catalog-cannot-order" offer={offer} />
            </View>
          }
        />
      </KeyboardAwareView>
      <SheetHolder sheet={isFilterOpen}>
        {() => (
          <SearchFilterSheet search={search} offersKinds={!basket} onClose={() => setIsFilterOpen(false)} />
        )}
      </SheetHolder>
      <GalleryItemSheets items={items} storeName={store.name} />
    </>
  );
}

/**
 * Gives the keyboard-aware view the remaining height, which the list needs in order to scroll
 * under the fixed search field.
 */
const styles = StyleSheet.create({ fill: { flex: 1 } });
