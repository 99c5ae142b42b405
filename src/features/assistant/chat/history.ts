import type { ConversationMessage } from '../kit/conversation/records';
import type { AssistantHistoryMessage } from '../protocol/records';
import { cardsOfEvent, settledCards } from './cards';
import { ASSISTANT_ID, type AssistantCard, type CardsByMessage, USER_ID } from './records';

/** These cards say what the text of their answer says. */
const ANSWER_CARDS: ReadonlySet<AssistantCard['kind']> = new Set([
  'table',
  'products',
  'receipt',
  'dashboard',
  'choices',
  'questions',
]);
const DOCUMENT_SEARCH = 'search_shared_documents';

const idOf = ({ index }: AssistantHistoryMessage) => `history-${index}`;

const cardsOfEntry = (entry: AssistantHistoryMessage): readonly AssistantCard[] =>
  entry.role === 'assistant' && Array.isArray(entry.events)
    ? settledCards(
        entry.events
          .flatMap((event) => (event ? cardsOfEvent(event.type, event.data) : []))
          .map((card, index) => ({ ...card, id: `${idOf(entry)}-card-${index}` })),
      )
    : [];

/** An answer gives way to its cards, unless they only show where it was found. */
function isSaidByCards(cards: readonly AssistantCard[]): boolean {
  const showsSource = cards.some(
    (card) => card.kind === 'docImage' || (card.kind === 'table' && card.table.tool === DOCUMENT_SEARCH),
  );
  return !showsSource && cards.some(({ kind }) => ANSWER_CARDS.has(kind));
}

/** The cards of a stored conversation, by message. */
export const cardsOf = (history: readonly AssistantHistoryMessage[]): CardsByMessage =>
  new Map(
    history.flatMap((entry) => {
      const cards = cardsOfEntry(entry);
      return cards.length ? [[idOf(entry), cards] as const] : [];
    }),
  );

export function historyToMessages(
  history: readonly AssistantHistoryMessage[],
  cardsByMessage = cardsOf(history),
): ConversationMessage[] {
  return history.flatMap((entry) => {
    const id = idOf(entry);
    const cards = cardsByMessage.get(id);
    const content = typeof entry.content === 'string' ? entry.content : '';
    const text = cards && isSaidByCards(cards) ? '' : content;
    if (!text.trim() && !cards) return [];
    return [
      {
        id,
        participantId: entry.role === 'user' ? USER_ID : ASSISTANT_ID,
        createdAt: entry.created_at ?? '',
        status: 'complete' as const,
        parts: [{ type: 'text' as const, text }],
      },
    ];
  });
}

export const textOf = ({ parts }: ConversationMessage): string =>
  parts.flatMap((part) => (part.type === 'text' && part.text ? [part.text] : [])).join('\n');
