/*
 * Sends photos to the chat service as forms and turns the replies into checked results. Receipt
 * uploads and barcode scans go through `postPhoto` and fail with an error class of their own,
 * which carries the status. The suggested crop box is only a help, so that call goes to `sendForm`
 * directly and answers every failure with null.
 */
import { type FormReply, type FormSending, SessionExpiredError, sendForm } from '@/core/http/stream';
import type { FormPart, UploadFile } from '@/core/http/upload';
import type { CropBox } from '@/design/images/cropBox';
import { BarcodeRequestError, ReceiptUploadError, TEXTS } from './errors';
import { listField, payloadOf, textField } from './payloads';
import type { BarcodeResult, ReceiptAttachment, ReceiptKind } from './records';
import { bodyOf, chatUrl, serverMessage } from './requests';

type UploadError = new (message: string, status: number) => Error;

/**
 * Only an expired session is translated, to `Failure` with 401; other errors pass unchanged. A
 * reply with a failing status is returned, not thrown, so callers must check `ok`.
 */
async function postPhoto(
  path: string,
  parts: readonly FormPart[],
  Failure: UploadError,
  sending?: FormSending,
): Promise<FormReply> {
  try {
    // The `await` matters: without it a rejection would leave the function past this `catch`.
    return await sendForm(chatUrl(path), parts, sending);
  } catch (error) {
    throw error instanceof SessionExpiredError ? new Failure(TEXTS.expired, 401) : error;
  }
}

export type ReceiptUpload = {
  photo: UploadFile;
  kind?: ReceiptKind;
  /** In pixels of the photo. */
  box?: CropBox | null;
  sessionId?: string | null;
  /** Sends a photo that the service found hard to read. */
  force?: boolean;
  progress?: Pick<FormSending, 'onProgress' | 'onSent'>;
  signal?: AbortSignal;
};

export async function uploadReceipt(upload: ReceiptUpload): Promise<ReceiptAttachment> {
  const { photo, kind = 'auto', box, sessionId, force, progress, signal } = upload;
  const parts: FormPart[] = [
    ['file', photo],
    ['kind', kind],
  ];
  // A box with x 10, y 20, w 300 and h 400 is sent as `10,20,300,400`.
  if (box) parts.push(['box', [box.x, box.y, box.w, box.h].join(',')]);
  if (sessionId) parts.push(['sessionId', sessionId]);
  if (force) parts.push(['force', 'true']);

  const reply = await postPhoto('attachments', parts, ReceiptUploadError, { ...progress, signal });
  const body = await bodyOf(reply);
  const attachmentId = textField(body, 'attachment_id');
  // A successful status is not enough: without an id there is nothing to refer to later, so that
  // reply fails as well.
  if (reply.ok && attachmentId) {
    return { attachment_id: attachmentId, barcodes: payloadOf('codes', listField(body, 'barcodes')) };
  }
  throw new ReceiptUploadError(
    serverMessage(body, TEXTS.receiptUnread),
    reply.status,
    textField(body, 'code'),
  );
}

/** Where the receipt lies on the photo; nothing when the service cannot tell. */
export async function suggestReceiptBox(photo: UploadFile, signal?: AbortSignal): Promise<CropBox | null> {
  try {
    const reply = await sendForm(chatUrl('attachments/suggest-box'), [['file', photo]], { signal });
    // A body that is not JSON, or is null, throws here and ends in the `catch` as null.
    const { suggestion } = (reply.ok ? reply.json() : {}) as { suggestion?: CropBox | null };
    const isBox =
      suggestion && [suggestion.x, suggestion.y, suggestion.w, suggestion.h].every(Number.isFinite);
    return isBox ? suggestion : null;
  } catch {
    return null;
  }
}

export async function scanBarcodeFrame(photo: UploadFile, signal?: AbortSignal): Promise<BarcodeResult> {
  const reply = await postPhoto('barcode', [['file', photo]], BarcodeRequestError, { signal });
  // Too many frames: the scanner goes on a little later and says nothing.
  if (reply.status === 429) throw new BarcodeRequestError('', 429);
  const body = await bodyOf(reply);
  // Stays undefined for a failed status and for a body that does not pass the check, so a 200 can
  // also end in the error below.
  const result = reply.ok ? payloadOf('barcode', body) : undefined;
  if (result) return result;
  const message = textField(body, 'message');
  throw new BarcodeRequestError(message?.trim() ? message : TEXTS.noBarcode, reply.status);
}
