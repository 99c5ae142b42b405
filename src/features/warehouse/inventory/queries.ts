import { skipToken, useQuery } from '@tanstack/react-query';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { listOf } from '@/core/replies';
import { api } from '@/core/services';
import type { StockReportRow, StockRow } from './records';
import type { StockRequest } from './rules';

async function fetchStockReport(request: StockRequest, signal?: AbortSignal): Promise<StockReportRow[]> {
  const { data } = await api.inv.post('warehouse/repInv', { ...request, includeImage: true }, { signal });
  return listOf<StockRow>(data).map((row, index) => ({
    ...row,
    rowKey: row.purchaseOwnerMarketSourceBaseItemId || row.ownerMarketSourceBaseItemId || `row-${index}`,
  }));
}

export const useStockReport = (request: StockRequest | null) =>
  useQuery({
    queryKey: ['warehouseInventory', 'report', useShopId(), request],
    queryFn: request ? ({ signal }) => fetchStockReport(request, signal) : skipToken,
    staleTime: MINUTE_MS / 2,
    retry: false,
  });
