import { useQuery } from '@tanstack/react-query';
import { useSafeRetry } from '@/core/lostAnswers';
import { MINUTE_MS, type ShopId, useShopId } from '@/core/queries';
import { arrivedIf, useWrite } from '@/core/writes';
import {
  addMember,
  fetchAccessWarehouses,
  fetchCandidates,
  fetchMembers,
  removeMember,
  updateMemberRole,
} from './api';
import type { WarehouseAssignment, WarehouseMember } from './records';

const all = ['warehouseAccessibility'] as const;

const accessKeys = {
  warehouses: (shop: ShopId) => [...all, 'warehouses', shop] as const,
  members: (shop: ShopId, warehouseId: string) => [...all, 'members', shop, warehouseId] as const,
  candidates: (shop: ShopId) => [...all, 'candidates', shop] as const,
};

export const useAccessWarehouses = () =>
  useQuery({
    queryKey: accessKeys.warehouses(useShopId()),
    queryFn: ({ signal }) => fetchAccessWarehouses(signal),
    staleTime: MINUTE_MS,
    retry: false,
  });

export const useWarehouseMembers = (warehouseId: string) =>
  useQuery({
    queryKey: accessKeys.members(useShopId(), warehouseId),
    queryFn: ({ signal }) => fetchMembers(warehouseId, signal),
    enabled: !!warehouseId,
    staleTime: MINUTE_MS / 2,
    retry: false,
  });

export const useWarehouseCandidates = () =>
  useQuery({
    queryKey: accessKeys.candidates(useShopId()),
    queryFn: ({ signal }) => fetchCandidates(signal),
    staleTime: MINUTE_MS,
    retry: false,
  });

type Addition = {
  assignments: readonly WarehouseAssignment[];
  /** Called for each member as it is stored: the next one may fail. */
  onStored: (assignment: WarehouseAssignment) => void;
};

/** Adds members one after another, up to the first that fails. */
export function useAddMembers(warehouseId: string) {
  const add = useSafeRetry({
    write: addMember,
    before: () => null,
    find: async ({ ownerUserInfoId, isSupervisor }: WarehouseAssignment) =>
      arrivedIf(
        (await fetchMembers(warehouseId)).some(
          (member) => member.ownerUserInfoId === ownerUserInfoId && !!member.isSupervisor === isSupervisor,
        ),
      ),
  });
  return useWrite({
    write: async ({ assignments, onStored }: Addition) => {
      for (const assignment of assignments) {
        await add(assignment);
        onStored(assignment);
      }
    },
    outdates: [accessKeys.members(useShopId(), warehouseId)],
  });
}

type RoleChange = { member: WarehouseMember; isSupervisor: boolean };

const isSame = (one: WarehouseMember) => (other: WarehouseMember) =>
  one.warehouseOwnerUserId === other.warehouseOwnerUserId;

export const useUpdateMemberRole = (warehouseId: string) =>
  useWrite({
    write: ({ member, isSupervisor }: RoleChange) => updateMemberRole(member, isSupervisor),
    outdates: [accessKeys.members(useShopId(), warehouseId)],
    find: async ({ member, isSupervisor }) => {
      const stored = (await fetchMembers(warehouseId)).find(isSame(member));
      return arrivedIf(!!stored && !!stored.isSupervisor === isSupervisor);
    },
  });

export const useRemoveMember = (warehouseId: string) =>
  useWrite({
    write: ({ warehouseOwnerUserId }: WarehouseMember) => removeMember(warehouseOwnerUserId),
    outdates: [accessKeys.members(useShopId(), warehouseId)],
    find: async (member) => arrivedIf(!(await fetchMembers(warehouseId)).some(isSame(member))),
  });
