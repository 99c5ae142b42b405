/*
 * Searches the seller's catalog and lets the buyer add what is found, or change its quantity,
 * without leaving the basket. The typed text settles first; once long enough, it is searched,
 * narrowed by the filter of the basket's lines and shown in the same list widget that otherwise
 * shows the lines. The basket's contents are read alongside, so each result knows whether it gets
 * an add button or a stepper.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSettledSearch } from '@/core/debounced';
import { uniqueRows } from '@/core/http/replies';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { showToast } from '@/design/feedback/toast';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { SearchField } from '@/design/inputs/SearchField';
import { useTheme } from '@/design/theme';
import { vehiclesFrom } from '../../../orders/items/uses';
import type { BuyingKind } from '../../../orders/kinds';
import {
  type BasketGallery,
  BasketItemStepper,
  useBasketGallery,
  useQtyInGallery,
} from '../../catalog/basketGallery';
import { useQuickSearch } from '../../catalog/queries';
import { QUICK_SEARCH_MIN, type QuickSearchItem } from '../../catalog/records';
import { AddItemButton } from '../../items/galleryPieces';
import { type LineQuery, lineQueryCount, searchItemMatches } from '../lineQuery';
import type { BasketLine } from '../records';
import { BasketItemList, type BasketItems } from './BasketItemList';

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
  // A nameless item drops the quotation marks along with the name and leaves just the plain
  // sentence.
  added: (item: string) => `${item && `«${item}» `}به سبد اضافه شد.`,
} as const;

const TYPING_PAUSE_MS = 500;
const idOf = ({ ownerMarketSourceBaseItemId }: QuickSearchItem) => ownerMarketSourceBaseItemId;

type SearchProps = {
  orderHeaderId: string;
  ownerNetworkId: string;
  kind: BuyingKind;
  /** The filter of the basket's lines, which holds for the results too. */
  query: LineQuery;
};

type BasketSearchAddProps = SearchProps & {
  /** Stands above the search field. */
  tools: ReactNode;
  /** Shown while nothing is searched. */
  lines: BasketItems<BasketLine>;
  spaceBelow: number;
};

/** Finds items of the seller for the basket; while it searches, the results stand in place of the lines. */
export function BasketSearchAdd({ tools, lines, spaceBelow, ...search }: BasketSearchAddProps) {
  const { kind } = search;
  // The field and the hint on length follow input at once, whereas the search follows text, which
  // settles after a pause in typing.
  const { input, text, type } = useSettledSearch(TYPING_PAUSE_MS);
  // Blanks at the ends do not count, so two letters and a space are still two.
  const isSearching = text.trim().length >= QUICK_SEARCH_MIN;
  // Called on every render because it holds hooks; the flag is what keeps it from reading the
  // basket too early.
  const found = useFoundItems(search, text, isSearching);

  const length = input.trim().length;
  // Built once and given to both lists, so the tools and the field are the same whichever rows
  // stand below.
  const header = (
    <>
      {tools}
      <SearchField
        testID="input-basket-search-add"
        placeholder={TEXTS.placeholder + (kind === 'goods' ? TEXTS.orVehicle : '')}
        accessibilityLabel={TEXTS.label}
        value={input}
        onChangeText={type}
        busy={isSearching && found.query.isFetching}
      />
      {length > 0 && length < QUICK_SEARCH_MIN && (
        <AppText variant="caption" tone="muted">
          {TEXTS.tooShort}
        </AppText>
      )}
    </>
  );
  // The same widget in both cases: another one would take the search field away under the keyboard.
  return isSearching ? (
    <BasketItemList {...found} header={header} spaceBelow={spaceBelow} />
  ) : (
    <BasketItemList {...lines} header={header} spaceBelow={spaceBelow} />
  );
}

function useFoundItems(
  { orderHeaderId, ownerNetworkId, kind, query }: SearchProps,
  text: string,
  isSearching: boolean,
): BasketItems<QuickSearchItem> {
  // Reads every line of the basket, hence only once the buyer searches.
  const basket = useBasketGallery({ orderHeaderId: isSearching ? orderHeaderId : '', ownerNetworkId, kind });
  const search = useQuickSearch(ownerNetworkId, kind, text);

  // A failed search drops the pages loaded before, so old results do not stand beside the error.
  const loaded = search.isError ? [] : (search.data?.pages.flatMap(({ list }) => list) ?? []);
  // The filter compares vehicle ids, so those are first drawn from the item's vehicles. It works
  // on the pages loaded so far and not on the server: with 20 loaded and 3 matching, the caption
  // says 3 of 20 results, and a further page may bring more.
  const shown = loaded.filter((item) =>
    searchItemMatches({ ...item, vehicleIds: vehiclesFrom(item.vehicles).map(({ id }) => id) }, query),
  );
  const isFiltered = lineQueryCount(query) > 0;
  const count = toPersianDigits(shown.length);
  // The list is told that there is no next page, so reaching its end loads nothing, while the
  // footer reads the real value and offers the button. The caption waits for a successful search,
  // so no count of zero appears while one is running.
  return {
    testID: 'basket-search-results',
    // A button asks for the next page.
    query: { ...search, hasNextPage: false },
    failed: TEXTS.failed,
    rows: uniqueRows(shown, idOf),
    keyOf: idOf,
    renderRow: (item) => <ResultRow item={item} basket={basket} />,
    caption: !search.isSuccess
      ? undefined
      : isFiltered
        ? TEXTS.countWithFilters(count, toPersianDigits(loaded.length))
        : TEXTS.count(count),
    captionTestID: 'basket-search-count',
    empty: <EmptyState title={isFiltered ? TEXTS.notFoundWithFilters : TEXTS.notFound} />,
    ListFooterComponent: search.hasNextPage ? (
      <AppButton
        testID="btn-basket-search-more"
        variant="secondary"
        title={TEXTS.more}
        loading={search.isFetchingNextPage}
        onPress={() => search.fetchNextPage()}
      />
    ) : null,
  };
}

/**
 * A quantity input exists only for an item already in the basket. It decides both the accented
 * border and the choice between stepper and add button.
 */
function ResultRow({ item, basket }: { item: QuickSearchItem; basket: BasketGallery }) {
  const { color, radius, space } = useTheme();
  const { ownerMarketSourceBaseItemId: id, display } = item;
  // The search result carries its name as display, while the basket is given it as title.
  const basketItem = { ...item, title: display };
  const input = useQtyInGallery(basketItem, basket);

  const add = async () => {
    // The message appears only when the add reports success; otherwise this row says nothing.
    if (await basket.add(basketItem)) showToast(TEXTS.added(display ?? ''));
  };

  return (
    <View
      testID={`basket-search-item-${id}`}
      style={{
        gap: space[1],
        padding: space[3],
        borderWidth: 1,
        borderRadius: radius.lg,
        borderColor: input ? color.accentDefault : color.borderSubtle,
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
        {input ? (
          <BasketItemStepper
            testID={`basket-search-qty-${id}`}
            item={basketItem}
            input={input}
            basket={basket}
          />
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

function Price({ item }: { item: QuickSearchItem }) {
  const shown = item.salePriceDisplay?.trim() ?? '';
  // A price text without a single Latin or Persian digit is taken as a sale policy, as is any item
  // with the colour flag. "1200" is shown as a price with its currency, while words alone appear
  // unchanged in the danger tone. With no text, a flagged item gets the general policy label and
  // another one its formatted salePrice, or 0 if that is missing.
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
 * The price may shrink, so a long policy text wraps instead of pushing the stepper or button out
 * of the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  price: { flexShrink: 1 },
});
