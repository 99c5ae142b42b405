/*
 * Builds the accountant's home screen from one reply. `AccountantDashboard` turns the reply into
 * headline figures through `figuresOf` and hands the same reply, or the lists it needs, to a
 * column of cards below. Each card here makes its own rows: lists pass through `arrayOf`, amounts
 * through the money format, and an empty result becomes the card's `isEmpty`. Nothing is fetched
 * or kept in state, so a new reply simply redraws the whole screen. The cards stand within
 * `AfterFigures` and therefore appear one render pass later than the figures.
 */
import { arrayOf } from '@/core/http/replies';
import { KpiGrid, type KpiItem } from '@/design/figures/KpiGrid';
import { RankedList } from '@/design/figures/RankedList';
import { type MoneyFormat, useMoneyFormat } from '@/design/format/amountDisplay';
import { formatJalaliDate } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import type { Tone } from '@/design/theme';
import { AfterFigures } from './AfterFigures';
import { count, debtorRisk, digits, HIGH_RISK_DAYS } from './figures';
import type { AccountantDashboardReply, DashboardBucket, TopDebtor, UpcomingCheque } from './records';
import { SectionHeader } from './SectionHeader';
import { DatedChart } from './widgets/DatedChart';
import { MixCard } from './widgets/MixCard';
import { ReceivableWidget } from './widgets/ReceivableWidget';
import { StageBars, stagesOf } from './widgets/StageBars';

/**
 * The props shared by the dashboard and by those of its cards that take the whole reply.
 */
type Reply = { data: AccountantDashboardReply };

/**
 * The ids name the two flows within a dated point's values, so they have to match the keys of the
 * reply's `series`. `as const` keeps them as literal types instead of plain strings.
 */
const CASH_FLOWS = [
  { id: 'receipt', name: 'دریافت', tone: 'success' },
  { id: 'payment', name: 'پرداخت', tone: 'danger' },
] as const;

/**
 * Serves as a filter as well as a palette: `stagesOf` leaves out a stage whose key has no tone, as
 * the executive test shows with its archived stage. A new document state therefore needs an entry
 * here before it gets a bar. `satisfies` checks the tones and still keeps the exact keys in the
 * type.
 */
const DOCUMENT_TONES = {
  draft: 'warning',
  confirmed: 'info',
  finalized: 'success',
  returned: 'danger',
} as const satisfies Record<string, Tone>;

/**
 * A plain function, not a component, so it can't call hooks and takes the money format from its
 * caller. Amounts spread the result of `money.kpi`, which brings the value together with its unit;
 * counted figures set `value` and `unit` themselves. Keys have to stay unique within the list.
 */
