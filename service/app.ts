/**
 * The local service: it speaks the service's own protocol over HTTP, for developers and browser tests. It is no
 * part of the app.
 */
import { Hono } from 'hono';
import { cors } from 'hono/cors';
import { HTTPException } from 'hono/http-exception';
import { DevFixtureRefusal } from '../src/core/http/devFixtures';
import { AREAS } from './areas';
import type { ServiceContext } from './context';
import { createControl, type LoggedRequest } from './control';
import { createFixtureServer } from './fixtures';
import { refuse } from './replies';
import { requireSession, type ServiceEnv } from './requests';
import { createState } from './state';
import { serveBuild } from './staticFiles';
import { createUploads } from './uploads';

/**
 * The other paths are built from this prefix, while `OPEN_PATHS` spells it out again, so a new
 * prefix has to be written in both places.
 */
const API = '/erp/api';
/** The paths that answer without a bearer token. */
const OPEN_PATHS = [
  /^\/erp\/api\/sec\/(captcha|sentOtp|login|refreshToken)$/,
  /^\/erp\/api\/public\/(app\/version|logo\/[^/]+)$/,
];
const LOCAL_ORIGIN = /^https?:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

type ServiceOptions = {
  /** The browser build to serve beside the API. */
  buildFolder?: string;
  /** Opens the control area to everyone who can reach the service. */
  control?: boolean;
  /** How many items a store offers at most: with few, a service is made several times faster. */
  storeSize?: number;
  log?: (line: string) => void;
};

/** One service with nothing remembered yet. */
function createServer({ storeSize, log = () => {} }: ServiceOptions) {
  const state = createState();
  const uploads = createUploads();
  const app = new Hono<ServiceEnv>();

  // A thrown `HTTPException` brings its own response. A fixture refusal goes out with HTTP status
  // 200 and its message. Whatever else is thrown is logged with its stack and answered with 500.
  app.onError((error) => {
    if (error instanceof HTTPException) return error.getResponse();
    if (error instanceof DevFixtureRefusal) return refuse(200, error.message);
    log(String(error.stack ?? error));
    return refuse(500);
  });

  app.use(async (c, next) => {
    // `context` is declared further down, which works because this runs only once a request
    // arrives, after `createServer` has finished.
    c.set('service', context);
    c.set('uploads', uploads);
    const token = c.req.header('authorization')?.replace(/^Bearer /, '');
    c.set('session', token ? state.sessions.sessionOf(token) : undefined);
    return next();
  });
  for (const path of [`${API}/*`, '/erp/image/*']) {
    app.use(path, (c, next) => {
      // The result of `requireSession` is dropped, so a request without a session is stopped only
      // by what that function throws.
      if (!OPEN_PATHS.some((open) => open.test(c.req.path))) requireSession(c);
      return next();
    });
  }

  const fixtures = createFixtureServer(API);
  const made = new Map<unknown, unknown>();
  const context: ServiceContext = {
    state,
    storeSize,
    app,
    area: (name) => app.basePath(name === 'root' ? API : `${API}/${name}`),
    use: <T>(create: (context: ServiceContext) => T) => {
      // Keyed by the function itself: a named `create` runs once per server, while an inline arrow
      // would build new state on each call. `has` also remembers a result of `undefined`.
      if (!made.has(create)) made.set(create, create(context));
      return made.get(create) as T;
    },
    serveFixtures: fixtures.serve,
    control: app.basePath('/control'),
  };
  // Hono tries routes in the order they are added, so the areas come first, then the fixtures,
  // then the 404.
  for (const add of AREAS) add(context);
  app.all(`${API}/*`, fixtures.answer);
  app.all('*', () => refuse(404));
  return { app, state };
}

export function createService(options: ServiceOptions = {}) {
  const { buildFolder, control: withControl = false, log = () => {} } = options;
  // The control area gets a getter and a setter instead of the server itself, so after a reset
  // both it and the routes below use the new one.
  let server = createServer(options);
  const control = createControl(
    () => server.state,
    () => {
      server = createServer(options);
    },
  );
  const service = new Hono();

  service.use(cors({ origin: (origin) => (LOCAL_ORIGIN.test(origin) ? origin : null), maxAge: 600 }));
  if (withControl) {
    service.route('/control', control.routes);
    service.all('/control/*', (c) => server.app.fetch(c.req.raw, c.env));
  }
  service.onError((error) => {
    if (error instanceof HTTPException) return error.getResponse();
    throw error;
  });

  for (const path of ['/erp/*', '/site/*']) {
    service.all(path, async (c) => {
      const at = new Date().toISOString();
      let status = 0;
      try {
        const response = await control.befall(c, async () => server.app.fetch(c.req.raw, c.env));
        // A response with this header has already been written to the socket by hand. It counts as
        // status 0, which the log shows as `dropped`.
        status = response.headers.has('x-hono-already-sent') ? 0 : response.status;
        return response;
      } finally {
        // Runs after a throw too, so a failed request is also recorded, with status 0. The log
        // takes only the time from the ISO text: `2024-05-01T08:30:05.123Z` gives `08:30:05`, in
        // UTC.
        const request: LoggedRequest = { at, method: c.req.method, path: c.req.path, status };
        control.record(request);
        log(`${at.slice(11, 19)} ${request.method} ${request.path} ${status || 'dropped'}`);
      }
    });
  }
  if (buildFolder) service.use(serveBuild(buildFolder));
  return service;
}
