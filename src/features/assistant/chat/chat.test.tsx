/*
 * Runs the conversation hook as a screen would, against scripted streams and a made-up service,
 * and checks the messages, cards, cart and stored session that come of it. A test sets its
 * answers, opens the chat for a new user, acts through perform and reads chat.current afterwards.
 * The cart is tried both without a cart seller and, through seller(), with a basket held by the
 * service. The answers for the cart have to be set before the chat opens, because opening it
 * already asks for them. The last group tests the stored session without the hook.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { Activity } from 'react';
import { ApiError } from '@/core/http/envelope';
import { nextTask } from '@/core/nextTask';
import { preferences } from '@/core/preferences';
import { SessionProvider } from '@/core/session/SessionProvider';
import { sessionStore } from '@/core/session/session';
import { fieldOf } from '@/core/writes/fields';
import { currentToast } from '@/design/feedback/toastStore';
import { comeToRest, createTestClient, queryFrame, signInBuyer } from '@/testing/render';
import { answerRequests, linesOf, writesOf } from '@/testing/server';
import { answerStreams, sse } from '@/testing/stream';
import { basketQty, itemOfLine } from '../../buying/baskets/itemWrites';
import { decide, decidingOf, isUndecided } from '../cards/confirm/deciding';
import { confirmsIn } from './cards';
import { textOf } from './history';
import { loadAssistantBoot } from './queries';
import type { AssistantBoot, AssistantCard } from './records';
import { readStoredSession, writeStoredSession } from './storedSession';
import { useAssistantChat } from './useAssistantChat';

// Jest lifts its mock calls above the imports, so the hook gets this replacement although its
// import stands higher up.
jest.mock('@/platform/streamingFetch', () => ({ streamingFetch: jest.fn() }));
/**
 * The name has to begin with "mock", or Jest does not let the lifted factory refer to it. Each
 * call of whenReachable puts its own resolver here, so tell() ends only the latest wait.
 */
const mockReachable = { tell: () => {} };
jest.mock('@/core/writes/reachable', () => ({
  whenReachable: () => new Promise<void>((done) => (mockReachable.tell = done)),
}));

/**
 * Shared by the tests, its map included, and also what a boot with nothing stored has to equal.
 */
const NEW: AssistantBoot = { sessionId: null, messages: [], cards: new Map() };
const client = createTestClient();
/**
 * Gives each opened chat its own user, so that no cart or session kept under a user id reaches the
 * next test.
 */
let users = 0;
/** Whether another tab hides the screen. */
let isHidden = false;

/**
 * The user has to be signed in before the hook is mounted, since the hook starts with the session
 * and cart of whoever is there. The result is returned only after the first requests are done.
 */
async function openChat(boot = NEW) {
  users += 1;
  await signInBuyer(`user${users}`);
  const Frame = queryFrame(client);
  const { result, rerender } = await renderHook(() => useAssistantChat(boot), {
    wrapper: ({ children }) => (
      <Frame>
        <SessionProvider>
          <Activity mode={isHidden ? 'hidden' : 'visible'}>{children}</Activity>
        </SessionProvider>
      </Frame>
    ),
  });
  await comeToRest(client);
  // The wrapper reads isHidden while it renders, so the flag is set first and the rerender brings
  // it in. A test that hides the screen has to show it again, or the next chat would open hidden.
  const hide = async (hidden: boolean) => {
    isHidden = hidden;
    await rerender({});
    await comeToRest(client);
  };
  return { chat: result, hide, userId: `user${users}` };
}

/** Does something in the conversation and waits until all has come to rest. */
async function perform(action: () => unknown) {
  // The action is awaited inside act, so a promise it returns is waited for. One that would stay
  // open must not be returned.
  await act(async () => {
    await action();
  });
  await comeToRest(client);
}

type Chat = Awaited<ReturnType<typeof openChat>>['chat'];
/**
 * Joins status and text, so that one comparison covers the order, the state and the words of all
 * messages.
 */
const saidIn = ({ current }: Chat) =>
  current.messages.map((message) => `${message.status} ${textOf(message)}`);
/**
 * Gives one list for each message, empty where it has no cards. Notes appear by their text because
 * their wording is what the cart tests check.
 */
const cardsIn = ({ current }: Chat) =>
  current.messages.map(({ id }) =>
    (current.cards.get(id) ?? []).map((card) => (card.kind === 'note' ? card.text : card.kind)),
  );

const products = (items: string[], more = {}) => ({
  items: items.map((product_id) => ({ product_id, name: product_id })),
  ...more,
});
/**
 * cartKeyOf prefers msbi_id, so the key of product a is m-a. A line put in by hand needs the same
 * msbi_id to be the same line.
 */
