/*
 * Shows the payments of a request and lets a buyer with the right role confirm its payment notice,
 * which sends them to the seller for financial review. The payments come from a query that feeds
 * both the list on screen and the lines handed to the mutation. The first lines read after
 * mounting are kept in state, and submit passes them on as what the buyer has seen. Success shows
 * a toast and closes the sheet; failure keeps it open with the error above the buttons.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAccess } from '@/core/session/access';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toast';
import { Badge } from '@/design/layout/Badge';
import { QueryView } from '@/design/lists/QueryView';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useTheme } from '@/design/theme';
import { NOTICE_FINALIZE_ROLE, type NoticeLine, noticeLinesOf } from './actions';
import { useConfirmPaymentNotice, useNoticePayments } from './queries';
import type { TrackingRow } from './records';
import { requestNumberOf } from './rows';
import { paymentTextsOf } from './shownFacts';

const TEXTS = {
  title: 'اعلامیه پرداخت',
  intro: 'با تایید اعلامیه، پرداخت‌های زیر برای بررسی مالی به فروشنده فرستاده می‌شود.',
  noRole: 'دسترسی تایید اعلامیه پرداخت را ندارید.',
  failed: 'تایید اعلامیه انجام نشد؛ دوباره تلاش کنید.',
  paymentsFailed: 'دریافت پرداخت‌ها انجام نشد.',
  empty: 'پرداختی ثبت نشده است.',
  noImage: 'بدون تصویر',
  done: 'اعلامیه پرداخت تایید شد.',
  confirm: 'تایید اعلامیه',
  cancel: 'انصراف',
} as const;

type PaymentNoticeSheetProps = { row: TrackingRow; onClose: () => void };

export function PaymentNoticeSheet({ row, onClose }: PaymentNoticeSheetProps) {
  const { ready, can } = useAccess();
  const confirm = useConfirmPaymentNotice();
  // A row may lack a receipt. The confirm button is disabled then, and submit checks again, which
  // also narrows the type for the mutation.
  const { noticeReceiptId: receiptId } = row;
  const payments = useNoticePayments(row.orderHeaderId, row.ownerGradeId ?? '');
  // Decides whether the button works. The message about the missing role also waits for ready, so
  // it doesn't flash up while access is still being determined.
  const mayConfirm = can({ anyRole: [NOTICE_FINALIZE_ROLE] });
  const lines = noticeLinesOf(payments.data);
  // Read again while the sheet lies open, they would change under the finger.
  const [seen, setSeen] = useState<readonly NoticeLine[]>();
  // Setting state during render makes React render again at once, and the check of seen stops this
  // from looping. An empty array is truthy, so a request without payments is also kept just once.
  // isFetchedAfterMount passes over data that was only left in the cache from before the sheet
  // opened.
  if (!seen && payments.isSuccess && payments.isFetchedAfterMount) setSeen(lines);

  const submit = async () => {
    if (!receiptId) return;
    try {
      // Falls back to the current lines when the buyer confirms cached payments before the first
      // read after mounting has ended: isSuccess already holds then, but seen is still undefined.
      await confirm.mutateAsync({ row, receiptId, seen: seen ?? lines });
    } catch {
      // The sheet shows the mutation's error.
      return;
    }
    // Reached only on success, since the catch returns. The sheet has no separate callback for
    // that, so the parent learns of it through onClose alone.
    showToast(TEXTS.done, 'success');
    onClose();
  };

  return (
    <BottomSheet
      visible
      testID="sheet-payment-notice"
      title={`${TEXTS.title} ${requestNumberOf(row)}`}
      busy={confirm.isPending}
      onClose={onClose}
      footer={
        <SheetActions
          secondary={{
            testID: 'btn-payment-notice-cancel',
            title: TEXTS.cancel,
            disabled: confirm.isPending,
            onPress: onClose,
          }}
          primary={{
            testID: 'btn-payment-notice-confirm',
            title: TEXTS.confirm,
            loading: confirm.isPending,
            // Nobody agrees to payments that aren't shown.
            disabled: !mayConfirm || !receiptId || !payments.isSuccess,
            onPress: submit,
          }}
        >
          {confirm.isError && <InlineMessage tone="danger" text={shownText(confirm.error, TEXTS.failed)} />}
        </SheetActions>
      }
    >
      <AppText variant="caption" tone="muted">
        {TEXTS.intro}
      </AppText>
      {ready && !mayConfirm && (
        <InlineMessage testID="payment-notice-no-role" tone="danger" text={TEXTS.noRole} />
      )}
      <Payments payments={payments} />
    </BottomSheet>
  );
}

/**
 * Takes the whole query rather than its lines, so that QueryView can deal with loading, failure
 * and retry, and calls the inner function with the data.
 */
function Payments({ payments }: { payments: ReturnType<typeof useNoticePayments> }) {
  const { space } = useTheme();
  return (
    <QueryView query={payments} failed={TEXTS.paymentsFailed} skeletons={[120]} hidesOldData>
      {(plan) => {
        // Derived by the same function as the lines for submit, so the list and the confirmation
        // share one way of reading the plan.
        const lines = noticeLinesOf(plan);
        return lines.length ? (
          <ScrollView nestedScrollEnabled style={styles.list} contentContainerStyle={{ gap: space[2] }}>
            {lines.map((line) => (
              <Payment key={line.key} line={line} />
            ))}
          </ScrollView>
        ) : (
          <EmptyState title={TEXTS.empty} />
        );
      }}
    </QueryView>
  );
}

/**
 * One payment as a bordered box; a badge warns when it has no image.
 */
function Payment({ line }: { line: NoticeLine }) {
  const { color, radius, space } = useTheme();
  // details can be empty. The double negation below turns an empty string into false, because
  // React Native doesn't accept bare text outside a text component.
  const { name, amount, details } = paymentTextsOf(line);
  return (
    <View
      testID={`payment-notice-${line.key}`}
      style={[
        styles.payment,
        { gap: space[1], padding: space[3], borderRadius: radius.lg, borderColor: color.borderSubtle },
      ]}
    >
      <View style={[styles.heading, { gap: space[2] }]}>
        <AppText variant="label" style={styles.kind}>
          {name}
        </AppText>
        {!line.hasImage && <Badge tone="warning" label={TEXTS.noImage} />}
      </View>
      <AppText>{amount}</AppText>
      {!!details && (
        <AppText variant="caption" tone="muted">
          {details}
        </AppText>
      )}
    </View>
  );
}

/**
 * The list is capped at 380 and scrolls by itself, so many payments don't push the rest of the
 * sheet away; nestedScrollEnabled makes that work inside another scroller on Android.
 */
const styles = StyleSheet.create({
  list: { maxHeight: 380 },
  payment: { borderWidth: 1 },
  heading: { flexDirection: 'row', alignItems: 'center' },
  kind: { flex: 1 },
});
