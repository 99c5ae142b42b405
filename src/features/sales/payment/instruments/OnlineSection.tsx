/*
 * Starts an online payment, sends the buyer to the gateway's web page and has the plan read again
 * when the app regains focus. A press checks the amount, asks the server for an address, clears
 * the field and opens that address. No result of the payment comes back on this path, so the focus
 * listener is what brings the outcome in. The wasOpened ref links the two halves and stays set for
 * as long as the section is mounted.
 */
import { focusManager } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { useWrite } from '@/core/writes/useWrite';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { formatCode, wholeRialProblem } from '@/design/format/money';
import { showMistake } from '@/design/inputs/FieldError';
import { MoneyField } from '@/design/inputs/MoneyField';
import { useTheme } from '@/design/theme';
import type { PaymentDetail } from '@/features/orders/payments';
import { links } from '@/platform/links';
import { usePaidOrder } from '../channel';
import { readAfterFailure } from '../paymentPlan';
import { useGateways } from '../queries';
import { rialText } from '../rules';
import { paymentWrites } from '../writes';
import type { OnPlanChanged } from './sectionWrites';

const TEXTS = {
  history: 'سوابق پرداخت',
  paid: (amount: string) => `مبلغ: ${amount}`,
  details: (date: string, reference: string) => `تاریخ پرداخت: ${date} · شماره مرجع: ${reference}`,
  amount: 'مبلغ',
  open: 'انتقال به درگاه پرداخت',
  openFailed: 'باز کردن درگاه پرداخت انجام نشد.',
  noGateway: 'درگاه پرداختی تعریف نشده است.',
} as const;

async function openGateway(address: string) {
  try {
    // The address comes from a reply: a payment page is a web page, whatever else the phone could open.
    if (!/^https?:\/\//i.test(address)) throw new Error('No web address');
    await links.open(address);
  } catch {
    showToast(TEXTS.openFailed, 'danger');
  }
}

type OnlineSectionProps = {
  orderHeaderId: string;
  orderPaymentId: string;
  counterpartyOrderHeaderId: string | null | undefined;
  payments: readonly PaymentDetail[];
  onChanged: OnPlanChanged;
};

/** Hands the buyer over to the payment page of a gateway, and reads the plan again when the buyer comes back. */
export function OnlineSection({ payments, onChanged, ...order }: OnlineSectionProps) {
  const theme = useTheme();
  const gateways = useGateways();
  // The first gateway in the list is taken without asking. It is undefined while the list loads or
  // when it is empty, which keeps the button disabled.
  const gatewayId = gateways.data?.[0]?.value;
  const [amount, setAmount] = useState('');
  const [showsError, setShowsError] = useState(false);
  const problem = wholeRialProblem(amount);
  const paidOrder = usePaidOrder(order.orderHeaderId);
  const start = useWrite(paymentWrites.payOnline, { outdates: [] });
  const wasOpened = useRef(false);
  // The subscription below is made once per mount. Going through an effect event lets it call the
  // latest onChanged instead of the one from the first render.
  const readPlan = useEffectEvent(onChanged);
  useEffect(
    () =>
      focusManager.subscribe((isFocused) => {
        // Focus changes before the first handover are ignored. The flag is not reset, so each
        // later return reads the plan again.
        if (isFocused && wasOpened.current) void readPlan();
      }),
    [],
  );

  async function pay(gateway: string) {
    // The message follows the first press, so a buyer who is still typing is not shown an error.
    setShowsError(!!problem);
    if (problem) return showMistake();
    const address = await start
      .mutateAsync({
        ...paidOrder,
        start: { ...order, gatewayId: gateway, amount: Number(amount) },
        known: payments,
      })
      .catch((error) => {
        readAfterFailure(error, onChanged);
        return '';
      });
    // A failed start resolves to an empty string: the amount stays in the field for another try
    // and no page opens.
    if (!address) return;
    setAmount('');
    // Set before the opening is awaited, as the app may lose and regain focus before that promise
    // settles.
    wasOpened.current = true;
    await openGateway(address);
  }

  return (
    <View style={{ gap: theme.space[3] }}>
      {payments.length > 0 && (
        <View testID="online-history" style={{ gap: theme.space[2] }}>
          <AppText variant="label">{TEXTS.history}</AppText>
          {payments.map((payment) => (
            <View key={payment.paymentId}>
              <AppText variant="caption">{TEXTS.paid(rialText(payment.amount))}</AppText>
              <AppText variant="caption" tone="muted">
                {TEXTS.details(formatCode(payment.paymentDate), formatCode(payment.refId))}
              </AppText>
            </View>
          ))}
        </View>
      )}
      <MoneyField
        testID="input-online-amount"
        label={TEXTS.amount}
        required
        editable={!start.isPending}
        value={amount}
        error={showsError ? problem : undefined}
        onChange={setAmount}
      />
      <AppButton
        testID="btn-online-gateway"
        title={TEXTS.open}
        loading={start.isPending}
        disabled={!(Number(amount) > 0) || !gatewayId || start.isPending}
        onPress={() => gatewayId && pay(gatewayId)}
      />
      {!gateways.isPending && !gatewayId && (
        <AppText variant="caption" tone="muted">
          {TEXTS.noGateway}
        </AppText>
      )}
    </View>
  );
}
