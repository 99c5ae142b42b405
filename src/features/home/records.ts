import type { ServerDate } from '@/design/format/dates';
import type { DashboardBucket } from './dashboards/records';

/** Which dashboards the service has for the user. Later versions of it may know further kinds. */
export type HomeResolve = {
  /** The service's own choice. */
  kind: number;
  kindTitle: string;
  /** What the user's role may see, in the order of the service. */
  allowed: number[];
  /** What the business has. */
  available: number[];
};

export type HomeDashboardRequest = {
  fromDate: ServerDate;
  toDate: ServerDate;
  compareWithPrevious?: true;
  /** Null stands for all of them. */
  warehouseIds?: readonly string[] | null;
};

/** What all dashboards have in common; each adds figures of its own. */
export type HomeDashboardReply = {
  warehouses?: readonly DashboardBucket[] | null;
  /** The warehouse is not the user's to choose. */
  isLocked?: boolean | null;
  commission?: { forecastPending?: boolean | null } | null;
};
