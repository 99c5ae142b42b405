import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSettledSearch } from '@/core/debounced';
import { useRouteParams } from '@/core/routeParams';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toast';
import { SearchField } from '@/design/inputs/SearchField';
import { KeyboardAwareView } from '@/design/layout/KeyboardAwareView';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { onlyOr } from '@/design/pickers/SelectField';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { SortDropdown } from '@/design/sheets/SortDropdown';
import { useTheme } from '@/design/theme';
import { useBackKey } from '@/frame/navigation/backKey';
import { backToMore } from '@/frame/navigation/menuRoutes';
import type { FacetCategory } from '../../orders/items/uses';
import { usesIndex, usesOf, vehicleChoices } from '../../orders/items/uses';
import { type BuyingKind, kindLabel } from '../../orders/kinds';
import { useSellerBasketQtys } from '../baskets/queries';
import { quotedBasket } from '../baskets/rules';
import { useAvailableCampaigns, useCampaignTitlesOfItem, useSellerOfNetwork } from '../campaigns/queries';
import { AddToBasketSheet } from '../electronicCatalog/AddToBasketSheet';
import { StoreButton, StoreSheet, useStoreChoices } from '../electronicCatalog/storePicker';
import { ProductInfoSheet } from '../items/ProductInfoSheet';
import { BackToBasketBar } from './BackToBasketBar';
import { BrandStrip } from './BrandStrip';
import { useBasketGallery } from './basketGallery';
import { CampaignStrip } from './CampaignStrip';
import { LayoutToggle, useCatalogLayout } from './catalogLayout';
import { GalleryFilterSheet } from './GalleryFilterSheet';
import { type GalleryItemContext, GalleryList } from './GalleryList';
import {
  brandFilterOf,
  brandKeyOf,
  filterCountOf,
  type GalleryFilter,
  galleryQueryOf,
  NO_FILTER,
} from './galleryFilter';
import { useCatalogBrands, useGallery } from './queries';
import type { GalleryFacets, GalleryItem, GallerySort } from './records';
import { brandChoicesOf, GALLERY_SORTS } from './rules';

const TEXTS = {
  title: 'گالری',
  pickFirst: 'ابتدا یک فروشنده را انتخاب کنید',
  pickHint: 'کالاها و خدمات فروشنده‌ای که از او خرید می‌کنید اینجا نمایش داده می‌شوند.',
  searchGoods: 'جستجوی کالا بر اساس نام، کد یا برند',
  searchServices: 'جستجوی خدمت بر اساس نام یا کد',
  cannotOrder: 'خرید از این فروشنده ممکن نیست.',
} as const;

/** The basket that the gallery was opened for: items go straight into it. */
export type CatalogBasket = { orderHeaderId: string; title: string; kind: BuyingKind; storeName: string };

type RouteParams = Partial<
  Record<'seller' | 'brand' | 'basket' | 'basketTitle' | 'basketKind' | 'storeName', string>
>;

/** The gallery as the route asks for it. Another seller, brand or basket starts it afresh. */
export function SellerCatalogRoute() {
  const params = useRouteParams<RouteParams>();
  const { seller, brand, basket } = params;
  return (
    <SellerCatalogScreen
      key={[seller, brand, basket].join('|')}
      initialSellerId={seller}
      initialBrandKey={brand}
      basket={
        basket
          ? {
              orderHeaderId: basket,
              title: params.basketTitle ?? '',
              kind: params.basketKind === 'service' ? 'service' : 'goods',
              storeName: params.storeName ?? '',
            }
          : undefined
      }
    />
  );
}

type SellerCatalogScreenProps = {
  basket?: CatalogBasket;
  initialSellerId?: string;
  initialBrandKey?: string;
};

/** The facets of the last first page, and the categories of the store from its first one. */
type Seen = { facets: GalleryFacets | null; categories: FacetCategory[] };
const NOTHING_SEEN: Seen = { facets: null, categories: [] };

type Opened = { item: GalleryItem; qty?: number };

