/*
 * Decides what a user may do with a ticket and words the limits and labels around it. The
 * decisions are pure functions of the ticket's status id, its approval id and, where it matters,
 * the user's kind and rights; actionsOf gathers them into the list of buttons. The problem
 * functions return a message for the user, or null when the input will do. The rest turns numbers,
 * sizes and history rows into Persian display values.
 */
import { toPersianDigits } from '@/core/text/digits';
import type { StatusHistoryEntry } from '@/design/figures/StatusHistory';
import { formatJalaliDate, formatTime } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';
import type { SupportScope, SupportTicket, TicketAttachment, TicketChange } from './records';
import { SUPPORT_APPROVAL_ID, SUPPORT_STATUS_ID } from './states';

/**
 * Both ends are allowed: a trimmed reason of 5 or of 500 characters passes, one of 4 or 501 does
 * not.
 */
export const REASON_MAX = 500;
export const BODY_MAX = 8000;
/** Photos of a ticket or a reply. */
export const MAX_ATTACHMENTS = 5;
const REASON_MIN = 5;

type States = Pick<SupportTicket, 'statusId' | 'approvalStateId'>;
type Kind = SupportScope['kind'];

/**
 * Statuses have a "rejected" of their own, so the approval state gets another name here to keep
 * the two apart.
 */
const { draft, pendingApproval, rejected: notApproved } = SUPPORT_APPROVAL_ID;
const status = SUPPORT_STATUS_ID;

export const isCustomerSide = (kind: Kind): boolean => kind === 'Requester' || kind === 'OwnerAdmin';

export const isDraft = ({ approvalStateId }: Pick<States, 'approvalStateId'>): boolean =>
  approvalStateId === draft;

/**
 * The status "rejected" does not end a ticket; only closed and cancelled do.
 */
const isOver = ({ statusId }: States): boolean => statusId === status.closed || statusId === status.cancelled;

/** A ticket that was called off still says that it waits for approval. */
export const canDecide = (ticket: States, { canApprove }: Pick<SupportScope, 'canApprove'>): boolean =>
  canApprove && ticket.approvalStateId === pendingApproval && !isOver(ticket);

/**
 * A ticket that still waits for approval, or is already resolved, stays open to replies.
 */
export const canReply = (ticket: States): boolean =>
  !isOver(ticket) && ticket.approvalStateId !== notApproved && !isDraft(ticket);

/** A manager may still take back what the desk has begun to look at. */
export function canCancel(ticket: States, kind: Kind): boolean {
  // A draft is deleted rather than cancelled, so it is turned away before its status is looked at.
  if (!isCustomerSide(kind) || isDraft(ticket)) return false;
  const { statusId } = ticket;
  // While the ticket is new, both customer kinds may cancel it, whatever its approval state, as
  // drafts are already ruled out.
  if (statusId === status.new) return true;
  return kind === 'OwnerAdmin' && (statusId === status.inReview || statusId === status.waitingForCustomer);
}

const CUSTOMER_STATUS_TARGETS: readonly string[] = [
  status.replied,
  status.closed,
  status.rejected,
  status.cancelled,
];

/** Where the customer may take a ticket on which the desk waits for them. */
export function customerStatusTargets(ticket: States, kind: Kind): readonly string[] {
  const isTheirTurn = ticket.statusId === status.resolved || ticket.statusId === status.waitingForCustomer;
  return isCustomerSide(kind) && !isDraft(ticket) && isTheirTurn ? CUSTOMER_STATUS_TARGETS : [];
}

export const statusNeedsNote = (statusId: string | null): boolean => statusId === status.rejected;

export type TicketAction = 'approve' | 'reject' | 'submit' | 'deleteDraft' | 'status' | 'cancel';

/** What the user may do with a ticket, in the order of the buttons. Nobody decides before their rights are known. */
export function actionsOf(ticket: SupportTicket, scope: SupportScope | undefined): TicketAction[] {
  // Until the scope is known the user counts as a requester, the kind with fewer rights. A new
  // ticket can then be cancelled already, while approving and rejecting need the scope itself.
  const kind = scope?.kind ?? 'Requester';
  if (!isCustomerSide(kind)) return [];
  // The order of these pairs is the order of the buttons. A new ticket awaiting approval gives a
  // manager who can approve: approve, reject, cancel.
  const offered: [TicketAction, boolean][] = [
    ['approve', !!scope && canDecide(ticket, scope)],
    ['reject', !!scope && canDecide(ticket, scope)],
    ['submit', isDraft(ticket)],
    ['deleteDraft', isDraft(ticket)],
    ['status', customerStatusTargets(ticket, kind).length > 0],
    ['cancel', canCancel(ticket, kind)],
  ];
  return offered.flatMap(([action, isOffered]) => (isOffered ? action : []));
}

export function rejectReasonProblem(text: string): string | null {
  // Measured after trimming, so spaces can not fill up a reason that is too short.
  const { length } = text.trim();
  if (length < REASON_MIN) {
    return `علت عدم تایید را بنویسید (دست‌کم ${toPersianDigits(REASON_MIN)} نویسه).`;
  }
  return length > REASON_MAX ? `علت نباید بیش از ${toPersianDigits(REASON_MAX)} نویسه باشد.` : null;
}

export const cancelReasonProblem = (text: string): string | null =>
  text.trim() ? null : 'علت لغو را بنویسید.';

/**
 * An empty number gets the placeholder too, not just null and undefined.
 */
export const ticketNoLabel = (ticketNo: string | null | undefined): string => ticketNo || MISSING;

export const attachmentLimitMessage = () => `هر پیام حداکثر ${toPersianDigits(MAX_ATTACHMENTS)} پیوست دارد.`;

const KILOBYTE = 1024;
const MEGABYTE = KILOBYTE * KILOBYTE;

export function formatFileSize(bytes: number): string {
  if (bytes >= MEGABYTE) {
    // Rounded to one decimal, and a whole number shows none: 1,572,864 bytes give 1.5 and
    // 1,048,576 give 1. The point is then replaced with the Persian decimal sign.
    const megabytes = Math.round((bytes / MEGABYTE) * 10) / 10;
    return `${toPersianDigits(megabytes).replace('.', '٫')} مگابایت`;
  }
  // At least 1, so that an empty or tiny file does not read as zero.
  return `${toPersianDigits(Math.max(1, Math.round(bytes / KILOBYTE)))} کیلوبایت`;
}

const PICTURE_EXTENSIONS = ['png', 'jpg', 'jpeg', 'webp'];

/**
 * Either sign is enough. The extension helps when the content type is absent or too general, and
 * is compared in lower case, so "A.PNG" counts; a GIF is known by its type alone.
 */
export const isImageAttachment = ({
  contentType,
  fileName,
}: Pick<TicketAttachment, 'contentType' | 'fileName'>) =>
  !!contentType?.startsWith('image/') ||
  PICTURE_EXTENSIONS.includes((fileName ?? '').split('.').at(-1)?.toLowerCase() ?? '');

/**
 * The readable label and values come first, with the raw ones as a fallback when they are empty or
 * absent.
 */
export const toHistoryEntries = (changes: readonly TicketChange[]): StatusHistoryEntry[] =>
  changes.map((change) => ({
    id: change.changeLogId,
    stage: change.fieldLabel || change.fieldName,
    fromState: change.oldValueDisplay || change.oldValue,
    toState: change.newValueDisplay || change.newValue,
    date: formatJalaliDate(change.insertDate),
    time: formatTime(change.insertDate),
    user: change.insertUserName || null,
    reason: change.reason,
  }));
