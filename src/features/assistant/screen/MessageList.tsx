/*
 * Draws the messages of a conversation and keeps two listeners informed about the list's place.
 * Layout, scroll and content size events go to an offset, which shares a clamped scroll position
 * with the cells through a context, and to a follower, which also hears of growth, touches and
 * focus. Rows are memoised and get the shared actions as one object, so a piece of an incoming
 * answer redraws only the row it belongs to.
 */
import { useFocusEffect } from 'expo-router';
import { memo, type ReactElement, useCallback, useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FlashList } from '@/design/lists/FlashList';
import { AssistantBubble, type AssistantBubbleProps } from '../cards/bubble/AssistantBubble';
import { MessageCell, MessageScrollContext } from '../cards/bubble/messageScroll';
import type { AnswerFeedback } from '../cards/feedback/answerFeedback';
import { textOf } from '../chat/history';
import { ASSISTANT_ID, type AssistantCard, type AssistantChatState } from '../chat/records';
import type { ConversationMessage } from '../conversation/records';
import { shortcutRepliesFor } from '../products/shortcutReplies';
import type { ConfirmRequest } from '../protocol/records';
import { createFollower, type ListPlace } from './follower';

/** What all messages share. It stays the same while an answer comes in. */
export type MessageActions = Omit<
  AssistantBubbleProps,
  | 'message'
  | 'cards'
  | 'isNewest'
  | 'replies'
  | 'feedback'
  | 'onPageProducts'
  | 'onLoadMoreProducts'
  | 'onDashboardPeriod'
> &
  Pick<AssistantChatState, 'pageProducts' | 'loadMoreProducts' | 'setDashboardPeriod'> & {
    /**
     * Asked for each row when it is drawn; where it says no, the bubble gets no feedback handler.
     */
    canRate: (messageId: string, isNewest: boolean) => boolean;
  };

type MessageListProps = {
  messages: AssistantChatState['messages'];
  cards: AssistantChatState['cards'];
  feedback: ReadonlyMap<string, AnswerFeedback>;
  actions: MessageActions;
  isStreaming: boolean;
  activity: string | null;
  /** Stands below the list, and waits for a confirmation. */
  pinned: ConfirmRequest | undefined;
  /** Stands above a conversation in which nothing has been said. */
  welcome: ReactElement;
};

/** How far the list is scrolled. It tells nothing when it has become shorter than that, nor while it is hidden. */
function createOffset() {
  // An animated value, so scrolling reaches its listeners without a new drawing of the list.
  const scrollY = new Animated.Value(0);
  let place: ListPlace = { offset: 0, viewport: 0, content: 0 };
  return {
    scrollY,
    // Takes only what has changed, since the events know different parts: layout the viewport,
    // content size the content, scrolling all three.
    update(change: Partial<ListPlace>) {
      place = { ...place, ...change };
      // Kept between 0 and the furthest possible scroll. Offset 900 with content 1200 and viewport
      // 500 gives 700; content 300 in the same viewport would give -200 and so becomes 0.
      scrollY.setValue(Math.max(0, Math.min(place.offset, place.content - place.viewport)));
    },
  };
}

