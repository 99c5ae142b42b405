/*
 * Shows the paged follow-up report with its totals, and opens either a filter sheet or the details
 * of one row. The applied filters live in FollowUp and are the input of the query, so applying new
 * ones asks a new question and the list follows. The same query feeds the summary, the error and
 * loading view and the list. Which sheet is open is one piece of state, set by the filter button
 * and the cards and cleared by the sheets' callbacks.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { uniqueRows } from '@/core/http/replies';
import { toPersianDigits } from '@/core/text/digits';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Badge } from '@/design/layout/Badge';
import { Screen } from '@/design/layout/Screen';
import { PagedList } from '@/design/lists/PagedList';
import { QueryView } from '@/design/lists/QueryView';
import { MdiIcon } from '@/design/MdiIcon';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { FollowUpCard } from './FollowUpCard';
import { FollowUpDetailSheet } from './FollowUpDetailSheet';
import { FollowUpFilterSheet } from './FollowUpFilterSheet';
import { useFollowUp, useFollowUpChoices } from './queries';
import type { FollowUpPage, FollowUpRow } from './records';
import { EMPTY_FOLLOW_UP_FILTERS, followUpFilterCount } from './rules';

const TEXTS = {
  title: 'پیگیری مغایرت‌ها',
  summary: 'خلاصه وضعیت مغایرت‌ها',
  // An undefined count means that no page has come yet and shows as an ellipsis, while a count of
  // 0 is a real answer and shows as a digit.
  total: (count: number | undefined) => `کل: ${count === undefined ? '…' : toPersianDigits(count)}`,
  ofStatus: (status: string, count: number) => `${status}: ${toPersianDigits(count)}`,
  noStatus: 'بدون وضعیت',
  // With no filter set the count is 0 and the title stays plain; with two it ends in the Persian
  // digit for 2 in brackets.
  filter: (count: number) => (count ? `فیلتر (${toPersianDigits(count)})` : 'فیلتر'),
  filterLabel: 'فیلتر مغایرت‌ها',
  failed: 'دریافت گزارش پیگیری مغایرت‌ها با خطا مواجه شد.',
  notFound: 'مغایرتی با این فیلترها پیدا نشد.',
  none: 'مغایرتی ثبت نشده است.',
} as const;

const SCREEN = 'screen-discrepancy-followup';
const SKELETONS = [112, 112, 112] as const;
/**
 * One identity serves both uniqueRows, which runs over the rows of all loaded pages, and the
 * list's keys. A row that moves to a later page between two requests would otherwise give the list
 * the same key twice.
 */
const keyOf = ({ discrepancyId }: FollowUpRow) => discrepancyId;

/**
 * A union and not two flags, so both sheets can't be open together and a detail sheet can't lack
 * its row.
 */
type OpenSheet = { name: 'filter' } | { name: 'detail'; row: FollowUpRow };

/** All discrepancies of the business, whatever became of them. */
export const DiscrepancyFollowUpScreen = () => (
  <MenuScreen title={TEXTS.title} headerTestID="header-discrepancy-followup" screenTestID={SCREEN}>
    <Screen testID={SCREEN} scroll={false} insetTop={false}>
      <FollowUp />
    </Screen>
  </MenuScreen>
);

function FollowUp() {
  const { space } = useTheme();
  // These are the applied filters. The filter sheet edits a draft of its own, so nothing is
  // requested while the user is still choosing.
  const [filters, setFilters] = useState(EMPTY_FOLLOW_UP_FILTERS);
  const [sheet, show] = useState<OpenSheet | null>(null);
  const query = useFollowUp(filters);
  const choices = useFollowUpChoices();
  // Used twice: for the button's title and to choose the empty text, since an empty result under
  // filters means something else than a report with no rows.
  const filterCount = followUpFilterCount(filters);
  return (
    <>
      <View style={[styles.top, { gap: space[2] }]}>
        <Summary page={query.data?.pages[0]} />
        <AppButton
          testID="btn-followup-filter"
          variant="secondary"
          title={TEXTS.filter(filterCount)}
          accessibilityLabel={TEXTS.filterLabel}
          icon={(color) => <MdiIcon name="filter-variant" size={18} color={color} />}
          onPress={() => show({ name: 'filter' })}
        />
      </View>
      <QueryView testID="followup-error" query={query} failed={TEXTS.failed} skeletons={SKELETONS}>
        {({ pages }) => (
          <PagedList
            testID="followup-list"
            query={query}
            question={JSON.stringify(filters)}
            rows={uniqueRows(
              pages.flatMap(({ rows }) => rows),
              keyOf,
            )}
            keyOf={keyOf}
            renderRow={(row) => (
              <View style={{ paddingBottom: space[3] }}>
                <FollowUpCard row={row} onOpen={() => show({ name: 'detail', row })} />
              </View>
            )}
            onEndReachedThreshold={0.4}
            skeletonHeight={80}
            failed={TEXTS.failed}
            empty={<EmptyState testID="followup-empty" title={filterCount ? TEXTS.notFound : TEXTS.none} />}
          />
        )}
      </QueryView>
      <SheetHolder sheet={sheet}>
        {(open) =>
          open.name === 'detail' ? (
            <FollowUpDetailSheet row={open.row} onClose={() => show(null)} />
          ) : (
            <FollowUpFilterSheet
              value={filters}
              choices={choices}
              onApply={(applied) => {
                // The new filters also change the question given to the list, which is their JSON
                // text, so equal filters make an equal question.
                setFilters(applied);
                show(null);
              }}
              onClose={() => show(null)}
            />
          )
        }
      </SheetHolder>
    </>
  );
}

/** How many there are, in all and in each state. */
function Summary({ page }: { page: FollowUpPage | undefined }) {
  // The totals are read from the first page alone, so loading more pages leaves them as they are.
  // Before that page arrives there are no status badges. A group without an id takes its index as
  // key, and a missing count shows as 0.
  const { space } = useTheme();
  return (
    <View
      testID="followup-summary"
      accessibilityLabel={TEXTS.summary}
      style={[styles.summary, { gap: space[2] }]}
    >
      <Badge tone="info" label={TEXTS.total(page?.totalCount)} />
      {page?.byStatus.map(({ statusId, statusDesc, count }, index) => (
        <Badge key={statusId ?? index} label={TEXTS.ofStatus(statusDesc || TEXTS.noStatus, count ?? 0)} />
      ))}
    </View>
  );
}

/**
 * The summary takes the width that the filter button leaves and wraps its badges there, while
 * flex-start keeps the button at the top however many lines they fill.
 */
const styles = StyleSheet.create({
  top: { flexDirection: 'row', alignItems: 'flex-start' },
  summary: { flex: 1, flexDirection: 'row', flexWrap: 'wrap' },
});
