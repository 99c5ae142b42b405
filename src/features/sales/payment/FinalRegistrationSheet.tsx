/*
 * Asks for the last details of a sale and registers it as final. The header and plan are kept as
 * they were when the sheet opened, and that snapshot goes with each attempt, together with the
 * edited description and the print choices. Every button ends in the same confirm step. Success
 * calls onRegistered; a failure leaves the sheet open with its message and hands the error to
 * readAfterFailure, which may need the payments read again.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { shownText } from '@/core/writes/failures';
import { useEdit } from '@/core/writes/useEdit';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { TextField } from '@/design/inputs/TextField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useTheme } from '@/design/theme';
import type { ReportPageSize } from '@/frame/printing/report';
import { isValidRecipientMobile } from '../../orders/recipientMobile';
import { useRecipient } from '../invoice/proforma/recipient';
import { SendOptions } from '../invoice/proforma/SendOptions';
import type { PrintMode } from '../invoice/rules';
import type { InvoicePrint, useFinalRegistration } from './finalRegistration';
import { readAfterFailure } from './paymentPlan';
import type { SalePaymentState } from './useSalePayment';

const TEXTS = {
  title: 'ثبت نهایی فاکتور',
  description: 'توضیحات فاکتور',
  wrongMobile: 'شماره همراه معتبر وارد کنید.',
  withoutVat: 'بدون مالیات',
  withVat: 'با مالیات',
  confirm: 'تایید',
  failed: 'ثبت نهایی انجام نشد؛ دوباره تلاش کنید.',
} as const;

/**
 * Either mode needs a valid mobile number, which is why the print buttons check it without looking
 * at the mode.
 */
const MODES: readonly PrintMode[] = ['sms', 'printAndSms'];

type FinalRegistrationSheetProps = {
  sale: Pick<SalePaymentState, 'id' | 'paidState' | 'header' | 'payment'>;
  /**
   * The page size belongs to the parent and is changed through onPageSize, whereas the mode,
   * mobile and description are lost when the sheet unmounts.
   */
  pageSize: ReportPageSize;
  onPageSize: (pageSize: ReportPageSize) => void;
  /**
   * The mutation is created by the parent, and this sheet only starts it and follows its pending
   * state.
   */
  registration: ReturnType<typeof useFinalRegistration>;
  onRegistered: () => void;
  onClose: () => void;
};

/** Asks how the customer gets the final invoice, and registers the sale. */
export function FinalRegistrationSheet({
  sale: { id: orderHeaderId, paidState, header, payment },
  pageSize,
  onPageSize,
  registration,
  onRegistered,
  onClose,
}: FinalRegistrationSheetProps) {
  const { space } = useTheme();
  // What is read behind the sheet, nobody has agreed to.
  const [seen] = useState({ header, plan: payment.plan });
  // A missing description becomes '', the same as an untouched field, so it doesn't look like an
  // edit. It is taken from the snapshot, so a later read can't move the base that the edit is
  // compared with.
  const stored = seen.header?.factorDescription ?? '';
  const [factorDescription, setDescription] = useState(stored);
  // The stored value comes first and the typed one second; swapping them would turn the edit
  // round.
  const description = useEdit({ factorDescription: stored }, { factorDescription });
  const [mode, setMode] = useState<PrintMode>('printAndSms');
  const { recipient, mobile, setMobile } = useRecipient(header?.tel ?? '');
  // While this is true the sheet is busy, and its buttons and fields are disabled, so the same
  // sale isn't sent twice.
  const submitting = registration.isPending;
  /** Why it wasn't registered. It stays here to be read, as pressing again may agree to it. */
  const [problem, setProblem] = useState('');

  // Handed over in person, or a service: nobody else gives the customer an invoice.
  const canPrint = !!header && !header.warehouseId;
  // Counts only where an invoice can be printed. The plain confirm button ignores it, as a sale
  // without that choice sends no recipient.
  const hasMobile = isValidRecipientMobile(mobile);

  // Null registers the sale without a print request. The old message is cleared first, so that it
  // doesn't stand beside a running attempt.
  const confirm = (print: InvoicePrint | null) => {
    setProblem('');
    registration.mutate(
      { orderHeaderId, currentState: paidState, seen, description, print },
      {
        onSuccess: onRegistered,
        onError(error) {
          // The fixed text is passed along as the fallback for an error that has no text to show.
          setProblem(shownText(error, TEXTS.failed));
          // Somebody else may have changed the payments meanwhile.
          readAfterFailure(error, payment.reload);
        },
      },
    );
  };
  // One element serves both footers, of which a single one is rendered. Without a problem it is
  // false, which React renders as nothing.
  const whyNot = !!problem && <InlineMessage testID="finalize-problem" tone="danger" text={problem} />;
  // The pressed button decides on VAT; the rest is taken from the choices at that moment. So
  // print(true) with an untouched mode sends withVat true and 'printAndSms'.
  const print = (withVat: boolean) => confirm({ withVat, pageSize, mode, recipient });

  return (
    <BottomSheet
      testID="sheet-finalize"
      visible
      title={TEXTS.title}
      busy={submitting}
      onClose={onClose}
      footer={
        canPrint ? (
          <SheetActions
            equal
            primary={{
              testID: 'btn-finalize-novat',
              title: TEXTS.withoutVat,
              loading: submitting,
              disabled: submitting || !hasMobile,
              onPress: () => print(false),
            }}
            secondary={{
              testID: 'btn-finalize-vat',
              title: TEXTS.withVat,
              disabled: submitting || !hasMobile,
              onPress: () => print(true),
            }}
          >
            {whyNot}
          </SheetActions>
        ) : (
          <View style={{ gap: space[3] }}>
            {whyNot}
            <AppButton
              testID="btn-finalize-confirm"
              title={TEXTS.confirm}
              loading={submitting}
              disabled={submitting}
              onPress={() => confirm(null)}
            />
          </View>
        )
      }
    >
      {!!header?.invoiceNoStr && (
        <AppText variant="caption" tone="muted">
          {header.invoiceNoStr}
        </AppText>
      )}
      {canPrint && (
        <SendOptions
          testID="finalize-send"
          modes={MODES}
          mode={mode}
          onModeChange={setMode}
          mobile={mobile}
          onMobileChange={setMobile}
          mobileError={hasMobile ? undefined : TEXTS.wrongMobile}
          pageSize={pageSize}
          onPageSizeChange={onPageSize}
          disabled={submitting}
        />
      )}
      <TextField
        testID="input-finalize-description"
        label={TEXTS.description}
        multiline
        numberOfLines={4}
        value={factorDescription}
        editable={!submitting}
        onChangeText={setDescription}
      />
    </BottomSheet>
  );
}
