export type GridFilter =
  | { filterType: 'set'; values: string[] }
  | {
      filterType: 'text' | 'number' | 'date';
      type: string;
      filter?: string | number;
      /** The far end of a range. */
      filterTo?: string | number;
    };

/** What the server's list endpoints take: a window of rows with their order and filters, by column. */
export type GridRequest = {
  startRow: number;
  /** Exclusive. */
  endRow: number;
  sortModel: { colId: string; sort: 'asc' | 'desc' }[];
  filterModel: Record<string, GridFilter>;
  /** The service groups and pivots nothing for this app. */
  groupKeys: [];
  rowGroupCols: [];
  valueCols: [];
  pivotCols: [];
  pivotMode: false;
};

type GridWindow = Pick<GridRequest, 'startRow' | 'endRow'> &
  Partial<Pick<GridRequest, 'sortModel' | 'filterModel'>>;

export const gridRequestOf = ({
  startRow,
  endRow,
  sortModel = [],
  filterModel = {},
}: GridWindow): GridRequest => ({
  startRow,
  endRow,
  sortModel,
  filterModel,
  groupKeys: [],
  rowGroupCols: [],
  valueCols: [],
  pivotCols: [],
  pivotMode: false,
});

/** What lies between two values, both included; null when neither end is set. */
export function rangeFilter(
  filterType: 'number' | 'date',
  from: string | number | null,
  to: string | number | null,
): GridFilter | null {
  if (from !== null && to !== null) return { filterType, type: 'inRange', filter: from, filterTo: to };
  if (from !== null) return { filterType, type: 'greaterThanOrEqual', filter: from };
  return to === null ? null : { filterType, type: 'lessThanOrEqual', filter: to };
}
