/*
 * Lists the accounts of one level as selectable cards, with a search, a sort order, totals and a
 * file export above them. The outer component reads the accounts and keeps the search and sort;
 * `Accounts` derives the visible rows from the loaded page. Searching and sorting happen on the
 * device, over rows that came in one reply. A press goes up through `onSelect`, and the new
 * selection comes back down as a prop.
 */
import { useDeferredValue, useState } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { StepsAside } from '@/design/layout/StepsAside';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { QueryView } from '@/design/lists/QueryView';
import { SortDropdown } from '@/design/sheets/SortDropdown';
import { useTheme } from '@/design/theme';
import { flattenMeta } from '@/frame/tables/columns';
import { ACCOUNT_SORTS, type AccountSort, arrangeAccounts } from './accounts';
import { cardColumnsOf, totalsOf } from './cells';
import { shareAccounts, useExport } from './exports';
import type { ReviewFilters } from './filters';
import { LevelCaption } from './LevelCaption';
import {
  type AccountLevel,
  type AccountSelection,
  accountSelectionOf,
  isSelectedRow,
  levelLabel,
  type ReviewSelection,
} from './levels';
import { useAccountLevel } from './queries';
import { RowCard, TotalsCard } from './RowCard';
import type { AccountListRow, ReviewPage } from './records';
import { TextButton } from './TextButton';

const TEXTS = {
  search: 'کد یا نام حساب',
  searchLabel: (label: string) => `جستجو در حساب‌های ${label}`,
  // Takes the number of accounts left by the search, not of those loaded.
  count: (count: number) => `${toPersianDigits(count)} حساب`,
  file: 'خروجی فایل',
  fileLabel: (label: string) => `خروجی فایل حساب‌های ${label}`,
  failed: (label: string) => `دریافت حساب‌های ${label} انجام نشد.`,
  empty: 'حسابی با این پارامترها پیدا نشد؛ بازه تاریخ یا بازه شماره را تغییر دهید.',
  select: 'انتخاب',
  unselect: 'برداشتن انتخاب',
} as const;

/**
 * Each card already has these as its title and subtitle, so `cardColumnsOf` is told of them apart
 * from the other columns.
 */
const SHOWN_APART = ['accountName', 'accountCode'] as const;

type AccountLevelTabProps = {
  level: AccountLevel;
  filters: ReviewFilters;
  selection: ReviewSelection;
  /**
   * Gets null when the selected account is pressed again, which takes the selection back.
   */
  onSelect: (account: AccountSelection | null) => void;
  /**
   * Affects the columns of the cards only; the export is built from the whole `meta`.
   */
  isFull: boolean;
};

/** The groups, ledgers or subsidiary accounts; all of them come at once. */
export function AccountLevelTab(props: AccountLevelTabProps) {
  const { level, filters, selection } = props;
  // The selection is part of the read, so what is chosen at one level can narrow the accounts of
  // another.
  const query = useAccountLevel(level, filters, selection);
  // Search and sort live above `QueryView`, so they last even if it takes `Accounts` down and
  // mounts it again. They are lost when this component is remounted, which the screen does for
  // each level.
  const [search, setSearch] = useState('');
  const [sort, setSort] = useState<AccountSort>('code');
  return (
    <QueryView
      testID="account-review-accounts-error"
      query={query}
      failed={TEXTS.failed(levelLabel(level))}
      skeletons={[44, 140, 140]}
    >
      {(page) => (
        <Accounts
          {...props}
          query={query}
          page={page}
          search={search}
          onSearch={setSearch}
          sort={sort}
          onSort={setSort}
        />
      )}
    </QueryView>
  );
}

type AccountsProps = AccountLevelTabProps & {
  /**
   * Derived from the hook, so the type follows it; the query itself is needed here for pull to
   * refresh.
   */
  query: ReturnType<typeof useAccountLevel>;
  page: ReviewPage<AccountListRow>;
  search: string;
  onSearch: (search: string) => void;
  sort: AccountSort;
  onSort: (sort: AccountSort) => void;
};

/**
 * Works on two sets of figures: the count, cards and file follow the search, while the totals come
 * from the page's `header` and so stay the same as the user types.
 */
function Accounts({
  level,
  selection,
  onSelect,
  isFull,
  query,
  page: { rows, meta, header },
  search,
  onSearch,
  sort,
  onSort,
}: AccountsProps) {
  const { space } = useTheme();
  const label = levelLabel(level);
  // A key shows at once, before thousands of accounts have been looked through.
  const accounts = arrangeAccounts(rows, useDeferredValue(search), sort);
  // Worked out once for the list and shared by every card, since it depends on the page and
  // `isFull`, not on the row.
  const columns = cardColumnsOf(meta, isFull, SHOWN_APART);
  // The file holds the accounts as listed, with the search and sort applied. The button is left
  // out when no account is listed, so an empty file can't be asked for there.
  const file = useExport(() => shareAccounts(level, meta, accounts));

  return (
    <FlashList
      testID={`account-review-level-${level}`}
      data={accounts}
      keyExtractor={({ accountId }, index) => String(accountId ?? index)}
      maintainVisibleContentPosition={{ disabled: true }}
      showsVerticalScrollIndicator={false}
      refreshControl={<PullToRefresh query={query} />}
      ListHeaderComponent={
        <View style={{ gap: space[3], paddingBottom: space[3] }}>
          <SearchField
            testID="input-account-review-search"
            placeholder={TEXTS.search}
            accessibilityLabel={TEXTS.searchLabel(label)}
            value={search}
            onChangeText={onSearch}
          />
          <StepsAside style={{ gap: space[3] }}>
            <LevelCaption
              text={TEXTS.count(accounts.length)}
              before={
                <SortDropdown
                  testID="account-review-sort"
                  options={ACCOUNT_SORTS}
                  value={sort}
                  onChange={onSort}
                />
              }
              after={
                accounts.length > 0 && (
                  <TextButton
                    testID="btn-account-review-export"
                    title={TEXTS.file}
                    accessibilityLabel={TEXTS.fileLabel(label)}
                    loading={file.isPending}
                    onPress={() => file.mutate()}
                  />
                )
              }
            />
            <TotalsCard testID="account-review-totals" totals={totalsOf(header, flattenMeta(meta))} />
          </StepsAside>
        </View>
      }
      ListEmptyComponent={<EmptyState testID="account-review-accounts-empty" title={TEXTS.empty} />}
      extraData={selection}
      renderItem={({ item: row, index }) => {
        // Selecting leaves `data` as it was, so the list is given `selection` as `extraData`;
        // without it the visible cards would keep their old mark.
        const selected = isSelectedRow(level, row, selection);
        // Names what a press will do, for the accessibility label: a selected card announces that
        // its selection will be removed.
        const action = selected ? TEXTS.unselect : TEXTS.select;
        return (
          <RowCard
            testID={`account-review-account-${index}`}
            title={row.accountName ?? ''}
            subtitle={toPersianDigits(row.accountCode ?? '')}
            columns={columns}
            row={row}
            selected={selected}
            accessibilityLabel={`${action} ${label} ${row.accountName ?? ''}`}
            onPress={() => onSelect(selected ? null : accountSelectionOf(row))}
          />
        );
      }}
    />
  );
}
