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
