/*
 * Fetches the bought items and the movements, and reduces the replies to plain arrays. Both pass
 * on the abort signal, so a query that is given up can cancel its request.
 */
import { arrayOf, listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { CardexRequest, CardexRow, PurchasedItem } from './records';

export async function fetchCardexProducts(signal?: AbortSignal): Promise<PurchasedItem[]> {
  const { data } = await api.sal.get('PurchaseOwnerMarketSourceBaseItem/owner', { signal });
  return arrayOf(data);
}

export async function fetchCardexRows(
  { mode, fiscalYearId, warehouseId, productId, fromDate, toDate }: CardexRequest,
  signal?: AbortSignal,
): Promise<CardexRow[]> {
  // The product id goes under another name in each mode because it is another kind of id; a
  // request must carry the id that belongs to its mode.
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
