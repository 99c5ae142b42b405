/*
 * Lays out the payment of one sale: customer, campaign, payment term, credit, the plan with its
 * instruments, and the buttons to register the sale or remove its payments. A single hook,
 * `useSalePayment`, holds the state, and the parts below get their figures, locks and reload
 * function from it. Writes report back through `onChanged`, which reads the plan again, so the
 * parts do not update each other directly. The channel context has to wrap them because the
 * payment parts are shared with the buyer's side.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { AppButton } from '@/design/feedback/AppButton';
import { Skeleton } from '@/design/feedback/Skeleton';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { SelectField } from '@/design/pickers/SelectField';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { DEFAULT_REPORT_PAGE_SIZE, type ReportPageSize } from '@/frame/printing/report';
import { paidAmountOf } from '../../orders/payments';
import { useSaleKind } from '../kinds';
import { PaymentChannelContext } from './channel';
import { FinalRegistrationSheet } from './FinalRegistrationSheet';
import { useFinalRegistration } from './finalRegistration';
import { CashBoxSection } from './instruments/CashBoxSection';
import { NesiehSection } from './instruments/NesiehSection';
import { NoChequeSection } from './instruments/NoChequeSection';
import { PosSection } from './instruments/PosSection';
import { type CashPayment, InstrumentsCard, PaymentPlanView } from './PaymentPlanView';
import { RemoveAllPayments } from './RemoveAllPayments';
import type { MaxCreditDays } from './records';
import { rialText } from './rules';
import { CampaignPaymentNote, CustomerCredit, PaymentCustomer, ReceiptBalanceBar } from './SalePaymentFacts';
import { type PaymentRoute, type SalePaymentState, useSalePayment } from './useSalePayment';

const TEXTS = {
  term: 'روش پرداخت',
  // The noun comes from the kind of sale and the digits become Persian, so number 5201 appears as
  // ۵۲۰۱. Until the order number is known, the header shows the plain term instead.
  title: (noun: string, number: string) => `روش پرداخت فروش ${noun} ${toPersianDigits(number)}`,
  chooseTerm: 'انتخاب روش پرداخت',
  nesieh: 'نسیه',
  cashBox: 'نقدی (صندوق)',
  pos: 'کارتخوان',
  finalize: 'ثبت نهایی',
} as const;

/** About the heights of what will stand there, so that the forms below stay under the finger. */
const ROOM = { customer: 115, credit: 56 } as const;

/** The seller takes the payment of one sale and registers it. */
export function SalePaymentScreen() {
  const route = useRouteParams<PaymentRoute>();
  // The key gives each order its own instance. When the route changes to another id, the sheets,
  // typed amounts and chosen page size of the former order are dropped instead of being applied to
  // the new one.
  return <SalePayment key={route.id} route={route} />;
}

function SalePayment({ route }: { route: PaymentRoute }) {
  const router = useRouter();
  const { noun, basePath } = useSaleKind();
  const sale = useSalePayment(route);
  const { id, shopGradeId, orderNumber, header, campaign, credit, payment, terms, lock } = sale;
  // `plan` can be empty while `reading` is true. The pull-to-refresh spinner therefore needs both:
  // it turns when an existing plan is read again, not during the first load. The term cannot be
  // changed during a reading, nor once the main receipt is confirmed.
  const { plan, reading, reload } = payment;
  return (
    <PaymentChannelContext value={{ channel: 'faceToFace', shopGradeId }}>
      <ScreenHeader
        testID="header-sale-payment"
        title={orderNumber ? TEXTS.title(noun, orderNumber) : TEXTS.term}
        onBack={() => router.dismissTo({ pathname: `${basePath}/[id]`, params: { id } })}
      />
      <Screen
        testID="screen-sale-payment"
        insetTop={false}
        onRefresh={sale.refresh}
        refreshing={reading && !!plan}
      >
        {header && <PaymentCustomer header={header} campaign={campaign} />}
        {sale.isHeaderPending && <Skeleton height={ROOM.customer} />}
        {campaign && <CampaignPaymentNote campaign={campaign} />}
        <SelectField
          testID="select-payment-term"
          label={TEXTS.term}
          placeholder={TEXTS.chooseTerm}
          options={terms.data ?? []}
          value={payment.termId}
          onChange={payment.choose}
          loading={terms.isPending}
          failed={terms.isError}
          onRetry={sale.loadTerms}
          disabled={reading || lock.mainConfirmed}
        />
        {credit && <CustomerCredit credit={credit} />}
        {sale.isCreditLoading && <Skeleton height={ROOM.credit} />}
        <PaymentPlanView
          orderHeaderId={id}
          plan={plan}
          reading={reading}
          lock={lock}
          blockReason={sale.blockReason}
          summary={sale.gate && <ReceiptBalanceBar status={sale.gate} />}
          offset={sale.offset}
          cash={(cash) => <CashInstruments {...cash} canDefer={sale.canDefer} creditDays={sale.creditDays} />}
          period={(period) =>
            sale.canDefer && (
              <NoChequeSection
                orderHeaderId={id}
                orderPaymentId={period.orderPaymentId}
                remain={period.remain ?? 0}
                dueDateMiladi={period.paymentDateMiladi}
                savedDueDate={period.dueDate}
                onChanged={reload}
              />
            )
          }
          onChanged={reload}
        />
        <Registration sale={sale} />
        <RemoveAllPayments orderHeaderId={id} disabled={lock.mainConfirmed} payment={payment} />
      </Screen>
    </PaymentChannelContext>
  );
}

