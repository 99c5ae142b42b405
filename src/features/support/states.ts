/*
 * Holds the ids by which the service names statuses, approval states and priorities, and the
 * colour tone of each. The rules compare tickets with these ids, and screens look up a tone with
 * toneOf. Titles are not kept here: they arrive as constants, and titlesOf indexes them by id.
 */
import type { Tone } from '@/design/theme';
import type { SupportConstant } from './records';

/** The titles of the states come from the service, in these lists. */
export const SUPPORT_CONSTANT_DOMAINS = {
  status: 'sup.Tickets.Status',
  priority: 'sup.Tickets.Priority',
  approvalState: 'sup.Tickets.ApprovalState',
} as const;

/**
 * The union of the three list names, derived from the object so that a new entry is included by
 * itself.
 */
export type SupportConstantDomain = (typeof SUPPORT_CONSTANT_DOMAINS)[keyof typeof SUPPORT_CONSTANT_DOMAINS];

/**
 * Compared with ===, so an id from the service matches only in this exact lower-case spelling.
 */
export const SUPPORT_STATUS_ID = {
  new: 'e4e07792-d654-4113-baea-13ce8022e274',
  inReview: 'e1403fe4-8b2d-4ab4-abfc-1d72565fa529',
  waitingForCustomer: 'd371d822-1a12-4517-8532-5bfc3a39eb9c',
  referred: 'ce632cb8-8bba-4e65-9b9c-90d7ca739ac1',
  inProgress: 'a52ddd2a-7dc1-414c-963b-b142f0c6ef85',
  technicalReview: 'e10c6e3b-41c4-4b20-99f8-94e7c9ce189e',
  rejected: '7658fb29-01ae-4700-b6bf-9ffe7ca48d70',
  resolved: 'dc65db60-76f1-4665-9676-607e1069281b',
  closed: '42c6a426-4e72-42a6-9787-28e6fde9a671',
  cancelled: '96938348-1509-427c-8245-6b43d20bf9ae',
  replied: 'abc08e76-e6c1-4f91-b00e-7c4230a548a6',
} as const;

/** Whether the business lets a ticket through to the desk. */
export const SUPPORT_APPROVAL_ID = {
  draft: '8599cade-51fd-43b2-a3ad-28af7346b041',
  pendingApproval: '92d4d6fd-9651-48c9-9547-0bb7336f13f1',
  approved: '3500863f-0200-4ce0-a7da-c9509a0c9c7c',
  rejected: '3d5c119d-a509-4eff-828a-71e768c7d9d3',
} as const;

export const SUPPORT_PRIORITY_ID = {
  low: '81f257e3-32f5-412b-9801-78f0e0172a10',
  normal: '576a1ef6-4cef-47f5-8663-322aed6128d5',
  high: 'ffe4d342-edee-45c4-aeb0-870d48839ca0',
  urgent: '46c2b2f2-3235-4bb8-b735-731863874eda',
} as const;

/**
 * Keyed by any string, because ids arrive as plain strings. The type therefore promises a tone
 * even for an unknown id; toneOf covers that case.
 */
type ToneTable = Readonly<Record<string, Tone>>;

const status = SUPPORT_STATUS_ID;
export const STATUS_TONE: ToneTable = {
  [status.new]: 'info',
  [status.inReview]: 'info',
  [status.waitingForCustomer]: 'warning',
  [status.referred]: 'warning',
  [status.inProgress]: 'info',
  [status.technicalReview]: 'warning',
  [status.rejected]: 'danger',
  [status.resolved]: 'success',
  [status.closed]: 'success',
  [status.cancelled]: 'neutral',
  [status.replied]: 'info',
};

const approval = SUPPORT_APPROVAL_ID;
export const APPROVAL_TONE: ToneTable = {
  [approval.draft]: 'neutral',
  [approval.pendingApproval]: 'warning',
  [approval.approved]: 'success',
  [approval.rejected]: 'danger',
};

const priority = SUPPORT_PRIORITY_ID;
export const PRIORITY_TONE: ToneTable = {
  [priority.low]: 'success',
  [priority.normal]: 'info',
  [priority.high]: 'warning',
  [priority.urgent]: 'danger',
};

/**
 * Neutral for null, for an empty id and for one the table lacks. The hasOwn check keeps out
 * inherited names such as "constructor".
 */
export const toneOf = (table: ToneTable, id: string | null | undefined): Tone =>
  (id && Object.hasOwn(table, id) && table[id]) || 'neutral';

/**
 * While the rows are still undefined the map is empty, so callers can look up titles at once. If
 * an id occurs twice, the later title wins.
 */
export const titlesOf = (rows: readonly SupportConstant[] | undefined): ReadonlyMap<string, string> =>
  new Map(rows?.map(({ id, title }) => [id, title]));
