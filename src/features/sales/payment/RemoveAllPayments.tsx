import { useMutation } from '@tanstack/react-query';
import { useState } from 'react';
import { AppButton } from '@/design/feedback/AppButton';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { deleteAllPayments } from './api';
import { usePaymentChannel } from './channel';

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

type RemoveAllPaymentsProps = { orderHeaderId: string; disabled: boolean; onRemoved: () => void };

/** Takes back the whole payment plan of an order. */
export function RemoveAllPayments({ orderHeaderId, disabled, onRemoved }: RemoveAllPaymentsProps) {
  const { channel } = usePaymentChannel();
  const texts = CHANNELS[channel];
  const [asking, setAsking] = useState(false);
  const remove = useMutation({ mutationFn: () => deleteAllPayments(orderHeaderId, channel) });
  return (
    <>
      <AppButton
        testID={texts.button}
        variant="danger"
        title={TEXTS.title}
        disabled={disabled || remove.isPending}
        onPress={() => setAsking(true)}
      />
      <ConfirmSheet
        testID={texts.sheet}
        visible={asking}
        title={TEXTS.title}
        message={TEXTS.question(texts.document)}
        confirmLabel={TEXTS.confirm}
        busy={remove.isPending}
        onConfirm={() =>
          remove.mutate(undefined, {
            onSuccess: () => {
              setAsking(false);
              onRemoved();
            },
          })
        }
        onClose={() => setAsking(false)}
      />
    </>
  );
}
