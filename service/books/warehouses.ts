/** The warehouses of every business. */
export const WAREHOUSES = [
  { warehouseId: 'dev-wh-1', warehouseName: 'انبار مرکزی', warehouseTypeDesc: 'اصلی' },
  { warehouseId: 'dev-wh-2', warehouseName: 'انبار فروشگاه', warehouseTypeDesc: 'فرعی' },
  { warehouseId: 'dev-wh-3', warehouseName: 'انبار پاساژ', warehouseTypeDesc: 'فرعی' },
] as const;
export type WarehouseId = (typeof WAREHOUSES)[number]['warehouseId'];

const names = new Map<string, string>(
  WAREHOUSES.map(({ warehouseId, warehouseName }) => [warehouseId, warehouseName]),
);
/**
 * The cast only satisfies the map's key type; undefined, a number or an unlisted text gives false
 * and never throws.
 */
export const isWarehouse = (id: unknown): id is WarehouseId => names.has(id as string);
/**
 * An unlisted id gives an empty string, not undefined.
 */
export const warehouseNameOf = (id: string) => names.get(id) ?? '';
