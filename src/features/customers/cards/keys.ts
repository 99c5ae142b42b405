/*
 * Builds the keys under which the replies of the card list and of a single card are cached. Keys
 * grow from general to specific, so a shorter one, such as `all` or `detailsOf`, is the beginning
 * of the longer ones built on it and can address them together.
 */
import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { CardRange } from './detail/range';
import type { CustomerCardQuery } from './list/records';

const all = [AREA.reports, 'customerCard'] as const;

export const customerCardKeys = {
  all,
  list: (shop: ShopId, query: CustomerCardQuery) => [...all, 'list', shop, query] as const,
};

const detail = [...all, 'detail'] as const;

export const customerCardDetailKeys = {
  all: detail,
  summary: (shop: ShopId, detailId: string) => [...detail, 'summary', shop, detailId] as const,
  /** The beginning of all details of one counterparty. */
  detailsOf: (shop: ShopId, detailId: string) => [...detail, 'details', shop, detailId] as const,
  details: (shop: ShopId, detailId: string, range: CardRange, statementRole: number) =>
    [...customerCardDetailKeys.detailsOf(shop, detailId), range, statementRole] as const,
  // Holds no role, unlike `details`, so the printed reply is one entry whatever the role.
  print: (shop: ShopId, detailId: string, range: CardRange) =>
    [...detail, 'print', shop, detailId, range] as const,
};
