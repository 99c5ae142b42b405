import { plainIds } from '@/core/http/plainIds';
import type { SseEvent, SseEventName } from './records';

const EVENT_NAMES: Readonly<Record<SseEventName, true>> = {
  session: true,
  tool: true,
  delta: true,
  table: true,
  products: true,
  dashboard: true,
  dashboard_section: true,
  voucher: true,
  confirm: true,
  choices: true,
  receipt_questions: true,
  help_images: true,
  doc_images: true,
  cart: true,
  done: true,
  error: true,
};

const isEventName = (name: string): name is SseEventName => Object.hasOwn(EVENT_NAMES, name);

/** Nothing when the block holds no event that the app knows. */
export function parseSseBlock(block: string): SseEvent | undefined {
  const lines = block.split('\n');
  const fieldOf = (field: string) =>
    lines
      .find((line) => line.startsWith(field))
      ?.slice(field.length)
      .trim();
  const event = fieldOf('event:') ?? '';
  if (!isEventName(event)) return undefined;
  try {
    return { event, data: plainIds(JSON.parse(fieldOf('data:') ?? '{}')) };
  } catch {
    return undefined;
  }
}

/**
 * Gives each event as soon as its block is complete. An aborted stream ends quietly; one that breaks off fails. Closing
 * the sequence early frees the connection.
 */
export async function* readSseEvents(
  body: ReadableStream<Uint8Array>,
  signal?: AbortSignal,
): AsyncGenerator<SseEvent, void> {
  const reader = body.getReader();
  const decoder = new TextDecoder();
  /** The block that is not complete yet, in the pieces that came: a table can be long. */
  let pieces: string[] = [];
  let hasEnded = false;
  try {
    while (!signal?.aborted) {
      const { done, value } = await reader.read();
      hasEnded = done;
      const piece = done ? decoder.decode() : decoder.decode(value, { stream: true });
      const endsBlock = `${pieces.at(-1)?.at(-1) ?? ''}${piece}`.includes('\n\n');
      if (piece) pieces.push(piece);
      if (!endsBlock && !done) continue;
      const blocks = pieces.join('').split('\n\n');
      pieces = done ? [] : blocks.splice(-1);
      for (const block of blocks) {
        const event = parseSseBlock(block);
        if (event) yield event;
      }
      if (done) return;
    }
  } finally {
    if (!hasEnded) reader.cancel().catch(() => {});
    reader.releaseLock();
  }
}
