import { formatCode } from '@/design/format/money';

/** How an item is packed. A missing or zero field means no pack, no carton or no minimum. */
export type ItemPack = {
  /** Pieces in a pack. */
  batchSize?: number | null;
  /** Pieces in a carton. */
  cartonQty?: number | null;
  /** Minimum order quantity in pieces. */
  mrq?: number | null;
};

type OrderUnitKind = 'carton' | 'pack' | 'piece';
/** What an item is ordered in; `size` counts its pieces. */
export type OrderUnit = { kind: OrderUnitKind; size: number };

/** Pieces of a pack or carton; null when there is none. */
const sizeOf = (pieces: number | null | undefined) => (pieces && pieces > 1 ? Math.floor(pieces) : null);
const minimumOf = ({ mrq }: ItemPack) => (mrq && mrq > 0 ? mrq : 0);

export function orderUnitOf(pack: ItemPack): OrderUnit {
  const carton = sizeOf(pack.cartonQty);
  const batch = sizeOf(pack.batchSize);
  if (carton !== null && carton >= (batch ?? 0)) return { kind: 'carton', size: carton };
  return batch === null ? { kind: 'piece', size: 1 } : { kind: 'pack', size: batch };
}

export function unitLabel(kind: string): string {
  if (kind === 'carton') return 'کارتن';
  return kind === 'pack' ? 'بسته' : 'عدد';
}

/** The smallest quantity that can be ordered. */
export function minOrderQtyOf(pack: ItemPack): number {
  const { size } = orderUnitOf(pack);
  return Math.max(size, Math.ceil(minimumOf(pack) / size) * size);
}

export function orderQtyError(qty: number | null | undefined, pack: ItemPack): string | null {
  if (!qty) return null;
  const { kind, size } = orderUnitOf(pack);
  if (qty % size !== 0) return `تعداد باید مضربی از ${formatCode(size)} (یک ${unitLabel(kind)}) باشد`;
  const minimum = minimumOf(pack);
  return qty < minimum ? `حداقل سفارش ${formatCode(minimum)} عدد است` : null;
}

/** Raises a quantity to whole units and to the minimum. */
export function snapOrderQty(qty: number, pack: ItemPack): number {
  if (!(qty > 0)) return 0;
  const { size } = orderUnitOf(pack);
  return Math.max(minOrderQtyOf(pack), Math.ceil(qty / size) * size);
}

/** The quantity after one press of plus (`direction` 1) or minus. */
export function stepOrderQty(qty: number, direction: number, pack: ItemPack): number {
  const { size } = orderUnitOf(pack);
  const minimum = minOrderQtyOf(pack);
  if (direction === 1) return qty < minimum ? minimum : snapOrderQty(qty + size, pack);
  const lower = Math.floor((qty - 1) / size) * size;
  return lower < minimum ? 0 : lower;
}

export function packSummary(pack: ItemPack): string {
  const batch = sizeOf(pack.batchSize);
  const carton = sizeOf(pack.cartonQty);
  const minimum = minimumOf(pack);
  return [
    batch !== null && `در بسته ${formatCode(batch)}`,
    carton !== null && `در کارتن ${formatCode(carton)}`,
    minimum > 1 && `حداقل سفارش ${formatCode(minimum)}`,
  ]
    .filter(Boolean)
    .join(' | ');
}
