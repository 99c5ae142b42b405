/*
 * Lets the buyer fill in a payment number and a receipt picture for each payment of a returned
 * proforma, then saves them together. The sheet keeps the payments as they were on opening and the
 * edits apart from them; what is shown and checked is the two merged. Each PaymentBox reports its
 * edits and its running uploads upward, and holds no form state of its own. Pictures are uploaded
 * as they are chosen, and their names are kept among the edits until the buyer confirms.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { showToast } from '@/design/feedback/toast';
import { FieldError, showMistake } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { FieldArea } from '@/design/layout/typedField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useTheme } from '@/design/theme';
import { LegacyPaymentImage } from './LegacyPaymentImage';
import { useCorrectPayments } from './queries';
import type { Corrections, LegacyPaymentRow } from './records';
import { amountText, IMAGE_REQUIRED, legacyPaymentError } from './rules';

const TEXTS = {
  title: 'روش پرداخت و دلیل بازگشت',
  confirm: 'تایید',
  cancel: 'انصراف',
  saved: 'پرداخت‌ها اصلاح شد.',
  empty: 'پرداختی برای اصلاح ثبت نشده است.',
  trackingNumber: 'شماره مستندات پرداخت',
} as const;

type EditPaymentsSheetProps = {
  orderHeaderId: string;
  /** Why the seller sent the proforma back. */
  returnNote?: string | null;
  payments: readonly LegacyPaymentRow[];
  onClose: () => void;
};

/** The buyer corrects the payments of a proforma that the seller has sent back. */
export function EditPaymentsSheet({ orderHeaderId, returnNote, payments, onClose }: EditPaymentsSheetProps) {
  // The first value is kept for the life of the sheet, so a refetch behind it cannot change the
  // rows under the buyer's hands. The save gets the same rows as the state the edits were based
  // on.
  const [seen] = useState(payments);
  const [typed, setTyped] = useState<Corrections>({});
  // Edits win over the stored fields: a row with number '' and an edit of '77' shows and validates
  // as '77'. A payment without edits spreads undefined, which adds nothing.
  const rows = seen.map((row) => ({ ...row, ...typed[row.orderPaymentId] }));
  const [showsErrors, setShowsErrors] = useState(false);
  // A count and not a flag, since several boxes can upload at once: with two running and one ended
  // it goes from 2 to 1, and confirm stays disabled.
  const [uploads, setUploads] = useState(0);
  const save = useCorrectPayments();

  // Merges into the latest state, because an upload can end long after the press that began it. A
  // number typed meanwhile is kept, giving both trackingNumber and imageName for that payment.
  const edit = (id: string, change: Corrections[string]) =>
    setTyped((all) => ({ ...all, [id]: { ...all[id], ...change } }));

  async function confirm() {
    setShowsErrors(true);
    // Nothing is sent while a row has an error; from here on the messages show and follow each
    // edit.
    if (rows.some(legacyPaymentError)) return showMistake();
    try {
      await save.mutateAsync({ orderHeaderId, seen, typed });
    } catch {
      // The client has told why; the edits stay.
      return;
    }
    showToast(TEXTS.saved);
    onClose();
  }

  return (
    <BottomSheet
      visible
      testID="sheet-proforma-edit-payments"
      title={TEXTS.title}
      busy={save.isPending}
      onClose={onClose}
      footer={
        <SheetActions
          primary={{
            testID: 'btn-edit-payments-confirm',
            title: TEXTS.confirm,
            loading: save.isPending,
            // A picture on its way belongs to what is being confirmed.
            disabled: !rows.length || uploads > 0,
            onPress: confirm,
          }}
          secondary={{
            testID: 'btn-edit-payments-cancel',
            title: TEXTS.cancel,
            disabled: save.isPending,
            onPress: onClose,
          }}
        />
      }
    >
      {!!returnNote && (
        <AppText variant="label" testID="edit-payments-note">
          {returnNote}
        </AppText>
      )}
      {!rows.length && <AppText tone="muted">{TEXTS.empty}</AppText>}
      {rows.map((row, place) => (
        <PaymentBox
          key={row.orderPaymentId}
          orderHeaderId={orderHeaderId}
          row={row}
          place={place}
          error={showsErrors ? legacyPaymentError(row) : null}
          locked={save.isPending}
          onEdit={(change) => edit(row.orderPaymentId, change)}
          onUploading={(running) => setUploads((count) => count + (running ? 1 : -1))}
        />
      ))}
    </BottomSheet>
  );
}

type PaymentBoxProps = {
  orderHeaderId: string;
  row: LegacyPaymentRow;
  place: number;
  /**
   * One message at a time for the row, about the number or the image; null until the first confirm
   * and once the row is complete.
   */
  error: string | null;
  locked: boolean;
  onEdit: (change: Corrections[string]) => void;
  onUploading: (running: boolean) => void;
};

function PaymentBox({ orderHeaderId, row, place, error, locked, onEdit, onUploading }: PaymentBoxProps) {
  const { color, radius, space } = useTheme();
  // A blank title gives way to the place counted from one, so place 1 is named پرداخت ۲.
  const name = row.title?.trim() || `پرداخت ${toPersianDigits(place + 1)}`;
  // The text itself tells which field is at fault: this one goes under the picture, any other
  // under the number.
  const lacksImage = error === IMAGE_REQUIRED;
  return (
    <View
      testID={`edit-payment-${place}`}
      accessibilityLabel={name}
      style={[
        styles.box,
        {
          gap: space[2],
          padding: space[3],
          borderRadius: radius.lg,
          borderColor: error ? color.statusDangerText : color.borderSubtle,
        },
      ]}
    >
      <View style={[styles.heading, { columnGap: space[2] }]}>
        <AppText variant="label" style={styles.name}>
          {name}
        </AppText>
        <AppText variant="label" style={styles.amount}>
          {amountText(row.amount)}
        </AppText>
      </View>
      {!!row.paymentDate && (
        <AppText variant="caption" tone="muted">
          {`تاریخ: ${toPersianDigits(row.paymentDate)}`}
        </AppText>
      )}
      <TextField
        testID={`input-edit-payment-tracking-${place}`}
        label={TEXTS.trackingNumber}
        required
        ltr
        value={String(row.trackingNumber ?? '')}
        onChangeText={(trackingNumber) => onEdit({ trackingNumber })}
        error={error && !lacksImage ? error : undefined}
        editable={!locked}
      />
      <FieldArea style={{ gap: space[2] }}>
        <LegacyPaymentImage
          testID={`btn-edit-payment-image-${place}`}
          orderHeaderId={orderHeaderId}
          paymentId={row.orderPaymentId}
          imageName={row.imageName}
          title={name}
          disabled={locked}
          invalid={lacksImage}
          onUploaded={(imageName) => onEdit({ imageName })}
          onUploading={onUploading}
        />
        <FieldError text={lacksImage ? error : undefined} />
      </FieldArea>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { borderWidth: 1 },
  heading: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between' },
  name: { flexShrink: 1 },
  amount: { fontVariant: ['tabular-nums'] },
});
