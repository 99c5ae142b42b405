/*
 * Runs the assistant's HTTP service from end to end: asking in chat, deciding on proposed
 * purchases, uploading photos and booking receipts. The talk helper signs a person in and
 * remembers the conversation id, so successive questions continue one conversation. An answer that
 * proposes something carries a confirm event, whose action_id the tests then send to the confirm
 * or cancel route. State lives in the service behind a test client, so people who must see each
 * other's effects share one client, while a test that makes its own starts apart from the others.
 */
import type {
  ActionDecision,
  AssistantHistoryMessage,
  CartEvent,
  ConfirmRequest,
  ReceiptPrepareResult,
  ReceiptQuestions,
  ReceiptReading,
} from '../../src/features/assistant/protocol/records';
import type { BasketRow } from '../../src/features/buying/baskets/records';
import { orderCategoryFor } from '../../src/features/orders/kinds';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { BUYER, PASSWORD, SELLER, TRAINEE, WAREHOUSEMAN } from '../accounts';
import { createTestClient } from '../testClient';

/** Somebody who talks to the assistant of a service whose answers don't pause. */
async function talk(mobileNumber: string, client = createTestClient()) {
  // Without this the streamed answers would wait between words and events, and the tests would
  // take that time too.
  await client.call('POST', '/control/assistant', { pace: { wordMs: 0, eventMs: 0 } });
  const { data } = await client.call<{ token: string }>('POST', 'sec/login', {
    mobileNumber,
    password: PASSWORD,
  });
  // Having a body is what makes a request a POST, so callers with nothing to send still pass {}. A
  // form goes out as it is, because fetch must write the multipart boundary itself; other bodies
  // become JSON.
  const request = (path: string, body?: object) =>
    client.service.request(`/erp/api/${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { authorization: `Bearer ${data.token}` },
      body: body instanceof FormData ? body : body && JSON.stringify(body),
    });
  const json = async <T>(path: string, body?: object) => (await (await request(path, body)).json()) as T;
  // Undefined until the first answer. JSON.stringify drops undefined keys, so the first message
  // goes without a session and later ones name the one they continue.
  let sessionId: string | undefined;
  return {
    client,
    request,
    json,
    call: client.withToken(data.token),
    sessionId: () => sessionId,
    /** Gives what the answer shows, by the name of the event. */
    async ask(message: string, more: object = {}) {
      const answer = await (await request('chat/messages', { message, sessionId, ...more })).text();
      const shown: Record<string, unknown> = {};
      // A blank line ends each frame; the filter drops the empty piece left after the last one.
      for (const frame of answer.split('\n\n').filter(Boolean)) {
        // Expects one event line followed by one data line. A frame of another form leaves text
        // empty, and JSON.parse then throws, which fails the test.
        const [, event = '', text = ''] = /^event: (\w+)\ndata: (.*)$/.exec(frame) ?? [];
        // A repeated event keeps only its last data, so shown.delta is the final piece of text and
        // not the whole answer.
        shown[event] = JSON.parse(text);
      }
      sessionId = (shown.session as { session_id: string }).session_id;
      return shown;
    },
  };
}

const photo = () => {
  // Three bytes will do for a photo here, since keepPhoto checks that a file came and does not
  // look into the picture.
  const form = new FormData();
  form.append('file', new File([new Uint8Array([1, 2, 3])], 'receipt.jpg', { type: 'image/jpeg' }));
  form.append('kind', 'pos_voucher');
  return form;
};

test('offers its tools to some, a few or none of them', async () => {
  const client = createTestClient();
  const counts = [];
  for (const person of [SELLER, WAREHOUSEMAN, TRAINEE]) {
    const { json } = await talk(person, client);
    counts.push((await json<{ tools: string[] }>('chat/capabilities')).tools.length);
  }
  expect(counts).toEqual([17, 3, 0]);
});

test('a confirmed purchase is one order, however often it is confirmed', async () => {
  const buyer = await talk(BUYER);
  const requests = async () =>
    (await buyer.call<{ list: { orderHeaderId: string }[] }>('POST', 'sal/order/orderStateList', {})).data
      .list;
  const before = await requests();
  const { confirm } = await buyer.ask('۱۰ تا لنت ترمز سفارش بده');
  const { action_id } = confirm as ConfirmRequest;
  const decide = (decision: string) => buyer.request(`chat/actions/${action_id}/${decision}`, {});

  // Both are sent before either is answered. Whichever comes second finds the action executing and
  // gets 409; sorting makes the check independent of who wins.
  const replies = await Promise.all([decide('confirm'), decide('confirm')]);
  expect(replies.map(({ status }) => status).sort()).toEqual([200, 409]);
  const again = (await (await decide('confirm')).json()) as ActionDecision;
  // Even cancel returns the earlier result, because decide looks for a stored decision before it
  // looks at the word in the path.
  expect(await (await decide('cancel')).json()).toEqual(again);
  expect(again).toMatchObject({ status: 'done', orders: [{ order_header_id: expect.any(String) }] });

  // Compares by id with the list taken beforehand, so orders that the buyer already had don't
  // count.
  const added = (await requests()).filter(
    (one) => !before.some((old) => old.orderHeaderId === one.orderHeaderId),
  );
  expect(added.map(({ orderHeaderId }) => orderHeaderId)).toEqual([again.orders?.[0]?.order_header_id]);

  const { messages } = await buyer.json<{ messages: AssistantHistoryMessage[] }>(
    `chat/sessions/${buyer.sessionId()}/messages`,
  );
  // The history shows the proposal with its outcome, so a reopened conversation doesn't offer it
  // again as undecided.
  expect(messages.at(-1)?.events).toMatchObject([
    { type: 'confirm', data: { action_id, state: { status: 'done' } } },
  ]);
  const other = await talk(SELLER, buyer.client);
  // The seller uses the same service, so the conversation and action do exist there; 404 keeps
  // that from being told to another person.
  expect((await other.request(`chat/sessions/${buyer.sessionId()}/messages`)).status).toBe(404);
  expect((await other.request(`chat/actions/${action_id}/confirm`, {})).status).toBe(404);
});

test('a purchase that was cancelled or has expired is not ordered', async () => {
  const buyer = await talk(BUYER);
  const propose = async () => ((await buyer.ask('لنت ترمز سفارش بده')).confirm as ConfirmRequest).action_id;
  const cancelled = await propose();
  await buyer.request(`chat/actions/${cancelled}/cancel`, {});
  // A cancelled action answers with its stored decision, whereas an expired one has none and is
  // refused with 410.
  expect(await buyer.json(`chat/actions/${cancelled}/confirm`, {})).toMatchObject({ status: 'cancelled' });

  const expired = await propose();
  await buyer.client.call('POST', '/control/assistant', { expireActions: true });
  expect((await buyer.request(`chat/actions/${expired}/confirm`, {})).status).toBe(410);
});

test('a purchase whose price has changed since it was shown is not ordered', async () => {
  const buyer = await talk(BUYER);
  const { confirm } = await buyer.ask('لنت ترمز سفارش بده');
  const { action_id } = confirm as ConfirmRequest;
  const seller = await buyer.client.signIn(SELLER);
  const offer = { ownerMarketSourceBaseItemId: 'dev-item-4', salePrice: 40_000_000 };
  // Checked so that the failure below can only follow from a price that was really changed.
  expect((await seller('PUT', 'inv/ownerMarketSourceBaseItem', offer)).success).toBe(true);
  expect(await buyer.json(`chat/actions/${action_id}/confirm`, {})).toMatchObject({
    status: 'failed',
    message: expect.stringMatching('قیمت'),
  });
});

test('the cart is the basket of the buyer: what is ordered leaves it', async () => {
  const buyer = await talk(BUYER);
  const baskets = `sal/order/orderHeaderSummery?category=${orderCategoryFor('goods')}&orderStateId=${ORDER_STATE.draft}`;
  // Reads the baskets anew on each call, and passes over rejected ones, which share the draft
  // state.
  const cart = async () =>
    (await buyer.call<{ list: BasketRow[] }>('GET', baskets)).data.list.find(({ isRejected }) => !isRejected);
  const orderHeaderId = (await cart())?.orderHeaderId;

  // The app is told of a change, and writes it itself.
  const { cart: change, delta } = await buyer.ask('تعداد لنت ترمز را در سبد ۵ کن');
  expect([change, delta]).toMatchObject([{ action: 'set', qty: 5 }, {}]);
  const { confirm: old } = await buyer.ask('سبد را سفارش بده');
  // Still 12 and not 5: the answer above only described the change, and the basket in the service
  // stayed as it was.
  expect((old as ConfirmRequest).preview.stores?.[0]?.lines?.map(({ qty }) => qty)).toEqual([12, 1]);

  // Changes the basket after the proposal was made, so confirming the old one must fail instead of
  // ordering quantities the buyer was not shown.
  const items = [{ marketSourceBaseItemId: (change as CartEvent).product.msbi_id, orderQty: 4 }];
  await buyer.call('POST', 'sal/order/selectedItems/add', { stores: [{ orderHeaderId, items }] });
  const confirm = (request: unknown) =>
    buyer.json<ActionDecision>(`chat/actions/${(request as ConfirmRequest).action_id}/confirm`, {});
  expect(await confirm(old)).toMatchObject({ status: 'failed', message: expect.stringMatching('تغییر') });

  const { confirm: request } = await buyer.ask('سبد را سفارش بده');
  // The order keeps the id of the basket: the draft itself becomes the order, which is why no cart
  // is left afterwards.
  expect(await confirm(request)).toMatchObject({
    status: 'done',
    orders: [{ order_header_id: orderHeaderId }],
  });
  expect(await cart()).toBeUndefined();
  expect((await buyer.ask('سبد را سفارش بده')).confirm).toBeUndefined();
});

test('a photographed receipt is questioned, confirmed and found in the books, once', async () => {
  const seller = await talk(SELLER);
  const { attachment_id } = await seller.json<{ attachment_id: string }>('chat/attachments', photo());
  const { voucher } = await seller.ask('این رسید را بخوان', { attachmentIds: [attachment_id] });
  const { fields } = voucher as ReceiptReading;

  const { receipt_questions } = await seller.ask('بله، ثبت کن');
  const questions = receipt_questions as ReceiptQuestions;
  // Answers each question with its first option, or with the value read from the photo where there
  // are no options. Keyed by field, so the form below can reuse the counterparty and account.
  const receiptAnswers = Object.fromEntries(
    (questions.fields ?? []).map(({ field, options, read_value }) => [
      field,
      options?.[0]?.id ?? String(read_value),
    ]),
  );
  const { confirm } = await seller.ask('پاسخ‌ها', { receiptAnswers });
  const { action_id, preview } = confirm as ConfirmRequest;
  expect(preview).toMatchObject({ kind: 'receipt', amount_rial: 13_750_000 });

  // The form under the receipt has prepared the same one.
  const { result } = await seller.json<{ result: ReceiptPrepareResult }>('chat/receipts/prepare', {
    sessionId: seller.sessionId(),
    attachmentId: attachment_id,
    receiptIndex: 0,
    number: fields?.rrn?.value,
    date: 'دیروز',
    amountRial: '13750000',
    counterparty: receiptAnswers.counterparty,
    account: receiptAnswers.account,
  });

  const decision = await seller.json<ActionDecision>(`chat/actions/${action_id}/confirm`, {});
  expect(decision).toMatchObject({ status: 'done', image_name: expect.any(String) });
  // This action has its own id, so it is no repeat of the stored decision; it fails because the
  // same receipt is already in the books.
  expect(await seller.json(`chat/actions/${result.action_id}/confirm`, {})).toMatchObject({
    status: 'failed',
  });

  const { data } = await seller.call<{ list: object[] }>('POST', 'fin/receipt/list', {
    receiptId: decision.receipt_id,
  });
  expect(data.list).toMatchObject([{ receiptAmountStr: '13,750,000', hasPos: true }]);
});

test('finds the receipt on a photo', async () => {
  const { json } = await talk(SELLER);
  // Just enough of a PNG: the signature's first four bytes, then width at byte 16 and height at
  // byte 20, big-endian as DataView writes by default.
  const header = new DataView(new ArrayBuffer(24));
  header.setUint32(0, 0x89504e47);
  header.setUint32(16, 1000);
  header.setUint32(20, 2000);
  const form = new FormData();
  form.append('file', new File([header.buffer], 'receipt.png'));
  const { suggestion } = await json<{ suggestion: object }>('chat/attachments/suggest-box', form);
  // A tenth is left free on each side: 1000 wide gives x 100 and w 800, 2000 high gives y 200 and
  // h 1600.
  expect(suggestion).toEqual({ x: 100, y: 200, w: 800, h: 1600 });
});

test('asks for what a receipt lacks, and says what is wrong with it', async () => {
  const seller = await talk(SELLER);
  // Holds for one upload only, as keepPhoto clears it, so the same photo is accepted further down.
  await seller.client.call('POST', '/control/assistant', { upload: 'low_quality' });
  const refused = await seller.request('chat/attachments', photo());
  expect([refused.status, await refused.json()]).toMatchObject([422, { code: 'low_quality' }]);

  const { attachment_id } = await seller.json<{ attachment_id: string }>('chat/attachments', photo());
  const prepare = async (more: object) => {
    // The wishes given by a step come last and replace these valid defaults.
    const wishes = { attachmentId: attachment_id, number: '77', date: 'امروز', amountRial: '1000', ...more };
    return (await seller.json<{ result: ReceiptPrepareResult }>('chat/receipts/prepare', wishes)).result;
  };
  // One error for the thirteenth month and one for the zero amount: both are reported together,
  // while missing choices are asked for one at a time.
  expect((await prepare({ date: '1405/13/01', amountRial: '0' })).errors).toHaveLength(2);
  const question = await prepare({});
  expect(question).toMatchObject({ complete: false, field: 'counterparty' });
  expect(await prepare({ counterparty: question.options?.[0]?.id })).toMatchObject({ field: 'account' });
});
