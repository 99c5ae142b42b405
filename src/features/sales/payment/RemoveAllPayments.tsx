/*
 * Puts a danger button under the payments of an order and, after a confirmation, removes them in
 * one write. The plan on screen when the button is pressed is kept with the open sheet and sent
 * along as `seen`, so the write knows what the user agreed to lose. Success empties the shown
 * plan, closes the sheet and tells the caller; failure leaves the sheet open.
 */
import { useState } from 'react';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { AppButton } from '@/design/feedback/AppButton';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import type { PaymentPlan } from '../../orders/payments';
import { usePaidOrder } from './channel';
import { readAfterFailure, type usePaymentPlan } from './paymentPlan';
import { isPlanned } from './rules';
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
  payment: Pick<ReturnType<typeof usePaymentPlan>, 'plan' | 'reading' | 'show' | 'reload'>;
  onRemoved?: () => void;
};

/** Takes back the whole payment plan of an order. */
export function RemoveAllPayments({ orderHeaderId, disabled, payment, onRemoved }: RemoveAllPaymentsProps) {
  const order = usePaidOrder(orderHeaderId);
  const texts = CHANNELS[order.channel];
  // Null means that the sheet is closed. The plan is wrapped in an object because it can be null
  // itself, and would otherwise look like a closed sheet.
  const [asked, setAsked] = useState<{ seen: PaymentPlan | null } | null>(null);
  const remove = useWrite(paymentWrites.removeAll, {
    outdates: OUTDATED_BY.payment,
    waitsForScreens: false,
  });

  async function confirm(seen: PaymentPlan | null) {
    try {
      await remove.mutateAsync({ ...order, seen });
    } catch (error) {
      readAfterFailure(error, payment.reload);
      // Passed on to the sheet's `onConfirm`. The steps below are skipped, so the plan stays on
      // screen, the sheet stays open for another try and `onRemoved` is not called.
      throw error;
    }
    payment.show(null);
    setAsked(null);
    onRemoved?.();
  }

  return (
    <>
      <AppButton
        testID={texts.button}
        variant="danger"
        title={TEXTS.title}
        // Whoever is asked has seen all that is there, their own last payment too.
        disabled={disabled || payment.reading || remove.isPending || !isPlanned(payment.plan)}
        onPress={() => setAsked({ seen: payment.plan })}
      />
      <SheetHolder sheet={asked}>
        {({ seen }) => (
          <ConfirmSheet
            testID={texts.sheet}
            title={TEXTS.title}
            message={TEXTS.question(texts.document)}
            confirmLabel={TEXTS.confirm}
            onConfirm={() => confirm(seen)}
            onClose={() => setAsked(null)}
          />
        )}
      </SheetHolder>
    </>
  );
}
