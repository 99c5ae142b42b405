import { use, useState } from 'react';
import { View } from 'react-native';
import { useCashBoxes } from '@/core/lookups/banks';
import { wholeRialProblem } from '@/design/format/money';
import { onlyOr, SelectField } from '@/design/pickers/SelectField';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { paidAmountOf } from '@/features/orders/payments';
import { saveCashBox } from '../api';
import { ReceiptLockContext } from '../receiptLock';
import { cashBoxBody } from '../rules';
import { DeletePaymentSheet } from './DeletePaymentSheet';
import { AmountField, DraftActions } from './sectionParts';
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
  const save = usePaymentWrite({
    write: saveCashBox,
    isDone(plan, { cash, receiptCashDetailId }: ReturnType<typeof cashBoxBody>) {
      const saved = plan?.cash?.cash;
      const isSameBox = !receiptCashDetailId || saved?.receiptCashDetailId === receiptCashDetailId;
      return paidAmountOf(saved?.amount) === Number(cash) && isSameBox;
    },
    onChanged,
  });
  const [isDeleting, setIsDeleting] = useState(false);
  const [showsError, setShowsError] = useState(false);

  const saved = { amount: savedAmount ? String(savedAmount) : '', cashBoxId: savedCashBoxId };
  const [form, setForm] = useState({ ...saved, of: saved });
  if (form.of.amount !== saved.amount || form.of.cashBoxId !== saved.cashBoxId) {
    setForm({ ...saved, of: saved });
  }
  const options = (cashBoxes.data ?? []).map(({ detailId, detailName }) => ({
    value: detailId,
    label: detailName ?? '',
  }));
  const cashBoxId = onlyOr(form.cashBoxId, options);
  // What the service holds goes back as it came.
  const problem = form.amount === saved.amount ? undefined : wholeRialProblem(form.amount);

  return (
    <View style={{ gap: theme.space[3] }}>
      <AmountField
        testID="input-cash-amount"
        label={TEXTS.amount}
        value={form.amount}
        remain={remain}
        disabled={mainConfirmed}
        error={showsError ? problem : undefined}
        onChange={(amount) => setForm((current) => ({ ...current, amount }))}
      />
      <SelectField
        testID="select-cash-box"
        label={TEXTS.cashBox}
        required
        placeholder={TEXTS.chooseCashBox}
        query={cashBoxes}
        options={options}
        value={cashBoxId}
        disabled={mainConfirmed}
        onChange={(id) => setForm((current) => ({ ...current, cashBoxId: id }))}
      />
      {!mainConfirmed && (
        <DraftActions
          testID="cash-box"
          canSave={!!form.amount && !!cashBoxId}
          saving={save.isPending}
          onSave={() => {
            setShowsError(!!problem);
            if (!problem) save.submit(cashBoxBody(orderHeaderId, form.amount, cashBoxId));
          }}
          discardLabel={TEXTS.delete}
          onDiscard={saved.amount && saved.cashBoxId ? () => setIsDeleting(true) : undefined}
        />
      )}
      <SheetHolder sheet={isDeleting}>
        {() => (
          <DeletePaymentSheet
            testID="cash-box-delete"
            label={TEXTS.payment}
            onDelete={() => save.run(cashBoxBody(orderHeaderId, 0))}
            onClose={() => setIsDeleting(false)}
          />
        )}
      </SheetHolder>
    </View>
  );
}
