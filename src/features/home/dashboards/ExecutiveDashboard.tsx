/*
 * Draws the executive's home screen from two replies of the same shape: `data` for the chosen
 * period and `today` for the current day alone. The period's reply feeds the headline figures and
 * nearly all the cards, while today's sale goes to the marquee and to the card of today. Orders in
 * progress come from the period's pipeline in both places where they are shown. The components
 * hold no state of their own, and each tolerates missing parts of a reply, since its nested fields
 * are optional.
 */
import { arrayOf } from '@/core/http/replies';
import { AppText } from '@/design/AppText';
import { BarList } from '@/design/figures/BarList';
import { KpiGrid, type KpiItem } from '@/design/figures/KpiGrid';
import { StatTiles } from '@/design/figures/StatTiles';
import { type MoneyFormat, useMoneyFormat } from '@/design/format/amountDisplay';
import { formatJalaliDate } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';
import { Card } from '@/design/layout/Card';
import { Marquee } from '@/design/text/Marquee';
import type { Tone } from '@/design/theme';
import { useToday } from '../today';
import { AfterFigures } from './AfterFigures';
import { commissionTotal, count, kpiChange, percent, shareOf } from './figures';
import { OrderPipelineWidget, ordersInProgress } from './OrderPipelineWidget';
import { ProvinceWidget } from './ProvinceWidget';
import { QueuesWidget } from './QueuesWidget';
import type { DatedValues, ExecutiveDashboardReply, SalesKpi } from './records';
import { SectionHeader } from './SectionHeader';
import { CommissionWidget } from './widgets/CommissionWidget';
import { DatedChart } from './widgets/DatedChart';
import { SaleTypeMixWidget } from './widgets/SaleTypeMixWidget';
import { TopCustomersWidget } from './widgets/TopCustomersWidget';

type Reply = { data: ExecutiveDashboardReply };
type ExecutiveDashboardProps = Reply & {
  /** The same figures of today alone. */
  today: ExecutiveDashboardReply | null | undefined;
};

/**
 * Three figures carry this same text as their `group`; sharing the constant keeps them in one
 * group when the wording changes.
 */
const MONEY_GROUP = 'شاخص‌های مالی';
/**
 * The ids match the keys in the values of a `saleVsPurchase` point; `sale` is also the key that
 * the trend of the headline figure reads.
 */
const FLOWS = [
  { id: 'sale', name: 'فروش' },
  { id: 'purchase', name: 'خرید' },
] as const;

/**
 * Turns the period's reply into the headline figures, with the money format passed in because
 * hooks can't be called here. A change is given to `kpiChange` along with the whole `kpi`, not as
 * a bare percentage. The margin is itself a percentage, so its change is marked as points: a rise
 * from 20% to 25% is 5 points, though it is a growth of 25 per cent. A day without a sale counts
 * as 0 in the trend, so 5, missing, 7 becomes 5, 0, 7 and keeps one value for each day.
 */
