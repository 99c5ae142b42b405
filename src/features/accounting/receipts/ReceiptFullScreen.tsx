/*
 * Shows a receipt in full to users who hold the full view right, and an explanation to others. The
 * frame and its title stay in view in every case, while the content depends on the state of the
 * access check. HeaderCard looks up the names of accounts and cash boxes by itself, so these
 * requests start only once the right is confirmed and the receipt has arrived.
 */
import { useRouteParams } from '@/core/routeParams';
import { useAccess } from '@/core/session/access';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { isolated } from '@/design/format/texts';
import { Card } from '@/design/layout/Card';
import { AccessWait } from '@/frame/navigation/AccessWait';
import { RecordHeading } from '../RecordHeading';
import { AmountsCard } from './AmountsCard';
import { KeyValues } from './KeyValues';
import { useReceipt, useReceiptNames } from './queries';
import { ReceiptFrame, ReceiptView } from './ReceiptFrame';
import { ReceiptInstruments } from './ReceiptInstruments';
import type { AccountingReceipt } from './records';
import { FULL_VIEW_RULE, headerFormRows } from './rules';

const TEXTS = {
  title: (number: string | null | undefined) =>
    `نمایش کامل ${number ? isolated(toPersianDigits(number)) : 'رسید'}`,
  noAccess: 'این بخش فقط برای حسابداران است',
  noAccessHint: 'برای دیدن جزئیات رسید، از صفحهٔ جزئیات رسید استفاده کنید.',
  instruments: 'ابزارهای دریافت',
} as const;

/** All that the accountant wants to know of a receipt. */
export function ReceiptFullScreen() {
  const { id = '' } = useRouteParams<{ id: string }>();
  // The order of the checks matters: the right comes first, then a finished check without it gives
  // the notice, then a failed check gives AccessWait. What remains is a check still under way,
  // shown as a skeleton, so nobody is refused too early.
  const access = useAccess();
  // Read at once, before the rights are known, because the frame needs it for the title and for
  // refreshing.
  const query = useReceipt(id);
  return (
    <ReceiptFrame
      testID="screen-receipt-full"
      title={TEXTS.title(query.data?.row?.receiptNoStr)}
      query={query}
    >
      {access.can(FULL_VIEW_RULE) ? (
        <ReceiptView query={query} skeletons={[220]}>
          {(row, columns) => (
            <>
              <HeaderCard row={row} />
              <AmountsCard row={row} columns={columns} />
              <AppText variant="label">{TEXTS.instruments}</AppText>
              <ReceiptInstruments receiptId={id} row={row} />
            </>
          )}
        </ReceiptView>
      ) : access.ready ? (
        <EmptyState title={TEXTS.noAccess} description={TEXTS.noAccessHint} />
      ) : access.failed ? (
        <AccessWait access={access} />
      ) : (
        <Skeleton height={200} />
      )}
    </ReceiptFrame>
  );
}

function HeaderCard({ row }: { row: AccountingReceipt }) {
  // Either lookup can be undefined, while it loads or after it failed. The heading and rows are
  // drawn in any case, and isLoading adds a skeleton only during the first load.
  const { accounts, cashBoxes, isLoading } = useReceiptNames();
  return (
    <Card testID="card-receipt-full-header">
      <RecordHeading number={row.receiptNoStr} state={row.receiptStateDesc} />
      {isLoading && <Skeleton height={60} />}
      <KeyValues rows={headerFormRows(row, accounts, cashBoxes)} />
    </Card>
  );
}
