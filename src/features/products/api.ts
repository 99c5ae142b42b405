/*
 * Sends the inventory requests behind the price list, the item detail and the pricing change, and
 * hands their replies back as typed records. The item lookup is a list request narrowed to one
 * item, so both read the same reply shape. The reads pass an optional abort signal on to the
 * request, and their list replies go through the shared list helpers before a caller sees them.
 */
import { LEAN_LIST_PARAMS } from '@/core/http/envelope';
import { listOf, uniqueRows } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { type DomainValue, fetchDomain } from '@/core/lookups/domain';
import { writeTo } from '@/core/writes/writeTo';
import { itemRequest, type PriceViewRequest } from './list/request';
import {
  type PriceLogRow,
  type PriceViewItem,
  type PriceViewPage,
  type PricingPatch,
  type ProductKind,
  SHOW_PRICE_DOMAIN,
  type WarehouseStock,
} from './records';

/**
 * Stock is asked for as page 1 only, so this is the largest number of warehouses one request
 * names.
 */
const MOST_WAREHOUSES = 100;
const PRICE_LOG_PAGE = { pageNumber: 1, pageSize: 20 } as const;

export async function fetchPriceViewPage(
  request: PriceViewRequest,
  signal?: AbortSignal,
): Promise<PriceViewPage> {
  const { data } = await api.inv.post<Partial<PriceViewPage> | null>('omsbi/prc', request, {
    params: LEAN_LIST_PARAMS,
    signal,
  });
  // The reply may be null or lack its counts; both totals then read 0, so callers can show them
  // without a check.
  return {
    list: listOf(data),
    totalRecords: data?.totalRecords ?? 0,
    totalPages: data?.totalPages ?? 0,
  };
}

/** Null when the business has no such item of that kind. */
export async function fetchPriceViewItem(
  kind: ProductKind,
  id: string,
  signal?: AbortSignal,
): Promise<PriceViewItem | null> {
  // Takes the first row of the narrowed page; an empty list gives null rather than undefined.
  const { list } = await fetchPriceViewPage(itemRequest(kind, id), signal);
  return list[0] ?? null;
}

export async function fetchWarehouseStock(id: string, signal?: AbortSignal): Promise<WarehouseStock[]> {
  const { data } = await api.inv.post(
    'warehouseOmsbi/list',
    {
      ownerMarketSourceBaseItemId: id,
      showWarehousePriceFields: true,
      pageNumber: 1,
      pageSize: MOST_WAREHOUSES,
    },
    { signal },
  );
  return listOf(data);
}

export async function fetchShowPriceOptions(signal?: AbortSignal): Promise<DomainValue[]> {
  const options = await fetchDomain(SHOW_PRICE_DOMAIN, { signal });
  // Entries lacking a text id or meaning go first, since the id is the key for uniqueness and the
  // meaning becomes both value and label of a filter chip.
  return uniqueRows(
    options.filter(({ id, meaning }) => typeof id === 'string' && typeof meaning === 'string'),
    ({ id }) => id,
  );
}

export async function fetchPriceLog(id: string, signal?: AbortSignal): Promise<PriceLogRow[]> {
  // The id is a path segment, so it is encoded; a slash in it would otherwise change the path.
  const { data } = await api.inv.get(`omsbi/${encodeURIComponent(id)}/priceLog`, {
    params: PRICE_LOG_PAGE,
    signal,
  });
  return listOf(data);
}

export const updatePricing = (patch: PricingPatch) =>
  writeTo(api.inv, 'put', 'ownerMarketSourceBaseItem', patch);
