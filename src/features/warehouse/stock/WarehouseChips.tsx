/*
 * Turns warehouses into chips, each with a name and an icon picked by that name, and reports the
 * id of the chosen one. A warehouse without an id gets no chip, since the id is the chip's value.
 */
import type { Warehouse } from '@/core/lookups/warehouses';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { StepsAside } from '@/design/layout/StepsAside';
import { warehouseIconOf } from './warehouseIcon';

type WarehouseChipsProps = {
  /**
   * Undefined counts as an empty list, so the group is then drawn without chips.
   */
  warehouses: readonly Warehouse[] | undefined;
  value: string | null;
  onChange: (warehouseId: string) => void;
  testID: string;
};

/** Chooses the warehouse that a screen is about. */
export const WarehouseChips = ({ warehouses = [], value, onChange, testID }: WarehouseChipsProps) => (
  <StepsAside>
    <ChipGroup
      testID={testID}
      accessibilityLabel="انبار"
      options={warehouses
        .filter(({ warehouseId }) => warehouseId)
        .map(({ warehouseId, warehouseName }) => ({
          value: warehouseId,
          label: warehouseName ?? '',
          icon: warehouseIconOf(warehouseName),
        }))}
      value={value}
      onChange={onChange}
    />
  </StepsAside>
);