function figuresOf(data: ExecutiveDashboardReply, money: MoneyFormat): KpiItem[] {
  const { kpi } = data;
  // May be undefined when the reply has no `kpi`. The figures are listed all the same and show a
  // dash for what is missing, so the grid keeps its layout.
  const current = kpi?.current;
  return [
    {
      key: 'sale',
      label: 'فروش خالص',
      icon: 'chart-line',
      ...money.kpi(current?.saleAmount),
      change: kpiChange(kpi, kpi?.saleAmountChangePercent),
      hero: true,
      hint: 'بدون مالیات و منهای برگشتی',
      trend: arrayOf<DatedValues<'sale'>>(data.saleVsPurchase).map(({ values }) => values?.sale ?? 0),
    },
    {
      key: 'invoices',
      label: 'تعداد فاکتور',
      icon: 'receipt-text-outline',
      value: count(current?.invoiceCount),
      unit: 'فاکتور',
      change: kpiChange(kpi, kpi?.invoiceCountChangePercent),
      tone: 'info',
    },
    {
      key: 'inProgress',
      label: 'سفارش‌های در جریان',
      icon: 'progress-clock',
      value: count(ordersInProgress(data.orderPipeline)),
      unit: 'سفارش',
      tone: 'warning',
      live: true,
    },
    {
      key: 'qty',
      label: 'مقدار فروش',
      icon: 'package-variant-closed',
      value: count(current?.saleQty),
      change: kpiChange(kpi, kpi?.saleQtyChangePercent),
      tone: 'neutral',
    },
    {
      key: 'avg',
      label: 'میانگین فاکتور',
      icon: 'cash-multiple',
      ...money.kpi(current?.avgInvoiceAmount),
      tone: 'accent',
    },
    {
      key: 'margin',
      label: 'حاشیه سود',
      icon: 'percent-outline',
      value: percent(current?.profitPercent),
      change: kpiChange(kpi, kpi?.profitPercentChangePoints, 'points'),
      tone: 'success',
      wide: true,
    },
    {
      key: 'purchase',
      label: 'جمع خرید',
      icon: 'cart-outline',
      ...money.kpi(data.purchaseAmount),
      tone: 'accent',
      note: `${count(data.purchaseCount)} سفارش خرید`,
      group: MONEY_GROUP,
    },
    {
      key: 'credit',
      label: 'فروش اعتباری',
      icon: 'credit-card-settings-outline',
      ...money.kpi(current?.creditAmount),
      tone: 'info',
      group: MONEY_GROUP,
    },
    {
      key: 'return',
      label: 'مبلغ برگشتی',
      icon: 'cash-minus',
      ...money.kpi(current?.returnAmount),
      tone: 'danger',
      group: MONEY_GROUP,
    },
  ];
}

/** The business as a whole, with a look at today. */
export function ExecutiveDashboard({ data, today }: ExecutiveDashboardProps) {
  // `data` and `today` are independent: `today` may be null or undefined while the period is
  // already known, and the screen is still drawn.
  const money = useMoneyFormat();
  // Value and unit are read from one result so that they belong together in the marquee's
  // sentence. Without a reply for today this still gives a dash and the currency, and the label
  // stays a whole sentence.
  const soldToday = money.kpi(today?.kpi?.current?.saleAmount);
  return (
    <>
      <Marquee
        testID="executive-marquee"
        items={[
          { id: 'sale', label: `فروش امروز: ${soldToday.value} ${soldToday.unit}`, tone: 'success' },
          {
            id: 'inProgress',
            label: `سفارش‌های در جریان: ${count(ordersInProgress(data.orderPipeline))} سفارش`,
            tone: 'warning',
          },
        ]}
      />
      <SectionHeader title="خلاصه عملکرد کسب‌وکار" />
      <KpiGrid testID="executive-kpis" items={figuresOf(data, money)} />
      <AfterFigures>
        <TodayWidget kpi={today?.kpi} />
        <SaleVsPurchaseWidget data={data} />
        <OrderPipelineWidget pipeline={data.orderPipeline} />
        <ReceivablesWidget data={data} />
        <ExecutiveCommissionWidget data={data} />
        <ProvinceWidget data={data} />
        <SaleTypeMixWidget rows={data.saleTypeMix} />
        <QueuesWidget data={data} />
        <TopCustomersWidget rows={data.topCustomers} />
      </AfterFigures>
    </>
  );
}

/**
 * Words today's sale against the previous day and picks the tone to go with it. The arrow carries
 * the direction, so a loss is negated before it is printed: -3.2 becomes a downward arrow with
 * 3.2%. An unchanged day, 0, counts as success.
 */
function changeOfToday(kpi: SalesKpi | null | undefined): { tone: Tone; note: string } {
  // The percentage counts only if there is a previous period. Without one, a change of 25 in the
  // reply is passed over and the day is called new.
  const change = kpi?.previous && kpi.saleAmountChangePercent;
  // The loose comparison catches both null and undefined but lets 0 through; a test for falsiness
  // would call an unchanged day new.
  if (change == null) return { tone: 'accent', note: 'جدید' };
  return change < 0
    ? { tone: 'danger', note: `▼ ${percent(-change)}` }
    : { tone: 'success', note: `▲ ${percent(change)}` };
}

/**
 * The tiles are built even when the card is empty, which is why `current` is read with `?.`
 * throughout. In the sale tile `changeOfToday` is spread last, so its tone and note hold over
 * anything of the same name from `money.kpi`.
 */