const cartEvent = (action: string, id: string, qty: number) =>
  sse('cart', { action, product: { product_id: id, msbi_id: `m-${id}`, name: id }, qty });

/** A stream that the test feeds piece by piece. */
function feed() {
  // Each pull of the reader leaves a resolver here, and give() hands its piece to the oldest. When
  // no pull is waiting the piece is dropped. perform lets the reader pull again before the next
  // piece is given.
  const waiting: ((piece: string) => void)[] = [];
  async function* pieces() {
    for (;;) yield await new Promise<string>((resolve) => waiting.push(resolve));
  }
  return { pieces: pieces(), give: (piece: string) => perform(() => waiting.shift()?.(piece)) };
}

beforeEach(() => {
  // The default is an account without a cart seller. seller() answers the same path in its own
  // way.
  answerRequests({ 'POST check': () => ({ cartSellerOwnerId: null }) });
});
afterEach(() => client.clear());

test('shows an answer as it comes, and keeps its cards beside it', async () => {
  const { chat, userId } = await openChat();
  const stream = feed();
  const sent = answerStreams(() => stream);
  await perform(() => chat.current.send(' سلام '));
  expect(chat.current).toMatchObject({ isStreaming: true, canSend: false });
  // While an answer runs, send refuses and says so by its result; the message is not queued.
  expect(chat.current.send('دوباره')).toBe(false);

  // Taken in the middle of the stream, to be compared by identity after more pieces have come.
  const { send, retry, pageProducts, cart } = chat.current;
  await stream.give(sse('session', { session_id: 's' }) + sse('tool', { name: 'search_products' }));
  expect(chat.current.activity).toBe('در حال جستجوی کالا…');
  await stream.give(sse('products', products(['a'])) + sse('delta', { text: 'بله' }));
  // The first visible piece of the answer ends the notice about the tool.
  expect(chat.current.activity).toBeNull();
  expect(cardsIn(chat)).toEqual([[], ['products']]);
  // Or each piece would redraw every answer.
  for (const [now, before] of [
    [chat.current.send, send],
    [chat.current.retry, retry],
    [chat.current.pageProducts, pageProducts],
    [chat.current.cart.add, cart.add],
    [chat.current.cart.lines, cart.lines],
  ]) {
    expect(now).toBe(before);
  }
  // The text after the done event must not show: the answer stays as it was, without the x.
  await stream.give(
    sse('dashboard', { sections: [{ key: 'a', status: 'slow' }] }) +
      sse('done') +
      sse('delta', { text: 'x' }),
  );
  expect(saidIn(chat)).toEqual(['complete سلام', 'complete بله']);
  expect(await readStoredSession(userId, 'shop')).toBe('s');

  answerStreams(() => ({ pieces: [sse('delta', { text: 'خواندم' })] }));
  await perform(() => chat.current.send('', ['photo'], { bank: 'x' }));
  // The second question and its answer add two messages without cards, and the cards of the first
  // answer stay with it.
  expect(cardsIn(chat)).toEqual([[], ['products', 'dashboard'], [], []]);
  const card = chat.current.cards.get(chat.current.messages[1]!.id)?.[1];
  // The section was still slow when its answer ended, and by then nothing could fill it any more,
  // so it is shown as timed out.
  expect(card).toMatchObject({ dashboard: { sections: [{ status: 'timeout' }] } });
  // The spaces around the text are gone, and no session is sent because none was known yet.
  expect(sent[0]?.body).toEqual({ message: 'سلام' });
  // A photo sent without words gets a sentence of its own, so that the question is not shown
  // empty.
  expect(chat.current.messages.map(textOf)[2]).toBe('این رسید را بخوان');
});

test('a stopped answer keeps its text, and nothing comes after it', async () => {
  const { chat } = await openChat();
  const stream = feed();
  answerStreams(() => stream);
  await perform(() => chat.current.send('سلام'));
  await stream.give(sse('delta', { text: 'نیمه' }));
  await perform(() => chat.current.stop());
  // This resolves the pull that was open when the answer was stopped. The products it brings must
  // not become a card.
  await stream.give(sse('products', products(['a'])));
  // A stopped answer counts as complete and not as failed.
  expect(saidIn(chat)).toEqual(['complete سلام', 'complete نیمه']);
  expect(cardsIn(chat)).toEqual([[], []]);
  expect(chat.current.canSend).toBe(true);
});

