/**
 * The chat service: plain JSON and streams of events, without the envelope of the others. `answers.ts` says what it
 * understands, `tools.ts` for whom. A message can also ask for a fault:
 *
 *     خطا        the answer breaks off with a failure         ممنوع     the service stops its answer itself
 *     قطع شو     the connection is lost in the middle         ۴۲۹       too many messages: wait 5 seconds
 *     ۴۰۰ تکه    an answer of so many pieces
 *
 * Refused tokens, failures and lost answers come from `/control/tokens` and `/control/rules`, and
 *
 *     POST /control/assistant { pace?, upload?, barcode?, expireActions? }
 *
 * sets the pauses before a word and another event (`{ wordMs, eventMs }`), refuses the next photo ("low_quality",
 * "crop_required"), chooses what barcodes name ("product", "document", "nothing"), and lets prepared actions expire.
 */
import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import { toLatinDigits, toPersianDigits } from '../../src/core/text/digits';
import type {
  BarcodeResult,
  FeedbackBody,
  ReceiptAnswers,
  ReceiptPrepareRequest,
  StructuredTableData,
} from '../../src/features/assistant/protocol/records';
import { devAnswer } from '../../src/fixtures/assistant';
import { amountText } from '../../src/fixtures/values';
import { createBanks } from '../accounting/banks';
import { workbookReply } from '../accounting/workbook';
import { createBooks } from '../books';
import { figuresOf } from '../books/figures';
import type { Area } from '../context';
import { jalaliDayOf, sellerNameOf } from '../orders/rows';
import { placeholderPicture } from '../pictures';
import { ok } from '../replies';
import { readBody, requireSession, type ServiceEnv, textOf } from '../requests';
import { createActions, isExpired, requestOf, stateOf } from './actions';
import { answerTo } from './answers';
import { addMessage, createConversations, isSamePerson } from './conversations';
import { dashboardOf, hasSlowFigures } from './dashboards';
import { suggestedBox } from './photos';
import { buyableBy, productOf, productsFor } from './products';
import { type Attachment, createReceipts } from './receipts';
import { type Ending, eventsOf, PACE, streamEvents } from './stream';
import { numberOf, recentOrdersOf } from './tables';
import { toolsOf } from './tools';

const SLOW_MS = 1200;
const UPLOAD_REFUSALS = {
  low_quality: 'کیفیت عکس رسید پایین است؛ نزدیک‌تر و در نور بهتر عکس بگیرید.',
  crop_required: 'رسید در عکس پیدا نشد؛ کادر را دور آن بکشید.',
} as const;
const BARCODE = '6260012345678';

const refuse = (status: number, message: string, more: object = {}, headers: Record<string, string> = {}) =>
  Response.json({ message, ...more }, { status, headers });
const notFound = () => refuse(404, 'یافت نشد.');

function endingOf(text: string): Ending {
  if (text.includes('ممنوع')) return { fail: 'پاسخ متوقف شد؛ این پرسش بیرون از کار دستیار است.' };
  if (text.includes('قطع شو')) return { breaks: true };
  return { fail: text.includes('خطا') ? devAnswer('خطا').fail : undefined };
}

const PIECES = /(\d+) تکه/;
const PIECES_OF_PARAGRAPH = 40;
const pieceOf = (index: number) =>
  `${index && index % PIECES_OF_PARAGRAPH === 0 ? '\n\n' : ''}تکهٔ\u00a0${toPersianDigits(index + 1)}`;
function faultyAnswer(text: string, ending: Ending): string | null {
  const pieces = Number(PIECES.exec(toLatinDigits(text))?.[1] ?? 0);
  if (pieces) return Array.from({ length: pieces }, (_, index) => pieceOf(index)).join(' ');
  return ending.fail || ending.breaks ? devAnswer('خطا').text : null;
}

