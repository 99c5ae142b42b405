/*
 * Shows open receivables grouped by a chosen dimension, inside a MenuScreen tied to the report's
 * menu path. One filters object feeds the query, the count on the filter button and the dimension
 * chips, while the search text stays out of the request and goes to the list instead. The chips,
 * the sheet and the clearing of filters all commit through the same function, so the query is
 * given a complete set of filters each time.
 */
import { useDeferredValue, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { FollowupFilterSheet } from './FollowupFilterSheet';
import { FollowupList } from './FollowupList';
import { useReceivablesFollowup } from './queries';
import {
  activeFilterCount,
  DIMENSION_OPTIONS,
  dimensionLabelOf,
  type FollowupFilters,
  INITIAL_FILTERS,
  isAggregateDimension,
  NO_FILTERS,
  RECEIVABLES_MENU_PATH,
} from './rules';

const SCREEN = 'screen-receivables';

const TEXTS = {
  title: 'پیگیری مطالبات',
  subtitle: 'سررسید و مانده مطالبات به تفکیک بُعد',
  searchCustomers: 'جستجوی نام یا کد تفصیلی مشتری',
  searchCustomersLabel: 'جستجوی نام یا کد تفصیلی مشتری در فهرست گروه‌ها',
  search: (dimension: string) => `جستجو در ${dimension}`,
  searchLabel: (dimension: string) => `جستجو در نام ${dimension} در فهرست گروه‌ها`,
  dimension: 'نمایش بر اساس',
} as const;

export const ReceivablesFollowupScreen = () => (
  <MenuScreen
    keepsVisit
    title={TEXTS.title}
    subtitle={TEXTS.subtitle}
    menuPaths={[RECEIVABLES_MENU_PATH]}
    headerTestID="header-receivables"
    screenTestID={SCREEN}
    deniedTestID="receivables-denied"
    skeletons={[120]}
  >
    <ReceivablesFollowup />
  </MenuScreen>
);

/**
 * Kept apart from the exported screen so that its hooks, the query among them, run only once
 * MenuScreen renders its children.
 */
function ReceivablesFollowup() {
  const { space } = useTheme();
  const [filters, setFilters] = useState(INITIAL_FILTERS);
  // Separate from the filters, so typing changes neither the request nor the query key.
  const [search, setSearch] = useState('');
  // Typing never waits for a long list.
  const settledSearch = useDeferredValue(search);
  const [isFiltering, setIsFiltering] = useState(false);

  const query = useReceivablesFollowup(filters);
  const dimension = dimensionLabelOf(filters.groupBy);
  // Grouped by customer, the search field mentions the code as well as the name; the other
  // dimensions put their own label into the text.
  const isByGroup = isAggregateDimension(filters.groupBy);

  // Expects the whole set of filters, since it replaces the old one. From the chips the closing
  // changes nothing when the sheet is already shut.
  function apply(next: FollowupFilters) {
    setFilters(next);
    setIsFiltering(false);
  }

  return (
    <Screen testID={SCREEN} insetTop={false} scroll={false}>
      <SearchField
        testID="input-receivables-search"
        placeholder={isByGroup ? TEXTS.search(dimension) : TEXTS.searchCustomers}
        accessibilityLabel={isByGroup ? TEXTS.searchLabel(dimension) : TEXTS.searchCustomersLabel}
        value={search}
        onChangeText={setSearch}
        busy={query.isLoading}
      />
      <StepsAside style={[styles.controls, { gap: space[2] }]}>
        <FilterButton
          testID="btn-receivables-filter"
          count={activeFilterCount(filters)}
          onPress={() => setIsFiltering(true)}
        />
        <View style={styles.chips}>
          <ChipGroup
            testID="receivables-dimension"
            accessibilityLabel={TEXTS.dimension}
            options={DIMENSION_OPTIONS}
            value={filters.groupBy}
            onChange={(groupBy) => apply({ ...filters, groupBy })}
          />
        </View>
      </StepsAside>
      <SheetHolder sheet={isFiltering}>
        {() => <FollowupFilterSheet value={filters} onApply={apply} onClose={() => setIsFiltering(false)} />}
      </SheetHolder>
      <FollowupList
        query={query}
        filters={filters}
        search={settledSearch}
        onClearFilters={() => {
          // A search text left behind could still hide rows after the filters are gone.
          setSearch('');
          // NO_FILTERS is spread last and has no groupBy, so overdue cheques by city become all
          // kinds by city, not by customer.
          apply({ ...filters, ...NO_FILTERS });
        }}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  controls: { flexDirection: 'row', alignItems: 'center' },
  chips: { flex: 1, minWidth: 0 },
});
