/*
 * Shows how a ticket's status changed over time. The query runs from inside this component, so
 * mounting the card is what starts it; loaded changes are turned into entries for StatusHistory,
 * or into a muted line when there are none.
 */
import { AppText } from '@/design/AppText';
import { StatusHistory } from '@/design/figures/StatusHistory';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import { useSupportHistory } from '../queries';
import { toHistoryEntries } from '../rules';

const TEXTS = {
  title: 'تاریخچه وضعیت',
  failed: 'دریافت تاریخچه انجام نشد.',
  empty: 'تغییری ثبت نشده است.',
} as const;

/** It is read only once somebody looks at it. */
export function HistoryCard({ ticketId }: { ticketId: string }) {
  // Keep this call here: moved up to a parent, it would run before the card is mounted.
  const history = useSupportHistory(ticketId);
  return (
    <Card title={TEXTS.title} testID="support-ticket-history">
      <QueryView query={history} failed={TEXTS.failed} tellsReason={false} skeletons={[120]}>
        {(changes) =>
          changes.length ? (
            <StatusHistory testID="support-history" entries={toHistoryEntries(changes)} />
          ) : (
            <AppText tone="muted">{TEXTS.empty}</AppText>
          )
        }
      </QueryView>
    </Card>
  );
}
