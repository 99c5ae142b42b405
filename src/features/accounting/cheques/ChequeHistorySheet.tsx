/*
 * Shows the state changes of one cheque in a bottom sheet. The rows are read by chequeId, and
 * QueryView covers loading and failure before chequeHistoryEntries shapes them for StatusHistory.
 * A successful read without rows gets its own sentence instead of an empty timeline.
 */
import { AppText } from '@/design/AppText';
import { StatusHistory } from '@/design/figures/StatusHistory';
import { formatCode } from '@/design/format/money';
import { QueryView } from '@/design/lists/QueryView';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useChequeHistory } from './queries';
import type { Cheque } from './records';
import { chequeHistoryEntries } from './rules';

const TEXTS = {
  title: (serial: string) => `تاریخچه وضعیت چک ${serial}`,
  failed: 'دریافت تاریخچه وضعیت انجام نشد.',
  empty: 'برای این چک تغییر وضعیتی ثبت نشده است.',
} as const;

export function ChequeHistorySheet({ cheque, onClose }: { cheque: Cheque; onClose: () => void }) {
  // The query needs the id alone. The title uses the serial of the cheque passed in, so it is
  // there while the rows are still loading.
  const history = useChequeHistory(cheque.chequeId);
  return (
    <BottomSheet
      visible
      testID="sheet-cheque-history"
      title={TEXTS.title(formatCode(cheque.chequeSerial))}
      onClose={onClose}
    >
      <QueryView testID="cheque-history-error" query={history} failed={TEXTS.failed} skeletons={[160]}>
        {(rows) =>
          rows.length ? (
            <StatusHistory testID="cheque-history" entries={chequeHistoryEntries(rows)} />
          ) : (
            <AppText tone="muted">{TEXTS.empty}</AppText>
          )
        }
      </QueryView>
    </BottomSheet>
  );
}
