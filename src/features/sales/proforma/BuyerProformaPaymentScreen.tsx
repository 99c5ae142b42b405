/*
 * Lets a buyer choose how a proforma is paid, register payments for it and confirm it.
 * `useOpenedPayment` reads the plan and the terms, and the resulting `payment` object is shared by
 * the term picker, the plan view and the removal button, so a change by one of them shows in the
 * others. Confirming hands over the plan on display as `seen`; if the write is stopped or fails,
 * the plan is read again and the buyer decides anew. After a success the form stays disabled, and
 * the screen is left only if it is still in front.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useRouteParams } from '@/core/routeParams';
import { shownText } from '@/core/writes/failures';
import { WriteStopped } from '@/core/writes/write';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast } from '@/design/feedback/toast';
import { formatJalaliDate } from '@/design/format/dates';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { SelectField } from '@/design/pickers/SelectField';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { backOr } from '@/frame/navigation/menuRoutes';
import { campaignRestrictsTerms, withCampaignTerms } from '../../orders/campaigns/rules';
import { PaymentChannelContext } from '../payment/channel';
import { NesiehSection } from '../payment/instruments/NesiehSection';
import { OnlineSection } from '../payment/instruments/OnlineSection';
import { type CashPayment, InstrumentsCard, PaymentPlanView } from '../payment/PaymentPlanView';
import { readAfterFailure, usePaymentPlan } from '../payment/paymentPlan';
import {
  buyerOrderCampaignQuery,
  useBuyerOrderCampaign,
  useBuyerProformaOrder,
  useCustomerCreditOffset,
  useOrderReceiptLock,
  usePaymentTerms,
  useRemainCredit,
} from '../payment/queries';
import { RemoveAllPayments } from '../payment/RemoveAllPayments';
import { UNLOCKED } from '../payment/receiptLock';
import { buyerConfirmBlockReason, rialText } from '../payment/rules';
import { PaymentCampaign, PaymentCredit, PaymentSummary } from './PaymentFacts';
import { useConfirmProforma } from './queries';
import { type PaymentRouteParams, paidProformaOf } from './rules';

const TEXTS = {
  title: 'پرداخت پیش فاکتور',
  choose: 'از بین روش‌های پرداخت زیر، می‌توانید روش پرداخت مورد نظر خود را انتخاب نمایید.',
  term: 'روش پرداخت',
  termPlaceholder: 'انتخاب روش پرداخت',
  nesieh: 'نسیه (از محل اعتبار)',
  online: 'پرداخت آنلاین',
  confirm: 'ثبت نهایی',
  confirmed: 'پرداخت پیش فاکتور ثبت شد.',
} as const;

/** About the heights of what will stand there, so that the forms below stay under the finger. */
const ROOM = { summary: 104, campaign: 67, credit: 56 } as const;

export function BuyerProformaPaymentScreen() {
  const route = useRouteParams<PaymentRouteParams>();
  // The key remounts everything for another proforma. Without it the last known row, the note that
  // the buyer has chosen and the finished confirmation would carry over to the next order.
  return <ProformaPayment key={route.id} route={route} />;
}

