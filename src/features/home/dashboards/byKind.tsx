import type { ReactElement } from 'react';
import { HomeDashboardKind } from '../kinds';
import type { HomeDashboardReply } from '../records';
import {
  importAccountantDashboard,
  importExecutiveDashboard,
  importSalesDashboard,
  importWarehouseDashboard,
} from './dashboardModules';
import type {
  AccountantDashboardReply,
  ExecutiveDashboardReply,
  SalesDashboardReply,
  WarehouseDashboardReply,
} from './records';
import type { SalesDashboardKind } from './SalesDashboard';

/** What the home screen has read for a dashboard. */
export type HomeFigures = {
  data: HomeDashboardReply;
  /** The same figures of today; for the management. */
  today?: HomeDashboardReply;
  /** A sales supervisor's dashboard as a seller. */
  asSeller?: HomeDashboardReply;
  /** What a sales supervisor gets for the period. */
  myCommission?: number | null;
  currentUserId: string | undefined;
};

/** Fetches the script of a dashboard and gives what draws it. */
type LoadDashboard = () => Promise<(figures: HomeFigures) => ReactElement>;

const executive: LoadDashboard = async () => {
  const { ExecutiveDashboard } = await importExecutiveDashboard();
  return ({ data, today }) => (
    <ExecutiveDashboard
      data={data as ExecutiveDashboardReply}
      today={today as ExecutiveDashboardReply | undefined}
    />
  );
};

const sales =
  (kind: SalesDashboardKind): LoadDashboard =>
  async () => {
    const { SalesDashboard } = await importSalesDashboard();
    return ({ data, asSeller, myCommission }) => (
      <SalesDashboard
        kind={kind}
        data={data as SalesDashboardReply}
        mySeries={(asSeller as SalesDashboardReply | undefined)?.series}
        myCommission={myCommission}
      />
    );
  };

const accountant: LoadDashboard = async () => {
  const { AccountantDashboard } = await importAccountantDashboard();
  return ({ data }) => <AccountantDashboard data={data as AccountantDashboardReply} />;
};

const warehouse =
  (staffView: 'self' | 'team'): LoadDashboard =>
  async () => {
    const { WarehouseDashboard } = await importWarehouseDashboard();
    return ({ data, currentUserId }) => (
      <WarehouseDashboard
        data={data as WarehouseDashboardReply}
        staffView={staffView}
        currentUserId={currentUserId}
      />
    );
  };

const { SaleManager, SaleSupervisor, Seller } = HomeDashboardKind;

export const DASHBOARDS: Readonly<Record<HomeDashboardKind, LoadDashboard>> = {
  [HomeDashboardKind.Executive]: executive,
  [SaleManager]: sales(SaleManager),
  [SaleSupervisor]: sales(SaleSupervisor),
  [Seller]: sales(Seller),
  [HomeDashboardKind.Accountant]: accountant,
  [HomeDashboardKind.Warehouse]: warehouse('self'),
  [HomeDashboardKind.WarehouseManager]: warehouse('team'),
  [HomeDashboardKind.WarehouseSupervisor]: warehouse('team'),
  [HomeDashboardKind.WarehouseKeeper]: warehouse('self'),
};
