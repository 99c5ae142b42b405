/**
 * The app's own writes against the local service, in one process and over a network that the test commands. A
 * colleague works in the same business meanwhile.
 */
import axios, { AxiosError, type InternalAxiosRequestConfig } from 'axios';
import { ApiError } from '@/core/http/envelope';
import { api } from '@/core/http/services';
import { sessionStore } from '@/core/session/session';
import { createAccounts, SELLER } from '../accounts';
import { createService } from '../app';
import { createTestClient } from '../testClient';

/**
 * What befalls the next request that writes: its answer is lost, the whole network with it, it is refused, or it is
 * given up by the phone and arrives afterwards.
 */
export type Fate = 'lost' | 'cut' | 'busy' | 'late';

/** Enough for whatever a test does; a world is made for each. */
const STORE_SIZE = 600;

const matches = (pattern: string, request: string) =>
  new RegExp(
    `^${pattern
      .split('*')
      .map((part) => part.replace(/[.+?^${}()|[\]\\]/g, '\\$&'))
      .join('[^/]+')}$`,
  ).test(request);

/** A network of its own: what befalls a request is up to it. */
export type Network = {
  read: <Reply>(ask: () => Reply | Promise<Reply>) => Promise<Reply>;
  write: <Reply>(act: () => Reply | Promise<Reply>) => Promise<Reply>;
};

/** As the client of the services is told of a failure. */
function failureOf(error: unknown, config: InternalAxiosRequestConfig): unknown {
  if (!(error instanceof ApiError)) return error;
  if (error.kind === 'timeout') return new AxiosError('timeout', AxiosError.ECONNABORTED, config);
  if (!error.status) return new AxiosError('Network Error', AxiosError.ERR_NETWORK, config);
  const reply = { config, data: '{}', status: error.status, statusText: '', headers: {} };
  return new AxiosError('Refused', AxiosError.ERR_BAD_REQUEST, config, null, reply);
}

export async function createWorld(mobileNumber = SELLER, colleagueNumber = mobileNumber, network?: Network) {
  const service = createService({ control: true, storeSize: STORE_SIZE });
  const client = createTestClient(service);
  const accessToken = (await client.tokenOf(mobileNumber)) ?? '';
  const colleague = await client.signIn(colleagueNumber);
  const [business] = createAccounts().find((one) => one.mobileNumber === mobileNumber)?.businesses ?? [];
  if (!business) throw new Error(`Nobody has the number ${mobileNumber}.`);
  sessionStore.set({
    status: 'signedIn',
    tokens: { accessToken, refreshToken: null, expiresAt: Number.POSITIVE_INFINITY },
    profile: business,
    user: null,
  });

  let isConnected = true;
  let due: { fate: Fate; writes: readonly string[]; skip: number } | null = null;
  let arriveLate = async (): Promise<unknown> => undefined;
  /** Every request that got through, as "POST fin/credit". */
  const arrived: string[] = [];

  async function send(config: InternalAxiosRequestConfig) {
    const lost = () => new AxiosError('Network Error', AxiosError.ERR_NETWORK, config);
    if (!isConnected) throw lost();
    const url = new URL(axios.getUri(config));
    const path = url.pathname.replace(/^\/erp\/api\//, '');
    const request = `${(config.method ?? 'get').toUpperCase()} ${decodeURIComponent(path)}`;

    let fate: Fate | undefined;
    if (due?.writes.some((pattern) => matches(pattern, request)) && due.skip-- === 0) {
      fate = due.fate;
      due = null;
    }
    let answer = { response: new Response(null, { status: 503 }), data: '{}' };
    if (fate !== 'busy') {
      const headers: Record<string, string> = {};
      for (const [name, value] of Object.entries(config.headers.toJSON())) {
        // A form names its own boundary.
        if (!(config.data instanceof FormData && /^content-type$/i.test(name))) headers[name] = String(value);
      }
      const arrive = async () => {
        arrived.push(request);
        const response = await service.request(url.pathname + url.search, {
          method: config.method?.toUpperCase(),
          headers,
          body: config.data,
        });
        return { response, data: await response.text() };
      };
      if (fate === 'late') {
        arriveLate = arrive;
        throw new AxiosError('timeout', AxiosError.ECONNABORTED, config);
      }
      const isWrite = config.method !== 'get' && path !== 'sec/check';
      answer = network
        ? await network[isWrite ? 'write' : 'read'](arrive).catch((error) => {
            throw failureOf(error, config);
          })
        : await arrive();
    }
    if (fate === 'cut') isConnected = false;
    if (fate === 'cut' || fate === 'lost') throw lost();

    const { response, data } = answer;
    const reply = {
      config,
      data,
      status: response.status,
      statusText: response.statusText,
      headers: Object.fromEntries(response.headers),
    };
    if (response.ok) return reply;
    throw new AxiosError('Refused', AxiosError.ERR_BAD_REQUEST, config, null, reply);
  }
  for (const one of Object.values(api)) one.defaults.adapter = send;

  return {
    /** Asks the service as a colleague, who has a network of their own. */
    colleague,
    business,
    arrived,
    /** Befalls the request that matches one of `writes`, after `skip` others that do. */
    befall(fate: Fate, writes: readonly string[], skip = 0) {
      due = { fate, writes, skip };
    },
    /** Whether it has befallen one. */
    hasBefallen: () => due === null,
    /** What the phone has given up gets there after all. */
    arriveLate: () => arriveLate(),
    reconnect() {
      isConnected = true;
    },
    countOf: (writes: readonly string[]) =>
      arrived.filter((request) => writes.some((pattern) => matches(pattern, request))).length,
  };
}

export type World = Awaited<ReturnType<typeof createWorld>>;