test('an answer goes on behind another tab', async () => {
  const { chat, hide } = await openChat();
  const stream = feed();
  answerStreams(() => stream);
  await perform(() => chat.current.send('سلام'));
  // A hidden Activity keeps its state but cleans up its effects, so a stream bound to an effect of
  // the screen would end here.
  await hide(true);
  await stream.give(sse('delta', { text: 'یک' }) + sse('products', products(['a'])));
  await stream.give(sse('delta', { text: ' دو' }) + sse('done'));
  await hide(false);
  expect(saidIn(chat)).toEqual(['complete سلام', 'complete یک دو']);
  expect(cardsIn(chat)).toEqual([[], ['products']]);
  expect(chat.current.canSend).toBe(true);
});

test('a retry takes back what the broken answer did, and sends the same question', async () => {
  const { chat } = await openChat();
  // The user's own piece of a, put in before the answer. It has to survive the retry.
  await perform(() => chat.current.cart.add({ product_id: 'a', msbi_id: 'm-a', name: 'a' }, 1));
  const broken = async function* () {
    yield cartEvent('add', 'a', 2) + cartEvent('add', 'b', 1) + sse('products', products(['a']));
    throw new Error('socket closed');
  };
  // Only the first request breaks. The next question and the retry each get an answer that adds
  // two of a.
  let isBroken = true;
  const sent = answerStreams(() => {
    const pieces = isBroken
      ? broken()
      : [cartEvent('add', 'a', 2) + sse('delta', { text: 'بله' }) + sse('done')];
    isBroken = false;
    return { pieces };
  });
  await perform(() => chat.current.send('بخوان', ['photo'], { bank: 'ملت' }));
  const lines = () => chat.current.cart.lines.map(({ product_id, qty }) => `${product_id}${qty}`);
  // One from the user and two from the answer make three of a.
  expect(lines()).toEqual(['a3', 'b1']);
  expect(chat.current.messages[1]).toMatchObject({
    status: 'error',
    errorMessage: expect.stringContaining('اینترنت'),
  });

  await perform(() => chat.current.send('بعدی'));
  await perform(() => chat.current.retry(chat.current.messages[1]!.id));
  // The next question raises a from 3 to 5. Taking back the broken answer gives 5 + 1 - 3 = 3 for
  // a and 1 + 0 - 1 = 0 for b, which removes it. The new answer then adds 2, so a is 5 again.
  expect(lines()).toEqual(['a5']);
  // The question that was tried again moves to the end with its new answer, behind what was said
  // meanwhile.
  expect(saidIn(chat)).toEqual(['complete بعدی', 'complete بله', 'complete بخوان', 'complete بله']);
  expect(cardsIn(chat).at(-1)).toEqual(['۲ عدد a به سبد اضافه شد.']);
  // The third request is the retry. It repeats the first in full, with the photo and the answers
  // about the receipt.
  expect(sent[2]?.body).toEqual(sent[0]?.body);
  expect(sent[0]?.body).toMatchObject({ attachmentIds: ['photo'], receiptAnswers: { bank: 'ملت' } });
});

test('while a broken answer is taken back nothing of it can be confirmed, and what was confirmed stays', async () => {
  const { chat } = await openChat();
  const request = { action_id: 'p', preview: { kind: 'purchase_order' } };
  const broken = async function* () {
    yield cartEvent('add', 'a', 1) + sse('confirm', request);
    throw new Error('socket closed');
  };
  // Every request for messages breaks, the retry as well, while a decision about a confirmation
  // succeeds.
  const sent = answerStreams(({ path }) =>
    path === 'messages' ? { pieces: broken() } : { json: { status: 'done' } },
  );
  await perform(() => chat.current.send('بخر'));
  const id = chat.current.messages[1]!.id;
  // The retry is started and not awaited, so that the next check sees the cards while the taking
  // back is still under way.
  await act(async () => {
    chat.current.retry(id);
  });
  expect(chat.current.cards.get(id)?.some(({ kind }) => kind === 'confirm') ?? false).toBe(false);
  await comeToRest(client);
  expect(sent).toHaveLength(2);

  // The retry has replaced the answer, so its id has to be read anew.
  const again = chat.current.messages[1]!.id;
  const card = chat.current.cards.get(again)?.find(({ kind }) => kind === 'confirm');
  await perform(() => card?.kind === 'confirm' && decide(card.confirm, 'confirm', null));
  await perform(() => chat.current.retry(again));
  // toContain compares by identity: the very card that was decided has to remain.
  expect(chat.current.cards.get(again)).toContain(card);
  // The first retry took one back and its answer added one again. The second took nothing back,
  // because something had been confirmed by then.
  expect(chat.current.cart.lines).toMatchObject([{ qty: 1 }]);
  // The refused retry sends no question, so there are still only the first one and its first
  // retry.
  expect(sent.filter(({ path }) => path === 'messages')).toHaveLength(2);
});

