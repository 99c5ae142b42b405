/*
 * Edits the one cash amount of an order and the cash box that takes it. The form lays what was
 * typed over what is saved, so untouched fields follow the server while typed ones stay. A save
 * sends only the changed fields, together with the values that stood there when typing began. A
 * deletion goes through a sheet that holds the payment as it was when the sheet opened. Once the
 * main receipt is confirmed, the fields are disabled and the buttons are gone.
 */
import { use, useState } from 'react';
import { View } from 'react-native';
import { useCashBoxes } from '@/core/lookups/banks';
import { wholeRialProblem } from '@/design/format/money';
import { showMistake } from '@/design/inputs/FieldError';
import { onlyOr, SelectField } from '@/design/pickers/SelectField';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { usePaidOrder } from '../channel';
import { ReceiptLockContext } from '../receiptLock';
import { type CashBox, cashText, paymentWrites } from '../writes';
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
  const order = usePaidOrder(orderHeaderId);
  const save = usePaymentWrite(paymentWrites.saveCashBox, onChanged, true);
  const remove = usePaymentWrite(paymentWrites.deleteCashBox, onChanged, true);
  // The payment to delete, and at the same time the sign that the sheet is open.
  const [deleting, setDeleting] = useState<CashBox | null>(null);
  const [showsError, setShowsError] = useState(false);

  // Built anew from the props at each render, so it moves on when the plan is read again.
  const saved: CashBox = { amount: cashText(savedAmount), cashBoxId: savedCashBoxId };
  /** What was changed, beside what stood there then. It stays when a colleague's payment comes in. */
  const [typed, setTyped] = useState<{ seen: CashBox; part: Partial<CashBox> } | null>(null);
  // The first change fixes `seen`; later ones only add to `part`. With 500 saved, someone types
  // 700 and a colleague then saves 600: the form still shows 700 and `seen` still says 500, so the
  // write knows what the change was based on.
  const change = (part: Partial<CashBox>) =>
    setTyped((current) => ({ seen: current?.seen ?? saved, part: { ...current?.part, ...part } }));
  const form = { ...saved, ...typed?.part };
  // While the boxes load there are no options, and the section still shows.
  const options = (cashBoxes.data ?? []).map(({ detailId, detailName }) => ({
    value: detailId,
    label: detailName ?? '',
  }));
  // May differ from the form's box without a touch, when there is just one to choose. `submit`
  // compares it with the saved one for that reason.
  const cashBoxId = onlyOr(form.cashBoxId, options);
  // What the service holds goes back as it came.
  const problem = form.amount === saved.amount ? undefined : wholeRialProblem(form.amount);

  function submit() {
    // The message stays hidden until a save is tried with a wrong amount. From then on it follows
    // the typing, until a save passes the check.
    setShowsError(!!problem);
    if (problem) return showMistake();
    // `typed` may be null here: with nothing typed, the box that was chosen by itself can still be
    // the change to save.
    const { seen, part } = typed ?? { seen: saved, part: {} };
    // A field that was not changed must stay out of the edit, or it would look like a change and
    // could overwrite a colleague's.
    const edit = {
      ...part,
      ...(part.amount !== undefined && { amount: cashText(part.amount) }),
      // The only one is chosen by itself.
      ...(cashBoxId !== saved.cashBoxId && { cashBoxId }),
    };
    // `typed` is the object as it was when the save began. Typing during the save makes a new
    // object, so the comparison fails and the newer text stays; otherwise the form returns to the
    // saved values.
    save.mutate(
      { ...order, seen, typed: edit },
      { onSuccess: () => setTyped((current) => (current === typed ? null : current)) },
    );
  }

  async function deletePayment(seen: CashBox) {
    // A failed deletion rejects here, so the typed text stays and the sheet does not close.
    await remove.mutateAsync({ ...order, seen });
    // What was typed was a change of that payment, and goes with it.
    setTyped(null);
  }

  return (
    <View style={{ gap: theme.space[3] }}>
      <AmountField
        testID="input-cash-amount"
        label={TEXTS.amount}
        value={form.amount}
        remain={remain}
        disabled={mainConfirmed}
        error={showsError ? problem : undefined}
        onChange={(amount) => change({ amount })}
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
        onChange={(id) => change({ cashBoxId: id })}
      />
      {!mainConfirmed && (
        <DraftActions
          testID="cash-box"
          canSave={!!form.amount && !!cashBoxId}
          saving={save.isPending}
          onSave={submit}
          discard={{ title: TEXTS.delete, variant: 'danger' }}
          onDiscard={saved.amount && saved.cashBoxId ? () => setDeleting(saved) : undefined}
        />
      )}
      <SheetHolder sheet={deleting}>
        {(seen) => (
          <DeletePaymentSheet
            testID="cash-box-delete"
            label={TEXTS.payment}
            onDelete={() => deletePayment(seen)}
            onClose={() => setDeleting(null)}
          />
        )}
      </SheetHolder>
    </View>
  );
}
