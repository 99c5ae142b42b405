/*
 * Lets a buyer search the seller's items and add them to the basket without leaving it.
 * BasketSearchAdd owns the field and swaps its children for Results once the settled text is long
 * enough. Results narrows the found items by the filter already set on the basket's lines and
 * shares one basket gallery among the rows. ResultRow reads the current quantity from that gallery
 * and adds through it, so a row changes from add button to stepper as the basket changes.
 */
import { FlashList } from '@shopify/flash-list';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { failureText } from '@/core/envelope';
import {
  AppButton,
  AppText,
  EmptyState,
  InlineMessage,
  SearchField,
  Skeleton,
  showToast,
  useTheme,
} from '@/design';
import { formatMoney, MISSING } from '@/design/format/money';
import { type BasketGallery, BasketItemStepper, useBasketGallery } from '../catalog/basketGallery';
import { AddItemButton } from '../items/galleryPieces';
import { useQuickSearch } from '../queries';
import { type BuyingKind, QUICK_SEARCH_MIN, type QuickSearchItem } from '../records';
import { type LineQuery, lineQueryCount, searchItemMatches, vehiclesFrom, withRial } from '../rules';
import { useSettledSearch } from '../useSettledSearch';

const TEXTS = {
  placeholder: 'افزودن کالا: نام یا کد',
  orVehicle: ' یا خودرو',
  label: 'جستجوی نام یا کد کالا برای افزودن به سبد',
  tooShort: 'برای جستجو دست‌کم سه حرف بنویسید.',
  failed: 'جستجو انجام نشد.',
  notFound: 'کالایی یافت نشد.',
  notFoundWithFilters: 'کالایی با این جستجو و فیلترها یافت نشد.',
  more: 'نمایش نتایج بیشتر…',
  salePolicy: 'سیاست فروش',
  count: (shown: string) => `${shown} کالا`,
  countWithFilters: (shown: string, loaded: string) => `${shown} کالا با فیلترهای سبد (از ${loaded} نتیجه)`,
  added: (item: string) => `«${item}» به سبد اضافه شد.`,
} as const;

const TYPING_PAUSE_MS = 500;
/**
 * Stands in for a page without a list, typed so that flattening still yields items.
 */
const NO_ITEMS: QuickSearchItem[] = [];

type SearchProps = {
  orderHeaderId: string;
  ownerNetworkId: string;
  kind: BuyingKind;
  /** The filter of the basket's lines, which holds for the results too. */
  query: LineQuery;
};

/** Finds items of the seller for the basket; while it searches, the results stand in place of the children. */
export function BasketSearchAdd({ children, ...search }: SearchProps & { children: ReactNode }) {
  const { ownerNetworkId, kind } = search;
  // Two texts are in play: the field and the length hint follow input, while the query and the
  // switch to the results follow text.
  const { input, text, type } = useSettledSearch(TYPING_PAUSE_MS);
  // Called here only for the busy sign in the field. Results calls it with the same arguments to
  // get the items.
  const { isFetching } = useQuickSearch(ownerNetworkId, kind, text);

  // Surrounding spaces don't count towards the minimum. The hint spells out three letters in
  // words, so its text must change together with QUICK_SEARCH_MIN.
  const length = input.trim().length;
  return (
    <>
      <SearchField
        testID="input-basket-search-add"
        placeholder={TEXTS.placeholder + (kind === 'goods' ? TEXTS.orVehicle : '')}
        accessibilityLabel={TEXTS.label}
        value={input}
        onChangeText={type}
        busy={isFetching}
      />
      {length > 0 && length < QUICK_SEARCH_MIN && (
        <AppText variant="caption" tone="muted">
          {TEXTS.tooShort}
        </AppText>
      )}
      {text.trim().length >= QUICK_SEARCH_MIN ? <Results {...search} text={text} /> : children}
    </>
  );
}

/**
 * Mounted only while a long enough text is settled, which is also how long the basket gallery is
 * in use.
 */
