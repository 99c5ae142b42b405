import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAccess } from '@/core/access';
import { useDebouncedValue } from '@/core/debounced';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { PagedList } from '@/design/lists/PagedList';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { useTheme } from '@/design/theme';
import { backToMore } from '@/frame/navigation/menuRoutes';
import { NoAccess } from '@/frame/navigation/NoAccess';
import { useIsOpenTab } from '@/frame/navigation/openTab';
import { BuyerCard } from './BuyerCard';
import { BuyerFilterSheet } from './BuyerFilterSheet';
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

const TABS = [
  { value: 'all', label: 'همه' },
  { value: 'private', label: 'حقیقی' },
  { value: 'legal', label: 'حقوقی' },
] as const satisfies { value: BuyerTab; label: string }[];

const SEARCH_PAUSE_MS = 400;
const HEADER = {
  testID: 'header-buyers',
  title: TEXTS.title,
  belowAppHeader: true,
  onBack: backToMore,
} as const;
const SCREEN = { testID: 'screen-buyers', scroll: false, insetTop: false } as const;

/** The customers of the business. */
export function BuyerInfoScreen() {
  const { ready, can } = useAccess();
  // The tabs keep a screen that was left; each visit begins anew.
  const isOpen = useIsOpenTab();
  if (!ready || can({ anyMenuPath: [BUYER_MENU_PATH] })) return isOpen && <Buyers />;
  return (
    <>
      <ScreenHeader {...HEADER} />
      <Screen {...SCREEN}>
        <NoAccess menu={TEXTS.title} />
      </Screen>
    </>
  );
}

function Buyers() {
  const { space } = useTheme();
  const [tab, setTab] = useState<BuyerTab>('all');
  const [filters, setFilters] = useState(NO_BUYER_FILTERS);
  const [search, setSearch] = useState('');
  const [sheet, show] = useState<OpenBuyerSheet | 'filters' | null>(null);
  const close = () => show(null);
  return (
    <>
      <ScreenHeader
        {...HEADER}
        action={
          <AppButton
            testID="btn-buyer-add"
            variant="secondary"
            title={TEXTS.add}
            onPress={() => show(tab === 'all' ? { name: 'kind' } : { name: 'form', kind: tab })}
          />
        }
      />
      <Screen {...SCREEN}>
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
            onPress={() => show('filters')}
          />
        </View>
        <SegmentedControl
          testID="buyer-tabs"
          accessibilityLabel={TEXTS.kind}
          options={TABS}
          value={tab}
          onChange={setTab}
        />
        <BuyerList
          tab={tab}
          filters={filters}
          search={search}
          onOpen={(row) => show({ name: 'detail', row })}
        />
      </Screen>
      <BuyerFilterSheet
        visible={sheet === 'filters'}
        value={filters}
        onApply={(next) => {
          setFilters(next);
          close();
        }}
        onClose={close}
      />
      {sheet && sheet !== 'filters' && <BuyerSheet sheet={sheet} show={show} />}
    </>
  );
}

type BuyerListProps = {
  tab: BuyerTab;
  filters: BuyerFilters;
  search: string;
  onOpen: (row: BuyerRow) => void;
};

function BuyerList({ tab, filters, search, onOpen }: BuyerListProps) {
  const { space } = useTheme();
  // Blanks count as an emptied field: the list comes back without a pause.
  const text = useDebouncedValue(search.trim(), SEARCH_PAUSE_MS);
  const list = useBuyers(tab, filters);
  const found = useBuyerSearch(tab, text, filters);
  const query = text ? found : list;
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
