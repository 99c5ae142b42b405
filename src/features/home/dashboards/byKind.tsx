/*
 * Maps every home dashboard kind to a function that draws it from what the home screen has read.
 * The helpers sales and warehouse take the part fixed by the kind and return such a function, so
 * kinds with the same component differ by one argument.
 */
import type { ReactElement } from 'react';
import { HomeDashboardKind } from '../kinds';
import type { HomeDashboardReply } from '../records';
import { AccountantDashboard } from './AccountantDashboard';
import { ExecutiveDashboard } from './ExecutiveDashboard';
import type {
  AccountantDashboardReply,
  ExecutiveDashboardReply,
  SalesDashboardReply,
  WarehouseDashboardReply,
} from './records';
import { SalesDashboard, type SalesDashboardKind } from './SalesDashboard';
import { WarehouseDashboard } from './WarehouseDashboard';

/** What the home screen has read for a dashboard. */
type HomeFigures = {
  data: HomeDashboardReply;
  /** The same figures of today; for the management. */
  today?: HomeDashboardReply;
  /** A sales supervisor's dashboard as a seller. */
  asSeller?: HomeDashboardReply;
  /** What a sales supervisor gets for the period. */
  myCommission?: number | null;
  currentUserId: string | undefined;
};

type DrawDashboard = (figures: HomeFigures) => ReactElement;

/**
 * The casts check nothing at run time, so the caller must look up the kind the reply was read for.
 * Of the supervisor's reply as a seller, the series alone is passed on.
 */
const sales =
  (kind: SalesDashboardKind): DrawDashboard =>
  ({ data, asSeller, myCommission }) => (
    <SalesDashboard
      kind={kind}
      data={data as SalesDashboardReply}
      mySeries={(asSeller as SalesDashboardReply | undefined)?.series}
      myCommission={myCommission}
    />
  );

const warehouse =
  (staffView: 'self' | 'team'): DrawDashboard =>
  ({ data, currentUserId }) => (
    <WarehouseDashboard
      data={data as WarehouseDashboardReply}
      staffView={staffView}
      currentUserId={currentUserId}
    />
  );

const { SaleManager, SaleSupervisor, Seller } = HomeDashboardKind;

/**
 * The Record type demands an entry for each kind, so a new one fails to compile until it is drawn
 * here. Managers and supervisors of a warehouse see the team's work, the other two warehouse kinds
 * the user's own.
 */
export const DASHBOARDS: Readonly<Record<HomeDashboardKind, DrawDashboard>> = {
  [HomeDashboardKind.Executive]: ({ data, today }) => (
    <ExecutiveDashboard
      data={data as ExecutiveDashboardReply}
      today={today as ExecutiveDashboardReply | undefined}
    />
  ),
  [SaleManager]: sales(SaleManager),
  [SaleSupervisor]: sales(SaleSupervisor),
  [Seller]: sales(Seller),
  [HomeDashboardKind.Accountant]: ({ data }) => (
    <AccountantDashboard data={data as AccountantDashboardReply} />
  ),
  [HomeDashboardKind.Warehouse]: warehouse('self'),
  [HomeDashboardKind.WarehouseManager]: warehouse('team'),
  [HomeDashboardKind.WarehouseSupervisor]: warehouse('team'),
  [HomeDashboardKind.WarehouseKeeper]: warehouse('self'),
};
