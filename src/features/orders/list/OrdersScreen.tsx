/*
 * Shows the business's sale and purchase orders with search, date range, sorting and filters.
 * `OrdersScreen` waits for the access rights and passes on the kinds the account may see. `Orders`
 * holds the choices and builds one query object from them, which both the request and the list
 * depend on. `OrderList` draws the loaded pages and opens an order after sharing its row with the
 * cache.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDebouncedValue } from '@/core/debounced';
import { uniqueRows } from '@/core/http/replies';
import { useAccess } from '@/core/session/access';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchField } from '@/design/inputs/SearchField';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { LongList } from '@/design/lists/LongList';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { SortDropdown } from '@/design/sheets/SortDropdown';
import { useTheme } from '@/design/theme';
import { AccessWait } from '@/frame/navigation/AccessWait';
import { createStoredChoice } from '@/frame/start/storedChoice';
import { useOrderList, useShareOrderRow } from '../queries';
import { type OrderKind, type OrderStateRow, PARTY_LABEL } from '../records';
import { ListHeader } from './ListHeader';
import { OrderCard } from './OrderCard';
import { OrderFilterSheet } from './OrderFilterSheet';
import {
  activeFilterCount,
  DEFAULT_RANGE,
  DEFAULT_SORT,
  EMPTY_FILTERS,
  isOrderSort,
  MENU_PATH,
  type OrderListQuery,
  type OrderRange,
  type OrderSort,
  RANGE_OPTIONS,
  SEARCH_DEBOUNCE_MS,
  SORT_OPTIONS,
} from './request';

const TEXTS = {
  noAccess: 'دسترسی ندارید',
  noMenu: 'منوی «ردیابی درخواست فروش» یا «ردیابی درخواست خرید» برای حساب شما فعال نیست.',
  kind: 'نوع درخواست',
  // The party depends on the kind, so the placeholder changes when the user switches between sales
  // and purchases.
  search: (party: string) => `شماره درخواست، شماره فاکتور یا نام ${party}`,
  searchLabel: 'جستجوی درخواست',
  range: 'بازهٔ تاریخ درخواست',
  failed: 'دریافت فهرست درخواست‌ها با خطا مواجه شد.',
  notFound: 'درخواستی با این فیلترها پیدا نشد.',
  empty: 'در این بازه درخواستی ثبت نشده است.',
} as const;

/**
 * The order matters: the first allowed kind is the one shown before the user picks, so sales come
 * first for an account with both.
 */
const KINDS = [
  { value: 'sale', label: 'درخواست‌های فروش' },
  { value: 'purchase', label: 'درخواست‌های خرید' },
] as const satisfies { value: OrderKind; label: string }[];

/**
 * Keeps the chosen sorting between starts of the app.
 */
const storedSort = createStoredChoice<OrderSort>({
  key: 'orders.sort.v1',
  // Stored text that isn't a known sort falls back to the default, so a value that is no longer
  // offered can't reach the request.
  parse: (text) => (isOrderSort(text) ? text : DEFAULT_SORT),
  format: (sort) => sort,
});

/** Follows the requests of the business through their states. */
export function OrdersScreen() {
  const access = useAccess();
  // Each kind has its own menu path, and holding that menu is what makes the kind available.
  const allowed = KINDS.filter(({ value }) => access.can({ anyMenuPath: [MENU_PATH[value]] }));
  // Readiness is checked first. Until the rights are known `allowed` may be empty, and the user
  // would be told that access is missing while it is still loading.
  return (
    <Screen testID="screen-orders" scroll={false} insetTop={false}>
      {!access.ready ? (
        <AccessWait access={access} />
      ) : allowed.length ? (
        <Orders kinds={allowed} />
      ) : (
        <EmptyState title={TEXTS.noAccess} description={TEXTS.noMenu} />
      )}
    </Screen>
  );
}

