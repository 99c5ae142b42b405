import { useLastingFailure, useShownFailure } from '@/core/lastingFailure';
import { mergeCustomerCard } from './api';
import { useCustomerCardDetails, useCustomerCardPrint, useCustomerCardSummary } from './queries';
import type { CardRange } from './range';

type PartQuery<Data> = {
  data: Data | undefined;
  isPlaceholderData: boolean;
  error: unknown;
  isFetching: boolean;
  isFetched: boolean;
  errorUpdateCount: number;
  refetch: () => unknown;
};

/** A retry forgets the failure that it follows; the part of the card has failed until its answer is there. */
function usePart<Data>(query: PartQuery<Data>, tellsReason = false) {
  const hadFailure = query.errorUpdateCount > 0;
  const data = hadFailure && query.isPlaceholderData ? undefined : query.data;
  const { retry } = useLastingFailure(query, !data, tellsReason);
  return {
    data,
    failed: !data && hadFailure,
    fetching: query.isFetching,
    refreshing: query.isFetching && (query.isFetched || query.isPlaceholderData),
    retry: () => void retry(),
  };
}

/**
 * The card of a counterparty, from two replies that are asked for side by side. Once both calls have failed, the
 * reply that the card is printed from stands in for them.
 */
export function useCustomerCard(id: string, range: CardRange, role: number) {
  const summaryQuery = useCustomerCardSummary(id);
  const detailsQuery = useCustomerCardDetails(id, range, role);
  /** Once all has failed, the screen says why the summary did. */
  const isSameReason = ({ error }: { error: Error | null }) => error?.message === summaryQuery.error?.message;
  const summary = usePart(summaryQuery);
  const details = usePart(detailsQuery, isSameReason(detailsQuery));
  const bothFailed = summary.failed && details.failed;
  const hasNoAnswer = bothFailed && summaryQuery.isError && detailsQuery.isError;
  const print = useCustomerCardPrint(id, range, hasNoAnswer);
  useShownFailure(print.error, !print.data, isSameReason(print));
  const printed = bothFailed ? print.data : undefined;
  return {
    card: printed ?? mergeCustomerCard(summary.data, details.data),
    summary: { ...summary, failed: summary.failed && !printed },
    details: { ...details, failed: details.failed && !printed },
    detailsPending: !details.data && !details.failed,
    error: summaryQuery.error,
    fetching: summary.fetching || details.fetching,
    refreshing: summary.refreshing || details.refreshing,
    refetch() {
      summary.retry();
      details.retry();
    },
  };
}
