/*
 * Fetches the stock report of a warehouse and caches it per shop and request. Each row gets a key
 * for the list on the way in.
 */
import { skipToken, useQuery } from '@tanstack/react-query';
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { InventoryReportRow, StockRow } from './records';
import type { StockRequest } from './rules';

async function fetchInventoryReport(
  request: StockRequest,
  signal?: AbortSignal,
): Promise<InventoryReportRow[]> {
  const { data } = await api.inv.post('warehouse/repInv', { ...request, includeImage: true }, { signal });
  // `||` also passes over an empty id. A row without either id is named by its place, such as
  // `row-2` for the third.
  return listOf<StockRow>(data).map((row, index) => ({
    ...row,
    rowKey: row.purchaseOwnerMarketSourceBaseItemId || row.ownerMarketSourceBaseItemId || `row-${index}`,
  }));
}

/**
 * A null request sends nothing. A changed request has its own cache entry, and a failure shows at
 * once because nothing is retried.
 */
export const useInventoryReport = (request: StockRequest | null) =>
  useQuery({
    queryKey: [AREA.inventory, 'report', useShopId(), request],
    queryFn: request ? ({ signal }) => fetchInventoryReport(request, signal) : skipToken,
    staleTime: MINUTE_MS / 2,
    retry: false,
  });
