/** What was said to whom: each person has the conversations of their own in each business. */
import { randomUUID } from 'node:crypto';
import type {
  AssistantHistoryMessage,
  DataOf,
  FeedbackBody,
  ReceiptAnswers,
  SseEvent,
  SseEventName,
} from '../../src/features/assistant/protocol/records';
import type { CatalogItem } from '../books/catalog';
import type { Order } from '../books/order';
import type { Session } from '../state';

/** Goods that somebody wants, and how many. */
export type Wanted = { item: CatalogItem; qty: number };

/** A photographed receipt, and what is known of it beyond the picture. */
type ReceiptWish = { attachmentId: string; receiptIndex: number; answers: ReceiptAnswers };

export type Conversation = {
  id: string;
  messages: (AssistantHistoryMessage & { events: { type: SseEventName; data?: unknown }[] })[];
  feedback: Map<number, FeedbackBody>;
  // What a later message may mean without naming it
  search: string;
  listed: readonly Order[];
  /** Waits for the seller of these to be chosen. */
  purchase: readonly Wanted[];
  receipt: ReceiptWish | null;
};

/** An event of an answer, typed by its name. */
export const event = <Name extends SseEventName>(name: Name, data: DataOf<Name>): SseEvent => ({
  event: name,
  data,
});

export type Reply = { tool?: string; text?: string; events?: readonly SseEvent[] };

export const isSamePerson = (one: Session, other: Session) =>
  one.account.userId === other.account.userId && one.business.shopId === other.business.shopId;

export function createConversations() {
  const known = new Map<string, { owner: Session; conversation: Conversation }>();
  return {
    find(id: unknown, session: Session): Conversation | undefined {
      const found = known.get(String(id));
      return found && isSamePerson(found.owner, session) ? found.conversation : undefined;
    },
    begin(owner: Session): Conversation {
      const conversation: Conversation = {
        id: randomUUID(),
        messages: [],
        feedback: new Map(),
        search: '',
        listed: [],
        purchase: [],
        receipt: null,
      };
      known.set(conversation.id, { owner, conversation });
      return conversation;
    },
  };
}

/** Adds a message, which grows while it is streamed. */
export function addMessage({ messages }: Conversation, role: 'user' | 'assistant', content = '') {
  const message: Conversation['messages'][number] = {
    index: messages.length + 1,
    role,
    content,
    created_at: new Date().toISOString(),
    events: [],
  };
  messages.push(message);
  return message;
}
