import type { FlashListRef } from '@shopify/flash-list';
import type { ReactElement, RefObject } from 'react';
import { StyleSheet, View } from 'react-native';
import { failureText } from '@/core/http/envelope';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { formatMoney } from '@/design/format/money';
import { FlashList } from '@/design/lists/FlashList';
import { ClearFiltersLink, ListCaption } from '@/design/lists/ListCaption';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { ScrollToTopButton, useScrollToTop } from '@/design/text/ScrollToTopButton';
import { useTheme } from '@/design/theme';
import { AgingLegend } from './AgingBar';
import { FollowupRowCard } from './FollowupRowCard';
import { FollowupSummaryTiles } from './FollowupSummaryTiles';
import type { FollowupReport, FollowupRow } from './records';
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

const CLEAR_ID = 'btn-receivables-clear';
const NO_ROWS: FollowupRow[] = [];

type FollowupListProps = {
  listRef: RefObject<FlashListRef<FollowupRow> | null>;
  report: FollowupReport | undefined;
  failure: unknown;
  isFetching: boolean;
  onRetry: () => void;
  filters: FollowupFilters;
  search: string;
  onClearFilters: () => void;
};

export function FollowupList(props: FollowupListProps) {
  const { listRef, report, failure, isFetching, onRetry, filters, search, onClearFilters } = props;
  const { space } = useTheme();
  const { visible, onScroll } = useScrollToTop();
  const rows = report?.rows ?? NO_ROWS;
  const matching = rowsMatchingLabel(rows, search);
  const isNarrowed = search.trim() !== '' || activeFilterCount(filters) > 0;
  const isWaiting = !report && !failure;
  const error = (testID?: string) => (
    <ErrorState
      testID={testID}
      message={failureText(failure, TEXTS.failed)}
      retrying={isFetching}
      onRetry={onRetry}
    />
  );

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
      <FlashList
        ref={listRef}
        testID="receivables-list"
        data={matching}
        keyExtractor={({ groupBy, groupKey }, index) => [groupBy, groupKey, index].join(':')}
        renderItem={({ item, index }) => (
          <View style={{ paddingBottom: space[3] }}>
            <FollowupRowCard row={item} testID={`receivables-row-${index}`} />
          </View>
        )}
        maintainVisibleContentPosition={{ disabled: true }}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        showsVerticalScrollIndicator={false}
        onScroll={onScroll}
        refreshControl={
          <PullToRefresh query={{ isRefetching: isFetching && !isWaiting, refetch: onRetry }} />
        }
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
        ListEmptyComponent={placeholder()}
        ListFooterComponent={<View style={{ height: space[4] }} />}
      />
      <ScrollToTopButton
        testID="receivables-scroll-top"
        visible={visible}
        onPress={() => listRef.current?.scrollToOffset({ offset: 0, animated: true })}
      />
    </View>
  );
}

function emptyTitleOf(isNarrowed: boolean, hasRows: boolean, { onlyOverdue }: FollowupFilters): string {
  if (!isNarrowed) return TEXTS.none;
  if (hasRows) return TEXTS.nameNotFound;
  return onlyOverdue ? TEXTS.noneOverdue : TEXTS.notFound;
}

const styles = StyleSheet.create({ fill: { flex: 1 }, centred: { alignSelf: 'center' } });
