import type { UploadFile } from '@/core/http/upload';
import { sessionStore } from '@/core/session/session';
import type { Facts } from '@/core/writes/facts';
import { skipToast } from '@/core/writes/failures';
import { creation, step } from '@/core/writes/kinds';
import { isAlike } from '@/core/writes/same';
import { type Opening, unlessRefused, type Write } from '@/core/writes/write';
import {
  approveSupportTicket,
  changeSupportTicketStatus,
  createSupportTicket,
  deleteSupportDraft,
  fetchSupportConversation,
  fetchSupportHistory,
  fetchSupportTickets,
  readSupportTicket,
  rejectSupportTicket,
  replyToSupportTicket,
  submitSupportDraft,
  uploadSupportAttachments,
} from './api';
import { saysText } from './editorDocument';
import { EMPTY_FILTERS } from './list/request';
import { buildCreateTicketBody, type NewTicketForm } from './newTicket/form';
import type { CreatedTicket, SupportTicket, TicketAttachment, TicketMessage } from './records';
import { isDraft } from './rules';
import { SUPPORT_APPROVAL_ID } from './states';

const { approved, pendingApproval, rejected } = SUPPORT_APPROVAL_ID;

/** Records without a writer, and a session that doesn't know its user, speak against nobody. */
const isByUser = (userId: string | null | undefined) => {
  const { user } = sessionStore.get();
  return !user || !userId || userId === user.userId;
};

/** Each photo has a name of its own. Where the service tells none, one attachment stands for one photo. */
const withoutHeld = (photos: readonly UploadFile[], held: readonly TicketAttachment[]) => {
  const names = new Set(held.map(({ fileName }) => fileName));
  const nameless = held.filter(({ fileName }) => !fileName);
  return photos.filter(({ name }) => !names.has(name)).slice(nameless.length);
};

/** `tried` is all that this form has sent, with `form` as the last. */
type NewTicket = { form: NewTicketForm; tried: readonly NewTicketForm[] };

const ticket = creation<NewTicket, SupportTicket, CreatedTicket>({
  record: () => ['new ticket'],
  async read({ form }) {
    const { rows } = await fetchSupportTickets(EMPTY_FILTERS, '', 0);
    // The list doesn't say what is written in them; only one with the same title may be this one.
    const mayBeIt = (row: SupportTicket) => isAlike(row.title, form.title) && row.systemId === form.systemId;
    return Promise.all(
      rows.map(
        async (row) => (mayBeIt(row) && (await unlessRefused(readSupportTicket(row.ticketId)))) || row,
      ),
    );
  },
  idOf: ({ ticketId }) => ticketId,
  isOf(row, { form, tried }) {
    const { title, systemId, categoryId, priorityId } = buildCreateTicketBody(form);
    /** The desk may have moved it since, but not to where the user has only now put it. */
    const isKept = (name: 'categoryId' | 'priorityId') => tried.every((one) => one[name] === form[name]);
    return (
      isAlike(row.title, title) &&
      row.systemId === systemId &&
      (isKept('categoryId') || (categoryId ? row.categoryId === categoryId : !row.categoryId)) &&
      (isKept('priorityId') || !priorityId || row.priorityId === priorityId) &&
      isByUser(row.requesterUserId) &&
      saysText(row, form.body)
    );
  },
  send: ({ form }) => createSupportTicket(form),
  found: (row) => row,
});

type TicketPhotos = { ticketId: string; photos: readonly UploadFile[] };

const attach = step<TicketPhotos, readonly UploadFile[], void>({
  record: ({ ticketId }) => ['ticket', ticketId, 'photos'],
  read: async ({ ticketId, photos }) =>
    withoutHeld(photos, (await fetchSupportConversation(ticketId)).ticketAttachments),
  isDone: (missing) => !missing.length,
  canStart: (missing) => missing.length > 0,
  send: ({ ticketId }, missing) => uploadSupportAttachments(ticketId, missing),
  sendUnread: ({ ticketId, photos }) => uploadSupportAttachments(ticketId, photos),
});

export type Reply = TicketPhotos & {
  /** The same however often it is tried. The next reply, though it may say the same, is another record. */
  form: { openedAt: number };
  text: string;
  /** Some of the photos were on their way with the ticket itself before, and may have arrived after all. */
  hasEarlierPhotos?: boolean;
};

/** Whether a message is what this user has sent. */
export const isSaidIn = (
  { attachments, ...message }: TicketMessage,
  { text, photos }: Pick<Reply, 'text' | 'photos'>,
): boolean =>
  !message.isFromSupport &&
  isByUser(message.authorUserId) &&
  saysText(message, text) &&
  (attachments ?? []).length === photos.length &&
  !withoutHeld(photos, attachments ?? []).length;

const message = creation<Reply, TicketMessage, void>({
  record: ({ ticketId, form }) => ['ticket', ticketId, 'reply', form.openedAt],
  read: async ({ ticketId }) => (await fetchSupportConversation(ticketId)).messages,
  idOf: ({ ticketMessageId }) => ticketMessageId,
  isOf: isSaidIn,
  send: ({ ticketId, text, photos }) => replyToSupportTicket(ticketId, text, photos),
  found: () => undefined,
});

