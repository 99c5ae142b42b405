/*
 * Sends the requests of the assistant and hands back checked records or throws. Most functions
 * fetch JSON with getJson, pass it through payloadOf and let known refuse what could not be read.
 * The answer to a message is different: it is streamed, so its status is checked here before the
 * events are passed on one by one. Nothing is kept between calls; the session, the page and the
 * signal come from the caller each time.
 */
import { arrayOf, queryString } from '@/core/http/replies';
import { AssistantRateLimitError, AssistantRequestError, AssistantUnavailableError, TEXTS } from './errors';
import { payloadOf } from './payloads';
import type {
  ActionDecision,
  AssistantCapabilities,
  AssistantHistoryMessage,
  FeedbackBody,
  ProductsResult,
  ReceiptAnswers,
  ReceiptPrepareRequest,
  ReceiptPrepareResult,
  SseEvent,
  WelcomeDashboard,
} from './records';
import { assistantFetch, bodyOf, connectionFailure, failureOf, getJson, serverMessage } from './requests';
import { readSseEvents } from './sse';

/**
 * Used when the header gives no positive number of seconds.
 */
const RETRY_AFTER_SECONDS = 60;
/**
 * Goes with the capabilities, the welcome, messages, history and product pages. Decisions,
 * receipts and feedback go without it and bring their own texts.
 */
const OFFERED = { findsAssistant: true } as const;

/** A reply that the cards could not draw counts as none. */
function known<Payload>(payload: Payload | undefined): Payload {
  // The status is 200 because the request itself succeeded; only its content was of no use.
  if (payload === undefined) throw new AssistantRequestError(TEXTS.noReply, 200);
  return payload;
}

export async function fetchCapabilities(signal?: AbortSignal): Promise<AssistantCapabilities> {
  const reply = (await getJson('capabilities', { signal }, OFFERED)) as Partial<AssistantCapabilities> | null;
  // The cast checks nothing: fields other than tools go on as they came. A null reply spreads to
  // nothing, so the result is still an object.
  return { ...reply, tools: arrayOf<string>(reply?.tools) };
}

/** `quick` leaves out what takes long to work out; `section` asks for that part alone. */
export async function fetchWelcome(
  period?: string | null,
  signal?: AbortSignal,
  { quick, section }: { quick?: boolean; section?: string } = {},
): Promise<WelcomeDashboard> {
  // An empty period counts as none, and a false quick is handed over as null rather than as the
  // text "false".
  const query = queryString([
    ['period', period || null],
    ['quick', quick ? 'true' : null],
    ['section', section],
  ]);
  const reply = await getJson(query ? `welcome?${query}` : 'welcome', { signal }, OFFERED);
  return known(payloadOf('dashboard', reply));
}

/**
 * "30" gives 30. A missing header becomes 0 and a date becomes NaN, so both give 60, as do zero
 * and negative numbers.
 */
export function retryAfterSeconds(header: string | null): number {
  const seconds = Number(header ?? '');
  return Number.isFinite(seconds) && seconds > 0 ? seconds : RETRY_AFTER_SECONDS;
}

type Question = {
  message: string;
  sessionId?: string | null;
  attachmentIds?: readonly string[];
  receiptAnswers?: ReceiptAnswers | null;
  signal?: AbortSignal;
};

/** Asks, and gives the answer event by event. */
export async function* streamReply({
  message,
  sessionId,
  attachmentIds,
  receiptAnswers,
  signal,
}: Question): AsyncGenerator<SseEvent, void> {
  // Since this is a generator, nothing is sent until the caller asks for the first event, and the
  // errors below come out of the iteration, not out of the call. An empty session, attachment list
  // or set of answers is left out of the body.
  const response = await assistantFetch('messages', {
    method: 'POST',
    body: {
      message,
      ...(sessionId ? { sessionId } : {}),
      ...(attachmentIds?.length ? { attachmentIds } : {}),
      ...(receiptAnswers ? { receiptAnswers } : {}),
    },
    signal,
  });
  // Handled before the general check, because only this error carries the seconds to wait.
  if (response.status === 429) {
    const body = await bodyOf(response);
    throw new AssistantRateLimitError(
      serverMessage(body, TEXTS.rateLimit),
      retryAfterSeconds(response.headers.get('Retry-After')),
    );
  }
  if (!response.ok) {
    const fallback = response.status === 503 ? TEXTS.busy : TEXTS.noReply;
    throw await failureOf(response, { ...OFFERED, fallback });
  }
  if (!response.body) throw new AssistantRequestError(TEXTS.noReply, response.status);
  // Covers the reading alone: a connection lost halfway is turned into an error by
  // connectionFailure, while the status errors above leave as they are.
  try {
    yield* readSseEvents(response.body, signal);
  } catch (error) {
    throw connectionFailure(error, signal);
  }
}

