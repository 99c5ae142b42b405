import type { ShopId } from '@/core/queries';

const PERSONNEL = ['hr', 'personnel'] as const;

/** Without the business: signing out and changing it empty the whole cache. */
export const personnelKeys = {
  lists: [...PERSONNEL, 'list'] as const,
  list: (column: string, search: string) => [...personnelKeys.lists, column, search] as const,
  one: (id: string) => [...PERSONNEL, 'one', id] as const,
  /** What was typed into a record and not saved. */
  typed: (shop: ShopId, id: string) => [...PERSONNEL, 'typed', shop, id] as const,
  /** The new employee that is being written. */
  opening: (shop: ShopId) => [...PERSONNEL, 'opening', shop] as const,
  subRecords: (endpoint: string, employeeId: string) => [...PERSONNEL, 'sub', endpoint, employeeId] as const,
  choices: (list: string) => ['hr', 'choices', list] as const,
};
