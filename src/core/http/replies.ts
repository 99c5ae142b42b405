import type { AxiosInstance, AxiosRequestConfig } from 'axios';
import { hasServerMessage } from './envelope';

/** The rows of a reply without the empty ones. A reply that is no list has none. */
export const arrayOf = <Row>(reply: unknown): Row[] =>
  Array.isArray(reply) ? reply.filter((row) => row != null) : [];

/** A list comes as an array, or as the `list` of a record. */
export const listOf = <Row>(reply: unknown): Row[] =>
  arrayOf(Array.isArray(reply) ? reply : (reply as { list?: unknown } | null | undefined)?.list);

/** Rows that shift between two pages come twice: the first of each key counts. */
export function uniqueRows<Row>(rows: readonly Row[], keyOf: (row: Row) => string): Row[] {
  const seen = new Set<string>();
  return rows.filter((row) => {
    const key = keyOf(row);
    if (seen.has(key)) return false;
    seen.add(key);
    return true;
  });
}

type QueryEntry = readonly [name: string, value: string | readonly string[] | null | undefined];

/** A query in which a list repeats its name, and entries without a value are left out. */
export function queryString(entries: readonly QueryEntry[]): string {
  const query = new URLSearchParams();
  for (const [name, value] of entries) {
    for (const one of typeof value === 'string' ? [value] : (value ?? [])) query.append(name, one);
  }
  return query.toString();
}

/**
 * Tells whether a reply brought a message of the server. The client has shown that one, so the caller shows none. Send
 * the request with `config`, and ask `hadMessage` after it.
 */
export function messageProbe(client: AxiosInstance): {
  config: Pick<AxiosRequestConfig, 'transformResponse'>;
  hadMessage: () => boolean;
} {
  let hadMessage = false;
  return {
    config: {
      // The envelope is whole only here: the client unwraps it afterwards.
      transformResponse: [
        ...[client.defaults.transformResponse ?? []].flat(),
        (reply: unknown) => {
          hadMessage = hasServerMessage(reply);
          return reply;
        },
      ],
    },
    hadMessage: () => hadMessage,
  };
}
