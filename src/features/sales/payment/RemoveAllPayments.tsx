import { useState } from 'react';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { AppButton } from '@/design/feedback/AppButton';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { usePaidOrder } from './channel';
import { readAfterFailure, type usePaymentPlan } from './paymentPlan';
import { paymentWrites } from './writes';

const TEXTS = {
  title: 'حذف همهٔ پرداخت‌ها',
  question: (document: string) => `همهٔ پرداخت‌های ثبت‌شدهٔ این ${document} حذف می‌شوند. ادامه می‌دهید؟`,
  confirm: 'حذف',
} as const;

const CHANNELS = {
  faceToFace: {
    document: 'فاکتور',
    button: 'btn-payment-remove-all',
    sheet: 'sheet-remove-all-payments',
  },
  buyer: {
    document: 'پیش فاکتور',
    button: 'btn-buyer-payment-remove-all',
    sheet: 'sheet-buyer-remove-all-payments',
  },
} as const;

type RemoveAllPaymentsProps = {
  orderHeaderId: string;
  disabled: boolean;
  payment: Pick<ReturnType<typeof usePaymentPlan>, 'plan' | 'show' | 'reload'>;
  onRemoved?: () => void;
};

/** Takes back the whole payment plan of an order. */
export function RemoveAllPayments({ orderHeaderId, disabled, payment, onRemoved }: RemoveAllPaymentsProps) {
  const order = usePaidOrder(orderHeaderId);
  const texts = CHANNELS[order.channel];
  const [isAsking, setIsAsking] = useState(false);
  const remove = useWrite(paymentWrites.removeAll, {
    outdates: OUTDATED_BY.payment,
    waitsForScreens: false,
  });

  async function confirm() {
    try {
      await remove.mutateAsync({ ...order, seen: payment.plan });
    } catch (error) {
      readAfterFailure(error, payment.reload);
      throw error;
    }
    payment.show(null);
    setIsAsking(false);
    onRemoved?.();
  }

  return (
    <>
      <AppButton
        testID={texts.button}
        variant="danger"
        title={TEXTS.title}
        disabled={disabled || remove.isPending}
        onPress={() => setIsAsking(true)}
      />
      <SheetHolder sheet={isAsking}>
        {() => (
          <ConfirmSheet
            testID={texts.sheet}
            title={TEXTS.title}
            message={TEXTS.question(texts.document)}
            confirmLabel={TEXTS.confirm}
            onConfirm={confirm}
            onClose={() => setIsAsking(false)}
          />
        )}
      </SheetHolder>
    </>
  );
}
