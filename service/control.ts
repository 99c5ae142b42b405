/**
 * The switches for developers and tests. They exist only in a service started with control on:
 *
 *     GET  /control/state     what the service remembers: codes, captcha, devices, registrations, request log
 *     POST /control/rules     { path, method?, status?, description?, data?, delayMs?, drop?, lose?, times? }: what befalls
 *                             the next `times` (1) matching requests; `*` in the path stands for any text, `data`
 *                             is the reply that they get; `lose` does the work, but its answer never arrives
 *     POST /control/tokens    { expireAccess?, revokeRefresh?, lifetimeSeconds? }
 *     POST /control/version   fields laid over the version policy, {} for one that offers an update
 *     POST /control/reset     forgets everything
 *
 * The areas add endpoints of their own.
 */
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import { type Context, Hono } from 'hono';
import { ONBOARDING_REQUIRED_FALLBACK } from '../src/core/http/envelope';
import type { AppVersionReply } from '../src/fixtures/appUpdate';
import { ok, refusal, refuse } from './replies';
import { readBody, type ServiceEnv } from './requests';
import type { State } from './state';

const BREAK_AFTER_MS = 50;

type Rule = {
  path: string;
  method: string;
  status: number;
  description: string;
  data: unknown;
  delayMs: number;
  drop: boolean;
  lose: boolean;
  times: number;
};

export type LoggedRequest = { at: string; method: string; path: string; status: number };

function matches(pattern: string, path: string): boolean {
  const parts = pattern.split('*').map((part) => part.replace(/[.+?^${}()|[\]\\]/g, '\\$&'));
  return new RegExp(`^${parts.join('.*')}$`).test(path);
}

function refusalOf({ status, description }: Partial<Rule> & { status: number }): Response {
  if (status !== 428) return refuse(status, description);
  const detail = description ?? ONBOARDING_REQUIRED_FALLBACK;
  return refuse(status, detail, { title: 'OnboardingRequiredException', detail });
}

/** Breaks the connection as a lost network does. Without a real one (a test's direct request) it fails likewise. */
function drop(c: Context): Response {
  const { incoming } = (c.env ?? {}) as { incoming?: { socket: { destroy(): void } } };
  if (!incoming) throw new TypeError('connection dropped');
  incoming.socket.destroy();
  return RESPONSE_ALREADY_SENT;
}

/**
 * Breaks off in the middle of an answer. Without its head a browser would send the request once more by itself, and
 * the work would be done twice.
 */
function breakOff(): Response {
  const body = new ReadableStream<Uint8Array>({
    start(answer) {
      answer.enqueue(new TextEncoder().encode('{'));
      setTimeout(() => answer.error(new TypeError('connection dropped')), BREAK_AFTER_MS);
    },
  });
  return new Response(body, { headers: { 'content-type': 'application/json' } });
}

export function createControl(state: () => State, reset: () => void) {
  let rules: (Partial<Rule> & { path: string; times: number })[] = [];
  let log: LoggedRequest[] = [];
  const routes = new Hono<ServiceEnv>();

  routes.get('state', () => {
    const { codes, devices, registrations } = state();
    return ok({
      captcha: codes.lastCaptcha(),
      codes: codes.sentCodes(),
      devices: [...devices.values()],
      registrations,
      log,
    });
  });
  routes.post('rules', async (c) => {
    const { path, times = 1, ...effect } = await readBody<Rule>(c);
    if (!path) throw refusal(400, 'A rule needs a path.');
    rules.push({ path, times, ...effect });
    return ok();
  });
  routes.post('tokens', async (c) => {
    const { sessions } = state();
    const body = await readBody<{ expireAccess: boolean; revokeRefresh: boolean; lifetimeSeconds: number }>(
      c,
    );
    if (body.expireAccess) sessions.expireAccessTokens();
    if (body.revokeRefresh) sessions.revokeRefreshTokens();
    if (body.lifetimeSeconds !== undefined) sessions.setLifetime(body.lifetimeSeconds);
    return ok();
  });
  routes.post('version', async (c) => {
    state().versionPolicy = await readBody<AppVersionReply>(c);
    return ok();
  });
  routes.post('reset', () => {
    rules = [];
    log = [];
    reset();
    return ok();
  });

  return {
    routes,
    record: (request: LoggedRequest) => log.push(request),
    /** What a rule makes of the request, which `answer` answers when nothing befalls it. */
    async befall(c: Context, answer: () => Promise<Response>): Promise<Response> {
      const rule = rules.find(
        ({ path, method }) => matches(path, c.req.path) && (!method || method.toUpperCase() === c.req.method),
      );
      if (!rule) return answer();
      rule.times -= 1;
      if (rule.times <= 0) rules = rules.filter((other) => other !== rule);
      if (rule.delayMs) await new Promise((resolve) => setTimeout(resolve, rule.delayMs));
      if (rule.drop) return drop(c);
      if (rule.lose) {
        await answer();
        return breakOff();
      }
      if (rule.data !== undefined) return ok(rule.data);
      return rule.status ? refusalOf({ ...rule, status: rule.status }) : answer();
    },
  };
}
