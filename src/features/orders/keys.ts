import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { OrderListQuery } from './list/request';
import type { OrderKind } from './records';

const all = [AREA.orders] as const;

export const ordersKeys = {
  all,
  list: (shop: ShopId, query: OrderListQuery) => [...all, 'list', shop, query] as const,
  // The two kinds know one order by different rows, or only one of them knows it.
  row: (shop: ShopId, kind: OrderKind, orderHeaderId: string) =>
    [...all, 'row', shop, kind, orderHeaderId] as const,
  history: (shop: ShopId, orderHeaderId: string) => [...all, 'history', shop, orderHeaderId] as const,
  items: (shop: ShopId, orderHeaderId: string) => [...all, 'items', shop, orderHeaderId] as const,
  attribution: (shop: ShopId, orderHeaderId: string) => [...all, 'attribution', shop, orderHeaderId] as const,
};
