/*
 * Shows the searchable, filterable and sortable list of goods or services. The screen holds kind,
 * search text and filters, takes the sort from a stored choice and joins them into one question.
 * That question drives the paged query, and the list part derives its rows, caption, empty text
 * and navigation from the same object. Changes flow back up through setters, so the question has a
 * single source.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDebouncedValue } from '@/core/debounced';
import { uniqueRows } from '@/core/http/replies';
import { foldSearchText } from '@/core/text/searchText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { formatMoney } from '@/design/format/money';
import { SearchField } from '@/design/inputs/SearchField';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { ListCaption } from '@/design/lists/ListCaption';
import { LongList } from '@/design/lists/LongList';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { SortDropdown } from '@/design/sheets/SortDropdown';
import { useTheme } from '@/design/theme';
import { createStoredChoice } from '@/frame/start/storedChoice';
import { kindLabel } from '../../orders/kinds';
import { useProductList, useShareProduct } from '../queries';
import type { PriceViewItem, PriceViewPage, ProductKind } from '../records';
import { ProductCard } from './ProductCard';
import { ProductFilterSheet } from './ProductFilterSheet';
import {
  activeFilterCount,
  DEFAULT_SORT,
  EMPTY_FILTERS,
  effectiveSort,
  isProductSort,
  type ProductListQuery,
  type ProductSort,
  SEARCH_DEBOUNCE_MS,
  sortOptionsFor,
} from './request';

const TEXTS = {
  kind: 'نوع',
  searchLabel: (noun: string) => `جستجوی ${noun}`,
  search: (noun: string) => `جستجوی کد، نام یا برند ${noun}`,
  failed: (noun: string) => `دریافت فهرست ${noun} با خطا مواجه شد.`,
  count: (count: string, noun: string) => `${count} ${noun}`,
  found: (count: string, noun: string, search: string) => `${count} ${noun} برای «${search}»`,
  notFound: (noun: string) => `${noun}ی پیدا نشد`,
  empty: (noun: string) => `${noun}ی ثبت نشده است`,
  otherSearch: 'عبارت جستجو یا فیلترها را تغییر دهید.',
} as const;

/**
 * The check against ProductKind makes an unknown value a type error, while the literal values are
 * kept for the control.
 */
const KINDS = [
  { value: 'goods', label: 'کالا' },
  { value: 'service', label: 'خدمات' },
] as const satisfies { value: ProductKind; label: string }[];

/**
 * The sort is the one choice here that is stored; kind, search and filters start afresh with each
 * mount.
 */
const storedSort = createStoredChoice<ProductSort>({
  key: 'products.sort.v1',
  // Stored text that is not a known sort reads as the default, so an outdated entry cannot get
  // into a request.
  parse: (text) => (isProductSort(text) ? text : DEFAULT_SORT),
  format: (sort) => sort,
});

/** The business's own goods and services with their prices. */
export function ProductsScreen() {
  const { space } = useTheme();
  const [kind, setKind] = useState<ProductKind>('goods');
  const [search, setSearch] = useState('');
  // One set of filters serves both kinds and survives a switch between them, which is why the
  // counting of active filters is given the kind.
  const [filters, setFilters] = useState(EMPTY_FILTERS);
  const [isFiltering, setIsFiltering] = useState(false);
  const { value: chosenSort, loaded: isSortKnown } = storedSort.useChoice();

  // Holds the settled question, not the raw input. The search is folded and then debounced, so
  // single keystrokes do not change it, and an empty search becomes null, the same as never having
  // searched. The sort is fitted to the kind for this question only: the stored choice is not
  // overwritten, and the dropdown shows the sort in force.
  const asked: ProductListQuery = {
    kind,
    search: useDebouncedValue(foldSearchText(search), SEARCH_DEBOUNCE_MS) || null,
    sort: effectiveSort(chosenSort, kind),
    filters,
  };
  // The flag goes along because, before the stored choice is loaded, the sort in the question need
  // not be the one the user chose.
  const query = useProductList(asked, isSortKnown);
  const noun = kindLabel(kind);

  return (
    <Screen testID="screen-products" scroll={false} insetTop={false}>
      <StepsAside>
        <SegmentedControl
          testID="products-kind"
          accessibilityLabel={TEXTS.kind}
          options={KINDS}
          value={kind}
          onChange={setKind}
        />
      </StepsAside>
      <SearchField
        testID="input-products-search"
        placeholder={TEXTS.search(noun)}
        accessibilityLabel={TEXTS.searchLabel(noun)}
        value={search}
        onChangeText={setSearch}
        busy={query.isLoading}
      />
      <StepsAside style={[styles.controls, { gap: space[2] }]}>
        <FilterButton
          testID="btn-products-filter"
          count={activeFilterCount(filters, kind)}
          onPress={() => setIsFiltering(true)}
        />
        <SortDropdown
          testID="products-sort"
          options={sortOptionsFor(kind)}
          value={asked.sort}
          onChange={(next) => void storedSort.choose(next)}
        />
      </StepsAside>
      <SheetHolder sheet={isFiltering}>
        {() => (
          <ProductFilterSheet
            kind={kind}
            value={filters}
            onApply={(next) => {
              // Clear and apply both end here: the new filters replace the old ones entirely and
              // the sheet closes in the same step.
              setFilters(next);
              setIsFiltering(false);
            }}
            onClose={() => setIsFiltering(false)}
          />
        )}
      </SheetHolder>
      <ProductList asked={asked} query={query} onClearFilters={() => setFilters(EMPTY_FILTERS)} />
    </Screen>
  );
}

