/*
 * Ties a sales request to the business of its session and checks roles and order ownership; a
 * missing session or role throws a refusal, while an order that can't be used comes back as
 * undefined.
 */
import type { Context } from 'hono';
import { type Business, rolesOf } from '../accounts';
import type { Orders } from '../orders/state';
import { refusal } from '../replies';
import { requireSession, type ServiceEnv } from '../requests';

export const no = (text: string) => refusal(400, text);
export const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

export const businessOf = (c: Context<ServiceEnv>): Business => requireSession(c).business;

export function requireRole(c: Context<ServiceEnv>, role: string): void {
  if (!rolesOf(businessOf(c)).includes(role)) throw refusal(403, 'دسترسی این کار را ندارید.');
}

/** The seller's order with this id, if it is one. */
export function saleOf(orders: Orders, seller: Business, id: unknown) {
  // An unknown id and another seller's order give the same result.
  const order = orders.find(id);
  return order && orders.isSellers(order, seller) ? order : undefined;
}
