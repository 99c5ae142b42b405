/*
 * Serves a business's support tickets over HTTP: listing, opening, approving, changing status and
 * exchanging messages. Customer requests that name a ticket or an attachment start from `visible`,
 * which narrows the desk's tickets by the session, and most changes then pass `allowed`, which
 * asks the shared rules whether the action fits the ticket's state. Tickets are held as live
 * objects, so handlers change them in place through the desk, `setStatus` or a splice. The control
 * route stands apart: it finds a ticket by number in whichever business and acts as the desk.
 */
import { documentFromText } from '../../src/features/support/editorDocument';
import type { CreateTicketBody } from '../../src/features/support/newTicket/form';
import type { SupportScope } from '../../src/features/support/records';
import {
  actionsOf,
  canReply,
  customerStatusTargets,
  MAX_ATTACHMENTS,
  rejectReasonProblem,
  statusNeedsNote,
  type TicketAction,
} from '../../src/features/support/rules';
import { SUPPORT_APPROVAL_ID, SUPPORT_STATUS_ID } from '../../src/features/support/states';
import type { ListRequest } from '../../src/fixtures/gridRequest';
import { inApproval, SUPPORT_CONSTANTS, ticketRowOf } from '../../src/fixtures/support';
import { MENU_PATHS } from '../../src/frame/navigation/menuPaths';
import { businessOf, menuGuard } from '../access';
import type { Business } from '../accounts';
import type { Area } from '../context';
import { listPageOf } from '../listPages';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody, requireSession, textOf } from '../requests';
import { createSupportDesk, type Held, setCategory, setStatus } from './desk';
import { SYSTEMS } from './seed';

const { waitingForCustomer, replied, cancelled } = SUPPORT_STATUS_ID;

/** Managers see and approve the tickets of all; others have their own, which wait for a manager. */
const scopeOf = ({ isTrainee, isAccountant }: Business): SupportScope => {
  // This one flag decides the kind that the status rules receive, the right to approve and,
  // through `visible`, whether the tickets of others show.
  const isManager = !isTrainee && !isAccountant;
  return {
    kind: isManager ? 'OwnerAdmin' : 'Requester',
    canApprove: isManager,
    canSeeInternalNotes: false,
    canAdminister: false,
    teamIds: [],
  };
};

async function formOf(c: Asked) {
  const form = await c.req.formData().catch(() => {
    // A body that can't be read as a form ends as a 400.
    throw refusal(400);
  });
  // `getAll` gives plain text fields as strings. They are dropped here, so they neither count
  // towards the limit nor reach the desk.
  const files = form.getAll('files').filter((file): file is File => typeof file !== 'string');
  if (files.length > MAX_ATTACHMENTS) throw no('تعداد پیوست‌ها بیش از اندازه است.');
  return { files, body: textOf(form.get('bodyDocument')) };
}

/** Iran has kept one time all year since 2022. */
const TEHRAN_OFFSET_MS = 3.5 * 60 * 60 * 1000;
/** A moment as the clocks of the business show it: whoever filters by days means its days. */
const inTehran = (moment: string) => new Date(Date.parse(moment) + TEHRAN_OFFSET_MS).toISOString();

/** An open end of a range. */
function closedRange(request: Partial<ListRequest>): ListRequest {
  // The date filter is taken apart from the others so that it alone is rewritten. The defaults
  // fill only ends that are absent: a filter with just `filterTo: '2026-05-11'` becomes the range
  // from 0000-01-01 to 2026-05-11.
  const { insertDate, ...others } = request.filterModel ?? {};
  if (insertDate?.filterType !== 'date') return request;
  const range = { filter: '0000-01-01', filterTo: '9999-12-31', ...insertDate };
  return { ...request, filterModel: { ...others, insertDate: range } };
}

const deskOf = (c: Asked) => c.get('service').use(createSupportDesk);

/**
 * The filter makes a new array around the objects that the desk gave. Changing an element is
 * therefore enough for a status change, but removing one from this array would leave the desk's
 * list as it was.
 */
function visible(c: Asked): Held[] {
  const { business, account } = requireSession(c);
  const seesAll = scopeOf(business).canApprove;
  return deskOf(c)
    .ticketsOf(business)
    .filter(({ ticket }) => seesAll || ticket.requesterUserId === account.userId);
}

function heldOf(c: Asked): Held {
  const held = visible(c).find(({ ticket }) => ticket.ticketId === c.req.param('id'));
  // A ticket of someone else gets the same 404 as one that doesn't exist, so the reply doesn't
  // tell them apart.
  if (!held) throw refusal(404);
  return held;
}

