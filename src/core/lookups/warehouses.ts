import { useQuery } from '@tanstack/react-query';
import { listOf } from '../http/replies';
import { api } from '../http/services';
import { useShopId } from '../queries';

export type Warehouse = {
  warehouseId: string;
  warehouseName?: string | null;
  warehouseTypeDesc?: string | null;
};

/**
 * Each combination of these gives a different list. The service treats `checkUser` and `CheckUser` as two different
 * flags, and it isn't known how their lists differ. So never change the parameters of a call, nor use the list of one
 * call for another.
 */
type WarehouseParams = {
  /** Only those that the user works in. */
  checkUser?: boolean;
  CheckUser?: boolean;
  /** Together with `CheckUser`: only those that the user may send goods from. */
  ForTransferRequest?: boolean;
  /** Those of a customer. */
  OwnerNetworkId?: string;
};

export async function fetchWarehouses(params: WarehouseParams, signal?: AbortSignal): Promise<Warehouse[]> {
  const { data } = await api.inv.get('warehouse', { params, signal });
  return listOf(data);
}

export const useWarehouses = (params: WarehouseParams, enabled = true) =>
  useQuery({
    queryKey: ['lookups', 'warehouses', useShopId(), params],
    queryFn: ({ signal }) => fetchWarehouses(params, signal),
    enabled,
  });
