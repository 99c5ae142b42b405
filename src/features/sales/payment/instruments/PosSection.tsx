/*
 * Collects card payments: it loads the terminals, keeps the draft of a further payment and leaves
 * the layout and the registered rows to PaymentSection. The draft, the chosen terminal and the
 * running write together decide whether the form shows and can be saved. A save goes through
 * form.check to the add write, and success closes the form.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatCode } from '@/design/format/money';
import { onlyOr, SelectField } from '@/design/pickers/SelectField';
import { useTheme } from '@/design/theme';
import { usePaidOrder } from '../channel';
import { usePosList } from '../queries';
import { rialText } from '../rules';
import { paymentWrites } from '../writes';
import { PaymentSection } from './PaymentSection';
import { AmountWithTracking } from './sectionParts';
import { type SectionProps, usePaymentDraft, usePaymentWrite } from './sectionWrites';

const TEXTS = {
  noTerminal: 'کارتخوانی به شما اختصاص داده نشده است.',
  amount: 'مبلغ',
  tracking: 'شماره پیگیری',
  terminal: 'کارتخوان',
  chooseTerminal: 'انتخاب کارتخوان',
  payment: 'پرداخت کارتخوان',
  image: 'تصویر رسید',
  add: 'افزودن پرداخت کارتخوان',
} as const;

const EMPTY = { amount: '', trackingNumber: '', posPaymentDetailId: null as string | null };

/** What the customer pays with a card. */
export function PosSection({ orderHeaderId, orderPaymentId, remain, payments, onChanged }: SectionProps) {
  const theme = useTheme();
  const terminals = usePosList();
  // Empty while the list loads as well, which is why the note about missing terminals also waits
  // for isPending to end.
  const options = terminals.data ?? [];
  const order = usePaidOrder(orderHeaderId);
  const add = usePaymentWrite(paymentWrites.addPos, onChanged);
  const form = usePaymentDraft(EMPTY, !payments.length, add.isPending);
  const { draft } = form;
  // The field, canSave and save all read this value and not the raw id in the draft, so what is
  // shown is what gets sent.
  const terminal = onlyOr(draft?.posPaymentDetailId, options);

  function save() {
    if (!draft || !form.check()) return;
    const { amount, trackingNumber } = draft;
    // A missing terminal becomes an empty string here, but canSave is false in that case.
    const body = { orderPaymentTermId: orderPaymentId, trackingNumber, amount, detailId: terminal ?? '' };
    // Closing waits for success, so after a failure the typed values are still there.
    add.mutate({ ...order, body, seen: payments }, { onSuccess: form.close });
  }

  // PaymentSection takes any children other than null for an open form, so a closed draft has to
  // be null, not false or undefined. In the facts, a terminal that is not among the options yields
  // no label, and SavedPayments prints MISSING instead.
  return (
    <View style={{ gap: theme.space[3] }}>
      {!terminals.isPending && !options.length && (
        <AppText variant="caption" tone="muted">
          {TEXTS.noTerminal}
        </AppText>
      )}
      <PaymentSection
        kind="pos"
        orderHeaderId={orderHeaderId}
        payments={payments}
        factsOf={(payment) => [
          [TEXTS.amount, rialText(payment.amount)],
          [TEXTS.tracking, formatCode(payment.trackingNumber)],
          [TEXTS.terminal, options.find(({ value }) => value === payment.posPaymentDetailId)?.label],
        ]}
        deleteLabel={TEXTS.payment}
        imageLabel={TEXTS.image}
        addLabel={TEXTS.add}
        form={form}
        canSave={!!draft?.amount && !!draft.trackingNumber && !!terminal}
        onSave={save}
        onChanged={onChanged}
      >
        {draft && (
          <>
            <AmountWithTracking kind="pos" form={form} remain={remain} />
            <SelectField
              testID="select-pos-terminal"
              label={TEXTS.terminal}
              required
              placeholder={TEXTS.chooseTerminal}
              query={terminals}
              value={terminal}
              disabled={form.isSaving}
              onChange={(posPaymentDetailId) => form.change({ posPaymentDetailId })}
            />
          </>
        )}
      </PaymentSection>
    </View>
  );
}
