import { useState } from 'react';
import { OUTDATED_BY } from '@/core/outdated';
import { useWrite } from '@/core/writes';
import { isLost } from '@/core/writes/failures';
import { AppButton } from '@/design/feedback/AppButton';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { deleteAllPayments } from './api';
import { usePaymentChannel } from './channel';
import type { usePaymentPlan } from './paymentPlan';
import { hasRemovable } from './rules';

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
  payment: Pick<ReturnType<typeof usePaymentPlan>, 'read' | 'show' | 'reload'>;
  onRemoved?: () => void;
};

/** Takes back the whole payment plan of an order. */
export function RemoveAllPayments({ orderHeaderId, disabled, payment, onRemoved }: RemoveAllPaymentsProps) {
  const { channel } = usePaymentChannel();
  const texts = CHANNELS[channel];
  const [isAsking, setIsAsking] = useState(false);
  const remove = useWrite({
    write: async () => {
      await deleteAllPayments(orderHeaderId, channel);
      return true;
    },
    outdates: OUTDATED_BY.payment,
    waitsForScreens: false,
    find: async () => {
      const plan = await payment.read(null);
      return (plan !== undefined && !hasRemovable(plan)) || undefined;
    },
  });

  async function confirm() {
    try {
      await remove.mutateAsync(undefined);
    } catch (error) {
      if (!isLost(error)) void payment.reload();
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