function figuresOf(data: AccountantDashboardReply, money: MoneyFormat): KpiItem[] {
  // `money.display` gives the amount without a currency, so notes that stand alone add it here.
  // The cash and bank note doesn't use this, because it sits under a figure that already carries
  // the unit.
  const rial = (amount: number | null | undefined) => `${money.display(amount)} ریال`;
  return [
    {
      key: 'cashBank',
      label: 'مانده نقد و بانک',
      icon: 'bank-outline',
      ...money.kpi(data.cashAndBankBalance),
      hero: true,
      live: true,
      hint: 'بر اساس اسناد تأییدشده سال مالی جاری',
      note: `نقد ${money.display(data.cashBalance)} — بانک ${money.display(data.bankBalance)}`,
    },
    {
      key: 'todayReceipt',
      label: 'دریافت امروز',
      icon: 'cash-plus',
      tone: 'success',
      ...money.kpi(data.todayReceiptAmount),
    },
    {
      key: 'todayPayment',
      label: 'پرداخت امروز',
      icon: 'cash-minus',
      tone: 'danger',
      ...money.kpi(data.todayPaymentAmount),
    },
    {
      key: 'receipts',
      label: 'دریافت بازه',
      icon: 'tray-arrow-down',
      ...money.kpi(data.receiptAmount),
      note: `${count(data.receiptCount)} دریافت`,
    },
    {
      key: 'payments',
      label: 'پرداخت بازه',
      icon: 'tray-arrow-up',
      ...money.kpi(data.paymentAmount),
      note: `${count(data.paymentCount)} پرداخت`,
    },
    {
      key: 'debtors',
      label: 'بدهکاران فعال',
      icon: 'account-alert-outline',
      value: count(data.debtorCount),
      unit: 'طرف حساب',
      tone: 'warning',
      live: true,
    },
    {
      key: 'chequesInProgress',
      label: 'چک‌های در جریان',
      icon: 'checkbook',
      value: count(data.chequesInProgressCount),
      unit: 'چک',
      live: true,
      note: rial(data.chequesInProgressAmount),
    },
    {
      key: 'returnedCheques',
      label: 'چک‌های برگشتی',
      icon: 'file-undo-outline',
      value: count(data.returnedChequeCount),
      unit: 'چک',
      tone: 'danger',
      live: true,
      note: rial(data.returnedChequeAmount),
    },
    {
      key: 'dueToday',
      label: 'چک‌های سررسید امروز',
      icon: 'calendar-clock-outline',
      value: count(data.chequesDueTodayCount),
      unit: 'چک',
      tone: 'warning',
      note: rial(data.chequesDueTodayAmount),
    },
    {
      key: 'documents',
      label: 'اسناد ثبت‌شده',
      icon: 'file-document-outline',
      value: count(data.documentCount),
      unit: 'سند',
    },
  ];
}

/** Money at hand and on its way, and what of it asks for attention. */
export function AccountantDashboard({ data }: Reply) {
  // One format object serves all the headline figures, while the cards below call the hook for
  // themselves. On the first pass `AfterFigures` yields `false`, which React draws as nothing, and
  // the cards follow in the deferred pass.
  const money = useMoneyFormat();
  return (
    <>
      <SectionHeader title="خلاصه مالی" />
      <KpiGrid testID="accountant-kpis" items={figuresOf(data, money)} />
      <AfterFigures>
        <CashTrendWidget data={data} />
        <DocumentsWidget data={data} />
        <MethodMixWidget testID="widget-receipt-mix" title="ترکیب دریافت‌ها" methods={data.receiptMethodMix} />
        <MethodMixWidget testID="widget-payment-mix" title="ترکیب پرداخت‌ها" methods={data.paymentMethodMix} />
        <DebtorsWidget data={data} />
        <ReceivableWidget receivable={data.receivable} title="خلاصه وصول و سررسید" />
        <ChequesWidget data={data} />
      </AfterFigures>
    </>
  );
}

/**
 * Emptiness is judged by the two counts and not by the length of `series`, so a series of days
 * that are all zero still shows the empty card. Both counts must be exactly 0: with 0 receipts and
 * 2 payments the chart is drawn, and so it is when a count is absent from the reply.
 */
function CashTrendWidget({ data: { series, receiptCount, paymentCount } }: Reply) {
  const money = useMoneyFormat();
  return (
    <Card
      testID="widget-cash-trend"
      title="روند دریافت و پرداخت"
      subtitle="بدون پیش‌نویس‌ها و جابه‌جایی داخلی نقد و بانک (ریال)"
      isEmpty={receiptCount === 0 && paymentCount === 0}
    >
      <DatedChart points={series} series={CASH_FLOWS} formatValue={money.display} />
    </Card>
  );
}

/**
 * The card is empty when no stage is left after `stagesOf`, even if the reply did list states. The
 * subtitle takes `documentCount` as it comes and doesn't add up the bars, so the two numbers are
 * independent.
 */
function DocumentsWidget({ data: { documentCount, documentStates } }: Reply) {
  const stages = stagesOf(documentStates, DOCUMENT_TONES);
  return (
    <Card
      testID="widget-documents"
      title="وضعیت اسناد"
      subtitle={`${count(documentCount)} سند در بازه`}
      isEmpty={stages.length === 0}
    >
      <StageBars stages={stages} />
    </Card>
  );
}

