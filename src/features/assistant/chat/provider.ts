/*
 * Turns the event stream of one reply into text deltas for the caller, and passes the session id,
 * tool activity, cards, cart changes and dashboard sections to the hooks. `answer` reads the
 * events, while `streamMessage` around it owns the abort controller and decides how a reply ends.
 * A stopped reply ends quietly; a failed one is reported through `onFailure` and thrown again.
 * `sendMessage` takes the same path and collects the text.
 */
import type { ConversationProvider, ConversationRequest, StreamDelta } from '../conversation/records';
import { streamReply } from '../protocol/api';
import { AssistantReplyError, AssistantRequestError, TEXTS } from '../protocol/errors';
import { payloadOf, textField } from '../protocol/payloads';
import type { CartEvent, DashboardSectionData, ReceiptAnswers } from '../protocol/records';
import { cardsOfEvent } from './cards';
import { textOf } from './history';
import { ASSISTANT_ID, type CardContent } from './records';
import { getToolLabel } from './toolLabels';

export type AssistantProviderHooks = {
  /**
   * Read anew for each question, so an id received during one answer goes out with the next.
   */
  getSessionId(): string | null;
  /** What goes with this question; given once. */
  takeAttachmentIds(): readonly string[];
  takeReceiptAnswers(): ReceiptAnswers | null;
  onSessionId(sessionId: string): void;
  /** What the service is at; null when it says something, or is done. */
  onActivity(activity: string | null): void;
  onCard(card: CardContent): void;
  onCartEvent(event: CartEvent): void;
  onDashboardSection(data: DashboardSectionData): void;
  /** Not called for an answer that was stopped. */
  onFailure(error: unknown): void;
};

/**
 * Closes finished and stopped answers alike; a failed one throws instead.
 */
const LAST_DELTA: StreamDelta = { delta: '', done: true };
/** These leave the line about the running tool as it is. */
const QUIET_EVENTS: ReadonlySet<string> = new Set(['session', 'tool', 'dashboard_section']);

/** Gives the answers of the chat service to the conversation, one at a time. */
export function createAssistantProvider(hooks: AssistantProviderHooks): ConversationProvider {
  let running: AbortController | null = null;

  // As a generator it does nothing until the first delta is pulled: only then are the hooks read
  // and the request made.
  async function* answer(message: ConversationRequest['message'], signal: AbortSignal) {
    const events = streamReply({
      message: textOf(message),
      sessionId: hooks.getSessionId(),
      attachmentIds: hooks.takeAttachmentIds(),
      receiptAnswers: hooks.takeReceiptAnswers(),
      signal,
    });
    // Cleared by visible text, a card or a cart change. A session id, a tool name or a dashboard
    // section alone still counts as no reply.
    let isBlank = true;
    for await (const { event, data } of events) {
      // Events that had come with the last piece change nothing any more.
      if (signal.aborted) return;
      // Leaves the loop rather than the function, so that the check for a blank reply still runs.
      if (event === 'done') break;
      if (!QUIET_EVENTS.has(event)) hooks.onActivity(null);
      switch (event) {
        case 'session': {
          const sessionId = textField(data, 'session_id');
          if (sessionId) hooks.onSessionId(sessionId);
          break;
        }
        case 'tool':
          hooks.onActivity(getToolLabel(textField(data, 'name')));
          break;
        case 'delta': {
          const delta = textField(data, 'text');
          if (delta) {
            // Once false it stays false. Blank deltas are still passed on, as they may be the
            // space between two words.
            isBlank &&= !delta.trim();
            yield { delta, done: false };
          }
          break;
        }
        case 'dashboard_section': {
          const section = payloadOf('dashboardSection', data);
          if (section) hooks.onDashboardSection(section);
          break;
        }
        case 'cart': {
          const change = payloadOf('cart', data);
          if (change) {
            isBlank = false;
            hooks.onCartEvent(change);
          }
          break;
        }
        case 'error':
          // Caught in `streamMessage`, which reports it; deltas already given out are not taken
          // back.
          throw new AssistantReplyError(textField(data, 'message') ?? '', textField(data, 'reason'));
        default:
          // An event that gives no cards is passed over, though it has already cleared the
          // activity line.
          for (const card of cardsOfEvent(event, data)) {
            isBlank = false;
            hooks.onCard(card);
          }
      }
    }
    // Such as the page of a proxy in place of an answer.
    if (isBlank && !signal.aborted) throw new AssistantRequestError(TEXTS.noReply, 0);
  }

  async function* streamMessage({ message }: ConversationRequest): AsyncGenerator<StreamDelta, void> {
    // The old answer is aborted before the new controller takes its place, so at most one is
    // current.
    running?.abort();
    const controller = new AbortController();
    running = controller;
    const { signal } = controller;
    try {
      yield* answer(message, signal);
      yield LAST_DELTA;
    } catch (error) {
      // An abort can itself surface as an error here, so the signal, not the kind of error, tells
      // a stop from a failure.
      if (!signal.aborted) {
        hooks.onFailure(error);
        throw error;
      }
      yield LAST_DELTA;
    } finally {
      // A replaced answer may finish after its successor has started. Without this check it would
      // clear the new controller, leaving `stopGeneration` nothing to abort, and wipe the new
      // activity line.
      if (running === controller) {
        running = null;
        hooks.onActivity(null);
      }
    }
  }

  return {
    capabilities: { streaming: true, toolCalls: false, citations: false, attachments: false },
    streamMessage,
    async sendMessage(request) {
      let text = '';
      for await (const { delta } of streamMessage(request)) text += delta;
      return {
        ...request.message,
        participantId: ASSISTANT_ID,
        status: 'complete',
        parts: [{ type: 'text', text }],
      };
    },
    stopGeneration: () => running?.abort(),
  };
}