// The first piece holds no event at all. The second holds well-formed events, but neither a
// session, an empty products payload nor the end gives the user something to see.
test.each([
  ['the page of a proxy', '<html>\n\n</html>'],
  ['nothing that can be shown', sse('session', { session_id: 's' }) + sse('products', {}) + sse('done')],
])('an answer of %s is a failure that can be tried again', async (_, piece) => {
  const { chat } = await openChat();
  answerStreams(() => ({ pieces: [piece] }));
  await perform(() => chat.current.send('سلام'));
  expect(chat.current.messages[1]).toMatchObject({
    status: 'error',
    errorMessage: 'پاسخ دستیار دریافت نشد.',
  });
  answerStreams(() => ({ pieces: [sse('delta', { text: 'بله' })] }));
  await perform(() => chat.current.retry(chat.current.messages[1]!.id));
  // The retry replaces the failed pair; the question does not appear twice.
  expect(saidIn(chat)).toEqual(['complete سلام', 'complete بله']);
});

test('while nobody knows whether there is a cart seller, the cart takes and claims nothing', async () => {
  // Read at each request, so the same handler can fail first and answer later in the test.
  let isKnown = false;
  const sent = answerRequests({
    'POST check': () => {
      if (!isKnown) throw new ApiError('network', 'قطع است');
      return { cartSellerOwnerId: null };
    },
  });
  const { chat } = await openChat();
  // How often a reading is tried is the rule of the whole app.
  expect(linesOf(sent)).toEqual(['POST check']);
  answerStreams(() => ({
    pieces: [cartEvent('add', 'a', 1), cartEvent('remove', 'b', 0), sse('delta', { text: '.' })],
  }));
  await perform(() => chat.current.send('بخر'));
  // Removing b from an empty cart leaves 0 where 0 is wanted, so noteOf can doubt it only through
  // isUnknown. Comparing quantities alone would claim that b was removed.
  expect([chat.current.cart.lines, cardsIn(chat)]).toEqual([
    [],
    [[], [expect.stringMatching(/«a».*دیده نمی‌شود/), expect.stringMatching(/«b».*دیده نمی‌شود/)]],
  ]);
  expect(currentToast()).toMatchObject({ text: 'قطع است', tone: 'danger' });
  isKnown = true;
  // The failed check is not final: the next change asks again and goes through.
  await perform(() => chat.current.cart.add({ product_id: 'a', name: 'a' }, 1));
  expect(chat.current.cart.lines).toHaveLength(1);
});

test('a cart belongs to one business; that of an earlier version goes to the first that needs it', async () => {
  const line = (id: string) => ({ product_id: id, msbi_id: null, name: id, qty: 1 });
  // openChat raises the counter before it signs in, so the cart has to lie under the next number
  // before the chat opens.
  await preferences.set(`assistant.cart.user${users + 1}`, JSON.stringify([line('old')]));
  const { chat } = await openChat();
  const ids = () => chat.current.cart.lines.map(({ product_id: id }) => id);
  const { profile } = sessionStore.get();
  // Changes only the shop in the profile; the user and the mounted chat remain.
  const workAt = (shopId: string) =>
    perform(() => sessionStore.set({ ...sessionStore.get(), profile: profile && { ...profile, shopId } }));
  await perform(() => chat.current.cart.add(line('a'), 1));
  expect(ids()).toEqual(['old', 'a']);
  await workAt('other');
  // The old cart was taken over by the first shop and is not handed out a second time.
  expect(ids()).toEqual([]);
  await perform(() => chat.current.cart.add(line('b'), 1));
  await workAt('shop');
  expect(ids()).toEqual(['old', 'a']);
});

test('waits as long as the service asks', async () => {
  const { chat } = await openChat();
  answerStreams(() => ({ status: 429, headers: { 'Retry-After': '2' } }));
  await perform(() => chat.current.send('سلام'));
  expect(chat.current).toMatchObject({ retrySeconds: 2, canSend: false });
  expect(chat.current.send('سلام')).toBe(false);
  // The seconds run on the real clock, so the wait needs more than the two seconds asked for, and
  // more than the default of waitFor.
  await waitFor(() => expect(chat.current).toMatchObject({ retrySeconds: 0, canSend: true }), {
    timeout: 4000,
  });
});

test('the end of the session breaks the answer off', async () => {
  const { chat, userId } = await openChat();
  const stream = feed();
  answerStreams(() => stream);
  await perform(() => chat.current.send('سلام'));
  // The new state carries no profile, so the answer no longer has an owner.
  await perform(() => sessionStore.set({ status: 'signedIn' }));
  await stream.give(sse('session', { session_id: 's' }));
  expect(chat.current.isStreaming).toBe(false);
  // The session event came after the end, so its id must not be stored for the user who has left.
  expect(await readStoredSession(userId, 'shop')).toBeNull();
});