/**
 * `methods` borrows the type of the receipt mix, yet the payment mix is passed through it too;
 * both fields of the reply need to keep a compatible shape.
 */
type MethodMixWidgetProps = {
  title: string;
  methods: AccountantDashboardReply['receiptMethodMix'];
  testID: string;
};

/**
 * The title and test id travel on to `MixCard` untouched through the rest props, so one component
 * serves both mixes and only the methods are reshaped here.
 */
function MethodMixWidget({ methods, ...card }: MethodMixWidgetProps) {
  const money = useMoneyFormat();
  // A method without an amount stays in the list as a slice of 0, since a slice needs a number.
  // Amounts of 300, null and 100 become 300, 0 and 100.
  const slices = arrayOf<DashboardBucket>(methods).map(({ key, title, amount }) => ({
    key,
    label: title,
    value: amount ?? 0,
  }));
  return <MixCard {...card} slices={slices} formatValue={money.display} unit="ریال" />;
}

/**
 * The subtitle is the legend of the risk badges. Its limit comes from `HIGH_RISK_DAYS` and follows
 * that constant, but the lower bound of one day is fixed text and has to agree with `debtorRisk`.
 */
function DebtorsWidget({ data }: Reply) {
  const money = useMoneyFormat();
  const debtors = arrayOf<TopDebtor>(data.topDebtors);
  return (
    <Card
      testID="widget-debtors"
      title="بدهکاران برتر"
      subtitle={`ریسک: بالای ${count(HIGH_RISK_DAYS)} روز بالا، ۱ تا ${count(HIGH_RISK_DAYS)} روز متوسط`}
      live
      isEmpty={debtors.length === 0}
    >
      <RankedList
        rows={debtors.map((debtor) => {
          // The longest delay alone decides the risk, whatever the amount owed. The wording is
          // built once because it is used twice: inside the badge, and as `trailingText`, since
          // the badge is an element and not a string.
          const { label, tone } = debtorRisk(debtor.maxOverdueDays);
          const risk = `ریسک ${label}`;
          return {
            key: debtor.groupKey,
            title: debtor.name,
            subtitle: [
              `معوق ${money.display(debtor.overdueAmount)}`,
              `${count(debtor.itemCount)} قلم`,
              `بیشترین تأخیر ${digits(debtor.maxOverdueDays)} روز`,
              `قدیمی‌ترین سررسید ${formatJalaliDate(debtor.oldestDueDate)}`,
            ].join(' · '),
            wholeSubtitle: true,
            value: money.display(debtor.totalAmount),
            valueFull: count(debtor.totalAmount),
            valueNote: 'ریال',
            trailing: <Badge label={risk} tone={tone} />,
            trailingText: risk,
          };
        })}
      />
    </Card>
  );
}

/**
 * The badge gets its tone from the wording of the state title, as no state code is read here: a
 * title that contains the word for "returned" is marked as danger, and other titles are info. A
 * cheque without a title gets no badge. The due date arrives as text, so only its digits are
 * converted, unlike the debtors' dates, which go through the date formatter.
 */
function ChequesWidget({ data }: Reply) {
  const money = useMoneyFormat();
  const cheques = arrayOf<UpcomingCheque>(data.upcomingCheques);
  return (
    <Card testID="widget-cheques" title="چک‌های نزدیک" live isEmpty={cheques.length === 0}>
      <RankedList
        rows={cheques.map(({ chequeId, chequeSerial, counterparty, amount, dueDateStr, stateTitle }) => ({
          key: chequeId,
          title: counterparty ?? MISSING,
          subtitle: `سریال ${digits(chequeSerial)} · سررسید ${digits(dueDateStr)}`,
          value: money.display(amount),
          valueFull: count(amount),
          valueNote: 'ریال',
          trailing: stateTitle && (
            <Badge label={stateTitle} tone={stateTitle.includes('برگشت') ? 'danger' : 'info'} />
          ),
          trailingText: stateTitle,
        }))}
      />
    </Card>
  );
}
