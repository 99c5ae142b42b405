/*
 * Joins one conversation object, the message list, the streaming of replies and the cart into the
 * state and operations that the chat screen uses. A question passes from send or retry to the
 * conversation, which is handed sendMessage to put it on the screen and fetch the reply through
 * its provider. The operations are created once and read changing values through refs, so they
 * keep their identity while messages and cart change. The cards, the activity and the block on
 * sending come from observables of the conversation.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useObservable } from '@/core/observable';
import { useShopId } from '@/core/queries';
import { useSession } from '@/core/session/SessionProvider';
import { useLatest } from '@/core/useLatest';
import { displayName } from '@/frame/account/profile';
import type { ConversationMessage } from '../conversation/records';
import { useConversationMessages } from '../conversation/useConversationMessages';
import { useConversationStreaming } from '../conversation/useConversationStreaming';
import { dashboardOf, moreProducts, productsPage } from './cardRefresh';
import { addAllToCart, addToCart, type CartChange, countAdded, type WriteCart } from './cartLines';
import { type Conversation, createConversation, keepOpen, type Question } from './conversation';
import { assistantKeys } from './queries';
import {
  ASSISTANT_ID,
  type AssistantBoot,
  type AssistantCart,
  type AssistantChatState,
  USER_ID,
} from './records';
import { writeStoredSession } from './storedSession';
import { ASSISTANT_NAME } from './texts';
import { useCart } from './useCart';
import { useEarlierMessages } from './useEarlierMessages';

const TICK_MS = 1000;
/**
 * Becomes the text of a question that consists of attachments alone.
 */
const READ_RECEIPT = 'این رسید را بخوان';
const UNNAMED_USER = 'شما';

/**
 * One conversation: what the screen shows of it, and what can be done in it. The operations stay the same for its life,
 * so that a piece of an answer redraws no other one.
 */
