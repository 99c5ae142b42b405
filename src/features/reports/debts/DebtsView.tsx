/*
 * Shows the debts of one variant with their search, flag chips and filter sheet. The state holds
 * what the user typed and picked; on each render it is turned into the filters that useDebtList
 * asks with. The loaded pages go through QueryView to DebtList, which joins them into one list of
 * cards. The sheet reports back through onApply, which replaces the applied filters and closes it.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDebouncedValue } from '@/core/debounced';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { ClearFiltersLink, ListCaption } from '@/design/lists/ListCaption';
import { LongList } from '@/design/lists/LongList';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { DebtCard } from './DebtCard';
import { DebtFilterSheet } from './DebtFilterSheet';
import {
  ALL,
  activeAdvancedCount,
  advancedOf,
  agingBucketOf,
  EMPTY_SHEET_FILTERS,
  FLAG_CHOICES,
  type FlagChoice,
  flagOf,
} from './filters';
import { useDebtList } from './queries';
import type { DebtFilters, DebtPage, DebtVariantKey } from './records';
import { DEBT_VARIANTS } from './variants';

const TEXTS = {
  flag: 'روزهای تاخیر یا مانده',
  failed: 'دریافت فهرست بدهی‌ها با خطا مواجه شد.',
  count: (total: number) => `${toPersianDigits(total)} قلم بدهی باز`,
  notFound: 'بدهی‌ای با این فیلترها پیدا نشد.',
  notFoundHint: 'عبارت جستجو یا فیلترها را تغییر دهید.',
  empty: 'بدهی بازی ثبت نشده است.',
} as const;

const SEARCH_DEBOUNCE_MS = 400;
const CLEAR_ID = 'btn-debts-clear';

type DebtsViewProps = { variant: DebtVariantKey; switcher: ReactNode };

export function DebtsView({ variant, switcher }: DebtsViewProps) {
  const { space } = useTheme();
  const [typed, setTyped] = useState('');
  const [flag, setFlag] = useState<FlagChoice>(ALL);
  const [sheetFilters, setSheetFilters] = useState(EMPTY_SHEET_FILTERS);
  const [isFiltering, setIsFiltering] = useState(false);

  // The request and the count on the filter button both use this parsed form, so text that can't
  // be read is neither sent nor counted.
  const advanced = advancedOf(sheetFilters.advanced);
  // The text is trimmed before the delay, so a space typed at the end is no new search, and an
  // empty text becomes null. Only the search waits for a pause of 400 ms; flag and sheet filters
  // take effect at once.
  const filters: DebtFilters = {
    search: useDebouncedValue(typed.trim(), SEARCH_DEBOUNCE_MS) || null,
    flag: flagOf(flag),
    agingBucket: agingBucketOf(sheetFilters.aging),
    advanced,
  };
  const query = useDebtList(filters, variant);
  // Each true adds 1. With the overdue flag, an amount from 500 and no aging choice this gives 1 +
  // 0 + 1 = 2. The search is left out, as its text is visible in the field.
  const filterCount =
    activeAdvancedCount(advanced) + Number(sheetFilters.aging !== ALL) + Number(flag !== ALL);

  // Has to reset all that can narrow the list, search included. A new filter kept in state of its
  // own belongs here too, or the list would stay narrowed after clearing.
  const clear = () => {
    setTyped('');
    setFlag(ALL);
    setSheetFilters(EMPTY_SHEET_FILTERS);
  };
  const { searchPlaceholder, searchLabel } = DEBT_VARIANTS[variant];
  // The filters object is new on each render, but its JSON text is equal for equal filters, so
  // question changes only with what is asked. onClear looks at the typed text and not the delayed
  // one, and therefore appears while the search still waits; spaces alone don't bring it up.
  return (
    <Screen testID="screen-debts" scroll={false} insetTop={false}>
      {switcher && <StepsAside>{switcher}</StepsAside>}
      <SearchField
        testID="input-debts-search"
        placeholder={searchPlaceholder}
        accessibilityLabel={searchLabel}
        value={typed}
        onChangeText={setTyped}
        busy={query.isLoading}
      />
      <StepsAside style={[styles.controls, { gap: space[2] }]}>
        <FilterButton testID="btn-debts-filter" count={filterCount} onPress={() => setIsFiltering(true)} />
        <View style={styles.fill}>
          <ChipGroup
            testID="debts-flag"
            accessibilityLabel={TEXTS.flag}
            options={FLAG_CHOICES}
            value={flag}
            onChange={setFlag}
          />
        </View>
      </StepsAside>
      <QueryView testID="debts-error" query={query} failed={TEXTS.failed} skeletons={[120, 120, 120]}>
        {({ pages }) => (
          <DebtList
            pages={pages}
            query={query}
            variant={variant}
            question={JSON.stringify(filters)}
            onClear={typed.trim() || filterCount ? clear : undefined}
          />
        )}
      </QueryView>
      <SheetHolder sheet={isFiltering}>
        {() => (
          <DebtFilterSheet
            variant={variant}
            value={sheetFilters}
            onApply={(next) => {
              // Stored as typed, not parsed, so a reopened sheet shows the user's own text again,
              // even the part that restricts nothing.
              setSheetFilters(next);
              setIsFiltering(false);
            }}
            onClose={() => setIsFiltering(false)}
          />
        )}
      </SheetHolder>
    </Screen>
  );
}

type DebtListProps = {
  pages: readonly DebtPage[];
  query: ReturnType<typeof useDebtList>;
  variant: DebtVariantKey;
  question: string;
  /** Given while a search or filters narrow the list. */
  onClear?: () => void;
};

/**
 * Whether onClear is given also tells the two empty cases apart: with it nothing matched, without
 * it there are no open debts. The link to clear sits in the caption while there are rows and in
 * the empty state otherwise, so both can share one test ID.
 */
function DebtList({ pages, query, variant, question, onClear }: DebtListProps) {
  const { space } = useTheme();
  // Numbering after the pages are joined makes each key unique and leaves the keys of earlier rows
  // unchanged when a page is added. Missing parts join as empty text: the second row without code,
  // name and reference gets "1||".
  const rows = pages
    .flatMap((page) => page.rows)
    .map((row, index) => ({
      // Several debts may look the same.
      key: [index, row.buyerDetailCode ?? row.ownerBusinessName, row.referenceNumberStr].join('|'),
      row,
    }));
  // The count is the total reported with the first page, not the number of rows loaded: after 20
  // of 21 debts the caption says 21.
  return (
    <LongList
      testID="debts-list"
      topTestID="debts-scroll-top"
      retryTestID="btn-debts-retry-page"
      saysEnd={false}
      query={query}
      question={question}
      rows={rows}
      keyOf={({ key }) => key}
      renderRow={({ row }) => <DebtCard row={row} variant={variant} />}
      failed={TEXTS.failed}
      ListHeaderComponent={
        <View style={{ paddingBottom: space[3] }}>
          <ListCaption
            text={TEXTS.count(pages[0]?.totalRows ?? 0)}
            clearTestID={CLEAR_ID}
            onClear={rows.length ? onClear : undefined}
          />
        </View>
      }
      empty={
        <View style={{ gap: space[3] }}>
          <EmptyState
            testID="debts-empty"
            title={onClear ? TEXTS.notFound : TEXTS.empty}
            description={onClear && TEXTS.notFoundHint}
          />
          {onClear && <ClearFiltersLink testID={CLEAR_ID} onPress={onClear} />}
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  controls: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
