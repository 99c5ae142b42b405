/*
 * Rebuilds a stored conversation for the screen as messages and cards, kept apart but joined by an
 * id made from the entry's index. The cards come first, since they decide whether a message still
 * shows its text. When questions were asked before the history was read, `entriesBefore` cuts off
 * the entries that belong to them.
 */
import type { ConversationMessage } from '../conversation/records';
import type { AssistantHistoryMessage } from '../protocol/records';
import { hasFieldToCheck } from '../receipts/receiptView';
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

/**
 * Cards are numbered after the events are flattened, so ids stay unique across events: two cards
 * and then one in entry 4 end as `history-4-card-0` to `history-4-card-2`.
 */
const cardsOfEntry = (entry: AssistantHistoryMessage): readonly AssistantCard[] =>
  entry.role === 'assistant' && entry.events
    ? settledCards(
        entry.events
          .flatMap(({ type, data }) => cardsOfEvent(type, data))
          .map((card, index) => ({ ...card, id: `${idOf(entry)}-card-${index}` })),
      )
    : [];

/** An answer gives way to its cards, unless they only show where it was found. */
function isSaidByCards(cards: readonly AssistantCard[]): boolean {
  // One source card is enough to keep the text, even beside a card that would otherwise replace
  // it.
  const showsSource = cards.some(
    (card) => card.kind === 'docImage' || (card.kind === 'table' && card.table.tool === DOCUMENT_SEARCH),
  );
  return (
    !showsSource &&
    cards.some(
      (card) => ANSWER_CARDS.has(card.kind) && (card.kind !== 'receipt' || hasFieldToCheck(card.receipt)),
    )
  );
}

/** The cards of a stored conversation, by message. */
export const cardsOf = (history: readonly AssistantHistoryMessage[]): CardsByMessage =>
  new Map(
    history.flatMap((entry) => {
      const cards = cardsOfEntry(entry);
      // Entries without cards get no key, which `historyToMessages` relies on to drop empty
      // messages.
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
    const text = cards && isSaidByCards(cards) ? '' : (entry.content ?? '');
    // A message whose text gave way to cards stays, with empty text, because the cards hang on its
    // id.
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

/** The part of a stored conversation that came before what was asked since; not all of that has reached the service. */
export function entriesBefore(
  history: readonly AssistantHistoryMessage[],
  asked: readonly string[],
): readonly AssistantHistoryMessage[] {
  // Walks back from the newest entry, pairing user texts with `asked`. With stored questions A, B
  // and asked B, C, the cut falls before B; C is passed over as not stored.
  let end = history.length;
  let rest = asked;
  for (let place = end - 1; place >= 0 && rest.length; place -= 1) {
    const { role, content } = history[place]!;
    if (role !== 'user') continue;
    const found = rest.lastIndexOf(content?.trim() ?? '');
    if (found < 0) break;
    // Each match uses up its text and those after it, so a question asked twice needs two stored
    // entries.
    rest = rest.slice(0, found);
    end = place;
  }
  return history.slice(0, end);
}

export const textOf = ({ parts }: ConversationMessage): string =>
  parts.flatMap((part) => (part.type === 'text' && part.text ? [part.text] : [])).join('\n');
