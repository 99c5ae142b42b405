/*
 * Keeps support tickets, their conversations, change logs and attached files in memory. Each
 * business has its own ticket list, filled from seeds, while the ticket numbers and the file store
 * are shared by all of them. Status and approval changes go through functions that first log the
 * old and new titles and then overwrite the ticket's fields. File contents stay in a map under the
 * attachment id, and tickets and messages carry only the describing record.
 */
import { randomUUID } from 'node:crypto';
import type { CreateTicketBody } from '../../src/features/support/newTicket/form';
import { findCategory } from '../../src/features/support/newTicket/form';
import type {
  EditorDocument,
  SupportTicket,
  TicketAttachment,
  TicketChange,
  TicketConversation,
  TicketMessage,
} from '../../src/features/support/records';
import {
  SUPPORT_APPROVAL_ID,
  SUPPORT_PRIORITY_ID,
  SUPPORT_STATUS_ID,
} from '../../src/features/support/states';
import { inApproval, inPriority, inStatus, REPLY_TYPE, richBody } from '../../src/fixtures/support';
import { type Account, type Business, personNameOf } from '../accounts';
import type { ServiceContext } from '../context';
import { perBusiness } from '../perBusiness';
import { placeholderPicture } from '../pictures';
import { type SeededTicket, SYSTEMS, seedTickets } from './seed';

/**
 * The three parts belong to one ticket and are changed in place, so whoever holds this object sees
 * later changes.
 */
export type Held = { ticket: SupportTicket; conversation: TicketConversation; history: TicketChange[] };
type StoredFile = { type: string; bytes: ArrayBuffer };

/** Somebody of the business, or the desk. */
type Actor = Account | 'desk';

const AGENT = 'لیلا صابری';
const FIRST_NUMBER = 1_405_000_101;

const nameOf = (actor: Actor) => (actor === 'desk' ? AGENT : personNameOf(actor));

const FIELDS = {
  status: ['StatusId', 'وضعیت'],
  approval: ['ApprovalStateId', 'وضعیت تأیید'],
} as const;

/**
 * Appends to the history without touching the ticket. It must run before the ticket is
 * overwritten, as callers read the old title from it. Empty texts are stored as null, so a first
 * status shows no old value.
 */
function note(held: Held, field: keyof typeof FIELDS, from: string, to: string, by: Actor, reason = '') {
  const [fieldName, fieldLabel] = FIELDS[field];
  held.history.push({
    changeLogId: randomUUID(),
    fieldName,
    fieldLabel,
    oldValue: null,
    oldValueDisplay: from || null,
    newValue: null,
    newValueDisplay: to,
    reason: reason || null,
    insertUserName: nameOf(by),
    insertDate: new Date().toISOString(),
  });
}

export function setStatus(held: Held, statusId: string, by: Actor, reason?: string) {
  const next = inStatus(statusId);
  note(held, 'status', held.ticket.statusTitle ?? '', next.statusTitle, by, reason);
  Object.assign(held.ticket, next);
}

/**
 * Looks only among the categories of the ticket's own system. An id not found there leaves the
 * ticket as it was, and no change is logged.
 */
export function setCategory({ ticket }: Held, categoryId: string) {
  const system = SYSTEMS.find(({ systemId }) => systemId === ticket.systemId);
  const category = findCategory(system?.categories ?? [], categoryId);
  if (category) Object.assign(ticket, { categoryId, categoryTitle: category.title });
}

/**
 * Makes the id here so that ticket and conversation share it. The ticket number is also held in
 * both, and `setApproval` has to keep them equal.
 */
function newTicket(ticket: Omit<SupportTicket, 'ticketId'>): Held {
  const ticketId = randomUUID();
  const { ticketNo } = ticket;
  return {
    ticket: { ...ticket, ticketId },
    conversation: { ticketId, ticketNo, ticketAttachments: [], messages: [] },
    history: [],
  };
}

/**
 * A message from the desk carries no user id, only the agent's name and the support flag.
 */
const messageFrom = (
  by: Actor,
  at: Date,
  said: Pick<TicketMessage, 'body' | 'bodyDocument'>,
): TicketMessage => ({
  ticketMessageId: randomUUID(),
  ...REPLY_TYPE,
  ...said,
  authorUserId: by === 'desk' ? null : by.userId,
  authorName: nameOf(by),
  isFromSupport: by === 'desk',
  isCustomerVisible: true,
  insertDate: at.toISOString(),
  attachments: [],
});

