import type { InternalAxiosRequestConfig } from 'axios';
import { api } from '@/core/services';

export type SentRequest = { method: string; url: string; params: unknown; body: unknown };
/** Gives the data of the reply, or a function that fails. */
type Answer = (request: SentRequest) => unknown;

/**
 * Answers the service clients in a test. Keys are the method and the path without its query ("GET order"); a
 * request without an answer fails the test.
 */
export function answerRequests(answers: Record<string, Answer>): SentRequest[] {
  const sent: SentRequest[] = [];
  const adapter = async (config: InternalAxiosRequestConfig) => {
    const request: SentRequest = {
      method: (config.method ?? 'get').toUpperCase(),
      url: config.url ?? '',
      params: config.params,
      body: typeof config.data === 'string' ? JSON.parse(config.data) : config.data,
    };
    sent.push(request);
    const key = `${request.method} ${request.url.split('?')[0]}`;
    const answer = answers[key];
    if (!answer) throw new Error(`No answer for ${key}`);
    const data = JSON.stringify(await answer(request));
    return { data, status: 200, statusText: 'OK', headers: {}, config };
  };
  for (const client of Object.values(api)) client.defaults.adapter = adapter;
  return sent;
}

export const linesOf = (sent: readonly SentRequest[]) => sent.map(({ method, url }) => `${method} ${url}`);
