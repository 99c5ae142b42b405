import { appConfig } from '@/core/config';
import { FALLBACK_MESSAGES } from '@/core/http/envelope';
import { plainIds } from '@/core/http/plainIds';
import { openStream, SessionExpiredError } from '@/core/http/stream';
import { AssistantAuthError, AssistantRequestError, AssistantUnavailableError, TEXTS } from './errors';
import { textField } from './payloads';

export const chatUrl = (path: string) => appConfig.services.chat + path.replace(/^\/+/, '');

type AssistantRequest = { method?: string; body?: object; signal?: AbortSignal };
type AssistantResponse = Awaited<ReturnType<typeof openStream>>;

/** Why a request or a stream broke off, in words for the user. An aborted one keeps the platform's own failure. */
export const connectionFailure = (error: unknown, signal?: AbortSignal) =>
  signal?.aborted ? error : new AssistantRequestError(FALLBACK_MESSAGES.network, 0);

export async function assistantFetch(
  path: string,
  { method = 'GET', body, signal }: AssistantRequest = {},
): Promise<AssistantResponse> {
  try {
    return await openStream(chatUrl(path), {
      method,
      accept: 'text/event-stream, application/json',
      body: body && JSON.stringify(body),
      signal,
    });
  } catch (error) {
    if (error instanceof SessionExpiredError) throw new AssistantAuthError();
    throw connectionFailure(error, signal);
  }
}

const filledText = (text: string | undefined) => (text?.trim() ? text : undefined);

/** The service's own words in the body of a failed reply. */
export function serverMessage(body: unknown, fallback: string): string {
  const { message } = (body ?? {}) as { message?: unknown };
  return filledText(textField(body, 'message')) ?? filledText(textField(message, 'description')) ?? fallback;
}

export async function bodyOf(reply: { json(): unknown }): Promise<unknown> {
  try {
    return plainIds(await reply.json());
  } catch {
    return null;
  }
}

type FailureTexts = {
  fallback?: string;
  /** By status; the service's own words do not replace them. */
  fixed?: Partial<Record<number, string>>;
  /** Whether 404 means that there is no assistant. */
  findsAssistant?: boolean;
};

export async function failureOf(
  response: AssistantResponse,
  { fallback = TEXTS.noReply, fixed = {}, findsAssistant = false }: FailureTexts,
): Promise<Error> {
  const { status } = response;
  if (status === 404 && findsAssistant) return new AssistantUnavailableError();
  const body = await bodyOf(response);
  return new AssistantRequestError(fixed[status] ?? serverMessage(body, fallback), status);
}

/** The parsed reply of a call that succeeded; the failures of all others are typed. */
export async function getJson(
  path: string,
  request: AssistantRequest = {},
  texts: FailureTexts = {},
): Promise<unknown> {
  const response = await assistantFetch(path, request);
  if (!response.ok) throw await failureOf(response, texts);
  try {
    return plainIds(await response.json());
  } catch (error) {
    if (request.signal?.aborted) throw error;
    throw new AssistantRequestError(texts.fallback ?? TEXTS.noReply, response.status);
  }
}
