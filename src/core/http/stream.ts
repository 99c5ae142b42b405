import { streamingFetch } from '@/platform/streamingFetch';
import { defaultHeaders } from '../config';
import { sessionStore } from '../session/session';
import { FALLBACK_MESSAGES } from './envelope';
import { currentAccessToken, freshAccessToken, refreshAccessTokenOrThrow } from './services';
import { type FormPart, formOf } from './upload';

/** The renewal of the token was refused, or the session that asked has ended meanwhile. Signs nobody out. */
export class SessionExpiredError extends Error {
  constructor() {
    super(FALLBACK_MESSAGES.unauthorized);
  }
}

type Headers = Record<string, string>;

/**
 * For streams and forms with files, which the service clients can't send. Adds their headers and the access token. If
 * the token is refused, sends the request once more with a new one. Fails if the session has ended meanwhile.
 */
async function sendWithToken<Reply extends { status: number }>(
  send: (headers: Headers) => Promise<Reply>,
): Promise<Reply> {
  const sessionId = sessionStore.sessionId();
  const isOwnSession = () => sessionStore.sessionId() === sessionId;
  const sendWith = (token: string | null) => {
    if (!isOwnSession()) throw new SessionExpiredError();
    return send({ ...defaultHeaders, ...(token ? { Authorization: `Bearer ${token}` } : {}) });
  };

  // A token that could not be renewed ahead of time may still be good.
  const token = (await freshAccessToken()) ?? currentAccessToken();
  const reply = await sendWith(token);
  if (reply.status !== 401) return reply;
  if (!isOwnSession()) throw new SessionExpiredError();
  // Another request may have renewed the token while this refusal was on its way.
  const current = currentAccessToken();
  const renewed = current && current !== token ? current : await refreshAccessTokenOrThrow();
  if (!renewed) throw new SessionExpiredError();
  return sendWith(renewed);
}

export type StreamRequest = { method: string; accept: string; body?: string; signal?: AbortSignal };

/** Resolves as soon as the reply begins. Handles only a refused token: every other status is left to the caller. */
export const openStream = (url: string, { method, accept, body, signal }: StreamRequest) =>
  sendWithToken((headers) =>
    streamingFetch(url, {
      method,
      body,
      signal,
      credentials: 'omit',
      headers: {
        ...headers,
        Accept: accept,
        ...(body === undefined ? {} : { 'Content-Type': 'application/json' }),
      },
    }),
  );

export type FormReply = { ok: boolean; status: number; json(): unknown };
export type FormSending = {
  /** Told the part that has gone out, from 0 to 1. */
  onProgress?: (fraction: number) => void;
  /** The form has gone out, and the service is at work on it. */
  onSent?: () => void;
  signal?: AbortSignal;
};

/** Sends texts and files as one form, by `XMLHttpRequest`: `fetch` doesn't tell how much has gone out. */
export async function sendForm(
  url: string,
  parts: readonly FormPart[],
  sending: FormSending = {},
): Promise<FormReply> {
  const form = await formOf(parts);
  return sendWithToken((headers) => post(url, form, { ...headers, Accept: 'application/json' }, sending));
}

function post(url: string, form: FormData, headers: Headers, { onProgress, onSent, signal }: FormSending) {
  return new Promise<FormReply>((resolve, reject) => {
    const aborted = () => reject(new Error(FALLBACK_MESSAGES.canceled));
    if (signal?.aborted) return aborted();
    const request = new XMLHttpRequest();
    const abort = () => request.abort();
    let isSent = false;
    const markSent = () => {
      if (!isSent) onSent?.();
      isSent = true;
    };
    request.open('POST', url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.upload.onprogress = ({ loaded, total }) => {
      if (total <= 0) return;
      onProgress?.(loaded / total);
      // On the phone the upload gives no `load` event: its last progress event is the end.
      if (loaded >= total) markSent();
    };
    request.upload.onload = markSent;
    request.onload = () => {
      const { status, responseText } = request;
      resolve({ ok: status >= 200 && status < 300, status, json: () => JSON.parse(responseText) });
    };
    request.onerror = () => reject(new Error(FALLBACK_MESSAGES.network));
    request.onabort = aborted;
    request.onloadend = () => signal?.removeEventListener('abort', abort);
    signal?.addEventListener('abort', abort);
    request.send(form);
  });
}
