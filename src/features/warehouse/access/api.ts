/*
 * Wraps the requests for warehouses, their members and the users who can become members. The reads
 * unwrap their reply with `listOf`, while the writes go through `writeTo` and give a
 * `WriteResult`. Warehouses and candidates come from `api.shop`, memberships from `api.inv`.
 */
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { Warehouse } from '@/core/lookups/warehouses';
import { type WriteResult, writeTo } from '@/core/writes/writeTo';
import type { WarehouseAssignment, WarehouseCandidate, WarehouseMember } from './records';
import { roleBodyOf } from './rules';

// The service spells it so.
const MEMBERS = 'wrehouseOwnerUser';

/** All of the business, not only those that the user works in. */
export async function fetchAccessWarehouses(signal?: AbortSignal): Promise<Warehouse[]> {
  const { data } = await api.shop.get('warehouse/list', { signal });
  return listOf(data);
}

/**
 * A read, though it is a POST: the warehouse is named in the body.
 */
export async function fetchMembers(warehouseId: string, signal?: AbortSignal): Promise<WarehouseMember[]> {
  const { data } = await api.inv.post(`${MEMBERS}/list`, { warehouseId }, { signal });
  return listOf(data);
}

export async function fetchCandidates(signal?: AbortSignal): Promise<WarehouseCandidate[]> {
  const { data } = await api.shop.get('warehouseman/list', { signal });
  return listOf(data);
}

export const addMember = (assignment: WarehouseAssignment): Promise<WriteResult> =>
  writeTo(api.inv, 'post', MEMBERS, assignment);

/**
 * `member` is sent back with its other fields as they are, so an outdated copy would overwrite
 * newer values with old ones.
 */
export const updateMemberRole = (member: WarehouseMember, isSupervisor: boolean): Promise<WriteResult> =>
  writeTo(api.inv, 'put', MEMBERS, roleBodyOf(member, isSupervisor));

/**
 * Takes the id of the membership, not that of the user.
 */
export const removeMember = (warehouseOwnerUserId: string): Promise<WriteResult> =>
  writeTo(api.inv, 'post', `${MEMBERS}/del`, { warehouseOwnerUserId });
