/*
 * Runs the chat protocol end to end against scripted answers: streamed events, token renewal,
 * typed failures, payload checks and workbook names. `answerStreams` installs the function that
 * answers each request and returns the list of requests sent, so a test can check both what came
 * out and what went over the wire. The session store is shared by all tests, and is therefore set
 * back to a signed-in state with the token `old` before each one. A test that needs another answer
 * or session sets it up before it makes its call.
 */
import { sessionStore } from '@/core/session/session';
import { answerStreams, sse } from '@/testing/stream';
import { decideAction, fetchCapabilities, fetchHistory, retryAfterSeconds, streamReply } from './api';
import {
  AssistantAuthError,
  AssistantRateLimitError,
  AssistantRequestError,
  AssistantUnavailableError,
} from './errors';
import { payloadOf } from './payloads';
import type { SseEvent } from './records';
import { xlsxFileNameOf } from './workbook';

jest.mock('@/platform/streamingFetch', () => ({ streamingFetch: jest.fn() }));

/**
 * The tokens expire at infinity, so the clock never asks for a renewal here; a 401 from the
 * scripted answer does.
 */
const signIn = (accessToken: string) =>
  sessionStore.set({
    status: 'signedIn',
    tokens: { accessToken, refreshToken: 'refresh', expiresAt: Number.POSITIVE_INFINITY },
  });
beforeEach(() => signIn('old'));

/**
 * Reads the reply to its end and gathers the events in order. A stream that fails rejects here, so
 * tests of a failure call `next()` themselves.
 */
async function eventsOf(pieces: (string | Uint8Array)[]) {
  answerStreams(() => ({ pieces }));
  const events: SseEvent[] = [];
  for await (const event of streamReply({ message: 'سلام' })) events.push(event);
  return events;
}

const delta = (text: string) => ({ event: 'delta', data: { text } });

test('reads events however they are cut', async () => {
  // Persian letters take two bytes each in UTF-8. Pieces of one byte cut each letter in half, and
  // also part the two line feeds that end a block, so the decoder must keep its state between
  // reads and the block end must be found across pieces. With 1000, both events arrive together
  // and must still come out as two.
  const stream = new TextEncoder().encode(sse('delta', { text: 'کالا' }) + sse('delta', { text: 'دوم' }));
  for (const size of [1, 7, 1000]) {
    const pieces = Array.from({ length: Math.ceil(stream.length / size) }, (_, index) =>
      stream.slice(index * size, (index + 1) * size),
    );
    expect(await eventsOf(pieces)).toEqual([delta('کالا'), delta('دوم')]);
  }
});

// Each case is a whole stream in one piece. Missing data counts as `{}`, and of two data lines the
// first one wins. A block with broken JSON, an unknown name or no name is skipped without ending
// the stream, so the good block behind it is still read. Text left over when the stream ends is
// parsed as a last block.
test.each<[string, string, unknown[]]>([
  ['no data', 'event: done', [{ event: 'done', data: {} }]],
  ['two data lines', 'event: delta\ndata: {"text":"a"}\ndata: {"text":"b"}', [delta('a')]],
  [
    'broken or unknown blocks',
    `event: delta\ndata: {\n\nevent: other\n\n:\n\n${sse('delta', { text: 'a' })}`,
    [delta('a')],
  ],
  ['no last blank line', 'event: delta\ndata: {"text":"a"}', [delta('a')]],
  ['nothing', '\n\n \n', []],
])('reads a stream with %s', async (_, stream, events) => {
  expect(await eventsOf([stream])).toEqual(events);
});

test('tells a broken stream in Persian, and keeps what had come', async () => {
  // The first piece is a complete event, and the failure comes only when the next one is asked
  // for. The event must be handed out before the error, and the error must carry the app's text,
  // not `socket closed`.
  answerStreams(() => ({
    pieces: (async function* () {
      yield sse('delta', { text: 'a' });
      throw new Error('socket closed');
    })(),
  }));
  const events = streamReply({ message: '' });
  expect((await events.next()).value).toEqual(delta('a'));
  await expect(events.next()).rejects.toThrow('امکان برقراری ارتباط با سرور نیست');
});

