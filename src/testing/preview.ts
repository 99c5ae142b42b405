import type { ServiceArea } from '@/core/config';
import { createDevFixtureRegistry } from '@/core/http/devFixtures';
import type { Fixture } from '@/fixtures/register';
import { answerRequests, type SentRequest } from './server';

/**
 * Answers all service clients as the preview does: replies that nobody has made for a test. `answer` sees each request
 * first, and may refuse it or change its reply. A write that the preview doesn't know it takes with an empty one.
 */
export function servePreview(
  fixtures: readonly Fixture[],
  answer: (reply: () => unknown, request: SentRequest) => unknown = (reply) => reply(),
) {
  const registry = createDevFixtureRegistry(true);
  for (const { service, method, path, reply } of fixtures) registry.register(service, method, path, reply);
  const all = [...new Set(fixtures.map(({ service }) => service))];
  /** What it says to "GET order", also without anybody's screen. */
  function ask(request: string, input?: unknown, areas: readonly ServiceArea[] = all): unknown {
    const [method = '', path = ''] = request.split(' ');
    // Some replies are for one query alone.
    const [reply] = [path, path.split('?')[0] ?? ''].flatMap((one) =>
      areas.flatMap((area) => registry.matching(area, method, one) ?? []),
    );
    if (!reply && method === 'GET') throw new Error(`The preview has no reply to ${request}.`);
    return reply?.(input, path) ?? null;
  }
  const reply = (request: SentRequest) => {
    const { area, method, url, body, params } = request;
    return answer(() => ask(`${method} ${url}`, body ?? params ?? {}, [area]), request);
  };
  return { ask, sent: answerRequests(new Proxy({}, { get: () => reply })) };
}