/** Nothing when the service no longer knows the conversation. */
export async function fetchHistory(
  sessionId: string,
  signal?: AbortSignal,
): Promise<AssistantHistoryMessage[] | null> {
  try {
    const path = `sessions/${encodeURIComponent(sessionId)}/messages`;
    const reply = await getJson(path, { signal }, OFFERED);
    // The messages may come as a bare list or under "messages". If none can be read the history is
    // empty, which callers must keep apart from null.
    const { messages } = (reply ?? {}) as { messages?: unknown };
    return payloadOf('history', Array.isArray(reply) ? reply : messages) ?? [];
  } catch (error) {
    // Only this error means that the conversation is gone; a lost connection or another failure is
    // thrown on, so it is not taken for a missing conversation.
    if (error instanceof AssistantUnavailableError) return null;
    throw error;
  }
}

export async function fetchProductsPage(
  query: string,
  page: number,
  signal?: AbortSignal,
): Promise<ProductsResult> {
  const request = { method: 'POST', body: { query, page }, signal };
  return known(payloadOf('products', await getJson('products/page', request, OFFERED)));
}

/**
 * After a lost answer the order or receipt may exist: ask the history what became of the action before it is offered
 * again.
 */
export async function decideAction(
  actionId: string,
  decision: 'confirm' | 'cancel',
  signal?: AbortSignal,
): Promise<ActionDecision> {
  // The id is encoded because it becomes one part of the path; a slash in it would otherwise
  // change the address.
  const reply = await getJson(
    `actions/${encodeURIComponent(actionId)}/${decision}`,
    { method: 'POST', body: {}, signal },
    { fixed: { 404: TEXTS.actionGone } },
  );
  return known(payloadOf('decision', reply));
}

export async function prepareReceipt(
  { counterparty, account, ...request }: ReceiptPrepareRequest,
  signal?: AbortSignal,
): Promise<ReceiptPrepareResult> {
  // Taken out of the request first, so that an empty counterparty or account is absent from the
  // body instead of being sent empty.
  const body = { ...request, ...(counterparty ? { counterparty } : {}), ...(account ? { account } : {}) };
  const reply = await getJson(
    'receipts/prepare',
    { method: 'POST', body, signal },
    { fixed: { 403: TEXTS.mayNotPrepare, 404: TEXTS.cannotPrepare } },
  );
  // The record may lie under "result" or be the reply itself.
  const { result } = (reply ?? {}) as { result?: unknown };
  return known(payloadOf('prepared', result || reply));
}

const feedbackPath = (sessionId: string) => `sessions/${encodeURIComponent(sessionId)}/feedback`;
const FEEDBACK_TEXTS = { fallback: TEXTS.feedback } as const;

/** Gives the place of the answer in the conversation, where it is known. */
export async function postFeedback(sessionId: string, feedback: FeedbackBody): Promise<number | null> {
  // The index in the reply wins; without one the index that was sent is given back, and null if
  // there was none.
  const request = { method: 'POST', body: feedback };
  const reply = await getJson(feedbackPath(sessionId), request, FEEDBACK_TEXTS);
  const { message_index: index } = (reply ?? {}) as { message_index?: unknown };
  return typeof index === 'number' ? index : (feedback.message_index ?? null);
}

export async function deleteFeedback(sessionId: string, messageIndex?: number | null): Promise<void> {
  // Tested by type, because 0 is a valid index and has to give "?messageIndex=0".
  const query = typeof messageIndex === 'number' ? `?messageIndex=${messageIndex}` : '';
  const response = await assistantFetch(feedbackPath(sessionId) + query, { method: 'DELETE' });
  if (!response.ok) throw await failureOf(response, FEEDBACK_TEXTS);
}