test('a card takes its next page, and the last one that was asked for', async () => {
  const card: AssistantCard = {
    id: 'c',
    kind: 'products',
    products: products(['a', 'b'], { query: 'q', page: 1, pages: 2 }),
  };
  const message = {
    id: 'm',
    participantId: 'assistant',
    createdAt: '',
    status: 'complete' as const,
    parts: [],
  };
  const { chat } = await openChat({ ...NEW, messages: [message], cards: new Map([['m', [card]]]) });
  const shown = () => {
    const now = chat.current.cards.get('m')?.[0];
    return now?.kind === 'products' ? now.products.items.map((item) => item.product_id) : [];
  };
  // Sends back the page that was asked for, with b on it once more.
  answerStreams(({ body }) => ({
    json: products(['b', 'c'], { page: (body as { page: number }).page, pages: 2 }),
  }));
  await perform(() => chat.current.loadMoreProducts('m', 0));
  expect(shown()).toEqual(['a', 'b', 'c']);
  // The card is on page 2 of 2 now. The next would be 3, so nothing is asked for and the items
  // stay.
  await perform(() => chat.current.loadMoreProducts('m', 0));
  expect(shown()).toEqual(['a', 'b', 'c']);

  // Holds back the answer for page 1 until the one for page 2 has been shown.
  const late: (() => void)[] = [];
  answerStreams(async ({ body }) => {
    const { page } = body as { page: number };
    if (page === 1) await new Promise<void>((resolve) => late.push(resolve));
    return { json: products([`page${page}`]) };
  });
  // Only the second promise is returned. Waiting for the first as well would never end, because
  // its answer is released later.
  await perform(() => {
    chat.current.pageProducts('m', 0, 1);
    return chat.current.pageProducts('m', 0, 2);
  });
  await perform(() => late[0]?.());
  // The answer for page 1 came last but was asked for first, so it must not replace page 2.
  expect(shown()).toEqual(['page2']);
});