function ProformaPayment({ route }: { route: PaymentRouteParams }) {
  const isStillInFront = useIsStillInFront();

  // A missing id becomes an empty text, for which `useOpenedPayment` reads nothing.
  const orderHeaderId = route.id ?? '';
  const order = useBuyerProformaOrder(orderHeaderId);
  const row = useLastKnown(order.data);
  // The grade may come with the row, so it can be null at first and change once the order list has
  // answered; the plan and the terms are then read again.
  const { shopGradeId, payeeOwnerNetworkId, sellerName, number, state } = paidProformaOf(route, row);
  const { data: offset } = useCustomerCreditOffset(orderHeaderId);
  const { data: credit, isLoading: isCreditLoading } = useRemainCredit(payeeOwnerNetworkId);
  const { data: campaign, isLoading: isCampaignLoading } = useBuyerOrderCampaign(orderHeaderId);
  // Counts as unlocked for as long as there is no lock data.
  const { data: lock = UNLOCKED } = useOrderReceiptLock(orderHeaderId);
  const { payment, choose, terms, loadTerms } = useOpenedPayment(orderHeaderId, shopGradeId);
  const { plan, reading, reload } = payment;

  const confirm = useConfirmProforma();
  // `isSuccess` belongs here because the order can stay on screen after it is confirmed, for
  // example when the buyer was elsewhere as the answer came. A second confirmation must not start
  // then.
  const isBusy = reading || confirm.isPending || confirm.isSuccess;
  // Worked out on each render, so reading the plan again updates the button and the reason shown
  // in the plan view together.
  const blockReason = buyerConfirmBlockReason(plan, offset);
  // It stays to be read, as the next press may agree to it. What is missing stands in the plan, once that is read again.
  const question =
    confirm.error instanceof WriteStopped && confirm.error.message !== blockReason && confirm.error;

  const leave = () => backOr({ pathname: '/basket', params: { tab: 'tracking' } });

  // Agreement works by pressing twice. If the buyer sees 100 and the server holds 250, the first
  // press stops and `reload` brings the 250 on screen; the next press sends that plan as `seen`
  // and can go through.
  async function pay() {
    try {
      await confirm.mutateAsync({ orderHeaderId, shopGradeId, state, seen: plan });
    } catch (error) {
      // It was told why; the buyer then decides about the plan as it is by now.
      readAfterFailure(error, reload);
      // Without this return a failed confirmation would go on to the success toast and leave the
      // screen.
      return;
    }
    showToast(TEXTS.confirmed);
    // Asked only after the await, since the buyer may have moved on while the request was running.
    if (isStillInFront()) leave();
  }

  return (
    <PaymentChannelContext value={{ channel: 'buyer', shopGradeId, payeeOwnerNetworkId }}>
      <ScreenHeader
        testID="header-buyer-proforma-payment"
        title={`${TEXTS.title} ${number}`.trim()}
        onBack={leave}
      />
      <Screen
        testID="screen-buyer-proforma-payment"
        insetTop={false}
        onRefresh={reload}
        refreshing={reading && !!plan}
      >
        {order.isLoading ? (
          <Skeleton height={ROOM.summary} />
        ) : (
          <PaymentSummary sellerName={sellerName} row={row} />
        )}
        {!!campaign?.salesCampaignId && <PaymentCampaign campaign={campaign} />}
        {isCampaignLoading && !!row?.salesCampaignId && <Skeleton height={ROOM.campaign} />}
        {credit && <PaymentCredit sellerName={sellerName} credit={credit} />}
        {isCreditLoading && <Skeleton height={ROOM.credit} />}
        <AppText>{TEXTS.choose}</AppText>
        <SelectField
          testID="select-buyer-payment-term"
          label={TEXTS.term}
          placeholder={TEXTS.termPlaceholder}
          options={withCampaignTerms(terms.data ?? [], campaign)}
          value={payment.termId}
          onChange={choose}
          loading={terms.isPending}
          failed={terms.isError}
          onRetry={loadTerms}
          disabled={isBusy || lock.mainConfirmed}
        />
        <PaymentPlanView
          orderHeaderId={orderHeaderId}
          plan={plan}
          reading={reading}
          lock={lock}
          blockReason={blockReason}
          offset={offset}
          cash={(cash) => (
            <CashInstruments {...cash} counterpartyOrderHeaderId={row?.counterpartyOrderHeaderId} />
          )}
          onChanged={reload}
        />
        {question && (
          <InlineMessage testID="buyer-payment-changed" tone="warning" text={shownText(question, '')} />
        )}
        <AppButton
          testID="btn-buyer-payment-confirm"
          title={TEXTS.confirm}
          loading={confirm.isPending}
          disabled={!!blockReason || isBusy}
          onPress={pay}
        />
        <RemoveAllPayments
          orderHeaderId={orderHeaderId}
          disabled={isBusy || lock.mainConfirmed}
          payment={payment}
          onRemoved={() => payment.read(null)}
        />
      </Screen>
    </PaymentChannelContext>
  );
}

/** Once it is paid, the order is no proforma any more: what it was must stay, or it could be paid twice. */
function useLastKnown<Row>(row: Row | null | undefined): Row | null {
  // Holds a single row without noting which order it belongs to, so it relies on the caller being
  // remounted for each order.
  const [known, setKnown] = useState<Row | null>(null);
  // Setting state while rendering makes React render again at once, before the children do. The
  // comparison ends this after one round; without it the component would loop.
  if (row && row !== known) setKnown(row);
  // When the order leaves the list, `row` is empty and the earlier one is returned, so the seller,
  // the grade and the state passed to the confirmation stay the same.
  return row ?? known;
}

