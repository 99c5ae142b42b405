/*
 * Runs the upload adapters against a fake XMLHttpRequest, so that nothing goes over the network. A
 * test sets the reply, uploads one small file and then looks at the requests in the order in which
 * they were sent. Both the reply and the list of requests are static, since the adapters create
 * the requests themselves. Only the list is emptied between tests, so a test that sends something
 * sets its own reply.
 */
import {
  createLocalStorageTusStore,
  createMockUploadAdapter,
  createTusUploadAdapter,
  createXhrUploadAdapter,
} from '.';
import type { UploadAdapter } from './records';

// The phone and the browser take the package's browser build.
jest.mock('tus-js-client', () => jest.requireActual('tus-js-client/lib.es5/browser'));

type Reply = { status: number; body?: string; headers?: Record<string, string> };

/** A request as the browser makes it; the test gives the replies, or lets it hang. */
class FakeRequest {
  static sent: FakeRequest[] = [];
  /**
   * `null` stands for a network error and `undefined` for a request that is never answered.
   */
  static reply: (request: FakeRequest) => Reply | null | undefined = () => undefined;

  status = 0;
  responseText = '';
  headers: Record<string, string> = {};
  replyHeaders: Record<string, string> = {};
  upload: { onprogress?: (event: object) => void } = {};
  method = '';
  url = '';
  body: unknown;
  isAborted = false;
  onload = () => {};
  onerror = () => {};

  open(method: string, url: string) {
    Object.assign(this, { method, url });
  }
  setRequestHeader(name: string, value: string) {
    this.headers[name] = value;
  }
  /**
   * Unlike in a browser, the case of the name counts here, so replies must spell a header just as
   * the adapter asks for it.
   */
  getResponseHeader(name: string) {
    return this.replyHeaders[name] ?? null;
  }
  /**
   * Only notes the call; a reply that is already scheduled still arrives.
   */
  abort() {
    this.isAborted = true;
  }
  send(body: unknown) {
    this.body = body;
    FakeRequest.sent.push(this);
    const reply = FakeRequest.reply(this);
    if (reply === undefined) return;
    // Answers in a later task, as a real request would, so the sender can finish its setup or
    // abort first.
    setTimeout(() => {
      if (!reply) return this.onerror();
      this.status = reply.status;
      this.responseText = reply.body ?? '';
      this.replyHeaders = reply.headers ?? {};
      // The numbers are fixed whatever the body is; the form test expects exactly these.
      this.upload.onprogress?.({ lengthComputable: true, loaded: 5, total: 10 });
      this.onload();
    });
  }
}

const realRequest = global.XMLHttpRequest;
beforeEach(() => {
  FakeRequest.sent = [];
  global.XMLHttpRequest = FakeRequest as never;
});
afterEach(() => {
  global.XMLHttpRequest = realRequest;
});

const file = new File(['0123456789'], 'a.txt', { type: 'text/plain' });
/**
 * The default signal never fires.
 */
const upload = (adapter: UploadAdapter, signal = new AbortController().signal, onProgress = jest.fn()) =>
  adapter.upload(file, { signal, onProgress });

test('the mock adapter reports each step, and fails on demand', async () => {
  const onProgress = jest.fn();
  // Ten steps for a file of ten bytes, so each step reports one byte more.
  const options = { durationMs: 10, steps: 10 };
  await upload(createMockUploadAdapter(options), undefined, onProgress);
  expect(onProgress.mock.calls.map(([sent]) => sent)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10]);
  await expect(upload(createMockUploadAdapter({ ...options, shouldFail: () => true }))).rejects.toThrow(
    'Mock upload failed for "a.txt".',
  );
});

// A JSON body is parsed and its `url` lifted out, other text stays as it is, and an empty body
// gives undefined. Status 413 fails even though its body is readable.
test.each<[Reply | null, unknown]>([
  [
    { status: 201, body: '{"url":"there"}' },
    { data: { url: 'there' }, url: 'there' },
  ],
  [{ status: 200, body: 'plain' }, { data: 'plain' }],
  [{ status: 204 }, { data: undefined }],
  [{ status: 413, body: '{}' }, new Error('Upload failed with status 413.')],
  [null, new Error('Upload failed (network error).')],
])('the form answered with %j ends in %j', async (reply, expected) => {
  FakeRequest.reply = () => reply;
  const onProgress = jest.fn();
  const adapter = createXhrUploadAdapter({ url: '/files', headers: { A: 'b' }, extraFields: { kind: 'x' } });
  // Turns a failure into a value, so that one comparison serves both kinds of outcome.
  const result = await upload(adapter, undefined, onProgress).catch((failure) => failure);
  expect(result).toEqual(expected);
  expect(FakeRequest.sent[0]).toMatchObject({ method: 'POST', url: '/files', headers: { A: 'b' } });
  if (reply) expect(onProgress).toHaveBeenCalledWith(5, 10);
});

test('an abort ends the request, and one that came before sends nothing', async () => {
  FakeRequest.reply = () => undefined;
  const adapter = createXhrUploadAdapter({ url: '/files' });
  const controller = new AbortController();
  const sending = upload(adapter, controller.signal);
  controller.abort();
  await expect(sending).rejects.toMatchObject({ name: 'AbortError', message: 'Upload aborted.' });
  expect(FakeRequest.sent[0]!.isAborted).toBe(true);
  // The signal has already fired, and the count staying at 1 shows that no second request was
  // made.
  await expect(upload(adapter, controller.signal)).rejects.toMatchObject({ name: 'AbortError' });
  expect(FakeRequest.sent).toHaveLength(1);
});

test('a resumable upload goes on where it was stopped', async () => {
  const kept = new Map<string, string>();
  Object.defineProperty(global, 'localStorage', {
    configurable: true,
    value: {
      // Only reading and writing are offered, so the store must record a removal by writing as
      // well.
      getItem: (key: string) => kept.get(key) ?? null,
      setItem: (key: string, value: string) => void kept.set(key, value),
    },
  });
  const store = createLocalStorageTusStore();
  const adapter = createTusUploadAdapter({ endpoint: 'http://tus.test/files', store });
  const controller = new AbortController();
  let isStopped = false;
  // The POST creates the upload, and the first PATCH hangs until the abort. The HEAD then says
  // that 4 of 10 bytes have arrived, and the second PATCH is answered with offset 10, the end.
  FakeRequest.reply = ({ method }): Reply | undefined => {
    if (method === 'POST') return { status: 201, headers: { Location: '/files/1' } };
    if (method === 'HEAD') return { status: 200, headers: { 'Upload-Offset': '4', 'Upload-Length': '10' } };
    if (isStopped) return { status: 204, headers: { 'Upload-Offset': '10' } };
    isStopped = true;
    // Deferred, so that the PATCH is under way when the abort comes.
    setTimeout(() => controller.abort());
    return undefined;
  };
  await expect(upload(adapter, controller.signal)).rejects.toMatchObject({ name: 'AbortError' });
  // The abort leaves the stored record in place; the next upload needs it to find its way back.
  expect(await store.findAllUploads()).toHaveLength(1);

  // The relative Location is resolved against the endpoint.
  expect(await upload(adapter)).toMatchObject({ url: 'http://tus.test/files/1' });
  // A HEAD in place of a second POST shows that the upload was resumed and not begun again.
  expect(FakeRequest.sent.map(({ method }) => method)).toEqual(['POST', 'PATCH', 'HEAD', 'PATCH']);
  expect(FakeRequest.sent[3]!.headers['Upload-Offset']).toBe('4');
  // Once finished, the upload is forgotten.
  expect(await store.findAllUploads()).toEqual([]);
});