export function SellerCatalogScreen({ basket, initialSellerId, initialBrandKey }: SellerCatalogScreenProps) {
  const { color, space } = useTheme();
  const { layout, setLayout } = useCatalogLayout();
  const [chosenStoreId, setChosenStoreId] = useState(initialSellerId || null);
  const [pendingBrand, setPendingBrand] = useState(initialBrandKey || null);
  const [kind, setKind] = useState<BuyingKind>(basket?.kind ?? 'goods');
  const [sort, setSort] = useState<GallerySort>('popular');
  const [filter, setFilter] = useState<GalleryFilter>(NO_FILTER);
  const [seen, setSeen] = useState(NOTHING_SEEN);
  const [openSheet, setOpenSheet] = useState<'store' | 'filter' | null>(null);
  const [shownInfo, setShownInfo] = useState<GalleryItem | null>(null);
  const [adding, setAdding] = useState<Opened | null>(null);
  const search = useSettledSearch();
  const isGoods = kind === 'goods';

  const { choices } = useStoreChoices();
  const storeId = onlyOr(chosenStoreId, choices);
  const storeName = choices.find(({ value }) => value === storeId)?.label ?? '';
  const storeBrands = useCatalogBrands().data?.find(({ ownerNetworkId }) => ownerNetworkId === storeId);
  const canOrder = storeBrands?.canOrder ?? true;
  const brands = storeBrands ? brandChoicesOf(storeBrands) : [];
  // The strip shows logos alone; a link may name any brand.
  const stripBrands = brands.filter(({ logoPath }) => logoPath);
  if (pendingBrand && brands.length) {
    const brand = brands.find(({ key }) => key === pendingBrand);
    setPendingBrand(null);
    if (brand) setFilter({ ...filter, ...brandFilterOf(brand) });
  }

  const query = galleryQueryOf({
    kind,
    ownerNetworkId: storeId ?? '',
    searchText: search.text,
    sort,
    filter,
    categories: seen.categories,
  });
  const gallery = useGallery(query, !!storeId);
  const facets = gallery.data?.pages[0]?.facets;
  if (facets && facets !== seen.facets) {
    setSeen({ facets, categories: seen.categories.length ? seen.categories : facets.categories });
  }
  const uses = usesIndex(seen.categories);
  const vehicleOptions = vehicleChoices(uses);

  const sellerOwnerId = useSellerOfNetwork(storeId);
  const campaigns = useAvailableCampaigns(isGoods ? sellerOwnerId : null).data ?? [];
  const campaignTitlesOf = useCampaignTitlesOfItem(isGoods ? storeId : null);
  const added = useSellerBasketQtys(kind, basket ? null : storeId);
  const basketGallery = useBasketGallery({
    orderHeaderId: basket?.orderHeaderId ?? '',
    ownerNetworkId: storeId ?? '',
    kind,
  });

  const usesOfItem = (item: GalleryItem) =>
    isGoods && uses.size > 0 ? usesOf(item.groupIds, uses) : undefined;

  const showInfo = (item: GalleryItem) => {
    if (basketGallery.wasJustAdded(item)) return;
    const vehicles = usesOfItem(item)?.vehicles ?? [];
    setShownInfo(vehicles.length ? { ...item, vehicles } : item);
  };

  const add = (item: GalleryItem) => {
    // The service client reports a failure.
    if (basket) basketGallery.add(item).catch(() => {});
    else setAdding({ item });
  };

  const addFromInfo = async (item: GalleryItem, qty: number) => {
    if (!basket) {
      setAdding({ item, qty });
      return;
    }
    setShownInfo(null);
    const outcome = await basketGallery.setQty(item, qty).catch(() => null);
    if (qty > 0 && (outcome === 'added' || outcome === 'updated')) {
      showToast(`به ${quotedBasket(basket.title)} اضافه شد.`);
    }
  };

  const backToBasket = () => {
    if (!basket) return;
    const { orderHeaderId: id, title, storeName: name } = basket;
    router.navigate({
      pathname: '/basket/[id]',
      params: { id, storeId: storeId ?? '', storeName: name, title, kind: basket.kind },
    });
  };

  useBackKey(basket ? backToBasket : null);

  const chooseStore = (chosen: string) => {
    setOpenSheet(null);
    setChosenStoreId(chosen);
    search.clear();
    setFilter({ ...NO_FILTER, vehicles: filter.vehicles });
    setSeen(NOTHING_SEEN);
  };

  const context: GalleryItemContext = {
    layout,
    kind,
    ownerNetworkId: storeId ?? '',
    canOrder,
    usesOfItem,
    basket: basket ? basketGallery : null,
    added: basket ? null : added,
    campaignTitlesOf,
    onInfo: showInfo,
    onAdd: add,
  };

  return (
    <View style={[styles.fill, { backgroundColor: color.bgCanvas }]}>
      <ScreenHeader
        testID="header-seller-catalog"
        title={TEXTS.title}
        belowAppHeader
        onBack={basket ? backToBasket : backToMore}
        action={
          basket ? undefined : (
            <StoreButton testID="btn-catalog-seller" name={storeName} onPress={() => setOpenSheet('store')} />
          )
        }
      />
      {basket && <BackToBasketBar title={basket.title} onPress={backToBasket} />}
      {!storeId ? (
        <View style={{ padding: space[4] }}>
          <EmptyState
            testID="catalog-pick-seller"
            // The icon of the seller button.
            icon="storefront-outline"
            title={TEXTS.pickFirst}
            description={TEXTS.pickHint}
          />
        </View>
      ) : (
        <KeyboardAwareView style={styles.fill}>
          <View style={{ padding: space[4], paddingTop: space[3], paddingBottom: space[3] }}>
            <SearchField
              testID="input-catalog-search"
              value={search.input}
              onChangeText={search.type}
              placeholder={isGoods ? TEXTS.searchGoods : TEXTS.searchServices}
              accessibilityLabel={`جستجوی ${kindLabel(kind)}`}
              busy={gallery.isFetching && !gallery.isFetchingNextPage}
            />
          </View>
          <GalleryList
            key={storeId}
            gallery={gallery}
            question={JSON.stringify(query)}
            context={context}
            header={
              <View style={{ gap: space[3], paddingBottom: space[3] }}>
                {isGoods && sellerOwnerId && (
                  <CampaignStrip
                    sellerOwnerId={sellerOwnerId}
                    ownerNetworkId={storeId}
                    campaigns={campaigns}
                  />
                )}
                {stripBrands.length > 0 && (
                  <BrandStrip
                    choices={stripBrands}
                    value={brandKeyOf(filter, stripBrands)}
                    onChange={(brandKey) =>
                      setFilter({ ...filter, ...brandFilterOf(brands.find(({ key }) => key === brandKey)) })
                    }
                  />
                )}
                <View style={[styles.tools, { gap: space[2] }]}>
                  <FilterButton
                    testID="btn-catalog-filter"
                    count={filterCountOf(filter)}
                    onPress={() => setOpenSheet('filter')}
                  />
                  <SortDropdown
                    testID="catalog-sort"
                    options={GALLERY_SORTS}
                    value={sort}
                    onChange={setSort}
                  />
                  <View style={styles.fill} />
                  <LayoutToggle value={layout} onChange={setLayout} />
                </View>
                {!canOrder && (
                  <InlineMessage
                    testID="catalog-cannot-order"
                    tone="warning"
                    text={storeBrands?.cannotOrderReason || TEXTS.cannotOrder}
                  />
                )}
              </View>
            }
          />
        </KeyboardAwareView>
      )}
      <SheetHolder sheet={openSheet === 'store'}>
        {() => (
          <StoreSheet
            testID="sheet-catalog-seller"
            listTestID="catalog-seller-list"
            storeId={storeId}
            onChoose={chooseStore}
            onClose={() => setOpenSheet(null)}
          />
        )}
      </SheetHolder>
      <SheetHolder sheet={!!storeId && openSheet === 'filter'}>
        {() => (
          <GalleryFilterSheet
            testIDPrefix="catalog"
            categoryTree={seen.categories}
            brands={seen.facets?.brands ?? []}
            attributeGroups={seen.facets?.attributes ?? []}
            groupIds={filter.groupIds}
            sourceIds={filter.sourceIds}
            attributes={filter.attributes}
            vehicleOptions={vehicleOptions.length ? vehicleOptions : undefined}
            vehicles={filter.vehicles}
            kind={basket ? undefined : kind}
            onApply={(choice) => {
              const nextKind = choice.kind ?? kind;
              setFilter({
                ...NO_FILTER,
                groupIds: choice.groups,
                sourceIds: choice.sources,
                attributes: choice.attributes,
                vehicles: nextKind === 'service' ? [] : choice.vehicles,
              });
              setKind(nextKind);
              setOpenSheet(null);
            }}
            onClose={() => setOpenSheet(null)}
          />
        )}
      </SheetHolder>
      <SheetHolder sheet={storeId ? shownInfo : null}>
        {(item) => (
          <ProductInfoSheet
            item={item}
            uses={usesOfItem(item)}
            kind={kind}
            ownerNetworkId={storeId ?? ''}
            onClose={() => setShownInfo(null)}
            // A store that takes no orders still lets the buyer change what the basket holds.
            onAdd={
              canOrder || (basket && basketGallery.qtyOf(item) > 0)
                ? (qty) => addFromInfo(item, qty)
                : undefined
            }
          />
        )}
      </SheetHolder>
      <SheetHolder sheet={storeId ? adding : null}>
        {({ item, qty }) => (
          <AddToBasketSheet
            kind={kind}
            ownerNetworkId={storeId ?? ''}
            storeName={storeName}
            item={item}
            initialQty={qty}
            onClose={() => setAdding(null)}
          />
        )}
      </SheetHolder>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  tools: { flexDirection: 'row', alignItems: 'center' },
});
