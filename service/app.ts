/**
 * The local service: it speaks the service's own protocol over HTTP, for developers and browser tests. It is no
 * part of the app.
 */
import { type Context, Hono } from 'hono';
import { cors } from 'hono/cors';
import { HTTPException } from 'hono/http-exception';
import type { ServiceArea } from '../src/core/config';
import { DevFixtureRefusal } from '../src/core/devFixtures';
import type { Fixture } from '../src/fixtures/register';
import { buyingArea } from './areas/buying';
import { onboardingArea } from './areas/onboarding';
import { drawPicture, publicArea, siteArea } from './areas/public';
import { createReports } from './areas/reports';
import { securityArea } from './areas/security';
import { userArea } from './areas/user';
import { ok, refuse, requireSession, type ServiceContext, type ServiceEnv } from './context';
import { createControl, type LoggedRequest } from './control';
import type { Business } from './state/accounts';
import { createState } from './state/state';
import { serveBuild } from './staticFiles';

const API = '/erp/api';
/** The paths that answer without a bearer token. */
const OPEN_PATHS = [
  /^\/erp\/api\/sec\/(captcha|sentOtp|login|refreshToken)$/,
  /^\/erp\/api\/public\/(app\/version|logo\/[^/]+)$/,
];
const LOCAL_ORIGIN = /^https?:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

export type ServiceOptions = {
  /** The browser build to serve beside the API. */
  buildFolder?: string;
  /** Opens the control area to everyone who can reach the service. */
  control?: boolean;
  log?: (line: string) => void;
};

/** The body of the request, or its query when it has none: what a fixture is called with. */
async function fixtureInput(c: Context): Promise<unknown> {
  const text = await c.req.text();
  if (!text) return c.req.query();
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** One service with nothing remembered yet. */
function createServer(log: (line: string) => void) {
  const state = createState();
  const app = new Hono<ServiceEnv>();

  app.onError((error) => {
    if (error instanceof HTTPException) return error.getResponse();
    if (error instanceof DevFixtureRefusal) return refuse(200, error.message);
    log(String(error.stack ?? error));
    return refuse(500);
  });

  app.use('/erp/*', async (c, next) => {
    const token = c.req.header('authorization')?.replace(/^Bearer /, '');
    c.set('session', token ? state.sessions.sessionOf(token) : undefined);
    return next();
  });
  for (const path of [`${API}/*`, '/erp/image/*']) {
    app.use(path, (c, next) => {
      if (!OPEN_PATHS.some((open) => open.test(c.req.path))) requireSession(c);
      return next();
    });
  }

  const area = (name: ServiceArea) => app.basePath(name === 'root' ? API : `${API}/${name}`);

  function serveFixtures(make: (business: Business) => Fixture[]) {
    const madeFor = new Map<Business, Fixture[]>();
    const fixturesOf = (business: Business) => {
      const fixtures = madeFor.get(business) ?? make(business);
      madeFor.set(business, fixtures);
      return fixtures;
    };
    const [first] = state.accounts.flatMap(({ businesses }) => businesses);
    const routes = first ? fixturesOf(first) : [];
    routes.forEach(({ service, method, path }, index) => {
      let segment = 0;
      const pattern = path.replaceAll('*', () => `:segment${segment++}`);
      const root = service === 'root' ? `${API}/` : `${API}/${service}/`;
      area(service).on(method, `/${pattern}`, async (c) => {
        const fixture = fixturesOf(requireSession(c).business)[index];
        const ownPath = new URL(c.req.url).pathname.slice(root.length);
        return ok((await fixture?.reply(await fixtureInput(c), ownPath)) ?? null);
      });
    });
    return fixturesOf;
  }

  const context: ServiceContext = { state, area, serveFixtures };
  onboardingArea(context);
  securityArea(context);
  userArea(context);
  publicArea(context);
  siteArea(app.basePath('/site/api'), context);
  buyingArea(context);
  app.get('/erp/report/:id', createReports(context));
  app.get('/erp/image/*', drawPicture);
  for (const path of ['/erp/*', '/site/*']) app.all(path, () => refuse(404));
  return { app, state };
}

export function createService({
  buildFolder,
  control: withControl = false,
  log = () => {},
}: ServiceOptions = {}) {
  let server = createServer(log);
  const control = createControl(
    () => server.state,
    () => {
      server = createServer(log);
    },
  );
  const service = new Hono();

  service.use(cors({ origin: (origin) => (LOCAL_ORIGIN.test(origin) ? origin : null), maxAge: 600 }));
  if (withControl) service.route('/control', control.routes);
  service.onError((error) => {
    if (error instanceof HTTPException) return error.getResponse();
    throw error;
  });

  for (const path of ['/erp/*', '/site/*']) {
    service.all(path, async (c) => {
      const at = new Date().toISOString();
      let status = 0;
      try {
        const response = (await control.befall(c)) ?? (await server.app.fetch(c.req.raw, c.env));
        status = response.headers.has('x-hono-already-sent') ? 0 : response.status;
        return response;
      } finally {
        const request: LoggedRequest = { at, method: c.req.method, path: c.req.path, status };
        control.record(request);
        log(`${at.slice(11, 19)} ${request.method} ${request.path} ${status || 'dropped'}`);
      }
    });
  }
  if (buildFolder) service.use(serveBuild(buildFolder));
  return service;
}
