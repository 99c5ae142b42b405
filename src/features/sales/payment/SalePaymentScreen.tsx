import { useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { AppButton } from '@/design/feedback/AppButton';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { SelectField } from '@/design/pickers/SelectField';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { DEFAULT_REPORT_PAGE_SIZE, type ReportPageSize } from '@/frame/printing/report';
import { paidAmountOf } from '../../orders/payments';
import { useOrderCampaign } from '../campaigns/queries';
import { hasCampaign } from '../campaigns/texts';
import { useInvoiceHeader } from '../invoice/queries';
import { FACE_TO_FACE_ORDER_TYPE } from '../invoice/rules';
import { useSaleKind } from '../kinds';
import { PaymentChannelContext } from './channel';
import { FinalRegistrationSheet } from './FinalRegistrationSheet';
import { useFinalRegistration } from './finalRegistration';
import { CashBoxSection } from './instruments/CashBoxSection';
import { NesiehSection } from './instruments/NesiehSection';
import { NoChequeSection } from './instruments/NoChequeSection';
import { PosSection } from './instruments/PosSection';
import { type CashPayment, InstrumentsCard, PaymentPlanView } from './PaymentPlanView';
import { usePaymentPlan } from './paymentPlan';
import {
  useCustomerCredit,
  useCustomerCreditOffset,
  useDirectInvoiceGate,
  useMaxCreditDays,
  useOrderReceiptLock,
  usePaymentTerms,
} from './queries';
import { RemoveAllPayments } from './RemoveAllPayments';
import { UNLOCKED } from './receiptLock';
import type { MaxCreditDays } from './records';
import { appliedGate, paymentBlockReason, rialText } from './rules';
import { CampaignPaymentNote, CustomerCredit, PaymentCustomer, ReceiptBalanceBar } from './SalePaymentFacts';

const TEXTS = {
  term: 'روش پرداخت',
  title: (noun: string, number: string) => `روش پرداخت فروش ${noun} ${toPersianDigits(number)}`,
  chooseTerm: 'انتخاب روش پرداخت',
  nesieh: 'نسیه',
  cashBox: 'نقدی (صندوق)',
  pos: 'کارتخوان',
  finalize: 'ثبت نهایی',
} as const;

const PULL_ORIGIN = 'Pull';

type RouteParams = { id?: string; shopGradeId?: string; poNo?: string; origin?: string };

/** The seller takes the payment of one sale and registers it. */
export function SalePaymentScreen() {
  const route = useRouteParams<RouteParams>();
  return <SalePayment key={route.id} route={route} />;
}

function SalePayment({ route }: { route: RouteParams }) {
  const router = useRouter();
  const isStillInFront = useIsStillInFront();
  const { service, noun, basePath } = useSaleKind();
  const [isRegistering, setIsRegistering] = useState(false);
  // Outlives the closing of the sheet.
  const [pageSize, setPageSize] = useState<ReportPageSize>(DEFAULT_REPORT_PAGE_SIZE);

  const id = route.id ?? '';
  const headerQuery = useInvoiceHeader(id);
  const header = headerQuery.data;
  const { data: credit } = useCustomerCredit(header?.ownerNetworkId);
  const { data: creditDays } = useMaxCreditDays(header?.ownerNetworkId);
  const { data: offset } = useCustomerCreditOffset(id);
  const { data: lock = UNLOCKED } = useOrderReceiptLock(id);
  const gate = useDirectInvoiceGate(id, header?.orderType === FACE_TO_FACE_ORDER_TYPE);
  const campaign = useOrderCampaign(id, !service).data;
  const { payment, terms, loadTerms } = useOpenedPayment(id, route.shopGradeId || null);
  const { plan, reading, reload } = payment;

  // The state in which the order is paid. It must not follow the order: registering twice would move it on twice.
  const [paidState, setPaidState] = useState<string | null>(null);
  if (!paidState && header?.orderState) setPaidState(header.orderState);

  const registration = useFinalRegistration();

  const orderNumber = route.poNo || String(header?.poNo ?? '');
  const isPullOrder = [route.origin, header?.orderOriginType].includes(PULL_ORIGIN);
  const canDefer = !!plan?.payableNesieh && !isPullOrder;
  const appliedStatus = appliedGate(gate.data);
  const blockReason = paymentBlockReason(
    plan,
    { status: gate.data, fetching: gate.isFetching, failed: gate.isError },
    offset,
  );

  const refresh = () => {
    if (headerQuery.isError) headerQuery.refetch();
    reload();
  };

  function leaveRegistered() {
    setIsRegistering(false);
    if (isStillInFront()) router.dismissTo(basePath);
  }

  return (
    <PaymentChannelContext value={{ channel: 'faceToFace', shopGradeId: route.shopGradeId || null }}>
      <ScreenHeader
        testID="header-sale-payment"
        title={orderNumber ? TEXTS.title(noun, orderNumber) : TEXTS.term}
        onBack={() => router.dismissTo({ pathname: `${basePath}/[id]`, params: { id } })}
      />
      <Screen
        testID="screen-sale-payment"
        insetTop={false}
        onRefresh={refresh}
        refreshing={reading && !!plan}
      >
        {header && <PaymentCustomer header={header} campaign={hasCampaign(campaign) ? campaign : null} />}
        {hasCampaign(campaign) && <CampaignPaymentNote campaign={campaign} />}
        <SelectField
          testID="select-payment-term"
          label={TEXTS.term}
          placeholder={TEXTS.chooseTerm}
          options={terms.data ?? []}
          value={payment.termId}
          onChange={payment.choose}
          loading={terms.isPending}
          failed={terms.isError}
          onRetry={loadTerms}
          disabled={reading || lock.mainConfirmed}
        />
        {credit && <CustomerCredit credit={credit} />}
        <PaymentPlanView
          orderHeaderId={id}
          plan={plan}
          reading={reading}
          lock={lock}
          blockReason={blockReason}
          summary={appliedStatus && <ReceiptBalanceBar status={appliedStatus} />}
          offset={offset}
          cash={(cash) => <CashInstruments {...cash} canDefer={canDefer} creditDays={creditDays} />}
          period={(period) =>
            canDefer && (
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
        <AppButton
          testID="btn-payment-finalize"
          title={TEXTS.finalize}
          loading={registration.isPending}
          // Neither on figures that are being read again, nor before it is known what the order asks for.
          disabled={!!blockReason || reading || headerQuery.isPending}
          onPress={() => setIsRegistering(true)}
        />
        <RemoveAllPayments orderHeaderId={id} disabled={!plan || lock.mainConfirmed} payment={payment} />
      </Screen>
      <SheetHolder sheet={isRegistering}>
        {() => (
          <FinalRegistrationSheet
            orderHeaderId={id}
            paidState={paidState}
            header={header}
            pageSize={pageSize}
            onPageSize={setPageSize}
            registration={registration}
            onRegistered={leaveRegistered}
            onFailed={reload}
            onClose={() => setIsRegistering(false)}
          />
        )}
      </SheetHolder>
    </PaymentChannelContext>
  );
}

/** Reads the plan that the order has, and the terms to choose from. */
function useOpenedPayment(orderHeaderId: string, shopGradeId: string | null) {
  const payment = usePaymentPlan(orderHeaderId, shopGradeId);
  const terms = usePaymentTerms();
  const loadTerms = () => terms.mutate({ orderHeaderId, shopGradeId });
  const open = useEffectEvent(() => {
    payment.reload();
    loadTerms();
  });
  useEffect(() => {
    if (orderHeaderId) open();
  }, [orderHeaderId]);
  return { payment, terms, loadTerms };
}

type CashInstrumentsProps = CashPayment & {
  /** Open amounts may become nesieh. */
  canDefer: boolean;
  creditDays: MaxCreditDays | null | undefined;
};

/** The further ways in which a customer pays the cash share. */
function CashInstruments({ plan, target, deferred, detailsOf, canDefer, creditDays }: CashInstrumentsProps) {
  const { dueDate, remain: shareRemain, cash: cashBox } = plan.cash ?? {};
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
