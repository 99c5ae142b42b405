import { createObservable } from '@/core/observable';
import { sessionStore } from '@/core/session/session';
import { whenReachable } from '@/core/writes/reachable';
import { AssistantRateLimitError, AssistantUnavailableError } from '../protocol/errors';
import type { CartEvent, ReceiptAnswers } from '../protocol/records';
import type { CardRefresh } from './cardRefresh';
import { settledCards, withDashboardSection } from './cards';
import {
  applyCartEvent,
  type CartChange,
  type CartUpdate,
  cartKeyOf,
  cartNoteFor,
  qtyInCart,
  undoOf,
} from './cartLines';
import { type AssistantProviderHooks, createAssistantProvider } from './provider';
import type { AssistantBoot, AssistantCard, CardContent, CardsByMessage, CartNoteLine } from './records';
import { writeStoredSession } from './storedSession';

export type Question = {
  text: string;
  attachmentIds: readonly string[];
  receiptAnswers: ReceiptAnswers | null;
};

/** What an answer has done to one product of the cart, as far as it is known by now. */
type CartEffect = { event: CartEvent; update: CartUpdate };
/** An answer of this conversation, by the id of its message. */
type Answer = { question: Question; cartEffects: Promise<CartEffect>[] };

type ConversationState = {
  cards: CardsByMessage;
  activity: string | null;
  /** From the sending of a question to the end of its answer. */
  isAnswering: boolean;
  /** Until when the service takes no questions. */
  blockedUntil: number | null;
  now: number;
};

type Options = {
  boot: AssistantBoot;
  writeCart(change: CartChange): Promise<CartUpdate>;
  onSessionId(sessionId: string): void;
  onUnavailable(): void;
};

let lastCardId = 0;
const nextCardId = () => {
  lastCardId += 1;
  return `card-${lastCardId}`;
};

const WRITING = (name: string) => `تغییر «${name}» در سبد ثبت می‌شود…`;
const NOT_KNOWN = (name: string) =>
  `هنوز معلوم نیست که تغییر «${name}» در سبد ثبت شد یا نه. با برقراری ارتباط، نتیجه همین‌جا نوشته می‌شود.`;
const NOT_SEEN = (name: string) => `تغییر «${name}» در سبد خرید دیده نمی‌شود؛ سبد را ببینید.`;

function qtysOf({ event, update: { before, after } }: CartEffect) {
  const key = cartKeyOf(event.product);
  return {
    before: qtyInCart(before, key),
    held: qtyInCart(after, key),
    wanted: qtyInCart(applyCartEvent(before, event), key),
  };
}

/** The note of a cart event says what the cart holds now, and claims nothing that it does not hold. */
function noteOf({ event, update }: CartEffect): CardContent {
  const { before, held, wanted } = qtysOf({ event, update });
  if (update.look) return { kind: 'note', text: NOT_KNOWN(event.product.name) };
  if (update.isUnknown || held !== wanted) return { kind: 'note', text: NOT_SEEN(event.product.name) };
  if (event.action === 'remove') return { kind: 'note', text: cartNoteFor(event) };
  const qty = event.action === 'set' ? held : held - before;
  const { product_id, name, unit_price_rial } = event.product;
  const cart: CartNoteLine = { product_id, name, qty: held, unit_price_rial: unit_price_rial ?? null };
  return { kind: 'note', text: cartNoteFor({ ...event, qty }), ...(held ? { cart } : {}) };
}

async function lookAgain(effect: CartEffect) {
  const { look } = effect.update;
  if (look) effect.update = await look();
}

/**
 * What happens in one conversation while the screen may be hidden: the running answer goes on, and its cards and cart
 * changes are kept here. Once it has ended, nothing that comes late changes anything.
 */
