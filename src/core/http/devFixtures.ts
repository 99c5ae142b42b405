/*
 * Keeps mock replies in a map and offers an axios adapter that answers requests from it instead of
 * the network. The adapter finds the fixture, waits a moment, runs it and wraps what it gives in
 * the same kind of envelope that `unwrap` takes apart. The registry shared by the app is built at
 * the end with the preview mode off, so registering there stores nothing and lookups find nothing.
 */
import { type AxiosAdapter, AxiosError, AxiosHeaders, type AxiosResponse } from 'axios';

/** Off for good: the preview mode, in which the app would answer its own requests from mock replies. */
const DEV_PREVIEW_ENABLED: boolean = false;
const REPLY_DELAY_MS = 300;
const NO_FIXTURE_MESSAGE = 'برای این بخش دادهٔ نمایشی تعریف نشده است.';

export const DEV_PREVIEW_TOKEN = 'xat-glimmer';

export type DevFixture = (input: unknown, path: string) => unknown;

/** Raised by a fixture that answers with a refusal; the text is the description that the user sees. */
export class DevFixtureRefusal extends Error {}

export type DevFixtureRegistry = {
  register(service: string, method: string, path: string, fixture: DevFixture): void;
  /** What was registered under this very path. */
  fixtureOf(service: string, method: string, path: string): DevFixture | undefined;
  /** What answers a request: a fixture of this very path, else the first whose pattern it suits. */
  matching(service: string, method: string, path: string): DevFixture | undefined;
  adapter(service: string): AxiosAdapter;
};

/**
 * Methods match in either case, but paths must be registered without a leading slash: the adapter
 * strips it from the request before the lookup.
 */
const keyOf = (service: string, method: string, path: string) => `${service} ${method.toUpperCase()} ${path}`;

function patternOf(key: string): RegExp {
  const literal = key.split('*').map((part) => part.replace(/[.+?^${}()|[\]\\]/g, '\\$&'));
  return new RegExp(`^${literal.join('[^/]+')}$`);
}

function parseBody(body: unknown): unknown {
  if (typeof body !== 'string') return body;
  try {
    return JSON.parse(body);
  } catch {
    return body;
  }
}

/**
 * The JSON round trip gives each reply its own copy, so a client that changes a reply in place
 * leaves the fixture's data alone. `undefined` has to be caught first, because it has no JSON text
 * to parse.
 */
const envelope = (success: boolean, data: unknown, description?: string) => ({
  success,
  data: data === undefined ? null : JSON.parse(JSON.stringify(data)),
  message: description === undefined ? null : { description },
});

export function createDevFixtureRegistry(enabled: boolean): DevFixtureRegistry {
  const fixtures = new Map<string, DevFixture>();

  function matching(service: string, method: string, path: string): DevFixture | undefined {
    const key = keyOf(service, method, path);
    const exact = fixtures.get(key);
    if (exact) return exact;
    // A map runs in order of insertion, so where several patterns suit a request, the one
    // registered first answers.
    for (const [pattern, fixture] of fixtures) {
      if (pattern.includes('*') && patternOf(pattern).test(key)) return fixture;
    }
    return undefined;
  }

  return {
    register(service, method, path, fixture) {
      if (enabled) fixtures.set(keyOf(service, method, path), fixture);
    },
    fixtureOf: (service, method, path) => fixtures.get(keyOf(service, method, path)),
    matching,
    adapter: (service) => async (config) => {
      const path = (config.url ?? '').replace(/^\/+/, '');
      const fixture = matching(service, config.method ?? 'GET', path);
      await new Promise((resolve) => setTimeout(resolve, REPLY_DELAY_MS));
      const reply = (status: number, statusText: string, data: unknown): AxiosResponse => ({
        status,
        statusText,
        data,
        headers: new AxiosHeaders(),
        config,
      });
      if (!fixture) {
        const response = reply(503, 'Service Unavailable', envelope(false, null, NO_FIXTURE_MESSAGE));
        // An adapter has to reject bad statuses itself. The response goes along in the error, so
        // callers can read the 503 and the envelope from it.
        throw new AxiosError('Dev preview: no fixture', AxiosError.ERR_BAD_RESPONSE, config, null, response);
      }
      try {
        // A request without a body, such as a GET, hands its query parameters to the fixture
        // instead.
        const body = parseBody(config.data) ?? config.params;
        return reply(200, 'OK', envelope(true, await fixture(body, path)));
      } catch (error) {
        // A refusal arrives as status 200 with `success: false`, so the envelope tells of it and
        // not the status. Other errors reject the request as they are.
        if (error instanceof DevFixtureRefusal) return reply(200, 'OK', envelope(false, null, error.message));
        throw error;
      }
    },
  };
}

const registry = createDevFixtureRegistry(DEV_PREVIEW_ENABLED);

/**
 * These work apart from the registry object, since its methods rely on the closure and not on
 * `this`.
 */
export const registerDevFixture = registry.register;
export const devFixtureOf = registry.fixtureOf;
export const devPreviewAdapter = registry.adapter;
export const isDevPreviewToken = (token: string) => DEV_PREVIEW_ENABLED && token === DEV_PREVIEW_TOKEN;
