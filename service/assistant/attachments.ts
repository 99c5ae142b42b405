/** Photos that were sent: receipts, and what a barcode names. */
import { randomUUID } from 'node:crypto';
import type { BarcodeResult, ReceiptPrepareRequest } from '../../src/features/assistant/protocol/records';
import { amountText } from '../../src/fixtures/values';
import { booksOf } from '../books';
import { figuresOf } from '../books/figures';
import { jalaliDayOf, sellerNameOf } from '../orders/rows';
import { type Asked, readBody, requireSession, textOf } from '../requests';
import { createConversations, isSamePerson } from './conversations';
import { suggestedBox } from './photos';
import { buyableBy, productOf } from './products';
import { type Attachment, createReceipts } from './receipts';
import { notFound, refuse } from './refusals';
import { settingsOf } from './settings';
import { numberOf, recentOrdersOf } from './tables';
import { toolsOf } from './tools';

/**
 * Keyed by the values of the upload setting. The key also goes out as the code of the refusal, so
 * the app can tell the cases apart without reading the text.
 */
const PHOTO_REFUSALS = {
  low_quality: 'کیفیت عکس رسید پایین است؛ نزدیک‌تر و در نور بهتر عکس بگیرید.',
  crop_required: 'رسید در عکس پیدا نشد؛ کادر را دور آن بکشید.',
} as const;
/**
 * Given as the text of the product code whatever the photo shows, since barcodeResult answers from
 * the settings and not from the picture.
 */
const BARCODE = '6260012345678';

/**
 * Handed to use by name, so that keepPhoto and attachmentOf work on the same map of the service.
 */
const createAttachments = () => new Map<string, Attachment>();
const attachmentsOf = (c: Asked) => c.get('service').use(createAttachments);

/** One that its asker has sent. */
export function attachmentOf(c: Asked, id: unknown): Attachment | undefined {
  // A missing id becomes the text 'undefined', which matches no key. A photo of somebody else
  // gives undefined too, so callers can't tell it from one that doesn't exist.
  const attachment = attachmentsOf(c).get(String(id));
  return attachment && isSamePerson(attachment.owner, requireSession(c)) ? attachment : undefined;
}

/**
 * The right follows from the tools of the business, so the routes and the chat can't disagree
 * about who may prepare a receipt.
 */
export const mayPrepareReceipts = (c: Asked) =>
  toolsOf(requireSession(c).business).includes('prepare_receipt');
/**
 * A function, because a response body can be read only once and each refusal needs its own.
 */
const noRight = () => refuse(403, 'دسترسی ثبت رسید دریافت ندارید.');

export async function keepPhoto(c: Asked) {
  const { file, kind, force } = await readBody(c);
  if (!mayPrepareReceipts(c)) return noRight();
  if (!textOf(file)) return refuse(400, 'عکسی فرستاده نشده است.');
  const settings = settingsOf(c);
  const refusal = settings.upload;
  // Cleared as soon as it is read, so a refusal strikes one upload and the next try succeeds. An
  // upload with force uses it up as well.
  settings.upload = null;
  // Form fields arrive as text, hence the comparison with 'true' and not with a boolean.
  if (refusal && force !== 'true') return refuse(422, PHOTO_REFUSALS[refusal], { code: refusal });
  const attachments = attachmentsOf(c);
  // The bytes stay with the uploads; path is the key that showPhoto finds them by. Nothing here
  // removes attachments, so size + 1 gives numbers without repeats.
  const attachment: Attachment = {
    id: randomUUID(),
    owner: requireSession(c),
    path: textOf(file),
    kind: textOf(kind),
    number: attachments.size + 1,
  };
  attachments.set(attachment.id, attachment);
  // The first photo has number 1 and gets TRX-1001, the second TRX-1002.
  const barcodes = [{ type: 'QRCODE', text: `TRX-${1000 + attachment.number}` }];
  return Response.json({ attachment_id: attachment.id, barcodes });
}

export async function suggestCrop(c: Asked) {
  // Works on the upload directly and keeps no attachment, so a crop can be suggested before the
  // photo is sent for good.
  const photo = c.get('uploads').find(textOf((await readBody(c)).file));
  return Response.json({ suggestion: photo ? suggestedBox(photo.bytes) : null });
}

export function showPhoto(c: Asked) {
  const attachment = attachmentOf(c, c.req.param('id'));
  const file = attachment && c.get('uploads').find(attachment.path);
  return file ? new Response(file.bytes, { headers: { 'content-type': file.type } }) : notFound();
}

export async function prepareReceipt(c: Asked) {
  const session = requireSession(c);
  const body = await readBody<ReceiptPrepareRequest>(c);
  if (!mayPrepareReceipts(c)) return noRight();
  const attachment = attachmentOf(c, body.attachmentId);
  // Told as an error of the form, not as a refusal, so that the user can send the photo again from
  // there.
  if (!attachment) return Response.json({ errors: ['عکس این رسید پیدا نشد؛ دوباره آن را بفرستید.'] });
  const { use } = c.get('service');
  const result = use(createReceipts).prepare(session, {
    attachment,
    number: textOf(body.number),
    date: textOf(body.date),
    amount: textOf(body.amountRial),
    counterparty: textOf(body.counterparty),
    account: textOf(body.account),
  });
  // The conversation remembers what was prepared in it, after all that was prepared before.
  const { action_id, expires_at, preview } = result;
  // Without a known conversation of this person, place is undefined: the receipt is still prepared
  // and returned, but no history records it.
  const place = use(createConversations)
    .find(body.sessionId, session)
    ?.messages.findLast(({ role }) => role === 'assistant');
  // Only a complete receipt has an action to confirm; one with errors or an open question leaves
  // no event.
  if (action_id) place?.events.push({ type: 'confirm', data: { action_id, expires_at, preview } });
  return Response.json({ result });
}

function barcodeResult(c: Asked): BarcodeResult {
  const { business } = requireSession(c);
  const books = booksOf(c);
  const { barcode } = settingsOf(c);
  if (barcode === 'product') {
    // With nothing to buy, the code is still reported, with an empty list and a total of 0.
    const [item] = buyableBy(books, business);
    const items = item ? [productOf(item)] : [];
    return { codes: [{ type: 'EAN13', text: BARCODE }], products: { items, total_matches: items.length } };
  }
  const [order] = recentOrdersOf(books, business);
  // A document needs an order to stand for it, so a business without recent orders gets the same
  // answer as a photo without a code.
  if (barcode !== 'document' || !order) return { codes: [], message: 'بارکد یا QR در عکس پیدا نشد.' };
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

export async function readBarcode(c: Asked) {
  const { file } = await readBody(c);
  return textOf(file) ? Response.json(barcodeResult(c)) : refuse(400, 'عکسی فرستاده نشده است.');
}
