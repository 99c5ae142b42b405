/** Who the user is to the support desk. */
export type SupportScope = {
  /** "Requester" and "OwnerAdmin" ask for help; all others give it. */
  kind: string;
  /** May let the tickets of the business through to the desk. */
  canApprove: boolean;
  canSeeInternalNotes?: boolean;
  canAdminister?: boolean;
  teamIds?: string[];
};

/** What a ticket is about. */
export type SupportSystem = { systemId: string; code: string; name: string };

export type SupportCategory = {
  categoryId: string;
  code: string;
  title: string;
  defaultPriorityId?: string | null;
  children?: SupportCategory[] | null;
};

/** A status, priority or approval state with its title. */
export type SupportConstant = { id: string; title: string; displayOrder: number };

type EditorRun = { text?: string };
export type EditorBlock = { id: string; type: string; content?: EditorRun[]; text?: string };
/** The body of tickets and replies. */
export type EditorDocument = { blocks: EditorBlock[] };

export type WithBody = { body?: string | null; bodyDocument?: EditorDocument | null };

/** The rows of the list lack the body. */
export type SupportTicket = WithBody & {
  ticketId: string;
  /** Such as "TK-1405000125". */
  ticketNo?: string | null;
  requesterUserId?: string;
  systemId: string;
  systemName?: string | null;
  categoryId?: string | null;
  categoryTitle?: string | null;
  title: string;
  bodyContentType?: string;
  bodySchemaVersion?: number;
  priorityId?: string | null;
  priorityTitle?: string | null;
  statusId: string;
  statusTitle?: string | null;
  approvalStateId: string;
  approvalStateTitle?: string | null;
  /** Why the business did not let it through. */
  rejectReason?: string | null;
  isOpen?: boolean;
  resolvedAt?: string | null;
  insertDate: string;
};

export type TicketListPage = { rows: SupportTicket[]; totalCount: number };

export type CreatedTicket = { ticketId: string; ticketNo?: string | null };

export type TicketAttachment = {
  ticketAttachmentId: string;
  /** None: it belongs to the ticket itself. */
  ticketMessageId?: string | null;
  fileName?: string | null;
  contentType?: string | null;
  sizeBytes?: number | null;
  insertDate: string;
};

export type TicketMessage = WithBody & {
  ticketMessageId: string;
  messageTypeId?: string;
  messageTypeTitle?: string;
  authorUserId?: string | null;
  authorName?: string | null;
  isFromSupport: boolean;
  isCustomerVisible?: boolean;
  insertDate: string;
  attachments?: TicketAttachment[] | null;
};

export type TicketConversation = {
  ticketId: string;
  ticketNo?: string | null;
  ticketAttachments: TicketAttachment[];
  messages: TicketMessage[];
};

/** One line of a ticket's history. */
export type TicketChange = {
  changeLogId: string;
  fieldName: string;
  fieldLabel?: string | null;
  oldValue?: string | null;
  oldValueDisplay?: string | null;
  newValue?: string | null;
  newValueDisplay?: string | null;
  reason?: string | null;
  insertUserName?: string | null;
  insertDate: string;
};
