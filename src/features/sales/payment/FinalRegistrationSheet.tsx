import { useState } from 'react';
import { shownText } from '@/core/writes/failures';
import type { Edit } from '@/core/writes/kinds';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { TextField } from '@/design/inputs/TextField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import type { ReportPageSize } from '@/frame/printing/report';
import { isValidRecipientMobile } from '../../orders/recipientMobile';
import { SendOptions } from '../invoice/proforma/SendOptions';
import type { PrintMode } from '../invoice/rules';
import type { Description, InvoicePrint, useFinalRegistration } from './finalRegistration';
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

const MODES: readonly PrintMode[] = ['sms', 'printAndSms'];

/** What was changed in the sheet; the rest is as the order has it. */
type Changes = { description?: Edit<Description>; mobile?: string; mode: PrintMode };
const UNCHANGED: Changes = { mode: 'printAndSms' };

type FinalRegistrationSheetProps = {
  sale: Pick<SalePaymentState, 'id' | 'shopGradeId' | 'paidState' | 'header' | 'payment'>;
  pageSize: ReportPageSize;
  onPageSize: (pageSize: ReportPageSize) => void;
  registration: ReturnType<typeof useFinalRegistration>;
  onRegistered: () => void;
  onClose: () => void;
};

/** Asks how the customer gets the final invoice, and registers the sale. */
export function FinalRegistrationSheet({
  sale: { id: orderHeaderId, shopGradeId, paidState, header, payment },
  pageSize,
  onPageSize,
  registration,
  onRegistered,
  onClose,
}: FinalRegistrationSheetProps) {
  // What is read behind the sheet, nobody has agreed to.
  const [seen] = useState(payment.plan);
  const submitting = registration.isPending;
  const [changes, setChanges] = useState(UNCHANGED);
  /** Why it wasn't registered. It stays here to be read, as pressing again may agree to it. */
  const [problem, setProblem] = useState('');

  const change = (part: Partial<Changes>) => setChanges((current) => ({ ...current, ...part }));
  const { mode } = changes;
  const description = changes.description?.typed.factorDescription ?? header?.factorDescription ?? '';
  const mobile = changes.mobile ?? header?.tel ?? '';
  // Handed over in person, or a service: nobody else gives the customer an invoice.
  const canPrint = !!header && !header.warehouseId;
  const hasMobile = isValidRecipientMobile(mobile);

  const confirm = (print: InvoicePrint | null) => {
    setProblem('');
    registration.mutate(
      {
        orderHeaderId,
        shopGradeId,
        currentState: paidState,
        seen,
        description: changes.description,
        print,
      },
      {
        onSuccess: onRegistered,
        onError(error) {
          setProblem(shownText(error, TEXTS.failed));
          // Somebody else may have changed the payments meanwhile.
          readAfterFailure(error, payment.reload);
        },
      },
    );
  };
  const print = (withVat: boolean) => confirm({ withVat, pageSize, mode, mobile });

  return (
    <BottomSheet
      testID="sheet-finalize"
      visible
      title={TEXTS.title}
      busy={submitting}
      onClose={onClose}
      footer={
        canPrint ? (
          <>
            <AppButton
              testID="btn-finalize-novat"
              title={TEXTS.withoutVat}
              loading={submitting}
              disabled={submitting || !hasMobile}
              onPress={() => print(false)}
            />
            <AppButton
              testID="btn-finalize-vat"
              variant="secondary"
              title={TEXTS.withVat}
              disabled={submitting || !hasMobile}
              onPress={() => print(true)}
            />
          </>
        ) : (
          <AppButton
            testID="btn-finalize-confirm"
            title={TEXTS.confirm}
            loading={submitting}
            disabled={submitting}
            onPress={() => confirm(null)}
          />
        )
      }
    >
      {!!problem && <InlineMessage testID="finalize-problem" tone="danger" text={problem} />}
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
          onModeChange={(next) => change({ mode: next })}
          mobile={mobile}
          onMobileChange={(next) => change({ mobile: next })}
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
        value={description}
        editable={!submitting}
        onChangeText={(factorDescription) => {
          const seen = changes.description?.seen ?? { factorDescription: description };
          change({ description: { seen, typed: { factorDescription } } });
        }}
      />
    </BottomSheet>
  );
}
