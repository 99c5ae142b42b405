/*
 * Shows the one cash amount of an order with its cash box, and lets both be saved or deleted. The
 * saved pair comes in through props, while edits live in local state until another saved pair
 * arrives. Saving and deleting share one write, a deletion being a body with amount 0 and no cash
 * box. Once the main receipt is confirmed, the fields are disabled and the draft buttons are gone.
 */
import { use, useState } from 'react';
import { View } from 'react-native';
import { onlyOr, SelectField } from '@/design/pickers/SelectField';
import { useTheme } from '@/design/theme';
import { saveCashBox } from './api';
import { useCashBoxes } from './queries';
import { ReceiptLockContext } from './receiptLock';
import { cashBoxBody } from './rules';
import { AmountField, DeletePaymentSheet, DraftActions } from './sectionParts';
import { type OnPlanChanged, usePaymentWrite } from './sectionWrites';

const TEXTS = {
  amount: 'مبلغ نقدی',
  cashBox: 'صندوق',
  chooseCashBox: 'انتخاب صندوق',
  payment: 'پرداخت نقدی',
  delete: 'حذف',
} as const;

type CashBoxSectionProps = {
  orderHeaderId: string;
  /** The suggested amount. */
  remain: number;
  savedAmount: number | null;
  savedCashBoxId: string | null;
  onChanged: OnPlanChanged;
};

/** What the customer pays in cash: one amount for the order. */
export function CashBoxSection({
  orderHeaderId,
  remain,
  savedAmount,
  savedCashBoxId,
  onChanged,
}: CashBoxSectionProps) {
  const theme = useTheme();
  const { mainConfirmed } = use(ReceiptLockContext);
  const cashBoxes = useCashBoxes();
  const save = usePaymentWrite(saveCashBox, onChanged);
  const [deleting, setDeleting] = useState(false);

  // The form holds text, so 1500.4 becomes '1500'. Null and 0 both become '', which means nothing
  // is saved and no delete button is offered.
  const saved = { amount: savedAmount ? String(Math.round(savedAmount)) : '', cashBoxId: savedCashBoxId };
  // `of` keeps the saved pair that the form started from, so that typing isn't mistaken for a
  // change of the saved values.
  const [form, setForm] = useState({ ...saved, of: saved });
  // Setting state while rendering restarts the form before an outdated one is shown, and drops
  // unsaved typing. The fields are compared one by one because `saved` is a new object on each
  // render: comparing the objects would loop.
  if (form.of.amount !== saved.amount || form.of.cashBoxId !== saved.cashBoxId) {
    setForm({ ...saved, of: saved });
  }
  const cashBoxId = onlyOr(form.cashBoxId, cashBoxes.data);

  return (
    <View style={{ gap: theme.space[3] }}>
      <AmountField
        testID="input-cash-amount"
        label={TEXTS.amount}
        value={form.amount}
        remain={remain}
        disabled={mainConfirmed}
        onChange={(amount) => setForm((current) => ({ ...current, amount }))}
      />
      <SelectField
        testID="select-cash-box"
        label={TEXTS.cashBox}
        required
        placeholder={TEXTS.chooseCashBox}
        options={cashBoxes.data ?? []}
        value={cashBoxId}
        disabled={mainConfirmed}
        loading={cashBoxes.isLoading}
        failed={cashBoxes.isError}
        onRetry={cashBoxes.refetch}
        onChange={(id) => setForm((current) => ({ ...current, cashBoxId: id }))}
      />
      {!mainConfirmed && (
        <DraftActions
          testID="cash-box"
          canSave={!!form.amount && !!cashBoxId}
          saving={save.isPending}
          onSave={() => save.run(cashBoxBody(orderHeaderId, form.amount, cashBoxId))}
          discardLabel={TEXTS.delete}
          onDiscard={saved.amount && saved.cashBoxId ? () => setDeleting(true) : undefined}
        />
      )}
      <DeletePaymentSheet
        testID="cash-box-delete"
        visible={deleting}
        label={TEXTS.payment}
        onDelete={() => save.run(cashBoxBody(orderHeaderId, 0))}
        onClose={() => setDeleting(false)}
      />
    </View>
  );
}
