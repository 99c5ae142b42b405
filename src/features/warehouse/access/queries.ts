/*
 * Connects the requests and writes for warehouse members to the query cache. The three reads keep
 * their results under keys that start alike and contain the shop, and the three writes name the
 * member list of their warehouse as outdated. A write therefore leaves the cached warehouses and
 * candidates alone.
 */
import { useQuery } from '@tanstack/react-query';
import { MINUTE_MS, type ShopId, useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes/useWrite';
import { fetchAccessWarehouses, fetchCandidates, fetchMembers } from './api';
import { memberWrites } from './writes';

const all = ['warehouseAccessibility'] as const;

/**
 * The shop is part of each key, so a change of shop leads to another entry instead of showing the
 * rows of the previous one.
 */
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

/**
 * Stays idle while the id is empty, so no list is asked for without a warehouse. The rows count as
 * fresh for half a minute, half as long as those of the other two queries.
 */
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

/**
 * Calls `useShopId`, so it is a hook itself and must run during render. The key has to match that
 * of `useWarehouseMembers`, or the list on the screen would not be refreshed.
 */
const useOutdated = (warehouseId: string) => ({
  outdates: [accessKeys.members(useShopId(), warehouseId)],
});

export const useAddMembers = (warehouseId: string) => useWrite(memberWrites.addAll, useOutdated(warehouseId));
export const useUpdateMemberRole = (warehouseId: string) =>
  useWrite(memberWrites.changeRole, useOutdated(warehouseId));
export const useRemoveMember = (warehouseId: string) =>
  useWrite(memberWrites.remove, useOutdated(warehouseId));
