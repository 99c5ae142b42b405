import type { Context, MiddlewareHandler } from 'hono';
import { menusOf } from '../accounts';
import { refusal } from '../replies';
import type { ServiceEnv } from '../requests';
import { businessOf } from '../sales/access';

/** Refuses a report to those who lack its menu; any of the given ones will do. */
export function requireMenu(c: Context<ServiceEnv>, ...paths: string[]): void {
  if (!menusOf(businessOf(c)).some(({ path }) => paths.includes(path))) throw refusal(403);
}

export const menuGuard =
  (...paths: string[]): MiddlewareHandler<ServiceEnv> =>
  async (c, next) => {
    requireMenu(c, ...paths);
    await next();
  };
