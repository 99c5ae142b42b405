/** Streams an answer event by event. Whoever stops listening keeps what came; so does the history. */
import type { SseEvent } from '../../src/features/assistant/protocol/records';
import { frameOf, textEvents } from '../../src/fixtures/assistant';
import { type Conversation, event, type Reply } from './conversations';

type Pace = { wordMs: number; eventMs: number };
export const PACE: Pace = { wordMs: 25, eventMs: 350 };

/** How an answer ends: as it should, with a failure that the service tells, or with the connection. */
export type Ending = { fail?: string; breaks?: boolean };

export const eventsOf = (
  conversationId: string,
  { tool, text = '', events = [] }: Reply,
  { fail }: Ending,
) => [
  event('session', { session_id: conversationId }),
  ...(tool ? [event('tool', { name: tool })] : []),
  ...textEvents(text),
  ...events,
  fail ? event('error', { message: fail, reason: 'dev' }) : event('done', {}),
];

const UNKEPT = new Set<SseEvent['event']>(['session', 'tool', 'delta', 'done', 'error']);

export function streamEvents(
  events: readonly SseEvent[],
  message: Conversation['messages'][number],
  { wordMs, eventMs }: Pace,
  { breaks }: Ending,
): Response {
  const encoder = new TextEncoder();
  let isLeft = false;
  const body = new ReadableStream<Uint8Array>({
    async start(stream) {
      for (const one of breaks ? events.slice(0, -1) : events) {
        const pause = one.event === 'delta' ? wordMs : eventMs;
        if (pause && one.event !== 'session') await new Promise((resolve) => setTimeout(resolve, pause));
        if (isLeft) return;
        if (one.event === 'delta') message.content += (one.data as { text: string }).text;
        if (!UNKEPT.has(one.event)) message.events.push({ type: one.event, data: one.data });
        stream.enqueue(encoder.encode(frameOf(one)));
      }
      if (!breaks) return stream.close();
      // What has not been read by then is lost with the connection.
      await new Promise((resolve) => setTimeout(resolve, eventMs));
      if (!isLeft) stream.error(new TypeError('connection dropped'));
    },
    cancel() {
      isLeft = true;
    },
  });
  return new Response(body, {
    headers: { 'content-type': 'text/event-stream; charset=utf-8', 'cache-control': 'no-cache' },
  });
}
