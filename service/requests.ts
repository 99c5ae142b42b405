import type { Context, Next } from 'hono';
import { toLatinDigits } from '../src/core/text/digits';
import type { ServiceContext } from './context';
import { ok, refusal } from './replies';
import type { Session } from './state';
import type { Uploads } from './uploads';

export type ServiceEnv = {
  Variables: { service: ServiceContext; session?: Session; uploads: Uploads; body?: unknown };
};

/** A request, with the service that answers it. */
export type Asked = Context<ServiceEnv>;

/** Answers about what the path names by its id. What `find` doesn't know goes on to the next route. */
export const about =
  <Found>(find: (c: Asked, id: unknown) => Found | undefined, answer: (found: Found) => unknown) =>
  (c: Asked, next: Next) => {
    const found = find(c, c.req.param('id'));
    return found ? ok(answer(found)) : next();
  };

export function requireSession(c: Asked): Session {
  const session = c.get('session');
  if (!session) throw refusal(401);
  return session;
}

/** In a form each file is kept, and its field then holds the server path. */
async function formOf(c: Asked): Promise<Record<string, unknown>> {
  const fields: Record<string, unknown> = {};
  for (const [name, value] of await c.req.formData()) {
    const own = typeof value === 'string' ? value : await c.get('uploads').keep(value);
    fields[name] = name in fields ? [fields[name], own].flat() : own;
  }
  return fields;
}

/** The body as it was sent: JSON, a form or text; nothing when there is none. However many ask, it is read once. */
export async function bodyOf(c: Asked): Promise<unknown> {
  const known = c.get('body');
  if (known !== undefined) return known;
  let body: unknown;
  if (c.req.header('content-type')?.startsWith('multipart/form-data')) {
    body = await formOf(c).catch(() => {
      throw refusal(400);
    });
  } else {
    const text = await c.req.text();
    try {
      body = text ? JSON.parse(text) : undefined;
    } catch {
      body = text;
    }
  }
  c.set('body', body);
  return body;
}

/** The body as a record whose fields may be missing. */
export async function readBody<T extends object = Record<string, unknown>>(c: Asked): Promise<Partial<T>> {
  const body = await bodyOf(c);
  if (body === undefined) return {};
  if (body && typeof body === 'object') return body;
  throw refusal(400);
}

/** A code or number as it is kept, whichever digits it was typed in. */
export const codeOf = (value: unknown) => toLatinDigits(textOf(value));

/** A field of a body as a text; empty when it is none. */
export const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '');