function Orders({ kinds }: { kinds: readonly (typeof KINDS)[number][] }) {
  const { space } = useTheme();
  // Null until the user picks, so the default follows from `kinds` and needn't be kept in step
  // with it.
  const [chosenKind, setChosenKind] = useState<OrderKind | null>(null);
  const [search, setSearch] = useState('');
  const [range, setRange] = useState<OrderRange>(DEFAULT_RANGE);
  const [filters, setFilters] = useState(EMPTY_FILTERS);
  const [isFiltering, setIsFiltering] = useState(false);
  const { value: sort, loaded: isSortKnown } = storedSort.useChoice();

  // Falls back to the first kind both before a choice is made and when the chosen kind is no
  // longer allowed.
  const current = kinds.find(({ value }) => value === chosenKind) ?? kinds[0];
  // `kinds` has at least one entry, as `OrdersScreen` shows this component for a non-empty list;
  // the "sale" fallback satisfies the type.
  const kind = current?.value ?? 'sale';
  // The search is trimmed before it is debounced, so typing a space at the end causes no new
  // request; a blank search becomes null. The field itself shows `search` as typed. The other
  // choices take effect at once.
  const asked: OrderListQuery = {
    kind,
    range,
    search: useDebouncedValue(search.trim(), SEARCH_DEBOUNCE_MS) || null,
    sort,
    filters,
  };
  // `isSortKnown` says whether the stored sorting has been read; before that `sort` may not be the
  // one the user chose.
  const query = useOrderList(asked, isSortKnown);
  // Depends on the kind as well as the filters. The same number goes to the filter button, the
  // clear button and the text of the empty list.
  const filterCount = activeFilterCount(filters, kind);

  // The kind switch appears for more than one kind; otherwise a heading names the single one. The
  // sheet is given as a function, so its element is created when the holder calls for it. Its
  // provinces come from the first page and are empty until that has loaded. Choosing a status
  // replaces that one field, while clearing resets everything but the status.
  return (
    <>
      <StepsAside>
        {kinds.length > 1 ? (
          <SegmentedControl
            testID="orders-kind"
            accessibilityLabel={TEXTS.kind}
            options={kinds}
            value={kind}
            onChange={(next) => {
              setChosenKind(next);
              // The filters go with the kind, as province and face-to-face belong to sales. The
              // status is reset as well; search, range and sorting stay.
              setFilters(EMPTY_FILTERS);
            }}
          />
        ) : (
          <AppText variant="heading4" accessibilityRole="header">
            {current?.label}
          </AppText>
        )}
      </StepsAside>
      <SearchField
        testID="input-orders-search"
        placeholder={TEXTS.search(PARTY_LABEL[kind])}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
        busy={query.isLoading}
      />
      <StepsAside style={{ gap: space[3] }}>
        <View style={[styles.controls, { gap: space[2] }]}>
          <FilterButton testID="btn-orders-filter" count={filterCount} onPress={() => setIsFiltering(true)} />
          <SortDropdown
            testID="orders-sort"
            options={SORT_OPTIONS}
            value={sort}
            onChange={(next) => void storedSort.choose(next)}
          />
        </View>
        <ChipGroup
          testID="orders-range"
          accessibilityLabel={TEXTS.range}
          options={RANGE_OPTIONS}
          value={range}
          onChange={setRange}
        />
      </StepsAside>
      <SheetHolder sheet={isFiltering}>
        {() => (
          <OrderFilterSheet
            kind={kind}
            value={filters}
            provinces={query.data?.pages[0]?.prevOptions ?? []}
            onApply={(next) => {
              setFilters(next);
              // Closing right after storing ends the draft, so the next opening starts from the
              // filters now in force.
              setIsFiltering(false);
            }}
            onClose={() => setIsFiltering(false)}
          />
        )}
      </SheetHolder>
      <OrderList
        asked={asked}
        query={query}
        filterCount={filterCount}
        onStatus={(status) => setFilters({ ...filters, status })}
        onClearFilters={() => setFilters({ ...EMPTY_FILTERS, status: filters.status })}
      />
    </>
  );
}

type OrderListProps = {
  /**
   * The query as sent, with the debounced search, so texts and cache entries fit the rows shown
   * and not what is still being typed.
   */
  asked: OrderListQuery;
  query: ReturnType<typeof useOrderList>;
  filterCount: number;
  onStatus: (status: string | null) => void;
  onClearFilters: () => void;
};

/**
 * Draws the result for `asked` and keeps no state of its own; changes to the filters go back up
 * through the callbacks.
 */
function OrderList({ asked, query, filterCount, onStatus, onClearFilters }: OrderListProps) {
  const { space } = useTheme();
  const router = useRouter();
  // Bound to `asked`, the query from which the pressed row comes.
  const shareRow = useShareOrderRow(asked);
  const { kind, search, filters } = asked;

  const open = (row: OrderStateRow) => {
    // The row is shared before navigating, so that the order's page can find it in the cache from
    // its first render. The kind goes along in the route, since the row is stored apart for sales
    // and purchases.
    shareRow(row);
    router.push({ pathname: '/orders/[id]', params: { id: row.orderHeaderId, kind } });
  };

  // Rows can shift between two page requests and bring the same order twice; `uniqueRows` compares
  // by id, as repeated keys would upset the list. `question` is the query as text and changes with
  // any of its parts. Summary, total and statuses are read from the first page. The empty text
  // checks `filters.status` separately because `filterCount` leaves it out: with just a status
  // chosen, the message still speaks of filters.
  return (
    <QueryView query={query} failed={TEXTS.failed} skeletons={[120, 120, 120]}>
      {({ pages }) => (
        <LongList
          testID="orders-list"
          topTestID="orders-scroll-top"
          query={query}
          question={JSON.stringify(asked)}
          rows={uniqueRows(
            pages.flatMap(({ list }) => list),
            ({ orderHeaderId }) => orderHeaderId,
          )}
          keyOf={({ orderHeaderId }) => orderHeaderId}
          renderRow={(row) => (
            <View style={{ paddingBottom: space[3] }}>
              <OrderCard row={row} kind={kind} onPress={open} />
            </View>
          )}
          failed={TEXTS.failed}
          empty={
            <EmptyState
              testID="orders-empty"
              title={search || filterCount || filters.status ? TEXTS.notFound : TEXTS.empty}
            />
          }
          ListHeaderComponent={
            <ListHeader
              summary={pages[0]?.summary ?? null}
              total={pages[0]?.totalRecords ?? 0}
              statusOptions={pages[0]?.statusOptions ?? []}
              status={filters.status}
              onStatus={onStatus}
              filterCount={filterCount}
              onClearFilters={onClearFilters}
            />
          }
        />
      )}
    </QueryView>
  );
}

const styles = StyleSheet.create({ controls: { flexDirection: 'row', alignItems: 'center' } });