export function MessageList({
  messages,
  cards,
  feedback,
  actions,
  isStreaming,
  activity,
  pinned,
  welcome,
}: MessageListProps) {
  // Made once by the initialiser and kept for the life of the list, so the context value stays the
  // same object.
  const [{ scrollY, update: updateOffset }] = useState(createOffset);
  const [follower] = useState(() => createFollower(messages.length));
  // The index of the last message at mounting, so a resumed conversation opens at its end: five
  // messages give 4. None gives -1 and one gives 0; in both cases no starting index is passed.
  const [firstIndex] = useState(() => messages.length - 1);

  const last = messages.at(-1);
  const cardCount = [...cards.values()].reduce((count, each) => count + each.length, 0);
  // Compares by identity: the card must hold the very object that is pinned, and an equal copy
  // would not count.
  const isPinned = (card: AssistantCard) => card.kind === 'confirm' && card.confirm === pinned;
  // Joined into one text, such as "3,120,2,true", so the effect runs when the number of messages,
  // the length of the last one, the number of cards or the streaming state changes.
  const growth = [messages.length, last ? textOf(last).length : 0, cardCount, isStreaming].join();
  // The text is never empty, so `grown` is called at mounting and at each change. What it returns
  // is handed to React as the clean-up.
  useEffect(() => (growth ? follower.grown() : undefined), [follower, growth]);
  // The callback must keep its identity, or the focus effect would run again at each drawing.
  useFocusEffect(useCallback(() => follower.focused(), [follower]));

  return (
    <MessageScrollContext value={scrollY}>
      <View
        style={[styles.list, last && cards.get(last.id)?.some(isPinned) && styles.pinned]}
        onTouchEnd={() => follower.touched()}
        onLayout={({ nativeEvent }) => {
          // The viewport may change without a scroll, so the offset is clamped anew here.
          updateOffset({ viewport: nativeEvent.layout.height });
          follower.reshaped();
        }}
      >
        <FlashList
          ref={(list) => follower.attach(list)}
          testID="assistant-messages"
          data={messages}
          keyExtractor={({ id }) => id}
          CellRendererComponent={MessageCell}
          ItemSeparatorComponent={Gap}
          initialScrollIndex={firstIndex > 0 ? firstIndex : undefined}
          maintainVisibleContentPosition={{ disabled: true }}
          scrollEventThrottle={16}
          onScroll={({ nativeEvent: { contentOffset, layoutMeasurement, contentSize } }) => {
            const place = {
              offset: contentOffset.y,
              viewport: layoutMeasurement.height,
              content: contentSize.height,
            };
            updateOffset(place);
            follower.scrolled(place);
          }}
          onContentSizeChange={(_, height) => {
            // Content may shrink without a scroll event; without this `scrollY` could stay beyond
            // the new end.
            updateOffset({ content: height });
            follower.resized(messages.length);
          }}
          renderItem={({ item: message }) => (
            <MessageRow
              // A row that is used again for another message must not keep what was open in it.
              key={message.id}
              message={message}
              cards={cards.get(message.id)}
              feedback={feedback.get(message.id)}
              isNewest={message === last && message.participantId === ASSISTANT_ID}
              actions={actions}
            />
          )}
          ListHeaderComponent={messages.length ? null : welcome}
          ListFooterComponent={
            activity ? (
              <AppText
                variant="caption"
                tone="muted"
                accessibilityLiveRegion="polite"
                style={styles.activity}
              >
                {activity}
              </AppText>
            ) : null
          }
        />
      </View>
    </MessageScrollContext>
  );
}

type MessageRowProps = {
  message: ConversationMessage;
  cards: readonly AssistantCard[] | undefined;
  feedback: AnswerFeedback | undefined;
  isNewest: boolean;
  actions: MessageActions;
};

/** Drawn again only for its own message: an answer comes in thousands of pieces. */
const MessageRow = memo(function MessageRow({
  message,
  cards,
  feedback,
  isNewest,
  actions,
}: MessageRowProps) {
  // These are taken out of `shared` because they are bound to this message's id or held back by
  // its state. Binding them here, and not in the parent, leaves `actions` the same object for all
  // rows, which `memo` needs to skip the untouched ones.
  const { pageProducts, loadMoreProducts, setDashboardPeriod, onRetry, onFeedback, canRate, ...shared } =
    actions;
  const { id, status } = message;
  // Shortcut replies appear only under the newest answer once it is complete, and a retry only on
  // a message that ended in error.
  return (
    <AssistantBubble
      {...shared}
      message={message}
      cards={cards}
      feedback={feedback}
      isNewest={isNewest}
      replies={isNewest && status === 'complete' ? shortcutRepliesFor(textOf(message)) : undefined}
      onRetry={status === 'error' ? onRetry : undefined}
      onFeedback={canRate(id, isNewest) ? onFeedback : undefined}
      onPageProducts={(card, page) => pageProducts(id, card, page)}
      onLoadMoreProducts={(card) => loadMoreProducts(id, card)}
      onDashboardPeriod={(card, period) => setDashboardPeriod(id, card, period)}
    />
  );
});

/**
 * Declared outside the list, so it is the same component at each drawing and the separators are
 * not mounted anew.
 */
const Gap = () => <View style={styles.gap} />;

const styles = StyleSheet.create({
  // What waits for a confirmation below may be as high as the screen: so both give way, and both are seen.
  list: { flexGrow: 1, flexShrink: 1, flexBasis: 150 },
  // The newest message is that request itself: it is read below.
  pinned: { flexBasis: 45 },
  gap: { height: 12 },
  activity: { paddingVertical: 8 },
});
