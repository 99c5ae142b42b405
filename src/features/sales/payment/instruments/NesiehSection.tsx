/*
 * Defers the open cash amount of an order to a chosen day, or takes that deferral back. It shows
 * one of three things: the saved day with a delete button, a refusal when the limit is 0 days, or
 * a day picker. The amount is not typed but is the remainder of the share. For a seller, a hook at
 * the end also takes the deferral back by itself once nothing is open any more and the receipt
 * lock allows it.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { skipToast } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { DateField } from '@/design/calendar/DateField';
import { AppButton } from '@/design/feedback/AppButton';
import { formatJalaliDate, parseServerDate, toServerDate } from '@/design/format/dates';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { usePaidOrder } from '../channel';
import { useOrderReceiptLock } from '../queries';
import {
  CUSTOMER_NESIEH_NOT_ALLOWED_MESSAGE,
  isNesiehDayAllowed,
  NESIEH_DEFAULT_MAX_DAYS,
  NESIEH_NOT_ALLOWED_MESSAGE,
  nesiehDayRange,
  nesiehLimitHint,
  rialText,
  toServerDateTime,
} from '../rules';
import { paymentWrites } from '../writes';
import { DeletePaymentSheet } from './DeletePaymentSheet';
import { type OnPlanChanged, usePaymentWrite } from './sectionWrites';

const TEXTS = {
  amount: (amount: string) => `مبلغ نسیه: ${amount}`,
  dueDate: (date: string) => `تاریخ بازپرداخت: ${date}`,
  dateField: 'تاریخ بازپرداخت',
  // Shown to the buyer, with the default limit when none is known; the seller sees the limit in a
  // hint instead.
  limitedDateField: (days: number) => `تاریخ بازپرداخت (حداکثر ${toPersianDigits(days)} روز آینده)`,
  wrongDay: (last: string) => `تاریخ باید از امروز تا ${last} باشد.`,
  save: 'ثبت نسیه',
  delete: 'حذف نسیه',
  nesieh: 'نسیه',
} as const;

type NesiehSectionProps = {
  orderHeaderId: string;
  orderPaymentId: string;
  /** What would be deferred. */
  remain: number;
  savedDueDate: string | null | undefined;
  maxDays: number | null | undefined;
  /** What the limit comes from. */
  limitSource?: string | null;
  onChanged: OnPlanChanged;
};

