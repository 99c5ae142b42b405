/*
 * Loads the state history of one request and maps its entries to the fields that StatusHistory
 * takes. The query is owned here and not by the screen, so it starts when this tab is first
 * mounted.
 */
import { StatusHistory } from '@/design/figures/StatusHistory';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import { useStateHistory } from '../queries';

const TEXTS = {
  title: 'تاریخچه وضعیت',
  empty: 'تغییر وضعیتی ثبت نشده است.',
  failed: 'دریافت تاریخچه وضعیت انجام نشد.',
} as const;

export function HistoryTab({ id }: { id: string }) {
  // Data is undefined before the reply, so the card counts as empty just for a list that came back
  // with no entries. The entry ids add the position to rowNumber, which keeps two entries with the
  // same number apart, as in 2-0 and 2-1.
  const query = useStateHistory(id);
  return (
    <Card
      testID="card-order-history"
      title={TEXTS.title}
      isEmpty={query.data?.length === 0}
      emptyMessage={TEXTS.empty}
    >
      <QueryView query={query} failed={TEXTS.failed} skeletons={[140]}>
        {(entries) => (
          <StatusHistory
            testID="order-history"
            entries={entries.map((entry, place) => ({
              id: `${entry.rowNumber}-${place}`,
              stage: entry.stage,
              fromState: entry.fromState,
              toState: entry.toState,
              date: entry.changeDateStr,
              time: entry.changeTimeStr,
              user: entry.changeUserName,
              reference: entry.referenceTitle,
              reason: entry.reason,
            }))}
          />
        )}
      </QueryView>
    </Card>
  );
}
