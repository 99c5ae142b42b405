import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSettledSearch } from '@/core/debounced';
import { useRouteParams } from '@/core/routeParams';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { MISSING } from '@/design/format/money';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { onlyOr } from '@/design/pickers/SelectField';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { backToMore } from '@/frame/navigation/menuRoutes';
import {
  brandScopeOf,
  type CategoryNode,
  displayableBrands,
  normalizeForMatch,
} from '../catalog/catalogTree';
import { useCatalogBrands, useGallery } from '../catalog/queries';
import type { BrandCard, GalleryQuery } from '../catalog/records';
import { Brands, Categories, Items } from './catalogLevels';
import { ActionChip, Crumb } from './PathPieces';
import { StoreButton, StoreSheet, useStoreChoices } from './storePicker';

const TEXTS = {
  title: 'کاتالوگ الکترونیکی',
  pickFirst: 'ابتدا یک فروشنده را انتخاب کنید',
  pickHint: 'کاتالوگ فروشنده‌ای که از او خرید می‌کنید، دسته به دسته اینجا نمایش داده می‌شود.',
  path: 'مسیر دسته‌بندی',
  up: 'بازگشت',
  allBrands: 'همه برندها',
  allCategories: 'همه دسته‌ها',
  gallery: 'مشاهده در گالری',
  cannotOrder: 'خرید از این فروشنده ممکن نیست.',
} as const;

const SEARCH_TEXTS = {
  brands: { placeholder: 'جستجوی نام برند...', label: 'جستجوی برند' },
  categories: { placeholder: 'جستجوی نام دسته...', label: 'جستجوی دسته' },
  items: { placeholder: 'جستجوی نام یا کد کالا...', label: 'جستجوی کالا' },
} as const;

/** How far the buyer has walked into the catalog of a store. */
type Walk = {
  brand: BrandCard | null;
  /** The categories entered, from the top down. */
  path: CategoryNode[];
  /** Shows the items of the last category although it has sub-categories. */
  showsAllItems: boolean;
};

const START: Walk = { brand: null, path: [], showsAllItems: false };

function oneUp(walk: Walk): Walk {
  if (walk.showsAllItems) return { ...walk, showsAllItems: false };
  return walk.path.length ? { ...walk, path: walk.path.slice(0, -1) } : START;
}

/** The catalog as the route asks for it. Another seller starts it afresh. */
export function ElectronicCatalogRoute() {
  const { seller } = useRouteParams<{ seller?: string }>();
  return <ElectronicCatalogScreen key={seller} initialSellerId={seller} />;
}

type ElectronicCatalogScreenProps = { initialSellerId?: string };

export function ElectronicCatalogScreen({ initialSellerId }: ElectronicCatalogScreenProps) {
  const [chosenStoreId, setChosenStoreId] = useState(initialSellerId || null);
  const [isChoosing, setIsChoosing] = useState(false);
  const [walk, setWalk] = useState(START);
  const search = useSettledSearch();

  const { stores, choices } = useStoreChoices();
  const storeId = onlyOr(chosenStoreId, choices);
  const storeName = choices.find(({ value }) => value === storeId)?.label ?? '';
  const canGoUp = walk.path.length > 0 || !!walk.brand;

  const go = (next: Walk) => {
    setWalk(next);
    search.clear();
  };

  return (
    <>
      <ScreenHeader
        testID="header-electronic-catalog"
        title={TEXTS.title}
        belowAppHeader
        onBack={canGoUp ? () => go(oneUp(walk)) : backToMore}
        action={
          <StoreButton testID="btn-ecatalog-seller" name={storeName} onPress={() => setIsChoosing(true)} />
        }
      />
      <Screen testID="screen-electronic-catalog" scroll={false} insetTop={false}>
        {storeId ? (
          <StoreCatalog
            storeId={storeId}
            storeName={storeName}
            walk={walk}
            canGoUp={canGoUp}
            go={go}
            search={search}
          />
        ) : stores.isLoading ? (
          <Skeleton height={180} />
        ) : (
          <EmptyState
            testID="ecatalog-pick-seller"
            // The icon of the seller button.
            icon="storefront-outline"
            title={TEXTS.pickFirst}
            description={TEXTS.pickHint}
          />
        )}
      </Screen>
      <SheetHolder sheet={isChoosing}>
        {() => (
          <StoreSheet
            testID="sheet-ecatalog-seller"
            listTestID="ecatalog-seller-list"
            storeId={storeId}
            onClose={() => setIsChoosing(false)}
            onChoose={(chosen) => {
              setIsChoosing(false);
              setChosenStoreId(chosen);
              go(START);
            }}
          />
        )}
      </SheetHolder>
    </>
  );
}