/** Closes the sale, and leaves it once that is done. */
function Registration({ sale }: { sale: SalePaymentState }) {
  const router = useRouter();
  const isStillInFront = useIsStillInFront();
  const { basePath } = useSaleKind();
  // Says only whether the sheet is open. The sheet's contents are built by a function, while what
  // must survive its closing is held in this component.
  const [isAsking, setIsAsking] = useState(false);
  // Outlives the closing of the sheet.
  const [pageSize, setPageSize] = useState<ReportPageSize>(DEFAULT_REPORT_PAGE_SIZE);
  // Held here and not in the sheet, so the button can go on showing that a registration is running
  // after the sheet has been closed.
  const registration = useFinalRegistration();
  const { payment } = sale;

  function leave() {
    setIsAsking(false);
    // The registration takes a while and the user may have moved to another screen meanwhile. The
    // sheet is closed in either case, but navigating from behind would tear them away from where
    // they are now.
    if (isStillInFront()) router.dismissTo(basePath);
  }

  return (
    <>
      <AppButton
        testID="btn-payment-finalize"
        title={TEXTS.finalize}
        loading={registration.isPending}
        // Neither on figures that are being read again, nor before it is known what the order asks for.
        disabled={!!sale.blockReason || payment.reading || sale.isHeaderPending}
        onPress={() => setIsAsking(true)}
      />
      <SheetHolder sheet={isAsking}>
        {() => (
          <FinalRegistrationSheet
            sale={sale}
            pageSize={pageSize}
            onPageSize={setPageSize}
            registration={registration}
            onRegistered={leave}
            onClose={() => setIsAsking(false)}
          />
        )}
      </SheetHolder>
    </>
  );
}

/**
 * What the plan view hands over for the cash share, joined with two facts of the sale that the
 * view does not pass on itself.
 */
type CashInstrumentsProps = CashPayment & {
  /** Open amounts may become nesieh. */
  canDefer: boolean;
  /**
   * When this is null or undefined, the limit falls back to the `nesiehMaxDays` of the plan and no
   * source is named for it.
   */
  creditDays: MaxCreditDays | null | undefined;
};

/** The further ways in which a customer pays the cash share. */
function CashInstruments({ plan, target, deferred, detailsOf, canDefer, creditDays }: CashInstrumentsProps) {
  // A plan need not have a cash share, hence the empty object. Three open amounts meet here and
  // must not be mixed up: `shareRemain` is shown as the subtitle of the deferral, `deferred` goes
  // into its form, and `target.remain` goes to the cash box.
  const { dueDate, remain: shareRemain, cash: cashBox } = plan.cash ?? {};
  // An amount of 0 counts as nothing saved: the card gets no subtitle and the section receives
  // null instead of 0. With 200 stored, the subtitle shows it and the section starts from it.
  const cashBoxAmount = paidAmountOf(cashBox?.amount);
  return (
    <>
      {canDefer && (
        <CollapsibleCard
          testID="payment-nesieh"
          title={TEXTS.nesieh}
          subtitle={dueDate ? rialText(shareRemain) : undefined}
          defaultExpanded
          keepContent
        >
          <NesiehSection
            {...target}
            remain={deferred}
            savedDueDate={dueDate}
            maxDays={creditDays?.maxCreditDays ?? plan.nesiehMaxDays}
            limitSource={creditDays?.sourceTitle}
          />
        </CollapsibleCard>
      )}
      <CollapsibleCard
        testID="payment-cash-box"
        title={TEXTS.cashBox}
        subtitle={cashBoxAmount ? rialText(cashBoxAmount) : undefined}
        defaultExpanded
        keepContent
      >
        <CashBoxSection
          orderHeaderId={target.orderHeaderId}
          remain={target.remain}
          savedAmount={cashBoxAmount || null}
          savedCashBoxId={cashBox?.receiptCashDetailId ?? null}
          onChanged={target.onChanged}
        />
      </CollapsibleCard>
      <InstrumentsCard testID="payment-pos" title={TEXTS.pos} payments={detailsOf('pos')} defaultExpanded>
        <PosSection {...target} payments={detailsOf('pos')} />
      </InstrumentsCard>
    </>
  );
}
