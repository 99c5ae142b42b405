/*
 * Shows what came of a decision: the numbers of the orders and the receipt, and buttons that open
 * them. Numbers and the way to the receipt need the status `done`, while orders with an id can be
 * opened after any decision that was not cancelled.
 */
import { router } from 'expo-router';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { useTheme } from '@/design/theme';
import type { ActionDecision } from '../../protocol/records';

/**
 * Shown when a receipt has a number but no image name.
 */
const NO_PICTURE = 'تصویر وچر به رسید پیوست نشد.';

type ConfirmOutcomeProps = { decision: ActionDecision; testID: string };

/** What a decision has made, and the way there. */
export function ConfirmOutcome({ decision, testID }: ConfirmOutcomeProps) {
  const { color } = useTheme();
  const { status, receipt_no: receiptNo, receipt_id: receiptId, image_name: imageName } = decision;
  // Nothing was made, so there is nothing to show or open.
  if (status === 'cancelled') return null;
  const isDone = status === 'done';
  const orders = decision.orders ?? [];
  // An empty array vanishes in `flatMap`, so orders without a number drop out: 12, none and 15
  // become «12، 15». Such an order still gets its button if it has an id, with a title without a
  // number.
  const orderNos = orders.flatMap(({ po_no: number }) => number || []);
  const success = { color: color.statusSuccessText };
  return (
    <>
      {isDone && orderNos.length > 0 && (
        <AppText variant="label" style={success}>
          {`شماره سفارش: ${orderNos.join('، ')}`}
        </AppText>
      )}
      {isDone && !!receiptNo && (
        <AppText variant="label" style={success}>
          {`شماره رسید: ${receiptNo}`}
        </AppText>
      )}
      {isDone && !!receiptNo && !imageName && (
        <AppText variant="caption" tone="muted">
          {NO_PICTURE}
        </AppText>
      )}
      {orders.map(
        ({ po_no: number, order_header_id: id }, index) =>
          !!id && (
            <AppButton
              key={id}
              testID={`${testID}-order-${index}`}
              variant="secondary"
              title={`نمایش درخواست خرید ${number ?? ''}`.trim()}
              onPress={() => router.push({ pathname: '/orders/[id]', params: { id, kind: 'purchase' } })}
            />
          ),
      )}
      {isDone && !!receiptId && (
        <AppButton
          testID={`${testID}-receipt`}
          variant="secondary"
          title="نمایش رسید دریافت"
          onPress={() => router.push({ pathname: '/receipts/[id]', params: { id: receiptId } })}
        />
      )}
    </>
  );
}