/**
 * The query must have been made from this very question, since caption, empty text and the sharing
 * of a row all rely on it.
 */
type ProductListProps = {
  asked: ProductListQuery;
  query: ReturnType<typeof useProductList>;
  onClearFilters: () => void;
};

type KeyedRow = { key: string; row: PriceViewItem };

/**
 * Flattens the pages before numbering, so rows without an item number get distinct keys across
 * pages: with 20 rows on the first page, the second row of the next one becomes "row-21". Rows are
 * then made unique by key, as the same item can turn up on two pages when the data shifts between
 * requests, and a repeated key would confuse the list.
 */
const keyedRowsOf = (pages: readonly PriceViewPage[]): KeyedRow[] =>
  uniqueRows(
    pages.flatMap(({ list }) => list).map((row, index) => ({ key: row.itemNumber || `row-${index}`, row })),
    ({ key }) => key,
  );

function ProductList({ asked, query, onClearFilters }: ProductListProps) {
  const { space } = useTheme();
  const router = useRouter();
  const shareProduct = useShareProduct(asked);
  const { kind, search, filters } = asked;
  const noun = kindLabel(kind);
  // Separates "nothing matches" from "nothing exists": only a search or an active filter makes the
  // empty list suggest changing them.
  const isNarrowed = !!search || activeFilterCount(filters, kind) > 0;

  // The row is shared under its id before the push, so that call has been made by the time the
  // detail screen mounts. The kind travels with the id, as the detail screen needs both.
  const open = (row: PriceViewItem) => {
    const id = row.itemNumber;
    // Without an item number there is no detail to address, so pressing such a card does nothing.
    if (!id) return;
    shareProduct(id, row);
    router.push({ pathname: '/products/[id]', params: { id, kind } });
  };

  // The question is turned into text for the list, so it compares by content: an equal question
  // built in a later render gives the same string, while a changed kind, search, sort or filter
  // gives another.
  return (
    <QueryView query={query} failed={TEXTS.failed(noun)} skeletons={[128, 128, 128, 128]}>
      {({ pages }) => (
        <LongList
          testID="products-list"
          topTestID="products-scroll-top"
          query={query}
          question={JSON.stringify(asked)}
          rows={keyedRowsOf(pages)}
          keyOf={({ key }) => key}
          renderRow={({ row }) => (
            <View style={{ paddingBottom: space[3] }}>
              <ProductCard row={row} kind={kind} onPress={open} />
            </View>
          )}
          failed={TEXTS.failed(noun)}
          empty={
            <EmptyState
              testID="products-empty"
              title={isNarrowed ? TEXTS.notFound(noun) : TEXTS.empty(noun)}
              description={isNarrowed ? TEXTS.otherSearch : undefined}
            />
          }
          ListHeaderComponent={
            <ListHeader asked={asked} total={pages[0]?.totalRecords ?? 0} onClearFilters={onClearFilters} />
          }
        />
      )}
    </QueryView>
  );
}

type ListHeaderProps = { asked: ProductListQuery; total: number; onClearFilters: () => void };

/**
 * The total comes from the first page and counts all matches, not the rows loaded so far: with 20
 * rows loaded of 57 the caption says 57.
 */
function ListHeader({ asked, total, onClearFilters }: ListHeaderProps) {
  const { space } = useTheme();
  const { kind, search, filters } = asked;
  const [count, noun] = [formatMoney(total), kindLabel(kind)];
  // With a search the caption quotes it, in its folded form. Clearing is offered only while
  // filters are active; a search alone does not bring it up, and clearing leaves the search as it
  // is.
  return (
    <View style={{ paddingBottom: space[3] }}>
      <ListCaption
        text={search ? TEXTS.found(count, noun, search) : TEXTS.count(count, noun)}
        clearTestID="btn-products-clear-filters"
        onClear={activeFilterCount(filters, kind) > 0 ? onClearFilters : undefined}
      />
    </View>
  );
}

const styles = StyleSheet.create({ controls: { flexDirection: 'row', alignItems: 'center' } });
