import { useLastingFailure } from '@/core/lastingFailure';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import type { PickingState } from './usePicking';

const TEXTS = {
  allDone: 'همهٔ اقلام جمع‌آوری شده‌اند.',
  notFound: 'کالایی با این جستجو پیدا نشد.',
} as const;

type PickLinesStateProps = {
  query: { error: unknown; isPending: boolean; isRefetching: boolean; refetch: () => unknown };
  picking: PickingState;
  failed: string;
  none: string;
  testID: string;
};

/** Stands where no line is shown, and says why. */
export function PickLinesState({ query, picking, failed, none, testID }: PickLinesStateProps) {
  const { failure, retry } = useLastingFailure(query);
  if (failure) return <ErrorState message={failed} retrying={query.isRefetching} onRetry={retry} />;
  if (query.isPending) return [0, 1, 2].map((key) => <Skeleton key={key} height={150} />);
  if (!picking.progress.itemsTotal) return <EmptyState testID={`${testID}-empty`} title={none} />;
  const isDone = picking.pendingOnly && !picking.search.trim();
  return <EmptyState testID={`${testID}-none`} title={isDone ? TEXTS.allDone : TEXTS.notFound} />;
}
