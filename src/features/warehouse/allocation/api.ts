/*
 * Reads and writes the addresses of stored items through the inventory service. Both reads post a
 * grid request to the same list endpoint, one for a page and one for a single item. A save picks
 * its request by warehouseOmsbiId: with one it changes that record and sends the address the
 * caller last knew, without one it creates a record from the item's key.
 */
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { type WriteResult, writeTo } from '@/core/writes/writeTo';
import { NO_FILTERS, pageRequest, type StoredItemFilters, type StoredItemPage } from './list';
import type { StoredItem, StoredItemKey } from './records';

/**
 * Each level may be null or absent, hence the optional steps where it is read.
 */
type ListReply = { list?: unknown[] | null; totalRecords?: number | null } | null;
const LIST = 'warehouseOmsbi/list';

export async function fetchAllocatePage(
  warehouseId: string,
  filters: StoredItemFilters,
  page: number,
  signal?: AbortSignal,
): Promise<StoredItemPage> {
  const body = { agGridRequest: pageRequest(filters, page), warehouseId };
  const { data } = await api.inv.post<ListReply>(LIST, body, { signal });
  // The count is taken from the raw list and not from the rows, since listOf may leave some out
  // and nextPageOf needs the full number.
  return { rows: listOf(data), received: data?.list?.length ?? 0, total: data?.totalRecords ?? null };
}

export async function fetchAllocateRow(
  { warehouseId, ownerMarketSourceBaseItemId }: StoredItemKey,
  signal?: AbortSignal,
): Promise<StoredItem | null> {
  // No filters and page 1, so that neither a search nor a later page can hide the item.
  const body = { agGridRequest: pageRequest(NO_FILTERS, 1), warehouseId, ownerMarketSourceBaseItemId };
  const { data } = await api.inv.post(LIST, body, { signal });
  // The reply is a list, so the id is checked here too; if no row matches, the result is null and
  // not some other item.
  const isWanted = (item: StoredItem) => item.ownerMarketSourceBaseItemId === ownerMarketSourceBaseItemId;
  return listOf<StoredItem>(data).find(isWanted) ?? null;
}

/** The server refuses a change of an address that is another by now. */
export const saveAllocate = (item: StoredItem, omsbiLocation: string): Promise<WriteResult> =>
  item.warehouseOmsbiId
    ? writeTo(api.inv, 'put', 'warehouseOmsbi', {
        warehouseOmsbiId: item.warehouseOmsbiId,
        omsbiLocation,
        currentOmsbiLocation: item.omsbiLocation ?? '',
      })
    : writeTo(api.inv, 'post', 'warehouseOmsbi', {
        warehouseId: item.warehouseId,
        ownerMarketSourceBaseItemId: item.ownerMarketSourceBaseItemId,
        omsbiLocation,
      });

/**
 * Names the item only. Unlike a change, it carries no current address that the server could
 * compare.
 */
export const deleteAllocate = ({
  warehouseId,
  ownerMarketSourceBaseItemId,
}: StoredItemKey): Promise<WriteResult> =>
  writeTo(api.inv, 'post', 'warehouseOmsbi/del', { warehouseId, ownerMarketSourceBaseItemId });
