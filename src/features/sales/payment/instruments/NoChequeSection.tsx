/*
 * Shows one credit period with its amount and a single button that either records the period as
 * settled without a cheque or takes that back. Whether savedDueDate is set decides which of the
 * two buttons appears, so a press can start only the write that fits the state on screen. Both
 * writes get onChanged through usePaymentWrite.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { useTheme } from '@/design/theme';
import { usePaidOrder } from '../channel';
import { rialText } from '../rules';
import { paymentWrites } from '../writes';
import { type OnPlanChanged, usePaymentWrite } from './sectionWrites';

const TEXTS = {
  amount: (amount: string) => `مبلغ بدون چک: ${amount}`,
  save: 'ثبت بدون چک',
  delete: 'حذف بدون چک',
} as const;

type NoChequeSectionProps = {
  orderHeaderId: string;
  /** The credit period. */
  orderPaymentId: string;
  remain: number;
  /** When the period falls due, in the Gregorian calendar. */
  dueDateMiladi: string | null | undefined;
  /**
   * Set once the period has been settled this way. Null, undefined and an empty string all count
   * as not settled.
   */
  savedDueDate: string | null | undefined;
  onChanged: OnPlanChanged;
};

/** Settles a credit period without a cheque. */
export function NoChequeSection({
  orderHeaderId,
  orderPaymentId,
  remain,
  dueDateMiladi,
  savedDueDate,
  onChanged,
}: NoChequeSectionProps) {
  const theme = useTheme();
  const defer = usePaymentWrite(paymentWrites.defer, onChanged);
  const takeBack = usePaymentWrite(paymentWrites.takeBackDeferral, onChanged);
  // Both writes spread this row, so the period id travels as orderPaymentTermId in either case.
  const row = { ...usePaidOrder(orderHeaderId), orderPaymentTermId: orderPaymentId };
  // Without a day the server would take it for a removal.
  if (!savedDueDate && !dueDateMiladi) return null;
  // The save button is reached only with a dueDateMiladi, so its empty fallback just satisfies the
  // type. A remain of 0 blocks saving but not deletion.
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: theme.space[2] }}>
      <AppText variant="caption" style={{ flex: 1 }}>
        {TEXTS.amount(rialText(remain))}
      </AppText>
      {savedDueDate ? (
        <AppButton
          testID={`btn-no-cheque-delete-${orderPaymentId}`}
          variant="danger"
          title={TEXTS.delete}
          loading={takeBack.isPending}
          onPress={() => takeBack.mutate({ ...row, seen: { dueDate: savedDueDate, remain } })}
        />
      ) : (
        <AppButton
          testID={`btn-no-cheque-${orderPaymentId}`}
          variant="secondary"
          title={TEXTS.save}
          loading={defer.isPending}
          disabled={remain === 0}
          onPress={() => defer.mutate({ ...row, dueDate: dueDateMiladi ?? '', dueAmount: remain })}
        />
      )}
    </View>
  );
}
