/*
 * Lists the registered payments of one kind as cards with their facts, a delete button and the
 * picture attachment. A press on delete only stores the payment in the parent's state; that opens
 * the one confirmation sheet, from which the delete write is started. The kind selects that write,
 * begins the test identifiers and decides whether a card has the picture places of a cheque.
 */
import { use, useState } from 'react';
import { Pressable, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { MdiIcon } from '@/design/MdiIcon';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import type { PaymentDetail } from '@/features/orders/payments';
import { usePaidOrder } from '../channel';
import { ReceiptLockContext } from '../receiptLock';
import { picturesOf } from '../rules';
import { paymentWrites } from '../writes';
import { DeletePaymentSheet } from './DeletePaymentSheet';
import { PaymentAttachment } from './PaymentAttachment';
import { type OnPlanChanged, usePaymentWrite } from './sectionWrites';

const DELETE = 'حذف';

/**
 * Pairs in display order. The amount belongs first, as the first value is drawn larger, and labels
 * must differ within a row because they serve as React keys.
 */
type Facts = readonly (readonly [label: string, value: string | null | undefined])[];

/**
 * RowTexts derives its kinds from these keys, so a further kind of payment needs its delete write
 * here before a section can use it.
 */
const DELETIONS = {
  pos: paymentWrites.deletePos,
  voucher: paymentWrites.deleteVoucher,
  cheque: paymentWrites.deleteCheque,
} as const;

type RowTexts = {
  /** The test identifiers of a row begin with it. */
  kind: keyof typeof DELETIONS;
  deleteLabel: string;
  imageLabel: string;
};

export type SavedPaymentsProps = RowTexts & {
  orderHeaderId: string;
  payments: readonly PaymentDetail[];
  /**
   * Called for each payment on every render. A null, undefined or empty value is allowed and
   * appears as MISSING.
   */
  factsOf: (payment: PaymentDetail) => Facts;
  onChanged: OnPlanChanged;
};

/** The registered payments of a kind, each with the picture that proves it. */
export function SavedPayments({ orderHeaderId, payments, factsOf, onChanged, ...texts }: SavedPaymentsProps) {
  const order = usePaidOrder(orderHeaderId);
  const remove = usePaymentWrite(DELETIONS[texts.kind], onChanged, true);
  // The sheet stands here, as the row goes while the sheet is still open.
  const [deleting, setDeleting] = useState<PaymentDetail | null>(null);
  // The state holds the payment itself and not its id, so the sheet can still name and delete it
  // when a reload has already dropped it from the list. The promise of the write is returned to
  // the sheet, and onClose clears the state.
  return (
    <>
      {payments.map((payment) => (
        <SavedPayment
          key={payment.paymentId}
          {...texts}
          orderHeaderId={orderHeaderId}
          payment={payment}
          facts={factsOf(payment)}
          onDelete={() => setDeleting(payment)}
          onChanged={onChanged}
        />
      ))}
      <SheetHolder sheet={deleting}>
        {(payment) => (
          <DeletePaymentSheet
            testID={`${texts.kind}-${payment.paymentId}-confirm`}
            label={texts.deleteLabel}
            onDelete={() => remove.mutateAsync({ ...order, payment })}
            onClose={() => setDeleting(null)}
          />
        )}
      </SheetHolder>
    </>
  );
}

type SavedPaymentProps = RowTexts & {
  orderHeaderId: string;
  payment: PaymentDetail;
  facts: Facts;
  /**
   * Only asks for the confirmation sheet; nothing is deleted by this call.
   */
  onDelete: () => void;
  onChanged: OnPlanChanged;
};

function SavedPayment({
  kind,
  deleteLabel,
  imageLabel,
  orderHeaderId,
  payment,
  facts,
  onDelete,
  onChanged,
}: SavedPaymentProps) {
  const theme = useTheme();
  const { paymentId } = payment;
  // The lock hides just the delete button. The attachment below is rendered either way.
  const { canDelete } = use(ReceiptLockContext);
  // Kind pos and payment id 7 give pos-7, from which follow pos-7-delete for the button and
  // pos-7-attach-0 for the picture pill.
  const testID = `${kind}-${paymentId}`;
  return (
    <View
      testID={testID}
      style={{
        gap: theme.space[2],
        padding: theme.space[3],
        borderRadius: theme.radius.md,
        borderWidth: 1,
        borderColor: theme.color.borderSubtle,
        backgroundColor: theme.color.bgCanvas,
      }}
    >
      <View style={{ flexDirection: 'row', gap: theme.space[2] }}>
        <View style={{ flex: 1, gap: theme.space[1] }}>
          {facts.map(([label, value], place) => (
            <View key={label} style={{ flexDirection: 'row', alignItems: 'baseline', gap: theme.space[2] }}>
              <AppText variant="caption" tone="muted">
                {`${label}:`}
              </AppText>
              {/* The first is the amount. */}
              <AppText variant={place === 0 ? 'label' : 'caption'} style={{ flex: 1 }}>
                {value || MISSING}
              </AppText>
            </View>
          ))}
        </View>
        {canDelete && (
          <Pressable
            testID={`${testID}-delete`}
            accessibilityRole="button"
            accessibilityLabel={`${DELETE} ${deleteLabel}`}
            hitSlop={10}
            onPress={onDelete}
          >
            <MdiIcon name="trash-can-outline" size={20} color={theme.color.statusDangerText} />
          </Pressable>
        )}
      </View>
      <PaymentAttachment
        testID={testID}
        orderHeaderId={orderHeaderId}
        paymentId={paymentId}
        imageNames={picturesOf(payment)}
        cheque={kind === 'cheque'}
        label={imageLabel}
        onChanged={onChanged}
      />
    </View>
  );
}
