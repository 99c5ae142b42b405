/*
 * Draws the home dashboard of three sales kinds from one reply. SalesDashboard takes the money
 * formatter from its hook, lets FIGURES build the KPI tiles for the kind, and puts the widgets
 * below them inside AfterFigures. The tile builders are plain functions that share one Figures
 * argument and hold no state. A supervisor with neither KPIs nor team members gets an empty card
 * instead of the dashboard.
 */
import { arrayOf } from '@/core/http/replies';
import { KpiGrid, type KpiItem } from '@/design/figures/KpiGrid';
import { type MoneyFormat, useMoneyFormat } from '@/design/format/amountDisplay';
import { Card } from '@/design/layout/Card';
import { HomeDashboardKind, KIND_TITLES } from '../kinds';
import { AfterFigures } from './AfterFigures';
import { BrandMixWidget } from './BrandMixWidget';
import { commissionTotal, count, kpiChange, percent } from './figures';
import { RegionsWidget } from './RegionsWidget';
import type { SalesDashboardReply, TrendPoint } from './records';
import { SectionHeader } from './SectionHeader';
import { TeamWidget } from './TeamWidget';
import { CommissionWidget } from './widgets/CommissionWidget';
import { ReceivableWidget } from './widgets/ReceivableWidget';
import { SalesTrendWidget } from './widgets/SalesTrendWidget';
import { SaleTypeMixWidget } from './widgets/SaleTypeMixWidget';
import { TargetWidgets } from './widgets/TargetWidgets';
import { TopCustomersWidget } from './widgets/TopCustomersWidget';

/**
 * Taken out as constants so that they can serve both as computed keys of the maps below and,
 * through typeof, as the members of SalesDashboardKind.
 */
const { SaleManager, SaleSupervisor, Seller } = HomeDashboardKind;

export type SalesDashboardKind = typeof SaleManager | typeof SaleSupervisor | typeof Seller;

/**
 * Headings for the section header of the full dashboard. The empty card of a supervisor takes its
 * title from KIND_TITLES instead, so a change here does not reach it.
 */
const TITLES: Readonly<Record<SalesDashboardKind, string>> = {
  [SaleManager]: 'خلاصه فروش',
  [SaleSupervisor]: 'خلاصه عملکرد من و تیم',
  [Seller]: 'خلاصه عملکرد من',
};
const COMMISSION_HINT = 'قطعی و در انتظار تأیید، از برنامه‌های بسته‌شده';

type SalesDashboardProps = {
  /**
   * Selects the heading, the set of tiles and the widgets. It has to fit the reply in data, since
   * nothing here compares the two.
   */
  kind: SalesDashboardKind;
  data: SalesDashboardReply;
  /** A supervisor's own sales, to be drawn beside those of the team. */
  mySeries?: SalesDashboardReply['series'];
  /** What the supervisor gets for the period. */
  myCommission?: number | null;
};

/**
 * The single argument of the tile builders. The formatter travels in it because it comes from a
 * hook, which the builders, being plain functions outside React's render rules, must not call
 * themselves.
 */
type Figures = { data: SalesDashboardReply; money: MoneyFormat; myCommission?: number | null };

/**
 * The hero tile without key and label, which the caller writes because the same figure is "sale"
 * for a manager or seller and "teamSale" for a supervisor. The fields of money.kpi are spread
 * first, so change, hero, icon and trend win over any of the same name. A trend point without an
 * amount becomes 0 rather than being dropped, so amounts 5, null, 7 give 5, 0, 7 and the later
 * points keep their place.
 */
const saleFigure = ({ data: { kpi, series }, money }: Figures): Omit<KpiItem, 'key' | 'label'> => ({
  ...money.kpi(kpi?.current?.saleAmount),
  change: kpiChange(kpi, kpi?.saleAmountChangePercent),
  hero: true,
  icon: 'chart-line',
  trend: arrayOf<TrendPoint>(series).map(({ saleAmount }) => saleAmount ?? 0),
});

