/*
 * Builds a provider that answers from the request alone, whole through sendMessage or in timed
 * pieces through streamMessage. Both take their text from the same reply function, and
 * stopGeneration ends streams by marking the runs they share with it.
 */
import type {
  ConversationMessage,
  ConversationProvider,
  ConversationRequest,
  MessagePart,
} from '../../conversation/records';

type MockOptions = {
  chunkDelayMs?: number;
  reply?: (request: ConversationRequest) => string;
};

function sourceOf(part: MessagePart): string {
  if (part.type === 'text') return part.text;
  return part.type === 'markdown' ? part.markdown : '';
}

function echo({ message }: ConversationRequest): string {
  // Parts without text give an empty string and are dropped, so a message of attachments alone
  // gets the greeting.
  const said = message.parts.map(sourceOf).filter(Boolean).join(' ');
  return said ? `Echo: ${said}` : 'Hello! How can I help?';
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Answers without a service, word by word. */
export function createMockConversationProvider(options: MockOptions = {}): ConversationProvider {
  const { chunkDelayMs = 30, reply = echo } = options;
  /** A stop names the message that is being filled, which the provider doesn't know: it ends all that run. */
  const running = new Set<{ isStopped: boolean }>();

  return {
    capabilities: { streaming: true, toolCalls: false, citations: false, attachments: false },

    async sendMessage(request): Promise<ConversationMessage> {
      return {
        id: `mock-${request.message.id}-reply`,
        participantId: 'assistant',
        createdAt: new Date(0).toISOString(),
        status: 'complete',
        parts: [{ type: 'text', text: reply(request) }],
      };
    },

    async *streamMessage(request) {
      // Each stream has its own mark, so a stop touches the runs open at that moment and not the
      // later ones.
      const run = { isStopped: false };
      running.add(run);
      try {
        const words = reply(request).split(' ');
        for (const [index, word] of words.entries()) {
          if (run.isStopped) {
            // A stopped stream still ends with a done piece, as a full one does.
            yield { delta: '', done: true };
            return;
          }
          await pause(chunkDelayMs);
          // The blank goes before each later word, so the joined pieces give the reply back:
          // 'Echo: hi' comes as 'Echo:' and then ' hi', which is done.
          yield { delta: index ? ` ${word}` : word, done: index === words.length - 1 };
        }
      } finally {
        // Runs also when the reader leaves early or reply throws, so no dead run stays in the set.
        running.delete(run);
      }
    },

    stopGeneration() {
      for (const run of running) run.isStopped = true;
    },
  };
}
