/*
 * Shows how an order is to be paid: a cash share and a credit share, one at a time, each with its
 * open amount and the forms that register payments. The plan comes in from above, the remains are
 * worked out from it on render, and each form reports back through onChanged. The receipt lock
 * travels by context instead of props, so the sections have to be rendered inside its provider.
 * The payment channel picks labels and test identifiers, and also how an open or overpaid amount
 * is judged.
 */
import { type PropsWithChildren, type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { formatJalaliDate } from '@/design/format/dates';
import { formatMoney, MISSING } from '@/design/format/money';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { KeptContent } from '@/design/layout/KeptContent';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { FactRow } from '@/design/text/FactRow';
import { type Theme, toneColors, useTheme } from '@/design/theme';
import type { OrderPayment, PaymentDetail, PaymentPlan, PaymentShare } from '../../orders/payments';
import { usePaymentChannel } from './channel';
import { ChequeSection } from './instruments/ChequeSection';
import type { OnPlanChanged, SectionProps } from './instruments/sectionWrites';
import { VoucherSection } from './instruments/VoucherSection';
import { RemainLine } from './RemainLine';
import { type ReceiptLock, ReceiptLockContext, receiptLockNotice } from './receiptLock';
import type { CustomerCreditOffset } from './records';
import {
  cashRemainOf,
  creditRemainOf,
  deferredOf,
  effectiveRemain,
  groupPaymentDetails,
  type PaymentChannel,
  paidElsewhere,
  rialText,
  sectionTotal,
} from './rules';

const TEXTS = {
  noPlan: 'روش پرداخت را انتخاب کنید تا سهم‌های نقدی و اعتباری ساخته شوند.',
  shares: 'سهم‌های پرداخت',
  cash: 'نقدی',
  credit: 'اعتباری',
  open: 'مانده',
  overpaid: 'بیش از مبلغ',
  settled: 'تسویه',
  payment: 'پرداخت',
  elsewhere: { faceToFace: 'پرداخت آنلاین مشتری', buyer: 'دریافتی فروشنده (نقدی و کارتخوان)' },
  voucher: 'حواله',
  cheque: 'چک',
  fromCredit: 'کسر از مانده بستانکاری: ',
  payable: 'مبلغ قابل پرداخت نهایی: ',
  // Without a due date the middle clause drops out and the sentence still reads whole.
  deferred: (dueDate: string | null | undefined) =>
    `این مبلغ هنگام تایید ${dueDate ? `با سررسید ${formatJalaliDate(dueDate)} ` : ''}به نسیه منتقل می‌شود.`,
  // The position counts from 1, so callers add one to an array index.
  month: (position: number, amount: string) => `ماه ${toPersianDigits(position)} — ${amount}`,
  periodRemain: 'باقی‌مانده: ',
  due: { faceToFace: 'سررسید: ', buyer: 'سررسید چک: ' },
  count: (count: number, total: number) => `${toPersianDigits(count)} مورد · ${rialText(total)}`,
} as const;

/** How the test identifiers of the two screens begin. */
const PREFIX = { faceToFace: 'payment', buyer: 'buyer-payment' } as const;

type ShareKind = 'cash' | 'credit';

/**
 * Handed to the caller's `cash` function, so that its content registers against the same row as
 * the voucher and cheque forms.
 */
export type CashPayment = {
  plan: PaymentPlan;
  /** Where its sections register their payments. */
  target: Omit<SectionProps, 'payments'>;
  /** What was deferred of the share, or would be. */
  deferred: number;
  /**
   * Gives an empty list for a type without payments, so the result can be used unchecked.
   */
  detailsOf: (paymentType: string) => PaymentDetail[];
};

/**
 * Extends the props of the shares, which are passed on as a rest object; a prop added here and not
 * taken out by PaymentPlanView would end up in Shares too.
 */
type PaymentPlanViewProps = SharesProps & {
  plan: PaymentPlan | null;
  /** A request for the plan is running. */
  reading: boolean;
  /**
   * Used twice: for the notice at the top and, through the context, by the sections below.
   */
  lock: ReceiptLock;
  /** What stands in the way of the confirmation. */
  blockReason: string | null;
  /** Stands above the shares. */
  summary?: ReactNode;
};

/** The payment plan of an order, or how to come to one. */
export function PaymentPlanView({
  plan,
  reading,
  lock,
  blockReason,
  summary,
  ...shares
}: PaymentPlanViewProps) {
  const { channel } = usePaymentChannel();
  const notice = receiptLockNotice(lock);
  // A plan with neither share counts as not chosen yet and gets the hint, even during a read.
  // Skeletons are for a first read with no plan at all, so reading again keeps existing shares and
  // their forms on screen.
  const hasShares = !!plan?.cash || !!plan?.credit;
  return (
    <>
      {notice && <InlineMessage testID={`${PREFIX[channel]}-receipt-lock`} text={notice} />}
      {hasShares ? (
        <ReceiptLockContext value={lock}>
          {summary}
          <Shares {...shares} plan={plan} />
        </ReceiptLockContext>
      ) : reading && !plan ? (
        <>
          <Skeleton height={80} />
          <Skeleton height={160} />
        </>
      ) : (
        <InlineMessage text={TEXTS.noPlan} />
      )}
      {blockReason && hasShares && <InlineMessage tone="warning" text={blockReason} />}
    </>
  );
}

type SharesProps = {
  orderHeaderId: string;
  offset: CustomerCreditOffset | null | undefined;
  /** What pays the cash share, besides transfers and cheques. */
  cash: (payment: CashPayment) => ReactNode;
  /** What settles one period of the credit share, besides cheques. */
  period?: (payment: OrderPayment) => ReactNode;
  /**
   * Goes down unchanged to every built-in form of both shares.
   */
  onChanged: OnPlanChanged;
};

/** The shares of a plan, one at a time, with what is still open of them. */
function Shares({ plan, period, ...shares }: SharesProps & { plan: PaymentPlan }) {
  const { space } = useTheme();
  const { channel } = usePaymentChannel();
  // This is only a wish: the plan may not have the chosen share, which `shown` settles below.
  const [chosen, setChosen] = useState<ShareKind>('cash');
  // Above zero is still open, zero is settled and below zero is overpaid. The segment labels and
  // the headings use these same numbers, so they can't disagree.
  const remains = {
    cash: cashRemainOf(plan.cash, shares.offset),
    // A period without a cheque is the seller's to settle: to the buyer it stays open.
    credit: channel === 'buyer' ? (plan.credit?.remain ?? 0) : creditRemainOf(plan.credit),
  };
  // Keeps the choice if the plan has that share, and otherwise takes the one that exists. With
  // 'cash' chosen and only a credit share, plan.cash is empty and the result is 'credit'. Working
  // it out on each render lets a newly read plan lose a share without a state update.
  const shown: ShareKind = (plan[chosen] ? chosen : null) ?? (plan.cash ? 'cash' : 'credit');
  // The cash forms register against the first row of the share; its id is both their payment id
  // and the key that separates one row's forms from the next.
  const cashRow = plan.cash?.list?.[0];
  const gap = { gap: space[3] };
  return (
    <>
      {plan.cash && plan.credit && (
        <SegmentedControl
          testID={`seg-${PREFIX[channel]}-share`}
          accessibilityLabel={TEXTS.shares}
          options={(['cash', 'credit'] as const).map((value) => ({
            value,
            label: `${TEXTS[value]} (${stateOf(remains[value])})`,
          }))}
          value={shown}
          onChange={setChosen}
        />
      )}
      {cashRow && (
        // A new row comes with forms of its own.
        <KeptContent key={cashRow.orderPaymentId} shown={shown === 'cash'} style={gap}>
          <CashShare {...shares} plan={plan} row={cashRow} remain={remains.cash} />
        </KeptContent>
      )}
      {plan.credit && (
        <KeptContent shown={shown === 'credit'} style={gap}>
          <ShareHeading kind="credit" amount={plan.credit.amount} remain={remains.credit} />
          <CreditPeriods {...shares} credit={plan.credit} period={period} />
        </KeptContent>
      )}
    </>
  );
}

/**
 * The remain comes from Shares, already reduced to one number, and the row is known to exist.
 */
type CashShareProps = Omit<SharesProps, 'period'> & { plan: PaymentPlan; row: OrderPayment; remain: number };

function CashShare({ plan, row, remain, orderHeaderId, offset, cash, onChanged }: CashShareProps) {
  const { channel } = usePaymentChannel();
  const prefix = PREFIX[channel];
  // Stays hidden unless it is above zero. Which payments count depends on the channel, as does the
  // label beside it.
  const elsewhere = paidElsewhere(plan.cash, channel);
  // Shared by the caller's content, the vouchers and the cheques, so that all of them register
  // under one row and start from the same remain.
  const target = { orderHeaderId, orderPaymentId: row.orderPaymentId, remain, onChanged };
  // Grouped once per render; each kind then looks up its own payments, and a kind missing from the
  // map becomes an empty list.
  const details = groupPaymentDetails(row.paymentDetailList);
  const detailsOf = (type: string) => details.get(type) ?? [];
  return (
    <>
      <ShareHeading kind="cash" amount={plan.cash?.amount} remain={remain} />
      {elsewhere > 0 && (
        <FactRow
          testID={`${prefix}-elsewhere`}
          label={TEXTS.elsewhere[channel]}
          value={rialText(elsewhere)}
        />
      )}
      {offset && <OffsetNote offset={offset} testID={`${prefix}-offset`} />}
      {cash({ plan, target, deferred: deferredOf(plan.cash, offset), detailsOf })}
      <InstrumentsCard
        testID={`${prefix}-voucher`}
        title={TEXTS.voucher}
        payments={detailsOf('voucher')}
        defaultExpanded={channel === 'buyer'}
      >
        <VoucherSection {...target} payments={detailsOf('voucher')} />
      </InstrumentsCard>
      <InstrumentsCard testID={`${prefix}-cheque`} title={TEXTS.cheque} payments={detailsOf('cheque')}>
        <ChequeSection {...target} payments={detailsOf('cheque')} withDate />
      </InstrumentsCard>
    </>
  );
}

type CreditPeriodsProps = Pick<SharesProps, 'orderHeaderId' | 'period' | 'onChanged'> & {
  credit: PaymentShare;
};

/** The credit share falls due in periods, each with cheques of its own. */
function CreditPeriods({ credit, orderHeaderId, period, onChanged }: CreditPeriodsProps) {
  const { space } = useTheme();
  const { channel } = usePaymentChannel();
  // Sorted as a copy, since sort works in place and the list belongs to the plan. A period without
  // a number counts as 0 and comes first: 2, null, 1 becomes null, 1, 2.
  const periods = [...(credit.list ?? [])].sort((a, b) => (a.period ?? 0) - (b.period ?? 0));
  // Titles count positions rather than period numbers, so periods 3 and 5 are headed as months 1
  // and 2. The subtitle shows effectiveRemain, while the cheque form gets the plain remain, or 0
  // when there is none. Just the first card starts open.
  return periods.map((payment, index) => (
    <CollapsibleCard
      key={payment.orderPaymentId}
      testID={`${PREFIX[channel]}-credit-month-${index}`}
      title={TEXTS.month(index + 1, rialText(payment.amount))}
      subtitle={`${TEXTS.periodRemain}${formatMoney(effectiveRemain(payment))} · ${TEXTS.due[channel]}${
        payment.paymentDate ? toPersianDigits(payment.paymentDate) : MISSING
      }`}
      defaultExpanded={index === 0}
      keepContent
    >
      <View style={{ gap: space[3] }}>
        <ChequeSection
          orderHeaderId={orderHeaderId}
          orderPaymentId={payment.orderPaymentId}
          remain={payment.remain ?? 0}
          payments={payment.paymentDetailList ?? []}
          withDate={false}
          onChanged={onChanged}
        />
        {period?.(payment)}
      </View>
    </CollapsibleCard>
  ));
}

/**
 * 500 gives the open label with the amount, 0 gives settled, and -200 gives overpaid without
 * saying by how much.
 */
function stateOf(remain: number): string {
  if (remain > 0) return `${TEXTS.open} ${formatMoney(remain)}`;
  return remain < 0 ? TEXTS.overpaid : TEXTS.settled;
}

/** The seller has to know of an amount paid too much. */
function remainColor(theme: Theme, channel: PaymentChannel, remain: number): string {
  // An open amount has the warning colour in both channels, so the channel matters only from zero
  // down.
  if (remain > 0) return toneColors(theme, 'warning').fg;
  // A remain of -200 is 'danger' for 'faceToFace' but 'success' for 'buyer'; 0 is 'success' for
  // both.
  return toneColors(theme, remain < 0 && channel === 'faceToFace' ? 'danger' : 'success').fg;
}

/**
 * The amount may be missing or come as text, whereas the remain has to be a number, because its
 * sign picks the colour.
 */
type ShareHeadingProps = { kind: ShareKind; amount: number | string | null | undefined; remain: number };

function ShareHeading({ kind, amount, remain }: ShareHeadingProps) {
  const theme = useTheme();
  const { channel } = usePaymentChannel();
  return (
    <View style={{ gap: theme.space[1] }}>
      <AppText variant="heading5">{`${TEXTS.payment} ${TEXTS[kind]}: ${rialText(amount)}`}</AppText>
      <RemainLine
        testID={`btn-copy-remain-${kind}`}
        remain={remain}
        color={remainColor(theme, channel, remain)}
      />
    </View>
  );
}

/** What the customer has in credit pays a part of the order. */
function OffsetNote({ offset, testID }: { offset: CustomerCreditOffset; testID: string }) {
  const theme = useTheme();
  // Only the background is tinted; the texts keep their own colours.
  const { bg } = toneColors(theme, 'info');
  return (
    <View
      testID={testID}
      style={{
        gap: theme.space[1],
        padding: theme.space[3],
        borderRadius: theme.radius.md,
        backgroundColor: bg,
      }}
    >
      <AppText variant="caption">{`${TEXTS.fromCredit}${rialText(offset.appliedCredit)}`}</AppText>
      <AppText variant="label">{`${TEXTS.payable}${rialText(offset.netPayable)}`}</AppText>
      <AppText variant="caption" tone="muted">
        {TEXTS.deferred(offset.nesiyehDueDate)}
      </AppText>
    </View>
  );
}

/**
 * Everything but the payments and children is spread onto the card, so these names have to match
 * the props of CollapsibleCard.
 */
type InstrumentsCardProps = PropsWithChildren<{
  title: string;
  payments: readonly PaymentDetail[];
  defaultExpanded?: boolean;
  testID: string;
}>;

/** One kind of payment: how many there are, and the form of another. */
export function InstrumentsCard({ payments, children, ...card }: InstrumentsCardProps) {
  // Null means there is no total to show and leaves the subtitle out. The check is against null,
  // so a total of 0 would still be shown with its count.
  const total = sectionTotal(payments);
  return (
    <CollapsibleCard
      {...card}
      keepContent
      subtitle={total === null ? undefined : TEXTS.count(payments.length, total)}
    >
      {children}
    </CollapsibleCard>
  );
}
