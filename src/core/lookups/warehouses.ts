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
 * The service gives another list for each of these, and reads either spelling of a flag in its own way: no call may
 * stand in for another.
 */
type WarehouseParams = {
  /** Only those that the user works in. */
  checkUser?: boolean;
  CheckUser?: boolean;
  /** Of those, the ones that the user may send goods from. */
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
