/*
 * Shows the receivables report: summary tiles, colour legend and a card for each row that matches
 * the search. The query supplies the report, and the search narrows the loaded rows here without
 * another request. Loading, failure and emptiness are told apart from the same few values, which
 * also decide whether an error replaces the list or sits above it.
 */
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { failureText } from '@/core/http/envelope';
import { useLastingFailure } from '@/core/lastingFailure';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { formatMoney } from '@/design/format/money';
import { CardList } from '@/design/lists/CardList';
import { ClearFiltersLink, ListCaption } from '@/design/lists/ListCaption';
import { useTheme } from '@/design/theme';
import { AgingLegend } from './AgingBar';
import { FollowupRowCard } from './FollowupRowCard';
import { FollowupSummaryTiles } from './FollowupSummaryTiles';
import type { useReceivablesFollowup } from './queries';
import type { FollowupRow } from './records';
import { activeFilterCount, type FollowupFilters, rowsMatchingLabel } from './rules';

const TEXTS = {
  totalNote: 'جمع مطالبات شامل ماندهٔ حساب است؛ چک‌های وصول‌نشده و جریمه در آن نیستند.',
  count: (count: string) => `${count} ردیف`,
  failed: 'دریافت گزارش پیگیری مطالبات با خطا مواجه شد.',
  otherFilters: 'عبارت جستجو یا فیلترها را تغییر دهید.',
  none: 'مطالبه‌ای ثبت نشده است.',
  nameNotFound: 'ردیفی با این نام پیدا نشد.',
  noneOverdue: 'هیچ ردیف سررسیدگذشته‌ای با این فیلترها نیست.',
  notFound: 'مطالبه‌ای با این فیلترها پیدا نشد.',
} as const;

/**
 * Shared by two links that exclude each other: the caption's needs matching rows, the
 * placeholder's belongs to an empty list.
 */
const CLEAR_ID = 'btn-receivables-clear';
/**
 * One constant array, so rows keeps the same reference across renders while there is no report.
 */
const NO_ROWS: FollowupRow[] = [];

type FollowupListProps = {
  query: ReturnType<typeof useReceivablesFollowup>;
  filters: FollowupFilters;
  search: string;
  onClearFilters: () => void;
};

/**
 * Row keys include the index, so rows with equal or missing group keys still get distinct ones.
 * The question string changes with the filters or the search, which marks the list as a different
 * one.
 */
export function FollowupList({ query, filters, search, onClearFilters }: FollowupListProps) {
  const { space } = useTheme();
  const { isFetching } = query;
  // The lasting failure, rather than the query's own error, drives the states below, and its retry
  // serves both the error box and pulling to refresh.
  const { failure, retry } = useLastingFailure(query);
  // The report of other filters stands in while this one loads, not once it has failed.
  const report = failure && query.isPlaceholderData ? undefined : query.data;
  const rows = report?.rows ?? NO_ROWS;
  // Rows and matching are kept apart on purpose: rows tells what the server returned, matching
  // what the search left of it.
  const matching = rowsMatchingLabel(rows, search);
  // A search of spaces alone doesn't count as narrowing, so it neither offers a clear link nor
  // changes the empty text.
  const isNarrowed = search.trim() !== '' || activeFilterCount(filters) > 0;
  const isWaiting = !report && !failure;
  // The test id is passed only where the error takes the place of the list; above loaded rows it
  // goes without.
  const error = (testID?: string) => (
    <ErrorState
      testID={testID}
      message={failureText(failure, TEXTS.failed)}
      retrying={isFetching}
      onRetry={retry}
    />
  );

  // Built on every render and handed to the list as its empty content. The order matters: waiting
  // first, then failure, and only then a claim that nothing was found.
  function placeholder(): ReactElement {
    if (isWaiting) {
      return (
        <View style={{ gap: space[3] }}>
          {[0, 1, 2].map((key) => (
            <Skeleton key={key} height={170} />
          ))}
        </View>
      );
    }
    // With rows loaded, the header already shows the error, so an empty result here comes from the
    // search and gets its own text.
    if (failure && !rows.length) return error('receivables-error');
    return (
      <View style={{ gap: space[3] }}>
        <EmptyState
          testID="receivables-empty"
          title={emptyTitleOf(isNarrowed, rows.length > 0, filters)}
          description={isNarrowed ? TEXTS.otherFilters : undefined}
        />
        {isNarrowed && (
          <View style={styles.centred}>
            <ClearFiltersLink testID={CLEAR_ID} onPress={onClearFilters} />
          </View>
        )}
      </View>
    );
  }

  return (
    <View style={styles.fill}>
      <CardList
        testID="receivables-list"
        topTestID="receivables-scroll-top"
        rows={matching}
        keyOf={({ groupBy, groupKey }, index) => [groupBy, groupKey, index].join(':')}
        renderCard={(row, index) => <FollowupRowCard row={row} testID={`receivables-row-${index}`} />}
        question={JSON.stringify([filters, search])}
        query={{ isRefetching: isFetching && !isWaiting, refetch: retry }}
        empty={placeholder()}
        ListHeaderComponent={
          <View style={{ gap: space[3], paddingBottom: space[3] }}>
            <FollowupSummaryTiles summary={report?.summary ?? null} isWaiting={isWaiting} />
            <AppText variant="caption" tone="muted">
              {TEXTS.totalNote}
            </AppText>
            <AgingLegend />
            {!!failure && rows.length > 0 && error()}
            <ListCaption
              text={matching.length ? TEXTS.count(formatMoney(matching.length)) : ''}
              clearTestID={CLEAR_ID}
              onClear={isNarrowed && matching.length ? onClearFilters : undefined}
            />
          </View>
        }
        ListFooterComponent={<View style={{ height: space[4] }} />}
      />
    </View>
  );
}

/**
 * Picks the most specific reason. Unnarrowed, there are no receivables at all; if the server did
 * send rows, the search must have hidden them; otherwise the filters are to blame. With both a
 * kind and onlyOverdue set, the overdue wording wins.
 */
function emptyTitleOf(isNarrowed: boolean, hasRows: boolean, { onlyOverdue }: FollowupFilters): string {
  if (!isNarrowed) return TEXTS.none;
  if (hasRows) return TEXTS.nameNotFound;
  return onlyOverdue ? TEXTS.noneOverdue : TEXTS.notFound;
}

const styles = StyleSheet.create({ fill: { flex: 1 }, centred: { alignSelf: 'center' } });
