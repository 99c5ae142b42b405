/*
 * Plays the server behind the streaming fetch in tests. Each request is noted, the test is asked
 * for its reply, and from that a small part of a fetch response is built, with any pieces turned
 * into a readable body. The list of calls is returned at once and grows as requests come.
 */
import type { StreamRequest } from '@/core/http/stream';
import { streamingFetch } from '@/platform/streamingFetch';

export type StreamCall = { path: string; method: string; body: unknown; token: string | null };

type Reply = {
  status?: number;
  headers?: Record<string, string>;
  json?: unknown;
  /** The pieces of a streamed reply; an error in their place breaks the connection. */
  pieces?: AsyncIterable<string | Uint8Array> | Iterable<string | Uint8Array>;
};

const encoder = new TextEncoder();

function streamOf(pieces: NonNullable<Reply['pieces']>, signal?: AbortSignal) {
  // Makes one async iterator of both plain lists and async sources.
  async function* all() {
    yield* pieces;
  }
  const source = all();
  return new ReadableStream<Uint8Array>(
    {
      start(controller) {
        // An abort fails the stream at once, even while a pull still waits for its piece.
        signal?.addEventListener('abort', () => controller.error(new Error('The operation was aborted.')));
      },
      // With a high-water mark of 0, a piece is taken only when the reader asks. A source that
      // throws rejects this pull, which fails the stream.
      async pull(controller) {
        const { done, value } = await source.next();
        // The piece may come after the abort, and closing or filling a failed stream would throw.
        if (signal?.aborted) return;
        if (done) controller.close();
        else controller.enqueue(typeof value === 'string' ? encoder.encode(value) : value);
      },
    },
    { highWaterMark: 0 },
  );
}

/** One event as the chat service frames it. */
export const sse = (event: string, data: object = {}) => `event: ${event}\ndata: ${JSON.stringify(data)}\n\n`;

/**
 * Answers the requests that bypass the service clients; an answer that throws is a lost connection. The test mocks
 * `@/platform/streamingFetch`.
 */
export function answerStreams(answer: (call: StreamCall) => Reply | Promise<Reply>): StreamCall[] {
  const calls: StreamCall[] = [];
  const reply = async (
    url: string,
    init: Omit<StreamRequest, 'accept'> & { headers: Record<string, string> },
  ) => {
    // An address ending in "/chat/ask" gives the path "ask"; one without "/chat/" is kept whole.
    const call: StreamCall = {
      path: url.split('/chat/')[1] ?? url,
      method: init.method,
      body: init.body && JSON.parse(init.body),
      token: init.headers.Authorization?.replace('Bearer ', '') ?? null,
    };
    // Noted before the answer is asked for, so calls that fail are listed too.
    calls.push(call);
    const { status = 200, headers = {}, json, pieces } = await answer(call);
    // The abort may have come while the answer was awaited.
    if (init.signal?.aborted) throw new Error('The operation was aborted.');
    return {
      ok: status >= 200 && status < 300,
      status,
      headers: { get: (name: string) => headers[name] ?? null },
      async json() {
        // Left-out json acts as an empty body, which cannot be parsed; null is a value and is
        // returned.
        if (json === undefined) throw new SyntaxError('Unexpected end of input');
        return json;
      },
      async arrayBuffer() {
        // Left-out json gives an empty buffer here, not an error.
        return encoder.encode(JSON.stringify(json)).buffer;
      },
      body: pieces ? streamOf(pieces, init.signal) : null,
    };
  };
  jest.mocked(streamingFetch).mockImplementation(reply as unknown as typeof streamingFetch);
  return calls;
}
