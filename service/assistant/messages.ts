/** What is said in a conversation, and what its user thinks of it. */
import { toLatinDigits, toPersianDigits } from '../../src/core/text/digits';
import type { FeedbackBody, ReceiptAnswers } from '../../src/features/assistant/protocol/records';
import { devAnswer } from '../../src/fixtures/assistant';
import { booksOf } from '../books';
import { type Asked, readBody, requireSession, textOf } from '../requests';
import { createActions, requestOf, stateOf } from './actions';
import { answerTo } from './answers';
import { attachmentOf } from './attachments';
import { addMessage, createConversations } from './conversations';
import { createReceipts } from './receipts';
import { notFound, refuse } from './refusals';
import { settingsOf } from './settings';
import { type Ending, eventsOf, streamEvents } from './stream';
import { toolsOf } from './tools';

/**
 * Asks for a broken stream. sendMessage cuts the phrase out before the question is answered, so it
 * doesn't disturb the search for an answer.
 */
const BREAK = 'قطع شو';

/**
 * The first match wins: a text with both ممنوع and the break phrase fails and doesn't break. An
 * ordinary text gets an ending whose fail is undefined.
 */
function endingOf(text: string): Ending {
  if (text.includes('ممنوع')) return { fail: 'پاسخ متوقف شد؛ این پرسش بیرون از کار دستیار است.' };
  if (text.includes(BREAK)) return { breaks: true };
  return { fail: text.includes('خطا') ? devAnswer('خطا').fail : undefined };
}

/**
 * Matched against text with Latin digits, since \d doesn't match Persian ones: ۱۲۰ تکه is read as
 * 120.
 */
const PIECES = /(\d+) تکه/;
const PIECES_OF_PARAGRAPH = 40;
/**
 * The index counts from zero and the label from one. Index 40 opens a new paragraph with piece 41,
 * so a paragraph holds forty pieces; index 0 gets no leading break.
 */
const pieceOf = (index: number) =>
  `${index && index % PIECES_OF_PARAGRAPH === 0 ? '\n\n' : ''}تکهٔ\u00a0${toPersianDigits(index + 1)}`;

/** The text of an answer that was asked for with a fault, or in so many pieces. */
function faultyAnswer(text: string, ending: Ending): string | null {
  // No match and an explicit zero both give 0, which falls through to the other cases.
  const pieces = Number(PIECES.exec(toLatinDigits(text))?.[1] ?? 0);
  // Comes before the check of the ending, so a text that asks for pieces and a failure gets the
  // pieces, and its ending still goes to the stream.
  if (pieces) return Array.from({ length: pieces }, (_, index) => pieceOf(index)).join(' ');
  // The break phrase alone leaves no question, so it gets the stock text. With other words around
  // it the result is null and the question is really answered.
  return ending.fail || text === BREAK ? devAnswer('خطا').text : null;
}

/**
 * The session goes along with the id, so a lookup is made on behalf of the one who asks.
 */
const conversationOf = (c: Asked, id: unknown) =>
  c.get('service').use(createConversations).find(id, requireSession(c));

/**
 * All refusals come before a conversation is begun or a message added, so a refused message leaves
 * no trace in the history.
 */
export async function sendMessage(c: Asked) {
  const session = requireSession(c);
  const {
    message,
    sessionId,
    attachmentIds = [],
    receiptAnswers = null,
  } = await readBody<{
    message: unknown;
    sessionId: unknown;
    attachmentIds: string[];
    receiptAnswers: ReceiptAnswers;
  }>(c);
  const text = textOf(message);
  if (!text) return refuse(400, 'پیام خالی است.');
  // Matches Persian digits; 429 in Latin digits is answered like any other message.
  if (text.includes('۴۲۹')) {
    return refuse(429, 'پیام‌های زیادی فرستاده‌اید؛ کمی صبر کنید.', {}, { 'Retry-After': '5' });
  }
  const tools = toolsOf(session.business);
  if (!tools.length) return notFound();

  const { use } = c.get('service');
  // An id that finds nothing doesn't fail; it starts a new conversation.
  const conversation = conversationOf(c, sessionId) ?? use(createConversations).begin(session);
  addMessage(conversation, 'user', text);
  // Reads the text as it was sent, because the question below no longer contains the break phrase.
  const ending = endingOf(text);
  const faulty = faultyAnswer(text, ending);
  const question = {
    text: text.replace(BREAK, '').trim(),
    session,
    conversation,
    attachments: attachmentIds.flatMap((id) => attachmentOf(c, id) ?? []),
    receiptAnswers,
    books: booksOf(c),
    actions: use(createActions),
    receipts: use(createReceipts),
    // Lets an answer look up a further attachment by id, beside those sent with this message. Ids
    // among the latter that find nothing are dropped.
    attachmentOf: (id: string) => attachmentOf(c, id),
  };
  // A faulty reply bypasses answerTo, so none of the tools takes part in it.
  const reply = faulty ? { text: faulty } : answerTo(question, tools);
  const events = eventsOf(conversation.id, reply, ending);
  // The assistant's message is added without text, after the user's, and handed to the stream;
  // this keeps the two in order.
  return streamEvents(events, addMessage(conversation, 'assistant'), settingsOf(c).pace, ending);
}

/** What was to be confirmed comes with what has become of it. */
export function listMessages(c: Asked) {
  const conversation = conversationOf(c, c.req.param('id'));
  if (!conversation) return refuse(404, 'گفتگو پیدا نشد.');
  const actions = c.get('service').use(createActions);
  // Messages and events are copied with the state of now, so what is stored in the conversation
  // stays as it was.
  const messages = conversation.messages.map((message) => ({
    ...message,
    events: message.events.map(({ type, data }) => {
      // Only events of type confirm have an action to look up. If none is found, the stored data
      // goes out unchanged.
      const action =
        type === 'confirm' && actions.find((data as { action_id: string }).action_id, requireSession(c));
      return { type, data: action ? { ...requestOf(action), state: stateOf(action) } : data };
    }),
  }));
  return Response.json({ messages });
}

/** Rates an answer, the latest unless another is named. */
export async function rate(c: Asked) {
  const conversation = conversationOf(c, c.req.param('id'));
  const feedback = await readBody<FeedbackBody>(c);
  if (!conversation) return notFound();
  // Positions count from one: in a conversation of four messages the default is 4, which is
  // messages[3]. With no messages it is 0, and the role check below refuses it.
  const index = feedback.message_index ?? conversation.messages.length;
  const { rating } = feedback;
  if (conversation.messages[index - 1]?.role !== 'assistant' || !rating) {
    return refuse(400, 'پاسخ پیدا نشد.');
  }
  // Keyed by position, so rating the same answer again replaces the earlier rating.
  conversation.feedback.set(index, { ...feedback, rating });
  return Response.json({ message_index: index });
}

export function removeRating(c: Asked) {
  const conversation = conversationOf(c, c.req.param('id'));
  if (!conversation) return notFound();
  // The query gives a string while ratings are stored under numbers; without Number the key
  // wouldn't match. The answer is 204 whether or not there was a rating.
  conversation.feedback.delete(Number(c.req.query('messageIndex') ?? conversation.messages.length));
  return new Response(null, { status: 204 });
}