type StoreCatalogProps = {
  storeId: string;
  storeName: string;
  walk: Walk;
  canGoUp: boolean;
  /** Moves to another place of the catalog; each begins without a search. */
  go: (walk: Walk) => void;
  search: ReturnType<typeof useSettledSearch>;
};

function StoreCatalog({ storeId, storeName, walk, canGoUp, go, search }: StoreCatalogProps) {
  const { space } = useTheme();
  const { brand, path, showsAllItems } = walk;
  const store = useCatalogBrands().data?.find(({ ownerNetworkId }) => ownerNetworkId === storeId);
  const brands = displayableBrands(store?.cards);
  const canOrder = store?.canOrder ?? true;
  const scope = brandScopeOf(brand);
  const category = path.at(-1);
  const hasChildren = !!category?.children.length;
  const level =
    brands.length && !brand ? 'brands' : category && (!hasChildren || showsAllItems) ? 'items' : 'categories';

  const query: GalleryQuery = {
    kind: 'goods',
    ownerNetworkId: storeId,
    warehouseId: null,
    searchText: search.text,
    sort: 'popular',
    groupIds: category ? [category.id] : [],
    sourceIds: scope?.sourceIds ?? [],
    sellerItemsOnly: scope?.sellerItemsOnly ?? true,
    galleryOthersOnly: scope?.galleryOthersOnly ?? false,
    marketSourceIds: scope?.marketSourceIds ?? [],
    attributes: [],
  };
  const gallery = useGallery(query, level === 'items');

  const header = (
    <View style={{ gap: space[3], paddingBottom: space[3] }}>
      <View
        testID="ecatalog-path"
        accessibilityLabel={TEXTS.path}
        style={[styles.wrap, { columnGap: space[1], rowGap: space[1] }]}
      >
        {canGoUp && (
          <Crumb testID="ecatalog-up" icon="arrow-right" label={TEXTS.up} onPress={() => go(oneUp(walk))} />
        )}
        {brands.length ? (
          <Crumb
            testID="ecatalog-all-brands"
            label={TEXTS.allBrands}
            isCurrent={level === 'brands'}
            onPress={() => go(START)}
          />
        ) : (
          <Crumb
            testID="ecatalog-all-categories"
            label={TEXTS.allCategories}
            isCurrent={!path.length}
            onPress={() => go({ ...START, brand })}
          />
        )}
        {brand && (
          <Crumb
            testID="ecatalog-brand"
            icon="chevron-left"
            label={brand.title || MISSING}
            isCurrent={!path.length}
            onPress={() => go({ ...START, brand })}
          />
        )}
        {path.map((node, index) => (
          <Crumb
            key={node.id}
            testID={`ecatalog-crumb-${index}`}
            icon="chevron-left"
            label={node.title}
            isCurrent={node === category && !showsAllItems}
            onPress={() => go({ ...START, brand, path: path.slice(0, index + 1) })}
          />
        ))}
      </View>
      <View style={[styles.wrap, { gap: space[2] }]}>
        {category && hasChildren && !showsAllItems && (
          <ActionChip
            testID="btn-ecatalog-all-items"
            icon="view-grid-outline"
            label={`همه کالاهای ${category.title}`}
            onPress={() => go({ ...walk, showsAllItems: true })}
          />
        )}
        <ActionChip
          testID="btn-ecatalog-gallery"
          icon="shopping-search-outline"
          label={TEXTS.gallery}
          onPress={() =>
            router.push({
              pathname: '/seller-catalog',
              params: { seller: storeId, ...(brand ? { brand: brand.key } : {}) },
            })
          }
        />
      </View>
      {!canOrder && (
        <InlineMessage
          testID="ecatalog-cannot-order"
          tone="warning"
          text={store?.cannotOrderReason || TEXTS.cannotOrder}
        />
      )}
    </View>
  );

  return (
    <>
      <SearchField
        testID="input-ecatalog-search"
        value={search.input}
        onChangeText={search.type}
        placeholder={SEARCH_TEXTS[level].placeholder}
        accessibilityLabel={SEARCH_TEXTS[level].label}
        busy={level === 'items' && gallery.isFetching && !gallery.isFetchingNextPage}
      />
      {level === 'brands' ? (
        <Brands
          header={header}
          brands={brands}
          matchText={normalizeForMatch(search.input)}
          onChoose={(chosen) => go({ ...START, brand: chosen })}
        />
      ) : level === 'categories' ? (
        <Categories
          key={category?.id}
          header={header}
          storeId={storeId}
          scope={scope}
          parent={category}
          matchText={normalizeForMatch(search.input)}
          onEnter={(node) => go({ ...START, brand, path: [...path, node] })}
        />
      ) : (
        <Items
          header={header}
          question={JSON.stringify(query)}
          storeId={storeId}
          storeName={storeName}
          canOrder={canOrder}
          gallery={gallery}
          isSearch={search.text.trim() !== ''}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({ wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' } });
