/*
 * Makes the requests to the support service and gives their replies a steady shape. Lists pass
 * through `arrayOf`, so callers need not handle a missing one. Writes go three ways: a new ticket
 * is posted as a plain body, photos and replies go as forms through `postForm`, and changes to a
 * ticket's state go through `writeTo`. Photos can be added to a ticket by its id, while a reply
 * carries its text and photos in one request.
 */
import { ApiError } from '@/core/http/envelope';
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { type FormPart, postForm, type UploadFile } from '@/core/http/upload';
import { skipToast } from '@/core/writes/failures';
import { writeTo } from '@/core/writes/writeTo';
import { documentFromText, EDITOR_CONTENT_TYPE, EDITOR_SCHEMA_VERSION } from './editorDocument';
import { buildListRequest, type TicketFilters } from './list/request';
import { buildCreateTicketBody, type NewTicketForm } from './newTicket/form';
import type {
  CreatedTicket,
  SupportCategory,
  SupportConstant,
  SupportScope,
  SupportSystem,
  SupportTicket,
  TicketChange,
  TicketConversation,
  TicketListPage,
} from './records';
import type { SupportConstantDomain } from './states';

/** Five photos are some five megabytes, which take their time on a slow network. */
const UPLOAD_TIMEOUT_MS = 180_000;

const { support } = api;
/**
 * The id is encoded so that it stays one segment: `a/b` under `ticket` gives `ticket/a%2Fb`.
 * `rest` is added as it is and must bring its own slash.
 */
const pathOf = (root: string, id: string, rest = '') => `${root}/${encodeURIComponent(id)}${rest}`;

export async function fetchSupportScope(signal?: AbortSignal): Promise<SupportScope> {
  const { data } = await support.get<SupportScope>('scope/me', { signal });
  return data;
}

/**
 * The constants of one domain, by ascending `displayOrder` whatever order the reply has.
 */
export async function fetchSupportConstants(
  domain: SupportConstantDomain,
  signal?: AbortSignal,
): Promise<SupportConstant[]> {
  const { data } = await support.get('core/constants', { params: { domain }, signal });
  return arrayOf<SupportConstant>(data).sort((a, b) => a.displayOrder - b.displayOrder);
}

export async function fetchSupportSystems(signal?: AbortSignal): Promise<SupportSystem[]> {
  const { data } = await support.get('scope/systems', { signal });
  return arrayOf(data);
}

export async function fetchSupportCategories(
  systemId: string,
  signal?: AbortSignal,
): Promise<SupportCategory[]> {
  const { data } = await support.get(pathOf('scope/categories', systemId), { signal });
  return arrayOf(data);
}

/**
 * A read by POST, since the filters, the search and the first row travel in the body.
 */
export async function fetchSupportTickets(
  filters: TicketFilters,
  search: string,
  startRow: number,
  signal?: AbortSignal,
): Promise<TicketListPage> {
  const { data } = await support.post('ticket/list', buildListRequest(filters, search, startRow), { signal });
  // A reply without a body or a total counts as zero tickets.
  return { rows: arrayOf(data?.list), totalCount: data?.totalCount ?? 0 };
}

/** Null when the service has no record to give. */
export async function fetchSupportTicket(id: string, signal?: AbortSignal): Promise<SupportTicket | null> {
  const { data } = await support.get(pathOf('ticket', id), { signal });
  // `||` also turns an empty text into null, which `??` would let through as a ticket.
  return data || null;
}

/** For writes, to which a ticket that is gone is no failure. */
export async function readSupportTicket(id: string): Promise<SupportTicket | null> {
  try {
    // The `await` is needed: a promise returned without it would fail outside this `try`, and the
    // `catch` would never see a 404.
    return await fetchSupportTicket(id);
  } catch (error) {
    // Only a 404 means that the ticket is gone. Other errors are thrown on, so a lost connection
    // is not taken for a deleted ticket.
    if (!(error instanceof ApiError && error.status === 404)) throw error;
    skipToast(error);
    return null;
  }
}

export async function fetchSupportConversation(
  id: string,
  signal?: AbortSignal,
): Promise<TicketConversation> {
  const { data } = await support.get<Partial<TicketConversation> | null>(pathOf('message', id), { signal });
  // The order matters. The first two are defaults that the reply may override, and spreading a
  // null reply adds nothing; the two lists come last, so a null list in the reply cannot replace
  // the arrays.
  return {
    ticketId: id,
    ticketNo: '',
    ...data,
    ticketAttachments: arrayOf(data?.ticketAttachments),
    messages: arrayOf(data?.messages),
  };
}

export async function fetchSupportHistory(id: string, signal?: AbortSignal): Promise<TicketChange[]> {
  const { data } = await support.get(pathOf('ticket', id, '/history'), { signal });
  return arrayOf(data);
}

export async function createSupportTicket(form: NewTicketForm): Promise<CreatedTicket> {
  const { data } = await support.post<CreatedTicket>('ticket/', buildCreateTicketBody(form));
  return data;
}

/**
 * Each photo becomes a part of its own under the same name, `files`: three photos give three
 * parts. Only the three named fields are passed on.
 */
const filesOf = (photos: readonly UploadFile[]): FormPart[] =>
  photos.map(({ uri, name, mimeType }) => ['files', { uri, name, mimeType }]);

export async function uploadSupportAttachments(id: string, photos: readonly UploadFile[]): Promise<void> {
  await postForm(support, pathOf('message', id, '/attachment'), filesOf(photos), {
    timeout: UPLOAD_TIMEOUT_MS,
  });
}

/**
 * Sends the text as an editor document, with its content type and schema version beside it,
 * followed by the photos.
 */
export async function replyToSupportTicket(
  id: string,
  text: string,
  photos: readonly UploadFile[],
): Promise<void> {
  const body = text.trim();
  const texts: FormPart[] = [
    ['bodyContentType', EDITOR_CONTENT_TYPE],
    ['bodySchemaVersion', String(EDITOR_SCHEMA_VERSION)],
    ['bodyDocument', JSON.stringify(documentFromText(body))],
  ];
  // A blank text leaves out all three of its parts, not just the document: two photos alone make
  // two parts, and with a text they make five. The long timeout is set only where there are photos
  // to send.
  await postForm(support, pathOf('message', id, '/reply'), [...(body ? texts : []), ...filesOf(photos)], {
    timeout: photos.length ? UPLOAD_TIMEOUT_MS : undefined,
  });
}

export const approveSupportTicket = (id: string) =>
  writeTo(support, 'post', pathOf('approval', id, '/approve'));

/**
 * The reason is sent even when it trims to an empty text.
 */
export const rejectSupportTicket = (id: string, reason: string) =>
  writeTo(support, 'post', pathOf('approval', id, '/reject'), { reason: reason.trim() });

export const submitSupportDraft = (id: string) => writeTo(support, 'post', pathOf('approval', id, '/submit'));

/**
 * A draft is deleted under `ticket`, though it is submitted under `approval`.
 */
export const deleteSupportDraft = (id: string) => writeTo(support, 'delete', pathOf('ticket', id));

/**
 * No target team is ever named here. A blank note is sent as null, unlike a blank reason for a
 * rejection.
 */
export const changeSupportTicketStatus = (id: string, statusId: string, note: string) =>
  writeTo(support, 'post', pathOf('ticket', id, '/status'), {
    statusId,
    targetTeamId: null,
    note: note.trim() || null,
  });
