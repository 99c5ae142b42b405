/** For whom a request is made, and what they may do. */
import type { MiddlewareHandler } from 'hono';
import { type Business, menusOf, rolesOf } from './accounts';
import { refusal } from './replies';
import { type Asked, requireSession, type ServiceEnv } from './requests';

export const businessOf = (c: Asked): Business => requireSession(c).business;

export function requireRole(c: Asked, role: string): void {
  if (!rolesOf(businessOf(c)).includes(role)) throw refusal(403, 'دسترسی این کار را ندارید.');
}

/** Refuses what belongs to a menu to those who lack it; any of the given ones will do. */
export function requireMenu(c: Asked, ...paths: string[]): void {
  if (!menusOf(businessOf(c)).some(({ path }) => paths.includes(path))) throw refusal(403);
}

export const menuGuard =
  (...paths: string[]): MiddlewareHandler<ServiceEnv> =>
  async (c, next) => {
    requireMenu(c, ...paths);
    await next();
  };
