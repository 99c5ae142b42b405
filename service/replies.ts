import { randomUUID } from 'node:crypto';
import { HTTPException } from 'hono/http-exception';
import { FALLBACK_MESSAGES, kindFromStatus } from '../src/core/http/envelope';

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

/** A refusal of what was asked, with its reason. */
export const no = (text: string) => refusal(400, text);