describe('the cart of an account with a cart seller', () => {
  type Line = { orderDetailId: string; msbiId: string; baseItemId: string; qty: number };
  /** Loses the answers of the paths in `lost`, before or after the work was done. */
  function seller(lines: Line[] | null, refused: string[] = []) {
    /** `isCut`: nothing gets through. `cuts`: so it will be after the next write, which has arrived. */
    const basket = { lines, isCampaign: false, isCut: false, cuts: false, isLate: false };
    // Stands for the way to the service: while it is cut, readings fail as well as writes.
    const connected = <Reply,>(reply: Reply) => {
      if (basket.isCut) throw new ApiError('network', 'قطع است');
      return reply;
    };
    // Called after the lines were changed. With cuts set, the write stands in the basket but its
    // answer is lost, and the readings that follow fail too. cuts is cleared, so it serves for one
    // write.
    const arrived = () => {
      basket.isCut = basket.cuts;
      basket.cuts = false;
      connected(null);
    };
    // Throws before the basket is touched, so a refused write leaves no trace.
    const refuse = (path: string) => {
      if (refused.includes(path)) throw new ApiError('business', 'refused');
    };
    // Lines that are null mean that there is no basket, and the summary is then an empty list. An
    // empty array is an open basket with nothing in it.
    const sent = answerRequests({
      'POST check': () => ({ cartSellerOwnerId: 'seller' }),
      'GET ownerNetwork': () => [{ ownerNetworkId: 'store', masterOwnerId: 'seller' }],
      'GET order/orderHeaderSummery': () =>
        connected(basket.lines)
          ? [
              {
                orderHeaderId: 'basket',
                storeId: 'store',
                itemCount: basket.lines?.length,
                isCampaignBasket: basket.isCampaign,
              },
            ]
          : [],
      'GET order/orderHeaderListSummery/basket': () => connected({ list: basket.lines }),
      'POST order': () => {
        basket.lines = [];
      },
      'POST order/selectedItems/add': ({ body }) => {
        refuse('add');
        const [store] = (
          body as { stores: { items: { marketSourceBaseItemId: string; orderQty: number }[] }[] }
        ).stores;
        // One good that is not sold fails the whole request before any line is added, so the
        // caller has to find out which of the goods can go in.
        if (store!.items.some(({ marketSourceBaseItemId }) => refused.includes(marketSourceBaseItemId))) {
          throw new ApiError('business', 'not sold here');
        }
        for (const { marketSourceBaseItemId: msbiId, orderQty: qty } of store!.items) {
          // Takes the "m-" off again, so that m-c becomes product c.
          basket.lines?.push({ orderDetailId: `line-${msbiId}`, msbiId, baseItemId: msbiId.slice(2), qty });
        }
        arrived();
      },
      'PUT order/orderDetail': ({ body }) => {
        refuse('change');
        // Fails without changing the line. A test that wants the write to arrive late puts the new
        // quantity into the basket itself.
        if (basket.isLate) throw new ApiError('timeout', 'دیر شد');
        const { orderDetailId, orderQty } = body as { orderDetailId: string; orderQty: number };
        // The quantity that is sent replaces the old one; it is not added to it.
        for (const line of basket.lines ?? []) if (line.orderDetailId === orderDetailId) line.qty = orderQty;
        arrived();
      },
    });
    return { basket, sent };
  }
  // Uses the same "m-" rule as cartEvent, so that events, products and basket lines meet under one
  // key.
  const line = (id: string, qty: number): Line => ({
    orderDetailId: id,
    msbiId: `m-${id}`,
    baseItemId: id,
    qty,
  });
  const item = (id: string) => ({ product_id: id, msbi_id: `m-${id}`, name: id });
  const qtysIn = ({ current }: Chat) =>
    current.cart.lines.map(({ product_id, qty }) => `${product_id}${qty}`);

  test('is its basket, and a change touches only its own line', async () => {
    const { basket, sent } = seller([line('a', 2), line('b', 1)]);
    const { chat } = await openChat();
    await waitFor(() => expect(qtysIn(chat)).toEqual(['a2', 'b1']));
    // Somebody else has changed the basket since it was read.
    basket.lines = [line('a', 5), line('c', 1)];
    // Forgets the requests of the opening; only the writes after it count.
    sent.length = 0;
    // Both are started at once. The second has to wait for the first, or both would count from 5
    // and write 6.
    await perform(() =>
      Promise.all([chat.current.cart.add(item('a'), 1), chat.current.cart.add(item('a'), 1)]),
    );
    // Counted from the 5 that the service holds now and not from the 2 last shown: 5 + 1 = 6, then
    // 6 + 1 = 7. No other line is written.
    expect(writesOf(sent)).toEqual([
      { orderDetailId: 'a', orderQty: 6 },
      { orderDetailId: 'a', orderQty: 7 },
    ]);
    // The cart also takes over what others did: b is gone and c is there.
    expect(qtysIn(chat)).toEqual(['a7', 'c1']);
  });

  test('counts from what is typed on the screens of its basket, and waits for what may still arrive', async () => {
    const { basket, sent } = seller([line('a', 2)]);
    const { chat } = await openChat();
    // Plays the quantity field on the basket's own screen. It shares its pending value with the
    // cart of the assistant, and seen is the quantity the typist had before them.
    const type = (qty: number, seen: number) =>
      fieldOf(basketQty, itemOfLine('basket', line('a', 2))).change({ text: `${qty}`, value: qty }, { seen });
    const add = () => perform(() => chat.current.cart.add(item('a'), 1));
    sent.length = 0;
    type(40, 2);
    await add();
    // The typed 40 has to go out first. An add counted from the old 2 would write 3 and lose it.
    expect(writesOf(sent).map((body) => (body as { orderQty: number }).orderQty)).toEqual([40, 41]);

    basket.isLate = true;
    type(50, 41);
    // The fate of the typed 50 is open after its time-out, so the add does not go through, and the
    // toast names the value that may still arrive.
    await add();
    expect(currentToast()?.text).toMatch(/«۵۰» شاید هنوز در راه/);
    basket.isLate = false;
    // The late value arrives. The next add finds 50 in the basket and can count from it again.
    basket.lines = [line('a', 50)];
    await add();
    expect([qtysIn(chat), basket.lines]).toEqual([['a51'], [line('a', 51)]]);
  });

  test('opens a basket where there is none', async () => {
    const { sent } = seller(null);
    const { chat } = await openChat();
    let counts: unknown;
    await perform(async () => {
      counts = await chat.current.cart.addAll(['a', 'b', 'c'].map((id) => ({ product: item(id), qty: 2 })));
    });
    expect(counts).toEqual({ added: 3, already: 0 });
    expect(qtysIn(chat)).toEqual(['a2', 'b2', 'c2']);
    // Three goods share one new basket; opening one for each would leave them in different
    // baskets.
    expect(linesOf(sent).filter((request) => request === 'POST order')).toHaveLength(1);
  });

  test.each([
    ['an open', [line('a', 2)]],
    ['a new', null],
  ])('takes what can lie in %s basket, and counts no more', async (_, lines) => {
    // b and d are refused, and with them any request that contains them. c and e still have to get
    // in, and only those two may be counted.
    const { sent } = seller(lines, ['m-b', 'm-d']);
    const { chat } = await openChat();
    let counts: unknown;
    await perform(async () => {
      const items = ['b', 'c', 'd', 'e'].map((id) => ({ product: item(id), qty: 1 }));
      counts = await chat.current.cart.addAll(items);
    });
    expect(counts).toEqual({ added: 2, already: 0 });
    expect(qtysIn(chat)).toEqual([...(lines ? ['a2'] : []), 'c1', 'e1']);
    // A new basket is opened once at most, although some of the goods fail on the way.
    expect(linesOf(sent).filter((request) => request === 'POST order')).toHaveLength(lines ? 0 : 1);
  });

  test('keeps the goods of a campaign in its basket, without a quantity', async () => {
    const { basket } = seller([line('a', 2)]);
    basket.isCampaign = true;
    const { chat } = await openChat();
    answerStreams(() => ({ pieces: [cartEvent('remove', 'a', 0), sse('done')] }));
    await perform(() => chat.current.send('حذف کن'));
    // The line remains with quantity 0. For the cart this is as good as removed, because qtyInCart
    // gives 0 for it.
    expect(basket.lines).toEqual([line('a', 0)]);
    let counts: unknown;
    await perform(async () => {
      counts = await chat.current.cart.addAll([{ product: item('a'), qty: 3 }]);
    });
    // A line without a quantity does not count as held, so a is added and not already there. Its
    // own line is raised to 3, and no second line is made.
    expect([counts, basket.lines]).toEqual([{ added: 1, already: 0 }, [line('a', 3)]]);
    expect(cardsIn(chat)).toEqual([[], ['a از سبد حذف شد.']]);
  });

  test.each([
    ['a new line', []],
    ['a line', [line('a', 5)]],
  ])(
    'takes the same once more into %s, when the user has seen what became of the first',
    async (_, lines) => {
      const { basket } = seller([...lines]);
      const { chat } = await openChat();
      // The quantity before the test, 0 or 5. All later numbers are counted from it, so both cases
      // share the same steps.
      const held = basket.lines?.[0]?.qty ?? 0;
      const add = () => perform(() => chat.current.cart.add(item('a'), 10));
      // The write will arrive but its answer will not, so the app cannot tell whether the 10 are
      // in the basket.
      basket.cuts = true;
      await add();
      basket.isCut = false;
      // Pressed again without a look at the cart: it is the same one.
      await add();
      // The second press finds the first change in the basket and does not repeat it: 5 becomes
      // 15, not 25.
      expect(qtysIn(chat)).toEqual([`a${held + 10}`]);
      basket.cuts = true;
      await add();
      basket.isCut = false;
      // The connection is back, so the app looks at the basket and shows the outcome to the user.
      await perform(() => mockReachable.tell());
      expect(qtysIn(chat)).toEqual([`a${held + 20}`]);
      await add();
      // The user has seen the outcome by now, so the same press is a new wish: 25 becomes 35.
      expect(qtysIn(chat)).toEqual([`a${held + 30}`]);
    },
  );

  test('says that a change of the assistant is not known yet, and then what became of it', async () => {
    const { basket } = seller([line('a', 2)]);
    const { chat } = await openChat();
    answerStreams(() => ({ pieces: [cartEvent('add', 'a', 10), sse('done')] }));
    basket.cuts = true;
    await perform(() => chat.current.send('بخر'));
    // The change has a look left to do, and until then noteOf says neither that it worked nor that
    // it failed.
    expect(cardsIn(chat)[1]).toEqual([expect.stringMatching('هنوز معلوم نیست')]);
    basket.isCut = false;
    await perform(() => mockReachable.tell());
    // The look finds 12 where 2 lay before, and the difference of 10 is what the note names.
    expect(cardsIn(chat)[1]).toEqual(['۱۰ عدد a به سبد اضافه شد.']);
    expect(qtysIn(chat)).toEqual(['a12']);
  });

  test('follows a change that arrives after its time-out, and does it no second time', async () => {
    const { basket } = seller([line('a', 2)]);
    const { chat } = await openChat();
    const broken = async function* () {
      yield cartEvent('add', 'a', 10);
      throw new Error('socket closed');
    };
    const sent = answerStreams(() => ({ pieces: broken() }));
    basket.isLate = true;
    await perform(() => chat.current.send('بخر'));
    expect(cardsIn(chat)[1]).toEqual([expect.stringMatching('هنوز معلوم نیست')]);
    // What became of the change is still open, so it cannot be taken back. The retry is given up,
    // since asking again could put the 10 in twice.
    await perform(() => chat.current.retry(chat.current.messages[1]!.id));
    expect(sent).toHaveLength(1);
    // Plays the late arrival: 2 + 10 = 12, just what the event wanted.
    basket.lines = [line('a', 12)];
    // tell() is not called here, so the app has to look again by itself. That takes real time,
    // hence the long wait and a limit for the whole test above it.
    await waitFor(() => expect(cardsIn(chat)[1]).toEqual(['۱۰ عدد a به سبد اضافه شد.']), { timeout: 15_000 });
    expect(qtysIn(chat)).toEqual(['a12']);
  }, 20_000);

  test('claims nothing that the service refused', async () => {
    // Both ways into the basket are closed: raising the line of a and adding a line for b.
    seller([line('a', 2)], ['add', 'change']);
    const { chat } = await openChat();
    answerStreams(() => ({ pieces: [cartEvent('add', 'a', 1), cartEvent('add', 'b', 1), sse('done')] }));
    await perform(() => chat.current.send('بخر'));
    // The basket holds 2 of a where 3 are wanted and none of b where 1 is, so neither note may say
    // that something was added.
    expect(cardsIn(chat)[1]).toEqual(['a', 'b'].map((id) => expect.stringMatching(`«${id}».*دیده نمی‌شود`)));
    expect(qtysIn(chat)).toEqual(['a2']);
    expect(currentToast()).toMatchObject({ tone: 'danger' });
  });
});

