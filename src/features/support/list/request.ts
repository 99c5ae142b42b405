/*
 * Turns the filters and the search of the ticket list into one page of a grid request, newest
 * first. Filters that are not set add no entry to the model.
 */
import { type GridFilter, type GridRequest, gridRequestOf } from '@/core/http/gridRequest';

export const PAGE_SIZE = 20;

export type TicketFilters = {
  statuses: string[];
  priorities: string[];
  /** Server days. */
  fromDate: string | null;
  toDate: string | null;
};

export const EMPTY_FILTERS: TicketFilters = { statuses: [], priorities: [], fromDate: null, toDate: null };

/**
 * Counts kinds, not values: three statuses and a start date make 2, and both ends of the range
 * count once.
 */
export const activeFilterCount = ({ statuses, priorities, fromDate, toDate }: TicketFilters): number =>
  [statuses.length > 0, priorities.length > 0, fromDate || toDate].filter(Boolean).length;

/**
 * "TK-120" and "12" match; "tk" alone or "12 a" do not and go to the title.
 */
const TICKET_NUMBER = /^(tk-?)?[\d-]+$/i;

/** Ticket numbers have Latin digits; Persian ones are looked for in the titles. */
const searchColumn = (text: string): 'ticketNo' | 'title' =>
  TICKET_NUMBER.test(text) ? 'ticketNo' : 'title';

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
    // A missing end is left out. The times make the last day count whole: one day as both ends
    // runs from 00:00:00 to 23:59:59.
    filterModel.insertDate = {
      filterType: 'date',
      type: 'inRange',
      ...(fromDate && { filter: `${fromDate}T00:00:00` }),
      ...(toDate && { filterTo: `${toDate}T23:59:59` }),
    };
  }
  const text = search.trim();
  if (text) filterModel[searchColumn(text)] = { filterType: 'text', type: 'contains', filter: text };
  return gridRequestOf({
    startRow,
    endRow: startRow + pageSize,
    sortModel: [{ colId: 'insertDate', sort: 'desc' }],
    filterModel,
  });
}
