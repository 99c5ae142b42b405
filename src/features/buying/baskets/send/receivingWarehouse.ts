import { useState } from 'react';
import { useWarehouses, type Warehouse } from '@/core/lookups/warehouses';
import { MISSING } from '@/design/format/money';
import { onlyOr } from '@/design/pickers/SelectField';
import { useSetWarehouse } from '../queries';

/** Also those that the buyer does not work in. */
const OWN_WAREHOUSES = { checkUser: false } as const;

function labelOf({ warehouseName, warehouseTypeDesc: type }: Warehouse): string {
  const name = warehouseName?.trim() || MISSING;
  return type ? `${name} (${type})` : name;
}

/** The warehouse of the buyer that the goods of a basket are to go to. `stored`: the one that the basket holds. */
export function useReceivingWarehouse(orderHeaderId: string, stored: string | null, enabled: boolean) {
  /** `seen`: what stood there before the buyer has picked any. */
  const [picked, setPicked] = useState<{ id: string; seen: string | null } | null>(null);
  const warehouses = useWarehouses(OWN_WAREHOUSES, enabled);
  const setWarehouse = useSetWarehouse();

  const listed = warehouses.data ?? [];
  const options = listed.map((row) => ({ value: row.warehouseId, label: labelOf(row) }));
  const chosen = onlyOr(picked?.id ?? stored, options);
  // Not every header tells what was written.
  const written = setWarehouse.isSuccess ? setWarehouse.variables.typed.warehouseId : null;
  const nameOf = (id: string | null) => options.find(({ value }) => value === id)?.label;

  return {
    chosen,
    /** The chosen one, if it is on the list. */
    current: listed.find((row) => row.warehouseId === chosen),
    options,
    nameOf,
    isLoading: warehouses.isLoading,
    isWriting: setWarehouse.isPending,
    /** The basket holds the chosen one. */
    isStored: chosen === (stored ?? written),
    write(id: string) {
      const seen = picked ? picked.seen : stored;
      setPicked({ id, seen });
      return setWarehouse.mutateAsync({
        orderHeaderId,
        seen: { warehouseId: seen },
        typed: { warehouseId: id },
        nameOf,
      });
    },
  };
}
