/*
 * Turns the events of an answer into cards and keeps dashboard cards up to date while the answer
 * runs. cardsOfEvent checks the data through payloadOf, withDashboardSection fills in sections
 * that come later, and settledCards closes those still slow at the end. Nothing is changed in
 * place: a new list is returned only where something changed, so an unchanged list keeps its
 * identity.
 */
import { listField, payloadOf } from '../protocol/payloads';
import type { ConfirmRequest, DashboardSectionData, SseEventName } from '../protocol/records';
import { endSlowSections } from './dashboards';
import type { AssistantCard, CardContent, CardsByMessage } from './records';

/** One option is no choice. */
const MIN_OPTIONS = 2;

/**
 * A malformed image is dropped alone; the others still become cards.
 */
const imagesOf = (data: unknown) =>
  listField(data, 'images').flatMap((image) => payloadOf('image', image) ?? []);

/** The cards of an event; none for a malformed one. */
export function cardsOfEvent(event: SseEventName | (string & {}), data: unknown): CardContent[] {
  switch (event) {
    case 'table': {
      const table = payloadOf('table', data);
      return table ? [{ kind: 'table', table }] : [];
    }
    case 'products': {
      const products = payloadOf('products', data);
      return products ? [{ kind: 'products', products }] : [];
    }
    case 'dashboard': {
      const dashboard = payloadOf('dashboard', data);
      return dashboard ? [{ kind: 'dashboard', dashboard }] : [];
    }
    case 'voucher': {
      const receipt = payloadOf('receipt', data);
      return receipt ? [{ kind: 'receipt', receipt }] : [];
    }
    case 'confirm': {
      const confirm = payloadOf('confirm', data);
      return confirm ? [{ kind: 'confirm', confirm }] : [];
    }
    case 'choices': {
      const choices = payloadOf('choices', data);
      // A question with a single option gives no card, the same as malformed data.
      return choices && choices.options.length >= MIN_OPTIONS ? [{ kind: 'choices', choices }] : [];
    }
    case 'receipt_questions': {
      const questions = payloadOf('questions', data);
      return questions ? [{ kind: 'questions', questions }] : [];
    }
    case 'help_images':
      return imagesOf(data).map((image) => ({ kind: 'help', image }));
    case 'doc_images':
      return imagesOf(data).map((image) => ({ kind: 'docImage', image }));
    // The name may be any string, so an event that is not listed here adds nothing instead of
    // failing.
    default:
      return [];
  }
}

/** What waits for a confirmation, in the order of the conversation. */
export const confirmsIn = (cards: CardsByMessage): ConfirmRequest[] =>
  [...cards.values()].flat().flatMap((card) => (card.kind === 'confirm' ? card.confirm : []));

/** Puts a section that came later in its place, or takes one without figures out. The last card that has it counts. */
export function withDashboardSection(
  cards: readonly AssistantCard[],
  { section_key: key, section }: DashboardSectionData,
): readonly AssistantCard[] {
  // The same key may stand in several dashboards of one answer, and only the latest takes the
  // section.
  const card = cards.findLast(
    (each) => each.kind === 'dashboard' && !!each.dashboard.sections?.some((old) => old.key === key),
  );
  if (card?.kind !== 'dashboard') return cards;
  // An absent section spreads to nothing: with a and b shown, an empty reply for a leaves b alone.
  // The others keep their order.
  const sections = (card.dashboard.sections ?? []).flatMap((old) =>
    old.key === key ? (section ?? []) : [old],
  );
  // Compared by identity, so every other card stays the same object.
  return cards.map((other) =>
    other === card ? { ...card, dashboard: { ...card.dashboard, sections } } : other,
  );
}

/** The cards of an answer that has ended, for whatever reason. */
export function settledCards(cards: readonly AssistantCard[]): readonly AssistantCard[] {
  const isWaiting = (card: AssistantCard) =>
    card.kind === 'dashboard' && !!card.dashboard.sections?.some(({ status }) => status === 'slow');
  // Without a slow section the same list goes back, and nothing that compares by identity sees a
  // change.
  if (!cards.some(isWaiting)) return cards;
  return cards.map((card) =>
    card.kind === 'dashboard' ? { ...card, dashboard: endSlowSections(card.dashboard) } : card,
  );
}
