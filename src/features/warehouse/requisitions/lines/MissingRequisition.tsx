import { EmptyState } from '@/design/feedback/EmptyState';
import { Screen } from '@/design/layout/Screen';
import { ListState } from '@/design/lists/ListState';

const SKELETONS = [160] as const;

type MissingRequisitionProps = {
  /** The list that it should stand in. */
  query: { error: unknown; isPending: boolean; isFetching: boolean; refetch: () => unknown };
  failed: string;
  missing: string;
  testID: string;
};

/** Stands in the place of a requisition that its list does not hold, or not yet. */
export const MissingRequisition = ({ query, failed, missing, testID }: MissingRequisitionProps) => (
  <Screen insetTop={false}>
    <ListState
      query={query}
      failed={failed}
      skeletons={SKELETONS}
      empty={<EmptyState testID={testID} title={missing} />}
    />
  </Screen>
);
