/*
 * Shows the gallery of a store, either on its own or on the way to filling one basket. The route
 * component turns the params into a seller, a brand and perhaps a basket, and keys the screen by
 * them. The screen joins three pieces of state, the store, the search text and the gallery search,
 * and hands them to the gallery. With a basket, every way back shown here leads to that basket.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { useSettledSearch } from '@/core/debounced';
import { useRouteParams } from '@/core/routeParams';
import { useTheme } from '@/design/theme';
import { useBackKey } from '@/frame/navigation/backKey';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { useShownBasket } from '../baskets/shownBasket';
import { BackToBasketBar } from './gallery/BackToBasketBar';
import type { CatalogBasket } from './gallery/galleryItems';
import { useGallerySearch } from './gallery/gallerySearch';
import { StoreGallery } from './gallery/StoreGallery';
import { StorePicker, useShownStore } from './storePicker';

type RouteParams = Partial<
  Record<'seller' | 'brand' | 'basket' | 'basketTitle' | 'basketKind' | 'storeName', string>
>;

/** The gallery as the route asks for it. Another seller, brand or basket starts it afresh. */
export function SellerCatalogRoute() {
  const { seller, brand, basket: id, ...params } = useRouteParams<RouteParams>();
  const { storeName, basketTitle: title, basketKind } = params;
  const shown = useShownBasket({ id, storeId: seller, storeName, title, kind: basketKind });
  // The hook above has to run on each render, so it is called without an id too; its result counts
  // only when the route names a basket.
  const basket = id ? shown : undefined;
  // The store of the basket wins over the seller in the route.
  const sellerId = basket?.storeId ?? seller;
  // Only the four parts of the key remount the screen and drop its state. A changed title or store
  // name merely passes new props. Missing parts are joined as empty text, so seller `s` alone
  // gives `s|||`.
  return (
    <SellerCatalogScreen
      key={[sellerId, brand, basket?.id, basket?.kind].join('|')}
      initialSellerId={sellerId}
      initialBrandKey={brand}
      basket={basket}
    />
  );
}

type SellerCatalogScreenProps = {
  basket?: CatalogBasket;
  initialSellerId?: string;
  initialBrandKey?: string;
};

export function SellerCatalogScreen({ basket, initialSellerId, initialBrandKey }: SellerCatalogScreenProps) {
  const { color } = useTheme();
  const text = useSettledSearch();
  const store = useShownStore(initialSellerId);
  const search = useGallerySearch({
    storeId: store.id,
    searchText: text.text,
    initialKind: basket?.kind ?? 'goods',
    initialBrandKey,
  });

  const backToBasket = () => {
    if (!basket) return;
    const { id, title, storeName, kind } = basket;
    router.navigate({
      pathname: '/basket/[id]',
      params: { id, storeId: store.id ?? '', storeName, title, kind },
    });
  };
  // Null leaves the back key without a handler from this screen when there is no basket to return
  // to.
  useBackKey(basket ? backToBasket : null);

  // Text and filters belong to the store they were entered for, so both are reset along with the
  // choice.
  const chooseStore = (storeId: string) => {
    store.choose(storeId);
    text.clear();
    search.startAnew();
  };

  // With a basket the store picker gives way to the bar and the back action, so the buyer cannot
  // switch stores while filling it.
  return (
    <MenuScreen
      title="گالری"
      headerTestID="header-seller-catalog"
      screenTestID="screen-seller-catalog"
      keepsVisit
      onBack={basket && backToBasket}
      action={!basket && <StorePicker testIDPrefix="catalog" store={store} onChoose={chooseStore} />}
    >
      <View testID="screen-seller-catalog" style={[styles.fill, { backgroundColor: color.bgCanvas }]}>
        {basket && <BackToBasketBar title={basket.title} onPress={backToBasket} />}
        <StoreGallery store={store} text={text} search={search} basket={basket} />
      </View>
    </MenuScreen>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