describe('a refused token', () => {
  // Refuses only the token `old`; any other gets the capabilities. A good reply therefore proves
  // that a different token was sent.
  const refuseOld = () =>
    answerStreams(({ token }) => (token === 'old' ? { status: 401 } : { json: { tools: ['a'] } }));

  test('is renewed, and the request sent once more', async () => {
    const sent = refuseOld();
    // Somebody else has renewed it meanwhile.
    const reply = fetchCapabilities();
    // Must come after the call above: the first request has to leave with `old`. Were the store
    // changed earlier, `new` would go out at once and nothing would be refused.
    sessionStore.set({
      tokens: { accessToken: 'new', refreshToken: 'r', expiresAt: Number.POSITIVE_INFINITY },
    });
    expect(await reply).toEqual({ tools: ['a'] });
    expect(sent.map(({ token }) => token)).toEqual(['old', 'new']);
  });

  test('is never replaced by that of another session', async () => {
    // The session changes while the request is under way, just before its 401. Sending it again
    // with the token now in the store would act for another business, so exactly one request may
    // go out.
    const sent = answerStreams(() => {
      signIn('other business');
      return { status: 401 };
    });
    await expect(fetchCapabilities()).rejects.toThrow(AssistantAuthError);
    expect(sent).toHaveLength(1);
  });

  test('that cannot be renewed ends the request, and signs nobody out', async () => {
    // Without a refresh token there is nothing to renew with. Only the tokens are set; the status
    // stays as `signIn` left it, which the last check relies on.
    sessionStore.set({
      tokens: { accessToken: 'old', refreshToken: null, expiresAt: Number.POSITIVE_INFINITY },
    });
    refuseOld();
    await expect(fetchCapabilities()).rejects.toThrow(AssistantAuthError);
    expect(sessionStore.get().status).toBe('signedIn');
  });
});

// The text comes from the body if it has one, either as `message` or as its `description`. A blank
// message such as two spaces counts as none and gives the general text. The cases without a body
// show the app's own words for 503 and 429.
test.each([
  [404, {}, AssistantUnavailableError, 'دستیار برای این حساب فعال نیست.'],
  [500, { message: { description: 'شلوغ' } }, AssistantRequestError, 'شلوغ'],
  [500, { message: '  ' }, AssistantRequestError, 'پاسخ دستیار دریافت نشد.'],
  [503, undefined, AssistantRequestError, 'دستیار در دسترس نیست؛ کمی بعد دوباره امتحان کنید.'],
  [429, undefined, AssistantRateLimitError, 'پیام‌های زیادی فرستاده‌اید؛ چند لحظه صبر کنید.'],
])('an answer with status %s and %j fails with its own words', async (status, json, Failure, message) => {
  answerStreams(() => ({ status, json }));
  // The rejection is turned into a value so that class and message can both be checked. If the
  // call succeeded, the iterator result would fail the class check.
  const failure = await streamReply({ message: '' })
    .next()
    .catch((error) => error);
  expect(failure).toBeInstanceOf(Failure);
  expect(failure.message).toBe(message);
});

// Only a positive number is taken, fractions included. Zero, a negative number, a date and a
// missing header all give 60 seconds.
test.each([
  ['12', 12],
  ['0.5', 0.5],
  ['0', 60],
  ['-3', 60],
  ['Wed, 21 Oct', 60],
  [null, 60],
])('waits after Retry-After %s for %s seconds', (header, seconds) => {
  expect(retryAfterSeconds(header)).toBe(seconds);
});

// 404 gives null, which callers can tell from a failed read: a 500 rejects and keeps its status.
test('a forgotten conversation is no failure, an unread one is', async () => {
  answerStreams(() => ({ status: 404 }));
  expect(await fetchHistory('a/b')).toBeNull();
  answerStreams(() => ({ status: 500 }));
  await expect(fetchHistory('a')).rejects.toMatchObject({ status: 500 });
});

test('the history names records and actions as the answer did', async () => {
  // The id is in capitals to show which fields are rewritten: `order_header_id` comes out in lower
  // case, while `action_id` stays as it was sent. The stream and the history must agree on this,
  // or one record would have two names.
  const id = '8ECC3937-670B-4506-9583-34FFE6D70F3E';
  const data = { action_id: id, order_header_id: id };
  const [event] = await eventsOf([sse('confirm', data)]);
  expect(event?.data).toEqual({ action_id: id, order_header_id: id.toLowerCase() });
  answerStreams(() => ({ json: [{ index: 1, role: 'assistant', events: [{ type: 'confirm', data }] }] }));
  const history = await fetchHistory('s');
  expect(history?.[0]?.events?.[0]?.data).toEqual(event?.data);
});

