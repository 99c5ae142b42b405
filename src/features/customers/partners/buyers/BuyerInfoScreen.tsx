/*
 * Shows the list of customers with a search field, filters, tabs by kind, and one sheet over it
 * for details and changes. The outer component holds which sheet is open, since both its header
 * button and the body open sheets. The body holds the tab, the filters and the typed text, and
 * hands them down to the list, which chooses between paged reading and search. A pressed row goes
 * back up as a request for the detail sheet, and applied filters come back from the sheet, which
 * then closes.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDebouncedValue } from '@/core/debounced';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { PagedList } from '@/design/lists/PagedList';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { BuyerCard } from './BuyerCard';
import { BuyerSheet, type OpenBuyerSheet } from './BuyerSheet';
import { useBuyerSearch, useBuyers } from './queries';
import type { BuyerFilters, BuyerRow, BuyerTab } from './records';
import { BUYER_MENU_PATH, buyerFilterCount, buyerKey, mergeBuyerRows, NO_BUYER_FILTERS } from './rules';

const TEXTS = {
  title: 'مشتریان',
  add: 'مشتری تازه',
  search: 'نام، نام مستعار، موبایل یا کد ملی',
  searchLabel: 'جستجوی مشتری',
  kind: 'نوع مشتری',
  failed: 'دریافت فهرست مشتریان انجام نشد.',
  notFound: 'مشتری‌ای با این مشخصات پیدا نشد.',
  empty: 'مشتری‌ای ثبت نشده است.',
} as const;

/**
 * The values are those of BuyerTab, checked by the satisfies clause, and they go on as they are to
 * the queries and to the sheet for adding. A misspelt value therefore fails to compile instead of
 * asking for an unknown kind.
 */
const TABS = [
  { value: 'all', label: 'همه' },
  { value: 'private', label: 'حقیقی' },
  { value: 'legal', label: 'حقوقی' },
] as const satisfies { value: BuyerTab; label: string }[];

/**
 * One search is several requests, so typing has to rest before it goes out: four digits typed with
 * less than 400 ms between them lead to one search instead of four.
 */
const SEARCH_PAUSE_MS = 400;
const SCREEN = 'screen-buyers';

/** The customers of the business. */
export function BuyerInfoScreen() {
  // One value stands for all sheets, so at most one is open, and showing another replaces it. Null
  // means that none is open.
  const [sheet, show] = useState<OpenBuyerSheet | null>(null);
  return (
    <MenuScreen
      title={TEXTS.title}
      menuPaths={[BUYER_MENU_PATH]}
      headerTestID="header-buyers"
      screenTestID={SCREEN}
      action={
        <AppButton
          testID="btn-buyer-add"
          variant="secondary"
          title={TEXTS.add}
          onPress={() => show({ name: 'add' })}
        />
      }
    >
      <Buyers sheet={sheet} show={show} />
    </MenuScreen>
  );
}

type BuyersProps = { sheet: OpenBuyerSheet | null; show: (sheet: OpenBuyerSheet | null) => void };

function Buyers({ sheet, show }: BuyersProps) {
  const { space } = useTheme();
  const [tab, setTab] = useState<BuyerTab>('all');
  // Kept here and not in the sheet, so that the choice outlasts the sheet and the button can count
  // it.
  const [filters, setFilters] = useState(NO_BUYER_FILTERS);
  const [search, setSearch] = useState('');
  return (
    <Screen testID={SCREEN} scroll={false} insetTop={false}>
      <View style={[styles.row, { gap: space[2] }]}>
        <View style={styles.search}>
          <SearchField
            testID="input-buyer-search"
            placeholder={TEXTS.search}
            accessibilityLabel={TEXTS.searchLabel}
            value={search}
            onChangeText={setSearch}
          />
        </View>
        <FilterButton
          testID="btn-buyer-filters"
          count={buyerFilterCount(filters)}
          onPress={() => show({ name: 'filters' })}
        />
      </View>
      <StepsAside>
        <SegmentedControl
          testID="buyer-tabs"
          accessibilityLabel={TEXTS.kind}
          options={TABS}
          value={tab}
          onChange={setTab}
        />
      </StepsAside>
      <BuyerList
        tab={tab}
        filters={filters}
        search={search}
        onOpen={(row) => show({ name: 'detail', row })}
      />
      <SheetHolder sheet={sheet}>
        {(open) => (
          <BuyerSheet
            sheet={open}
            tab={tab}
            filters={filters}
            onFilters={(next) => {
              // The list asks anew with these filters under a key of their own. Closing is done
              // here because the filter sheet gets this function as it is, and no close comes with
              // it from BuyerSheet.
              setFilters(next);
              show(null);
            }}
            show={show}
          />
        )}
      </SheetHolder>
    </Screen>
  );
}

type BuyerListProps = {
  tab: BuyerTab;
  filters: BuyerFilters;
  search: string;
  onOpen: (row: BuyerRow) => void;
};

/**
 * Pages can overlap when rows move on the server between two readings, so they are merged before
 * they are drawn, and buyerKey then names each row once. The question string joins everything the
 * answer depends on: tab, filters and the text after its pause. Something new that narrows the
 * list belongs in it too.
 */
function BuyerList({ tab, filters, search, onOpen }: BuyerListProps) {
  const { space } = useTheme();
  // Blanks count as an emptied field: the list comes back without a pause.
  const text = useDebouncedValue(search.trim(), SEARCH_PAUSE_MS);
  // Both hooks run on each render, as hooks must. While a search is shown the list stays
  // subscribed and keeps its pages, so emptying the field brings them back without a request for
  // them.
  const list = useBuyers(tab, filters);
  const found = useBuyerSearch(tab, text, filters);
  // The search rests while there is no text. Whichever query is chosen feeds both the view and the
  // list, so that loading, failure and further pages belong to the rows on the screen.
  const query = text ? found : list;
  // The tab does not count as narrowing: an empty tab of companies says that none is recorded,
  // while a text or a filter without a match says that none was found.
  const isNarrowed = !!text || buyerFilterCount(filters) > 0;
  return (
    <QueryView query={query} failed={TEXTS.failed} hidesOldData>
      {({ pages }) => (
        <PagedList
          testID="buyer-list"
          query={query}
          question={JSON.stringify([tab, filters, text])}
          rows={mergeBuyerRows(pages.map((page) => page.list))}
          keyOf={buyerKey}
          renderRow={(row, index) => (
            <View style={{ paddingBottom: space[2] }}>
              <BuyerCard row={row} isOdd={index % 2 === 1} onOpen={() => onOpen(row)} />
            </View>
          )}
          onEndReachedThreshold={0.4}
          failed={TEXTS.failed}
          empty={<EmptyState title={isNarrowed ? TEXTS.notFound : TEXTS.empty} />}
        />
      )}
    </QueryView>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  search: { flex: 1, minWidth: 0 },
});
