/*
 * Answers HTTP requests from fixture lists made separately for each business. `serve` collects the
 * makers of such lists; the first request of a business turns its lists into two registries, which
 * are kept for the later ones. A maker therefore has to be served before that first request to be
 * heard. `answer` tries the request against the registries and refuses with 404 when nothing
 * matches.
 */
import { createDevFixtureRegistry } from '../src/core/http/devFixtures';
import type { Fixture } from '../src/fixtures/register';
import type { Business } from './accounts';
import { ok, refuse } from './replies';
import { type Asked, bodyOf, requireSession } from './requests';

type Make = (business: Business) => readonly Fixture[];

/** A registry of the app's own kind for each business, which answers over HTTP. */
export function createFixtureServer(root: string) {
  const lists: Make[] = [];
  const registries = new Map<Business, ReturnType<typeof registriesOf>>();

  /** A fixture whose path holds a query is asked with the query, the others without. */
  function registriesOf(business: Business) {
    const [plain, queried] = [createDevFixtureRegistry(true), createDevFixtureRegistry(true)];
    for (const { service, method, path, reply } of lists.flatMap((fixturesOf) => fixturesOf(business))) {
      (path.includes('?') ? queried : plain).register(service, method, path, reply);
    }
    return { plain, queried };
  }

  return {
    serve(make: Make) {
      const madeFor = new Map<Business, readonly Fixture[]>();
      const fixturesOf = (business: Business) => {
        // Made once for a business, so its registries and whoever calls the returned function work
        // on the same fixtures.
        const fixtures = madeFor.get(business) ?? make(business);
        madeFor.set(business, fixtures);
        return fixtures;
      };
      lists.push(fixturesOf);
      return fixturesOf;
    },
    async answer(c: Asked): Promise<Response> {
      const { business } = requireSession(c);
      const known = registries.get(business) ?? registriesOf(business);
      registries.set(business, known);
      const { pathname, search } = new URL(c.req.url);
      const path = pathname.slice(root.length + 1);
      const [service = '', ...rest] = path.split('/');
      // The first match wins: the service's own paths come before those under `root`, and a path
      // with its query before the bare one. `sal/home/x?a=1` is tried as `home/x?a=1` of `sal`
      // first, and as the whole path of `root` third.
      const candidates = [
        { registry: known.queried, service, path: rest.join('/') + search },
        { registry: known.plain, service, path: rest.join('/') },
        { registry: known.queried, service: 'root', path: path + search },
        { registry: known.plain, service: 'root', path },
      ];
      for (const { registry, service: name, path: own } of candidates) {
        const fixture = registry.matching(name, c.req.method, own);
        // The query parameters stand in when `bodyOf` yields nothing, and a fixture that returns
        // undefined is answered with null.
        if (fixture) return ok((await fixture((await bodyOf(c)) ?? c.req.query(), own)) ?? null);
      }
      return refuse(404);
    },
  };
}