/**
 * Reads the plan and the terms when the screen opens, and again once the seller's grade for the buyer is known. An
 * order without a term, whose campaign asks for certain ones, gets the first of them.
 */
function useOpenedPayment(orderHeaderId: string, shopGradeId: string | null) {
  const client = useQueryClient();
  const payment = usePaymentPlan(orderHeaderId, shopGradeId, 'buyer');
  const terms = usePaymentTerms('buyer');
  // A failure becomes an empty list, so it can't reject the joint read below. The picker still
  // learns of it through `terms.isError` and offers a retry.
  const loadTerms = () => terms.mutateAsync({ orderHeaderId, shopGradeId }).catch(() => []);
  // A ref, because the callback of a read that began earlier must see a choice made since; a state
  // value would be the one from its own render. The automatic choice doesn't set it.
  const hasChosen = useRef(false);

  // As an effect event it uses the order and grade of the latest render without being a dependency
  // of the effect. The null term reads the plan as it stands and chooses nothing.
  const readAll = useEffectEvent(() =>
    Promise.all([
      payment.read(null),
      loadTerms(),
      client.fetchQuery(buyerOrderCampaignQuery(orderHeaderId)).catch(() => null),
    ]),
  );
  // Taken as an effect event as well: by the time the reads finish, the `choose` of the render
  // that started them may be outdated.
  const chooseTerm = useEffectEvent(payment.choose);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another grade has other terms.
  useEffect(() => {
    if (!orderHeaderId) return;
    // Each run has its own flag. If the grade goes from null to a known one, the first run is
    // marked as outdated, and only the second may still choose a term.
    let isCurrent = true;
    // Goes on only when all three answers are in. Without a plan it can't be told whether the
    // order already has a term, so none is chosen then.
    readAll().then(([plan, options, campaign]) => {
      // The buyer may have chosen while the campaign was being read.
      if (!isCurrent || !plan || plan.paymentTermId || hasChosen.current) return;
      // A campaign allowing only the second of two terms leaves that one as `first`. If it
      // restricts nothing, or none of the loaded terms fits, `first` is undefined and the choice
      // stays with the buyer.
      const [first] = campaignRestrictsTerms(campaign) ? withCampaignTerms(options, campaign) : [];
      if (first) chooseTerm(first.value);
    });
    // The requests themselves run on; only their right to choose a term ends here.
    return () => {
      isCurrent = false;
    };
  }, [orderHeaderId, shopGradeId]);

  const choose = (termId: string | null) => {
    // Set before the plan is asked for, so that opening reads which finish in the meantime already
    // find it and don't overrule the buyer.
    hasChosen.current = true;
    payment.choose(termId);
  };
  return { payment, choose, terms, loadTerms };
}

type CashInstrumentsProps = CashPayment & {
  /**
   * Comes from the order's row, not from the plan, and so is undefined until that row has been
   * read.
   */
  counterpartyOrderHeaderId: string | null | undefined;
};

/** The further ways in which a buyer pays the cash share. */
function CashInstruments({
  plan,
  target,
  deferred,
  detailsOf,
  counterpartyOrderHeaderId,
}: CashInstrumentsProps) {
  // Present once the open amount has been deferred; only then does the card's title carry the
  // amount and the day of repayment.
  const dueDate = plan.cash?.dueDate;
  // Deferring is offered for every plan, paying online only if its commission is above zero: a
  // missing commission counts as 0 and hides that card.
  return (
    <>
      <CollapsibleCard
        keepContent
        testID="buyer-payment-nesieh"
        title={TEXTS.nesieh}
        subtitle={dueDate ? `${rialText(deferred)} · بازپرداخت ${formatJalaliDate(dueDate)}` : undefined}
      >
        <NesiehSection {...target} remain={deferred} savedDueDate={dueDate} maxDays={plan.nesiehMaxDays} />
      </CollapsibleCard>
      {(plan.commission ?? 0) > 0 && (
        <InstrumentsCard testID="buyer-payment-online" title={TEXTS.online} payments={detailsOf('online')}>
          <OnlineSection
            orderHeaderId={target.orderHeaderId}
            orderPaymentId={target.orderPaymentId}
            counterpartyOrderHeaderId={counterpartyOrderHeaderId}
            payments={detailsOf('online')}
            onChanged={target.onChanged}
          />
        </InstrumentsCard>
      )}
    </>
  );
}
