import type { AxiosInstance, InternalAxiosRequestConfig } from 'axios';
import type { ServiceArea } from '@/core/config';
import { api } from '@/core/http/services';

export type SentRequest = { area: ServiceArea; method: string; url: string; params: unknown; body: unknown };
/** Gives the data of the reply, or a function that fails. */
type Answer = (request: SentRequest) => unknown;

const replyTo = (config: InternalAxiosRequestConfig, data: unknown) => ({
  config,
  data,
  status: 200,
  statusText: 'OK',
  headers: {},
});

const bodyOf = ({ data }: InternalAxiosRequestConfig) => (typeof data === 'string' ? JSON.parse(data) : data);

/** A write that got lost asks for this until it is answered, and would keep Jest from ending. */
const BY_ITSELF: Record<string, Answer> = { 'POST check': () => ({}) };

/**
 * Answers all service clients. Keys are the method and the path without its query ("GET order"); a request
 * without an answer fails the test, and an answer that throws is a lost connection.
 */
export function answerRequests(answers: Record<string, Answer>): SentRequest[] {
  const sent: SentRequest[] = [];
  const adapterOf = (area: ServiceArea) => async (config: InternalAxiosRequestConfig) => {
    const request: SentRequest = {
      area,
      method: (config.method ?? 'get').toUpperCase(),
      url: config.url ?? '',
      params: config.params,
      body: bodyOf(config),
    };
    sent.push(request);
    const key = `${request.method} ${request.url.split('?')[0]}`;
    const answer = answers[key] ?? BY_ITSELF[key];
    if (!answer) throw new Error(`No answer for ${key}`);
    return replyTo(config, JSON.stringify(await answer(request)));
  };
  for (const area of Object.keys(api) as ServiceArea[]) api[area].defaults.adapter = adapterOf(area);
  return sent;
}

export const linesOf = (sent: readonly SentRequest[]) => sent.map(({ method, url }) => `${method} ${url}`);

/** The bodies of what was to change something. */
export const writesOf = (sent: readonly SentRequest[]) =>
  sent.filter(({ method }) => method !== 'GET').map(({ body }) => body);

type Replies = Record<string, (body: Record<string, unknown>) => unknown>;

/**
 * Answers one service client by path, and gives the bodies sent to each path. A reply that throws is a refusal
 * by the service; a path without a reply gets an empty one.
 */
export function answerClient(client: AxiosInstance, replies: Replies): Record<string, unknown[]> {
  const sent: Record<string, unknown[]> = {};
  client.defaults.adapter = async (config: InternalAxiosRequestConfig) => {
    const path = config.url ?? '';
    const body = bodyOf(config) ?? {};
    sent[path] = [...(sent[path] ?? []), body];
    try {
      return replyTo(config, { success: true, data: (await replies[path]?.(body)) ?? null });
    } catch (error) {
      return replyTo(config, { success: false, message: { description: (error as Error).message } });
    }
  };
  return sent;
}