describe('the stored conversation', () => {
  test.each([
    ['user', 'shop', 's'],
    ['user', 'other', null],
    ['other', 'shop', null],
  ])('is found by %s in %s: %s', async (userId, shopId, found) => {
    // The session is stored for a user and a shop together, and both have to match for it to be
    // found.
    await writeStoredSession('user', 's', 'shop');
    expect(await readStoredSession(userId, shopId)).toBe(found);
  });

  test('is kept when its history cannot be read, and forgotten when the service has twice said so', async () => {
    await writeStoredSession('user', 's', 'shop');
    answerStreams(() => ({ status: 500 }));
    // A failed reading says nothing about the conversation, so its id is kept and the failure
    // handed on.
    expect(await loadAssistantBoot('user', 'shop')).toMatchObject({
      sessionId: 's',
      failure: expect.any(Error),
    });
    // The first reading does not find the conversation and the second does. A single 404 must not
    // lose it.
    const statuses = [404, 200];
    answerStreams(() => ({ status: statuses.shift(), json: [] }));
    expect(await loadAssistantBoot('user', 'shop')).toMatchObject({ sessionId: 's' });
    answerStreams(() => ({ status: 404 }));
    expect(await loadAssistantBoot('user', 'shop')).toEqual(NEW);
    // Leaves time for a removal that may still be running when the loading has already answered.
    await nextTask();
    expect(await readStoredSession('user', 'shop')).toBeNull();
  });

  // The same action appears in the history as pending, although its decision is already on its
  // way.
  const request = { action_id: 'late', preview: { kind: 'purchase_order' } };
  const history = [
    {
      index: 1,
      role: 'assistant',
      events: [{ type: 'confirm', data: { ...request, state: { status: 'pending' } } }],
    },
  ];
  test.each([
    ['that is read', { json: history }],
    ['that cannot be read', { status: 500 }],
    ['that does not know it', { json: [] }],
  ])('shows a confirmation that is on its way at the start as such, with a history %s', async (_, reply) => {
    await signInBuyer('user');
    await writeStoredSession('user', 's', 'shop');
    // Takes the resolver of the decision's request, which stays open until the end of the test.
    let answer = (_: object) => {};
    answerStreams(({ method }) =>
      method === 'POST' ? new Promise<object>((resolve) => (answer = resolve)) : reply,
    );
    // Not awaited: the decision has to be on its way while the history is read.
    const decided = decide(request, 'confirm', 's');
    // Gives one entry for each confirmation shown, true where it can still be decided. An empty
    // list means that none is shown.
    const open = async () => {
      const { cards } = await loadAssistantBoot('user', 'shop');
      return confirmsIn(cards).map((confirm) => isUndecided(decidingOf(confirm).get()));
    };
    // One confirmation, already being decided. In the last two cases the history does not hold it,
    // so it has to come from the decision under way.
    expect(await open()).toEqual([false]);
    await signInBuyer('other');
    // The decision belongs to the first user. For this one no confirmation may appear as being
    // decided, and an empty list is right too.
    expect(await open()).not.toContain(false);
    await signInBuyer('user');
    // By then it can't arrive any more.
    const now = Date.now();
    // Moves only what Date.now returns; timers run on as before.
    const clock = jest.spyOn(Date, 'now').mockReturnValue(now + 61_000);
    expect(await open()).not.toContain(false);
    clock.mockRestore();
    // The open request is answered and awaited, so that nothing of it runs on into the next case.
    answer({ json: { status: 'done' } });
    await decided;
  });
});