function TodayWidget({ kpi }: { kpi: SalesKpi | null | undefined }) {
  const money = useMoneyFormat();
  const today = formatJalaliDate(useToday());
  const current = kpi?.current;
  return (
    <Card
      testID="widget-today"
      title="وضعیت امروز"
      actions={
        <AppText variant="caption" tone="muted">
          {today}
        </AppText>
      }
      isEmpty={!current}
    >
      <StatTiles
        tiles={[
          { key: 'sale', label: 'فروش امروز', ...money.kpi(current?.saleAmount), ...changeOfToday(kpi) },
          // The service doesn't count them yet.
          { key: 'newCustomers', label: 'مشتریان جدید', value: MISSING, tone: 'info' },
          {
            key: 'invoices',
            label: 'فاکتور صادر شده',
            value: count(current?.invoiceCount),
            tone: 'warning',
          },
          { key: 'qty', label: 'اقلام فروخته شده', value: count(current?.saleQty), tone: 'neutral' },
        ]}
      />
    </Card>
  );
}

/**
 * The card is empty only if there were neither sales nor purchases. A sale amount of 0 and a
 * missing one are treated alike, while the purchase count has to be exactly 0; 3 purchases without
 * a sale still draw the chart.
 */
function SaleVsPurchaseWidget({ data: { kpi, purchaseCount, saleVsPurchase } }: Reply) {
  const money = useMoneyFormat();
  return (
    <Card
      testID="widget-sale-vs-purchase"
      title="روند فروش و خرید"
      subtitle="فروش: بدون مالیات و فاکتورهای برگشتی"
      isEmpty={!kpi?.current?.saleAmount && purchaseCount === 0}
    >
      <DatedChart points={saleVsPurchase} series={FLOWS} formatValue={money.display} />
    </Card>
  );
}

/**
 * This card never reports itself empty: without a `receivable` the four tiles remain.
 */
function ReceivablesWidget({ data: { receivable } }: Reply) {
  const money = useMoneyFormat();
  // A missing number of parties is written as 0 here, whereas a missing amount is left for the
  // money format to show.
  const parties = (number: number | null | undefined) => `${count(number ?? 0)} طرف حساب`;
  return (
    <Card testID="widget-receivables" title="مطالبات" subtitle="مانده‌ها اکنون؛ وصول در بازهٔ انتخابی" live>
      <StatTiles
        tiles={[
          {
            key: 'total',
            label: 'جمع مطالبات',
            ...money.kpi(receivable?.totalAmount),
            note: parties(receivable?.partyCount),
            tone: 'info',
          },
          {
            key: 'overdue',
            label: 'معوق',
            ...money.kpi(receivable?.overdueAmount),
            note: parties(receivable?.overdueCount),
            tone: 'danger',
          },
          {
            key: 'dueToday',
            label: 'سررسید امروز',
            ...money.kpi(receivable?.dueTodayAmount),
            note: parties(receivable?.dueTodayCount),
            tone: 'warning',
          },
          {
            key: 'collected',
            label: 'وصول در بازه',
            ...money.kpi(receivable?.collectedAmount),
            note: parties(receivable?.collectedCount),
            tone: 'success',
          },
        ]}
      />
    </Card>
  );
}

/**
 * Adds the total and a settlement bar to the shared commission card as its children. Without a
 * commission the text shows dashes and the bar stays at 0%, so the card needs no separate branch
 * for that.
 */
function ExecutiveCommissionWidget({ data: { commission } }: Reply) {
  const money = useMoneyFormat();
  // The total is worked out once and used both as the printed sum and as the base of the settled
  // share, so the two can't drift apart.
  const total = commissionTotal(commission);
  // Only the approved amount counts as settled. One number then feeds the text and the bar; 30
  // approved out of 120 would fill a quarter.
  const settled = shareOf(commission?.approvedAmount, total);
  return (
    <CommissionWidget commission={commission} subtitle="از برنامه‌های قفل‌شده">
      <AppText variant="label">
        {`جمع پورسانت: ${money.display(total)} ریال · ${count(commission?.planCount)} برنامه`}
      </AppText>
      <BarList
        items={[
          {
            key: 'settled',
            label: 'درصد تسویه',
            valueText: percent(settled, 0),
            percent: settled,
            tone: 'success',
          },
        ]}
      />
    </CommissionWidget>
  );
}
