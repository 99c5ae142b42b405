import { useState } from 'react';
import { useWarehouses, type Warehouse } from '@/core/lookups/warehouses';
import { MISSING } from '@/design/format/money';
import { onlyOr } from '@/design/pickers/SelectField';
import { useSetWarehouse } from '../queries';

/** Also those that the buyer does not work in. */
const OWN_WAREHOUSES = { checkUser: false } as const;

type PickedWarehouse = {
  id: string;
  /** What stood there before. */
  seen: string | null;
  /** When the basket got it; from the next reading on, the basket says which it has. */
  writtenAt?: number;
};

type ReadBasket = {
  orderHeaderId: string;
  /** What the basket held when it was read last. */
  warehouseId: string | null;
  readAt: number;
};

function labelOf({ warehouseName, warehouseTypeDesc: type }: Warehouse): string {
  const name = warehouseName?.trim() || MISSING;
  return type ? `${name} (${type})` : name;
}

/** The warehouse of the buyer that the goods of a basket are to go to. */
export function useReceivingWarehouse({ orderHeaderId, warehouseId, readAt }: ReadBasket, enabled: boolean) {
  const [picked, setPicked] = useState<PickedWarehouse | null>(null);
  const warehouses = useWarehouses(OWN_WAREHOUSES, enabled);
  const setWarehouse = useSetWarehouse();

  const own = picked?.writtenAt && readAt >= picked.writtenAt ? null : picked;
  const stored = own?.writtenAt ? own.id : warehouseId;
  const listed = warehouses.data ?? [];
  const options = listed.map((row) => ({ value: row.warehouseId, label: labelOf(row) }));
  const chosen = onlyOr(own?.id ?? stored, options);

  return {
    chosen,
    /** The chosen one, if it is on the list. */
    current: listed.find((row) => row.warehouseId === chosen),
    options,
    isLoading: warehouses.isLoading,
    isWriting: setWarehouse.isPending,
    /** The basket holds the chosen one. */
    isStored: chosen === stored,
    async write(id: string) {
      const seen = own && !own.writtenAt ? own.seen : stored;
      setPicked({ id, seen });
      await setWarehouse.mutateAsync({
        orderHeaderId,
        seen: { warehouseId: seen },
        typed: { warehouseId: id },
        nameOf: (other) => options.find(({ value }) => value === other)?.label,
      });
      setPicked({ id, seen, writtenAt: Date.now() });
    },
  };
}
