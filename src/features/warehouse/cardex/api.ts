import { arrayOf, listOf } from '@/core/replies';
import { api } from '@/core/services';
import type { CardexRequest, Movement, PurchasedItem } from './records';

export async function fetchPurchasedItems(signal?: AbortSignal): Promise<PurchasedItem[]> {
  const { data } = await api.sal.get('PurchaseOwnerMarketSourceBaseItem/owner', { signal });
  return arrayOf(data);
}

export async function fetchMovements(
  { mode, fiscalYearId, warehouseId, productId, fromDate, toDate }: CardexRequest,
  signal?: AbortSignal,
): Promise<Movement[]> {
  const { data } =
    mode === 'aggregate'
      ? await api.inv.post(
          'omsbiCardex',
          {
            FiscalYearId: fiscalYearId,
            WarehouseId: warehouseId,
            OwnerSourceBaseItemId: productId,
            FromDate: fromDate,
            ToDate: toDate,
          },
          { signal },
        )
      : await api.inv.get('cardex', {
          params: { fiscalYearId, warehouseId, purchaseOwnerSourceBaseItemId: productId, fromDate, toDate },
          signal,
        });
  return listOf(data);
}