test('a confirmation without a readable result does not count as one', async () => {
  // The call succeeds with 200, but `orders` is no list, so the outcome is unknown and must not
  // pass for a confirmation. The slash in the id is escaped to `%2F`, which keeps it within one
  // path segment.
  const sent = answerStreams(() => ({ json: { orders: 'none' } }));
  await expect(decideAction('a/b', 'confirm')).rejects.toThrow(AssistantRequestError);
  expect(sent[0]).toMatchObject({ path: 'actions/a%2Fb/confirm', method: 'POST', body: {} });
});

// A payload is refused when something essential is missing or malformed: a table without columns,
// a product without an id, a confirmation without a preview. Confirmations are strict, so a total
// of `true` refuses the whole payload, whereas a product merely loses such a price. A cart removal
// passes without a quantity.
test.each<[Parameters<typeof payloadOf>[0], unknown, boolean]>([
  [
    'table',
    { columns: [{ key: 'a', label: 'A' }], rows: [{ a: 1, _links: { a: { url: 'x' } } }], more: {} },
    true,
  ],
  ['table', { rows: [] }, false],
  ['products', { items: [{ product_id: 'a', name: 'x' }] }, true],
  ['products', { items: [{ name: 'x' }] }, false],
  ['products', { items: 'none' }, false],
  ['receipt', { index: 1, fields: { bank: null, rrn: { value: 'x' } } }, true],
  ['confirm', { action_id: 'a', preview: { stores: [{ lines: [{ name: {} }] }] } }, false],
  ['confirm', { action_id: 'a' }, false],
  ['confirm', { action_id: 'a', preview: { total_rial: true } }, false],
  ['confirm', { action_id: 'a', preview: {}, state: 'done' }, false],
  ['cart', { product: { product_id: 'a' } }, false],
  ['cart', { action: 'remove', product: { product_id: 'a' } }, true],
  ['image', null, false],
])('a payload for a %s of %j is drawn: %s', (name, data, isDrawn) => {
  expect(!!payloadOf(name, data)).toBe(isDrawn);
});

test('odd fields are left out, and the rest is read', () => {
  // Of three items one survives: those without an id are dropped. The number 7 becomes the text
  // `7`, the missing name gets a default, and the unusable price and images become null.
  const items = [{ product_id: 7, brand: 'x', unit_price_rial: true, images: 5 }, { name: 'no id' }, null];
  expect(payloadOf('products', { items })).toEqual({
    items: [{ product_id: '7', name: 'کالای بی‌نام', brand: 'x', unit_price_rial: null, images: null }],
  });
  const table = {
    columns: [{ key: 'a' }],
    rows: [{ a: { b: 1 }, _links: { a: 5, b: { url: 5 } } }],
    more: {},
  };
  // `toMatchObject` compares only the keys written here. The object in the cell becomes null, and
  // the numeric address a text.
  expect(payloadOf('table', table)).toMatchObject({
    columns: [{ label: '' }],
    rows: [{ a: null, _links: { b: { url: '5' } } }],
    more: {},
  });
  expect(
    payloadOf('dashboard', { periods: 1, sections: [{ key: 'a', cards: [null, { value: '1' }] }] }),
  ).toEqual({
    periods: null,
    sections: [{ key: 'a', cards: [{ label: '', value: '1' }] }],
  });
});

// A name in the header wins over the title. Slashes and colons become spaces, an extension in
// capitals is kept rather than doubled, and with neither name a default is used.
test.each([
  ["attachment; filename*=UTF-8''%D9%81%D8%B1%D9%88%D8%B4.xlsx", 'x', 'فروش.xlsx'],
  ['attachment; filename="a/b.XLSX"', 'x', 'a b.XLSX'],
  [null, 'فروش: مهر', 'فروش  مهر.xlsx'],
  [null, null, 'جدول.xlsx'],
])('names the workbook of %s and the title %s %s', (header, title, name) => {
  expect(xlsxFileNameOf(header, title)).toBe(name);
});
