/*
 * Drives `sendForm` with a fake `XMLHttpRequest`. Each test starts a form, takes the waiting
 * request from a queue, then answers or aborts it by hand and looks at what the promise does. The
 * tokens put into the session store decide which header goes out and whether a renewal is tried.
 */
import axios from 'axios';
import { sessionStore } from '../session/session';
import { errorFromResponse } from './envelope';
import { SessionExpiredError, sendForm } from './stream';

jest.mock('@/platform/streamingFetch', () => ({ streamingFetch: jest.fn() }));

/** A request as the phone has it: the upload gives progress events, but no `load` event. */
class FakeRequest {
  /**
   * Shared by all tests, so each must take out the requests it causes, or the next test would
   * receive them.
   */
  static sent: FakeRequest[] = [];
  upload: { onprogress?: (event: { loaded: number; total: number }) => void; onload?: () => void } = {};
  headers: Record<string, string> = {};
  status = 0;
  responseText = '';
  onload?: () => void;
  onabort?: () => void;
  onloadend?: () => void;
  onerror?: () => void;
  open() {}
  setRequestHeader(name: string, value: string) {
    this.headers[name] = value;
  }
  send() {
    FakeRequest.sent.push(this);
  }
  /**
   * `onloadend` has to follow, since `post` takes its listener off the abort signal there.
   */
  abort() {
    this.onabort?.();
    this.onloadend?.();
  }
  /**
   * Status and text are set before `onload`, because `post` reads them in that handler.
   */
  answer(status: number, reply: object) {
    Object.assign(this, { status, responseText: JSON.stringify(reply) });
    this.onload?.();
    this.onloadend?.();
  }
}

const nextRequest = async () => {
  // `sendForm` builds the form and asks for a token before it sends, so the request appears only
  // some microtasks later. The loop yields nothing but microtasks: anything waiting for a timer
  // would never get its turn.
  while (!FakeRequest.sent.length) await Promise.resolve();
  return FakeRequest.sent.shift()!;
};

const realRequest = global.XMLHttpRequest;
beforeEach(() => {
  global.XMLHttpRequest = FakeRequest as unknown as typeof XMLHttpRequest;
  sessionStore.set({
    status: 'signedIn',
    tokens: { accessToken: 'old', refreshToken: null, expiresAt: Number.POSITIVE_INFINITY },
  });
});
afterEach(() => {
  global.XMLHttpRequest = realRequest;
});

test('sends a form once more with a renewed token, and tells how much has gone out', async () => {
  const progress: (number | string)[] = [];
  const reply = sendForm('url', [['kind', 'auto']], {
    onProgress: (fraction) => progress.push(fraction),
    onSent: () => progress.push('sent'),
  });
  const first = await nextRequest();
  // The token changes while the first request is under way. The 401 then finds a stored token
  // other than the one it was sent with, and the form goes out again with that one, without a
  // renewal.
  sessionStore.set({
    tokens: { accessToken: 'new', refreshToken: null, expiresAt: Number.POSITIVE_INFINITY },
  });
  first.answer(401, {});
  const second = await nextRequest();
  second.upload.onprogress?.({ loaded: 1, total: 4 });
  second.upload.onprogress?.({ loaded: 4, total: 4 });
  // The progress event with 4 of 4 has already marked the form as sent, so this `load` must not
  // add a second 'sent'.
  second.upload.onload?.();
  second.answer(200, { attachment_id: 'a' });
  expect((await reply).json()).toEqual({ attachment_id: 'a' });
  expect([first, second].map(({ headers }) => headers.Authorization)).toEqual(['Bearer old', 'Bearer new']);
  expect(progress).toEqual([0.25, 1, 'sent']);
});

// A 408 or 503 from the renewal reaches the caller as it is, since the session may still be good.
// A 400 means that no new token is to be had.
test.each([
  [408, { status: 408 }],
  [503, { status: 503 }],
  [400, new SessionExpiredError()],
])('calls the session expired only when the renewal is refused: %s', async (status, failure) => {
  // Clients made by axios send through this prototype method, so the spy also reaches the refresh
  // client, which was created on import.
  const renewal = jest
    .spyOn(axios.Axios.prototype, 'request')
    .mockRejectedValue(errorFromResponse(status, {}));
  // The expired token prompts a renewal before sending. That fails, so the old token is tried all
  // the same, and only its 401 leads to the renewal whose failure the caller sees.
  sessionStore.set({ tokens: { accessToken: 'old', refreshToken: 'refresh', expiresAt: 0 } });
  const reply = sendForm('url', []);
  const request = await nextRequest();
  expect(request.headers.Authorization).toBe('Bearer old');
  request.answer(401, {});
  await expect(reply).rejects.toMatchObject(failure);
  renewal.mockRestore();
});

test('an aborted form ends at once', async () => {
  const aborter = new AbortController();
  const reply = sendForm('url', [], { signal: aborter.signal });
  await nextRequest();
  aborter.abort();
  await expect(reply).rejects.toThrow('درخواست لغو شد.');
  // A signal that is already aborted rejects before any request is made, so the queue stays empty.
  await expect(sendForm('url', [], { signal: aborter.signal })).rejects.toThrow();
  expect(FakeRequest.sent).toHaveLength(0);
});