/** An action on the ticket as it stood when the user was asked. */
type Decision = { ticket: SupportTicket; reason?: string };

/** What the screen shows of it besides its state. */
const shownOf = (ticket: SupportTicket): Facts => ({
  عنوان: ticket.title,
  اولویت: ticket.priorityTitle ?? '',
  سیستم: ticket.systemName ?? '',
  دسته: ticket.categoryTitle ?? '',
});

const ofTicket = {
  record: ({ ticket: { ticketId } }: Decision) => ['ticket', ticketId],
  read: ({ ticket: { ticketId } }: Decision) => readSupportTicket(ticketId),
  canStart: (now: SupportTicket | null, { ticket: seen }: Decision) =>
    now?.statusId === seen.statusId && now.approvalStateId === seen.approvalStateId,
  seen: ({ ticket }: Decision) => shownOf(ticket),
  facts: (now: SupportTicket | null) => (now ? shownOf(now) : {}),
};

type StatusChange = Decision & { statusId: string; note: string };

/** The last reason that was given for the present status; undefined where the service doesn't tell of that change. */
async function reasonOf({ ticketId, statusId, statusTitle }: SupportTicket): Promise<string | undefined> {
  const changes = (await unlessRefused(fetchSupportHistory(ticketId))) ?? [];
  const [last] = changes
    .filter(
      ({ newValue, newValueDisplay }) =>
        newValue === statusId || (!!statusTitle && newValueDisplay === statusTitle),
    )
    .sort((one, other) => (one.insertDate < other.insertDate ? 1 : -1));
  return last && (last.reason?.trim() ?? '');
}

/**
 * Whether a reason that was read is the user's own. One that the service doesn't tell may only come from a lost try.
 */
const isReason = (told: string | null | undefined, typed: string, lost: object | undefined): boolean =>
  told == null ? !!lost : told.trim() === typed.trim();

export type TicketCreation = {
  ticket: CreatedTicket;
  /** The ticket is there, without its photos. */
  photosFailed: boolean;
};

const triedIn = new WeakMap<Opening, readonly NewTicketForm[]>();

const create: Write<{ form: NewTicketForm; photos: readonly UploadFile[] }, TicketCreation> = async (
  { form, photos },
  opening = {},
) => {
  const tried = [...(triedIn.get(opening) ?? []), form];
  triedIn.set(opening, tried);
  const created = await ticket({ form, tried }, opening);
  try {
    if (photos.length) await attach({ ticketId: created.ticketId, photos }, opening);
    return { ticket: created, photosFailed: false };
  } catch (error) {
    // The ticket itself tells it, and has the photos ready for another try.
    skipToast(error);
    return { ticket: created, photosFailed: true };
  }
};

const reply: Write<Reply, void> = async (typed) => {
  // Where the service doesn't tell them, a photo that comes twice is better than one that never does.
  const earlier = typed.hasEarlierPhotos && (await unlessRefused(fetchSupportConversation(typed.ticketId)));
  const photos = withoutHeld(typed.photos, earlier ? earlier.ticketAttachments : []);
  if (typed.text.trim() || photos.length) await message({ ...typed, photos }, typed.form);
};

export const ticketWrites = {
  create,
  attach,
  reply,

  approve: step<Decision, SupportTicket | null>({
    ...ofTicket,
    isDone: (now) => now?.approvalStateId === approved,
    send: ({ ticket: { ticketId } }) => approveSupportTicket(ticketId),
  }),

  reject: step<Decision, SupportTicket | null>({
    ...ofTicket,
    isDone: (now, { reason = '' }, lost) =>
      now?.approvalStateId === rejected && isReason(now?.rejectReason, reason, lost),
    send: ({ ticket: { ticketId }, reason = '' }) => rejectSupportTicket(ticketId, reason),
  }),

  /** A manager's own draft needs no other's approval. */
  submit: step<Decision, SupportTicket | null>({
    ...ofTicket,
    isDone: (now) => now?.approvalStateId === pendingApproval || now?.approvalStateId === approved,
    send: ({ ticket: { ticketId } }) => submitSupportDraft(ticketId),
  }),

  deleteDraft: step<Decision, SupportTicket | null>({
    ...ofTicket,
    isDone: (now) => !now,
    canStart: (now) => !!now && isDraft(now),
    send: ({ ticket: { ticketId } }) => deleteSupportDraft(ticketId),
  }),

  changeStatus: step<StatusChange, { now: SupportTicket | null; reason: string | undefined }>({
    ...ofTicket,
    async read(change) {
      const now = await ofTicket.read(change);
      const isThere = now?.statusId === change.statusId;
      return { now, reason: now && isThere && change.note.trim() ? await reasonOf(now) : '' };
    },
    isDone: ({ now, reason }, { statusId, note }, lost) =>
      now?.statusId === statusId && isReason(reason, note, lost),
    canStart: ({ now }, change) => ofTicket.canStart(now, change),
    facts: ({ now }) => ofTicket.facts(now),
    send: ({ ticket: { ticketId }, statusId, note }) => changeSupportTicketStatus(ticketId, statusId, note),
  }),
};