/** The ticket, if the user may do that with it. */
function allowed(c: Asked, action: TicketAction): Held {
  // Visibility comes first: a hidden ticket is a 404, while a visible one in the wrong state gets
  // the message below, as when a manager approves twice.
  const held = heldOf(c);
  if (!actionsOf(held.ticket, scopeOf(businessOf(c))).includes(action)) {
    throw no('این کار در وضعیت فعلی درخواست ممکن نیست.');
  }
  return held;
}

// Tickets

async function listTickets(c: Asked) {
  const rows = visible(c).map(({ ticket }) => ticketRowOf(ticket));
  const request = closedRange(await readBody<ListRequest>(c));
  // Dates are compared in Tehran time: 2026-05-10T21:00Z reads as 00:30 on 11 May and so falls
  // under the 11th. The other columns are compared as the row holds them.
  const { list, totalRecords } = listPageOf(rows, request, (row, column) =>
    column === 'insertDate' ? inTehran(row.insertDate) : row[column as keyof typeof row],
  );
  return ok({ list, totalCount: totalRecords });
}

/**
 * The system and the title are checked before the desk is called, so a refused request creates no
 * ticket.
 */
async function openTicket(c: Asked) {
  const body = await readBody<CreateTicketBody>(c);
  const { business, account } = requireSession(c);
  if (!SYSTEMS.some(({ systemId }) => systemId === body.systemId)) throw no('سیستم پیدا نشد.');
  if (!textOf(body.title)) throw no('عنوان الزامی است.');
  const { ticket } = deskOf(c).create(business, account, scopeOf(business).canApprove, body);
  const { ticketId, ticketNo, approvalStateId } = ticket;
  return ok({ ticketId, ticketNo, ...inApproval(approvalStateId), approvalBypassReason: '' });
}

function deleteDraft(c: Asked) {
  const tickets = deskOf(c).ticketsOf(businessOf(c));
  // `allowed` runs before `splice`, so a refusal leaves the list whole. `indexOf` compares by
  // identity and needs the very object that the list holds: a copy would give -1, and `splice(-1,
  // 1)` would remove the last ticket.
  tickets.splice(tickets.indexOf(allowed(c, 'deleteDraft')), 1);
  return ok();
}

async function changeStatus(c: Asked) {
  // A missing status becomes an empty string and has to pass the same checks as a real one.
  const { statusId = '', note } = await readBody<{ statusId: string; note: string }>(c);
  const { business, account } = requireSession(c);
  const targets = customerStatusTargets(heldOf(c).ticket, scopeOf(business).kind);
  // A ticket can be called off before its turn too.
  const held = allowed(c, statusId === cancelled && !targets.length ? 'cancel' : 'status');
  // Cancelling skips the list of targets because `allowed` has already judged it: as `cancel` when
  // the ticket has no targets, otherwise as `status`. A resolved ticket can still be closed, so it
  // has targets and takes the second way.
  if (statusId !== cancelled && !targets.includes(statusId)) throw no('این وضعیت مجاز نیست.');
  if (statusNeedsNote(statusId) && !textOf(note)) throw no('علت الزامی است.');
  setStatus(held, statusId, account, textOf(note));
  return ok();
}

// Approval

function approve(c: Asked) {
  deskOf(c).setApproval(allowed(c, 'approve'), SUPPORT_APPROVAL_ID.approved, requireSession(c).account);
  return ok();
}

async function reject(c: Asked) {
  const reason = textOf((await readBody(c)).reason);
  const problem = rejectReasonProblem(reason);
  // The reason is judged before the ticket is looked up, so a bad reason is reported even when the
  // id is unknown.
  if (problem) throw no(problem);
  const { account } = requireSession(c);
  deskOf(c).setApproval(allowed(c, 'reject'), SUPPORT_APPROVAL_ID.rejected, account, reason);
  return ok();
}

function submit(c: Asked) {
  const { business, account } = requireSession(c);
  const { approved, pendingApproval } = SUPPORT_APPROVAL_ID;
  // Someone who may approve needs no second person: their draft goes straight to approved, that of
  // others waits.
  const state = scopeOf(business).canApprove ? approved : pendingApproval;
  deskOf(c).setApproval(allowed(c, 'submit'), state, account);
  return ok();
}

// Messages

