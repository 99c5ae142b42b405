/*
 * Lists the counterparties page by page, with a search field, a filter sheet and totals above the
 * rows. The typed text, once trimmed and debounced, joins the applied filters in one question, and
 * that question drives the paged query. The first page supplies the total count, the filter
 * options, the summary and the columns; later pages only add rows. The sheet and the clear actions
 * change the filters or the text, which leads to a new question.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDebouncedValue } from '@/core/debounced';
import { uniqueRows } from '@/core/http/replies';
import { toPersianDigits } from '@/core/text/digits';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { ListCaption } from '@/design/lists/ListCaption';
import { LongList } from '@/design/lists/LongList';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { CUSTOMER_CARD_MENU_PATH, CUSTOMER_CARD_TITLE } from '../access';
import { CustomerCardFilterSheet } from './CustomerCardFilterSheet';
import { CustomerCardRowCard } from './CustomerCardRowCard';
import { CustomerCardSummaryTiles } from './CustomerCardSummaryTiles';
import { useCustomerCardList } from './queries';
import type { CustomerCardListRow, CustomerCardPage, CustomerCardQuery } from './records';
import { activePanelFilterCount, EMPTY_FILTERS, SEARCH_DEBOUNCE_MS } from './request';
import { nameWithCity, summaryCardsOf, valueLeavesOf } from './rules';

const TEXTS = {
  subtitle: 'مانده و اعتبار طرف حساب‌ها',
  search: 'نام یا کد تفصیلی',
  searchLabel: 'جستجو در نام طرف حساب یا کد تفصیلی',
  count: (count: number) => `${toPersianDigits(count)} طرف حساب`,
  clear: 'پاک کردن فیلترها',
  clearLabel: 'پاک کردن جستجو و فیلترها',
  failed: 'دریافت فهرست کارت طرف مقابل با خطا مواجه شد.',
  notFound: 'طرف حسابی با این فیلترها پیدا نشد.',
  empty: 'هنوز طرف حسابی برای نمایش وجود ندارد.',
} as const;

const SCREEN = 'screen-customer-card';

/** The counterparties of the business with their balances. */
export const CustomerCardListScreen = () => (
  <MenuScreen
    title={CUSTOMER_CARD_TITLE}
    subtitle={TEXTS.subtitle}
    menuPaths={[CUSTOMER_CARD_MENU_PATH]}
    detail="customer-card-detail"
    headerTestID="customer-card-header"
    screenTestID={SCREEN}
    skeletons={[44, 140]}
  >
    <CustomerCards />
  </MenuScreen>
);

/**
 * Owns the text, the applied filters and the open state of the sheet; FoundCards below gets only
 * the results and a way to clear.
 */
function CustomerCards() {
  const { controlHeight, space } = useTheme();
  const [input, setInput] = useState('');
  const [filters, setFilters] = useState(EMPTY_FILTERS);
  const [isFiltering, setIsFiltering] = useState(false);
  // Trimming comes before the debounce, so a trailing space asks nothing new. Blank text becomes
  // null, which makes a field of mere spaces the same question as an empty one.
  const search = useDebouncedValue(input.trim(), SEARCH_DEBOUNCE_MS) || null;

  // A new object on each render, hence the JSON text passed to FoundCards: equal questions give
  // equal strings.
  const asked: CustomerCardQuery = { ...filters, search };
  const query = useCustomerCardList(asked);
  // Undefined until a page has come; until then there is no filter button and the caption is
  // empty.
  const firstPage = query.data?.pages[0];
  const filterCount = activePanelFilterCount(filters);
  // The filters are reset at once, while the search follows when the debounce has run.
  const clear = () => {
    setInput('');
    setFilters(EMPTY_FILTERS);
  };
  // Present only while something narrows the list. FoundCards relies on that: with it, an empty
  // list says that nothing was found and offers to clear; without it, that there are no
  // counterparties yet. It looks at the debounced search, so it does not react to text that has
  // not been asked for yet.
  const onClear = search || filterCount ? clear : undefined;

  return (
    <Screen testID={SCREEN} scroll={false} insetTop={false}>
      <SearchField
        testID="input-customer-card-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={input}
        onChangeText={setInput}
        busy={query.isLoading}
      />
      <StepsAside style={[styles.controls, { gap: space[3], minHeight: controlHeight.md }]}>
        {firstPage?.filterOptions && (
          <FilterButton
            testID="btn-customer-card-filters"
            count={filterCount}
            onPress={() => setIsFiltering(true)}
          />
        )}
        <View style={styles.caption}>
          <ListCaption
            text={firstPage ? TEXTS.count(firstPage.totalRows) : ''}
            clearTestID="btn-customer-card-clear"
            clearLabel={TEXTS.clearLabel}
            onClear={onClear}
          />
        </View>
      </StepsAside>
      <SheetHolder sheet={isFiltering && firstPage?.filterOptions}>
        {(options) => (
          <CustomerCardFilterSheet
            value={filters}
            options={options}
            onApply={(next) => {
              // Both updates land in one render, so the sheet closes as the new question is asked.
              setFilters(next);
              setIsFiltering(false);
            }}
            onClose={() => setIsFiltering(false)}
          />
        )}
      </SheetHolder>
      <QueryView testID="customer-card-error" query={query} failed={TEXTS.failed} skeletons={[150, 150, 150]}>
        {({ pages }) => (
          <FoundCards query={query} question={JSON.stringify(asked)} pages={pages} onClear={onClear} />
        )}
      </QueryView>
    </Screen>
  );
}

