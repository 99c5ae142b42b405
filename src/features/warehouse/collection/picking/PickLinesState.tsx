import { EmptyState } from '@/design/feedback/EmptyState';
import { ListState } from '@/design/lists/ListState';
import type { PickingState } from './usePicking';

const TEXTS = {
  allDone: 'همهٔ اقلام جمع‌آوری شده‌اند.',
  notFound: 'کالایی با این جستجو پیدا نشد.',
} as const;

const SKELETONS = [150, 150, 150] as const;

type PickLinesStateProps = {
  query: { error: unknown; isPending: boolean; isFetching: boolean; refetch: () => unknown };
  picking: PickingState;
  failed: string;
  none: string;
  testID: string;
};

/** Stands where no line is shown, and says why. */
export function PickLinesState({ query, picking, failed, none, testID }: PickLinesStateProps) {
  const isDone = picking.pendingOnly && !picking.search.trim();
  const empty = picking.progress.itemsTotal ? (
    <EmptyState testID={`${testID}-none`} title={isDone ? TEXTS.allDone : TEXTS.notFound} />
  ) : (
    <EmptyState testID={`${testID}-empty`} title={none} />
  );
  return <ListState query={query} failed={failed} skeletons={SKELETONS} empty={empty} />;
}
