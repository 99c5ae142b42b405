import type { ConversationSession } from '../../conversation/records';

/** A past conversation as a list shows it. Times are date-time texts; an absent flag counts as false. */
export type ListedSession = Pick<ConversationSession, 'id'> &
  Partial<ConversationSession> & {
    title: string;
    createdAt?: string;
    updatedAt?: string;
    messageCount?: number;
    folderId?: string;
    type?: string;
    assistantId?: string;
    modelId?: string;
    workspaceId?: string;
    projectId?: string;
    tags?: readonly string[];
    favorite?: boolean;
    archived?: boolean;
    pinned?: boolean;
  };

/** An absent member doesn't filter. */
export type SessionFilter = {
  folderId?: string;
  collectionId?: string;
  type?: string;
  assistantId?: string;
  modelId?: string;
  /** The session has them all. */
  tags?: readonly string[];
  favorite?: boolean;
  archived?: boolean;
  pinned?: boolean;
  /** When it was last changed, both bounds included. */
  dateRange?: { from?: string; to?: string };
  predicate?: (session: ListedSession) => boolean;
};

export type SessionCollection = {
  id: string;
  match?: (session: ListedSession) => boolean;
  sessionIds?: readonly string[];
};

export type SessionGroup = { key: string; sessions: ListedSession[] };
