/** The requisitions of the warehouses that somebody works in, as requests name them. */
import { businessOf } from '../access';
import { no } from '../replies';
import { type Asked, requireSession } from '../requests';
import { createMembers, requireWarehouseWork, warehousesOf } from './access';
import { createDocuments } from './documents';
import type { Requisition, Stage } from './requisition';

const RECEIVING: readonly Stage[] = ['temporary', 'permanent', 'received'];

export const ownWarehousesOf = (c: Asked) =>
  warehousesOf(c.get('service').use(createMembers), businessOf(c), requireSession(c).account);

export const documentsOf = (c: Asked) => c.get('service').use(createDocuments)(requireWarehouseWork(c));

/** One that the user may touch: it leaves, or reaches, a warehouse of theirs. */
export function requisitionOf(c: Asked, id: unknown): Requisition {
  const requisition = documentsOf(c).requisitions.get(String(id));
  const place = requisition && (RECEIVING.includes(requisition.stage) ? requisition.to : requisition.from);
  if (!requisition || !ownWarehousesOf(c).has(place ?? '')) throw no('این درخواست پیدا نشد.');
  return requisition;
}
