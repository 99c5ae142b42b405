/*
 * Shows the messages of a ticket's conversation as bubbles, in the order the query delivers them.
 * The query is passed in by the parent, and QueryView is given the failure text and calls the
 * child function with the loaded data.
 */
import { AppText } from '@/design/AppText';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import type { useSupportConversation } from '../queries';
import { MessageBubble } from './MessageBubble';

const TEXTS = {
  title: 'گفت‌وگو',
  failed: 'دریافت گفت‌وگو انجام نشد.',
  empty: 'هنوز پیامی رد و بدل نشده است.',
} as const;

/**
 * An empty message list gets a muted line instead of a blank card.
 */
export const ConversationCard = ({ query }: { query: ReturnType<typeof useSupportConversation> }) => (
  <Card title={TEXTS.title} testID="support-ticket-conversation">
    <QueryView query={query} failed={TEXTS.failed} tellsReason={false} skeletons={[80]}>
      {({ messages }) =>
        messages.length ? (
          messages.map((message) => <MessageBubble key={message.ticketMessageId} message={message} />)
        ) : (
          <AppText tone="muted">{TEXTS.empty}</AppText>
        )
      }
    </QueryView>
  </Card>
);