export function useAssistantChat(boot: AssistantBoot): AssistantChatState {
  const client = useQueryClient();
  const shop = useShopId();
  const { user } = useSession();
  const cart = useCart();
  const latestCart = useLatest(cart);
  // Created once but reads the cart of the latest render at each call, so the conversation and the
  // cart operations can hold on to it.
  const [writeCart] = useState((): WriteCart => (change) => latestCart.current.update(change));
  const [conversation] = useState(() =>
    createConversation({
      boot,
      writeCart,
      // The user and the shop are those of the first render, since the initializer runs once;
      // without a user nothing is stored.
      onSessionId: (sessionId) => user && writeStoredSession(user.userId, sessionId, shop),
      onUnavailable: () => client.invalidateQueries({ queryKey: assistantKeys.capabilities(shop) }),
    }),
  );
  const cards = useObservable(conversation.cards);
  const { activity, isAnswering } = useObservable(conversation.state);

  const { messages, addMessage, updateMessage, removeMessage } = useConversationMessages({
    defaultMessages: boot.messages,
  });
  const { isStreaming, sendMessage, stopGeneration } = useConversationStreaming({
    provider: conversation.provider,
    session: {
      id: conversation.getSessionId() ?? 'new',
      status: 'active',
      participants: [
        { id: USER_ID, kind: 'user', name: user ? displayName(user) : UNNAMED_USER },
        { id: ASSISTANT_ID, kind: 'agent', name: ASSISTANT_NAME },
      ],
      messages,
    },
    userParticipantId: USER_ID,
    assistantParticipantId: ASSISTANT_ID,
    addMessage(message: ConversationMessage) {
      // The conversation learns the id of the reply before the provider is asked to stream,
      // because the request itself does not carry that id.
      if (message.participantId === ASSISTANT_ID) conversation.beginAnswer(message.id);
      addMessage(message);
    },
    updateMessage,
  });

  // What keepOpen returns becomes the cleanup of the effect.
  useEffect(() => keepOpen(conversation), [conversation]);

  const retrySeconds = useRetrySeconds(conversation);

  // Lets callbacks that are created once see the messages that stand when they are called.
  const latestMessages = useLatest(messages);
  const { messages: earlierMessages, ...earlier } = useEarlierMessages(
    boot,
    () => latestMessages.current,
    conversation.addEarlierCards,
  );
  const [cartOperations] = useState(() => cartOperationsOf(writeCart));
  const [operations] = useState(() => {
    const ask = (question: Question) => void conversation.answer(question, sendMessage);
    return {
      getSessionId: conversation.getSessionId,
      send(text, attachmentIds = [], receiptAnswers = null) {
        const typed = text.trim();
        // The result tells the caller whether the question was taken. Blank text is refused unless
        // there is an attachment.
        if (!conversation.canSend() || (!typed && !attachmentIds.length)) return false;
        ask({ text: typed || READ_RECEIPT, attachmentIds, receiptAnswers });
        return true;
      },
      async retry(messageId) {
        const shown = latestMessages.current;
        const index = shown.findIndex(({ id }) => id === messageId);
        // The question is expected directly before its failed reply. An unknown id gives index -1,
        // so both entries are undefined and the check below ends the retry.
        const [asked, failed] = [shown[index - 1], shown[index]];
        if (!conversation.canSend() || failed?.status !== 'error' || asked?.participantId !== USER_ID) return;
        // The pair leaves the screen after the question has been handed back; without one, the
        // failed reply stays where it is. Asking again then adds a new pair at the end of the
        // list.
        const question = await conversation.takeBack(messageId);
        if (!question) return;
        removeMessage(failed.id);
        removeMessage(asked.id);
        ask(question);
      },
      stop: stopGeneration,
      pageProducts: (messageId, cardIndex, page) =>
        conversation.refreshCard(messageId, cardIndex, productsPage(page)),
      loadMoreProducts: (messageId, cardIndex) =>
        conversation.refreshCard(messageId, cardIndex, moreProducts),
      setDashboardPeriod: (messageId, cardIndex, period) =>
        conversation.refreshCard(messageId, cardIndex, dashboardOf(period)),
    } satisfies Partial<AssistantChatState>;
  });

  // Without earlier messages the live list is passed on as it is, so no new array is made on each
  // render. The canSend given here is for drawing; send asks the conversation again at the moment
  // of the call.
  return {
    ...operations,
    messages: earlierMessages.length ? [...earlierMessages, ...messages] : messages,
    earlier,
    cards,
    cart: { ...cartOperations, lines: cart.lines },
    isStreaming,
    activity: isStreaming ? activity : null,
    retrySeconds,
    canSend: !isAnswering && retrySeconds === 0,
  };
}

/** Whole seconds until the service takes questions again. */
function useRetrySeconds(conversation: Conversation): number {
  const { blockedUntil, now } = useObservable(conversation.state);
  const isBlocked = blockedUntil !== null;
  // Depends on whether there is a block and not on its end, so a moved deadline does not restart
  // the ticker.
  useEffect(() => {
    if (!isBlocked) return;
    // The interval first fires after a full second, so one tick is made at once.
    conversation.tick();
    const ticker = setInterval(conversation.tick, TICK_MS);
    return () => clearInterval(ticker);
  }, [conversation, isBlocked]);
  // Rounded up, so that 2300 ms left show as 3 and the count does not reach 0 early. A deadline
  // that has passed but is not yet cleared gives 0, not a negative number.
  return isBlocked ? Math.max(0, Math.ceil((blockedUntil - now) / 1000)) : 0;
}

function cartOperationsOf(writeCart: WriteCart): Pick<AssistantCart, 'add' | 'addAll'> {
  async function changeCart(change: CartChange) {
    const update = await writeCart(change);
    // Not awaited: the caller gets the update as soon as the write returns, and look runs later,
    // once known has settled.
    void update.known?.then(update.look);
    return update;
  }
  return {
    async add(product, qty) {
      await changeCart((lines) => addToCart(lines, product, qty));
    },
    async addAll(items) {
      const update = await changeCart((lines) => addAllToCart(lines, items));
      return countAdded(update, items);
    },
  };
}
