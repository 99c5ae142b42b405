import { createDevFixtureRegistry } from '@/core/http/devFixtures';
import type { Fixture } from '@/fixtures/register';
import { answerRequests, type SentRequest } from './server';

/**
 * Answers all service clients as the preview does: replies that nobody has made for a test. `answer` sees each request
 * first, and may refuse it or change its reply. What the preview doesn't know it takes with an empty one.
 */
export function servePreview(
  fixtures: readonly Fixture[],
  answer: (reply: () => unknown, request: SentRequest) => unknown = (reply) => reply(),
) {
  const registry = createDevFixtureRegistry(true);
  for (const { service, method, path, reply } of fixtures) registry.register(service, method, path, reply);
  const areas = [...new Set(fixtures.map(({ service }) => service))];
  /** What it says to "GET order", also without anybody's screen. */
  function ask(request: string, input?: unknown): unknown {
    const [method = '', path = ''] = request.split(' ');
    const reply = areas.map((area) => registry.matching(area, method, path)).find((one) => one);
    return reply?.(input, path) ?? null;
  }
  const reply = (request: SentRequest) => {
    const { method, url, body, params } = request;
    return answer(() => ask(`${method} ${url.split('?')[0]}`, body ?? params ?? {}), request);
  };
  return { ask, sent: answerRequests(new Proxy({}, { get: () => reply })) };
}
