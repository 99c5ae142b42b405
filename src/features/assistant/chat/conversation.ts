import { createObservable } from '@/core/observable';
import { sessionStore } from '@/core/session/session';
import { hasOutcome } from '../cards/outcomes';
import { AssistantRateLimitError, AssistantUnavailableError } from '../protocol/errors';
import type { CartEvent, ReceiptAnswers } from '../protocol/records';
import type { CardRefresh } from './cardRefresh';
import { settledCards, withDashboardSection } from './cards';
import { type CartEffect, lookAgain, noteOf, takeEffectBack, writingNoteOf } from './cartEffects';
import { applyCartEvent, type WriteCart } from './cartLines';
import { createMessageCards, nextCardId } from './messageCards';
import { type AssistantProviderHooks, createAssistantProvider } from './provider';
import type { AssistantBoot, CardsByMessage } from './records';
import { withoutShown } from './sentRequests';
import { writeStoredSession } from './storedSession';

export type Question = {
  text: string;
  attachmentIds: readonly string[];
  receiptAnswers: ReceiptAnswers | null;
};

/** An answer of this conversation, by the id of its message. */
type Answer = { question: Question; cartEffects: Promise<CartEffect>[] };

type ConversationState = {
  activity: string | null;
  /** From the sending of a question to the end of its answer. */
  isAnswering: boolean;
  /** Until when the service takes no questions. */
  blockedUntil: number | null;
  now: number;
};

type Options = {
  boot: AssistantBoot;
  writeCart: WriteCart;
  onSessionId(sessionId: string): void;
  onUnavailable(): void;
};

/**
 * What happens in one conversation while the screen may be hidden: the running answer goes on, and its cards and cart
 * changes are kept here. Once it has ended, nothing that comes late changes anything.
 */
