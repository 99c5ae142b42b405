/*
 * Lists the past changes of an order's customer in a bottom sheet that is visible for as long as
 * it is mounted. The query result goes through `QueryView`, whose child function receives the
 * changes and shows either the history or an empty state. `entryOf` reshapes each change into the
 * entry that `StatusHistory` draws.
 */
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { StatusHistory } from '@/design/figures/StatusHistory';
import { formatJalaliDateTime } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';
import { QueryView } from '@/design/lists/QueryView';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useCustomerHistory } from '../queries';
import type { CustomerChange } from '../records';
import { oldCustomerText } from '../rules';

const TEXTS = {
  title: 'تاریخچه تغییر مشتری',
  failed: 'دریافت تاریخچه انجام نشد.',
  none: 'تغییری برای این درخواست ثبت نشده است.',
} as const;

type CustomerHistorySheetProps = { orderHeaderId: string; onClose: () => void };

/** Whom an order has belonged to. */
export function CustomerHistorySheet({ orderHeaderId, onClose }: CustomerHistorySheetProps) {
  // The query runs for the order id given, so the history is requested when the sheet is mounted,
  // not by the page beneath it.
  const history = useCustomerHistory(orderHeaderId);
  return (
    <BottomSheet visible testID="sheet-customer-history" title={TEXTS.title} onClose={onClose}>
      <QueryView
        query={history}
        failed={TEXTS.failed}
        tellsReason={false}
        skeletons={[72, 72]}
        hidesOldData
        testID="customer-history-error"
      >
        {(changes) =>
          changes.length ? (
            <StatusHistory testID="customer-history" entries={changes.map(entryOf)} />
          ) : (
            <EmptyState testID="customer-history-empty" title={TEXTS.none} />
          )
        }
      </QueryView>
    </BottomSheet>
  );
}

/**
 * Being a constant, it is not yet set while the module above it loads; that works because it is
 * first used during a render. An empty or null new value shows as `MISSING`. Digits are converted
 * in the two customer texts, while user and reason pass through unchanged.
 */
const entryOf = (change: CustomerChange) => ({
  id: change.changeLogId,
  fromState: toPersianDigits(oldCustomerText(change)),
  toState: toPersianDigits(change.newValueDisplay || MISSING),
  ...formatJalaliDateTime(change.insertDate),
  user: change.insertUserName,
  reason: change.reason,
});