function Results({ orderHeaderId, ownerNetworkId, kind, query, text }: SearchProps & { text: string }) {
  const { space } = useTheme();
  // Reads every line of the basket, hence only once the buyer searches.
  const basket = useBasketGallery({ orderHeaderId, ownerNetworkId, kind });
  const search = useQuickSearch(ownerNetworkId, kind, text);

  if (search.isPending) return <Skeleton height={120} />;
  if (search.isError) return <InlineMessage tone="danger" text={failureText(search.error, TEXTS.failed)} />;

  // Joins the pages fetched so far into one list, in page order.
  const loaded = search.data.pages.flatMap(({ list }) => list ?? NO_ITEMS);
  // The filter runs on the device over loaded pages alone. The vehicle ids it compares are first
  // drawn from the item's vehicles field. With 40 loaded and 12 matching, the header reads 12 out
  // of 40 results.
  const shown = loaded.filter((item) =>
    searchItemMatches({ ...item, vehicleIds: vehiclesFrom(item.vehicles).map(({ id }) => id) }, query),
  );
  const isFiltered = lineQueryCount(query) > 0;
  const count = toPersianDigits(shown.length);
  // Quantities live in basket and not in data, so extraData is what makes visible rows redraw
  // after an add. The button for more results depends on hasNextPage alone; it stays even when the
  // filter leaves no row, since a later page may still hold a match.
  return (
    <FlashList
      testID="basket-search-results"
      data={shown}
      extraData={basket}
      keyExtractor={({ ownerMarketSourceBaseItemId }) => ownerMarketSourceBaseItemId}
      keyboardShouldPersistTaps="handled"
      renderItem={({ item }) => (
        <View key={item.ownerMarketSourceBaseItemId} style={{ paddingBottom: space[2] }}>
          <ResultRow item={item} basket={basket} />
        </View>
      )}
      ListHeaderComponent={
        <AppText
          testID="basket-search-count"
          variant="caption"
          tone="muted"
          style={{ paddingBottom: space[2] }}
        >
          {isFiltered ? TEXTS.countWithFilters(count, toPersianDigits(loaded.length)) : TEXTS.count(count)}
        </AppText>
      }
      ListEmptyComponent={<EmptyState title={isFiltered ? TEXTS.notFoundWithFilters : TEXTS.notFound} />}
      ListFooterComponent={
        search.hasNextPage ? (
          <View style={{ paddingVertical: space[2] }}>
            <AppButton
              testID="btn-basket-search-more"
              variant="secondary"
              title={TEXTS.more}
              loading={search.isFetchingNextPage}
              onPress={() => search.fetchNextPage()}
            />
          </View>
        ) : null
      }
    />
  );
}

function ResultRow({ item, basket }: { item: QuickSearchItem; basket: BasketGallery }) {
  const { color, radius, space } = useTheme();
  const { ownerMarketSourceBaseItemId: id, display } = item;
  // The gallery is handed the item with a title, which the search result carries as display. The
  // same object serves reading, adding and the stepper, so they agree on the item.
  const basketItem = { ...item, title: display };
  // Decides both the accent border and whether the row offers the stepper or the add button.
  const isInBasket = basket.qtyOf(basketItem) > 0;

  const add = async () => {
    try {
      // An add can finish without changing the basket, and then no success is announced.
      if ((await basket.add(basketItem)) !== 'unchanged') showToast(TEXTS.added(display ?? ''));
    } catch {
      // The service client has told it.
    }
  };

  return (
    <View
      testID={`basket-search-item-${id}`}
      style={{
        gap: space[1],
        padding: space[3],
        borderWidth: 1,
        borderRadius: radius.lg,
        borderColor: isInBasket ? color.accentDefault : color.borderSubtle,
        backgroundColor: color.bgSurface,
      }}
    >
      <AppText variant="label" numberOfLines={2}>
        {display || MISSING}
      </AppText>
      <AppText variant="caption" tone="muted">
        {[item.itemPartNumber, item.producer].filter(Boolean).join(' | ')}
      </AppText>
      <View style={[styles.row, { gap: space[2] }]}>
        {isInBasket ? (
          <BasketItemStepper testID={`basket-search-qty-${id}`} item={basketItem} basket={basket} />
        ) : (
          <AddItemButton
            testID={`btn-basket-search-add-${id}`}
            accessibilityLabel={`افزودن ${display ?? ''} به سبد`}
            onPress={add}
          />
        )}
        <Price item={item} />
      </View>
    </View>
  );
}

/**
 * Shows either a price or the words of a sale policy, the latter in the danger tone and without a
 * currency unit.
 */
function Price({ item }: { item: QuickSearchItem }) {
  const shown = item.salePriceDisplay?.trim() ?? '';
  // Text without a Latin or Persian digit can't be a price and is shown as a policy; «توافقی» is
  // one, while "12000" is a price and gets Persian digits. The flag makes it a policy even with
  // digits, and with empty text the general wording steps in. An empty text without the flag falls
  // back to salePrice, or to 0 if that is missing.
  const isSalePolicy = !!item.hasDisplayColor || (shown !== '' && !/[0-9۰-۹]/.test(shown));
  return (
    <AppText variant="label" tone={isSalePolicy ? 'danger' : 'primary'} style={styles.price}>
      {isSalePolicy
        ? shown || TEXTS.salePolicy
        : withRial(shown ? toPersianDigits(shown) : formatMoney(item.salePrice ?? 0))}
    </AppText>
  );
}

/**
 * Letting the price shrink keeps a long policy text from pushing the add control out of the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  price: { flexShrink: 1 },
});
