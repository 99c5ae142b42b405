import { useState } from 'react';
import { arrayOf } from '@/core/http/replies';
import type { DatePeriod } from '@/design/format/periods';
import type { ChipOption } from '@/design/inputs/ChipGroup';
import type { DashboardBucket } from './dashboards/records';
import { HomeDashboardKind, isWarehouseKind } from './kinds';
import { useForecastPendingRetry, useHomeDashboard } from './queries';
import { dashboardRequest } from './rules';

const ALL: ChipOption<string> = { value: '__all', label: 'همه انبارها' };

type Known = { kind: HomeDashboardKind; warehouses: readonly DashboardBucket[]; isLocked: boolean };
type Chosen = { kind: HomeDashboardKind; id: string };

/** The dashboard that is shown, with the warehouses between which the user may choose. */
export function useMainDashboard(kind: HomeDashboardKind, period: DatePeriod) {
  // Both count for their own kind of dashboard only.
  const [known, setKnown] = useState<Known | null>(null);
  const [chosen, setChosen] = useState<Chosen | null>(null);
  const warehouses = known?.kind === kind ? known.warehouses : [];
  // A supervisor looks at one warehouse at a time. The figures of all only tell which there are.
  const isOneByOne = kind === HomeDashboardKind.WarehouseSupervisor;
  const first = (isOneByOne && warehouses[0]?.key) || ALL.value;
  const warehouse = chosen?.kind === kind ? chosen.id : first;

  const request = dashboardRequest(kind, period, warehouse === ALL.value ? [] : [warehouse]);
  const query = useHomeDashboard(kind, request);
  useForecastPendingRetry(JSON.stringify([kind, request]), query.data, query.refetch);

  const listed = isWarehouseKind(kind) ? arrayOf<DashboardBucket>(query.data?.warehouses) : [];
  if (listed.length > 0 && known?.kind !== kind) {
    setKnown({ kind, warehouses: listed, isLocked: query.data?.isLocked === true });
  }
  const isLocked = query.data ? query.data.isLocked === true : known?.isLocked;
  const options = warehouses.map(({ key, title }) => ({ value: key, label: title }));
  return {
    query,
    warehouse,
    /** Empty where there is nothing to choose. */
    warehouses: options.length > 1 && !isLocked ? (isOneByOne ? options : [ALL, ...options]) : [],
    chooseWarehouse: (id: string) => setChosen({ kind, id }),
  };
}