export function createConversation({ boot, writeCart, onSessionId, onUnavailable }: Options) {
  const state = createObservable<ConversationState>({
    cards: boot.cards,
    activity: null,
    isAnswering: false,
    blockedUntil: null,
    now: Date.now(),
  });
  const update = (change: Partial<ConversationState>) => state.set({ ...state.get(), ...change });

  let { sessionId } = boot;
  let hasEnded = false;
  let question: Question | null = null;
  /** The message that the running answer fills. */
  let answerId: string | null = null;
  const answers = new Map<string, Answer>();

  const cardsOf = (messageId: string | null) => state.get().cards.get(messageId ?? '') ?? [];
  const setCards = (messageId: string | null, cards: readonly AssistantCard[]) => {
    if (messageId === null || cards === cardsOf(messageId)) return;
    const changed = new Map(state.get().cards);
    if (cards.length) changed.set(messageId, cards);
    else changed.delete(messageId);
    update({ cards: changed });
  };
  /** In the place of the one with its id, or as the last. */
  const putCard = (messageId: string | null, card: AssistantCard) => {
    const cards = cardsOf(messageId);
    const isThere = cards.some(({ id }) => id === card.id);
    setCards(messageId, isThere ? cards.map((old) => (old.id === card.id ? card : old)) : [...cards, card]);
  };

  const changeCart = async (messageId: string, event: CartEvent): Promise<CartEffect> => {
    const id = nextCardId();
    // On a bad network it takes its time, and the answer may say nothing else.
    putCard(messageId, { kind: 'note', text: WRITING(event.product.name), id });
    const done = await writeCart((lines) => applyCartEvent(lines, event));
    const effect: CartEffect = { event, update: done };
    const tell = () => {
      if (!hasEnded && answers.has(messageId)) putCard(messageId, { ...noteOf(effect), id });
    };
    tell();
    void settle(effect).then(tell);
    return effect;
  };
  /** Waits until it is known what became of a change whose answer was lost. */
  const settle = async (effect: CartEffect) => {
    while (effect.update.look && !hasEnded) {
      await whenReachable();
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
    onCard: (card) => putCard(answerId, { ...card, id: nextCardId() }),
    onCartEvent(event) {
      const answer = answers.get(answerId ?? '');
      if (answerId && answer) answer.cartEffects.push(changeCart(answerId, event));
    },
    onDashboardSection: (data) => setCards(answerId, withDashboardSection(cardsOf(answerId), data)),
    onFailure(error) {
      if (error instanceof AssistantUnavailableError) onUnavailable();
      if (error instanceof AssistantRateLimitError) {
        const now = Date.now();
        update({ now, blockedUntil: now + error.retryAfterSeconds * 1000 });
      }
    },
  };
  const provider = createAssistantProvider(hooks);

  const latestRequests = new Map<string, object>();

  return {
    state,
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
        setCards(answerId, settledCards(cardsOf(answerId)));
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
     * Takes a failed answer back with what it did to the cart, and gives its question. Nothing when the cart could not
     * be put right: asked again, the question would change it twice.
     */
    async takeBack(messageId: string): Promise<Question | null> {
      const answer = answers.get(messageId);
      if (!answer) return null;
      update({ isAnswering: true });
      try {
        while (answer.cartEffects.length) {
          const effect = await answer.cartEffects.at(-1)!;
          await lookAgain(effect);
          const { before: first, held, wanted } = qtysOf(effect);
          // Anything else was done by others as well.
          if (effect.update.look || (held !== first && held !== wanted)) return null;
          const key = cartKeyOf(effect.event.product);
          const undo = undoOf(effect.update, key);
          const { before, after, isUnknown } = await writeCart(undo);
          if (isUnknown || qtyInCart(after, key) !== qtyInCart(undo(before), key)) return null;
          answer.cartEffects.pop();
        }
        answers.delete(messageId);
        setCards(messageId, []);
        return answer.question;
      } finally {
        update({ isAnswering: false });
      }
    },
    /** What was said before this conversation was opened, and could not be read then. */
    addEarlierCards(cards: CardsByMessage) {
      if (!hasEnded) update({ cards: new Map([...cards, ...state.get().cards]) });
    },
    /** Puts something else into a card; of several requests for the same card the last one counts. */
    async replaceCard(messageId: string, cardIndex: number, load: CardRefresh) {
      const card = cardsOf(messageId)[cardIndex];
      const loading = card && load(card);
      if (!card || !loading) return;
      const request = {};
      latestRequests.set(card.id, request);
      const content = await loading;
      if (hasEnded || latestRequests.get(card.id) !== request) return;
      setCards(
        messageId,
        cardsOf(messageId).map((old) => (old.id === card.id ? { ...content, id: card.id } : old)),
      );
    },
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
