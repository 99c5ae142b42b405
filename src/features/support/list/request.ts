import { toLatinDigits } from '@/core/digits';
import { type GridFilter, type GridRequest, gridRequestOf } from '@/core/gridRequest';

export const PAGE_SIZE = 20;

export type TicketFilters = {
  statuses: string[];
  priorities: string[];
  /** Server days. */
  fromDate: string | null;
  toDate: string | null;
};

export const EMPTY_FILTERS: TicketFilters = { statuses: [], priorities: [], fromDate: null, toDate: null };

export const activeFilterCount = ({ statuses, priorities, fromDate, toDate }: TicketFilters): number =>
  [statuses.length > 0, priorities.length > 0, fromDate || toDate].filter(Boolean).length;

const TICKET_NUMBER = /^(tk-?)?[\d-]+$/i;

/** Numbers are kept in Latin digits, and found however they were typed. Titles hold the digits of their writer. */
export function searchColumn(search: string): { column: 'ticketNo' | 'title'; text: string } {
  const text = search.trim();
  const number = toLatinDigits(text);
  return TICKET_NUMBER.test(number) ? { column: 'ticketNo', text: number } : { column: 'title', text };
}

export function buildListRequest(
  { statuses, priorities, fromDate, toDate }: TicketFilters,
  search: string,
  startRow: number,
  pageSize = PAGE_SIZE,
): GridRequest {
  const filterModel: Record<string, GridFilter> = {};
  if (statuses.length) filterModel.statusId = { filterType: 'set', values: [...statuses] };
  if (priorities.length) filterModel.priorityId = { filterType: 'set', values: [...priorities] };
  if (fromDate || toDate) {
    filterModel.insertDate = {
      filterType: 'date',
      type: 'inRange',
      ...(fromDate && { filter: `${fromDate}T00:00:00` }),
      ...(toDate && { filterTo: `${toDate}T23:59:59` }),
    };
  }
  const { column, text } = searchColumn(search);
  if (text) filterModel[column] = { filterType: 'text', type: 'contains', filter: text };
  return gridRequestOf({
    startRow,
    endRow: startRow + pageSize,
    sortModel: [{ colId: 'insertDate', sort: 'desc' }],
    filterModel,
  });
}
