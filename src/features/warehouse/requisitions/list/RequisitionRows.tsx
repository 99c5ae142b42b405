/*
 * Draws the found requisitions of a stage, or one thing in their place: a notice of missing
 * access, a failure with a retry, skeletons, or a text for an empty result. insteadOfRows tries
 * these in a fixed order and returns null when the rows or the empty text may stand. Whatever it
 * returns goes to the list as its `empty` element, together with no rows.
 */
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { failureText } from '@/core/http/envelope';
import { useLastingFailure } from '@/core/lastingFailure';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { CardList } from '@/design/lists/CardList';
import { useTheme } from '@/design/theme';
import { useAboveRows } from '../../useAboveRows';
import { NO_WAREHOUSE_ACCESS_MESSAGE, NoWarehouseAccessError } from '../api';
import type { RequisitionHeader } from '../records';
import type { RequisitionSearchState } from './RequisitionSearch';

const NOT_FOUND = 'درخواستی با این جست‌وجو و فیلترها پیدا نشد.';
const idOf = ({ requisitionHeaderId }: RequisitionHeader) => requisitionHeaderId;

type RequisitionRowsProps = {
  query: {
    error: unknown;
    isPending: boolean;
    isFetching: boolean;
    isRefetching: boolean;
    refetch: () => unknown;
  };
  search: RequisitionSearchState;
  renderCard: (row: RequisitionHeader) => ReactElement;
  /** Said of a failure when the server says nothing. */
  failed: string;
  /**
   * Said when the list itself has no rows; NOT_FOUND is for a list whose rows the search has all
   * left out.
   */
  none: string;
  head: ReactElement;
  /** The next step: it stays in reach. */
  foot?: ReactElement;
  /** The height of a card. */
  height: number;
  /** The test ids of the parts contain this name. */
  name: string;
  testID: string;
};

/** The requisitions of a stage that the search has found, or why there are none. */
export function RequisitionRows({
  query,
  search,
  renderCard,
  failed,
  none,
  head,
  foot,
  height,
  name,
  testID,
}: RequisitionRowsProps) {
  const { space } = useTheme();
  // `inList` is spread last into the list, so its props win over those written before it.
  const { above, inList } = useAboveRows(head);
  // Judged by the whole list and not by `found`, or a search without a match would pass for an
  // empty stage.
  const isEmpty = !search.rows.length;
  const { failure, retry } = useLastingFailure(
    query,
    isEmpty || query.error instanceof NoWarehouseAccessError,
  );
  function insteadOfRows() {
    // Asked first and whether or not there are rows: without access, even rows that were read
    // earlier give way to the notice.
    if (failure instanceof NoWarehouseAccessError) {
      return (
        <EmptyState testID={`${name}-no-warehouse`} icon="lock-outline" title={NO_WAREHOUSE_ACCESS_MESSAGE} />
      );
    }
    // With rows in hand, any other failure leaves them standing.
    if (failure && isEmpty) {
      return (
        <ErrorState
          testID={`${name}-error`}
          message={failureText(failure, failed)}
          retrying={query.isFetching}
          onRetry={retry}
        />
      );
    }
    // Pending means that there is neither data nor an error yet, so skeletons do not return when a
    // list is read again.
    if (!query.isPending) return null;
    return (
      <View style={{ gap: space[3] }}>
        {[0, 1, 2].map((key) => (
          <Skeleton key={key} height={height} />
        ))}
      </View>
    );
  }
  // Kept in a variable because `rows` and `empty` must agree: whenever an element takes their
  // place, the rows have to be emptied.
  const instead = insteadOfRows();
  return (
    <>
      {above}
      <View style={styles.fill}>
        <CardList
          testID={testID}
          rows={instead ? [] : search.found}
          keyOf={idOf}
          question={search.question}
          query={query}
          empty={instead ?? <EmptyState testID={`${name}-empty`} title={isEmpty ? none : NOT_FOUND} />}
          renderCard={renderCard}
          {...inList}
        />
      </View>
      {foot}
    </>
  );
}

/**
 * Gives the list the height that the parts above and `foot` leave, so `foot` is not pushed away by
 * a long list.
 */
const styles = StyleSheet.create({ fill: { flex: 1, minHeight: 0 } });