const invoicesFigure = ({ data: { kpi } }: Figures): KpiItem => ({
  key: 'invoices',
  label: 'تعداد فاکتور',
  icon: 'receipt-text-outline',
  value: count(kpi?.current?.invoiceCount),
  unit: 'فاکتور',
  change: kpiChange(kpi, kpi?.invoiceCountChangePercent),
});

/**
 * Gives a list of one tile or none, so that callers can spread it in the middle of their own list
 * without a condition. The test is on the target object, not on its percentage: a target achieved
 * at 0 percent still gets its tile.
 */
const targetFigures = ({ data: { target } }: Figures): KpiItem[] =>
  target
    ? [
        {
          key: 'target',
          label: 'درصد تحقق هدف',
          icon: 'finance',
          value: percent(target.achievementPercent),
          tone: 'success',
        },
      ]
    : [];

/**
 * Tiles for each kind, in the order in which they are handed to KpiGrid. The Record type makes the
 * compiler ask for an entry here when a kind is added to SalesDashboardKind. Where money.kpi is
 * spread last in a tile, its fields win over those written before it.
 */
const FIGURES: Readonly<Record<SalesDashboardKind, (figures: Figures) => KpiItem[]>> = {
  [SaleManager]: (figures) => {
    const { data, money } = figures;
    // May be undefined when the reply has no KPIs; the tiles below are still built and pass
    // undefined to the formatter. The open receivables do not depend on it, as they come from
    // data.receivable.
    const current = data.kpi?.current;
    return [
      { key: 'sale', label: 'فروش خالص', ...saleFigure(figures) },
      invoicesFigure(figures),
      {
        key: 'receivable',
        label: 'مطالبات باز',
        icon: 'cash-clock',
        tone: 'warning',
        live: true,
        ...money.kpi(data.receivable?.totalAmount),
      },
      {
        key: 'credit',
        label: 'فروش اعتباری',
        icon: 'credit-card-settings-outline',
        tone: 'info',
        ...money.kpi(current?.creditAmount),
      },
      {
        key: 'return',
        label: 'مبلغ برگشتی',
        icon: 'cash-minus',
        tone: 'danger',
        ...money.kpi(current?.returnAmount),
      },
    ];
  },
  [SaleSupervisor]: (figures) => {
    const { data, money, myCommission } = figures;
    // The loose comparison catches both null and undefined, so the tile is left out when no
    // commission is known, while a commission of 0 is a real figure and is shown.
    const mine: KpiItem[] =
      myCommission == null
        ? []
        : [
            {
              key: 'myCommission',
              label: 'پورسانت من',
              icon: 'sale',
              tone: 'success',
              ...money.kpi(myCommission),
            },
          ];
    // Two sources meet here: the team's sales come from data.kpi, the supervisor's own from
    // data.mySales. Likewise myCommission is the supervisor's own amount, and the team's is
    // totalled from data.commission. The customer count is read from data.activeCustomerCount,
    // whereas a seller's comes from the current KPIs.
    return [
      { key: 'teamSale', label: 'فروش تیم', ...saleFigure(figures) },
      {
        key: 'mySale',
        label: 'فروش خالص من',
        icon: 'account-outline',
        tone: 'info',
        ...money.kpi(data.mySales?.saleAmount),
      },
      ...mine,
      {
        key: 'teamCommission',
        label: 'کمیسیون تیم',
        icon: 'sale',
        hint: COMMISSION_HINT,
        ...money.kpi(commissionTotal(data.commission)),
      },
      ...targetFigures(figures),
      {
        key: 'customers',
        label: 'مشتریان فعال',
        icon: 'account-group-outline',
        value: count(data.activeCustomerCount),
        unit: 'مشتری',
      },
    ];
  },
  [Seller]: (figures) => {
    const { data, money } = figures;
    const current = data.kpi?.current;
    // The commission tile totals data.commission through commissionTotal, while the collected tile
    // reads one field of the same record. Without a target the list closes up and the invoices
    // follow the commission directly.
    return [
      { key: 'sale', label: 'فروش خالص', ...saleFigure(figures) },
      {
        key: 'commission',
        label: 'پورسانت قابل دریافت',
        icon: 'sale',
        tone: 'danger',
        hint: COMMISSION_HINT,
        ...money.kpi(commissionTotal(data.commission)),
      },
      ...targetFigures(figures),
      invoicesFigure(figures),
      {
        key: 'avg',
        label: 'میانگین مبلغ فاکتور',
        icon: 'cash-multiple',
        tone: 'success',
        ...money.kpi(current?.avgInvoiceAmount),
      },
      {
        key: 'customers',
        label: 'مشتریان فعال',
        icon: 'account-group-outline',
        value: count(current?.customerCount),
        unit: 'مشتری',
      },
      {
        key: 'collected',
        label: 'وصولی این دوره',
        icon: 'cash-check',
        ...money.kpi(data.commission?.collected),
      },
      {
        key: 'receivable',
        label: 'مطالبات باز',
        icon: 'cash-clock',
        tone: 'danger',
        live: true,
        ...money.kpi(data.receivable?.totalAmount),
      },
    ];
  },
};