type KeyedRow = { key: string; row: CustomerCardListRow };

/**
 * The index runs over the rows of all pages together, so it cannot repeat from page to page: the
 * first row of a second page after 20 rows gets `row-20` if it has no id, and keeps that key as
 * more pages come. An empty id counts as none. Rows with the same id share a key, by which
 * `uniqueRows` tells them apart.
 */
const keyedRowsOf = (pages: readonly CustomerCardPage[]): KeyedRow[] =>
  uniqueRows(
    pages.flatMap(({ rows }) => rows).map((row, index) => ({ key: row.detailId || `row-${index}`, row })),
    ({ key }) => key,
  );

type FoundCardsProps = {
  query: ReturnType<typeof useCustomerCardList>;
  /**
   * Changes with the search or the filters, but not when a further page of the same question
   * arrives.
   */
  question: string;
  pages: readonly CustomerCardPage[];
  onClear: (() => void) | undefined;
};

function FoundCards({ query, question, pages, onClear }: FoundCardsProps) {
  const { space } = useTheme();
  const router = useRouter();
  const summary = pages[0]?.summary;
  // Taken from the first page alone, so all rows show the same columns whatever the later pages
  // say in their meta.
  const columns = valueLeavesOf(pages[0]?.meta ?? []);
  // The name travels with the id, so the detail screen has it before any reply. A row without an
  // id sends an empty one.
  const open = (row: CustomerCardListRow) =>
    router.push({
      pathname: '/customer-card-detail',
      params: { id: row.detailId ?? '', name: nameWithCity(row) },
    });
  return (
    <LongList
      testID="customer-card-list"
      topTestID="customer-card-scroll-top"
      retryTestID="btn-customer-card-retry-page"
      saysEnd={false}
      query={query}
      question={question}
      rows={keyedRowsOf(pages)}
      keyOf={({ key }) => key}
      renderRow={({ row }, index) => (
        <View style={{ paddingBottom: space[3] }}>
          <CustomerCardRowCard
            testID={`customer-card-row-${index}`}
            row={row}
            columns={columns}
            onOpen={open}
          />
        </View>
      )}
      failed={TEXTS.failed}
      empty={
        onClear ? (
          <View style={{ gap: space[3] }}>
            <EmptyState testID="customer-card-empty" title={TEXTS.notFound} />
            <AppButton
              testID="btn-customer-card-empty-clear"
              variant="secondary"
              title={TEXTS.clear}
              onPress={onClear}
            />
          </View>
        ) : (
          <EmptyState testID="customer-card-empty" title={TEXTS.empty} />
        )
      }
      ListHeaderComponent={
        summary ? (
          <View style={{ paddingBottom: space[3] }}>
            <CustomerCardSummaryTiles items={summaryCardsOf(summary)} />
          </View>
        ) : null
      }
    />
  );
}

/**
 * The caption takes the width that the button leaves; the minimum of 0 lets it shrink instead of
 * pushing the button out.
 */
const styles = StyleSheet.create({
  controls: { flexDirection: 'row', alignItems: 'center' },
  caption: { flex: 1, minWidth: 0 },
});
