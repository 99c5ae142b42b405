/*
 * Loads the state changes of one requisition and shows them in a card as a timeline, once
 * historyEntriesOf has turned the rows into entries.
 */
import { StatusHistory } from '@/design/figures/StatusHistory';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import { useRequisitionStateHistory } from './queries';
import { historyEntriesOf } from './rules';

const TEXTS = {
  title: 'تاریخچه وضعیت',
  none: 'تغییر وضعیتی ثبت نشده است.',
  failed: 'دریافت تاریخچه وضعیت انجام نشد.',
} as const;

type RequisitionHistoryCardProps = { requisitionHeaderId: string; testID: string };

/** The stages and states that a requisition has gone through. */
export function RequisitionHistoryCard({ requisitionHeaderId, testID }: RequisitionHistoryCardProps) {
  const history = useRequisitionStateHistory(requisitionHeaderId);
  // Only a loaded list of length 0 counts as empty. Until data arrives the comparison is false,
  // which leaves loading and failure to QueryView.
  return (
    <Card testID={testID} title={TEXTS.title} isEmpty={history.data?.length === 0} emptyMessage={TEXTS.none}>
      <QueryView query={history} failed={TEXTS.failed} skeletons={[140]}>
        {(rows) => <StatusHistory testID={`${testID}-timeline`} entries={historyEntriesOf(rows)} />}
      </QueryView>
    </Card>
  );
}
