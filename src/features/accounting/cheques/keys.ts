import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { ReminderFilters } from '../reminders/records';
import type { ChequeListBody } from './records';

const CHECKS_KEY = [AREA.cheques] as const;

/** Of the cheques and of the due reminders. */
export const checksKeys = {
  /** The lists and histories of a business. */
  cheques: (shop: ShopId) => [...CHECKS_KEY, 'cheques', shop] as const,
  /** The lists of one direction begin alike. */
  chequeList: (shop: ShopId, body: ChequeListBody) =>
    [...checksKeys.cheques(shop), body.isReceipt, body] as const,
  chequeHistory: (shop: ShopId, chequeId: string) =>
    [...checksKeys.cheques(shop), 'history', chequeId] as const,
  /** The names of the states: the same for every business, and no write changes them. */
  chequeStates: ['chequeStates'] as const,
  reminders: (shop: ShopId) => [...CHECKS_KEY, 'reminders', shop] as const,
  reminderList: (shop: ShopId, filters: ReminderFilters) => [...checksKeys.reminders(shop), filters] as const,
  smsSetting: (shop: ShopId) => [...CHECKS_KEY, 'smsSetting', shop] as const,
};