/** Defers the open amount of the cash share to a day. */
export function NesiehSection({
  orderHeaderId,
  orderPaymentId,
  remain,
  savedDueDate,
  maxDays,
  limitSource,
  onChanged,
}: NesiehSectionProps) {
  const theme = useTheme();
  const order = usePaidOrder(orderHeaderId);
  const isBuyer = order.channel === 'buyer';
  // The chosen day as text, empty while none is chosen.
  const [day, setDay] = useState('');
  // Keeps the deferral as it was when the sheet opened, so what is deleted is what the user was
  // asked about, even if the plan changes meanwhile.
  const [deleting, setDeleting] = useState<typeof deferred | null>(null);
  const defer = usePaymentWrite(paymentWrites.defer, onChanged);
  const takeBack = usePaymentWrite(paymentWrites.takeBackDeferral, onChanged, true);

  // An overpaid share has a negative remainder: -200 is shown as 0, and the save button is
  // disabled for it.
  const amount = Math.max(remain, 0);
  const row = { ...order, orderPaymentTermId: orderPaymentId };
  // `seen` keeps the remainder as it came, not the amount raised to 0, so the write gets the real
  // state of the plan.
  const deferred = { ...row, seen: { dueDate: savedDueDate, remain } };
  const isStillInFront = useIsStillInFront();
  // The arrow is new at each render, and the hook calls the latest one. The failure is caught here
  // because the hook does not wait for the result, so a rejection would otherwise go unhandled.
  useRemovalOnceSettled(!isBuyer, orderHeaderId, savedDueDate, remain, () =>
    takeBack.mutateAsync(deferred).catch((error) => {
      // The sale was registered before it arrived: nobody asked for it, and nothing is deferred.
      if (!isStillInFront()) skipToast(error);
    }),
  );

  // An empty day is not an error yet; it only keeps the save button disabled.
  const isRefused = !!day && !isNesiehDayAllowed(day, maxDays);
  // The saved day is tested before the limit, so a deferral can still be deleted after the limit
  // has dropped to 0. A limit of null or undefined is not 0 and leads to the picker.
  return (
    <View style={{ gap: theme.space[3] }}>
      <AppText variant="label">{TEXTS.amount(rialText(amount))}</AppText>
      {savedDueDate ? (
        <>
          <AppText variant="caption">{TEXTS.dueDate(formatJalaliDate(savedDueDate))}</AppText>
          <AppButton
            testID="btn-nesieh-delete"
            variant="danger"
            title={TEXTS.delete}
            onPress={() => setDeleting(deferred)}
          />
        </>
      ) : maxDays === 0 ? (
        <AppText variant="caption" tone="danger">
          {isBuyer ? NESIEH_NOT_ALLOWED_MESSAGE : CUSTOMER_NESIEH_NOT_ALLOWED_MESSAGE}
        </AppText>
      ) : (
        <>
          <DateField
            testID="input-nesieh-date"
            label={isBuyer ? TEXTS.limitedDateField(maxDays ?? NESIEH_DEFAULT_MAX_DAYS) : TEXTS.dateField}
            required
            value={parseServerDate(day)}
            error={isRefused ? TEXTS.wrongDay(formatJalaliDate(nesiehDayRange(maxDays).max)) : undefined}
            disabled={defer.isPending}
            onChange={(date) => setDay(date ? toServerDate(date) : '')}
          />
          {!isBuyer && maxDays != null && (
            <AppText testID="nesieh-limit-hint" variant="caption" tone="muted">
              {nesiehLimitHint(maxDays, limitSource)}
            </AppText>
          )}
          <AppButton
            testID="btn-nesieh-save"
            title={TEXTS.save}
            loading={defer.isPending}
            disabled={!day || isRefused || remain <= 0 || defer.isPending}
            onPress={() =>
              defer.mutate(
                { ...row, dueDate: toServerDateTime(day), dueAmount: amount },
                { onSuccess: () => setDay('') },
              )
            }
          />
        </>
      )}
      <SheetHolder sheet={deleting}>
        {(seen) => (
          <DeletePaymentSheet
            testID="nesieh-delete"
            label={TEXTS.nesieh}
            onDelete={() => takeBack.mutateAsync(seen)}
            onClose={() => setDeleting(null)}
          />
        )}
      </SheetHolder>
    </View>
  );
}

/**
 * A seller who is paid after all needs no nesieh: it is taken back without a touch, once for each state of the plan,
 * but never from a receipt that was confirmed.
 */
function useRemovalOnceSettled(
  applies: boolean,
  orderHeaderId: string,
  dueDate: string | null | undefined,
  remain: number,
  onSettled: () => void,
) {
  // The lock of the sections counts as open until it was read.
  const lock = useOrderReceiptLock(orderHeaderId);
  // A lock that is being read again may be out of date, so it counts as closed until the answer is
  // there.
  const isOpen = !!lock.data && !lock.data.mainConfirmed && !lock.isFetching;
  // The day and the remainder together name one state of the plan. A day D with 0 open gives "D
  // 0"; if the remainder then falls to -50, "D -50" is a new state and may cause another removal.
  const settled = applies && dueDate && remain <= 0 ? `${dueDate} ${remain}` : null;
  // A ref, because remembering the handled state must not cause a render.
  const handled = useRef<string | null>(null);
  // The effect can call the newest callback without listing it; as a dependency, it would run the
  // effect at each render.
  const remove = useEffectEvent(onSettled);
  useEffect(() => {
    // Leaves without noting the state, so the removal is still due when the lock opens and the
    // effect runs again.
    if (settled && !isOpen) return;
    // The lock closes and opens with each new read, which runs the effect again; this comparison
    // keeps that from sending the same removal twice.
    if (settled && handled.current !== settled) remove();
    // Null is noted too, so a plan that is opened and settled again in the same way is handled
    // anew. A failed removal stays noted and is not repeated for the same state.
    handled.current = settled;
  }, [settled, isOpen]);
}