/** The sales of those who answer for them: the whole force, a team, or one person. */
export function SalesDashboard({ kind, data, mySeries, myCommission }: SalesDashboardProps) {
  // Has to stay above the early return below: React needs the same hooks in the same order on each
  // render, and the reply may gain or lose its KPIs between two renders.
  const money = useMoneyFormat();
  const isSupervisor = kind === SaleSupervisor;
  // Both signs are needed before the supervisor is told that no sales group is assigned. With KPIs
  // but an empty team, or a team but no KPIs, the full dashboard is drawn.
  if (isSupervisor && !data.kpi && arrayOf(data.team).length === 0) {
    return <Card title={KIND_TITLES[kind]} isEmpty emptyMessage="گروه فروشی به شما اختصاص داده نشده است" />;
  }
  // The trend, target and commission widgets are common to the three kinds. The members given to
  // TeamWidget differ: data.sellers for a manager, data.team for a supervisor. The supervisor's
  // trend also gets mySeries as a second line of data, and an undefined title leaves the wording
  // to the widget.
  return (
    <>
      <SectionHeader title={TITLES[kind]} />
      <KpiGrid testID="sales-kpis" items={FIGURES[kind]({ data, money, myCommission })} />
      <AfterFigures>
        {isSupervisor ? (
          <SalesTrendWidget series={data.series} mine={mySeries} title="روند عملکرد من و تیم" />
        ) : (
          <SalesTrendWidget series={data.series} />
        )}
        <TargetWidgets
          target={data.target}
          regionTarget={data.regionTarget}
          myTarget={data.myTarget}
          title={kind === SaleManager ? 'پیشرفت هدف' : undefined}
        />
        {kind === SaleManager && (
          <>
            <TeamWidget members={data.sellers} />
            <RegionsWidget regions={data.regions} />
            <SaleTypeMixWidget rows={data.saleTypeMix} />
            <TopCustomersWidget rows={data.topCustomers} />
          </>
        )}
        {isSupervisor && (
          <>
            <TeamWidget members={data.team} />
            <SaleTypeMixWidget rows={data.saleTypeMix} title="ترکیب کانال فروش" />
            <TopCustomersWidget rows={data.topCustomers} title="مشتریان برتر" />
          </>
        )}
        {kind === Seller && (
          <>
            <SaleTypeMixWidget rows={data.saleTypeMix} title="ترکیب فروش" />
            <BrandMixWidget rows={data.brandMix} />
            <TopCustomersWidget rows={data.topCustomers} title="پنج مشتری برتر من" />
          </>
        )}
        <CommissionWidget commission={data.commission} />
        {isSupervisor && <ReceivableWidget receivable={data.receivable} title="مطالبات گروه" />}
      </AfterFigures>
    </>
  );
}