export const assistantArea: Area = ({ area, use, control }) => {
  const books = use(createBooks);
  const conversations = use(createConversations);
  const actions = use(createActions);
  const receipts = createReceipts(books, use(createBanks), actions);
  const attachments = new Map<string, Attachment>();
  const settings = {
    pace: PACE,
    upload: null as keyof typeof UPLOAD_REFUSALS | null,
    barcode: 'product',
  };
  const chat = area('chat');

  const attachmentOf = (c: Context<ServiceEnv>, id: unknown) => {
    const attachment = attachments.get(String(id));
    return attachment && isSamePerson(attachment.owner, requireSession(c)) ? attachment : undefined;
  };
  const may = (c: Context<ServiceEnv>, tool: string) => toolsOf(requireSession(c).business).includes(tool);

  chat.get('capabilities', (c) =>
    Response.json({
      tools: toolsOf(requireSession(c).business),
      attachments: may(c, 'prepare_receipt'),
    }),
  );
  chat.get('welcome', async (c) => {
    const { business } = requireSession(c);
    const { period, quick, section } = c.req.query();
    const wish = { period, quick: quick === 'true', section };
    if (hasSlowFigures(business, wish)) await new Promise((resolve) => setTimeout(resolve, SLOW_MS));
    return Response.json(dashboardOf(books, business, wish));
  });

  // The conversation
  chat.post('messages', async (c) => {
    const session = requireSession(c);
    const body = await readBody<{ attachmentIds: string[]; receiptAnswers: ReceiptAnswers }>(c);
    const {
      message,
      sessionId,
      attachmentIds = [],
      receiptAnswers = null,
    } = body as typeof body & Record<string, unknown>;
    const text = textOf(message);
    if (!text) return refuse(400, 'پیام خالی است.');
    if (text.includes('۴۲۹')) {
      return refuse(429, 'پیام‌های زیادی فرستاده‌اید؛ کمی صبر کنید.', {}, { 'Retry-After': '5' });
    }
    const tools = toolsOf(session.business);
    if (!tools.length) return notFound();

    const conversation = conversations.find(sessionId, session) ?? conversations.begin(session);
    addMessage(conversation, 'user', text);
    const ending = endingOf(text);
    const faulty = faultyAnswer(text, ending);
    const question = {
      text,
      session,
      conversation,
      attachments: attachmentIds.flatMap((id) => attachmentOf(c, id) ?? []),
      receiptAnswers,
      books,
      actions,
      receipts,
      attachmentOf: (id: string) => attachmentOf(c, id),
    };
    const reply = faulty ? { text: faulty } : answerTo(question, tools);
    const events = eventsOf(conversation.id, reply, ending);
    return streamEvents(events, addMessage(conversation, 'assistant'), settings.pace, ending);
  });
  chat.get('sessions/:id/messages', (c) => {
    const session = requireSession(c);
    const conversation = conversations.find(c.req.param('id'), session);
    if (!conversation) return refuse(404, 'گفتگو پیدا نشد.');
    // What was to be confirmed comes with what has become of it.
    const messages = conversation.messages.map((message) => ({
      ...message,
      events: message.events.map(({ type, data }) => {
        const action = type === 'confirm' && actions.find((data as { action_id: string }).action_id, session);
        return { type, data: action ? { ...requestOf(action), state: stateOf(action) } : data };
      }),
    }));
    return Response.json({ messages });
  });
  chat.post('sessions/:id/feedback', async (c) => {
    const conversation = conversations.find(c.req.param('id'), requireSession(c));
    const feedback = await readBody<FeedbackBody>(c);
    if (!conversation) return notFound();
    const index = feedback.message_index ?? conversation.messages.length;
    const { rating } = feedback;
    if (conversation.messages[index - 1]?.role !== 'assistant' || !rating)
      return refuse(400, 'پاسخ پیدا نشد.');
    conversation.feedback.set(index, { ...feedback, rating });
    return Response.json({ message_index: index });
  });
  chat.delete('sessions/:id/feedback', (c) => {
    const conversation = conversations.find(c.req.param('id'), requireSession(c));
    if (!conversation) return notFound();
    conversation.feedback.delete(Number(c.req.query('messageIndex') ?? conversation.messages.length));
    return new Response(null, { status: 204 });
  });

  // What the cards ask for
  chat.post('products/page', async (c) => {
    const { query, page } = await readBody(c);
    return Response.json(productsFor(books, requireSession(c).business, textOf(query), Number(page) || 1));
  });
  chat.post('actions/:id/:decision{confirm|cancel}', async (c) => {
    const action = actions.find(c.req.param('id'), requireSession(c));
    if (!action) return notFound();
    // Whoever asks again is told what was decided.
    if (action.decision) return Response.json(action.decision);
    if (action.isExecuting) return refuse(409, 'این پیشنهاد در حال ثبت است.');
    if (isExpired(action)) return refuse(410, 'مهلت این پیشنهاد تمام شده است.');
    if (c.req.param('decision') === 'confirm') return Response.json(await actions.confirm(action));
    action.decision = { status: 'cancelled', message: 'پیشنهاد لغو شد.' };
    return Response.json(action.decision);
  });
  chat.post('tables/xlsx', async (c) => {
    const { title, columns = [], rows = [] } = await readBody<StructuredTableData>(c);
    const name = title || 'جدول';
    const cellOf = (value: unknown) => (typeof value === 'number' ? value : String(value ?? ''));
    return workbookReply(`${name}.xlsx`, name, [
      columns.map(({ label }) => label),
      ...rows.map((row) => columns.map(({ key }) => cellOf(row[key]))),
    ]);
  });

  // Photos of receipts
  chat.post('attachments', async (c) => {
    const { file, kind, force } = await readBody(c);
    if (!may(c, 'prepare_receipt')) return refuse(403, 'دسترسی ثبت رسید دریافت ندارید.');
    if (!textOf(file)) return refuse(400, 'عکسی فرستاده نشده است.');
    const refusal = settings.upload;
    settings.upload = null;
    if (refusal && force !== 'true') return refuse(422, UPLOAD_REFUSALS[refusal], { code: refusal });
    const attachment: Attachment = {
      id: randomUUID(),
      owner: requireSession(c),
      path: textOf(file),
      kind: textOf(kind),
      number: attachments.size + 1,
    };
    attachments.set(attachment.id, attachment);
    const barcodes = [{ type: 'QRCODE', text: `TRX-${1000 + attachment.number}` }];
    return Response.json({ attachment_id: attachment.id, barcodes });
  });
  chat.post('attachments/suggest-box', async (c) => {
    const photo = c.get('uploads').find(textOf((await readBody(c)).file));
    return Response.json({ suggestion: photo ? suggestedBox(photo.bytes) : null });
  });
  chat.get('attachments/:id/image', (c) => {
    const attachment = attachmentOf(c, c.req.param('id'));
    const file = attachment && c.get('uploads').find(attachment.path);
    return file ? new Response(file.bytes, { headers: { 'content-type': file.type } }) : notFound();
  });
  chat.post('receipts/prepare', async (c) => {
    const session = requireSession(c);
    const body = await readBody<ReceiptPrepareRequest>(c);
    if (!may(c, 'prepare_receipt')) return refuse(403, 'دسترسی ثبت رسید دریافت ندارید.');
    const attachment = attachmentOf(c, body.attachmentId);
    if (!attachment) return Response.json({ errors: ['عکس این رسید پیدا نشد؛ دوباره آن را بفرستید.'] });
    const result = receipts.prepare(session, {
      attachment,
      number: textOf(body.number),
      date: textOf(body.date),
      amount: textOf(body.amountRial),
      counterparty: textOf(body.counterparty),
      account: textOf(body.account),
    });
    // The conversation remembers what was prepared in it, after all that was prepared before.
    const { action_id, expires_at, preview } = result;
    const place = conversations
      .find(body.sessionId, session)
      ?.messages.findLast(({ role }) => role === 'assistant');
    if (action_id) place?.events.push({ type: 'confirm', data: { action_id, expires_at, preview } });
    return Response.json({ result });
  });

  // Pictures
  for (const path of ['help/images/:name', 'documents/:name']) {
    chat.get(path, (c) => c.body(placeholderPicture(c.req.path), 200, { 'content-type': 'image/svg+xml' }));
  }

  function barcodeResult(c: Context<ServiceEnv>): BarcodeResult {
    const { business } = requireSession(c);
    if (settings.barcode === 'product') {
      const [item] = buyableBy(books, business);
      const items = item ? [productOf(item)] : [];
      return { codes: [{ type: 'EAN13', text: BARCODE }], products: { items, total_matches: items.length } };
    }
    const [order] = recentOrdersOf(books, business);
    if (settings.barcode !== 'document' || !order)
      return { codes: [], message: 'بارکد یا QR در عکس پیدا نشد.' };
    return {
      codes: [{ type: 'QRCODE', text: order.orderHeaderId }],
      document: {
        title: 'فاکتور فروش',
        number: numberOf(order, business),
        date: jalaliDayOf(order.insertDate),
        issuer_name: sellerNameOf(order),
        amount_text: `${amountText(figuresOf(order, 'given').payable)} ریال`,
        status: 'valid',
        can_navigate: true,
        page_path: '/seller/final-seller-order-list',
        document_id: order.orderHeaderId,
      },
    };
  }
  chat.post('barcode', async (c) => {
    const { file } = await readBody(c);
    return textOf(file) ? Response.json(barcodeResult(c)) : refuse(400, 'عکسی فرستاده نشده است.');
  });

  control.post('assistant', async (c) => {
    const { expireActions, ...changes } = await readBody<typeof settings & { expireActions: boolean }>(c);
    Object.assign(settings, changes);
    if (expireActions) for (const action of actions.all()) action.expiresAt = new Date(0);
    return ok();
  });
};