function showAttachment(c: Asked) {
  const id = c.req.param('attachmentId') ?? '';
  // The path names no ticket, so the id is searched for among the attachments of the visible
  // tickets and of their messages. The desk is asked for the bytes only after a match.
  const isOwn = visible(c).some(({ conversation: { ticketAttachments, messages } }) =>
    [ticketAttachments, ...messages.map(({ attachments }) => attachments ?? [])]
      .flat()
      .some(({ ticketAttachmentId }) => ticketAttachmentId === id),
  );
  const file = isOwn ? deskOf(c).fileOf(id) : undefined;
  if (!file) throw refusal(404);
  return c.body(file.bytes, 200, { 'content-type': file.type });
}

async function attach(c: Asked) {
  // The ticket is looked up before the form is read, so a hidden ticket is refused without parsing
  // the upload.
  await deskOf(c).attach(heldOf(c), (await formOf(c)).files);
  return ok([]);
}

async function reply(c: Asked) {
  const held = heldOf(c);
  const { files, body } = await formOf(c);
  if (!canReply(held.ticket)) throw no('این درخواست پاسخ نمی‌پذیرد.');
  // Files alone make a valid reply; its document is then passed as null.
  if (!body && !files.length) throw no('پاسخ خالی است.');
  const { account } = requireSession(c);
  const ticketMessageId = await deskOf(c).say(held, body ? JSON.parse(body) : null, files, account);
  // The status moves only once the message has been stored, and only if the desk was waiting for
  // the customer. In other states a reply leaves it unchanged.
  if (held.ticket.statusId === waitingForCustomer) setStatus(held, replied, account);
  return ok({ ticketMessageId });
}

/** Plays the desk: POST /control/support { ticketNo, text?, statusId?, categoryId? } answers a ticket and moves it. */
async function playDesk(c: Asked) {
  const { ticketNo, text, statusId, categoryId } = await readBody<{
    ticketNo: string;
    text: string;
    statusId: string;
    categoryId: string;
  }>(c);
  // `ticketsOf` is handed to `flatMap` as a bare function, so it must work without `this` and
  // ignore the extra index and array.
  const desk = deskOf(c);
  const held = c
    .get('service')
    .state.accounts.flatMap(({ businesses }) => businesses.flatMap(desk.ticketsOf))
    .find(({ ticket }) => ticket.ticketNo === ticketNo);
  if (!held) throw refusal(404);
  // Absent fields are skipped. The message goes in before the status, and the customer's rules on
  // targets and notes aren't consulted.
  if (text) await desk.say(held, documentFromText(text), [], 'desk');
  if (statusId) setStatus(held, statusId, 'desk');
  if (categoryId) setCategory(held, categoryId);
  return ok();
}

/** The support desk, for the people of a business. */
export const supportArea: Area = ({ area, control }) => {
  const routes = area('support');
  // Registered ahead of the handlers so that it runs before them; a user without this menu gets a
  // 403 even for `scope/me`.
  routes.use('*', menuGuard(MENU_PATHS.supportTickets));

  routes.get('scope/me', (c) => ok(scopeOf(businessOf(c))));
  // Categories are left out here and fetched for one system at a time by the next route, which
  // answers an unknown system with an empty list.
  routes.get('scope/systems', () => ok(SYSTEMS.map(({ categories: _, ...system }) => system)));
  routes.get('scope/categories/:systemId', (c) =>
    ok(SYSTEMS.find(({ systemId }) => systemId === c.req.param('systemId'))?.categories ?? []),
  );
  routes.get('core/constants', (c) =>
    ok(SUPPORT_CONSTANTS[c.req.query('domain') as keyof typeof SUPPORT_CONSTANTS] ?? []),
  );

  routes.post('ticket/list', listTickets);
  routes.post('ticket/', openTicket);
  routes.get('ticket/:id', (c) => ok(heldOf(c).ticket));
  // History is kept oldest first and shown newest first. `reverse` works in place, so without the
  // copy each read would flip the stored order.
  routes.get('ticket/:id/history', (c) => ok([...heldOf(c).history].reverse()));
  routes.delete('ticket/:id', deleteDraft);
  routes.post('ticket/:id/status', changeStatus);

  routes.post('approval/:id/approve', approve);
  routes.post('approval/:id/reject', reject);
  routes.post('approval/:id/submit', submit);

  routes.get('message/:id', (c) => ok(heldOf(c).conversation));
  routes.get('message/attachment/:attachmentId', showAttachment);
  routes.post('message/:id/attachment', attach);
  routes.post('message/:id/reply', reply);

  control.post('support', playDesk);
};