/** What is at the support desk. */
export function createSupportDesk({ state }: ServiceContext) {
  const files = new Map<string, StoredFile>();
  let lastNumber = FIRST_NUMBER;
  // Returns the number and then advances it, so the first ticket gets `TK-1405000101`. The counter
  // lives as long as this desk.
  const newNumber = () => `TK-${lastNumber++}`;

  function setApproval(held: Held, approvalStateId: string, by: Actor, reason?: string) {
    const { ticket } = held;
    const next = inApproval(approvalStateId);
    note(held, 'approval', ticket.approvalStateTitle ?? '', next.approvalStateTitle, by, reason);
    Object.assign(ticket, next);
    // The reason is written to the ticket only on rejection. For other states it goes to the
    // history alone.
    if (approvalStateId === SUPPORT_APPROVAL_ID.rejected) ticket.rejectReason = reason;
    // A draft has no number before it is sent.
    ticket.ticketNo ??= newNumber();
    held.conversation.ticketNo = ticket.ticketNo;
  }

  // Without a message id the file belongs to the ticket as a whole.
  function keepFile(
    { name, type, bytes }: StoredFile & { name: string },
    insertDate: string,
    ticketMessageId: string | null = null,
  ): TicketAttachment {
    const ticketAttachmentId = randomUUID();
    files.set(ticketAttachmentId, { type, bytes });
    return {
      ticketAttachmentId,
      ticketMessageId,
      fileName: name,
      contentType: type,
      sizeBytes: bytes.byteLength,
      insertDate,
    };
  }
  // Files are read side by side, yet the records come back in the order sent. One unreadable file
  // rejects the whole call.
  const keepSent = (sent: readonly File[], ticketMessageId?: string) =>
    Promise.all(
      sent.map(async (file) => {
        const { name, type } = file;
        const bytes = await file.arrayBuffer();
        return keepFile({ name, type, bytes }, new Date().toISOString(), ticketMessageId);
      }),
    );

  async function say(held: Held, bodyDocument: EditorDocument | null, sent: readonly File[], by: Actor) {
    const message = messageFrom(by, new Date(), { body: '', bodyDocument });
    // Waits for the files before the message joins the conversation, so nobody reads it half
    // complete and a failed upload adds no message.
    message.attachments = await keepSent(sent, message.ticketMessageId);
    held.conversation.messages.push(message);
    return message.ticketMessageId;
  }

  function seeded({ system, category, at, by, ...seed }: SeededTicket): Held {
    const insertDate = at.toISOString();
    const isDraft = seed.approvalStateId === SUPPORT_APPROVAL_ID.draft;
    // A seeded draft stays without a number until `setApproval` gives it one.
    const held = newTicket({
      ticketNo: isDraft ? null : newNumber(),
      requesterUserId: by.userId,
      systemId: system.systemId,
      systemName: system.name,
      categoryId: category?.categoryId ?? null,
      categoryTitle: category?.title ?? null,
      title: seed.title,
      ...richBody(seed.body),
      ...inPriority(seed.priorityId),
      ...inStatus(seed.statusId),
      ...inApproval(seed.approvalStateId),
      rejectReason: seed.rejectReason ?? null,
      insertDate,
    });
    note(held, 'status', '', inStatus(SUPPORT_STATUS_ID.new).statusTitle, by);
    // A ticket seeded in a later status gets a second entry, so its history starts at new and ends
    // at the status it shows.
    if (seed.statusId !== SUPPORT_STATUS_ID.new) {
      note(
        held,
        'status',
        inStatus(SUPPORT_STATUS_ID.new).statusTitle,
        held.ticket.statusTitle ?? '',
        'desk',
      );
    }
    // `note` stamps the present time, so the entries are moved back to the seed's own date.
    for (const change of held.history) change.insertDate = insertDate;
    if (seed.answer) {
      const { conversation, ticket } = held;
      const bytes = new TextEncoder().encode(placeholderPicture(ticket.ticketId)).buffer as ArrayBuffer;
      const picture = { name: 'screen.svg', type: 'image/svg+xml', bytes };
      conversation.ticketAttachments.push(keepFile(picture, insertDate));
      conversation.messages.push(messageFrom('desk', at, { body: seed.answer, bodyDocument: null }));
    }
    return held;
  }

  // Warehousemen of the shop are left out of the people whose names the seeded tickets carry.
  const ticketsOf = perBusiness((business): Held[] => {
    const people = state.accounts.filter(({ businesses }) =>
      businesses.some(({ shopId, isWarehouseman }) => shopId === business.shopId && !isWarehouseman),
    );
    return seedTickets(people).map(seeded);
  });

  return {
    ticketsOf,
    fileOf: (attachmentId: string) => files.get(attachmentId),
    setApproval,
    say,
    create(business: Business, by: Account, isApproved: boolean, body: Partial<CreateTicketBody>): Held {
      const system = SYSTEMS.find(({ systemId }) => systemId === body.systemId);
      const category = findCategory(system?.categories ?? [], body.categoryId ?? '');
      // Sent tickets get their number at once, even when approval is pending. `bodyDocument`
      // follows the `richBody` spread so that the written text wins, and a missing priority
      // becomes normal.
      const held = newTicket({
        ticketNo: newNumber(),
        requesterUserId: by.userId,
        systemId: system?.systemId ?? '',
        systemName: system?.name,
        categoryId: category?.categoryId ?? null,
        categoryTitle: category?.title ?? null,
        title: body.title ?? '',
        ...richBody(''),
        bodyDocument: body.bodyDocument,
        ...inPriority(body.priorityId ?? SUPPORT_PRIORITY_ID.normal),
        ...inStatus(SUPPORT_STATUS_ID.new),
        ...inApproval(isApproved ? SUPPORT_APPROVAL_ID.approved : SUPPORT_APPROVAL_ID.pendingApproval),
        insertDate: new Date().toISOString(),
      });
      note(held, 'status', '', held.ticket.statusTitle ?? '', by);
      // Relies on `ticketsOf` handing back the same list for a business each time; pushing to a
      // fresh copy would lose the ticket.
      ticketsOf(business).push(held);
      return held;
    },
    async attach({ conversation }: Held, sent: readonly File[]) {
      // These files go to the ticket itself, with no message id, and are added only once all have
      // been read.
      conversation.ticketAttachments.push(...(await keepSent(sent)));
    },
  };
}