export function createConversation({ boot, writeCart, onSessionId, onUnavailable }: Options) {
  const state = createObservable<ConversationState>({
    activity: null,
    isAnswering: false,
    blockedUntil: null,
    now: Date.now(),
  });
  const cards = createMessageCards(boot.cards);
  const update = (change: Partial<ConversationState>) => state.set({ ...state.get(), ...change });

  let { sessionId } = boot;
  let hasEnded = false;
  let question: Question | null = null;
  /** The message that the running answer fills. */
  let answerId: string | null = null;
  const answers = new Map<string, Answer>();

  const changeCart = async (messageId: string, event: CartEvent): Promise<CartEffect> => {
    const id = nextCardId();
    // On a bad network it takes its time, and the answer may say nothing else.
    cards.put(messageId, { ...writingNoteOf(event), id });
    const done = await writeCart((lines) => applyCartEvent(lines, event));
    const effect: CartEffect = { event, update: done };
    const tell = () => {
      if (!hasEnded && answers.has(messageId)) cards.put(messageId, { ...noteOf(effect), id });
    };
    tell();
    void settle(effect).then(tell);
    return effect;
  };
  /** Waits until it is known what became of a change whose answer was lost. */
  const settle = async (effect: CartEffect) => {
    while (effect.update.look && !hasEnded) {
      await effect.update.known;
      await lookAgain(effect);
    }
  };

  const hooks: AssistantProviderHooks = {
    getSessionId: () => sessionId,
    takeAttachmentIds: () => question?.attachmentIds ?? [],
    takeReceiptAnswers: () => question?.receiptAnswers ?? null,
    onSessionId(id) {
      if (hasEnded || id === sessionId) return;
      sessionId = id;
      onSessionId(id);
    },
    onActivity(activity) {
      if (activity !== state.get().activity) update({ activity });
    },
    onCard: (card) => cards.put(answerId, { ...card, id: nextCardId() }),
    onCartEvent(event) {
      const answer = answers.get(answerId ?? '');
      if (answerId && answer) answer.cartEffects.push(changeCart(answerId, event));
    },
    onDashboardSection: (data) => cards.set(answerId, withDashboardSection(cards.of(answerId), data)),
    onFailure(error) {
      if (error instanceof AssistantUnavailableError) onUnavailable();
      if (error instanceof AssistantRateLimitError) {
        const now = Date.now();
        update({ now, blockedUntil: now + error.retryAfterSeconds * 1000 });
      }
    },
  };
  const provider = createAssistantProvider(hooks);

  return {
    state,
    cards: cards.all,
    provider,
    getSessionId: hooks.getSessionId,
    canSend() {
      const { isAnswering, blockedUntil } = state.get();
      return !hasEnded && !isAnswering && (blockedUntil ?? 0) <= Date.now();
    },
    /** Runs an answer to its end; `ask` sends the text and ends with the answer. */
    async answer(asked: Question, ask: (text: string) => Promise<void>) {
      question = asked;
      update({ isAnswering: true });
      try {
        await ask(asked.text);
      } finally {
        cards.set(answerId, settledCards(cards.of(answerId)));
        question = null;
        answerId = null;
        update({ isAnswering: false });
      }
    },
    /** The message was added that the answer will fill. */
    beginAnswer(messageId: string) {
      answerId = messageId;
      if (question) answers.set(messageId, { question, cartEffects: [] });
    },
    /**
     * Takes a failed answer back with what it did to the cart, and gives its question. Nothing when something has come
     * of its cards, or the cart could not be put right: asked again, the question would do it twice.
     */
    async takeBack(messageId: string): Promise<Question | null> {
      const answer = answers.get(messageId);
      const shown = cards.of(messageId);
      if (!answer || shown.some(hasOutcome)) return null;
      update({ isAnswering: true });
      // The cart takes its time: meanwhile nothing of this answer may be confirmed.
      cards.set(
        messageId,
        shown.filter(({ kind }) => kind !== 'confirm' && kind !== 'receipt'),
      );
      try {
        while (answer.cartEffects.length) {
          if (!(await takeEffectBack(await answer.cartEffects.at(-1)!, writeCart))) {
            const left = new Map(cards.of(messageId).map((card) => [card.id, card]));
            cards.set(
              messageId,
              shown.map((card) => left.get(card.id) ?? card),
            );
            return null;
          }
          answer.cartEffects.pop();
        }
        answers.delete(messageId);
        cards.set(messageId, []);
        return answer.question;
      } finally {
        update({ isAnswering: false });
      }
    },
    /** What was said before this conversation was opened, and could not be read then. */
    addEarlierCards(earlier: CardsByMessage) {
      const shown = cards.all.get();
      if (!hasEnded) cards.all.set(new Map([...withoutShown(earlier, shown), ...shown]));
    },
    refreshCard: (messageId: string, cardIndex: number, load: CardRefresh) =>
      cards.refresh(messageId, cardIndex, load, () => !hasEnded),
    tick() {
      const now = Date.now();
      const { blockedUntil } = state.get();
      update({ now, blockedUntil: blockedUntil !== null && now >= blockedUntil ? null : blockedUntil });
    },
    end() {
      hasEnded = true;
      provider.stopGeneration('');
    },
  };
}

export type Conversation = ReturnType<typeof createConversation>;

let open: { conversation: Conversation; stopWatching: () => void } | null = null;

/** Ends the open conversation: its answer is broken off. */
function endConversation(): void {
  open?.stopWatching();
  open?.conversation.end();
  open = null;
}

/** For a new conversation: the next start goes on with no old one. */
export async function forgetConversation(userId: string): Promise<void> {
  endConversation();
  await writeStoredSession(userId, null);
}

/**
 * There is one conversation at a time. It goes on while its screen is hidden, and ends with the next one or with the
 * session.
 */
export function keepOpen(conversation: Conversation): void {
  if (open?.conversation === conversation) return;
  endConversation();
  const sessionId = sessionStore.sessionId();
  const stopWatching = sessionStore.subscribe(() => {
    if (sessionStore.sessionId() !== sessionId) endConversation();
  });
  open = { conversation, stopWatching };
}
