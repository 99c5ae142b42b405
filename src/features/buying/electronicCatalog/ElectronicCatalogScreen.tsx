/*
 * Lets a buyer walk through one seller's catalog, from brands to categories to items, with a
 * single search field whose meaning follows the level. The screen holds the walk, the search and
 * the chosen store, because the header, the back key and the store picker act on them too.
 * StoreCatalog derives the level from the walk on each render and hands the matching list its
 * data. Moves between places go through `go`, which changes the walk and empties the search
 * together.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { useSettledSearch } from '@/core/debounced';
import { useRouteParams } from '@/core/routeParams';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { SearchField } from '@/design/inputs/SearchField';
import { closeKeyboard } from '@/design/inputs/typing';
import { Screen } from '@/design/layout/Screen';
import { useTheme } from '@/design/theme';
import { useBackKey } from '@/frame/navigation/backKey';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { brandScopeOf, displayableBrands, normalizeForMatch } from '../catalog/catalogTree';
import { NoOrdersNotice } from '../catalog/NoOrdersNotice';
import { useGallery, useStoreBrands } from '../catalog/queries';
import type { GalleryQuery } from '../catalog/records';
import { StorePicker, useShownStore } from '../catalog/storePicker';
import { CatalogPath, WaysToItems } from './CatalogPath';
import { Brands, Categories, Items } from './catalogLevels';
import { canGoUp, levelOf, oneUp, START, type Walk } from './walk';

const TEXTS = {
  title: 'کاتالوگ الکترونیکی',
  pickFirst: 'ابتدا یک فروشنده را انتخاب کنید',
  pickHint: 'کاتالوگ فروشنده‌ای که از او خرید می‌کنید، دسته به دسته اینجا نمایش داده می‌شود.',
} as const;

/**
 * Keyed by the results of `levelOf`, which index it directly, so a new level needs an entry here.
 */
const SEARCH_TEXTS = {
  brands: { placeholder: 'جستجوی نام برند...', label: 'جستجوی برند' },
  categories: { placeholder: 'جستجوی نام دسته...', label: 'جستجوی دسته' },
  items: { placeholder: 'جستجوی نام یا کد کالا...', label: 'جستجوی کالا' },
} as const;

/** The catalog as the route asks for it. Another seller starts it afresh. */
export function ElectronicCatalogRoute() {
  const { seller } = useRouteParams<{ seller?: string }>();
  return <ElectronicCatalogScreen key={seller} initialSellerId={seller} />;
}

type ElectronicCatalogScreenProps = { initialSellerId?: string };

export function ElectronicCatalogScreen({ initialSellerId }: ElectronicCatalogScreenProps) {
  // The place is kept here rather than in StoreCatalog, since going back and changing the store
  // both need it.
  const [walk, setWalk] = useState(START);
  const search = useSettledSearch();
  const store = useShownStore(initialSellerId);

  // The search has to go with the move: text typed to find a brand would otherwise filter that
  // brand's categories next.
  const go = (next: Walk) => {
    closeKeyboard();
    setWalk(next);
    search.clear();
  };
  // One press undoes one step. With a brand, the path [a, b] and all items shown, the presses lead
  // to the sub-categories of b, then to those of a, then to the brand's top categories, then to
  // START, where this becomes null.
  const goUp = canGoUp(walk) ? () => go(oneUp(walk)) : null;
  useBackKey(goUp);

  // The brand and categories of a walk belong to the store they were read from, so another store
  // begins at START.
  const chooseStore = (storeId: string) => {
    store.choose(storeId);
    go(START);
  };

  // A known store id wins even while the store is still loading. Without an id the skeleton shows
  // during loading, and the invitation to pick a seller only after it.
  return (
    <MenuScreen
      title={TEXTS.title}
      headerTestID="header-electronic-catalog"
      screenTestID="screen-electronic-catalog"
      keepsVisit
      onBack={goUp ?? undefined}
      action={<StorePicker testIDPrefix="ecatalog" store={store} onChoose={chooseStore} />}
    >
      <Screen testID="screen-electronic-catalog" scroll={false} insetTop={false}>
        {store.id ? (
          <StoreCatalog storeId={store.id} storeName={store.name} walk={walk} go={go} search={search} />
        ) : store.isLoading ? (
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
    </MenuScreen>
  );
}

type StoreCatalogProps = {
  storeId: string;
  storeName: string;
  walk: Walk;
  /** Moves to another place of the catalog; each begins without a search. */
  go: (walk: Walk) => void;
  /**
   * `input` is the text in the field and filters brands and categories directly; `text` is the one
   * sent with the gallery query.
   */
  search: ReturnType<typeof useSettledSearch>;
};

function StoreCatalog({ storeId, storeName, walk, go, search }: StoreCatalogProps) {
  const { space } = useTheme();
  const { brand, path } = walk;
  const offer = useStoreBrands(storeId);
  const brands = displayableBrands(offer?.cards);
  // A store with nothing to display here has no brand level, so its walk begins at the categories.
  const hasBrands = brands.length > 0;
  const level = levelOf(walk, hasBrands);
  const scope = brandScopeOf(brand);
  // The deepest category entered, undefined at the top. It decides both which sub-categories are
  // listed and which group the items are asked for.
  const category = path.at(-1);

  // Only the deepest category is sent: the path [a, b] gives groupIds [b.id]. Without a brand
  // scope the fallbacks ask for the seller's own items and no particular source. The object is new
  // on each render, so Items receives it as a JSON string that stays equal while the question
  // does.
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
  // A hook has to run at each level, so the flag tells it whether the items are on show.
  const gallery = useGallery(query, level === 'items');

  const header = (
    <View style={{ gap: space[3], paddingBottom: space[3] }}>
      <CatalogPath walk={walk} hasBrands={hasBrands} go={go} />
      <WaysToItems storeId={storeId} walk={walk} go={go} />
      <NoOrdersNotice testID="ecatalog-cannot-order" offer={offer} />
    </View>
  );

  // The field keeps its place in the fragment and so stays mounted while the lists below it
  // change. It looks busy only for a fresh item search, not for a further page. The key on
  // Categories remounts the list for each category entered, so it doesn't keep the scroll position
  // of the one before. Until the offer is known, ordering counts as possible.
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
          canOrder={offer?.canOrder ?? true}
          gallery={gallery}
          isSearch={search.text.trim() !== ''}
        />
      )}
    </>
  );
}
