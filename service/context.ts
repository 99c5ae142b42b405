/**
 * What an area of the service is made of. An area is a function in `service/areas/` that gets the
 * `ServiceContext` and registers its routes:
 *
 *     export function stockArea({ area, serveFixtures }: ServiceContext) {
 *       serveFixtures(stockFixtures);                       // replies that src/fixtures has
 *       area('inv').post('count/:id', async (c) => {        // and what they lack
 *         const { quantity } = await readBody<{ quantity: number }>(c);
 *         if (!quantity) return refuse(400, 'تعداد را وارد کنید');
 *         const { business } = requireSession(c);
 *         return ok(keep(business, c.req.param('id'), quantity));
 *       });
 *     }
 *
 * Every path wants a bearer token unless `OPEN_PATHS` in app.ts names it. Of two routes for the same path the
 * one registered first answers. Whatever an area remembers lives inside its function, so that each service,
 * and each reset, starts afresh.
 */
import { randomUUID } from 'node:crypto';
import type { Context, Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import type { ServiceArea } from '../src/core/config';
import { FALLBACK_MESSAGES, kindFromStatus } from '../src/core/envelope';
import type { Fixture } from '../src/fixtures/register';
import type { Business } from './state/accounts';
import type { Session, State } from './state/state';

export type ServiceEnv = { Variables: { session?: Session } };

export type ServiceContext = {
  state: State;
  /** The routes of one service area, relative to its root. */
  area: (name: ServiceArea) => Hono<ServiceEnv>;
  /**
   * Answers from the lists of `src/fixtures`. `make` is called once for each business, so each keeps a state of
   * its own; to share one state among all, make the list beforehand and give `() => list`. The paths must be the
   * same for every business. Gives the list that answers a business.
   */
  serveFixtures: (make: (business: Business) => Fixture[]) => (business: Business) => Fixture[];
};

/** A reply that succeeded, with the text of a notice for the user when there is one. */
export const ok = (data: unknown = null, description?: string): Response =>
  Response.json({ success: true, data, message: description ? { description } : null });

/** A refusal; status 200 gives an envelope that failed inside a successful reply. */
export const refuse = (
  status: number,
  description = FALLBACK_MESSAGES[kindFromStatus(status)],
  data: object = {},
): Response =>
  Response.json(
    {
      success: false,
      data: { traceId: randomUUID(), ...data },
      message: { description, color: 'error' },
    },
    { status },
  );

/** The same refusal, to be thrown from inside a helper. */
export const refusal = (status: 400 | 401 | 403 | 404, description?: string) =>
  new HTTPException(status, { res: refuse(status, description) });

export function requireSession(c: Context<ServiceEnv>): Session {
  const session = c.get('session');
  if (!session) throw refusal(401);
  return session;
}

/** The JSON body as a record whose fields may be missing. */
export async function readBody<T extends object = Record<string, unknown>>(c: Context): Promise<Partial<T>> {
  const text = await c.req.text();
  if (!text) return {};
  try {
    const body: unknown = JSON.parse(text);
    if (body && typeof body === 'object') return body;
  } catch {}
  throw refusal(400);
}
